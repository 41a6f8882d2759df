/*
 * Tells the player how the server answered about skills, warp points and identified items.
 * Refusals of skills, teleports and warp points are looked up in tables that lead from a code to a
 * message number, and `tellFailure` stays silent if there is none. A successful identification
 * also changes the bag, and the star message is announced outside the chat log too.
 */
import { getMessage, getSkillName } from '../../../db/lookups/messages';
import { SKID } from '../../../db/tables/skills/SKID';
import type { PacketOf } from '../../../network/hookPackets';
import type { PACKET } from '../../../network/packets/PACKET';
import { bag } from '../../../player/belongings/bag';
import { addChatMessage } from '../../../player/chat/addChatMessage';
import { chatLog } from '../../../player/chat/chatLog';
import { ChatFilter, ChatType } from '../../../player/chat/lineKinds';
import { Announce } from '../../../windows/chat/Announce';

type Replies = typeof PACKET.ZC;
/**
 * The undefined in the value type makes the compiler demand that callers handle a code without an
 * entry.
 */
type MessagesBy = Readonly<Record<number, number | undefined>>;

const FAILED_MESSAGE = 204;
/** Messages by the action for which the basic skill is too low. */
const BASIC_SKILL_MESSAGES: MessagesBy = { 1: 160, 2: 161, 3: 162, 4: 163, 5: 164, 6: 165, 7: 383 };
const MESSAGES_BY_SKILL: MessagesBy = { [SKID.AL_WARP]: 214, [SKID.TF_STEAL]: 205, [SKID.TF_POISON]: 207 };
/**
 * A cause that is missing here, such as 0 or 11, isn't silent by itself: `onSkillFailure` then
 * looks for a message by skill.
 */
const MESSAGES_BY_CAUSE: MessagesBy = {
    1: 202,
    2: 203,
    3: 808,
    4: 219,
    5: 233,
    6: 239,
    7: 246,
    8: 247,
    9: 580,
    10: 285,
    13: 1398,
    83: 661,
};
const MAP_REFUSALS: MessagesBy = { 0: 500, 1: 501 };
const MEMO_REFUSALS: MessagesBy = { 1: 214, 2: 216 };
const MEMO_SAVED_MESSAGE = 217;
const IDENTIFIED_MESSAGE = 491;
const NOT_IDENTIFIED_MESSAGE = 492;
const STAR_MESSAGE = 927;
const STAR_COLOR = '#F8F8FF';
const SKILL_MESSAGE_COLOR = '#B8BEEB';

function tellFailure(message: number | undefined): void {
    if (message !== undefined) addChatMessage(message, ChatType.ERROR, { filter: ChatFilter.SKILL_FAIL });
}

/**
 * A detail of 0 gives no message. For the basic skill the detail picks the message, so 7 gives 383
 * and 8 gives nothing. For other skills any other detail will do: TF_STEAL gives 205, and a skill
 * without its own entry gives 204.
 */
function findSkillMessage(skillId: number, detail: number): number | undefined {
    if (detail === 0) return undefined;
    return skillId === SKID.NV_BASIC ? BASIC_SKILL_MESSAGES[detail] : (MESSAGES_BY_SKILL[skillId] ?? FAILED_MESSAGE);
}

/**
 * The cause goes before the skill: cause 4 gives 219 for AL_WARP too. With cause 0, AL_WARP gives
 * 214 if NUM is 1, and nothing if NUM is 0.
 */
export function onSkillFailure({ SKID: skillId, NUM, result, cause }: PacketOf<Replies['ACK_TOUSESKILL']>): void {
    if (result !== 0) return;
    // This skill gets the general message whatever the cause and NUM are.
    if (skillId === SKID.CG_TAROTCARD) tellFailure(FAILED_MESSAGE);
    else tellFailure(MESSAGES_BY_CAUSE[cause] ?? findSkillMessage(skillId, NUM));
}

/** Tells that the map forbids teleports or warp points. */
export function onMapRefusal({ type }: PacketOf<Replies['NOTIFY_MAPINFO']>): void {
    tellFailure(MAP_REFUSALS[type]);
}

export function onWarpPointAnswer({ errorCode }: PacketOf<Replies['ACK_REMEMBER_WARPPOINT']>): void {
    if (errorCode === 0) addChatMessage(MEMO_SAVED_MESSAGE, ChatType.BLUE | ChatType.ANSWER);
    else tellFailure(MEMO_REFUSALS[errorCode]);
}

export function onIdentified({ index, result }: PacketOf<Replies['ACK_ITEMIDENTIFY']>): void {
    // A negative index names no item. Cancelling the choice sends -1, so an answer with that index
    // is dropped without a line.
    if (index < 0) return;
    const options = { filter: ChatFilter.ITEM };
    if (result === 1) addChatMessage(NOT_IDENTIFIED_MESSAGE, ChatType.ERROR, options);
    // Only result 0 may go on to change the bag. Result 1 has been reported above, and other
    // results stay silent.
    if (result !== 0) return;
    addChatMessage(IDENTIFIED_MESSAGE, ChatType.BLUE | ChatType.ANSWER, options);
    bag.change(index, { IsIdentified: 1 });
    bag.markNew(index);
}

export function onStarMessage({ monsterName, star }: PacketOf<Replies['STARSKILL']>): void {
    // A function supplies the replacements, because in a replacement string a dollar sign in the
    // monster's name could be read as a pattern. The closing percent sign belongs to the
    // placeholder: with a star of 40, %d% becomes 40.
    const fill = (placeholder: string) => (placeholder === '%s' ? monsterName : String(star));
    const text = getMessage(STAR_MESSAGE).replace(/%s|%d%/g, fill);
    chatLog.add(text, ChatType.ANNOUNCE, ChatFilter.PUBLIC_LOG, STAR_COLOR);
    Announce.say(text, STAR_COLOR);
}

export function onSkillMessage({ SKID: skillId, MSGID }: PacketOf<Replies['MSG_SKILL']>): void {
    const text = `[${getSkillName(skillId)}] ${getMessage(MSGID)}`;
    chatLog.add(text, ChatType.ANNOUNCE, ChatFilter.PUBLIC_LOG, SKILL_MESSAGE_COLOR);
}
