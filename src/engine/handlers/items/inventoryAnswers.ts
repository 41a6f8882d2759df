import { fillPlaceholders } from '../../../core/text/formatText';
import { getItemName } from '../../../db/lookups/items/getItemName';
import type { ItemEntry } from '../../../db/lookups/items/ItemEntry';
import { getMessage } from '../../../db/lookups/messages';
import { EffectManager } from '../../../effects/EffectManager';
import { getPlayer } from '../../../entities/getPlayer';
import { AwaitedAnswer } from '../../../network/AwaitedAnswer';
import { handle, type PacketHook, type PacketOf } from '../../../network/hookPackets';
import { PACKET } from '../../../network/packets/PACKET';
import { sendRequest } from '../../../network/sendRequest';
import { bag } from '../../../player/belongings/bag';
import { cart } from '../../../player/belongings/cart';
import { storage } from '../../../player/belongings/storage';
import { addChatMessage } from '../../../player/chat/addChatMessage';
import { ChatType } from '../../../player/chat/lineKinds';
import { UIManager } from '../../../ui/window/UIManager';
import { roomOffer } from '../../../windows/items/Inventory/inventoryActions';
import { toggleItemDetails } from '../../../windows/items/ItemInfo/itemDetails';
import { getRecords, LIST_OWNER, noteListed, reportUnknownOwner } from './itemLists';
import { openStorage } from './StorageHandlers';

const { CZ, ZC } = PACKET;
const EXPANSION_STEP = 10;
const MSG_ASK_EXPANSION = 3561;
const MSG_EXPANDED = 3566;
const EXPANSION_REFUSALS: Readonly<Record<number, number>> = { 1: 3562, 2: 3563, 3: 3564, 4: 3565 };

const expansion = new AwaitedAnswer();

function onSplitList(packetName: string, invType: number, entries: readonly ItemEntry[]): void {
    noteListed(invType, entries);
    const isStorage = invType === LIST_OWNER.STORAGE || invType === LIST_OWNER.GUILD_STORAGE;
    // The storage opens with its first list. That can be any of its lists, because a server may leave out empty ones.
    if (isStorage) openStorage();
    if (invType === LIST_OWNER.INVENTORY) bag.setItems(entries);
    else if (invType === LIST_OWNER.CART) cart.setItems(entries);
    else if (isStorage) for (const entry of entries) storage.set(entry);
    else reportUnknownOwner(packetName, invType);
}

function onUsed(packet: PacketOf<typeof ZC.USE_ITEM_ACK | typeof ZC.USE_ITEM_ACK2>): void {
    if (!packet.result) return;
    const namesUser = 'AID' in packet;
    if (!namesUser || packet.AID === getPlayer()?.GID) bag.updateItem(packet.index, packet.count);
    if (namesUser) EffectManager.spamItem(packet.id, packet.AID);
}

function onOptionsChanged(packet: PacketOf<typeof ZC.CHANGE_ITEM_OPTION>): void {
    const { isDamaged, slot, Options, refiningLevel, enchantgrade } = packet;
    const changes = { IsDamaged: isDamaged, slot, Options, RefiningLevel: refiningLevel };
    const entry = bag.change(packet.index, enchantgrade === undefined ? changes : { ...changes, enchantgrade });
    if (entry) toggleItemDetails(entry, { compare: true });
}

function tellExpansionRefusal(result: number): void {
    if (result in EXPANSION_REFUSALS) addChatMessage(EXPANSION_REFUSALS[result]);
}

function onExpansionOffered({ result, itemId }: PacketOf<typeof ZC.ACK_OPEN_MSGBOX_EXTEND_BODYITEM_SIZE>): void {
    roomOffer.settle();
    // If the player has already confirmed the expansion, a repeated answer must not ask again.
    if (expansion.isWaiting) return;
    tellExpansionRefusal(result);
    const entry = result === 0 && bag.carried.findById(itemId);
    if (!entry) return;
    const { limit } = bag;
    const name = getItemName(entry, { plainText: true });
    UIManager.showPromptBox(
        fillPlaceholders(getMessage(MSG_ASK_EXPANSION), name, limit, limit + EXPANSION_STEP),
        'ok',
        'cancel',
        () => expansion.ask(() => sendRequest(CZ.REQ_EXTEND_BODYITEM_SIZE)),
        () => sendRequest(CZ.CLOSE_MSGBOX_EXTEND_BODYITEM_SIZE),
    );
}

export const listInventoryHooks = (): PacketHook[] => [
    handle(
        [
            ZC.NORMAL_ITEMLIST,
            ZC.NORMAL_ITEMLIST2,
            ZC.NORMAL_ITEMLIST3,
            ZC.NORMAL_ITEMLIST4,
            ZC.EQUIPMENT_ITEMLIST,
            ZC.EQUIPMENT_ITEMLIST2,
            ZC.EQUIPMENT_ITEMLIST3,
            ZC.EQUIPMENT_ITEMLIST4,
            ZC.EQUIPMENT_ITEMLIST5,
        ],
        (packet) => bag.setItems(getRecords(packet)),
    ),
    handle(ZC.SPLIT_SEND_ITEMLIST_NORMAL, ({ invType, ItemInfo }) =>
        onSplitList('SPLIT_SEND_ITEMLIST_NORMAL', invType, ItemInfo),
    ),
    handle([ZC.SPLIT_SEND_ITEMLIST_EQUIP, ZC.SPLIT_SEND_ITEMLIST_EQUIP2], ({ invType, ItemInfo }) =>
        onSplitList('SPLIT_SEND_ITEMLIST_EQUIP', invType, ItemInfo),
    ),
    handle(ZC.ITEM_THROW_ACK, ({ Index, count }) => bag.removeItem(Index, count)),
    handle(ZC.DELETE_ITEM_FROM_BODY, ({ Index, Count }) => bag.removeItem(Index, Count)),
    handle([ZC.USE_ITEM_ACK, ZC.USE_ITEM_ACK2], onUsed),
    handle(ZC.ITEM_FAVORITE, ({ index, favorite }) => bag.updatePlaceETCTab(index, favorite === 0)),
    handle(ZC.CHANGE_ITEM_OPTION, onOptionsChanged),
    // This packet is ignored. It tells from which share of the weight limit on HP and SP don't recover by themselves.
    handle(ZC.RECOVER_PENALTY_OVERWEIGHT, () => {}),
    handle(ZC.EXTEND_BODYITEM_SIZE, ({ type }) => bag.setExtension(type)),
    handle(ZC.ACK_OPEN_MSGBOX_EXTEND_BODYITEM_SIZE, onExpansionOffered),
    handle(ZC.ACK_EXTEND_BODYITEM_SIZE, ({ result }) => {
        expansion.settle();
        if (result === 0) addChatMessage(MSG_EXPANDED, ChatType.BLUE | ChatType.ANSWER);
        else tellExpansionRefusal(result);
    }),
];
