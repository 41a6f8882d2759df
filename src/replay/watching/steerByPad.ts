import { GamepadButton } from '../../controls/gamepad/GamepadButton';
import { GamepadControl } from '../../controls/gamepad/GamepadControl';
import { Disposables } from '../../core/Disposables';
import { every } from '../../core/every';
import { MapScene } from '../../scene/MapScene';
import type { PlaybackBar } from './PlaybackBar';

const { A, START, LEFT, RIGHT, UP, DOWN } = GamepadButton;
const POLL_MS = 50;

/** Gives the gamepad to the playback bar: its buttons would use skills and fill the hotkey bar. */
export function steerByPad(bar: PlaybackBar): () => void {
    const actions = new Map<number, () => void>([
        [A, () => bar.press()],
        [START, () => bar.press()],
        [LEFT, () => bar.moveFocus(-1)],
        [UP, () => bar.moveFocus(-1)],
        [RIGHT, () => bar.moveFocus(1)],
        [DOWN, () => bar.moveFocus(1)],
    ]);
    let down: readonly number[] = [];
    const poll = () => {
        const pad = navigator.getGamepads?.().find((candidate) => candidate !== null);
        const before = down;
        down = [...actions.keys()].filter((button) => pad?.buttons[button]?.pressed);
        for (const button of down) if (!before.includes(button)) actions.get(button)?.();
    };
    const owned = new Disposables();
    // Every map that is entered starts it anew.
    owned.add(MapScene.onEntering(GamepadControl.dispose));
    owned.add(every(POLL_MS, poll));
    return () => owned.dispose();
}
