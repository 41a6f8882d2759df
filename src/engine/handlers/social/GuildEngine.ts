import { spans } from '../../../core/state/spans';
import { getPlayer } from '../../../entities/getPlayer';
import { handle, hookPackets, type PacketOf } from '../../../network/hookPackets';
import { PACKET } from '../../../network/packets/PACKET';
import { ChatType } from '../../../player/chat/lineKinds';
import { companyRequests, lastWanted } from '../../../player/company/companyRequests';
import { guild } from '../../../player/company/guild';
import { hotkeys } from '../../../player/skills/hotkeys';
import { Guild } from '../../../windows/social/Guild/Guild';
import { nameOrNameless } from '../../../windows/social/Guild/guildCells';
import { listGuildAnswerHooks, type Results, reportResult } from './guildAnswers';
import { type EmblemCallback, listEmblemHooks, requestGuildEmblem, sendEmblem } from './guildEmblems';

const { ZC } = PACKET;

const SKILLS_INFO = 3;

const INVITATION_RESULTS: Results = {
    0: [378, ChatType.ERROR, 'He/She is already in a Guild.'],
    1: [379, ChatType.ERROR, 'You have refused the guild invitation.'],
    2: [380, ChatType.BLUE | ChatType.ANSWER, 'You have accepted the guild invitation.'],
    3: [381, ChatType.ERROR, 'Your Guild is full.'],
};

const stay = spans.stay.keep(() => ({
    /** Whether to request the guild's skills as soon as the guild is known, because a hotkey needs them. */
    areSkillsWanted: false,
}));

function onIdentity(packet: PacketOf<typeof ZC.UPDATE_GDID2>): void {
    const { GDID, emblemVersion = 0, right = 0, isMaster, GName } = packet;
    if (GDID === undefined) return;
    guild.id = GDID;
    guild.setStanding({ right, isMaster: Boolean(isMaster), name: GName });
    Guild.requestAccessIfUnknown();
    const player = getPlayer();
    if (player) Object.assign(player, { GUID: GDID, GEmblemVer: emblemVersion });
    if (stay.areSkillsWanted) companyRequests.guild.tell(SKILLS_INFO);
    stay.areSkillsWanted = false;
    if (!GDID || !emblemVersion) return;
    requestGuildEmblem(GDID, emblemVersion, (image, sheet) => {
        if (player?.GUID === GDID) player.setEntityGuildEmblem(image, sheet);
    });
}

function onInvitationAnswer({ answer }: PacketOf<typeof ZC.ACK_REQ_JOIN_GUILD>): void {
    if (!INVITATION_RESULTS[answer]) return;
    reportResult(INVITATION_RESULTS[answer], nameOrNameless(lastWanted.guildInvitee));
    lastWanted.guildInvitee = '';
}

function connectWindows(): void {
    Guild.onRequestGuildEmblem = GuildEngine.requestGuildEmblem;
    Guild.onSendEmblem = GuildEngine.sendEmblem;
    hotkeys.onGuildSkillsWanted = GuildEngine.requestGuildSkills;
}

/** Handles packets about the player's guild, and requests for its skills and emblems. */
export const GuildEngine = {
    get guild_id(): number {
        return guild.id;
    },

    init(): void {
        hookPackets([
            handle([ZC.UPDATE_GDID, ZC.UPDATE_GDID2], onIdentity),
            handle(ZC.ACK_REQ_JOIN_GUILD, onInvitationAnswer),
            handle(ZC.ACK_OPEN_MEMBER_INFO, companyRequests.guild.onMemberViewed),
            ...listGuildAnswerHooks(),
            ...listEmblemHooks(),
        ]);
        connectWindows();
    },

    requestGuildSkills(): void {
        if (guild.exists) companyRequests.guild.tell(SKILLS_INFO);
        else stay.areSkillsWanted = true;
    },

    requestGuildEmblem(GDID: number, version: number, callback: EmblemCallback, onFailure?: () => void): void {
        requestGuildEmblem(GDID, version, callback, onFailure);
    },

    sendEmblem: (bytes: Uint8Array<ArrayBuffer>): Promise<void> => sendEmblem(bytes),
};
