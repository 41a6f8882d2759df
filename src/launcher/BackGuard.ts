import { listen } from '../core/listen';

/**
 * How many entries the guard adds to the browser's history. With one, two quick presses of "Back" could leave the page.
 */
const GUARDS = 2;

interface GuardState {
    readonly guard: number;
}

/** Called when the player presses "Back". Undefined while "Back" may leave the page. */
let handleBack: (() => void) | undefined;
/** The number of the history entry to which the page is returning. The browser moves later than it is told to. */
let goal: number | undefined;
let lastGuard = 0;
let isWatching = false;

const getGuard = (): number => (history.state as GuardState | null)?.guard ?? 0;

function addGuards(): void {
    if (!handleBack) return;
    for (let guard = getGuard() + 1; guard <= GUARDS; guard++) history.pushState({ guard } satisfies GuardState, '');
    lastGuard = GUARDS;
}

function moveTo(guard: number): void {
    const steps = guard - getGuard();
    goal = steps === 0 ? undefined : guard;
    if (steps === 0) addGuards();
    else history.go(steps);
}

function onMoved(): void {
    const guard = getGuard();
    // "Back" may be pressed again while the page is still returning from the last press.
    const isBack = guard < lastGuard && goal !== 0;
    lastGuard = guard;
    moveTo(goal ?? (handleBack ? GUARDS : guard));
    if (isBack) handleBack?.();
}

function watchMoves(): void {
    if (isWatching) return;
    isWatching = true;
    lastGuard = getGuard();
    listen(window, 'popstate', onMoved);
}

/**
 * Keeps "Back" from leaving the page. A gesture at the screen's edge, a phone's button and the browser's own button all
 * go back by one entry in the browser's history. The guard adds entries that belong to this page, so going back stays
 * on the page, which then returns to the newest entry.
 */
export const BackGuard = {
    /** Does what "Back" means inside the running game, and returns whether it meant anything. Set by online play. */
    goBackInGame: (): boolean => false,

    /** Call this when the player presses something. Without a press, the browser passes over the entries. */
    start(onBack: () => void): void {
        watchMoves();
        handleBack = onBack;
        if (goal === undefined) addGuards();
    },

    /**
     * Lets "Back" leave the page again, even if the page was reloaded and its history still has entries of the guard.
     */
    stop(): void {
        watchMoves();
        handleBack = undefined;
        // A page that is still returning to another entry goes on from there.
        if (goal === undefined) moveTo(0);
        else goal = 0;
    },
};
