import { hideButtonTip } from '../../controls/touch/MobileUI/buttonTip';
import { MobileUI } from '../../controls/touch/MobileUI/MobileUI';
import { closeGuide } from '../../controls/touch/MobileUI/mobileGuide';
import { after } from '../../core/after';
import { listen } from '../../core/listen';
import { onFreeze } from '../../core/state/Session';
import type { ItemEntry } from '../../db/lookups/items/ItemEntry';
import { Inventory } from '../../windows/items/Inventory/Inventory';
import { installChatPane } from '../chat/installChatPane';
import { installQuickControls } from '../settings/installQuickControls';
import { installTouchSlots } from '../slots/installTouchSlots';
import { TouchSlots } from '../slots/TouchSlots';
import { installCompactHud } from '../widgets/installCompactHud';
import { installCombatControls } from './combatControls';
import { isGuardedItem } from './createDialogGuard';
import { Hud, listGameDialogs } from './Hud';
import hudControls from './hudControls.html?raw';

const TIP_MS = 3000;

let isInstalled = false;

/**
 * Uses an item. If it opens a dialog, the HUD is blocked until the dialog is there, so that the item isn't used twice.
 */
function guardItemUse({ ITID }: ItemEntry, use: () => void): void {
    if (isGuardedItem(ITID) && (Hud.isHudBlocked() || !Hud.guard.beginItem(ITID))) return;
    try {
        use();
    } catch (error) {
        if (isGuardedItem(ITID)) Hud.guard.cancelPending();
        throw error;
    } finally {
        Hud.isHudBlocked();
    }
}

/** Hides a button's tip after a while. It would stay for ever if something covered the button under the finger. */
function limitTipTime(): void {
    let stopTimer: (() => void) | undefined;
    const tip = MobileUI.query('#buttonTip');
    const watch = new MutationObserver(() => {
        stopTimer?.();
        if (!tip.matches('.disabled')) stopTimer = after(TIP_MS, hideButtonTip);
    });
    watch.observe(tip, { attributeFilter: ['class'], childList: true });
    MobileUI.onHidden(hideButtonTip);
}

function registerMovableControls(): void {
    const controls = { joystick: '#joystickContainer', attack: '#attackButton', loot: '#pickupButton' };
    for (const [name, selector] of Object.entries(controls)) {
        const control = MobileUI.query(selector);
        TouchSlots.mover.register(`hud:${name}`, control, control.parentElement ?? Hud.element);
    }
    TouchSlots.mover.register('hud:quick', Hud.rail, Hud.element);
}

function prepareWhenShown(): void {
    MobileUI.onShown(() => {
        closeGuide();
        if (MobileUI.query('#joystickContainer').matches('.disabled')) MobileUI.toggleControls();
        Hud.isHudBlocked();
        MobileUI.whileShown.add(onFreeze(Hud.isHudBlocked));
        MobileUI.whileShown.add(listen(window, 'blur', Hud.cancelGestures));
    });
}

/** Builds the pieces of the HUD in their order. */
function buildHud(): void {
    Hud.element.dataset.hvlControlsReady = 'true';
    limitTipTime();
    installCombatControls();
    installTouchSlots();
    prepareWhenShown();
    installQuickControls();
    installChatPane();
    installCompactHud();
}

/** Turns the overlay of touch controls into the phone's HUD. Later calls do nothing. */
export function installOnlineTouchControls(): void {
    if (isInstalled) return;
    isInstalled = true;
    for (const dialog of listGameDialogs()) {
        dialog.onShown(Hud.isHudBlocked);
        dialog.onHidden(Hud.isHudBlocked);
    }
    Inventory.useGuard = guardItemUse;
    MobileUI.otherControls = hudControls;
    MobileUI.onBuilt(buildHud);
    // The movable controls are registered after `buildHud`, which replaces some of them.
    MobileUI.onBuilt(registerMovableControls);
    MobileUI.onHidden(Hud.reset);
}
