import { Session } from '../../../core/state/Session';
import { spans } from '../../../core/state/spans';
import { getMessage } from '../../../db/lookups/messages';
import { EntityManager } from '../../../entities/EntityManager';
import { getPlayer } from '../../../entities/getPlayer';
import { handle, hookPackets, type PacketOf } from '../../../network/hookPackets';
import { PACKET } from '../../../network/packets/PACKET';
import { sendRequest } from '../../../network/sendRequest';
import { addChatMessage } from '../../../player/chat/addChatMessage';
import { chatLog } from '../../../player/chat/chatLog';
import { ChatFilter, ChatType } from '../../../player/chat/lineKinds';
import { ServiceLines } from '../../../player/chat/ServiceLines';
import { companyRequests, lastWanted } from '../../../player/company/companyRequests';
import { type PartyMember, party } from '../../../player/company/party';
import { MapScene } from '../../../scene/MapScene';
import { UIManager } from '../../../ui/window/UIManager';

const { CZ, ZC } = PACKET;

const LEFT_MESSAGE = 84;
const INVITATION_MESSAGE = 94;
const OPTIONS_MESSAGE = 291;
const REFUSES_INVITATIONS_MESSAGE = 1325;
const TAKES_INVITATIONS_MESSAGE = 1326;
const UNKNOWN_ANSWER_MESSAGE = 1;
const JOINED = 2;

type MessageTable = Readonly<Partial<Record<number, number>>>;

// Messages by the server's result.
const CREATION_MESSAGES: MessageTable = { 0: 77, 1: 78, 2: 79, 3: 1387 };
const ANSWER_MESSAGES: MessageTable = { 0: 80, 1: 81, 2: 82, 3: 83, 4: 608, 5: 1324, 7: 71, 8: 1388, 9: 1871 };
const REFUSED_REMOVAL_MESSAGES: MessageTable = { 2: 1872, 3: 1873 };

/** For each option of the party: its field, the message of its title, and the message for its value 0. */
const OPTION_LINES = [
    ['expOption', 292, 287],
    ['ItemPickupRule', 293, 289],
    ['ItemDivisionRule', 738, 287],
] as const;

/** The party's rules. Each version of the packet has some of them. */
type Rules = Readonly<Partial<Record<(typeof OPTION_LINES)[number][0], number>>>;

declare global {
    interface WindowEventMap {
        'hvl-party-create-result': CustomEvent<{ readonly result: number }>;
    }
}

function tell(id: number, type: number = ChatType.ERROR, ...values: string[]): void {
    addChatMessage(id, type | ChatType.ANSWER, { filter: ChatFilter.PARTY_SETUP, values });
}

/** Adds to a member's record what only the member's unit on the map shows, such as the job. */
function completeMember(record: PartyMember): PartyMember {
    const member = { ...record };
    const entity = EntityManager.get(member.AID);
    if (!entity) return member;
    const { display, hp, hp_max } = entity.life;
    if (display) member.life = { hp, hp_max };
    if (!member.baseLevel && entity.clevel) member.baseLevel = entity.clevel;
    if (!member.class_ && entity.job) member.class_ = Number(entity.job);
    return member;
}

function onGroupList(packet: { readonly groupName: string; readonly groupInfo: readonly PartyMember[] }): void {
    party.setParty(packet.groupName, packet.groupInfo.map(completeMember));
}

function onAddMember(packet: PartyMember & Rules): void {
    party.setOptions(undefined, packet.ItemPickupRule, packet.ItemDivisionRule);
    party.addPartyMember(completeMember(packet));
}

/** Removes a member's life bar after leaving the party, because its values no longer arrive. */
function forgetLife(AID: number): void {
    if (AID === Session.AID) return;
    EntityManager.removeLife(AID);
    const life = EntityManager.get(AID)?.life;
    if (life) Object.assign(life, { hp: -1, hp_max: -1 }).update();
}

function onDeleteMember({ AID, characterName, result }: PacketOf<typeof ZC.DELETE_MEMBER_FROM_GROUP>): void {
    const refusal = REFUSED_REMOVAL_MESSAGES[result];
    if (refusal) {
        tell(refusal);
        return;
    }
    const isOwn = AID === Session.AID;
    for (const gone of isOwn ? party.members.map((member) => member.AID) : [AID]) forgetLife(gone);
    party.removePartyMember(AID, characterName);
    if (isOwn) tell(LEFT_MESSAGE, ChatType.BLUE);
}

function onMemberHp({ AID, hp, maxhp }: PacketOf<typeof ZC.NOTIFY_HP_TO_GROUPM>): void {
    const life = { hp, hp_max: maxhp };
    EntityManager.setLife(AID, life);
    party.updateMemberLife(AID, life);
}

function onPartyChat({ AID, msg }: PacketOf<typeof ZC.NOTIFY_CHAT_PARTY>): void {
    if ((!AID || AID === Session.AID) && ServiceLines.offerUnsigned(msg)) return;
    EntityManager.get(AID)?.dialog.set(msg);
    chatLog.add(msg, ChatType.PARTY, ChatFilter.PARTY);
}

function onGroupInfoChange(rules: Rules): void {
    party.setOptions(rules.expOption, rules.ItemPickupRule, rules.ItemDivisionRule);
    for (const [option, title, firstValue] of OPTION_LINES) {
        const value = rules[option];
        if (value === undefined) continue;
        const line = `${getMessage(OPTIONS_MESSAGE)}  - ${getMessage(title)}  : ${getMessage(firstValue + value)}`;
        chatLog.add(line, ChatType.PRIVATE, ChatFilter.PARTY_SETUP);
    }
}

function onPartyConfig({ bRefuseJoinMsg }: PacketOf<typeof ZC.PARTY_CONFIG>): void {
    tell(bRefuseJoinMsg ? REFUSES_INVITATIONS_MESSAGE : TAKES_INVITATIONS_MESSAGE, ChatType.INFO);
}

function onJoinRequest({ GRID, groupName }: PacketOf<typeof ZC.PARTY_JOIN_REQ>): void {
    const answer = (bAccept: number) => () => sendRequest(CZ.PARTY_JOIN_REQ_ACK, { GRID, bAccept });
    UIManager.showInvitation(`${groupName} ${getMessage(INVITATION_MESSAGE)}`, answer(1), answer(0), spans.stay);
}

function onJoinAnswer({ characterName, answer }: PacketOf<typeof ZC.PARTY_JOIN_REQ_ACK>): void {
    const type = answer === JOINED ? ChatType.BLUE : ChatType.ERROR;
    tell(ANSWER_MESSAGES[answer] ?? UNKNOWN_ANSWER_MESSAGE, type, characterName);
}

function onMakeGroupAck({ result }: PacketOf<typeof ZC.ACK_MAKE_GROUP>): void {
    companyRequests.party.founding.settle();
    const message = CREATION_MESSAGES[result];
    if (message) tell(message, result === 0 ? ChatType.BLUE : ChatType.ERROR);
    // The phone shows the chat line as a message, and then a text of its own in its place. So the event comes after the
    // line.
    window.dispatchEvent(new CustomEvent('hvl-party-create-result', { detail: { result } }));
    // If the server has already sent the list of members, the party exists and there is nothing to add.
    if (result !== 0 || party.exists) return;
    const characterName = getPlayer()?.display.name ?? '';
    const founder = { AID: Session.AID, characterName, role: 0, state: 0, mapName: MapScene.currentMap };
    onGroupList({ groupName: lastWanted.partyName, groupInfo: [founder] });
}

/** Handles packets about the party. */
export const PartyEngine = {
    init(): void {
        hookPackets([
            handle([ZC.NOTIFY_HP_TO_GROUPM, ZC.NOTIFY_HP_TO_GROUPM_R2], onMemberHp),
            handle(ZC.NOTIFY_POSITION_TO_GROUPM, ({ AID, xPos, yPos }) => party.places.set(AID, xPos, yPos)),
            handle(ZC.NOTIFY_CHAT_PARTY, onPartyChat),
            handle([ZC.GROUPINFO_CHANGE, ZC.REQ_GROUPINFO_CHANGE_V2], onGroupInfoChange),
            handle(ZC.PARTY_CONFIG, onPartyConfig),
            handle(ZC.PARTY_JOIN_REQ, onJoinRequest),
            handle([ZC.PARTY_JOIN_REQ_ACK, ZC.ACK_REQ_JOIN_GROUP], onJoinAnswer),
            handle([ZC.GROUP_LIST, ZC.GROUP_LIST2, ZC.GROUP_LIST3], onGroupList),
            handle([ZC.ADD_MEMBER_TO_GROUP, ZC.ADD_MEMBER_TO_GROUP2], onAddMember),
            handle([ZC.ADD_MEMBER_TO_GROUP3, ZC.ADD_MEMBER_TO_GROUP4], onAddMember),
            handle(ZC.DELETE_MEMBER_FROM_GROUP, onDeleteMember),
            handle(ZC.ACK_MAKE_GROUP, onMakeGroupAck),
            handle(ZC.GROUP_ISALIVE, ({ AID, isDead }) => party.updateMemberDead(AID, Boolean(isDead))),
        ]);
    },
};
