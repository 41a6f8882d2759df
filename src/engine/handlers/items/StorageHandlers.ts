import { hasFeature } from '../../../core/state/features';
import { spans } from '../../../core/state/spans';
import type { ItemEntry } from '../../../db/lookups/items/ItemEntry';
import { AwaitedAnswer } from '../../../network/AwaitedAnswer';
import { handle, hookPackets, type PacketOf } from '../../../network/hookPackets';
import { PACKET } from '../../../network/packets/PACKET';
import { sendRequest } from '../../../network/sendRequest';
import { storage } from '../../../player/belongings/storage';
import { Storage } from '../../../windows/items/Storage/Storage';
import { beginList, endList, getRecords, LIST_OWNER, reportUnknownOwner, toEntry } from './itemLists';

const { CZ, ZC } = PACKET;

/** Items of the storage that is being opened. The packet with the counts completes them. */
const buffer: ItemEntry[] = [];
let storageName = '';
spans.stay.onEnd(() => {
    buffer.length = 0;
    storageName = '';
});

/**
 * Waits for the server's confirmation after the player has closed the storage. Packets that arrive meanwhile must not
 * open it again.
 */
const closing = new AwaitedAnswer();

export function openStorage(): void {
    if (closing.isWaiting || Storage.isShown) return;
    storage.clear();
    Storage.show();
    Storage.setTitle(hasFeature('storageNames') ? storageName : '');
}

function onCounts({ curCount, maxCount }: PacketOf<typeof ZC.NOTIFY_STOREITEM_COUNTINFO>): void {
    const entries = buffer.splice(0);
    openStorage();
    if (closing.isWaiting) return;
    Storage.setItemInfo(curCount, maxCount);
    for (const entry of entries) storage.set(entry);
}

function isKnownOwner(packetName: string, invType: number): boolean {
    if (invType > LIST_OWNER.GUILD_STORAGE) reportUnknownOwner(packetName, invType);
    return invType <= LIST_OWNER.GUILD_STORAGE;
}

function close(): void {
    closing.ask(() => sendRequest(CZ.CLOSE_STORE));
    Storage.hide();
}

function onClosed(): void {
    closing.settle();
    storage.clear();
    Storage.hide();
}

/** The storage, from its opening by the server until either side closes it. */
export const StorageHandlers = {
    init(): void {
        const lists = [
            ZC.STORE_NORMAL_ITEMLIST,
            ZC.STORE_NORMAL_ITEMLIST2,
            ZC.STORE_NORMAL_ITEMLIST3,
            ZC.STORE_NORMAL_ITEMLIST4,
            ZC.STORE_EQUIPMENT_ITEMLIST,
            ZC.STORE_EQUIPMENT_ITEMLIST2,
            ZC.STORE_EQUIPMENT_ITEMLIST3,
            ZC.STORE_EQUIPMENT_ITEMLIST4,
            ZC.STORE_EQUIPMENT_ITEMLIST5,
        ] as const;
        hookPackets([
            handle(lists, (packet) => buffer.push(...getRecords(packet))),
            handle(ZC.NOTIFY_STOREITEM_COUNTINFO, onCounts),
            handle(
                [ZC.ADD_ITEM_TO_STORE, ZC.ADD_ITEM_TO_STORE2, ZC.ADD_ITEM_TO_STORE3, ZC.ADD_ITEM_TO_STORE4],
                (item) => storage.add(toEntry(item)),
            ),
            handle(ZC.CLOSE_STORE, onClosed),
            handle(ZC.DELETE_ITEM_FROM_STORE, ({ index, count }) => storage.take(index, count)),
            handle(ZC.SPLIT_SEND_ITEMLIST_SET, ({ invType, name }) => {
                if (!isKnownOwner('SPLIT_SEND_ITEMLIST_SET', invType)) return;
                storageName = name;
                beginList(invType);
            }),
            handle(ZC.SPLIT_SEND_ITEMLIST_RESULT, ({ invType }) => {
                if (isKnownOwner('SPLIT_SEND_ITEMLIST_RESULT', invType)) endList(invType);
            }),
        ]);
        Storage.onClosePressed = close;
    },
};
