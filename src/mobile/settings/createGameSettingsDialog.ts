/*
 * Builds the settings dialog for one section at a time, and builds it anew when a tab is pressed
 * or a row asks for it. The same state object is handed from one build to the next, so changes
 * that aren't applied yet survive a switch of tabs. Apply stores them and continues with a fresh
 * state, while Done only closes the dialog.
 */
import { createButton, createElement } from '../../ui/kit/createElement';
import { onSinglePress } from '../../ui/kit/onSinglePress';
import { Hud } from '../hud/Hud';
import { getLineIconAddress } from '../kit/HudLineIcons';
import { installSheet } from '../kit/installSheet';
import { makeSwipeSurface } from '../restyle/swipeScroll';
import styles from './gameSettings.css?raw';
import { installHudOpacity } from './hudOpacity';
import { applySettings, createSettingsState, type SettingsState } from './settingsDraft';
import { SETTINGS_SECTIONS, type SettingsSection } from './settingsSections';

type SectionName = keyof typeof SETTINGS_SECTIONS;

/**
 * Section names that `open` still accepts, each with the section shown in its place. For example,
 * 'Sound' opens 'Basic'.
 */
const OLDER_NAMES = {
    Advanced: 'Graphics',
    'HUD Layout': 'Stick',
    Sound: 'Basic',
    'BM / Shortcuts': 'Controls',
} as const;
const APPLY_NOTE = 'Changes save with Apply. Adaptive resolution saves immediately.';

interface GameSettingsDialog {
    /** Opens the dialog. `state` holds changes that aren't applied yet; without it, the stored settings are shown. */
    open(section?: SectionName | keyof typeof OLDER_NAMES, state?: SettingsState): void;
}

const isOlderName = (name: string): name is keyof typeof OLDER_NAMES => Object.hasOwn(OLDER_NAMES, name);

function createTabs(current: SectionName, state: SettingsState): HTMLElement {
    const names = Object.keys(SETTINGS_SECTIONS) as SectionName[];
    const tabs = names.map((name) => {
        const attributes = { 'aria-selected': name === current, 'aria-pressed': name === current };
        const tab = createElement('button', { text: name, role: 'tab', attributes });
        // The strip scrolls to the chosen tab, and may so bring another one under the finger.
        onSinglePress(tab, () => openSection(name, state));
        return tab;
    });
    const strip = createElement('nav', { role: 'tablist', label: 'Game settings' }, ...tabs);
    makeSwipeSurface(strip, { axis: 'x', allowButtons: true });
    // The strip isn't in the document yet, so its sizes can only be measured in the next frame.
    // The chosen tab is then centred: a tab 80 wide at 300, in a strip 200 wide, gives 300 - (200
    // - 80) / 2 = 240. A negative result for the first tabs simply scrolls to the start.
    requestAnimationFrame(() => {
        const { offsetLeft, offsetWidth } = tabs[names.indexOf(current)];
        strip.scrollLeft = offsetLeft - (strip.clientWidth - offsetWidth) / 2;
    });
    return strip;
}

/** Opens a section. When it is built again, `scrollTop` keeps its scroll position. */
function openSection(name: SectionName, state: SettingsState, scrollTop = 0): void {
    window.dispatchEvent(new Event('hvl-close-reference-panels'));
    const { needsApply, createRows }: SettingsSection = SETTINGS_SECTIONS[name];
    const content = createElement('div', { className: 'silver-options-content' }, createElement('h3', { text: name }));
    // The scroll position is read when the rebuild happens, not when the section is built, so the
    // player stays at the row just changed. Without an argument the unsaved changes are kept.
    const rebuild = (next = state) => openSection(name, next, content.scrollTop);
    content.append(...createRows(state, rebuild));
    makeSwipeSurface(content, { allowButtons: true });

    const apply = () => {
        applySettings(state);
        // Replaces the draft with one made from the settings just stored, so later changes don't
        // write into the applied state.
        rebuild(createSettingsState());
    };
    const footer = createElement(
        'footer',
        {},
        needsApply && createElement('small', { text: APPLY_NOTE }),
        needsApply && createButton('Apply', apply, { className: 'silver-primary' }),
        createButton('Done', Hud.closeDialog),
    );
    const panel = Hud.openDialog('Game Settings');
    panel.querySelector('p')?.remove();
    panel.classList.add('silver-options');
    panel.dataset.section = name;
    panel.style.setProperty('--hvl-settings-native-icon', `url("${getLineIconAddress('settings')}")`);
    panel.append(createElement('div', { className: 'silver-options-shell' }, createTabs(name, state), content), footer);
    // Must come after the content is added to the panel, since an element without a layout can't
    // keep a scroll position.
    content.scrollTop = scrollTop;
}

/** Creates the dialog, and applies the stored opacity of the HUD. */
export function createGameSettingsDialog(): GameSettingsDialog {
    installSheet(Hud.root, 'hvl-settings-style', styles);
    installHudOpacity();
    return {
        // Both defaults are worked out on each call, so opening without a state drops earlier
        // changes that weren't applied.
        open: (section = 'Basic', state = createSettingsState()) =>
            openSection(isOlderName(section) ? OLDER_NAMES[section] : section, state),
    };
}
