import { hasFeature } from '../../../core/state/features';
import { GRADE_LETTERS } from '../../../db/lookups/items/getItemName';
import { getItemInfo } from '../../../db/lookups/items/itemInfo';
import { getMessage } from '../../../db/lookups/messages';
import { handle, hookPackets, type PacketOf } from '../../../network/hookPackets';
import { PACKET } from '../../../network/packets/PACKET';
import { addChatMessage } from '../../../player/chat/addChatMessage';
import { chatLog } from '../../../player/chat/chatLog';
import { ChatFilter, ChatType } from '../../../player/chat/lineKinds';
import { Announce } from '../../../windows/chat/Announce';
import { Enchant } from '../../../windows/crafting/Enchant/Enchant';
import { EnchantGrade } from '../../../windows/crafting/EnchantGrade/EnchantGrade';
import { REFINE_RESULT_LINES, Refine } from '../../../windows/crafting/Refine/Refine';
import { changeInventoryItem } from '../../../windows/crafting/workbench/workbenchParts';

const { ZC } = PACKET;
const BROADCAST_COLOR = '#FFB563';
/** Messages by status: failure, success. */
const REFINE_BROADCASTS = [3272, 3271];
const GRADE_BROADCASTS = [3719, 3718];
/** The highest result of refining without the refine window. Higher ones only occur in that window. */
const LAST_CLASSIC_RESULT = 2;

function hasRefineWindow(): boolean {
    const isOn = hasFeature('refine');
    if (!isOn) console.warn('Renewal Refine is enabled in your server. Please enable refine UI in your configs.');
    return isOn;
}

function onRefineResult(packet: PacketOf<typeof ZC.ACK_ITEMREFINING>): void {
    if (hasFeature('refine')) {
        Refine.onRefineResult(packet);
        return;
    }
    const { result, itemIndex, RefiningLevel } = packet;
    changeInventoryItem(itemIndex, { RefiningLevel });
    const line = result <= LAST_CLASSIC_RESULT && REFINE_RESULT_LINES[result];
    if (line) addChatMessage(line, ChatType.BLUE | ChatType.ANSWER);
}

/**
 * Announces a result. Texts and numbers fill the message's placeholders in their own order, which differs between
 * languages.
 */
function broadcast(messageId: number | undefined, texts: string[], numbers: number[] = []): void {
    if (messageId === undefined) return;
    const fill = (place: string) => String((place === '%s' ? texts : numbers).shift() ?? place);
    const text = getMessage(messageId).replace(/%[sd]/g, fill);
    chatLog.add(text, ChatType.ANNOUNCE, ChatFilter.PUBLIC_CHAT, BROADCAST_COLOR);
    Announce.say(text, BROADCAST_COLOR);
}

const nameOf = (itemId: number) => getItemInfo(itemId).identifiedDisplayName;

/** Refining, grading and enchanting. */
export const EnhancementHandlers = {
    init(): void {
        hookPackets([
            handle(ZC.OPEN_REFINING_UI, () => hasRefineWindow() && Refine.onOpenRefiningUI()),
            handle(ZC.REFINING_MATERIAL_LIST, (offer) => hasRefineWindow() && Refine.onRefiningMaterialList(offer)),
            handle(ZC.ACK_ITEMREFINING, onRefineResult),
            handle(ZC.BROADCAST_ITEMREFINING_RESULT, ({ status, charName, itemId, refineLevel }) =>
                broadcast(REFINE_BROADCASTS[status], [charName, nameOf(itemId)], [refineLevel]),
            ),
            handle(ZC.GRADE_ENCHANT_MATERIAL_LIST, (offer) => EnchantGrade.onGradeEnchantMaterialList(offer)),
            handle(ZC.GRADE_ENCHANT_ACK, (answer) => EnchantGrade.onGradeEnchantAck(answer)),
            handle(ZC.GRADE_ENCHANT_BROADCAST_RESULT, ({ status, char_name, itemId, grade }) =>
                broadcast(GRADE_BROADCASTS[status], [char_name, GRADE_LETTERS[grade] || String(grade), nameOf(itemId)]),
            ),
            handle(ZC.RESPONSE_ENCHANT, (answer) => Enchant.onEnchantResult(answer)),
        ]);
    },
};
