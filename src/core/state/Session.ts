import type { SessionEntity } from './SessionEntity';

/** A request that the network manager can send. */
export interface SessionRequest {
    build(): { readonly buffer: ArrayBuffer };
}

export interface PetRecord {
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

export interface MapState {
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

export interface AchievementSummary {
    total_achievements: number;
    total_points: number;
    rank: number;
    current_rank_points: number;
    next_rank_points: number;
    list: unknown[];
}

const createMapState = (): MapState => ({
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

    requestCashShop = true;
    /** The gold point timer's last record. */
    PCGoldTimer: object | undefined;
    captchaGetIdOnEntityClick = false;
    captchaGetIdOnFloorClick = false;
    captchaGetIdOnFloorRange = 1;
    Achievement: AchievementSummary = {
        total_achievements: 0,
        total_points: 0,
        rank: 0,
        current_rank_points: 0,
        next_rank_points: 0,
        list: [],
    };

    /** The player's money, kept by the entity: 0 without one. */
    get zeny(): number {
        return this.Entity?.money ?? 0;
    }
    set zeny(value: number) {
        if (this.Entity) this.Entity.money = value;
    }
}

export const Session = new SessionRecord();
