import type { SessionEntity } from './SessionEntity';

/** A request that the network manager can send. */
export interface SessionRequest {
    build(): { readonly buffer: ArrayBuffer; readonly view: DataView };
}

interface PetRecord {
    GID: number;
    name: string;
    job: number;
    clevel: number;
    /** Intimacy, 0 to 1000. */
    friendly: number;
    hungry: number;
    oldHungry: number;
    lastTalk: number;
}

type RecordedValues = Readonly<Record<string, number | string | undefined>>;

export interface GoldPcCafeRecord {
    isActive: number;
    mode: number;
    point: number;
    /** Seconds towards the next point, at the last update. */
    playedTime: number;
    backgroundImage: string;
    /** The wall clock at the last update; negative when the countdown counts as run out. */
    startTime: number | undefined;
}

interface MapState {
    property: number;
    type: number;
    flag: number;
    isPVPZone: boolean;
    isAgitZone: boolean;
    isPVP: boolean;
    isGVG: boolean;
    isSiege: boolean;
    isNoLockOn: boolean;
    showPVPCounter: boolean;
    showBFCounter: boolean;
    isBattleField: boolean;
}

export interface AchievementState {
    readonly ach_id: number;
    readonly completed: number;
    /** Seconds since 1970. */
    readonly completed_at: number;
    /** Not 0 once the reward has been received. */
    reward: number;
}

export interface AchievementSummary {
    total_achievements: number;
    total_points: number;
    rank: number;
    current_rank_points: number;
    next_rank_points: number;
    /** By achievement id. */
    list: Record<number, AchievementState>;
}

export const createMapState = (): MapState => ({
    property: 0,
    type: 0,
    flag: 0,
    isPVPZone: false,
    isAgitZone: false,
    isPVP: false,
    isGVG: false,
    isSiege: false,
    isNoLockOn: false,
    showPVPCounter: false,
    showBFCounter: false,
    isBattleField: false,
});

/** The logged-in account, its character and the map it is on, shared by everyone. */
class SessionRecord {
    isTouchDevice = false;
    isRenewal = false;
    TouchTargeting = false;
    AutoTargeting = false;
    /** The game view and the HUD ignore the player's input. */
    FreezeUI = false;

    AuthCode = 0;
    AID = 0;
    GID = 0;
    UserLevel = 0;
    /** The account's: 0 female, 1 male. */
    Sex = 0;
    LangType = 0;
    ServerName: string | undefined;
    /** Web authentication token of the login answer. */
    WebToken: string | undefined;
    ratesInfo: string | undefined;

    /** The player's own entity while on a map. */
    Entity: SessionEntity | undefined;
    /** Character ids of the game masters. */
    AdminList: number[] = [];
    underAutoCounter = false;
    /** Sent once the current walk ends. */
    moveAction: SessionRequest | undefined;
    /** The monster that the player chose, which automatic targeting keeps. */
    manualTargetGID = 0;
    /** Name of the character of the last game-master status check. */
    gmCheckTarget: string | undefined;

    petId = 0;
    pet: Partial<PetRecord> = {};
    homunId = 0;
    mercId = 0;
    homCustomAI = false;
    merCustomAI = false;

    // What a replay has recorded of the companions and of itself.
    homun: RecordedValues = {};
    mercenaryId = 0;
    mercenary: RecordedValues = {};
    elementalId = 0;
    elemental: RecordedValues = {};
    replayMeta: RecordedValues | undefined;

    hasParty = false;
    isPartyLeader = false;
    hasGuild = false;
    /** Bit 1: may invite; bit 16: may expel. */
    guildPermission = 0;
    guildName = '';
    isGuildMaster = false;
    hasClan = false;

    /** The player is on a map and in control. */
    Playing = false;
    hasCart = false;
    CartNum = 0;
    autoFollow = false;
    autoFollowTarget: SessionEntity | undefined;
    /** The last time request of the map connection, in milliseconds. */
    ping = { pingTime: 0, pongTime: 0, returned: false, value: 0 };
    /** The server's clock in milliseconds. */
    serverTick = 0;
    mapState = createMapState();
    /** What the map's property says of fighting between players. */
    IsPKZone = false;
    IsSiegeMode = false;
    IsEventPVPMode = false;

    requestCashShop = true;
    /** The gold point timer's last record. */
    PCGoldTimer: GoldPcCafeRecord | undefined;
    captchaGetIdOnEntityClick = false;
    captchaGetIdOnFloorClick = false;
    captchaGetIdOnFloorRange = 1;
    /** Absent until the server has told of it. */
    Achievement: AchievementSummary | undefined;

    /** The player's money, kept by the entity: 0 without one. */
    get zeny(): number {
        return this.Entity?.money ?? 0;
    }
    set zeny(value: number) {
        if (this.Entity) this.Entity.money = value;
    }
}

export const Session = new SessionRecord();
