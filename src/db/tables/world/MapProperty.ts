/** The rules of fighting on a map. */
export const MapProperty = {
    NOTHING: 0,
    FREEPVPZONE: 1,
    EVENTPVPZONE: 2,
    AGITZONE: 3,
    PKSERVERZONE: 4,
    PVPSERVERZONE: 5,
    DENYSKILLZONE: 6,
} as const;

export const MapType = {
    VILLAGE: 0,
    VILLAGE_IN: 1,
    FIELD: 2,
    DUNGEON: 3,
    ARENA: 4,
    PENALTY_FREEPKZONE: 5,
    NOPENALTY_FREEPKZONE: 6,
    EVENT_GUILDWAR: 7,
    AGIT: 8,
    DUNGEON2: 9,
    DUNGEON3: 10,
    PKSERVER: 11,
    PVPSERVER: 12,
    DENYSKILL: 13,
    TURBOTRACK: 14,
    JAIL: 15,
    MONSTERTRACK: 16,
    RADEREBATTLE: 17,
    AGIT_SIEGEV15: 18,
    BATTLEFIELD: 19,
    PVP_TOURNAMENT: 20,
    SIEGE_LOWLEVEL: 25,
    UNUSED: 29,
} as const;

/** The rules of a map, as bits. */
export const MapFlag = {
    PVP: 1,
    GVG: 2,
    SIEGE: 4,
    USE_SIMPLE_EFFECT: 8,
    DISABLE_LOCKON: 16,
    COUNT_PK: 32,
    NO_PARTY_FORMATION: 64,
    BATTLEFIELD: 128,
    DISABLE_COSTUMEITEM: 256,
    USECART: 512,
    SUNMOONSTAR_MIRACLE: 1024,
} as const;
