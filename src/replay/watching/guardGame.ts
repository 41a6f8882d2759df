import { Disposables } from '../../core/Disposables';
import { KeyState } from '../../core/input/KeyState';
import { listen } from '../../core/listen';
import { onFreeze, Session } from '../../core/state/Session';
import { shownFreezeWindows } from '../../ui/window/shownFreezeWindows';
import { UIManager } from '../../ui/window/UIManager';
import { lookAround } from './lookAround';
import type { PlaybackBar } from './PlaybackBar';

const PRESSES = ['pointerdown', 'mousedown', 'touchstart', 'click', 'dblclick', 'contextmenu', 'dragstart'];
/** A window may be moved, folded, closed and leafed through, the mini map be used, and a message be closed. */
const ALLOWED = '#hvl-playback, .titlebar, [data-close], .tabs, .ui-tabs, #MiniMap, #MiniMapV2, #WinMSG, #WinError';
const MESSAGES = '#WinMSG, #WinError';
/** What the recorded player was asked: the answer is in the recording. */
const QUESTIONS: ReadonlySet<string> = new Set(['WinPrompt', 'InputBox', 'NpcBox', 'NpcMenu', 'NpcStore']);
/** Further than that, a press is no press but a turn of the view or a swipe. */
const MOVE_PIXELS = 10;
const FIELDS = 'input, textarea, select, [contenteditable]';

const isIn = (event: Event, selector: string) =>
    event.composedPath().some((node) => node instanceof Element && node.matches(selector));

function closeQuestions(): boolean {
    const open = [...UIManager.components.values()].filter(({ name, __active }) => __active && QUESTIONS.has(name));
    for (const question of open) question.remove();
    return open.length > 0;
}

/**
 * Keeps every press and key from the scene and the windows, and says so. Nothing would come of it: there is no server,
 * and what a window changes by itself would look as if it had worked.
 */
export function guardGame(bar: PlaybackBar): () => void {
    const owned = new Disposables();
    let pressedAt = { x: 0, y: 0 };
    const onPress = (event: MouseEvent | TouchEvent) => {
        if (isIn(event, ALLOWED)) return;
        event.stopImmediatePropagation();
        // A finger still scrolls lists.
        if (event.type !== 'touchstart' || isIn(event, FIELDS)) event.preventDefault();
        if (!(event instanceof MouseEvent)) return;
        const { x, y } = event;
        if (event.type === 'pointerdown') pressedAt = { x, y };
        const hasMoved = Math.hypot(x - pressedAt.x, y - pressedAt.y) > MOVE_PIXELS;
        if (event.type === 'click' && !hasMoved && !closeQuestions()) bar.explain();
    };
    const keys = new Map<number, () => void>([
        [KeyState.ENTER, () => bar.press()],
        [KeyState.SPACE, () => bar.press()],
        [KeyState.TAB, () => bar.moveFocus(1)],
        [KeyState.RIGHT, () => bar.moveFocus(1)],
        [KeyState.LEFT, () => bar.moveFocus(-1)],
        [KeyState.ESCAPE, () => void (closeQuestions() || bar.explain())],
    ]);
    const onKey = (event: KeyboardEvent) => {
        if (document.querySelector(MESSAGES)) return;
        event.stopImmediatePropagation();
        const act = keys.get(event.keyCode);
        // The browser's own keys stay.
        if (act || event.key.length === 1) event.preventDefault();
        act?.();
    };
    // First, since the guard keeps presses from all that listen later.
    owned.add(lookAround());
    for (const type of PRESSES) owned.add(listen(window, type, onPress, { capture: true, passive: false }));
    owned.add(listen(window, 'keydown', onKey, { capture: true }));

    const freeze = () => {
        Session.FreezeUI = true;
    };
    freeze();
    // A window that freezes the map gives it back when it closes.
    const stopFreezing = onFreeze(freeze);
    owned.add(() => {
        stopFreezing();
        Session.FreezeUI = shownFreezeWindows.size > 0;
    });
    return () => owned.dispose();
}
