import { createButton, createElement } from '../../ui/kit/createElement';
import { CharCreatev4 } from '../../windows/login/CharCreate/CharCreate';
import styles from '../../windows/login/CharCreate/CharCreatev4.phone.css?raw';
import { installSheet } from '../kit/installSheet';
import { coverScreen, createHeading } from './characterScreen';

const HAIR_STEP_PX = 180;
const SWATCHES = ['#fafcff', '#ffe6a3', '#ead3fa', '#ffd2b2', '#d8efb2', '#c7cce5', '#ffffff', '#e3a59e', '#df6d7e'];
const ROW_LABELS = { gender: 'Gender', hairstyle: 'Hairstyle', haircolor: 'Hair Color', name: 'Character Name' };
const HUMAN_ONLY_RULES = '.doram { display: none; } .human_label { top: 122px; }';

/**
 * The form's buttons. `event` names the event that the window's own button listens for, so that keys can press it too.
 */
const BUTTONS: readonly (readonly [selector: string, text: string, label: string, event?: 'click' | 'mousedown'])[] = [
    ['.male_button', '♂  Male', 'Male'],
    ['.female_button', '♀  Female', 'Female'],
    ['.make', '▶  Create Character', 'Create Character', 'click'],
    ['.return', '‹  Back', 'Back', 'click'],
    ['.rot_left', '‹', 'Rotate left', 'mousedown'],
    ['.rot_right', '›', 'Rotate right', 'mousedown'],
];

function limitCharacterCreateToHuman(): void {
    const human = CharCreatev4.query<HTMLInputElement>('#human_race');
    CharCreatev4.query<HTMLInputElement>('#doram_race').disabled = true;
    if (!human.checked) human.click();
    installSheet(human.getRootNode() as ShadowRoot, 'mobile-human-only-style', HUMAN_ONLY_RULES);
}

function labelButtons(): void {
    for (const [selector, text, label, type] of BUTTONS) {
        const button = Object.assign(CharCreatev4.query(selector), { textContent: text, ariaLabel: label });
        if (!type) continue;
        Object.assign(button, { role: 'button', tabIndex: 0 });
        button.addEventListener('keydown', (event) => {
            if (event.key !== 'Enter' && event.key !== ' ') return;
            event.preventDefault();
            button.dispatchEvent(new MouseEvent(type, { bubbles: true }));
        });
    }
}

function labelChoices(): void {
    for (const [index, cell] of CharCreatev4.queryAll('.colorCol').entries()) {
        cell.style.setProperty('--swatch', SWATCHES[index % SWATCHES.length]);
        cell.querySelector('label')!.ariaLabel = index === 0 ? 'Default hair color' : `Hair color ${index}`;
    }
    for (const button of CharCreatev4.queryAll<HTMLLabelElement>('.hstyle_button')) {
        button.ariaLabel = `Hairstyle ${Number.parseInt(button.htmlFor, 10)}`;
    }
    const name = { ariaLabel: ROW_LABELS.name, placeholder: 'Enter a character name', autocomplete: 'off' };
    Object.assign(CharCreatev4.query('#char_name'), name);
}

function restyleForm(wallpaper: string | undefined): void {
    if (!coverScreen(CharCreatev4, 'wo-modern-create-style', styles, wallpaper)) return;
    const form = CharCreatev4.query('#charcreate_v4');
    form.dataset.noDrag = '';
    form.prepend(createHeading('Create Character', 'wo-create-heading'));
    for (const [row, text] of Object.entries(ROW_LABELS)) {
        const label = createElement('label', { className: `wo-create-label wo-create-${row}`, text });
        if (row === 'name') label.htmlFor = 'char_name';
        form.append(label);
    }
    const showMore = () => CharCreatev4.query('.hair_styles').scrollBy({ left: HAIR_STEP_PX, behavior: 'smooth' });
    form.append(createButton('›', showMore, { className: 'wo-hair-next', label: 'More hairstyles' }));
    labelButtons();
    labelChoices();
}

/** Makes the character creation a form that covers the screen. Only humans can be created. */
export function installModernCharacterCreate(wallpaper?: string): void {
    CharCreatev4.onBuilt(() => restyleForm(wallpaper));
    CharCreatev4.onShown(limitCharacterCreateToHuman);
}
