import { Renderer } from '../../renderer/frame/Renderer';
import type { GUIComponent } from '../../ui/window/GUIComponent';
import { UIManager } from '../../ui/window/UIManager';
import type { SlotDirection } from './findNextSlot';
import { GamepadActions } from './GamepadActions';
import { type ButtonStates, GamepadButton, isDown, isHeld } from './GamepadButton';
import { GamepadMapping } from './GamepadMapping';
import { JoystickSelectionUI } from './JoystickSelectionUI/JoystickSelectionUI';
import { JoystickHotkeyView } from './JoystickUI/JoystickHotkeyView';
import { ShortCutSet } from './ShortCutSet';
import { VirtualPointer } from './VirtualPointer';

const { A, B, X, Y, L2, R2, SELECT, START, UP, DOWN, LEFT, RIGHT } = GamepadButton;

const COOLDOWN_MS = 200;
const ZOOM_STEPS = 2;
const TURN_DEGREES = 5;

/** What other buttons do while Select is held. If several are down, the first of this list acts. */
const SELECT_ACTIONS: readonly (readonly [button: number, action: () => void])[] = [
    [UP, () => GamepadActions.cameraZoom(-ZOOM_STEPS)],
    [DOWN, () => GamepadActions.cameraZoom(ZOOM_STEPS)],
    [LEFT, () => GamepadActions.cameraAngle(-TURN_DEGREES)],
    [RIGHT, () => GamepadActions.cameraAngle(TURN_DEGREES)],
    [START, () => pressKey(closePointed)],
];
const DIRECTIONS: readonly (readonly [button: number, direction: SlotDirection])[] = [
    [UP, 'up'],
    [DOWN, 'down'],
    [LEFT, 'left'],
    [RIGHT, 'right'],
];

let isCoolingDown = false;
/** After the choice of a hotkey, buttons do nothing until all of them have been released. */
let isWaitingForRelease = false;
/** Buttons that are still down but have acted, and do nothing more until they are released. */
const spent = new Set<number>();
/** For each button that is down, the window (or the map) on which it acted first. */
const firstTargets = new Map<number, Element>();
/** The windows that the last press of Select has opened: the details of an item or skill. */
let details: readonly GUIComponent[] = [];

function leaveOutSpent(buttons: ButtonStates): ButtonStates {
    for (const done of [spent, firstTargets]) {
        for (const button of done.keys()) if (!isDown(buttons, button)) done.delete(button);
    }
    return spent.size === 0 ? buttons : new Map([...buttons].filter(([button]) => !spent.has(button)));
}

/**
 * Clicks with a button. While it is held it clicks on a window only once, and never on one that its press has opened.
 */
function click(button: number, isButtonHeld: boolean, act: (isButtonHeld: boolean) => void): void {
    const target = VirtualPointer.getWindow();
    const first = firstTargets.get(button) ?? target;
    firstTargets.set(button, first);
    if (target !== first || (isButtonHeld && target !== Renderer.canvas)) spent.add(button);
    if (target === first) act(isButtonHeld);
}

function pressKey(press: () => void): void {
    press();
    spent.add(START);
}

const listWindows = () => [...UIManager.components.values()].filter(({ isShown }) => isShown);

/**
 * Presses Escape for the window under the pointer. If Select, which is still held, has opened details there on the way,
 * they close too.
 */
function closePointed(): void {
    if (firstTargets.has(SELECT)) for (const window of details) window.hide();
    const host = VirtualPointer.getWindow();
    listWindows()
        .find(({ _host }) => _host === host)
        ?.focus();
    GamepadActions.escape();
}

function coolDown(): void {
    isCoolingDown = true;
    setTimeout(() => {
        isCoolingDown = false;
    }, COOLDOWN_MS);
}

function runSelectAction(buttons: ButtonStates): boolean {
    const action = SELECT_ACTIONS.find(([button]) => isDown(buttons, button))?.[1];
    if (action) {
        action();
        return true;
    }
    // Select opens the details of an item or skill. A second call while it is held would close them again.
    if (firstTargets.has(SELECT)) return false;
    const before = listWindows();
    if (!GamepadActions.showinfo()) return false;
    details = listWindows().filter((window) => !before.includes(window));
    firstTargets.set(SELECT, VirtualPointer.getWindow());
    return true;
}

/** Handles Select, Start and the direction pad. True when one of them did something. */
function runSpecial(buttons: ButtonStates): boolean {
    if (isHeld(buttons, SELECT) && runSelectAction(buttons)) return true;
    const direction = DIRECTIONS.find(([button]) => isDown(buttons, button))?.[1];
    if (direction) GamepadActions.navigateDpad(direction);
    else if (isDown(buttons, START)) pressKey(GamepadActions.enter);
    else return false;
    return true;
}

function changeSet(buttons: ButtonStates): boolean {
    if (!isHeld(buttons, L2) || !isHeld(buttons, R2)) return false;
    ShortCutSet.toggle();
    JoystickHotkeyView.updateSetIndicator();
    JoystickHotkeyView.sync();
    return true;
}

/** Handles A, B, X and Y while no shoulder button is held. True when one of them is down. */
function runWorldActions(buttons: ButtonStates): boolean {
    if (GamepadMapping.getGroup(buttons) !== '') return false;
    if (isDown(buttons, A)) click(A, isHeld(buttons, A), GamepadActions.leftClick);
    if (isDown(buttons, B)) click(B, isHeld(buttons, B), GamepadActions.rightClick);
    if (isDown(buttons, X)) GamepadActions.attackTargeted();
    if (isDown(buttons, Y)) GamepadActions.pickUpItem();
    return [A, B, X, Y].some((button) => isDown(buttons, button));
}

function runHotkey(buttons: ButtonStates): boolean {
    const index = GamepadMapping.getShortcutIndex(buttons);
    if (index < 0) return false;
    GamepadActions.executeShortcut(index, GamepadMapping.getGroup(buttons));
    return true;
}

export const GamepadButtons = {
    /** Runs the actions of the buttons that are down. Returns whether there was one. */
    update(buttons: ButtonStates): boolean {
        const live = leaveOutSpent(buttons);
        if (isCoolingDown) return false;
        if (JoystickSelectionUI.active()) {
            JoystickSelectionUI.handleGamepadInput(buttons);
            isWaitingForRelease = true;
            return false;
        }
        JoystickHotkeyView.updateVisuals(buttons);
        isWaitingForRelease &&= [...buttons.keys()].some((button) => isDown(buttons, button));
        if (isWaitingForRelease) return false;
        const hasRunSpecial = runSpecial(live);
        const hasChangedSet = changeSet(live);
        const hasActed = hasRunSpecial || hasChangedSet || runWorldActions(live) || runHotkey(live);
        if (hasActed) coolDown();
        return hasActed;
    },
};
