import { Disposables } from '../../core/Disposables';
import { KeyState } from '../../core/input/KeyState';
import { listen } from '../../core/listen';
import { onFreeze, Session } from '../../core/state/Session';
import { consumeKey } from '../../ui/kit/keys';
import { isBack } from '../../ui/window/keyRouting';
import { shownFreezeWindows } from '../../ui/window/shownFreezeWindows';
import { UIManager } from '../../ui/window/UIManager';
import { Escape } from '../../windows/options/Escape/Escape';
import { lookAround } from './lookAround';
import type { PlaybackBar } from './PlaybackBar';

const PRESSES = ['pointerdown', 'mousedown', 'touchstart', 'click', 'dblclick', 'contextmenu', 'dragstart'];
/**
 * What the player may still press: the controls that move, fold, close or leaf through a window, the mini map, messages,
 * and what "Back" shows in order to leave.
 */
const ALLOWED =
    '#hvl-playback, #game-menu, .titlebar, [data-close], .tabs, .ui-tabs, #MiniMap, #MiniMapV2, #WinMSG, #WinError';
const MESSAGES = '#WinMSG, #WinError';
/**
 * Windows that ask the player something. They take no presses, because the recorded player has answered them. The game
 * closes most of them only with the answer, so here any press does it.
 */
const QUESTIONS: ReadonlySet<string> = new Set([
    'WinPrompt',
    'WinDeal',
    'InputBox',
    'NpcBox',
    'NpcMenu',
    'NpcStore',
    'ItemSelection',
    'MakeItemSelection',
    'MakeArrowSelection',
    'RefineWeaponSelection',
    'ConvertItems',
    'ItemListWindowSelection',
    'MakeModelMessage',
    'SkillTargetSelection',
    'SlotMachine',
    'Vending',
]);
/** A press that moves farther than this is a swipe or turns the view. */
const MOVE_PIXELS = 10;
const FIELDS = 'input, textarea, select, [contenteditable]';

const isIn = (event: Event, selector: string) =>
    event.composedPath().some((node) => node instanceof Element && node.matches(selector));

function closeQuestions(): boolean {
    const open = [...UIManager.components.values()].filter(({ name, isShown }) => isShown && QUESTIONS.has(name));
    for (const question of open) question.hide();
    return open.length > 0;
}

/**
 * Blocks presses and keys for the scene and the windows, and tells the player so. They would do nothing without a
 * server, and changes inside a window would look as if they had worked.
 */
export function guardGame(bar: PlaybackBar): () => void {
    const owned = new Disposables();
    let pressedAt = { x: 0, y: 0 };
    const onPress = (event: MouseEvent | TouchEvent) => {
        if (isIn(event, ALLOWED)) return;
        event.stopImmediatePropagation();
        // Touches stay possible, so that a finger can scroll lists.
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
        // "Back" closes the windows, and then leads out of the recording.
        if (isBack(event)) {
            if (closeQuestions()) consumeKey(event);
            return;
        }
        event.stopImmediatePropagation();
        const act = keys.get(event.keyCode);
        // Keys such as F5 keep their function in the browser.
        if (act || event.key.length === 1) event.preventDefault();
        act?.();
    };
    // `lookAround` must listen first, because the guard keeps presses from all later listeners.
    owned.add(lookAround());
    for (const type of PRESSES) owned.add(listen(window, type, onPress, { capture: true, passive: false }));
    owned.add(listen(window, 'keydown', onKey, { capture: true }));

    // The menu opens by itself when the recorded player dies. It would cover the scene until the end.
    owned.add(Escape.onShown(() => Escape.hide()));
    owned.add(() => document.getElementById('game-menu')?.toggleAttribute('hidden', true));

    const freeze = () => {
        Session.FreezeUI = true;
    };
    freeze();
    // A window that freezes the map unfreezes it when it closes. The map is then frozen again.
    const stopFreezing = onFreeze(freeze);
    owned.add(() => {
        stopFreezing();
        Session.FreezeUI = shownFreezeWindows.size > 0;
    });
    return () => owned.dispose();
}
