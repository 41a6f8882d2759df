import { Session } from '../../core/state/Session';
import { getPlayer } from '../../entities/getPlayer';
import { PACKET } from '../../network/packets/PACKET';
import { sendRequest } from '../../network/sendRequest';
import { signLine } from '../../windows/chat/commands/socialCommands';

/**
 * A text that identifies the login and the character that is played. It stays the same when the map changes, and is
 * undefined while nobody plays.
 */
export const getSessionIdentity = (): string | undefined =>
    Session.Playing && getPlayer() ? `${Session.AuthCode}:${Session.GID}` : undefined;

/** Sends a command through the public chat. False while nobody plays; callers check their own further conditions. */
export function sayCommand(text: string): boolean {
    if (!getSessionIdentity()) return false;
    sendRequest(PACKET.CZ.REQUEST_CHAT, { msg: signLine(text) });
    return true;
}
