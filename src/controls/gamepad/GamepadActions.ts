import { every } from '../../core/every';
import { bag } from '../../player/belongings/bag';
import { hotkeys } from '../../player/skills/hotkeys';
import { ControlsPreferences } from '../../preferences/ControlsPreferences';
import { ShortCut } from '../../windows/skills/ShortCut/ShortCut';
import { unlessFrozen } from '../map/unlessFrozen';
import type { SlotDirection } from './findNextSlot';
import { buttonStates } from './GamepadButton';
import { GamepadMapping, type HotkeyGroup } from './GamepadMapping';
import { GamepadTarget } from './GamepadTarget';
import { JoystickSelectionUI } from './JoystickSelectionUI/JoystickSelectionUI';
import { openSelectionWindow } from './openSelectionWindow';
import { PlayerActions } from './PlayerActions';
import { VirtualMouse } from './VirtualMouse';

const CAST_ON_RELEASE = 1;
const CAST_AT_ONCE = 2;
const RELEASE_CHECK_MS = 50;

/** Cancels the skill that is cast when the shoulder buttons are released. */
let dropPendingCast: (() => void) | undefined;

function endPendingCast(): void {
    dropPendingCast?.();
    dropPendingCast = undefined;
}

function castOnRelease(group: HotkeyGroup): void {
    endPendingCast();
    GamepadActions.cancelQuick = false;
    dropPendingCast = every(RELEASE_CHECK_MS, () => {
        const isReleased = GamepadMapping.getGroup(buttonStates) !== group;
        if (!isReleased && !GamepadActions.cancelQuick) return;
        endPendingCast();
        if (isReleased) VirtualMouse.quickCastClick();
    });
}

/** What the gamepad's buttons and sticks do. */
export const GamepadActions = {
    /**
     * True when the player has walked since a skill began to wait for the release of its buttons. It is then not cast.
     */
    cancelQuick: false,

    /** Cancels a waiting skill and closes the choice of a hotkey. */
    dispose(): void {
        endPendingCast();
        JoystickSelectionUI.hideSelection();
    },

    /** Uses a slot of the hotkey bar. The quick cast setting decides how a skill that needs a target is cast. */
    executeShortcut: unlessFrozen((index: number, group: HotkeyGroup) => {
        const hotkey = hotkeys.find(index);
        if (!hotkey || (!hotkey.isSkill && !bag.carried.findById(hotkey.ID))) return;
        const { attackTargetMode, joyQuick } = ControlsPreferences;
        const target = hotkey.isSkill && attackTargetMode !== 0 ? GamepadTarget.getEntity() : undefined;
        if (target) VirtualMouse.moveMouseToEntity(target);
        ShortCut.onShortCut({ cmd: `EXECUTE${index}` });
        if (joyQuick === CAST_AT_ONCE) VirtualMouse.quickCastClick();
        else if (joyQuick === CAST_ON_RELEASE) castOnRelease(group);
    }),

    openSelectionWindow,

    leftClick(isHeld: boolean): void {
        VirtualMouse.leftClick(isHeld);
    },

    rightClick(isHeld: boolean): void {
        VirtualMouse.rightClick(isHeld);
    },

    moveCursor(dx: number, dy: number): void {
        VirtualMouse.move(dx, dy);
    },

    escape(): void {
        VirtualMouse.esc();
    },

    enter(): void {
        VirtualMouse.enter();
    },

    showinfo: (): boolean => VirtualMouse.contextMenu(),

    navigateDpad(direction: SlotDirection): void {
        VirtualMouse.navigateDraggableItems(direction);
    },

    cameraZoom: unlessFrozen((delta: number) => VirtualMouse.changeCameraZoom(delta)),
    cameraAngle: unlessFrozen((delta: number) => VirtualMouse.changeCameraAngle(delta)),
    pickUpItem: unlessFrozen(() => PlayerActions.pickUp()),
    attackTargeted: unlessFrozen(() => PlayerActions.attack()),
    moveCharacter: unlessFrozen((x: number, y: number) => PlayerActions.move(x, y)),
};
