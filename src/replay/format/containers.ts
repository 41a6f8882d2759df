// A replay file is a header, a table of 24 descriptors, and the containers that these point at.

export const REPLAY_HEADER_SIZE = 112;
export const REPLAY_DESCRIPTOR_SIZE = 10;
export const REPLAY_DESCRIPTOR_COUNT = 24;

export const ReplayContainerType = {
    None: 0,
    PacketStream: 1,
    ReplayData: 2,
    Session: 3,
    Status: 4,
    Quests: 6,
    GroupAndFriends: 7,
    Items: 8,
    Companions: 9,
    MemorialDungeon: 10,
    Unused11: 11,
    EntryQueue: 12,
    Hotkeys: 13,
    InitialPackets: 14,
    InitialEntities: 15,
    InitialFloorItems: 16,
    SkillGroundUnits: 17,
    EfstList: 18,
    OpenWindows: 19,
    WindowDragAll: 20,
    EntitiesInfo: 21,
    ActorNames: 22,
    QuestFlag: 23,
    Navigation: 24,
} as const;

export interface RecordedAt {
    readonly year: number;
    readonly month: number;
    readonly day: number;
    readonly hour: number;
    readonly minute: number;
    readonly second: number;
}

export interface ReplayHeader {
    readonly rawPrefix: string;
    readonly version: number;
    readonly sig: string;
    readonly recordedAt: RecordedAt;
    readonly dateUnused: number;
    /** Another name for `recordedAt`. */
    readonly date: RecordedAt;
}

export interface ReplayRecord {
    readonly id: number;
    readonly length: number;
    /** The record's bytes, already descrambled. */
    readonly data: Uint8Array;
}

export interface ReplayStreamRecord extends ReplayRecord {
    /** Milliseconds on the recording's clock. */
    readonly time: number;
    readonly packetId: number;
}

export interface ReplayContainer {
    readonly type: number;
    readonly declaredLength: number;
    readonly offset: number;
    /**
     * The length that was read. A declared length of 0 means up to the end of the file. So does the length of a packet
     * stream whose rest is missing.
     */
    readonly realLength: number;
    /** In the packet stream, each record has a time; in all other containers, none has. */
    readonly data: ReplayRecord[];
}

export const isStreamRecord = (record: ReplayRecord): record is ReplayStreamRecord => 'time' in record;

/** Finds the last key of a table that has this value. */
export const findName = (table: Readonly<Record<string, number>>, value: number): string | undefined =>
    Object.keys(table).findLast((key) => table[key] === value);
