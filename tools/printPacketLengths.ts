const ROW = /^(0x[0-9a-f]{1,4}|\d+)[\s,]+(-1|\d+)(?:[\s,]+(\d{8}))?$/i;
const IDS_PER_LINE = 16;
/** The lengths of this year are used for all later client dates as well. */
const LAST_YEAR = 2025;

/** Packet lengths by id. */
type Lengths = Map<number, number>;

function readRows(data: string): { id: number; length: number; date: number }[] {
    return data.split('\n').flatMap((line, i) => {
        const text = line.replace(/(#|\/\/).*/, '').trim();
        if (!text) return [];
        const [, id, length, date = 0] = ROW.exec(text) ?? [];
        if (!id || Number(id) > 0xffff || Number(length) === 1 || Number(length) > 0xffff) {
            throw new Error(
                `Line ${i + 1}: expected a packet id, its length and perhaps a client date, found "${text}"`,
            );
        }
        return [{ id: Number(id), length: Number(length), date: Number(date) }];
    });
}

/** Lists the packet lengths that change within a year, by date. Those that apply when the year begins are under date 0. */
function listChanges(data: string, year: number): Map<number, Lengths> {
    const start = year * 10000;
    const end = year === LAST_YEAR ? Number.POSITIVE_INFINITY : start + 10000;
    const atStart: Lengths = new Map();
    const changes = new Map([[0, atStart]]);
    const latest: Lengths = new Map();
    for (const { id, length, date } of readRows(data).sort((a, b) => a.date - b.date)) {
        if (date >= end) break;
        if (latest.get(id) === length) continue;
        latest.set(id, length);
        const from = date < start ? 0 : date;
        changes.set(from, (changes.get(from) ?? new Map()).set(id, length));
    }
    for (const [id, length] of atStart) if (!length) atStart.delete(id);
    return changes;
}

function printRows(date: number, lengths: Lengths): string[] {
    const rows: number[][] = [];
    let nextId = 0;
    for (const [id, length] of [...lengths].sort(([a], [b]) => a - b)) {
        if (id === nextId && id % IDS_PER_LINE) rows.at(-1)!.push(length);
        else rows.push([id, length]);
        nextId = id + 1;
    }
    const lines = rows.map(([id, ...run]) => `[0x${id.toString(16).padStart(4, '0')}, ${run.join(', ')}]`);
    const key = String(date).replace(/\B(?=(\d{3})+$)/g, '_');
    if (lines.length === 1) return [`    ${key}: [${lines}],`];
    return [`    ${key}: [`, ...lines.map((line) => `        ${line},`), '    ],'];
}

/**
 * The module of a year with the packet lengths of a server. Each line of the data is a packet id, its length in bytes
 * with the id (-1: the packet states it after its id; 0: it has none any more) and the client date from which that
 * holds, none for all dates:
 *
 *     0x0064 55
 *     0x009d 19 20181121
 */
export function printPacketLengths(data: string, year: number): string {
    return [
        "import { lengthsByDate } from './lengthsByDate';",
        '',
        `/** Written by \`tools/writePacketLengths.ts\`. */`,
        'export const init = lengthsByDate({',
        ...[...listChanges(data, year)].flatMap(([date, lengths]) => printRows(date, lengths)),
        '});',
        '',
    ].join('\n');
}
