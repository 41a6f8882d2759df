import { ReplayContainerType as Kind } from '../../src/replay/format/containers';
import { ReplayElementId as Id } from '../../src/replay/format/ReplayElementId';
import { type Cell, type PacketWriter, packet } from '../practice-server/PacketWriter';
import { ByteWriter } from './writers/ByteWriter';
import { type ContainerPlan, type StreamPlan, writeRecordedItem, writeReplay } from './writers/writeReplay';

export const RECORDED = { wren: 2_000_007, bram: 2_000_008, monster: 110_001, map: 'new_zone01' } as const;
const { wren, bram, monster, map } = RECORDED;
const WINDOW = { INVENTORY: 3, PARTY: 10 };

export const replayEvent = (code: number): PacketWriter => packet(0x08ae, -1).u16(code);
export const sayLine = (id: number, line: string): PacketWriter => packet(0x008d, -1).u32(id).text(line);

/** A plain unit that stands in sight. */
export function showUnit(type: number, id: number, job: number, name: string, cell: Cell): PacketWriter {
    const w = packet(0x09ff, -1).u8(type).u32(id, 0).u16(150).zeros(8).u16(job, 1).zeros(35).u8(1);
    return w.position(cell).u8(5, 5, 0).u16(3, 0).i32(-1, -1).zeros(3).text(name, 24);
}

const writeMember = (w: ByteWriter, id: number, name: string, role: number) =>
    w.u32(id).text(name, 24).text(`${map}.gat`, 16).u8(role).u8(0);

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
    [Kind.OpenWindows, [Id.OpenWindow_Base + WINDOW.PARTY, []]],
];

const listStream = (): StreamPlan => [
    [0, packet(0x0087, 12).u32(0).move([44, 44], [46, 44])],
    [1000, showUnit(5, monster, 1002, 'Thistleback', [48, 45])],
    [2000, sayLine(bram, 'Bram : Mind the thistles!')],
    [3000, replayEvent(909).u16(WINDOW.INVENTORY)],
    [4000, replayEvent(900).u16(WINDOW.INVENTORY).i16(40, 230)],
    [6000, packet(0x00af, 6).u16(2, 1)], // a draught is gone
    [8000, sayLine(bram, 'Bram : On to the mill.')],
];

/** Eight seconds on the meadow, unscrambled, for the client date 20250716. */
export const sampleRecording = (): Uint8Array<ArrayBuffer> =>
    writeReplay({ containers: listContainers(), stream: listStream() });
