/*
 * Turns the records of a replay container into typed values: hotkey slots, status ids, navigation,
 * names and open windows. Lists with entries of a fixed size go through `cutEntries`, which takes
 * the entry size and a small reader, while navigation is filled from a table of element ids and
 * value kinds. The result types of hotkeys, names and navigation are derived from these readers
 * and that table, so a change there changes what callers get. The functions keep no state between
 * calls.
 */
import { type ContainerView, cutEntries, type FieldsOf, readText, viewOf } from '../format/ContainerView';
import { ReplayElementId as Id } from '../format/ReplayElementId';

/**
 * One flag byte, four bytes of id and two of count: 1 + 4 + 2 = 7.
 */
const HOTKEY_BYTES = 7;
/**
 * Four bytes of id, then 24 bytes of name.
 */
const NAME_BYTES = 28;
const WINDOW_INDEXES = 400;
const LAST_STATUS_ID = 3000;

const NAVIGATION_FIELDS = {
    autoSearch: [Id.NaviAutoSearch, 'flag'],
    findDistance: [Id.NaviFindDistance, 'u32'],
    showDistance: [Id.NaviShowDistance, 'u32'],
    drawNpcIcon: [Id.NaviDrawNpcIcon, 'flag'],
    startNode: [Id.NaviStartNode, 'u32'],
    endNode: [Id.NaviEndNode, 'u32'],
    startX: [Id.NaviStartX, 'u32'],
    startY: [Id.NaviStartY, 'u32'],
    endX: [Id.NaviEndX, 'u32'],
    x: [Id.NaviEndX, 'u32'],
    endY: [Id.NaviEndY, 'u32'],
    y: [Id.NaviEndY, 'u32'],
    targetGid: [Id.NaviTargetGid, 'u32'],
    targetType: [Id.NaviTargetType, 'u32'],
    startMap: [Id.NaviStartMap, 'text'],
    destMap: [Id.NaviDestMap, 'text'],
    routeCost: [Id.NaviRouteCost, 'u32'],
    isPathActive: [Id.NaviIsPathActive, 'flag'],
} as const;

const readHotkey = (view: DataView) => ({
    isSkill: view.getUint8(0) === 1,
    ID: view.getUint32(1, true),
    count: view.getUint16(5, true), // for a skill: its level
});

const readActorName = (view: DataView, bytes: Uint8Array) => ({
    gid: view.getUint32(0, true),
    name: readText(bytes.subarray(4)),
});

const readGuildName = (view: DataView, bytes: Uint8Array) => ({
    guildId: view.getUint32(0, true),
    name: readText(bytes.subarray(4)),
});

type ReplayHotkey = Readonly<ReturnType<typeof readHotkey>>;
type ReplayActorName = Readonly<ReturnType<typeof readActorName>>;
type ReplayGuildName = Readonly<ReturnType<typeof readGuildName>>;
type ReplayNavigationInfo = FieldsOf<typeof NAVIGATION_FIELDS>;

interface ReplayActorNames {
    readonly actorNames: readonly ReplayActorName[];
    /** Another name for `actorNames`; absent if the file lacks the container. */
    readonly actors?: readonly ReplayActorName[];
    readonly guildNames: readonly ReplayGuildName[];
}

interface ReplayOpenWindow {
    /** An index of `ReplayWindowName`. */
    readonly windowId: number;
    readonly x: number | null;
    readonly y: number | null;
}

/** The slots of all bars, one bar after another. */
export const readHotkeys = ({ records }: ContainerView): ReplayHotkey[] =>
    records.flatMap(({ data }) => cutEntries(data, HOTKEY_BYTES, readHotkey));

/**
 * A record with fewer than four bytes counts as 0, because `getUint32` would throw on it, and the
 * filter then drops that 0. Id 3000 still passes, 3001 doesn't.
 */
export const readStatusIds = ({ records }: ContainerView): number[] =>
    records
        .map(({ data }) => (data.length >= 4 ? viewOf(data).getUint32(0, true) : 0))
        .filter((id) => id >= 1 && id <= LAST_STATUS_ID);

export const readNavigation = (view: ContainerView): ReplayNavigationInfo | null =>
    view.exists ? view.fill(NAVIGATION_FIELDS) : null;

export function readActorNames(view: ContainerView): ReplayActorNames {
    const actorNames = cutEntries(view.bytes(Id.ActorNameList), NAME_BYTES, readActorName);
    const guildNames = cutEntries(view.bytes(Id.GuildNameList), NAME_BYTES, readGuildName);
    // `actors` is the same array, not a copy. Spreading `false` adds nothing, so the key is absent
    // rather than undefined.
    return { actorNames, ...(view.exists && { actors: actorNames }), guildNames };
}

export const readOpenWindows = ({ records }: ContainerView): ReplayOpenWindow[] =>
    records.flatMap(({ id, data }) => {
        const windowId = id - Id.OpenWindow_Base;
        // Indexes 0 to 399 pass. The empty array makes `flatMap` drop the record.
        if (windowId < 0 || windowId >= WINDOW_INDEXES) return [];
        // A record too short for two 16-bit numbers still yields its window, with null for both
        // coordinates. The numbers are signed: the bytes FF FF give -1.
        const place = data.length >= 4 ? viewOf(data) : undefined;
        return { windowId, x: place?.getInt16(0, true) ?? null, y: place?.getInt16(2, true) ?? null };
    });
