import { keepFromMap } from '../../controls/touch/keepFromMap';
import { MobileUI } from '../../controls/touch/MobileUI/MobileUI';
import { after } from '../../core/after';
import { Emitter } from '../../core/Emitter';
import { Session } from '../../core/state/Session';
import { InputBox } from '../../ui/boxes/InputBox/InputBox';
import { createElement } from '../../ui/kit/createElement';
import type { GUIComponent } from '../../ui/window/GUIComponent';
import { NpcBox } from '../../windows/npcs/NpcBox';
import { NpcMenu } from '../../windows/npcs/NpcMenu';
import { installSheet } from '../kit/installSheet';
import { sayCommand } from '../kit/sayCommand';
import { setStyle } from '../kit/writeChanges';
import { joinNoticeColumn } from '../notices/joinNoticeColumn';
import { createDialogGuard, type DialogGuard } from './createDialogGuard';
import { DialogLayer } from './DialogLayer';
import styles from './Hud.css?raw';
import dialogStyles from './touchDialog.css?raw';

const TOAST_MS = 3000;

interface HudParts {
    readonly root: ShadowRoot;
    readonly element: HTMLElement;
    readonly rail: HTMLElement;
    readonly toast: HTMLElement;
    /** Only in web views without popovers. */
    readonly toastLayer?: HTMLElement;
    readonly dialogs: DialogLayer;
}

const cancelled = new Emitter();
let parts: HudParts | undefined;
let guard: DialogGuard | undefined;
let wasBlocked = false;
let stopToastTimer: (() => void) | undefined;
let stopGuardTimer: (() => void) | undefined;

function hideToast(): void {
    stopToastTimer?.();
    if (!parts) return;
    parts.toast.hidden = true;
    if (parts.toastLayer) parts.toastLayer.remove();
    else parts.toast.hidePopover();
}

/** Web views before 114 have no popovers. There, the toast is shown in a layer of its own above windows and boxes. */
function createToastLayer(toast: HTMLElement): HTMLElement {
    const layer = createElement('div');
    layer.style.cssText = 'position: fixed; z-index: 9000;';
    const root = layer.attachShadow({ mode: 'open' });
    installSheet(root, 'hvl-toast', styles);
    root.append(createElement('div', { id: 'MobileUI' }, toast));
    return layer;
}

/** The game's own dialogs. While one of them is open, the HUD's buttons do nothing. */
export const listGameDialogs = (): readonly GUIComponent[] => [NpcBox, NpcMenu, InputBox];

function buildParts(): HudParts {
    const element = MobileUI.query('#MobileUI');
    const root = element.getRootNode() as ShadowRoot;
    installSheet(root, 'hvl-hud', styles + dialogStyles);
    const rail = createElement('div', {
        id: 'hvl-bottom-controls',
        role: 'group',
        label: 'Chat and settings shortcuts',
    });
    const toast = createElement('div', { className: 'touch-toast', role: 'status', hidden: true });
    // As a popover the toast lies above windows and boxes, which may cover the controls.
    toast.popover = 'manual';
    element.append(keepFromMap(rail), toast);
    const toastLayer = 'showPopover' in toast ? undefined : createToastLayer(toast);
    joinNoticeColumn('message', toast);
    const dialogs = new DialogLayer(element);
    return { root, element, rail, toast, toastLayer, dialogs };
}

function getParts(): HudParts {
    // The overlay must be built first: its listeners then already create the parts, which would otherwise exist twice.
    MobileUI.prepare();
    parts ??= buildParts();
    return parts;
}

function showBlocked(isBlocked: boolean): void {
    const hasBegun = isBlocked && !wasBlocked;
    wasBlocked = isBlocked;
    parts?.element.classList.toggle('npc-dialog-open', isBlocked);
    // Without `keeps-taps`, touches on blocked controls would reach the map. A frozen map ignores touches anyway.
    parts?.element.classList.toggle('keeps-taps', isBlocked && !Session.FreezeUI);
    if (hasBegun) cancelled.emit();
}

/** What all pieces of the phone's HUD share. The overlay is built when one of its elements is first read. */
export const Hud = {
    get root(): ShadowRoot {
        return getParts().root;
    },

    /** The container of all controls, which carries the HUD's state classes. */
    get element(): HTMLElement {
        return getParts().element;
    },

    /** The row of small buttons at the bottom. */
    get rail(): HTMLElement {
        return getParts().rail;
    },

    get dialogs(): DialogLayer {
        return getParts().dialogs;
    },

    get guard(): DialogGuard {
        guard ??= createDialogGuard();
        return guard;
    },

    /** True while the player is moving a control to another place. */
    isMoving: false,

    /** Closes any open dialog and returns the new panel, to which the caller adds its content. */
    openDialog: (title: string, text = ''): HTMLElement => Hud.dialogs.open(title, text),

    closeDialog: (): void => parts?.dialogs.close(),

    /** Shows a text for a few seconds. Returns what takes it away earlier, unless another text has replaced it. */
    message(text: string): () => void {
        const { element, toast, toastLayer } = getParts();
        hideToast();
        toast.textContent = text;
        toast.hidden = false;
        // The toast is shown again for each message, so that it lies above everything that has opened since.
        if (toastLayer && element.isConnected) document.body.append(toastLayer);
        else if (toast.isConnected) toast.showPopover();
        // A keyboard can push the upper part of the page out of sight.
        setStyle(toast, '--panned', `${Math.round(window.visualViewport?.offsetTop ?? 0)}px`);
        const stopTimer = after(TOAST_MS, hideToast);
        stopToastTimer = stopTimer;
        return () => {
            if (stopToastTimer === stopTimer) hideToast();
        };
    },

    /** True while a dialog of the game is open, expected or only just closed, or while the interface is frozen. */
    isHudBlocked(): boolean {
        const isDialogOpen = listGameDialogs().some((dialog) => dialog.isShown);
        Hud.guard.observe(isDialogOpen);
        stopGuardTimer?.();
        const { remainingMs } = Hud.guard;
        if (remainingMs > 0) stopGuardTimer = after(remainingMs, Hud.isHudBlocked);
        showBlocked(Hud.guard.blocked || Session.FreezeUI);
        return wasBlocked;
    },

    /** True while all buttons of the HUD and of its dialogs must do nothing. */
    blocked: (): boolean => Hud.isHudBlocked() || Hud.isMoving,

    /** True while the controls over the map must do nothing: the HUD is blocked, or a touch dialog is open. */
    isBusy: (): boolean => Hud.blocked() || parts?.dialogs.isOpen === true,

    /** Sends a chat command to the server; false when it can't be sent now. */
    command: (text: string): boolean => !Hud.blocked() && sayCommand(text),

    /** Tells when presses in progress must end. */
    onCancelGestures: cancelled.on,

    cancelGestures: (): void => cancelled.emit(),

    /** Closes and cancels everything. Runs when the overlay leaves the page. */
    reset(): void {
        hideToast();
        stopGuardTimer?.();
        Hud.cancelGestures();
        Hud.closeDialog();
        Hud.guard.reset();
        showBlocked(false);
    },
};
