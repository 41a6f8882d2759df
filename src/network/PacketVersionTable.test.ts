/*
 * Checks the dated layouts from two sides. The first test goes through the layout table and
 * compares the id and size of each request with what the request builds. The second compares whole
 * packets, byte by byte, with forms written out by hand, which also catches fields that are
 * swapped or misplaced. Both set the global client date before they create a request, so each date
 * must be set anew in the loop.
 */
import { expect, test } from 'vitest';
import { sentBytes } from '../../tools/testing/packetFixtures';
import { PACKETVER } from '../core/state/PACKETVER';
import { installPacketVersions, PacketVersionTable } from './PacketVersionTable';
import type { RequestStructure } from './packets/layout/request';
import { PACKET } from './packets/PACKET';

// Runs while the module loads, before the tests, because the requests get their dated layouts
// here.
installPacketVersions();

test('every dated request builds itself with the id and size of its layout', () => {
    const requests: Record<string, RequestStructure<object> | undefined> = { ...PACKET.CH, ...PACKET.CZ };
    const faults = Object.entries(PacketVersionTable).flatMap(([date, layouts]) => {
        PACKETVER.value = date;
        return Object.entries(layouts).flatMap(([name, [id, size]]) => {
            const Structure = requests[name];
            // A name in the table that matches no request would be skipped silently during
            // installation, so it is reported here.
            if (!Structure) return `${name} of ${date} is missing`;
            const { buffer } = new Structure().build();
            // The id is the first two bytes, lowest byte first. A size of -1 marks a variable
            // length, for which the id alone is compared.
            const isRight = new DataView(buffer).getUint16(0, true) === id && (size < 0 || buffer.byteLength === size);
            return isRight ? [] : `${name} of ${date} has ${buffer.byteLength} bytes instead of ${size}`;
        });
    });
    expect(faults).toEqual([]);
});

const { CH, CZ } = PACKET;
/**
 * The two lengths count the closing zero: "Hi" with it has 3 characters and "abc" has 4. CharID
 * appears in the later form alone.
 */
const LETTER = {
    ...{ receiver: 'Ann', sender: 'Bob', zeny: 7, Titlelength: 3, Bodylength: 4, CharID: 0x01020304 },
    ...{ title: 'Hi\0', body: 'abc\0' },
};
/**
 * Holds the fields of all forms together, and each form writes those it has a place for. The first
 * writes the six values from Str to Luk but neither Job nor Sex; the last does the reverse. The
 * numbers differ in each byte, so that a wrong order shows: head 0x0102 must appear as 0201.
 */
const NEW_CHARACTER = {
    ...{ name: 'Ann', Str: 1, Agi: 2, Vit: 3, Int: 4, Dex: 5, Luk: 6 },
    ...{ CharNum: 8, head: 0x0102, headPal: 0x0304, Job: 0x0506, Sex: 1 },
};

/** What a server of each client date reads; `00*20` stands for 20 zero bytes. */
// biome-ignore format: one request a row
const FORMS: readonly (readonly [RequestStructure<object>, object, Readonly<Record<number, string>>])[] = [
    [CZ.ENTER, { AID: 0x01020304, GID: 0x05060708, AuthCode: 0x090a0b0c, clientTime: 0x0d0e0f10, Sex: 1 }, { 0: '720004030201080706050c0b0a09100f0e0d01', 20_040_713: '72 00*11 04030201 00*6 08070605000000000c0b0a09100f0e0d01', 20_040_726: '7e 00*11 0403020100000807060500000c0b0a09100f0e0d01', 20_101_124: '360404030201080706050c0b0a09100f0e0d01', 20_130_626: '8c0804030201080706050c0b0a09100f0e0d01', 20_180_307: '360404030201080706050c0b0a09100f0e0d01', 20_210_630: '360404030201080706050c0b0a09100f0e0d0000000001' }],
    [CZ.REQUEST_TIME, { clientTime: 0x01020304 }, { 0: '7e0004030201', 20_101_124: '600304030201' }],
    [CZ.REQUEST_MOVE, { dest: [150, 200] }, { 0: '8500258c80', 20_101_124: '5f03258c80', 20_130_626: '3704258c80', 20_180_307: '5f03258c80' }],
    [CZ.CHANGE_DIRECTION, { headDir: 2, dir: 1 }, { 0: '9b00020003', 20_101_124: '6103020003' }],
    [CZ.REQUEST_ACT, { targetGID: 0x01020304, action: 7 }, { 0: '89000403020107', 20_180_307: '37040403020107' }],
    [CZ.REQNAME, { AID: 0x01020304 }, { 0: '940004030201', 20_101_124: '680304030201' }],
    [CZ.REQNAME_BYGID, { GID: 0x01020304 }, { 0: '930104030201', 20_101_124: '690304030201' }],
    [CZ.ITEM_PICKUP, { ITAID: 0x01020304 }, { 0: '9f0004030201', 20_101_124: '620304030201' }],
    [CZ.ITEM_THROW, { Index: 0x0102, count: 0x0304 }, { 0: 'a20002010403', 20_040_726: '72000000000201 00*5 0403', 20_101_124: '630302010403' }],
    [CZ.USE_ITEM, { index: 0x0102, AID: 0x03040506 }, { 0: 'a700020106050403', 20_111_005: '3904020106050403' }],
    [CZ.MOVE_ITEM_FROM_BODY_TO_STORE, { index: 0x0102, count: 0x03040506 }, { 0: 'f300020106050403', 20_101_124: '6403020106050403' }],
    [CZ.MOVE_ITEM_FROM_STORE_TO_BODY, { index: 0x0102, count: 0x03040506 }, { 0: 'f500020106050403', 20_101_124: '6503020106050403' }],
    [CZ.USE_SKILL, { SKID: 0x0102, selectedLevel: 0x0304, targetID: 0x05060708 }, { 0: '13010403020108070605', 20_180_307: '38040403020108070605' }],
    [CZ.USE_SKILL_TOGROUND, { SKID: 0x0102, selectedLevel: 0x0304, xPos: 0x0506, yPos: 0x0708 }, { 0: '16010403020106050807', 20_101_124: '66030403020106050807', 20_190_904: 'f40a040302010605080700' }],
    [CZ.ITEMLISTWIN_RES, { Type: 1, Action: 2, MaterialList: [{ index: 3, count: 4 }] }, { 0: 'e4071000010000000200000003000400' }],
    [CZ.SHORTCUT_KEY_CHANGE1, { Index: 0x0102, ShortCutKey: { isSkill: 1, ID: 0x03040506, count: 0x0708 } }, { 0: 'ba02020101060504030807', 20_190_522: '210b0000020101060504030807' }],
    [CZ.REQ_JOIN_GROUP, { AID: 0x01020304, CharName: 'Ann' }, { 0: 'fc0004030201', 20_130_529: 'c402416e6e 00*21' }],
    [CZ.RANKING, { rankType: 2 }, { 0: '2502', 20_130_605: '7c090200' }],
    [CZ.REQ_SEND_WODEX, LETTER, { 0: 'ec094700416e6e 00*21 426f62 00*21 07 00*7 0300040048690061626300', 20_160_330: '6e0a4b00416e6e 00*21 426f62 00*21 07 00*7 030004000403020148690061626300' }],
    [CZ.CHECK_RECEIVE_CHARACTER_NAME, { name: 'Ann' }, { 0: '130a416e6e 00*21', 20_201_104: '970b416e6e 00*21 01' }],
    [CZ.SE_CASHSHOP_OPEN1, {}, { 0: '4408', 20_191_224: '6d0b00000000' }],
    [CH.MAKE_CHAR, NEW_CHARACTER, { 0: '6700416e6e 00*21 0102030405060804030201', 20_120_307: '7009416e6e 00*21 0804030201', 20_151_001: '390a416e6e 00*21 08040302010605000001' }],
    [CH.DELETE_CHAR, { GID: 0x01020304, key: '20000102', Birth: '000102' }, { 0: '6800040302013230303030313032 00*32', 20_100_804: '290804030201303030313032' }],
];

const toHex = (bytes: readonly number[]) => bytes.map((byte) => byte.toString(16).padStart(2, '0')).join('');
/**
 * Spaces next to a run are dropped with it. For example, "416e6e 00*21" becomes the three letters
 * of Ann and 21 zero bytes, a name field of 24 bytes.
 */
const unpack = (text: string) => text.replace(/ ?00\*(\d+) ?/g, (_run, count: string) => '00'.repeat(Number(count)));

test.each(FORMS)(
    '%o is written in the form of the client date, up to the last day of each',
    (Structure, fields, forms) => {
        // Keys that are whole numbers are listed in ascending order, so the next element is the
        // start of the next form.
        const starts = Object.keys(forms).map(Number);
        // Tests each form at its first date and at the number just before the next form. That
        // number need not be a calendar day: 20151001 gives 20151000, which still compares as
        // earlier. The last form is tested up to 20300100.
        const dates = starts.flatMap((date, i) => [date, (starts[i + 1] ?? 20_300_101) - 1]);
        const sent = dates.map((date) => {
            // Date 0 stands for the oldest form and is replaced by a real early date.
            PACKETVER.value = date || 20_031_223;
            return toHex(sentBytes(Object.assign(new Structure(), fields)));
        });
        // Each form is expected twice in a row, once for each of its two dates.
        expect(sent).toEqual(Object.values(forms).flatMap((form) => [unpack(form), unpack(form)]));
    },
);
