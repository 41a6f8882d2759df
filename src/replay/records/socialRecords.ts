/*
 * Reads group, friends, quests, the memorial dungeon and the entry queue out of replay containers.
 * Members and friends are cut from a block of bytes into entries of a fixed size, a quest is one
 * record, and dungeon and queue are filled from tables of element ids and value kinds. If the
 * container doesn't exist, dungeon and queue are null, while the group reader still returns an
 * object.
 */
import { type ContainerView, cutEntries, type FieldsOf, readText, viewOf } from '../format/ContainerView';
import { ReplayElementId as Id } from '../format/ReplayElementId';

/**
 * 4 bytes of id + 24 of character name + 16 of map name + 1 of role + 1 of state = 46.
 */
const MEMBER_BYTES = 46;
/**
 * Two ids of 4 bytes, then 24 bytes of name.
 */
const FRIEND_BYTES = 32;
const QUEST_ID_BYTES = 4;

const DUNGEON_FIELDS = {
    isOpen: [Id.MemorialDungeonIsOpen, 'flag'],
    name: [Id.MemorialDungeonName, 'text'],
    wndX: [Id.MemorialDungeonWndX, 'u32'],
    wndY: [Id.MemorialDungeonWndY, 'u32'],
    factor: [Id.MemorialDungeonFactor, 'u32'],
    enterTime: [Id.MemorialDungeonEnterTime, 'u32'],
    destroyTime: [Id.MemorialDungeonDestroyTime, 'u32'],
    reEnterTime: [Id.MemorialDungeonReEnterTime, 'u32'],
    state: [Id.MemorialDungeonState, 'u32'],
} as const;

const QUEUE_FIELDS = {
    selected: [Id.EntryQueueSelected, 'u32'],
    state: [Id.EntryQueueState, 'u32'],
    info: [Id.EntryQueueInfo, 'u32'],
    apply: [Id.EntryQueueApply, 'u32'],
    wnd: [Id.EntryQueueWnd, 'u32'],
    standByWnd: [Id.EntryQueueStandByWnd, 'u32'],
    param1: [Id.EntryQueueParam1, 'u32'],
    param2: [Id.EntryQueueParam2, 'u32'],
} as const;

const readMember = (view: DataView, bytes: Uint8Array) => ({
    AID: view.getUint32(0, true),
    characterName: readText(bytes.subarray(4, 28)),
    mapName: readText(bytes.subarray(28, 44)),
    role: bytes[44], // 0 is the leader
    state: bytes[45], // 0 is online
});

const readFriend = (view: DataView, bytes: Uint8Array) => ({
    AID: view.getUint32(0, true),
    GID: view.getUint32(4, true),
    Name: readText(bytes.subarray(8)),
});

/**
 * Needs at least four bytes, or `getUint32` throws; `readQuestList` filters by length first. The
 * bytes 05 00 00 00 00 give quest 5, not active, and with 01 as the fifth byte it is active.
 * `data` keeps the whole record, including the bytes that aren't read here.
 */
const readQuest = (data: Uint8Array) => ({
    questID: viewOf(data).getUint32(0, true),
    active: data.at(QUEST_ID_BYTES) !== 0, // true if the record has no such byte
    data,
});

type ReplayGroupMember = Readonly<ReturnType<typeof readMember>>;
type ReplayFriend = Readonly<ReturnType<typeof readFriend>>;
type ReplayQuest = Readonly<ReturnType<typeof readQuest>>;
type ReplayMemorialDungeon = FieldsOf<typeof DUNGEON_FIELDS>;
type ReplayEntryQueue = FieldsOf<typeof QUEUE_FIELDS>;

interface ReplayGroupAndFriends {
    readonly groupName: string;
    readonly groupInfo: readonly ReplayGroupMember[];
    readonly friendInfo: readonly ReplayFriend[];
}

interface ReplayQuestList {
    readonly isOnQuest: boolean;
    readonly quests: readonly ReplayQuest[];
}

export const readGroupAndFriends = (view: ContainerView): ReplayGroupAndFriends => ({
    groupName: view.read(Id.GroupName, 'text') ?? '',
    groupInfo: cutEntries(view.bytes(Id.GroupInfo), MEMBER_BYTES, readMember),
    friendInfo: cutEntries(view.bytes(Id.FriendInfo), FRIEND_BYTES, readFriend),
});

/**
 * Flag and quests come from two containers and aren't compared, so `isOnQuest` can be false beside
 * a filled list. A flag without a value counts as false.
 */
export const readQuestList = (quests: ContainerView, flag: ContainerView): ReplayQuestList => ({
    isOnQuest: Boolean(flag.read(Id.IsOnQuest, 'byte')),
    quests: quests.records.filter(({ length }) => length >= QUEST_ID_BYTES).map(({ data }) => readQuest(data)),
});

export const readMemorialDungeon = (view: ContainerView): ReplayMemorialDungeon | null =>
    view.exists ? view.fill(DUNGEON_FIELDS) : null;

export const readEntryQueue = (view: ContainerView): ReplayEntryQueue | null =>
    view.exists ? view.fill(QUEUE_FIELDS) : null;
