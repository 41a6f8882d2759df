import { getMessage } from '../../../db/lookups/messages';
import { handle, type PacketHook } from '../../../network/hookPackets';
import { PACKET } from '../../../network/packets/PACKET';
import { sendRequest } from '../../../network/sendRequest';
import { bag } from '../../../player/belongings/bag';
import { CANCELLED } from '../../../windows/crafting/choices/ChoiceWindow';
import { ItemSelection } from '../../../windows/crafting/choices/ItemSelection';
import { MakeArrowSelection } from '../../../windows/crafting/choices/MakeArrowSelection';
import { RefineWeaponSelection } from '../../../windows/crafting/choices/RefineWeaponSelection';

const { CZ, ZC } = PACKET;
const MSG_IDENTIFY = 521;
const MSG_CHOOSE_SKILL = 697;
const MSG_REPAIR = 812;
const MSG_REFINE = 910;

function offerSkills(skillIds: readonly number[], onChosen: (skillId: number) => void): void {
    if (skillIds.length === 0) return;
    ItemSelection.setList(skillIds, true);
    ItemSelection.ask(getMessage(MSG_CHOOSE_SKILL), onChosen);
}

function requestRepair(index: number): void {
    const item = RefineWeaponSelection.getItemByIndex(index);
    if (!item) return;
    sendRequest(CZ.REQ_ITEMREPAIR, { index, itemId: item.ITID, RefiningLevel: item.RefiningLevel, slots: item.slot });
}

/** While the player chooses, another thing may get the weapon's index: that one is not put under the hammer. */
function requestWeaponRefine(index: number): void {
    const chosen = RefineWeaponSelection.getItemByIndex(index);
    const held = bag.find(index);
    const isReplaced = chosen && held && held.ITID !== chosen.ITID;
    sendRequest(CZ.REQ_WEAPONREFINE, { Index: isReplaced ? CANCELLED : index });
}

/** The lists from which a skill lets the player pick. The server waits for an answer, so Cancel sends its -1. */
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
    handle(ZC.NOTIFY_WEAPONITEMLIST, ({ itemList }) => {
        if (itemList.length === 0) return;
        RefineWeaponSelection.setList(itemList);
        RefineWeaponSelection.ask(getMessage(MSG_REFINE), requestWeaponRefine);
    }),
    handle([ZC.REPAIRITEMLIST, ZC.REPAIRITEMLIST2], ({ itemList }) => {
        if (itemList.length === 0) return;
        RefineWeaponSelection.setList(itemList);
        RefineWeaponSelection.ask(getMessage(MSG_REPAIR), requestRepair);
    }),
];
