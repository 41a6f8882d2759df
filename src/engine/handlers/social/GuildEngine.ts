import { after } from '../../../core/after';
import { hasFeature } from '../../../core/state/features';
import { Session } from '../../../core/state/Session';
import { spans } from '../../../core/state/spans';
import { getMessage } from '../../../db/lookups/messages';
import { EntityManager } from '../../../entities/EntityManager';
import { getPlayer } from '../../../entities/getPlayer';
import { handle, hookPackets, type PacketOf } from '../../../network/hookPackets';
import { PACKET } from '../../../network/packets/PACKET';
import { sendRequest } from '../../../network/sendRequest';
import { chatLog } from '../../../player/chat/chatLog';
import { ChatFilter, ChatType } from '../../../player/chat/lineKinds';
import { companyRequests } from '../../../player/company/companyRequests';
import { guild } from '../../../player/company/guild';
import { hotkeys } from '../../../player/skills/hotkeys';
import { socialRequests } from '../../../windows/chat/commands/socialCommands';
import { Guild } from '../../../windows/social/Guild/Guild';
import { nameOrNameless } from '../../../windows/social/Guild/guildCells';
import { GuildCompanion } from '../../../windows/social/GuildCompanion/GuildCompanion';
import { disbanding, founding, listGuildAnswerHooks, type Results, reportResult } from './guildAnswers';
import { type EmblemCallback, listEmblemHooks, requestGuildEmblem, sendEmblem } from './guildEmblems';

const { CZ, ZC } = PACKET;

const SKILLS_INFO = 3;
const MEMBER_INFO_TIMEOUT_MS = 3000;

const INVITATION_RESULTS: Results = {
    0: [378, ChatType.ERROR, 'He/She is already in a Guild.'],
    1: [379, ChatType.ERROR, 'You have refused the guild invitation.'],
    2: [380, ChatType.BLUE, 'You have accepted the guild invitation.'],
    3: [381, ChatType.ERROR, 'Your Guild is full.'],
};

const stay = spans.stay.keep(() => ({
    /** Whether to request the guild's skills as soon as the guild is known, because a hotkey needs them. */
    areSkillsWanted: false,
    lastInvitee: '',
}));
let cancelMemberInfoTimeout: (() => void) | undefined;

const ownIds = () => ({ MyAID: Session.AID, MyGID: Session.GID });

function onIdentity(packet: PacketOf<typeof ZC.UPDATE_GDID2>): void {
    const { GDID, emblemVersion = 0, right = 0, isMaster, GName } = packet;
    if (GDID === undefined) return;
    guild.id = GDID;
    guild.setStanding({ right, isMaster: Boolean(isMaster), name: GName });
    Guild.requestAccessIfUnknown();
    const player = getPlayer();
    if (player) Object.assign(player, { GUID: GDID, GEmblemVer: emblemVersion });
    if (stay.areSkillsWanted) GuildEngine.requestInfo(SKILLS_INFO);
    stay.areSkillsWanted = false;
    if (!GDID || !emblemVersion) return;
    requestGuildEmblem(GDID, emblemVersion, (image, sheet) => {
        if (player?.GUID === GDID) player.setEntityGuildEmblem(image, sheet);
    });
}

function onInvitationAnswer({ answer }: PacketOf<typeof ZC.ACK_REQ_JOIN_GUILD>): void {
    if (!INVITATION_RESULTS[answer]) return;
    reportResult(INVITATION_RESULTS[answer], nameOrNameless(stay.lastInvitee));
    stay.lastInvitee = '';
}

function connectWindows(): void {
    Guild.onRequestMemberInfo = GuildEngine.requestMemberInfo;
    Guild.onRequestGuildEmblem = GuildEngine.requestGuildEmblem;
    Guild.onSendEmblem = GuildEngine.sendEmblem;
    GuildCompanion.onRequestCreateGuild = socialRequests.createGuild = GuildEngine.createGuild;
    GuildCompanion.onRequestBreakGuild = socialRequests.breakGuild = GuildEngine.breakGuild;
    socialRequests.inviteToGuild = GuildEngine.requestPlayerInvitationByName;
    hotkeys.onGuildSkillsWanted = GuildEngine.requestGuildSkills;
}

/** Handles packets and requests about the player's guild. */
export const GuildEngine = {
    get guild_id(): number {
        return guild.id;
    },

    init(): void {
        hookPackets([
            handle([ZC.UPDATE_GDID, ZC.UPDATE_GDID2], onIdentity),
            handle(ZC.ACK_REQ_JOIN_GUILD, onInvitationAnswer),
            handle(ZC.ACK_OPEN_MEMBER_INFO, () => cancelMemberInfoTimeout?.()),
            ...listGuildAnswerHooks(),
            ...listEmblemHooks(),
        ]);
        connectWindows();
    },

    requestInfo: companyRequests.guild.tell,

    requestGuildSkills(): void {
        if (guild.exists) GuildEngine.requestInfo(SKILLS_INFO);
        else stay.areSkillsWanted = true;
    },

    requestAccess: companyRequests.guild.tellAccess,

    createGuild(name: string): void {
        founding.ask(() => sendRequest(CZ.REQ_MAKE_GUILD, { GID: Session.GID, GName: name }));
    },

    /** Disbands the guild. The server asks for its name as a confirmation. */
    breakGuild(key: string): void {
        disbanding.ask(() => sendRequest(CZ.REQ_DISORGANIZE_GUILD, { key }));
    },

    requestPositionUpdate: companyRequests.guild.setPositions,

    requestChangeMemberPos: companyRequests.guild.setGrades,

    requestNoticeUpdate: companyRequests.guild.setNotice,

    requestPlayerInvitation(AID: number): void {
        stay.lastInvitee = EntityManager.get(AID)?.display.name ?? '';
        sendRequest(CZ.REQ_JOIN_GUILD, { AID, ...ownIds() });
    },

    requestPlayerInvitationByName(name: string): void {
        if (!hasFeature('guildInvitationByName')) {
            const refusal = 'Guild invite by name requires client 2012-01-31 or newer.';
            chatLog.add(refusal, ChatType.ERROR, ChatFilter.PUBLIC_LOG);
            return;
        }
        stay.lastInvitee = name;
        sendRequest(CZ.REQ_JOIN_GUILD2, { name });
    },

    requestAlliance(AID: number): void {
        sendRequest(CZ.REQ_ALLY_GUILD, { AID, ...ownIds() });
    },

    requestHostility(AID: number): void {
        sendRequest(CZ.REQ_HOSTILE_GUILD, { AID });
    },

    requestLeave: companyRequests.guild.leave,

    requestMemberExpel: companyRequests.guild.expel,

    requestMemberInfo(AID: number): void {
        sendRequest(CZ.REQ_OPEN_MEMBER_INFO, { AID });
        cancelMemberInfoTimeout?.();
        cancelMemberInfoTimeout = after(MEMBER_INFO_TIMEOUT_MS, () => {
            const line = `${getMessage(129, 'View Information')} : the server did not answer.`;
            chatLog.add(line, ChatType.ERROR, ChatFilter.GUILD);
        });
    },

    requestDeleteRelatedGuild: companyRequests.guild.endRelation,

    requestGuildEmblem(GDID: number, version: number, callback: EmblemCallback, onFailure?: () => void): void {
        requestGuildEmblem(GDID, version, callback, onFailure);
    },

    sendEmblem: (bytes: Uint8Array<ArrayBuffer>): Promise<void> => sendEmblem(bytes),
};

spans.stay.onEnd(() => cancelMemberInfoTimeout?.());
