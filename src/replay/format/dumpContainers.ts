/*
 * Turns parsed containers into console text: for each record a heading, a number where its size
 * allows one, and a hex dump. `dumpContainers` walks the containers and hands their records to
 * `dumpRecord`, which ends in `dumpHex` unless the record is empty. Nothing is returned or
 * changed.
 */
import { findName, isStreamRecord, type ReplayContainer, ReplayContainerType, type ReplayRecord } from './containers';
import { ReplayElementId } from './ReplayElementId';

const LINE_BYTES = 16;
const HEX_WIDTH = 48;
const NUMBER_NAMES: Readonly<Record<number, string>> = { 1: 'Char', 2: 'uint16', 4: 'uint32', 8: 'uint64' };

const toHex = (value: number | bigint, digits: number) => value.toString(16).padStart(digits, '0');
const toCharacter = (byte: number) => (byte >= 32 && byte <= 126 ? String.fromCharCode(byte) : '.');

export function dumpHex(bytes: Uint8Array): void {
    const lines: string[] = [];
    for (let at = 0; at < bytes.length; at += LINE_BYTES) {
        const row = [...bytes.subarray(at, at + LINE_BYTES)];
        const cells = row.map((byte) => toHex(byte, 2));
        // A full row takes 23 characters for each half and 2 between them, which makes 48. Shorter
        // rows are padded so that the text column stays aligned.
        const hex = `${cells.slice(0, 8).join(' ')}  ${cells.slice(8).join(' ')}`.padEnd(HEX_WIDTH);
        lines.push(`  ${toHex(at, 4)}: ${hex}  |${row.map(toCharacter).join('').padEnd(LINE_BYTES)}|`);
    }
    console.log(lines.join('\n'));
}

function dumpRecord(record: ReplayRecord, index: number): void {
    const { id, data } = record;
    const name = findName(ReplayElementId, id);
    const packet = isStreamRecord(record)
        ? ` | PacketID: 0x${toHex(record.packetId, 4)} (${record.packetId}) | Time: ${record.time}`
        : '';
    console.log(`Chunk [${index}] ID: ${id}${name ? ` (${name})` : ''}${packet} | Data Size: ${data.length}`);
    if (data.length === 0) {
        console.log('  [Empty Content]');
        return;
    }
    // Only the size decides this, so a text of four bytes gets a number as well. The hex dump
    // follows in either case.
    const numberName = NUMBER_NAMES[data.length];
    if (numberName) {
        // The lowest byte comes first, so the fold starts at the last one: 34 12 gives 0x12 * 256
        // + 0x34 = 4660. BigInt keeps 8 bytes exact, even beyond 2^53.
        const value = data.reduceRight((high, byte) => high * 256n + BigInt(byte), 0n);
        console.log(`  ${numberName}: ${value} (0x${toHex(value, data.length * 2)})`);
    }
    dumpHex(data);
}

/** Prints everything in a file, to find out why it plays wrong. */
export function dumpContainers(containers: readonly ReplayContainer[]): void {
    console.log('=== REPLAY CONTAINERS DUMP ===');
    for (const [index, { type, declaredLength, offset, realLength, data }] of containers.entries()) {
        const name = findName(ReplayContainerType, type) ?? `Unknown(${type})`;
        console.log(
            `\n--- Container [${index}] Type: ${type} (${name}) | DeclaredLen: ${declaredLength} | ` +
                `Offset: ${offset} | RealLen: ${realLength} | Chunks: ${data.length} ---`,
        );
        data.forEach(dumpRecord);
    }
    console.log('=== END OF REPLAY CONTAINERS DUMP ===');
}
