/*
 * Builds small replay files in memory, has the parser read them and compares the resulting
 * buffers, errors and warnings. A test describes containers as plans of ids and values; the writer
 * turns them into bytes, and some tests then damage single bytes before parsing. The offsets used
 * here follow from the layout: a header of 112 bytes, a table of descriptors up to byte 352, then
 * the containers. A record in a container has 6 bytes before its data, the id and the length,
 * while a packet in the stream has 10. Warnings are captured for each test, so a skipped container
 * can be checked by its message.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { sampleRecording } from '../../tools/sample-game/sampleRecording';
import { ByteWriter } from '../../tools/sample-game/writers/ByteWriter';
import { type ContainerPlan, writeRecordedItem, writeReplay } from '../../tools/sample-game/writers/writeReplay';
import type { ReplayKeystream } from './keystream';
import { ReplayParser } from './ReplayParser';

type Bytes = Uint8Array<ArrayBuffer>;

/**
 * A made-up keystream that depends only on the date and the word's index. The writer and the
 * parser get the same object, so they agree without a real key.
 */
const keystream: ReplayKeystream = {
    deriveKeys: ({ year, month, day, hour, minute, second }) => [year * month + day, hour * minute + second],
    wordAt: ([first, second], index) => Math.imul(first, 0x9e3779b1 + index) ^ second,
};

const w = () => new ByteWriter();
/**
 * The parser gets the whole underlying buffer, so a shortened file must be made with `slice`,
 * which copies. A `subarray` would still hand over all bytes.
 */
const parse = (file: Bytes) => new ReplayParser(file.buffer).parse();
const read = (...containers: ContainerPlan[]) => parse(writeReplay({ containers }));
/**
 * Works only while `console.warn` is a spy, which `beforeEach` sets up. The arguments of all calls
 * end up in one flat list.
 */
const warnings = () => vi.mocked(console.warn).mock.calls.flat();

/** Changes the length and the offset in the file's first descriptor. */
function point(file: Bytes, declaredLength: number, offset: number): Bytes {
    // The first descriptor starts at 112 with a type of two bytes, so its length is at 114 and its
    // offset at 118. The array is changed in place, and the same one is returned.
    file.set(w().i32(declaredLength, offset).finish(), 114);
    return file;
}

// `void` matters: Vitest runs a function returned from `beforeEach` as a cleanup after the test,
// and a spy is itself a function.
beforeEach(() => void vi.spyOn(console, 'warn').mockReturnValue());
afterEach(() => vi.restoreAllMocks());

describe('the file', () => {
    test('a file cut at any length gives one of two errors, or what is left of it', () => {
        const file = sampleRecording();
        const packets = parse(file).packetStreamBuffer;
        // The stream is the last thing in the file, so subtracting all packets, each with its 10
        // bytes of heading, gives the place where the first one starts.
        let end = file.length - packets.reduce((sum, { length }) => sum + 10 + length, 0);
        // Moves `end` along while mapping, so each entry is the position just behind its packet.
        const ends = packets.map(({ length }) => (end += 10 + length));
        for (let size = 0; size < file.length; size++) {
            const parser = new ReplayParser(file.slice(0, size).buffer);
            const cut = () => parser.parse();
            if (size < 112) expect(cut).toThrow(`Replay file is truncated: ${size} bytes, expected at least 112`);
            else if (size < 352)
                expect(cut).toThrow(`descriptor table is truncated: ${size} bytes, expected at least 352`);
            else {
                // A packet survives only if its last byte does. The ends grow steadily, so their
                // number up to `size` is also the number of whole packets at the front.
                const left = packets.slice(0, ends.filter((at) => at <= size).length);
                expect(cut().packetStreamBuffer).toEqual(left);
                // A cut exactly between two packets must be reported too, although no packet is
                // damaged. If no packet is left, either answer will do.
                expect(parser.isCutShort || left.length === 0).toBe(true);
            }
        }
    });

    test('a file of another version gives no containers', () => {
        // Byte 100 holds the version. The file stops after the header, so the version must be
        // checked before the descriptor table, or the parser would throw its truncation error
        // instead.
        const file = sampleRecording().slice(0, 112).fill(4, 100, 101);
        expect(parse(file)).toMatchObject({ packetStreamBuffer: [], durationMs: 0, navigationBuffer: null });
        expect(warnings()).toEqual(['[ReplayParser] Unsupported version: 4']);
    });

    test('containers are descrambled as a whole, payloads one by one, and the file stays as it is', () => {
        // The first two bytes are the packet's id with the low byte first: 0x87, 1 gives 0x0187.
        // Seven bytes don't fill whole words of four, so the end of the keystream's last word
        // stays unused.
        const payload = [0x87, 1, 2, 3, 4, 5, 6];
        const plan = {
            containers: [[3, [1087, [9, 0, 0]], [1051, 77]]],
            stream: [
                [9, payload],
                [5, payload],
                [7, [1]],
            ],
        } as const;
        const file = writeReplay({ ...plan, keystream });
        const parser = new ReplayParser(file.buffer, keystream);
        const { sessionBuffer, packetStreamBuffer, durationMs } = parser.parse();
        expect(sessionBuffer).toMatchObject({ cartMaxCount: 9, money: 77, hasCart: true });
        // The same payload appears twice, at different places in the stream, and must come out the
        // same both times. A payload of one byte is too short for an id, which is then 0.
        expect(packetStreamBuffer.map(({ packetId, data }) => [packetId, [...data]])).toEqual([
            [0x0187, payload],
            [0x0187, payload],
            [0, [1]],
        ]);
        // The times are 9, 5 and 7, so the duration is that of the last packet and not the
        // greatest one.
        expect([durationMs, parser.lacksKeystream]).toEqual([7, false]);
        // Writing the plan again gives a fresh copy to compare with, which would differ if the
        // parser had descrambled the file in place.
        expect(file).toEqual(writeReplay({ ...plan, keystream }));

        const keyless = new ReplayParser(file.buffer);
        keyless.parse();
        expect(keyless.lacksKeystream).toBe(true);
    });

    test.each([
        [-5, 400, 'Session at 400 (-5 bytes)'],
        [21, 352, 'Session at 352 (21 bytes)'],
        [0, 9000, 'Session at 9000 (-8628 bytes)'],
        [4, -1, 'Session at -1 (4 bytes)'],
    ])('a container of %i bytes at %i is skipped, and hides a later one of its kind', (length, offset, told) => {
        // Both containers take 10 bytes, so the file has 372. A length of 21 at 352 ends one byte
        // too far, and a length of 0 at 9000 means the rest of the file, 372 - 9000 = -8628.
        const file = writeReplay({
            containers: [
                [3, [1051, 1]],
                [3, [1051, 2]],
            ],
        });
        const { sessionBuffer } = parse(point(file, length, offset));
        // There is no money at all, not even the 2 of the second container: the skipped one still
        // counts as the first of its kind.
        expect(sessionBuffer).toEqual({ hasCart: false, isOnQuest: false, durationMs: 0 });
        expect(warnings()).toEqual([`[ReplayParser] Skipping out of bounds container ${told}`]);
    });

    test('a stream without a length reaches to the end of the file, and other containers without one are empty', () => {
        const stream = point(
            writeReplay({
                stream: [
                    [1, 5],
                    [2, 6],
                ],
            }),
            0,
            352,
        );
        expect(parse(stream).packetStreamBuffer).toHaveLength(2);
        // Each packet takes 14 bytes here. Without the last byte, the second one is incomplete and
        // is dropped, while the first one stays.
        expect(parse(stream.slice(0, -1)).packetStreamBuffer).toHaveLength(1);
        expect(parse(point(writeReplay({ containers: [[4, [2029, 5]]] }), 0, 352)).statusBuffer).toEqual({});
    });

    test.each([-6, 5])('a record of length %i ends its container', (length) => {
        const file = writeReplay({ containers: [[4, [2029, 5], [2030, 6]]] });
        // The first record covers bytes 352 to 361, so the second one has its id at 362 and its
        // length at 364. A length of -6 would cancel the record's own 6 bytes and never move on; 5
        // is one more than the 4 bytes left.
        file.set(w().i32(length).finish(), 364);
        expect(parse(file).statusBuffer).toEqual({ hp: 5 });
    });

    test('initial groups keep the order of the table, and have no empty chunks', () => {
        // Group 16 has only an empty chunk and disappears altogether. Group 15 stays ahead of 14
        // because it comes first in the table.
        expect(read([15, [1, [7]], [2, []]], [16, [1, []]], [14, [1, [8]]]).initialBuffer).toEqual([
            { type: 15, typeName: 'InitialEntities', chunks: [Uint8Array.of(7)] },
            { type: 14, typeName: 'InitialPackets', chunks: [Uint8Array.of(8)] },
        ]);
    });

    test('the dump names ids, and shows numbers and bytes', () => {
        const log = vi.spyOn(console, 'log').mockReturnValue();
        const file = writeReplay({ containers: [[30, [963, Array(8).fill(255)]]], stream: [[4, 'A'.repeat(16)]] });
        const parser = new ReplayParser(file.buffer);
        parser.parse();
        parser.dumpContainers();
        // The first logged line is left out. The number has all 64 bits set, which an ordinary
        // number can't hold exactly. The hex part is 50 characters wide even in a short row, so
        // that the text column lines up. The text of 16 letters takes 17 bytes because of its
        // closing zero.
        expect(log.mock.calls.flat().slice(1, 8)).toEqual([
            '\n--- Container [0] Type: 30 (Unknown(30)) | DeclaredLen: 14 | Offset: 352 | RealLen: 14 | Chunks: 1 ---',
            'Chunk [0] ID: 963 (Sex) | Data Size: 8',
            '  uint64: 18446744073709551615 (0xffffffffffffffff)',
            `  0000: ff ff ff ff ff ff ff ff${' '.repeat(27)}|........        |`,
            '\n--- Container [1] Type: 1 (PacketStream) | DeclaredLen: 27 | Offset: 366 | RealLen: 27 | Chunks: 1 ---',
            'Chunk [0] ID: 0 | PacketID: 0x4141 (16705) | Time: 4 | Data Size: 17',
            `  0000: ${'41 '.repeat(8)} ${'41 '.repeat(8)} |${'A'.repeat(16)}|\n  0010: 00${' '.repeat(48)}|.${' '.repeat(15)}|`,
        ]);
    });
});

// Each row gives the containers and the fields they add to the character. The ending of a map's
// name is compared with its case, so "a.RSW" gets another ".rsw". With unknown ids, the fifth
// record is the name and the sixth the map. A short record isn't replaced by a later sound one,
// and a bonus of -1 in container 4 is read unsigned, as 4,294,967,295.
test.each<[string, ContainerPlan[], object]>([
    ['an unknown sex', [[2, [963, 2]]], { sex: 0, serverType: 2 }],
    ['short numbers', [[2, [967, [1, 1]], [969, [3, 1]]]], { startDir: 3 }],
    ['a map in capitals', [[2, [965, 'a.RSW']]], { mapName: 'a.RSW.rsw' }],
    [
        'names by their place',
        [[2, [964, ''], [1, 0], [1, 0], [1, 0], [1, 'Wren'], [1, 'a.rsw']]],
        { characterName: 'Wren', mapName: 'a.rsw' },
    ],
    [
        'a name beside the ids',
        [[3, [964, 'Wren'], [1010, 5]]],
        { characterName: 'Wren', AID: 5, GID: 5, hasCart: false },
    ],
    ['a short record before a sound one', [[3, [1051, [1, 2, 3]], [1051, 4]]], { hasCart: false }],
    [
        'a bonus in both containers',
        [
            [3, [1030, 5]],
            [4, [2010, -1]],
        ],
        { plusStr: 5, str_bonus: 4_294_967_295, hasCart: false },
    ],
    [
        'a length and the quest flag',
        [
            [2, [970, 9000]],
            [23, [14011, [2]]],
        ],
        { durationMs: 9000, isOnQuest: true },
    ],
])('the character of a file with %s', (_, containers, record) => {
    // The strict comparison also fails on additional fields, even undefined ones, so a row proves
    // what is absent, such as `hasCart` without container 3. The row comes last to override the
    // defaults.
    expect(read(...containers).sessionBuffer).toStrictEqual({ isOnQuest: false, durationMs: 0, ...record });
});

// Many rows mix in records that must leave no trace, such as a quest of three bytes. A repeated
// status stays twice. Window ids count from 20100, so 20105 is window 5 and 20499 is window 399,
// while 20099 and 20500 are outside. The bytes 246, 255 are a signed -10.
test.each<[string, ContainerPlan, object]>([
    [
        'hotkeysBuffer',
        [13, [1, w().u8(1).u32(19).u16(3).zeros(6)], [2, w().zeros(6)], [3, w().u8(2).u32(501).u16(0)]],
        [
            { isSkill: true, ID: 19, count: 3 },
            { isSkill: false, ID: 501 },
        ],
    ],
    [
        'questsBuffer',
        [6, [1, 7], [1, [1, 2, 3]], [1, w().u32(8).u8(0)]],
        {
            quests: [
                { questID: 7, active: true },
                { questID: 8, active: false },
            ],
        },
    ],
    [
        'groupAndFriendsBuffer',
        [
            7,
            [4015, w().u32(4).text('x'.repeat(24)).text('glade', 16).u8(1).u8(2).zeros(45)],
            [4016, w().i32(5, 6).text('Bo', 24)],
        ],
        {
            groupName: '',
            groupInfo: [{ AID: 4, characterName: 'x'.repeat(24), mapName: 'glade', role: 1, state: 2 }],
            friendInfo: [{ AID: 5, GID: 6, Name: 'Bo' }],
        },
    ],
    ['efstListBuffer', [18, [1, 0], [1, 3000], [1, 3001], [1, [1, 0, 0]], [1, 3000]], [3000, 3000]],
    ['memorialDungeonBuffer', [10, [5511, 3]], { isOpen: false, name: '', wndX: 3, state: 0 }],
    ['entryQueueBuffer', [12, [6512, [1, 1]], [6518, 2]], { state: 0, param2: 2 }],
    [
        'navigationBuffer',
        [24, [8023, [1]], [8002, 2], [8011, 9]],
        { isPathActive: false, autoSearch: true, x: 9, endX: 9 },
    ],
    [
        'actorNamesBuffer',
        [22, [13002, w().u32(3).text('Bo', 28)], [13003, w().u32(4).text('Guild', 24)]],
        { actorNames: [{ gid: 3, name: 'Bo' }], guildNames: [{ guildId: 4, name: 'Guild' }] },
    ],
    [
        'openWindowsBuffer',
        [19, [20099, []], [20105, [10, 0, 246, 255]], [20499, [1, 0]], [20500, []]],
        [
            { windowId: 5, x: 10, y: -10 },
            { windowId: 399, x: null, y: null },
        ],
    ],
    [
        'companionsBuffer',
        [9, [5301, 7], [5305, -1], [5302, [1]], [5101, [1, 0, 0]], [5201, 8], [5224, 3], [5401, 0]],
        {
            pet: { aid: 7, job: -1, view: -1, bModified: 1, nLevel: 1, szName: '' },
            homunculus: null,
            mercenary: { gid: 8, faith: 3, level: 1 },
            elemental: null,
        },
    ],
])('%s', (field, container, expected) => {
    // Fields that a row doesn't list are ignored, but arrays must have exactly the listed length,
    // so surplus entries fail.
    expect(read(container)).toMatchObject({ [field]: expected });
});

describe('items', () => {
    const readInventory = (bytes: ArrayLike<number> | ByteWriter) => read([8, [4510, bytes]]).itemsBuffer.inventory;
    // Three options of 5 bytes each: id, value and one more byte. The middle one is empty, to show
    // that the ones behind it move up.
    const options = w().u16(7).i16(-2).u8(1).zeros(5).u16(9).i16(4).u8(0).finish();

    test('a fixed record has its options from position 1 on, without the empty ones', () => {
        const record = w()
            .bytes(writeRecordedItem(-1, 1201, 0))
            .zeros(18)
            .bytes(options)
            .zeros(16)
            .finish();
        // The four cards are numbers of 4 bytes from position 82 of the record on.
        record.set(w().i32(4001, 0, 0, 4002).finish(), 82);
        // The 221 zero bytes are as long as the record itself and must give no item, which the
        // check of `others` confirms.
        const [item, ...others] = readInventory(w().zeros(221).bytes(record));
        expect(item).toMatchObject({
            index: 1,
            count: 1,
            slot: { card1: 4001, card4: 4002 },
            options: [{ id: 7, value: -2 }, { id: 9 }],
        });
        expect([1, 2, 3, 5].map((at) => item.Options?.[at]?.index)).toEqual([7, 9, 0, 0]);
        expect(others).toEqual([]);
    });

    test('a tagged record is read by its tags, when they fill it exactly', () => {
        // Each field is a tag of two bytes, a length of four and the data. The fillers bring the
        // record to 172 bytes and the item's id to byte 104. With a last length of 57, one byte is
        // left over, so the tags don't count; the id is still found, but the grade is 0.
        const tagged = (filler: number) => {
            const record = w().u16(285).u32(2).u16(0xffff).u16(299).u32(1).u8(2).u16(301).u32(15).bytes(options);
            record.u16(1).u32(56).zeros(56).u16(291).u32(4).i32(2301);
            return record.u16(1).u32(filler).zeros(58);
        };
        expect(readInventory(tagged(58))).toMatchObject([
            { ITID: 2301, slotIndex: 65_535, grade: 2, options: { length: 2 } },
        ]);
        expect(readInventory(tagged(57))).toMatchObject([{ ITID: 2301, grade: 0 }]);
    });

    // For an item that isn't worn, the id decides the type. The place where it is worn takes
    // precedence: 12,000 has type 3 in the bag, but 5 when worn on 34. List 4603 gives type 12
    // even to item 501.
    test.each([
        [4510, 501, 0, 0],
        [4510, 700, 0, 2],
        [4510, 4001, 0, 6],
        [4510, 2100, 0, 5],
        [4510, 12_000, 0, 3],
        [4510, 12_000, 34, 5],
        [4510, 1750, 1 << 15, 10],
        [4510, 501, 16, 4],
        [4510, 1201, 1 << 17, 12],
        [4603, 501, 0, 12],
    ])('in list %i, item %i worn on %i has the type %i', (list, itemId, wearState, type) => {
        const { inventory, equippedCostume } = read([
            8,
            [list, writeRecordedItem(0, itemId, 1, wearState)],
        ]).itemsBuffer;
        // The lists fill different arrays, so both are joined, and exactly one item must come out.
        expect([...inventory, ...equippedCostume]).toMatchObject([{ type }]);
    });

    // Three ways to fail: a record without an item, an id that is too high, and one byte too many.
    test.each([[Array(172).fill(0)], [writeRecordedItem(0, 5_000_000)], [[...writeRecordedItem(0, 501), 0]]])(
        'a list of no known layout is skipped (%#)',
        (bytes) => {
            expect(readInventory(bytes)).toEqual([]);
            expect(warnings()).toEqual([expect.stringContaining(`layout in chunk 4510 (${bytes.length} bytes)`)]);
        },
    );

    test('a mirrored list of the cart fills the cart only while that is empty', () => {
        // The slots 0, 1 and 2 become the indexes 2, 3 and 4. The first mirrored list, 4518, finds
        // the cart empty and fills it too; the cart's own list, 4516, then adds index 3, so the
        // last mirrored list goes to the mirror alone.
        const lists = [4518, 4516, 4518].map((id, slot) => [id, writeRecordedItem(slot, 501)] as const);
        expect(read([8, ...lists]).itemsBuffer).toMatchObject({
            cart: [{ index: 2 }, { index: 3 }],
            cartMirror: [{ index: 2 }, { index: 4 }],
        });
    });
});
