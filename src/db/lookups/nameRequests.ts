import { PACKETVER } from '../../core/state/PACKETVER';
import { NetworkManager } from '../../network/NetworkManager';
import { PACKET } from '../../network/packets/PACKET';
import type { NameReply } from '../state/DBState';

const SECOND_REQUEST_DATE = 20_180_307;

/** Asks the map server for a character's name. */
export function sendNameRequest(id: number): void {
    const { REQNAME_BYGID, REQNAME_BYGID2 } = PACKET.CZ;
    const request = PACKETVER.value >= SECOND_REQUEST_DATE ? new REQNAME_BYGID2() : new REQNAME_BYGID();
    request.GID = id;
    NetworkManager.sendPacket(request);
}

export function hookNameReplies(onReply: (reply: NameReply) => void): void {
    NetworkManager.hookPacket(PACKET.ZC.ACK_REQNAME_BYGID, onReply);
    NetworkManager.hookPacket(PACKET.ZC.ACK_REQNAME_BYGID2, onReply);
}
