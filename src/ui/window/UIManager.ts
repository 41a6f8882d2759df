import { Emitter } from '../../core/Emitter';
import { KeyState } from '../../core/input/KeyState';
import { Session } from '../../core/state/Session';
import { spans } from '../../core/state/spans';
import { type BoxButton, type BoxOptions, openBox } from '../boxes/WinPopup/openBox';
import { WinPopup } from '../boxes/WinPopup/WinPopup';
import { isTextField, isTyping } from '../kit/keys';
import { clampToScreen } from './clampToScreen';
import { GUIComponent } from './GUIComponent';
import { Layer, type OpenLayer, openUnasked, placeOnTop, rememberPlaces } from './layers';
import { UIVersionSelector } from './UIVersionSelector';
import { WindowLinks } from './WindowLinks';

const components = new Map<string, GUIComponent>();
const errorBoxOpened = new Emitter();
/** Open questions by their text. */
const questions = new Map<string, GUIComponent>();
/** The field that the player was typing into when its window was removed with its map. */
const interrupted = spans.stay.keep((): { field: HTMLElement | undefined } => ({ field: undefined }));

/**
 * Asks a question. If the same question is already open, its box is replaced: it would lie exactly under the new one.
 */
function ask(options: BoxOptions): GUIComponent {
    const { text } = options;
    questions.get(text)?.hide();
    const box = openBox('WinPrompt', { ...options, sparesTyping: true });
    questions.set(text, box);
    box.onHidden(() => questions.delete(text));
    return box;
}

/** Adds a transparent layer over the page. It takes every press that misses the box which opens after it. */
export function addPopupOverlay(layer?: OpenLayer): HTMLElement {
    const overlay = document.createElement('div');
    overlay.className = 'win_popup_overlay';
    document.body.append(overlay);
    placeOnTop(overlay, layer);
    return overlay;
}

/** All windows by name, and the message boxes that the whole game uses. */
export const UIManager = {
    components,

    /** Registers a window under its name. If several windows have the same name, they need different keys. */
    addComponent<Window extends GUIComponent>(component: Window, key = component.name): Window {
        if (!(component instanceof GUIComponent)) {
            throw new Error('UIManager::addComponent() - Invalid type of component');
        }
        component.manager = UIManager;
        components.set(key, component);
        return component;
    },

    /** Finds a window by name. For a window with several layouts, the public name gives the chosen one. */
    getComponent(name: string): GUIComponent {
        const resolvedName = UIVersionSelector.getUIAlias(name) || name;
        const component = components.get(resolvedName);
        if (!component) throw new Error(`UIManager.getComponent() - Component "${resolvedName}" not found`);
        return component;
    },

    /**
     * Removes all windows, except boxes that close with a stretch of play (one of `spans`). During a warp, windows with
     * `staysAtWarp` are kept too.
     */
    removeComponents({ isWarp = false } = {}): void {
        rememberPlaces();
        // The next map may be left before its windows are shown. Then nothing has the focus here.
        const focused = KeyState.getDeepActiveElement();
        if (Session.Playing && isTextField(focused)) interrupted.field = focused;
        for (const component of components.values()) {
            if (component.endsWithScreen && !(isWarp && component.staysAtWarp)) component.remove();
        }
    },

    /**
     * Lets the player go on typing after a change of map, if the field's window is open again. On a touch screen, this
     * would open the keyboard over the new map.
     */
    resumeTyping(): void {
        const { field } = interrupted;
        interrupted.field = undefined;
        if (!isTyping() && !matchMedia('(pointer: coarse)').matches) field?.focus({ preventScroll: true });
    },

    /** Moves all windows back into the screen after its size has changed. */
    fixResizeOverflow(width: number, height: number): void {
        for (const component of components.values()) {
            if (!component.ui) continue;
            component._fixPositionOverflow();
            // An element inside another window is placed by that window.
            const isFree = !component.isDraggable && component._host?.getRootNode() === document;
            if (isFree) clampToScreen(component._host, width, height, component.magnet);
            component.onResize?.();
        }
    },

    onErrorBox: errorBoxOpened.on,

    /** Shows an error after which the game cannot go on. Until the box is closed, nothing else takes a press. */
    showErrorBox(text: string, leaveGame = () => WindowLinks.gameEngine?.reload()): GUIComponent {
        errorBoxOpened.emit();
        const overlay = addPopupOverlay(Layer.UNCOVERED);
        const box = openBox('WinError', {
            text,
            buttons: [['ok', leaveGame]],
            span: spans.server,
            keepsKeys: true,
            isUncovered: true,
        });
        box.onHidden(() => overlay.remove());
        return box;
    },

    /**
     * Shows a message. Without a button name, the box has no button. With `keepsKeys`, the game gets no key presses.
     */
    showMessageBox(
        text: string,
        buttonName?: string,
        onClick?: () => void,
        keepsKeys = false,
        span?: BoxOptions['span'],
    ): GUIComponent {
        const buttons: readonly BoxButton[] = buttonName ? [[buttonName, onClick]] : [];
        return openBox('WinMSG', { text, buttons, keepsKeys, span });
    },

    /** Asks a question. `span` says when it closes without an answer: see `BoxOptions`. */
    showPromptBox(
        text: string,
        okName: string,
        cancelName: string,
        onOk?: () => void,
        onCancel?: () => void,
        span?: BoxOptions['span'],
    ): GUIComponent {
        const buttons: readonly BoxButton[] = [
            [okName, onOk],
            [cancelName, onCancel],
        ];
        return ask({ text, buttons, span });
    },

    /**
     * Asks a question that comes from another player. It may appear at any moment, so it is accepted only by its button
     * and never by Enter, and takes no press before the player has seen it.
     */
    showInvitation(text: string, onAccept: () => void, onRefuse: () => void, span?: BoxOptions['span']): GUIComponent {
        const buttons: readonly BoxButton[] = [
            ['ok', onAccept],
            ['cancel', onRefuse],
        ];
        return openUnasked(() => ask({ text, buttons, span, sparesEnter: true }));
    },

    reloadCSS(id: string, text: string): void {
        GUIComponent.reloadCSS(id, text);
    },
};

UIManager.addComponent(WinPopup);
