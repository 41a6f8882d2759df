import { Session } from '../../core/state/Session';
import type { RequestStructure } from '../../network/packets/layout/request';
import { PACKET } from '../../network/packets/PACKET';
import { sendRequest } from '../../network/sendRequest';

const { CZ } = PACKET;

/** Makes a function that asks the server to move items from one place to another; for a count of 0 it sends nothing. */
export const moveRequest =
    (Structure: RequestStructure<{ index: number; count: number }>) =>
    (index: number, count: number): void => {
        if (count > 0) sendRequest(Structure, { index, count });
    };

/** The places that hold the player's items, by the names of their windows. */
export type Place = 'Inventory' | 'Storage' | 'CartItems';

/** The request that moves a thing, by the place where it lies and the place where it goes. */
const MOVES: Readonly<Record<Place, Readonly<Partial<Record<Place, Parameters<typeof moveRequest>[0]>>>>> = {
    Inventory: { Storage: CZ.MOVE_ITEM_FROM_BODY_TO_STORE, CartItems: CZ.MOVE_ITEM_FROM_BODY_TO_CART },
    Storage: { Inventory: CZ.MOVE_ITEM_FROM_STORE_TO_BODY, CartItems: CZ.MOVE_ITEM_FROM_STORE_TO_CART },
    CartItems: { Inventory: CZ.MOVE_ITEM_FROM_CART_TO_BODY, Storage: CZ.MOVE_ITEM_FROM_CART_TO_STORE },
};

/** Requests about the player's items, which are named by their index. The lists change when the server answers. */
export const itemRequests = {
    move(from: Place, to: Place, index: number, count: number): void {
        const Structure = MOVES[from][to];
        if (Structure) moveRequest(Structure)(index, count);
    },

    drop(index: number, count: number): void {
        if (count > 0) sendRequest(CZ.ITEM_THROW, { Index: index, count });
    },

    /** Attaches an item to the letter that the player writes in the newer mail system. */
    reqMoveItemToWriteWodex: moveRequest(CZ.REQ_ADD_ITEM_WODEX),

    use: (index: number) => sendRequest(CZ.USE_ITEM, { index, AID: Number(Session.Entity?.GID) }),
    equip: (index: number, wearLocation: number) => sendRequest(CZ.REQ_WEAR_EQUIP, { index, wearLocation }),
    unequip: (index: number) => sendRequest(CZ.REQ_TAKEOFF_EQUIP, { index }),
};
