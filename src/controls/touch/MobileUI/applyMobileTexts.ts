import { Client } from '../../../core/files/Client';
import { type GuideEntry, GuideLayout } from './GuideLayout';
import { getMobileText, MobileTexts, parseMobileTexts } from './MobileTexts';
import { MobileUI } from './MobileUI';

const SERVER_FILE = 'data/quillweb_mobileui.txt';

function createElement(tagName: string, text: string, className = ''): HTMLElement {
    const element = document.createElement(tagName);
    element.textContent = text;
    element.className = className;
    return element;
}

/** Whether the guide should explain an entry. Under the phone's HUD, the overlay has few of its buttons. */
function isInUse(entry: GuideEntry, root: ShadowRoot): boolean {
    const id = 'button' in entry ? entry.button : entry.example;
    return !id || root.getElementById(id) !== null;
}

function createGuideRow(entry: GuideEntry, root: ShadowRoot): HTMLElement {
    const isButton = 'button' in entry;
    const button = isButton ? root.getElementById(entry.button) : undefined;
    const drawing = button?.querySelector('svg')?.cloneNode(true);
    const icon = isButton ? (button?.textContent?.trim() ?? '') : entry.icon;
    const label = isButton ? `TIP_${entry.button}` : entry.labelKey;
    const text = isButton ? `DESC_${entry.button}` : entry.textKey;
    const texts = document.createElement('div');
    texts.append(createElement('b', getMobileText(label)), createElement('p', getMobileText(text)));
    const row = createElement('div', '', 'guideRow');
    const face = createElement('span', drawing ? '' : icon, 'guideIcon');
    if (drawing) face.append(drawing);
    row.append(face, texts);
    return row;
}

/** Fills the guide with explanations of the controls that are in use. */
export function writeGuide(root: ShadowRoot): void {
    const sections = GuideLayout.flatMap(({ titleKey, entries }) => {
        const rows = entries.filter((entry) => isInUse(entry, root)).map((entry) => createGuideRow(entry, root));
        return rows.length > 0 ? [createElement('h2', getMobileText(titleKey)), ...rows] : [];
    });
    const introduction = ['GUIDE_INTRO', 'GUIDE_COMMAND'].map((key) => createElement('p', getMobileText(key)));
    MobileUI.query('#guideBody').replaceChildren(...introduction, ...sections);
}

/** Puts the texts on the overlay's buttons and into its guide. */
export function applyMobileTexts(): void {
    const root = MobileUI.getRoot();
    if (!root) return;
    for (const button of root.querySelectorAll<HTMLElement>('button[id]')) {
        const { tipArg } = button.dataset;
        const key = tipArg === undefined ? `TIP_${button.id}` : 'TIP_skillKey';
        if (MobileTexts.has(key)) button.dataset.tip = getMobileText(key, tipArg);
    }
    MobileUI.query('#guideTitle').textContent = getMobileText('GUIDE_TITLE');
    MobileUI.query('#guideNeverLabel').textContent = getMobileText('GUIDE_NEVER_SHOW');
    MobileUI.query('#guideCloseButton').title = getMobileText('GUIDE_CLOSE');
    writeGuide(root);
}

/** Loads the game server's own texts for the touch controls. Most servers have none. */
export function loadServerMobileTexts(): void {
    Client.loadFile<ArrayBuffer | Uint8Array>(SERVER_FILE, (bytes) => {
        parseMobileTexts(new TextDecoder().decode(bytes), MobileTexts);
        applyMobileTexts();
    });
}
