import { Session } from '../../core/state/Session';

/** Wraps an action so that it does nothing while a window waits for an answer. */
export const unlessFrozen =
    <Args extends unknown[]>(action: (...args: Args) => void) =>
    (...args: Args): void => {
        if (!Session.FreezeUI) action(...args);
    };
