import { spans } from '../../../core/state/spans';
import { getItemInfo } from '../../../db/lookups/items/itemInfo';
import { getMessage } from '../../../db/lookups/messages';
import { handle, type PacketHook, type PacketOf } from '../../../network/hookPackets';
import { PACKET } from '../../../network/packets/PACKET';
import { sendRequest } from '../../../network/sendRequest';
import { bag } from '../../../player/belongings/bag';
import { isStillIn } from '../../../player/belongings/HeldItem';
import { CANCELLED } from '../../../windows/crafting/choices/ChoiceWindow';
import { MAX_MATERIALS } from '../../../windows/crafting/choices/forgingRules';
import { ItemSelection } from '../../../windows/crafting/choices/ItemSelection';
import { MakeItemSelection } from '../../../windows/crafting/choices/MakeItemSelection';
import { ItemListWindowSelection } from '../../../windows/crafting/exchange/ItemListWindowSelection';

const { CZ, ZC } = PACKET;
const MSG_MAKING_LIST = 425;
const MSG_INSERT_CARD = 522;
const CARD_SLOTS = ['card1', 'card2', 'card3', 'card4'] as const;
const NO_CARDS = { card1: 0, card2: 0, card3: 0, card4: 0 };

/**
 * The inventory index of the card that the player has used. The server's list of items for the card doesn't name it.
 */
let usedCardIndex: number | undefined;
spans.stay.onEnd(() => {
    usedCardIndex = undefined;
});

function onCardTargets({ ITIDList }: PacketOf<typeof ZC.ITEMCOMPOSITION_LIST>): void {
    const card = usedCardIndex !== undefined && bag.carried.get(usedCardIndex);
    if (!card || ITIDList.length === 0) return;
    ItemSelection.setList(ITIDList);
    const title = `${getMessage(MSG_INSERT_CARD)}(${getItemInfo(card.ITID).identifiedDisplayName})`;
    ItemSelection.ask(title, (equipIndex) => {
        usedCardIndex = undefined;
        if (equipIndex === CANCELLED || !isStillIn(bag.carried, card)) return;
        sendRequest(CZ.REQ_ITEMCOMPOSITION, { cardIndex: card.index, equipIndex });
    });
}

function onCardInserted({ equipIndex, cardIndex, result }: PacketOf<typeof ZC.ACK_ITEMCOMPOSITION>): void {
    const equipment = bag.carried.get(equipIndex);
    const card = bag.carried.get(cardIndex);
    if (result !== 0 || !equipment || !card) return;
    const slot = { ...NO_CARDS, ...equipment.slot };
    const free = CARD_SLOTS.find((name) => slot[name] === 0);
    if (free) slot[free] = card.ITID;
    bag.removeItem(cardIndex, 1);
    bag.change(equipIndex, { slot });
    bag.markNew(equipIndex);
}

function onForgingList({ itemList }: PacketOf<typeof ZC.MAKABLEITEMLIST>): void {
    if (itemList.length === 0) return;
    MakeItemSelection.setList(itemList);
    MakeItemSelection.ask(getMessage(MSG_MAKING_LIST), (ITID, materials = []) => {
        const material_ID = Array.from({ length: MAX_MATERIALS }, (_, place) => materials[place]?.ITID ?? 0);
        sendRequest(CZ.REQMAKINGITEM, { itemList: { ITID, material_ID } });
    });
}

function onCookingList({ idList, makeItem, items }: PacketOf<typeof ZC.MAKINGITEM_LIST>): void {
    const [mkType, ...itemIds] = idList ?? [makeItem, ...items.map(({ itemId }) => itemId)];
    if (itemIds.length === 0) return;
    MakeItemSelection.setCookingList(itemIds, mkType);
    MakeItemSelection.ask(getMessage(MSG_MAKING_LIST), (id) => sendRequest(CZ.REQ_MAKINGITEM, { mkType, id }));
}

export const listCraftingHooks = (): PacketHook[] => [
    handle(ZC.ITEMCOMPOSITION_LIST, onCardTargets),
    handle(ZC.ACK_ITEMCOMPOSITION, onCardInserted),
    handle(ZC.MAKABLEITEMLIST, onForgingList),
    handle(ZC.MAKINGITEM_LIST, onCookingList),
    handle(ZC.ITEMLISTWIN_OPEN, ({ Type }) => {
        if (Type === 0) ItemListWindowSelection.show();
    }),
];

/** Asks the server into which items the card fits. */
export function requestCardTargets(cardIndex: number): void {
    usedCardIndex = cardIndex;
    sendRequest(CZ.REQ_ITEMCOMPOSITION_LIST, { cardIndex });
}
