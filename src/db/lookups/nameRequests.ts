/*
 * Asks the map server for a character's name by its id, and registers one handler for both kinds
 * of reply packet, so callers need not tell them apart.
 */
import { NetworkManager } from '../../network/NetworkManager';
import { PACKET } from '../../network/packets/PACKET';
import { sendRequest } from '../../network/sendRequest';
import type { NameReply } from '../state/DBState';

/** Asks the map server for a character's name. */
export const sendNameRequest = (id: number): void => sendRequest(PACKET.CZ.REQNAME_BYGID, { GID: id });

export function hookNameReplies(onReply: (reply: NameReply) => void): void {
    NetworkManager.hookPacket(PACKET.ZC.ACK_REQNAME_BYGID, onReply);
    NetworkManager.hookPacket(PACKET.ZC.ACK_REQNAME_BYGID2, onReply);
}
