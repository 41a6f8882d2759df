import { PACKETVER } from '../../core/state/PACKETVER';
import { NetworkManager } from '../../network/NetworkManager';
import type { Request, RequestStructure } from '../../network/packets/layout/request';
import { PACKET } from '../../network/packets/PACKET';

/** From this client date on, these requests have names of their own that end in 2. */
const FIRST_DATE_OF_NEW_NAMES = 20_180_307;
const RENAMED: ReadonlySet<string> = new Set([
    'REQNAME',
    'ITEM_PICKUP',
    'REQUEST_MOVE',
    'CHANGE_DIRECTION',
    'REQUEST_ACT',
]);

/** What the player asks of the map server by pointing at entities. */
interface RequestFields {
    REQNAME: { AID: number };
    ITEM_PICKUP: { ITAID: number };
    REQUEST_MOVE: { dest: readonly [x: number, y: number] };
    CHANGE_DIRECTION: { headDir: number; dir: number };
    REQUEST_ACT: { targetGID: number; action: number };
    CANCEL_LOCKON: object;
    CONTACTNPC: { NAID: number; type: number };
    REQ_CLICK_TO_BUYING_STORE: { makerAID: number };
    REQ_BUY_FROMMC: { AID: number };
    REQ_ENTER_ROOM: { roomID: number; passwd: string };
}

export const entityRequests = {
    create<Name extends keyof RequestFields>(name: Name, fields: RequestFields[Name]): Request<RequestFields[Name]> {
        const isRenamed = RENAMED.has(name) && PACKETVER.value >= FIRST_DATE_OF_NEW_NAMES;
        const structures: Readonly<Record<string, unknown>> = PACKET.CZ;
        const Structure = structures[isRenamed ? `${name}2` : name] as
            | RequestStructure<RequestFields[Name]>
            | undefined;
        if (!Structure) throw new Error(`entityRequests::create() - No packet structure for ${name}`);
        return Object.assign(new Structure(), fields);
    },

    send<Name extends keyof RequestFields>(name: Name, fields: RequestFields[Name]): void {
        NetworkManager.sendPacket(entityRequests.create(name, fields));
    },
};
