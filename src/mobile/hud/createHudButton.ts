import { createButton, createElement } from '../../ui/kit/createElement';
import { createLineIcon } from '../kit/HudLineIcons';
import { findHudPicture } from '../kit/HudPictures';
import { recognizePress } from '../kit/recognizePress';
import { setLabel } from '../kit/writeChanges';
import { Hud } from './Hud';
import type { HudEntry } from './HudServices';

/** The key's picture where it has one, else its line drawing. */
export function createHudIcon(key: string): Element {
    const src = findHudPicture(key);
    return src ? createElement('img', { className: 'hvl-art-icon', attributes: { src } }) : createLineIcon(key);
}

/** A symbol and a label in a `span`, over the map. It does nothing while the HUD is blocked. */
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

/** The same for a touch dialog. */
export function createDialogButton(label: string, icon: string, action: () => void): HTMLButtonElement {
    const button = createButton(label, () => Hud.blocked() || action());
    button.prepend(createHudIcon(icon));
    return button;
}
