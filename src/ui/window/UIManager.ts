import { KeyState } from '../../core/input/KeyState';
import { popupPosition, WinPopup } from '../boxes/WinPopup/WinPopup';
import { applyDataAttributes } from '../elements/applyDataAttributes';
import { clampToScreen } from './clampToScreen';
import { GUIComponent } from './GUIComponent';
import { UIVersionSelector } from './UIVersionSelector';
import { WindowLinks } from './WindowLinks';

const components = new Map<string, GUIComponent>();

/** An image button of a box; its action runs once. */
function makePopupButton(name: string, action: () => void): HTMLButtonElement {
    const button = document.createElement('button');
    button.className = 'btn';
    button.textContent = name;
    button.dataset.background = `btn_${name}.bmp`;
    button.dataset.hover = `btn_${name}_a.bmp`;
    button.dataset.down = `btn_${name}_b.bmp`;
    applyDataAttributes(button);
    button.addEventListener('click', action, { once: true });
    return button;
}

/** A layer over the page and its windows that takes every click. */
export function addPopupOverlay(): HTMLElement {
    const overlay = document.createElement('div');
    overlay.className = 'win_popup_overlay';
    document.body.append(overlay);
    return overlay;
}

/** A box with a text and buttons, given as the name of its pictures and its action. */
export function createBox(
    name: string,
    text: string,
    buttons: readonly (readonly [string, () => void])[],
): GUIComponent {
    const box = UIManager.getComponent('WinPopup').clone(name);
    box.init = () => {
        box.query('.text').textContent = text;
        box.ui?.css(popupPosition({ width: window.innerWidth, height: window.innerHeight }));
        box.query('.btns').append(...buttons.map(([button, action]) => makePopupButton(button, action)));
    };
    return box;
}

/** Keeps every key for the box; Enter and Escape close it. */
function closeByKey(box: GUIComponent, close: () => void): void {
    box.captureKeyEvents = true;
    box.onKeyDown = (event) => {
        event.stopImmediatePropagation();
        if (event.keyCode === KeyState.ENTER || event.keyCode === KeyState.ESCAPE) close();
    };
}

/** The registry of all windows by name, and the boxes that the whole game shows. */
export const UIManager = {
    components,

    addComponent<Window extends GUIComponent>(component: Window): Window {
        if (!(component instanceof GUIComponent)) {
            throw new Error('UIManager::addComponent() - Invalid type of component');
        }
        component.manager = UIManager;
        components.set(component.name, component);
        return component;
    },

    /** The window of a name; a window with several layouts has its public name stand for the chosen one. */
    getComponent(name: string): GUIComponent {
        const resolvedName = UIVersionSelector.getUIAlias(name) || name;
        const component = components.get(resolvedName);
        if (!component) throw new Error(`UIManager.getComponent() - Component "${resolvedName}" not found`);
        return component;
    },

    /** Hides every registered window. */
    removeComponents(): void {
        for (const component of components.values()) component.remove();
    },

    /** Moves the windows back into a screen that has changed its size. */
    fixResizeOverflow(width: number, height: number): void {
        for (const component of components.values()) {
            if (!component.ui) continue;
            component._fixPositionOverflow();
            clampToScreen(component._host, width, height, component.magnet);
            component.onResize?.();
        }
    },

    /** For failures after which the game cannot go on: closing the box returns it to its first screen. */
    showErrorBox(text: string): GUIComponent {
        components.get('SkillTargetSelection')?.remove();
        const close = () => {
            overlay.remove();
            box.remove();
            WindowLinks.gameEngine?.reload();
        };
        const box = createBox('WinError', text, [['ok', close]]);
        closeByKey(box, close);
        const overlay = addPopupOverlay();
        box.append();
        return box;
    },

    /** Without a button name the box has no button. With `keyClose`, Enter and Escape press it. */
    showMessageBox(text: string, buttonName?: string, onClick?: () => void, keyClose = false): GUIComponent {
        const close = () => {
            box.remove();
            onClick?.();
        };
        const box = createBox('WinMSG', text, buttonName ? [[buttonName, close]] : []);
        if (keyClose) closeByKey(box, close);
        return showDraggable(box);
    },

    showPromptBox(
        text: string,
        okName: string,
        cancelName: string,
        onOk?: () => void,
        onCancel?: () => void,
    ): GUIComponent {
        const closeWith = (callback?: () => void) => () => {
            box.remove();
            callback?.();
        };
        const box = createBox('WinPrompt', text, [
            [okName, closeWith(onOk)],
            [cancelName, closeWith(onCancel)],
        ]);
        return showDraggable(box);
    },

    reloadCSS(id: string, text: string): void {
        GUIComponent.reloadCSS(id, text);
    },
};

function showDraggable(box: GUIComponent): GUIComponent {
    box.prepare();
    box.draggable();
    box.append();
    return box;
}

UIManager.addComponent(WinPopup);
