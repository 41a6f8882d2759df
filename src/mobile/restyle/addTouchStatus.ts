import { listen } from '../../core/listen';
import { addElement } from './windowRoots';

const NO_VALUE = '—';
const BASE_STATS = ['str', 'agi', 'vit', 'int', 'dex', 'luk'];
const COMBAT_SOURCES: Readonly<Record<string, readonly string[]>> = {
    ATK: ['.atak', '.atak2'],
    MATK: ['.matak', '.matak2'],
    DEF: ['.def', '.def2'],
    MDEF: ['.mdef', '.mdef2'],
    HIT: ['.hit'],
    FLEE: ['.flee', '.flee2'],
    CRIT: ['.critical'],
    ASPD: ['.aspd'],
};

/** Brings one row in step with the window's own block. */
type Refresh = () => void;

function read(block: HTMLElement, ...sources: readonly string[]): string {
    const texts = sources.map((source) => block.querySelector(source)?.textContent.trim());
    return texts.filter(Boolean).join(' ') || NO_VALUE;
}

function write(element: HTMLElement, text: string): void {
    if (element.textContent !== text) element.textContent = text;
}

/** The window's own button for a stat, while that can be raised. */
function findRaiseControl(block: HTMLElement, stat: string): Element | undefined {
    const control = block.querySelector<HTMLElement>(`.up .${stat}`);
    if (!control || control.matches('[disabled], [hidden]')) return undefined;
    // Its own style: a window that is out of the page has no computed one.
    const { pointerEvents, opacity } = control.style;
    return pointerEvents === 'none' || opacity === '0' ? undefined : control;
}

function addRow(section: HTMLElement, className: string, name: string): HTMLElement {
    const row = Object.assign(addElement(section, 'div'), { className });
    addElement(row, 'strong', name);
    return row;
}

function addStatRow(section: HTMLElement, block: HTMLElement, stat: string): Refresh {
    const name = stat.toUpperCase();
    const row = addRow(section, 'hvl-native-stat', name);
    const value = addElement(row, 'span');
    const cost = addElement(row, 'small');
    const raise = Object.assign(addElement(row, 'button', '+'), { ariaLabel: `Increase ${name}` });
    listen(raise, 'click', () =>
        findRaiseControl(block, stat)?.dispatchEvent(new MouseEvent('mousedown', { button: 0, bubbles: true })),
    );
    return () => {
        write(value, read(block, `.stats .${stat}`, `.bonus .${stat}`));
        write(cost, `Cost ${read(block, `.requirements .${stat}`)}`);
        raise.toggleAttribute('disabled', !findRaiseControl(block, stat));
    };
}

function addCombatRow(section: HTMLElement, block: HTMLElement, name: string): Refresh {
    const value = addElement(addRow(section, 'hvl-native-combat-stat', name), 'span');
    return () => write(value, read(block, ...COMBAT_SOURCES[name]));
}

/** Shows the status window's values in rows for a finger. The window goes on writing into its own, hidden block. */
export function addTouchStatus(block: HTMLElement): void {
    const section = document.createElement('section');
    Object.assign(section, { className: 'hvl-native-status', ariaLabel: 'Character status' });
    const heading = addElement(section, 'h3');
    const rows = [
        ...BASE_STATS.map((stat) => addStatRow(section, block, stat)),
        ...Object.keys(COMBAT_SOURCES).map((name) => addCombatRow(section, block, name)),
    ];
    const refresh = () => {
        write(heading, `Status points: ${read(block, '.statuspoint')}`);
        for (const refreshRow of rows) refreshRow();
    };
    block.classList.add('hvl-status-source');
    block.after(section);
    refresh();
    new MutationObserver(refresh).observe(block, {
        subtree: true,
        childList: true,
        characterData: true,
        attributeFilter: ['style', 'disabled', 'hidden'],
    });
}
