// The map server's guild packets that only write to the chat, ask a question or open a window.

import { Session } from '../../../core/state/Session';
import { spans } from '../../../core/state/spans';
import { getMessage } from '../../../db/lookups/messages';
import type { Entity } from '../../../entities/Entity';
import { EntityManager } from '../../../entities/EntityManager';
import { getPlayer } from '../../../entities/getPlayer';
import { handle, type PacketOf } from '../../../network/hookPackets';
import { PACKET } from '../../../network/packets/PACKET';
import { sendRequest } from '../../../network/sendRequest';
import { addChatMessage } from '../../../player/chat/addChatMessage';
import { chatLog } from '../../../player/chat/chatLog';
import { ChatFilter, ChatType } from '../../../player/chat/lineKinds';
import { ServiceLines } from '../../../player/chat/ServiceLines';
import { companyRequests } from '../../../player/company/companyRequests';
import type { GuildMember, MemberStatus, PositionRights } from '../../../player/company/GuildRoster';
import { type GuildInformation, guild } from '../../../player/company/guild';
import { guildSkills } from '../../../player/skills/skillBooks';
import { character } from '../../../player/status/character';
import { UIPreferences } from '../../../preferences/UIPreferences';
import { UIManager } from '../../../ui/window/UIManager';
import { Guild } from '../../../windows/social/Guild/Guild';
import { nameOrNameless } from '../../../windows/social/Guild/guildCells';
import { GuildCompanion } from '../../../windows/social/GuildCompanion/GuildCompanion';

/**
 * Turns the server's guild packets into chat lines, message boxes, questions and changes to the
 * shared `guild` object. The hook list at the end ties the packets to their handlers, which update
 * the state and then report, or look up a row by the server's number. A number without a row
 * prints nothing. Membership is held in three places, the player's entity, `guild` and
 * `character`, which `onInformation` fills and `forgetGuild` clears together. The answers to
 * founding and disbanding also settle the matching entry in `companyRequests`.
 */
const { CZ, ZC } = PACKET;

const NOTICE_COLOR = '#FFFF63';
const DEPARTURE_COLOR = '#FFFF00';
const GRADE_DROPPED = 'The guild member list changed. The grade waiting to be applied was dropped.';
/** The request type for the list of members. */
const MEMBERS_INFO = 1;
const FOUNDED_MESSAGE = 374;
const DISBANDED_MESSAGE = 400;
const INVITATION_MESSAGE = 377;
const ALLIANCE_MESSAGE = 393;
/** Messages with the member's name and the reason. */
const LEFT_MESSAGES = [364, 365] as const;
const EXPELLED_MESSAGES = [370, 371] as const;

/** Messages by the server's result. */
export type Results = Readonly<Partial<Record<number, readonly [id: number, type: number, fallback?: string]>>>;

/**
 * These types are bit flags, so a row can combine them, as in `BLUE | ANSWER`, and `reportFailure`
 * can add one more.
 */
const { ANSWER, BLUE, ERROR } = ChatType;
/**
 * Zero has no row here or in `DISBAND_FAILURES`, because it means success: `reportFailure` then
 * does nothing and the handler goes on.
 */
const CREATION_FAILURES: Results = {
    1: [375, ERROR, 'You are already in a Guild.'],
    2: [376, ERROR, 'That Guild Name already exists.'],
    3: [405, ERROR, 'You need the necessary item to create a Guild.'],
};
const CONNECTED: Results[number] = [485, BLUE, 'Guild Member %s has connected.'];
const DISCONNECTED: Results[number] = [486, BLUE, 'Guild Member %s has disconnected.'];
const DISBAND_FAILURES: Results = {
    1: [401, ERROR, 'You have failed to disband the guild.'],
    2: [402, ERROR, 'There are still members in the guild.'],
};
/**
 * Zero is an ordinary row in this table, and an error; the blue line belongs to 2. The rows have
 * no fallback text, so `reportResult` passes it on as undefined.
 */
const ALLIANCE_RESULTS: Results = {
    0: [394, ERROR],
    1: [395, ERROR],
    2: [396, BLUE | ANSWER],
    3: [397, ERROR],
    4: [398, ERROR],
    5: [1717, ERROR],
};
/**
 * The numbering differs from the alliance table: here 0 is the blue line and the others are
 * errors.
 */
const HOSTILITY_RESULTS: Results = { 0: [495, BLUE | ANSWER], 1: [496, ERROR], 2: [497, ERROR], 3: [1718, ERROR] };

/**
 * Accepts a missing row, so callers can index a table with whatever number the server sent. The
 * values are for placeholders such as the `%s` in `CONNECTED`.
 */
export function reportResult(row: Results[number], ...values: readonly string[]): void {
    if (row) addChatMessage(row[0], row[1], { values, fallback: row[2], filter: ChatFilter.GUILD });
}

/**
 * Reports a failure twice, in the chat and in a message box. The row is copied with the `TOLD`
 * flag added, so the shared table stays unchanged. Without a row no box opens, and `onClose` is
 * dropped without being called.
 */
function reportFailure(row: Results[number], onClose?: () => void): void {
    if (!row) return;
    const [id, type, fallback] = row;
    reportResult([id, type | ChatType.TOLD, fallback]);
    UIManager.showMessageBox(getMessage(id, fallback), 'ok', onClose);
}

/**
 * The player's entity may be missing, yet `guild` and `character` are still cleared. Setting
 * `GUID` to 0 also matters to the emblem code, which compares it with a guild's id before it
 * changes the guild window after a download.
 */
function forgetGuild(): void {
    const player = getPlayer();
    if (player) player.GUID = 0;
    guild.leave();
    character.update({ guild: '' });
}

/**
 * The request is settled for every result, so a failure ends the wait as well. An unknown result
 * such as 7 has no row and isn't 0, so settling is all that happens. On success the guild is
 * marked as existing before its window is shown.
 */
function onCreationResult({ result }: PacketOf<typeof ZC.RESULT_MAKE_GUILD>): void {
    companyRequests.guild.founding.settle();
    reportFailure(CREATION_FAILURES[result]);
    if (result !== 0) return;
    guild.exists = true;
    reportResult([FOUNDED_MESSAGE, BLUE]);
    Guild.show();
}

/**
 * On a known failure the disband window is left to the message box's callback, so the player can
 * read the reason first. On success it closes at once, and the membership is cleared before the
 * chat line is written.
 */
function onDisbandResult({ reason }: PacketOf<typeof ZC.ACK_DISORGANIZE_GUILD_RESULT>): void {
    companyRequests.guild.disbanding.settle();
    reportFailure(DISBAND_FAILURES[reason], () => GuildCompanion.closeDisband());
    if (reason !== 0) return;
    GuildCompanion.closeDisband();
    forgetGuild();
    reportResult([DISBANDED_MESSAGE, BLUE | ANSWER]);
}

/**
 * Removes a former member's mark from the minimap. The marks are stored by account, which the packet about the
 * departure doesn't tell.
 */
function forgetPlace(character: number | string): void {
    // `character` is an id or a name, and the strict comparisons let one test serve both. On an
    // entity, `AID` is compared with the character's id, while `GID` supplies the account used as
    // the key of the mark.
    const isGone = ({ AID, display }: Entity) => AID === character || display.name === character;
    const account = guild.findMember(character)?.AID ?? EntityManager.find(isGone)?.GID;
    if (account !== undefined) guild.places.delete(Number(account));
    // The account is unknown, so a new list of members has to tell who is left.
    else if (guild.places.entries.size > 0) sendRequest(CZ.REQ_GUILD_MENU, { Type: MEMBERS_INFO });
}

/** The later packets name the member by the character's id only. */
type Departure = { readonly reasonDesc: string } & ({ readonly charName: string } | { readonly GID: number });

/**
 * The outer call fixes the pair of messages, one for leaving and one for expulsion; the inner
 * function handles the packet. A `GID` field tells the two packet forms apart. The name is looked
 * up before `forgetGuild` can run, and a member who isn't found still gets a line through
 * `nameOrNameless`.
 */
const onDeparture = (messages: readonly [number, number]) => (packet: Departure) => {
    const name = 'GID' in packet ? nameOrNameless(guild.findMember(packet.GID)?.CharName) : packet.charName;
    const style = { filter: ChatFilter.GUILD, color: DEPARTURE_COLOR };
    addChatMessage(messages[0], ChatType.GUILD, { values: [name], ...style });
    addChatMessage(messages[1], ChatType.GUILD, { values: [packet.reasonDesc], ...style });
    // The player's own departure ends the whole membership; another member's only removes the mark
    // on the minimap.
    if ('GID' in packet ? packet.GID === Session.GID : name === getPlayer()?.display.name) forgetGuild();
    else forgetPlace('GID' in packet ? packet.GID : packet.charName);
};

/**
 * Accepting sends 1 and refusing sends 0. The callers' callbacks keep the id from the packet that
 * asked, so each reply names the guild or account of its own question.
 */
function ask(guildName: string, messageId: number, answer: (answer: number) => void): void {
    const [accept, refuse] = [() => answer(1), () => answer(0)];
    UIManager.showInvitation(`(${guildName}) ${getMessage(messageId)}`, accept, refuse, spans.stay);
}

/**
 * The condition covers only the chat lines; the notice is stored either way.
 */
function onNotice({ subject, notice }: PacketOf<typeof ZC.GUILD_NOTICE>): void {
    if (UIPreferences.li) {
        for (const text of [subject, notice])
            chatLog.add(`[ ${text} ]`, ChatType.GUILD, ChatFilter.GUILD, NOTICE_COLOR);
    }
    guild.setNotice(subject, notice);
}

/**
 * The `GUID` set here is what the emblem code takes as the player's own guild. Without a player
 * entity, `guild` and `character` are still updated.
 */
function onInformation(info: GuildInformation): void {
    const player = getPlayer();
    if (player) Object.assign(player, { GUID: info.GDID, GEmblemVer: info.emblemVersion });
    guild.setGuildInformations(info);
    character.update({ guild: info.guildname });
}

/**
 * `hasMemo` is fixed when the hooks are listed, as the packet versions differ in it. Pending
 * grades are checked before `setMembers` replaces the list they were chosen for.
 */
const onMemberList =
    (hasMemo: boolean) =>
    ({ memberInfo }: { readonly memberInfo: readonly GuildMember[] }) => {
        if (guild.roster.hasPendingGrades) chatLog.add(GRADE_DROPPED, ERROR, ChatFilter.GUILD);
        guild.setMembers(memberInfo, hasMemo);
    };

/**
 * The status is stored whatever the preference says. No line appears if `updateMemberStatus`
 * returns no member; a `CurrentState` of 0 counts as disconnected.
 */
function onMemberStatus(status: MemberStatus): void {
    const member = guild.updateMemberStatus(status);
    if (member && UIPreferences.li) {
        reportResult(member.CurrentState ? CONNECTED : DISCONNECTED, nameOrNameless(member.CharName));
    }
}

/**
 * With `replace` the packet is the full list of positions; without it, the answer to a change.
 * Each pay rate that `guild.setPositions` returns gets its own error line.
 */
function setPositions(positions: readonly PositionRights[], replace: boolean): void {
    for (const payRate of guild.setPositions(positions, replace)) {
        // Only the first match is replaced, be it a placeholder or a plain number. With the
        // fallback text, a rate of 60 turns "50%" into "60%".
        const line = getMessage(3486, "You can't enter value more than 50%.").replace(/%[ds]|\d+/, String(payRate));
        chatLog.add(line, ERROR, ChatFilter.GUILD);
    }
}

function onSkills({ skillPoint, skillList }: PacketOf<typeof ZC.GUILD_SKILLINFO>): void {
    guildSkills.setPoints(skillPoint);
    guildSkills.setSkills(skillList);
}

/**
 * Versions of a packet that share the fields read here share one handler. A guild chat line is
 * offered to `ServiceLines` first and reaches the chat only if it is declined there.
 */
export const listGuildAnswerHooks = () => [
    handle(ZC.GUILD_CHAT, ({ msg }) => {
        if (!ServiceLines.offerUnsigned(msg)) chatLog.add(msg, ChatType.GUILD, ChatFilter.GUILD);
    }),
    handle(ZC.GUILD_NOTICE, onNotice),
    handle(ZC.NOTIFY_POSITION_TO_GUILDM, ({ AID, xPos, yPos }) => guild.places.set(AID, xPos, yPos)),
    handle([ZC.GUILD_INFO, ZC.GUILD_INFO2, ZC.GUILD_INFO3, ZC.GUILD_INFO4], onInformation),
    handle(ZC.ACK_GUILD_MENUINTERFACE, ({ guildMemuFlag }) => guild.setAccess(guildMemuFlag)),
    handle(ZC.GUILD_SKILLINFO, onSkills),
    // This packet is ignored, because no window shows the castles.
    handle(ZC.GUILD_AGIT_INFO, () => {}),

    handle(ZC.MEMBERMGR_INFO, onMemberList(true)),
    handle([ZC.MEMBERMGR_INFO2, ZC.MEMBERMGR_INFO3], onMemberList(false)),
    handle(ZC.ACK_GUILD_MEMBER_INFO, ({ Info }) => guild.setMember(Info)),
    handle([ZC.UPDATE_CHARSTAT, ZC.UPDATE_CHARSTAT2], onMemberStatus),
    handle(ZC.ACK_REQ_CHANGE_MEMBERS, ({ memberInfo }) => guild.setMemberPositions(memberInfo)),
    handle(ZC.POSITION_INFO, ({ memberInfo }) => setPositions(memberInfo, true)),
    handle(ZC.ACK_CHANGE_GUILD_POSITIONINFO, ({ memberList }) => setPositions(memberList, false)),
    handle(ZC.POSITION_ID_NAME_INFO, ({ memberList }) => guild.setPositionsName(memberList)),
    handle([ZC.BAN_LIST, ZC.BAN_LIST2, ZC.BAN_LIST3], ({ banList }) => guild.setExpelList(banList)),

    handle(ZC.RESULT_MAKE_GUILD, onCreationResult),
    handle(ZC.ACK_DISORGANIZE_GUILD_RESULT, onDisbandResult),
    handle(ZC.REQ_JOIN_GUILD, ({ GDID, guildName }) =>
        ask(guildName, INVITATION_MESSAGE, (answer) => sendRequest(CZ.JOIN_GUILD, { GDID, answer })),
    ),
    handle([ZC.ACK_LEAVE_GUILD, ZC.ACK_LEAVE_GUILD_DELNAME], onDeparture(LEFT_MESSAGES)),
    handle([ZC.ACK_BAN_GUILD, ZC.ACK_BAN_GUILD_SSO, ZC.ACK_BAN_GUILD_DELNAME], onDeparture(EXPELLED_MESSAGES)),

    handle(ZC.MYGUILD_BASIC_INFO, ({ relatedGuildList }) => guild.setRelations(relatedGuildList)),
    handle(ZC.ADD_RELATED_GUILD, ({ Info }) => guild.addRelation(Info)),
    handle(ZC.DELETE_RELATED_GUILD, ({ OpponentGDID, Relation }) => guild.removeRelation(OpponentGDID, Relation)),
    handle(ZC.REQ_ALLY_GUILD, ({ otherAID, guildName }) =>
        ask(guildName, ALLIANCE_MESSAGE, (answer) => sendRequest(CZ.ALLY_GUILD, { otherAID, answer })),
    ),
    handle(ZC.ACK_REQ_ALLY_GUILD, ({ answer }) => reportResult(ALLIANCE_RESULTS[answer])),
    handle(ZC.ACK_REQ_HOSTILE_GUILD, ({ result }) => reportResult(HOSTILITY_RESULTS[result])),
];
