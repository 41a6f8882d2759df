/*
 * Composes a made-up replay from two parts that have to agree: containers with the state at the
 * start, and a stream of packets, each with its time in milliseconds. The player starts at 44, 44
 * with 58 HP, and the stream goes on from there with walks, talk, a fight and a change of map. The
 * small helpers build packets field by field, while listFight holds the middle of the stream.
 * writeReplay turns both parts into the bytes of the recording.
 */
import { ReplayContainerType as Kind } from '../../src/replay/format/containers';
import { ReplayElementId as Id } from '../../src/replay/format/ReplayElementId';
import { type Cell, type PacketWriter, packet } from '../practice-server/PacketWriter';
import { MEADOW, ORCHARD } from './art/land/groundPlans';
import { ByteWriter } from './writers/ByteWriter';
import { type ContainerPlan, type StreamPlan, writeRecordedItem, writeReplay } from './writers/writeReplay';

/**
 * Both parts of the recording use these ids, so a unit keeps its id from its first appearance to
 * its last packet. The map names have no ending; ".gat" is added where a packet or a member entry
 * needs it.
 */
export const RECORDED = {
    wren: 2_000_007,
    bram: 2_000_008,
    monster: 110_001,
    down: 110_002,
    map: MEADOW.name,
    orchard: ORCHARD.name,
} as const;
const { wren, bram, monster, down, map, orchard } = RECORDED;
/**
 * The item that lies on the ground and then enters the inventory. Both packets must name the same
 * one.
 */
const DOWN_ITEM = 909;
const INVENTORY = 3;

/**
 * Returns the open packet, so that a caller can append what belongs to the code, as in
 * replayEvent(900).u16(INVENTORY).i16(40, 230). A length of -1 is used for packets without a fixed
 * size.
 */
export const replayEvent = (code: number): PacketWriter => packet(0x08ae, -1).u16(code);
export const sayLine = (id: number, line: string): PacketWriter => packet(0x008d, -1).u32(id).text(line);

/** A plain unit that stands in sight. */
export function showUnit(type: number, id: number, job: number, name: string, cell: Cell): PacketWriter {
    // The fields have no names in the packet, so their order and widths are all that counts. Zeros
    // hold the place of fields that are not needed; leaving one out would shift all that follow.
    const w = packet(0x09ff, -1).u8(type).u32(id, 0).u16(150).zeros(8).u16(job, 1).zeros(35).u8(1);
    return w.position(cell).u8(5, 5, 0).u16(3, 0).i32(-1, -1).zeros(3).text(name, 24);
}

/**
 * Returns the writer, so that calls can be nested. The inner call runs first, which puts Wren
 * before Bram in the list. An entry has 4 + 24 + 16 + 1 + 1 = 46 bytes.
 */
const writeMember = (w: ByteWriter, id: number, name: string, role: number) =>
    w.u32(id).text(name, 24).text(`${map}.gat`, 16).u8(role).u8(0);

/**
 * Lists each container as its kind, followed by pairs of an id and a value. In the hotkey bar a
 * slot takes 1 + 4 + 2 = 7 bytes: two are filled and 36 are zeros, so the bar has 38 slots and 266
 * bytes.
 */
const listContainers = (): ContainerPlan[] => [
    [Kind.ReplayData, [Id.Sex, 0], [Id.Charactername, 'Wren'], [Id.Mapname, map], [Id.PosX, 44], [Id.PosY, 44]],
    [
        Kind.Session,
        [Id.Aid, wren],
        [Id.Gid, 150_007],
        [Id.Level, 7],
        [Id.Exp, 120],
        [Id.NextExp, 400],
        [Id.JobLevel, 4],
        [Id.JobExp, 45],
        [Id.NextJobExp, 60],
        [Id.Str, 9],
        [Id.Money, 1250],
        [Id.Head, 2],
        [Id.HeadPalette, 1],
    ],
    [
        Kind.Status,
        [Id.BonusStr, -1],
        [Id.CurWeight, 1400],
        [Id.MaxWeight, 21_000],
        [Id.Hp, 58],
        [Id.MaxHp, 70],
        [Id.MaxSp, 17],
    ],
    [
        Kind.Items,
        [Id.InventoryItems, [...writeRecordedItem(0, 501, 5), ...writeRecordedItem(1, 512, 12)]],
        [Id.EquippedItems, writeRecordedItem(2, 1201, 1, 2)],
    ],
    [
        Kind.Hotkeys,
        [
            Id.HotkeyBar1,
            new ByteWriter()
                .u8(0)
                .u32(501)
                .u16(0)
                .u8(0)
                .u32(512)
                .u16(0)
                .zeros(7 * 36),
        ],
    ],
    [Kind.Quests, [Id.QuestInfo, 7001]],
    [
        Kind.GroupAndFriends,
        [Id.GroupName, 'Weeders'],
        [Id.GroupInfo, writeMember(writeMember(new ByteWriter(), wren, 'Wren', 0), bram, 'Bram', 1)],
    ],
    [Kind.InitialEntities, [Id.ZC_NOTIFY_STANDENTRY11, showUnit(0, bram, 0, 'Bram', [45, 47])]],
];

const ATTACK_MS = 480;
const FLINCH_MS = 288;
/**
 * Tells packet 0x00b0 which value changes. The number after it is the new total, not the loss.
 */
const HP = 5;

/** A blow of one unit at another, or with action 1 the reach for a thing on the ground. */
const act = (id: number, targetId: number, damage: number, action = 0) =>
    packet(0x08c8, 34).u32(id, targetId, 0).i32(ATTACK_MS, FLINCH_MS, damage).u8(0).u16(1).u8(action).i32(0);
/**
 * The packet names no unit, because it moves the player who recorded. Each walk has to begin where
 * the last one ended, or at the place given by the change of map.
 */
const walk = (from: Cell, to: Cell) => packet(0x0087, 12).u32(0).move(from, to);
/**
 * The second argument of packet is the whole size: 2 bytes for the id and three values of 4 bytes
 * make 14. It has to be changed along with the fields.
 */
const showLife = (hp: number) => packet(0x0977, 14).u32(monster, hp, 40);

/**
 * The numbers add up by hand. The monster's 40 drop by 12 to 28, by 13 to 15, and by 15 to
 * nothing, where it vanishes instead of showing its life. The player's 58 drop by 5 to 53 and by 4
 * to 49. At 15,000 three packets share a time, and their order matters: the reach, the thing
 * leaving the ground, the thing in the inventory.
 */
const listFight = (): StreamPlan => [
    [7500, walk([46, 44], [47, 44])],
    [8000, act(wren, monster, 12)],
    [8600, showLife(28)],
    [9000, act(monster, wren, 5)],
    [9500, packet(0x00b0, 8).u16(HP).u32(53)],
    [10_000, act(wren, monster, 13)],
    [10_600, showLife(15)],
    [11_000, act(monster, wren, 4)],
    [11_500, packet(0x00b0, 8).u16(HP).u32(49)],
    [12_000, act(wren, monster, 15)],
    [12_600, packet(0x0080, 7).u32(monster).u8(1)],
    [12_700, packet(0x0acc, 18).u32(wren, 30, 0).u16(1, 0)],
    [13_000, packet(0x0add, 24).u32(down, DOWN_ITEM).u16(3).u8(1).u16(48, 45).u8(6, 6).u16(1).zeros(3)],
    [15_000, act(wren, down, 0, 1)],
    [15_000, packet(0x00a1, 6).u32(down)],
    [15_000, packet(0x0b41, 70).u16(5, 1).u32(DOWN_ITEM).u8(1).zeros(21).u8(3, 0).zeros(36)],
];

/**
 * The times must not run backwards, so the fight, from 7500 to 15,000, is spread in between 7000
 * and 16,000. After the change of map Bram is shown again, with a place in the orchard.
 */
const listStream = (): StreamPlan => [
    [0, walk([44, 44], [46, 44])],
    [1000, showUnit(5, monster, 1002, 'Thistleback', [48, 45])],
    [2000, sayLine(bram, 'Bram : Mind the thistles!')],
    [3000, replayEvent(909).u16(INVENTORY)],
    [4000, replayEvent(900).u16(INVENTORY).i16(40, 230)],
    [6000, packet(0x00af, 6).u16(2, 1)], // a draught is used up
    [7000, replayEvent(914).u16(INVENTORY)],
    ...listFight(),
    [16_000, sayLine(bram, 'Bram : On to the orchard.')],
    [16_500, walk([47, 44], [44, 42])],
    [18_000, packet(0x0091, 22).text(`${orchard}.gat`, 16).u16(24, 33)],
    [18_100, showUnit(0, bram, 0, 'Bram', [26, 32])],
    [20_000, walk([24, 33], [24, 29])],
    [22_000, sayLine(bram, 'Bram : How quiet it is here.')],
    [25_000, walk([24, 29], [25, 31])],
    [30_000, sayLine(bram, 'Bram : Good night, Wren.')],
];

/**
 * A recording of half a minute on the meadow and in the orchard. It is not scrambled and fits the client date 20250716.
 */
export const sampleRecording = (): Uint8Array<ArrayBuffer> =>
    writeReplay({ containers: listContainers(), stream: listStream() });
