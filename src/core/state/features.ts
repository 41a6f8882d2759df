import { ConfigStore } from './ConfigStore';
import { PACKETVER } from './PACKETVER';

/**
 * Features that only some servers or clients have. Each has the name of the operator's setting that turns it on, the
 * first client date that has it, or both. Layouts of windows are chosen by `UIVersionSelector`, forms of packets by the
 * packet tables.
 */
const FEATURES = {
    mapName: { setting: 'enableMapName' },
    cashShop: { setting: 'enableCashShop' },
    bank: { setting: 'enableBank' },

    secondWarpEffects: { since: 20_030_715 },
    /** Before this date, a map server sends the account id ahead of its first packet. */
    accountIdPacket: { since: 20_070_521 },
    /** Whispers have their own windows and settings. */
    whisperWindows: { since: 20_090_617 },
    secondEntryEffect: { since: 20_090_922 },
    buyingStores: { since: 20_100_427 },
    /** Deleting a character takes a reservation first, and asks for the birth date. */
    deletionReservation: { since: 20_100_803 },
    pinCode: { since: 20_110_309 },
    navigation: { since: 20_111_010 },
    guildInvitationByName: { since: 20_120_131 },
    pointShop: { since: 20_130_320 },
    /**
     * Since this date, leaving an NPC's shop has its own packet. Before, the client sends an empty purchase or sale.
     */
    shopClosing: { since: 20_131_223 },
    guildStorageRight: { since: 20_140_205 },
    petEvolution: { since: 20_141_008 },
    petFeeding: { since: 20_141_008 },
    roulette: { since: 20_141_008 },
    vendingReport: { since: 20_141_016 },
    outfits: { since: 20_141_023 },
    itemMoveRules: { since: 20_150_422 },
    hatEffects: { since: 20_150_507 },
    achievements: { setting: 'enableAchievements', since: 20_150_513 },
    /** The server tells which outfit a player wears. */
    announcedOutfits: { since: 20_150_514 },
    synthesis: { since: 20_160_601 },
    refine: { setting: 'enableRefineUI', since: 20_161_012 },
    equipmentSwitch: { since: 20_170_208 },
    titles: { since: 20_170_208 },
    /** Emblems and hotkeys are kept by a web service, for which the login brings a token. */
    webService: { since: 20_170_315 },
    /** The second equipment set is shown beside the items that are worn now. */
    equipmentSwitchMirror: { since: 20_170_621 },
    upgrade: { since: 20_170_726 },
    /** The server can feed the homunculus by itself. */
    homunculusFeeding: { since: 20_170_920 },
    cashShopBanner: { setting: 'enableCashShop', since: 20_180_000 },
    /** A character is deleted without a last countdown. */
    promptDeletion: { since: 20_180_124 },
    attendance: { setting: 'enableCheckAttendance', since: 20_180_307 },
    storageNames: { since: 20_181_002 },
    /** The client tells the map server after uploading an emblem. */
    emblemNotice: { since: 20_190_724 },
    /** The cursor marks cells where nobody can walk. */
    noWalkCursor: { since: 20_200_101 },
    /** The layout of the basic information window depends on the player's job. */
    basicInfoByJob: { since: 20_200_520 },
    grading: { since: 20_200_724 },
    /** While the grading window is open, using a piece of equipment puts it there. */
    gradingByUse: { since: 20_200_916 },
    reform: { since: 20_200_916 },
    enchanting: { since: 20_211_103 },
    skillEffectFiles: { since: 20_211_103 },
    reputation: { since: 20_220_330 },
    damageSkins: { since: 20_220_821 },
    emotionMessages: { since: 20_230_302 },
    /** A job has more than one outfit. */
    severalOutfits: { since: 20_231_221 },
} satisfies Record<string, Condition>;

interface Condition {
    readonly setting?: string;
    readonly since?: number;
}

export type Feature = keyof typeof FEATURES;

export function hasFeature(feature: Feature): boolean {
    const { setting, since = 0 }: Condition = FEATURES[feature];
    return PACKETVER.value >= since && (!setting || Boolean(ConfigStore.get(setting, false)));
}

/** Table rows that are only there if the server has the feature: `...withFeature('bank', Bank)`. */
export const withFeature = <Row>(feature: Feature, ...rows: Row[]): Row[] => (hasFeature(feature) ? rows : []);
