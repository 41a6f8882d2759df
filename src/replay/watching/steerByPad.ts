import { GamepadButton } from '../../controls/gamepad/GamepadButton';
import { GamepadControl } from '../../controls/gamepad/GamepadControl';
import { Disposables } from '../../core/Disposables';
import { every } from '../../core/every';
import { MapScene } from '../../scene/MapScene';
import type { PlaybackBar } from './PlaybackBar';

const { A, START, LEFT, RIGHT, UP, DOWN } = GamepadButton;
const POLL_MS = 50;

/** Makes the gamepad control the playback bar. Otherwise its buttons would use skills and fill the hotkey bar. */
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
    // Every new map starts the game's own gamepad control again, so it is stopped each time.
    owned.add(MapScene.onEntering(GamepadControl.dispose));
    owned.add(every(POLL_MS, poll));
    return () => owned.dispose();
}
