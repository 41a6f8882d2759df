import { Session } from '../../core/state/Session';
import { PACKET } from '../../network/packets/PACKET';
import { sendRequest } from '../../network/sendRequest';
import { isWindowShown } from '../../ui/kit/isWindowShown';
import { LaphineSys } from '../../windows/crafting/boxes/LaphineSys';
import { LaphineUpg } from '../../windows/crafting/boxes/LaphineUpg';
import { ItemReform } from '../../windows/crafting/ItemReform/ItemReform';

const { CZ } = PACKET;

/** What the player's windows ask of the map server about items and settings. Items go by inventory index. */
export const itemRequests = {
    drop(index: number, count: number): void {
        if (count !== 0) sendRequest(CZ.ITEM_THROW, { Index: index, count });
    },

    /** False when the item is meant for an open window instead. */
    use(index: number): boolean {
        if ([LaphineSys, LaphineUpg, ItemReform].some((window) => isWindowShown(window))) return false;
        sendRequest(CZ.USE_ITEM, { index, AID: Number(Session.Entity?.GID) });
        return true;
    },

    equip: (index: number, wearLocation: number) => sendRequest(CZ.REQ_WEAR_EQUIP, { index, wearLocation }),
    unequip: (index: number) => sendRequest(CZ.REQ_TAKEOFF_EQUIP, { index }),
    removeCart: () => sendRequest(CZ.REQ_CARTOFF),
    addToSwitch: (index: number, wearLocation: number) =>
        sendRequest(CZ.REQ_WEAR_SWITCHEQUIP_ADD, { index, wearLocation }),
    removeFromSwitch: (index: number) => sendRequest(CZ.REQ_WEAR_SWITCHEQUIP_REMOVE, { index }),
    setConfig: (Config: number, Value: number) => sendRequest(CZ.CONFIG, { Config, Value }),
};
