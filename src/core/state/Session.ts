import { Emitter } from '../Emitter';
import type { HomunculusRecord, MercenaryRecord, PetRecord } from './companionRecords';
import type { SessionEntity } from './SessionEntity';
import { spans } from './spans';

/** A request that the network manager can send. */
export interface SessionRequest {
    build(): { readonly buffer: ArrayBuffer; readonly view: DataView };
}

type RecordedValues = Readonly<Record<string, number | string | undefined>>;

export interface GoldPcCafeRecord {
    isActive: number;
    mode: number;
    point: number;
    /** Seconds of play towards the next point, at the last update. */
    playedTime: number;
    backgroundImage: string;
    /** The game's time at the last update; negative once the player has as many points as possible. */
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
    /** When the achievement was completed, in seconds since 1970. */
    readonly completed_at: number;
    /** Not 0 once the player has received the reward. */
    reward: number;
}

export interface AchievementSummary {
    total_achievements: number;
    total_points: number;
    rank: number;
    current_rank_points: number;
    next_rank_points: number;
    /** The player's achievements by id. */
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

/** Fields that stay as long as the page is open. */
const createPageFields = () => ({
    isTouchDevice: false,
    TouchTargeting: false,
});

let isFrozen = false;
const frozen = new Emitter();
/** Tells when `Session.FreezeUI` has changed. */
export const onFreeze = frozen.on;

const createServerFields = () => ({
    isRenewal: false,
    LangType: 0,
    /** Account ids of the game masters, from the server's entry in the configuration. */
    AdminList: [] as readonly number[],
});

const createAccountFields = () => ({
    AuthCode: 0,
    AID: 0,
    UserLevel: 0,
    /** The account's sex: 0 female, 1 male. */
    Sex: 0,
    ServerName: undefined as string | undefined,
    /** The token from the login answer for the web services. */
    WebToken: undefined as string | undefined,
});

/**
 * The names of values that `src/player` keeps. When the game starts, `nameInSession` connects each of them with its
 * module.
 */
const playerNames = {
    zeny: 0,
    petId: 0,
    pet: {} as Partial<PetRecord>,
    homunId: 0,
    homun: {} as Partial<HomunculusRecord>,
    mercId: 0,
    mercenaryId: 0,
    mercenary: {} as Partial<MercenaryRecord>,
    hasParty: false,
    isPartyLeader: false,
    hasGuild: false,
    /** The rights in the guild: bit 1 may invite, bit 16 may expel. */
    guildPermission: 0,
    guildName: '',
    isGuildMaster: false,
    hasClan: false,
};

export type PlayerNames = typeof playerNames;

const createStayFields = () => ({
    GID: 0,
    /** The player's own entity while on a map. */
    Entity: undefined as SessionEntity | undefined,
    /** Whether the player is on a map and can act. */
    Playing: false,
    underAutoCounter: false,
    AutoTargeting: false,
    /** The character whose game-master status was checked last. */
    gmCheckTarget: undefined as string | undefined,
    ratesInfo: undefined as string | undefined,

    homCustomAI: false,
    merCustomAI: false,
    // Set by a recording: the character's elemental, and details such as region, service and server type.
    elementalId: 0,
    elemental: {} as RecordedValues,
    replayMeta: undefined as RecordedValues | undefined,

    hasCart: false,
    CartNum: 0,

    /**
     * Times of the last ping to the map server, in milliseconds. `toldAt` is the game's time when the server last told
     * its clock.
     */
    ping: { pingTime: 0, pongTime: 0, returned: false, value: 0, toldAt: 0 },
    /** The server's clock in milliseconds. */
    serverTick: 0,

    requestCashShop: true,
    /** Whether the mail icon is shown. The server sends this once, and again after a change. */
    hasMail: false,
    /** The gold point timer's last record. */
    PCGoldTimer: undefined as GoldPcCafeRecord | undefined,
    captchaGetIdOnEntityClick: false,
    captchaGetIdOnFloorClick: false,
    captchaGetIdOnFloorRange: 1,
    /** The number and points of achievements. Absent until the server has sent them. */
    Achievement: undefined as AchievementSummary | undefined,
});

const createMapFields = () => ({
    mapState: createMapState(),
    /** Whether players may fight each other on this map. */
    IsPKZone: false,
    IsSiegeMode: false,
    IsEventPVPMode: false,
    /** A request that is sent when the current walk ends. */
    moveAction: undefined as SessionRequest | undefined,
    /** The monster that the player chose. Automatic targeting keeps it. */
    manualTargetGID: 0,
    autoFollow: false,
    autoFollowTarget: undefined as SessionEntity | undefined,
});

/**
 * Shared state of the logged-in account, its character and the current map. When the player leaves one of these, its
 * fields are reset.
 */
export const Session = {
    ...createPageFields(),
    ...createServerFields(),
    ...createAccountFields(),
    ...createStayFields(),
    ...createMapFields(),
    ...playerNames,

    /** Whether the game view and the HUD ignore the player's input. */
    get FreezeUI(): boolean {
        return isFrozen;
    },
    set FreezeUI(value: boolean) {
        if (value === isFrozen) return;
        isFrozen = value;
        frozen.emit();
    },
};

spans.server.onEnd(() => Object.assign(Session, createServerFields()));
spans.account.onEnd(() => Object.assign(Session, createAccountFields()));
spans.stay.onEnd(() => Object.assign(Session, createStayFields()));
spans.map.onEnd(() => Object.assign(Session, createMapFields()));
