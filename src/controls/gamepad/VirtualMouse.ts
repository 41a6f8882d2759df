import { vec4 } from 'gl-matrix';
import { KeyState } from '../../core/input/KeyState';
import { MouseState } from '../../core/input/MouseState';
import { Session } from '../../core/state/Session';
import type { Entity } from '../../entities/Entity';
import { ControlsPreferences } from '../../preferences/ControlsPreferences';
import { Camera } from '../../renderer/camera/Camera';
import { Renderer } from '../../renderer/frame/Renderer';
import { sendKey } from '../map/pressGameKey';
import { findNextSlot, findSlot, revealSlot, type SlotDirection } from './findNextSlot';
import { GamepadActions } from './GamepadActions';
import { VirtualPointer } from './VirtualPointer';

/** By the `button` of mouse events. */
const LEFT = 0;
const RIGHT = 2;

const PAGE_CLICK_MS = 50;
const PRESS_MS = 100;
const QUICK_CAST_DELAY_MS = 100;
/** How far above an entity's feet the pointer is put, in pixels. */
const ABOVE_FEET = 13;

const ARROW_KEYS: Readonly<Record<SlotDirection, number>> = {
    up: KeyState.UP,
    down: KeyState.DOWN,
    left: KeyState.LEFT,
    right: KeyState.RIGHT,
};

interface Press {
    readonly button: number;
    readonly durationMs: number;
    /** Only a press that bubbles reaches the map's input. */
    readonly bubbles: boolean;
    /** Ends with a click event. */
    readonly isClick: boolean;
}

const point = vec4.create();

const clamp = (value: number, max: number) => Math.max(0, Math.min(value, max));

function dispatchMouse(target: Element, type: string, button: number, bubbles = true): void {
    const { x, y } = MouseState.screen;
    const options = { button, clientX: x, clientY: y, bubbles, cancelable: true, composed: true, view: window };
    target.dispatchEvent(new MouseEvent(type, options));
}

function press(target: Element, { button, durationMs, bubbles, isClick }: Press): void {
    const isOnMap = target === Renderer.canvas;
    if (isOnMap && Session.FreezeUI) return;
    // Presses on a window go on to the page, where the map listens.
    MouseState.intersect = isOnMap;
    dispatchMouse(target, 'mousedown', button, bubbles);
    setTimeout(() => {
        if (!isOnMap) MouseState.intersect = false;
        // A press that has taken its element away is still released, for those who listen to the page.
        dispatchMouse(target.isConnected ? target : document.body, 'mouseup', button, bubbles);
        if (isClick && target.isConnected) dispatchMouse(target, 'click', button);
        // Else the cursor would go on pointing at what it has clicked.
        if (!isOnMap) dispatchMouse(target, 'mouseout', button);
        VirtualPointer.updatePicking();
    }, durationMs);
}

const pressMap = (button: number) =>
    press(Renderer.canvas, { button, durationMs: PRESS_MS, bubbles: true, isClick: false });

/** The gamepad's mouse and keys. It shares the pointer with the real mouse. */
export const VirtualMouse = {
    /** By the deflection of a stick, y downward. */
    move(dx: number, dy: number): void {
        const { joySense } = ControlsPreferences;
        // Where a finger has taken the pointer away, it begins anew in the middle.
        const { x, y } =
            MouseState.screen.x < 0 ? { x: Renderer.width / 2, y: Renderer.height / 2 } : MouseState.screen;
        VirtualPointer.moveTo(clamp(x + dx * joySense, Renderer.width), clamp(y + dy * joySense, Renderer.height));
    },

    moveMouseToEntity({ position }: Entity): void {
        vec4.set(point, position[0] + 0.5, -position[2], position[1] + 0.5, 1);
        vec4.transformMat4(point, point, Camera.modelView);
        vec4.transformMat4(point, point, Camera.projection);
        const w = point[3] || 1;
        const halfWidth = Renderer.width / 2;
        const halfHeight = Renderer.height / 2;
        const x = halfWidth + Math.round((halfWidth * point[0]) / w);
        const y = halfHeight - Math.round((halfHeight * point[1]) / w);
        VirtualPointer.moveTo(x, y - ABOVE_FEET);
    },

    leftClick(isClick: boolean): void {
        const element = VirtualPointer.getElement();
        if (!element) pressMap(LEFT);
        else if (!ControlsPreferences.joyDisableVirtualMouse) {
            press(element, { button: LEFT, durationMs: PAGE_CLICK_MS, bubbles: true, isClick });
        }
    },

    /** Held over an item or a skill, it asks for a place on the hotkey bar. */
    rightClick(isButtonHeld: boolean): void {
        const element = VirtualPointer.getElement();
        if (!element || element === Renderer.canvas) {
            pressMap(RIGHT);
            return;
        }
        const slot = isButtonHeld ? findSlot(element) : null;
        if (slot && GamepadActions.openSelectionWindow(slot)) return;
        if (ControlsPreferences.joyDisableVirtualMouse) return;
        press(element, { button: RIGHT, durationMs: PRESS_MS, bubbles: false, isClick: false });
    },

    /** Uses a skill that waits for its target on what is under the pointer. */
    quickCastClick(): void {
        if (Session.FreezeUI) return;
        // The next frames find what is there.
        MouseState.intersect = true;
        setTimeout(() => {
            if (MouseState.state === MouseState.MOUSE_STATE.USESKILL) pressMap(LEFT);
            else VirtualPointer.updatePicking();
        }, QUICK_CAST_DELAY_MS);
    },

    /** Whether there is an item or a skill under the pointer to open a menu for. */
    contextMenu(): boolean {
        const element = VirtualPointer.getElement();
        if (!element || !findSlot(element)) return false;
        dispatchMouse(element, 'contextmenu', RIGHT);
        return true;
    },

    /** Goes from slot to slot; elsewhere it presses the arrow keys. */
    navigateDraggableItems(direction: SlotDirection): void {
        const slot = findSlot(VirtualPointer.getElement());
        if (!slot) {
            sendKey(document, ARROW_KEYS[direction]);
            return;
        }
        const next = findNextSlot(slot, direction);
        if (!next) return;
        revealSlot(next);
        const { left, top, width, height } = next.getBoundingClientRect();
        VirtualPointer.moveTo(left + width / 2, top + height / 2);
    },

    changeCameraZoom(delta: number): void {
        Camera.setZoom(delta);
    },

    /** Takes degrees. */
    changeCameraAngle(delta: number): void {
        const { angle, angleFinal } = Camera;
        angleFinal[1] += delta;
        // Past a full turn the view would spin after its goal for ever, so both go back by one.
        const turns = Math.trunc(angleFinal[1] / 360) * 360;
        angleFinal[1] -= turns;
        angle[1] -= turns;
        Camera.updateState();
        Camera.save();
    },

    esc(): void {
        sendKey(document, KeyState.ESCAPE);
    },

    enter(): void {
        sendKey(document, KeyState.ENTER);
    },
};
