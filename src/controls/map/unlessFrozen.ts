import { Session } from '../../core/state/Session';

/** An action of the game, which rests while a window wants an answer first. */
export const unlessFrozen =
    <Args extends unknown[]>(action: (...args: Args) => void) =>
    (...args: Args): void => {
        if (!Session.FreezeUI) action(...args);
    };
