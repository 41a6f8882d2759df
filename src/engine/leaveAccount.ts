import { Session } from '../core/state/Session';
import { spans } from '../core/state/spans';
import { saveHotkeys } from '../player/skills/hotkeySync';

/** Sends changed keys that the web service has not got yet. */
export function saveKeys(): void {
    if (Session.Playing) void saveHotkeys();
}

/** Ends everything that belongs to the account, for a return to the login or the title screen. */
export function leaveAccount(): void {
    saveKeys();
    spans.account.end();
}
