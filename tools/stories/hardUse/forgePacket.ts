// Makes packets from the client's own structures, so that a new kind or field is tried without being listed here.

import { PacketRegistry } from '../../../src/network/PacketRegistry';
import '../../../src/network/NetworkManager'; // fills the registry
import { type Item, PacketReader } from '../../../src/network/packets/layout/PacketReader';
import type { Chance } from './createChance';

const TRIES = 300;
const LENGTHS = [4, 8, 12, 24, 40, 80, 160, 320, 640];
/** Counts and lengths, which decide where the other fields stand. */
const SHAPING_NUMBERS = [0, 0, 1, 1, 1, 2, 3, 24, 40];

/** A kind of packet that the running client has a handler for. */
export interface Kind {
    readonly id: number;
    readonly name: string;
    /** -1 where the packet states it, 0 for a kind that the connection can't carry at this client date. */
    readonly length: number;
}

export interface Field {
    readonly type: 'number' | 'text' | 'cell' | 'move';
    readonly at: number;
    readonly size: number;
    /** The field's name. Empty for values that the structure only uses while reading, such as a count. */
    name: string;
}

/** The content of a field: a number, a text or bytes. Without one it keeps a small number. */
export type Filler = (field: Field) => number | string | Uint8Array | undefined;

const encoder = new TextEncoder();

function toBytes(value: number | string | Uint8Array): Uint8Array {
    if (typeof value === 'string') return encoder.encode(value);
    return typeof value === 'number' ? new Uint8Array(BigInt64Array.of(BigInt(value)).buffer) : value;
}

function write(bytes: Uint8Array, { at, size }: Pick<Field, 'at' | 'size'>, value: number | string | Uint8Array): void {
    bytes.fill(0, at, at + size).set(toBytes(value).subarray(0, size), at);
}

function open<Reader extends PacketReader>(reader: Reader, kind: Kind, bytes: Uint8Array): Reader {
    reader.open(bytes, 0, bytes.length, kind.length < 0 ? 4 : 2, kind.name);
    return reader;
}

/** Writes a small number into each field just before the structure reads it. */
function shape(kind: Kind, chance: Chance): Uint8Array {
    const length = kind.length < 0 ? chance.pick(LENGTHS) + chance.below(8) : kind.length;
    const bytes = new Uint8Array(length);
    class Shaper extends PacketReader {
        override take(size: number): number {
            const at = super.take(size);
            if (size <= 4 && at >= 2) write(bytes, { at, size }, chance.pick(SHAPING_NUMBERS));
            return at;
        }

        override listWhileBytes<T>(item: Item<T>): T[] {
            const items = this.times(chance.below(4), item);
            if (kind.length < 0) this.length = this.offset;
            return items;
        }
    }
    const shaper = open(new Shaper(new ArrayBuffer(0)), kind, bytes);
    shaper.read(PacketRegistry[kind.id]!.Struct);
    write(bytes, { at: 0, size: 2 }, kind.id);
    if (kind.length < 0) write(bytes, { at: 2, size: 2 }, shaper.length);
    return bytes.subarray(0, shaper.length);
}

/**
 * Finds a structure's fields: it reads marked objects instead of values, and their keys in the result are the fields'
 * names.
 */
function listFields(kind: Kind, bytes: Uint8Array): Field[] {
    const fields = new Map<unknown, Field>();
    const reader = open(new PacketReader(new ArrayBuffer(0)), kind, bytes);
    const watched = {
        number: ['u8', 'i8', 'u16', 'i16', 'u32', 'i32', 'u64', 'i64'],
        text: ['readString', 'readBinaryString'],
        cell: ['pos3'],
        move: ['move6'],
    } as const;
    for (const type of ['number', 'text', 'cell', 'move'] as const) {
        for (const method of watched[type]) {
            const read = reader[method].bind(reader);
            const readAndNote = (length: number) => {
                const at = reader.position;
                const value = Object(read(length));
                fields.set(value, { type, at, size: reader.position - at, name: '' });
                return value;
            };
            Object.assign(reader, { [method]: readAndNote });
        }
    }
    const nameFields = (value: unknown, name: string): void => {
        const field = fields.get(value);
        if (field) field.name = name;
        else if (Array.isArray(value)) for (const item of value) nameFields(item, name);
        else if (value?.constructor === Object) for (const key in value) nameFields(Reflect.get(value, key), key);
    };
    nameFields(reader.read(PacketRegistry[kind.id]!.Struct), '');
    return [...fields.values()];
}

/**
 * Creates a packet that its structure can read at the current client date. Returns undefined if the structure reads
 * more than the kind's length allows.
 */
export function forgePacket(kind: Kind, chance: Chance, fill: Filler): Uint8Array | undefined {
    const { error, warn } = console;
    for (let tried = 0; tried < TRIES; tried++) {
        try {
            console.error = console.warn = () => {}; // some structures log an error if a list ends early
            const bytes = shape(kind, chance);
            for (const field of listFields(kind, bytes)) {
                const value = fill(field);
                if (value !== undefined) write(bytes, field, value);
            }
            open(new PacketReader(new ArrayBuffer(0)), kind, bytes).read(PacketRegistry[kind.id]!.Struct);
            return bytes;
        } catch (failure) {
            if (!(failure instanceof RangeError)) throw failure;
        } finally {
            Object.assign(console, { error, warn });
        }
    }
    return undefined;
}

/** The bytes of a packed cell with its direction, or of a packed move between two cells. */
export function packCells(...cells: readonly (readonly [x: number, y: number])[]): Uint8Array {
    const bits = cells.flat().map((coordinate) => (coordinate & 0x3ff).toString(2).padStart(10, '0'));
    const bytes =
        bits
            .join('')
            .padEnd(cells.length * 24, '0')
            .match(/.{8}/g) ?? [];
    return Uint8Array.from(bytes, (byte) => Number.parseInt(byte, 2));
}

/** The names under which structures give the id of a unit, an account or a character. */
export const UNIT_FIELD = /(?<!MS)[AG]ID|^(target|account|char|npc|dest)ID$|^id$/i;

/**
 * Packets after which the character is no longer on the map: those of the account and character servers, and the ways
 * to leave.
 */
export const ENDS_THE_STAY =
    /^(AC|HC|SC)\.|^ZC\.(ACCEPT_QUIT|RESTART_ACK|ACK_REQ_DISCONNECT|REFUSE_ENTER|NPCACK_SERVERMOVE)/;
/** Packets that move the character or change its id. */
export const MOVES_THE_PLAYER = /^ZC\.(NPCACK_MAPMOVE|ACCEPT_ENTER\d?|AID)$/;
