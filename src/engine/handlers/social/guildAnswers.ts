// What the map server says of the guild, where it only goes to the chat, a prompt or a window.

import { Session } from '../../../core/state/Session';
import { spans } from '../../../core/state/spans';
import { getMessage } from '../../../db/lookups/messages';
import type { Entity } from '../../../entities/Entity';
import { EntityManager } from '../../../entities/EntityManager';
import { getPlayer } from '../../../entities/getPlayer';
import { handle, type PacketOf } from '../../../network/hookPackets';
import { PACKET } from '../../../network/packets/PACKET';
import { sendRequest } from '../../../network/sendRequest';
import { guildSkills } from '../../../player/skills/skillBooks';
import { UIPreferences } from '../../../preferences/UIPreferences';
import { AwaitedAnswer } from '../../../ui/kit/AwaitedAnswer';
import { UIManager } from '../../../ui/window/UIManager';
import { ChatBox } from '../../../windows/chat/ChatBox/ChatBox';
import { ChatFilter, ChatType } from '../../../windows/chat/lineKinds';
import { ServiceLines } from '../../../windows/chat/ServiceLines';
import { addChatMessage } from '../../../windows/kit/addChatMessage';
import { MiniMap } from '../../../windows/navigation/MiniMap/MiniMap';
import { Guild } from '../../../windows/social/Guild/Guild';
import { GuildCompanion } from '../../../windows/social/GuildCompanion/GuildCompanion';
import { WinStats } from '../../../windows/status/WinStats/WinStats';

const { CZ, ZC } = PACKET;

const NOTICE_COLOR = '#FFFF63';
const DEPARTURE_COLOR = '#FFFF00';
const FOUNDED_MESSAGE = 374;
const DISBANDED_MESSAGE = 400;
const INVITATION_MESSAGE = 377;
const ALLIANCE_MESSAGE = 393;
/** Who has gone, and why. */
const LEFT_MESSAGES = [364, 365] as const;
const EXPELLED_MESSAGES = [370, 371] as const;

/** By the server's result. */
export type Results = Readonly<Partial<Record<number, readonly [id: number, type: number, fallback?: string]>>>;

const { BLUE, ERROR } = ChatType;
const CREATION_FAILURES: Results = {
    1: [375, ERROR, 'You are already in a Guild.'],
    2: [376, ERROR, 'That Guild Name already exists.'],
    3: [405, ERROR, 'You need the necessary item to create a Guild.'],
};
const DISBAND_FAILURES: Results = {
    1: [401, ERROR, 'You have failed to disband the guild.'],
    2: [402, ERROR, 'There are still members in the guild.'],
};
const ALLIANCE_RESULTS: Results = {
    0: [394, ERROR],
    1: [395, ERROR],
    2: [396, BLUE],
    3: [397, ERROR],
    4: [398, ERROR],
    5: [1717, ERROR],
};
const HOSTILITY_RESULTS: Results = { 0: [495, BLUE], 1: [496, ERROR], 2: [497, ERROR], 3: [1718, ERROR] };

export function reportResult(row: Results[number], ...values: readonly string[]): void {
    if (row) addChatMessage(row[0], row[1], { values, fallback: row[2], filter: ChatFilter.GUILD });
}

function reportFailure(row: Results[number], onClose?: () => void): void {
    reportResult(row);
    if (row) UIManager.showMessageBox(getMessage(row[0], row[2]), 'ok', onClose);
}

function forgetGuild(): void {
    Guild.hide();
    Session.hasGuild = Session.isGuildMaster = false;
    Session.guildName = '';
    Session.guildPermission = 0;
    const player = getPlayer();
    if (player) player.GUID = 0;
    Guild.reset();
    MiniMap.clearGuildMarks();
    WinStats.getUI()?.update('guildname', '');
}

/** The guild that the player has asked for. */
export const founding = new AwaitedAnswer();

function onCreationResult({ result }: PacketOf<typeof ZC.RESULT_MAKE_GUILD>): void {
    founding.settle();
    reportFailure(CREATION_FAILURES[result]);
    if (result !== 0) return;
    Session.hasGuild = true;
    reportResult([FOUNDED_MESSAGE, BLUE]);
    Guild.show();
}

function onDisbandResult({ reason }: PacketOf<typeof ZC.ACK_DISORGANIZE_GUILD_RESULT>): void {
    reportFailure(DISBAND_FAILURES[reason], () => GuildCompanion.closeDisband());
    if (reason !== 0) return;
    GuildCompanion.closeDisband();
    forgetGuild();
    reportResult([DISBANDED_MESSAGE, BLUE]);
}

/** Only the guild's members tell each other where they are. */
function forgetPlace(character: number | string): void {
    const isGone = ({ AID, display }: Entity) => AID === character || display.name === character;
    const account = Guild.findMember(character)?.AID ?? EntityManager.find(isGone)?.GID;
    if (account !== undefined) MiniMap.removeGuildMemberMark(Number(account));
}

/** The later packets name the member by the character's id only. */
type Departure = { readonly reasonDesc: string } & ({ readonly charName: string } | { readonly GID: number });

const onDeparture = (messages: readonly [number, number]) => (packet: Departure) => {
    const name = 'GID' in packet ? Guild.getMemberName(packet.GID) : packet.charName;
    const style = { filter: ChatFilter.GUILD, color: DEPARTURE_COLOR };
    addChatMessage(messages[0], ChatType.GUILD, { values: [name], ...style });
    addChatMessage(messages[1], ChatType.GUILD, { values: [packet.reasonDesc], ...style });
    if ('GID' in packet ? packet.GID === Session.GID : name === getPlayer()?.display.name) forgetGuild();
    else forgetPlace('GID' in packet ? packet.GID : packet.charName);
};

function ask(guildName: string, messageId: number, answer: (answer: number) => void): void {
    const [accept, refuse] = [() => answer(1), () => answer(0)];
    UIManager.showPromptBox(`(${guildName}) ${getMessage(messageId)}`, 'ok', 'cancel', accept, refuse, spans.stay);
}

function onNotice({ subject, notice }: PacketOf<typeof ZC.GUILD_NOTICE>): void {
    if (UIPreferences.li) {
        for (const text of [subject, notice])
            ChatBox.addText(`[ ${text} ]`, ChatType.GUILD, ChatFilter.GUILD, NOTICE_COLOR);
    }
    Guild.setNotice(subject, notice);
}

function onMemberPlace({ AID, xPos, yPos }: PacketOf<typeof ZC.NOTIFY_POSITION_TO_GUILDM>): void {
    if (xPos < 0 || yPos < 0) MiniMap.removeGuildMemberMark(AID);
    else MiniMap.addGuildMemberMark(AID, xPos, yPos);
}

function onSkills({ skillPoint, skillList }: PacketOf<typeof ZC.GUILD_SKILLINFO>): void {
    guildSkills.setPoints(skillPoint);
    guildSkills.setSkills(skillList);
}

export const listGuildAnswerHooks = () => [
    handle(ZC.GUILD_CHAT, ({ msg }) => {
        if (!ServiceLines.offerUnsigned(msg)) ChatBox.addText(msg, ChatType.GUILD, ChatFilter.GUILD);
    }),
    handle(ZC.GUILD_NOTICE, onNotice),
    handle(ZC.NOTIFY_POSITION_TO_GUILDM, onMemberPlace),
    handle([ZC.GUILD_INFO, ZC.GUILD_INFO2, ZC.GUILD_INFO3, ZC.GUILD_INFO4], (info) => Guild.setGuildInformations(info)),
    handle(ZC.ACK_GUILD_MENUINTERFACE, ({ guildMemuFlag }) => Guild.setAccess(guildMemuFlag)),
    handle(ZC.GUILD_SKILLINFO, onSkills),
    // No window shows the castles.
    handle(ZC.GUILD_AGIT_INFO, () => {}),

    handle(ZC.MEMBERMGR_INFO, ({ memberInfo }) => Guild.setMembers(memberInfo, true)),
    handle([ZC.MEMBERMGR_INFO2, ZC.MEMBERMGR_INFO3], ({ memberInfo }) => Guild.setMembers(memberInfo, false)),
    handle(ZC.ACK_GUILD_MEMBER_INFO, ({ Info }) => Guild.setMember(Info)),
    handle([ZC.UPDATE_CHARSTAT, ZC.UPDATE_CHARSTAT2], (status) => Guild.updateMemberStatus(status)),
    handle(ZC.ACK_REQ_CHANGE_MEMBERS, ({ memberInfo }) => Guild.setMemberPositions(memberInfo)),
    handle(ZC.POSITION_INFO, ({ memberInfo }) => Guild.setPositions(memberInfo, true)),
    handle(ZC.ACK_CHANGE_GUILD_POSITIONINFO, ({ memberList }) => Guild.setPositions(memberList, false)),
    handle(ZC.POSITION_ID_NAME_INFO, ({ memberList }) => Guild.setPositionsName(memberList)),
    handle([ZC.BAN_LIST, ZC.BAN_LIST2, ZC.BAN_LIST3], ({ banList }) => Guild.setExpelList(banList)),

    handle(ZC.RESULT_MAKE_GUILD, onCreationResult),
    handle(ZC.ACK_DISORGANIZE_GUILD_RESULT, onDisbandResult),
    handle(ZC.REQ_JOIN_GUILD, ({ GDID, guildName }) =>
        ask(guildName, INVITATION_MESSAGE, (answer) => sendRequest(CZ.JOIN_GUILD, { GDID, answer })),
    ),
    handle([ZC.ACK_LEAVE_GUILD, ZC.ACK_LEAVE_GUILD_DELNAME], onDeparture(LEFT_MESSAGES)),
    handle([ZC.ACK_BAN_GUILD, ZC.ACK_BAN_GUILD_SSO, ZC.ACK_BAN_GUILD_DELNAME], onDeparture(EXPELLED_MESSAGES)),

    handle(ZC.MYGUILD_BASIC_INFO, ({ relatedGuildList }) => Guild.setRelations(relatedGuildList)),
    handle(ZC.ADD_RELATED_GUILD, ({ Info }) => Guild.addRelation(Info)),
    handle(ZC.DELETE_RELATED_GUILD, ({ OpponentGDID, Relation }) => Guild.removeRelation(OpponentGDID, Relation)),
    handle(ZC.REQ_ALLY_GUILD, ({ otherAID, guildName }) =>
        ask(guildName, ALLIANCE_MESSAGE, (answer) => sendRequest(CZ.ALLY_GUILD, { otherAID, answer })),
    ),
    handle(ZC.ACK_REQ_ALLY_GUILD, ({ answer }) => reportResult(ALLIANCE_RESULTS[answer])),
    handle(ZC.ACK_REQ_HOSTILE_GUILD, ({ result }) => reportResult(HOSTILITY_RESULTS[result])),
];
