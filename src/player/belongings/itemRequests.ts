import { Session } from '../../core/state/Session';
import type { RequestStructure } from '../../network/packets/layout/request';
import { PACKET } from '../../network/packets/PACKET';
import { sendRequest } from '../../network/sendRequest';

const { CZ } = PACKET;

/** Makes a request that moves items from one place to another; moving none asks nothing. */
export const moveRequest =
    (Structure: RequestStructure<{ index: number; count: number }>) =>
    (index: number, count: number): void => {
        if (count > 0) sendRequest(Structure, { index, count });
    };

/** What is asked about things of the bag, which go by their index. The bag changes with the answers. */
export const itemRequests = {
    drop(index: number, count: number): void {
        if (count > 0) sendRequest(CZ.ITEM_THROW, { Index: index, count });
    },

    use: (index: number) => sendRequest(CZ.USE_ITEM, { index, AID: Number(Session.Entity?.GID) }),
    equip: (index: number, wearLocation: number) => sendRequest(CZ.REQ_WEAR_EQUIP, { index, wearLocation }),
    unequip: (index: number) => sendRequest(CZ.REQ_TAKEOFF_EQUIP, { index }),
};
