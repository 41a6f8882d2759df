import { recognizePress } from '../../controls/touch/recognizePress';
import { createButton, createElement } from '../../ui/kit/createElement';
import { createLineIcon } from '../kit/HudLineIcons';
import { findHudPicture } from '../kit/HudPictures';
import { setLabel } from '../kit/writeChanges';
import { Hud } from './Hud';
import type { HudEntry } from './HudServices';

/** Creates a coloured picture by its name, or a line drawing if there is no such picture. */
export function createHudIcon(key: string): Element {
    const src = findHudPicture(key);
    return src ? createElement('img', { className: 'hvl-art-icon', attributes: { src } }) : createLineIcon(key);
}

/** Creates a button over the map with an icon and a label. It does nothing while the HUD is blocked. */
export function createHudButton(entry: HudEntry, icon = createHudIcon(entry.icon)): HTMLButtonElement {
    const { id, label, title = label, action, press, onButton } = entry;
    const button = createElement(
        'button',
        { id },
        icon,
        createElement('span', { className: 'hvl-label', text: label }),
    );
    button.classList.toggle('hvl-art-button', button.querySelector('.hvl-art-icon') !== null);
    setLabel(button, title);
    recognizePress(button, { ...press, onTap: () => Hud.blocked() || action() });
    onButton?.(button);
    return button;
}

/** Creates a button with an icon and a label for a touch dialog. */
export function createDialogButton(label: string, icon: string, action: () => void): HTMLButtonElement {
    const button = createButton(label, () => Hud.blocked() || action());
    button.prepend(createHudIcon(icon));
    return button;
}
