/*
 * Turns the server's lists of items, skills and arrows into choice windows and sends the player's
 * pick back as a request. Each hook drops an empty list, fills a window with setList and then
 * calls ask with a callback that sends the answer. Weapon lists go through offerItems, which also
 * finds the listed item for the callback, so that refining and repairing can use more than an
 * index.
 */
import { getMessage } from '../../../db/lookups/messages';
import { handle, type PacketHook } from '../../../network/hookPackets';
import { PACKET } from '../../../network/packets/PACKET';
import { sendRequest } from '../../../network/sendRequest';
import { bag } from '../../../player/belongings/bag';
import { CANCELLED } from '../../../windows/crafting/choices/ChoiceWindow';
import { ItemSelection } from '../../../windows/crafting/choices/ItemSelection';
import { MakeArrowSelection } from '../../../windows/crafting/choices/MakeArrowSelection';
import { type ListedWeapon, RefineWeaponSelection } from '../../../windows/crafting/choices/RefineWeaponSelection';

const { CZ, ZC } = PACKET;
const MSG_IDENTIFY = 521;
const MSG_CHOOSE_SKILL = 697;
const MSG_REPAIR = 812;
const MSG_REFINE = 910;

/**
 * Both the auto spell and the skill select hooks come here. They differ only in the request that
 * `onChosen` sends.
 */
function offerSkills(skillIds: readonly number[], onChosen: (skillId: number) => void): void {
    if (skillIds.length === 0) return;
    ItemSelection.setList(skillIds, true);
    ItemSelection.ask(getMessage(MSG_CHOOSE_SKILL), onChosen);
}

/** Asks the player to choose one of the items. `onChosen` gets no item if the player cancels. */
function offerItems(
    itemList: readonly ListedWeapon[],
    title: typeof MSG_REFINE | typeof MSG_REPAIR,
    onChosen: (index: number, item: ListedWeapon | undefined) => void,
): void {
    if (itemList.length === 0) return;
    // The items to repair can be another player's.
    RefineWeaponSelection.setList(itemList, title === MSG_REFINE);
    // The window reports only an index, so the item is looked up in the list that was offered. An
    // index that isn't listed, as after cancelling, gives undefined.
    RefineWeaponSelection.ask(getMessage(title), (chosen) =>
        onChosen(
            chosen,
            itemList.find(({ index }) => index === chosen),
        ),
    );
}

/** Refines the chosen weapon. If another item has taken its index meanwhile, the request is cancelled. */
function requestWeaponRefine(index: number, chosen: ListedWeapon | undefined): void {
    const held = bag.find(index);
    // Compares item ids, because an index can be reused while the window is open. If index 5 was
    // offered with ITID 1201 and the bag now has ITID 1301 there, CANCELLED is sent. If the bag
    // has nothing at 5, or the player cancelled, the index goes out as it is.
    const isReplaced = chosen && held && held.ITID !== chosen.ITID;
    sendRequest(CZ.REQ_WEAPONREFINE, { Index: isReplaced ? CANCELLED : index });
}

function requestRepair(index: number, chosen: ListedWeapon | undefined): void {
    // The request needs the item's id, refining level and slots, which a cancelled choice can't
    // supply, so nothing is sent.
    if (!chosen) return;
    const { ITID: itemId, RefiningLevel, slot: slots } = chosen;
    sendRequest(CZ.REQ_ITEMREPAIR, { index, itemId, RefiningLevel, slots });
}

/**
 * The lists from which a skill lets the player pick. Except for repairs, cancelling sends -1, because the server waits
 * for an answer.
 */
export const listSkillChoiceHooks = (): PacketHook[] => [
    handle(ZC.ITEMIDENTIFY_LIST, ({ ITIDList }) => {
        if (ITIDList.length === 0) return;
        ItemSelection.setList(ITIDList);
        ItemSelection.ask(getMessage(MSG_IDENTIFY), (index) => sendRequest(CZ.REQ_ITEMIDENTIFY, { index }));
    }),
    handle([ZC.AUTOSPELLLIST, ZC.AUTOSPELLLIST2], (packet) =>
        offerSkills(packet.SKID, (SKID) => sendRequest(CZ.SELECTAUTOSPELL, { SKID })),
    ),
    handle(ZC.SKILL_SELECT_REQUEST, (packet) =>
        offerSkills(packet.SKID, (SKID) => sendRequest(CZ.SKILL_SELECT_RESPONSE, { SKID, why: 0 })),
    ),
    handle(ZC.MAKINGARROW_LIST, ({ arrowList }) => {
        if (arrowList.length === 0) return;
        MakeArrowSelection.setList(arrowList);
        MakeArrowSelection.ask('LIST', (id) => sendRequest(CZ.REQ_MAKINGARROW, { id }));
    }),
    handle(ZC.NOTIFY_WEAPONITEMLIST, ({ itemList }) => offerItems(itemList, MSG_REFINE, requestWeaponRefine)),
    handle([ZC.REPAIRITEMLIST, ZC.REPAIRITEMLIST2], ({ itemList }) => offerItems(itemList, MSG_REPAIR, requestRepair)),
];
