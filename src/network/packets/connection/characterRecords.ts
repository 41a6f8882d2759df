/*
 * Turns the bytes of a character list into CharacterInfo objects for clients of different ages.
 * parseCharInfo first settles on one record size, from the bytes that remain, the charBlockSize
 * setting and the client date, and then reads records of that size one after another. The size is
 * handed down to the field readers, which treat it as the version of the layout. They all advance
 * the same reader, so the order of their calls is the byte order of a record.
 */
import type { BinaryReader } from '../../../core/bytes/BinaryReader';
import type { CharacterInfo } from '../../../core/state/CharacterInfo';
import { ConfigStore } from '../../../core/state/ConfigStore';
import { PACKETVER } from '../../../core/state/PACKETVER';
import { errorBox } from '../../errorBox';

const RECORD_SIZES = [106, 108, 112, 116, 124, 128, 132, 136, 140, 144, 145, 147, 155, 175];

/** The size of a character's record. Each row is valid since its client date `from`. */
const SIZE_BY_DATE = [
    { from: 0, size: 106 },
    { from: 20_061_023, size: 108 },
    { from: 20_081_218, size: 112 },
    { from: 20_100_720, size: 128 },
    { from: 20_100_728, size: 112 },
    { from: 20_100_803, size: 132 },
    { from: 20_110_111, size: 136 },
    { from: 20_110_928, size: 140 },
    { from: 20_111_025, size: 144 },
    { from: 20_141_016, size: 145 },
    { from: 20_141_022, size: 147 },
    { from: 20_170_830, size: 155 },
    { from: 20_211_103, size: 175 },
];

export function defaultCharBlockSize(clientDate: number): number {
    // The rows must stay sorted by date, as the last match wins: 20_100_802 gets 112 from the row
    // of 20_100_728, not the 128 before it. A number that matches no row, such as NaN, gives 106.
    return SIZE_BY_DATE.findLast(({ from }) => from <= clientDate)?.size ?? RECORD_SIZES[0];
}

/** Reads the character records up to `end`. The size of a record decides which fields it has. */
export function parseCharInfo(reader: BinaryReader, end = reader.length): CharacterInfo[] {
    const length = end - reader.offset;
    // Without this, an `end` before the reader's position could be reported as a size error.
    if (length <= 0) return [];
    const size = findRecordSize(length);
    // The division leaves no remainder, because findRecordSize returns only sizes that divide the
    // length. Without a size the list is empty and the reader hasn't moved.
    return size ? Array.from({ length: length / size }, () => readCharacter(reader, size)) : [];
}

function findRecordSize(length: number): number | undefined {
    // An unset setting becomes NaN, so it falls through to the size for the client date, as does
    // 0.
    const configured = Number(ConfigStore.get('charBlockSize')) || defaultCharBlockSize(PACKETVER.setValue);
    if (length % configured === 0) return configured;
    const fault = `CHARACTER_INFO size error!! blockSize : "${configured}", list length: ${length}, auto-detect...`;
    console.error(fault);
    // Only a single fitting size is accepted. 294 bytes fit 147 alone and give two records, but
    // 4480 bytes fit 112, 128 and 140, so the box is shown and nothing is read.
    const fitting = RECORD_SIZES.filter((size) => length % size === 0);
    if (fitting.length === 1) return fitting[0];
    errorBox.show(fault);
    return undefined;
}

/** Reads a number. If it is a wide one, its upper half is ignored. */
function readLow(r: BinaryReader, isWide: boolean): number {
    const value = r.readInt();
    if (isWide) r.offset += 4;
    return value;
}

/**
 * Takes 2 bytes below size 112, 4 bytes up to 155 and 8 bytes at 175.
 */
const readLife = (r: BinaryReader, size: number) => (size < 112 ? r.readShort() : readLow(r, size >= 175));
/**
 * Goes straight from 2 bytes to 8 at size 175, unlike readLife, which has a 4-byte stage.
 */
const readMana = (r: BinaryReader, size: number) => (size < 175 ? r.readShort() : readLow(r, true));

function readCharacter(r: BinaryReader, size: number): CharacterInfo {
    // Properties are evaluated from top to bottom, so moving one shifts the fields after it.
    // Spreading `false` adds no key and reads nothing, which is how a field is left out.
    return {
        GID: r.readUInt(),
        exp: readLow(r, size >= 155),
        money: r.readInt(),
        jobexp: readLow(r, size >= 155),
        joblevel: r.readInt(),
        bodyState: r.readInt(),
        healthState: r.readInt(),
        effectState: r.readInt(),
        virtue: r.readInt(),
        honor: r.readInt(),
        jobpoint: r.readShort(),
        hp: readLife(r, size),
        maxhp: readLife(r, size),
        sp: readMana(r, size),
        maxsp: readMana(r, size),
        speed: r.readShort(),
        job: r.readShort(),
        head: r.readShort(),
        ...(size >= 147 && { body: r.readShort() }),
        weapon: r.readShort(),
        level: r.readShort(),
        sppoint: r.readShort(),
        accessory: r.readShort(),
        shield: r.readShort(),
        accessory2: r.readShort(),
        accessory3: r.readShort(),
        headpalette: r.readShort(),
        bodypalette: r.readShort(),
        name: r.readString(24),
        Str: r.readUChar(),
        Agi: r.readUChar(),
        Vit: r.readUChar(),
        Int: r.readUChar(),
        Dex: r.readUChar(),
        Luk: r.readUChar(),
        CharNum: size < 124 ? r.readUShort() : r.readUChar(),
        ...readLateFields(r, size),
    };
}

function readLateFields(r: BinaryReader, size: number): Partial<CharacterInfo> {
    // From size 124 on, CharNum and haircolor shrink to one byte each. So 112 - 2 + 2 for
    // bIsChangedCharName + 12 for lastMap makes 124, and the longer lastMap makes 128.
    const fields = {
        ...(size >= 108 && { haircolor: size < 124 ? r.readUShort() : r.readUChar() }),
        ...(size >= 124 && { bIsChangedCharName: r.readShort() }),
        ...(size >= 124 && { lastMap: r.readBinaryString(size === 124 ? 12 : 16) }),
        ...(size >= 132 && { DeleteDate: r.readInt() }),
        ...(size >= 136 && { Robe: r.readInt() }),
        ...(size >= 140 && { SlotAddon: r.readInt() }),
        ...(size >= 144 && { RenameAddon: r.readInt() }),
        ...(size >= 145 && { sex: r.readUChar() }),
    };
    // These 4 bytes belong to no field. Unskipped, they would be read as the start of the next
    // record.
    if (size === 116) r.offset += 4;
    return fields;
}
