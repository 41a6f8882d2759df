import { Session } from '../../core/state/Session';
import { getPlayer } from '../../entities/getPlayer';
import { PACKET } from '../../network/packets/PACKET';
import { sendRequest } from '../../network/sendRequest';
import { signLine } from '../../windows/chat/commands/socialCommands';

/** Names the login and the character that plays; undefined while none does. A map change keeps it. */
export const getSessionIdentity = (): string | undefined =>
    Session.Playing && getPlayer() ? `${Session.AuthCode}:${Session.GID}` : undefined;

/** Says a command in the public chat; false while nobody plays. Every sender adds its own refusals to this one. */
export function sayCommand(text: string): boolean {
    if (!getSessionIdentity()) return false;
    sendRequest(PACKET.CZ.REQUEST_CHAT, { msg: signLine(text) });
    return true;
}
