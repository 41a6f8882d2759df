/*
 * Tests the replies for units that appear or move, and the requests to turn and to walk. Rows of a
 * type and a value stand in packet order and are joined into whole packets, so the same rows serve
 * standing and moving entries at two client dates.
 */
import { expect, test } from 'vitest';
import { findSizeFaults, readPacket, sentBytes } from '../../../../tools/testing/packetFixtures';
import { PACKETVER } from '../../../core/state/PACKETVER';
import { bytes, i16, i32, pos3, str, u8, u16, u32 } from '../layout/fields';
import { CZ, ZC } from './entityMovement';

const IDS = [
    [u8, 5],
    [u32, 7],
    [u32, 2000001],
] as const;
/**
 * effectState takes 4 bytes. If it were read with 2, the head and the fields after it would shift
 * and the comparison would fail.
 */
const STATES = [
    [i16, 150],
    [i16, 1],
    [i16, 2],
    [i32, 0x10000],
    [i16, 45],
    [u16, 9],
] as const;
/**
 * Starts after the accessory, because a moving entry has moveStartTime between the two.
 */
const OUTFIT = [
    [u16, 12],
    [u16, 13],
    [i16, 14],
    [i16, 15],
    [i16, 1],
    [u16, 16],
    [u32, 3],
    [i16, 4],
    [i16, 0],
    [i32, -2],
    [u8, 0],
    [u8, 1],
] as const;
/**
 * A standing entry reads the first two as hp 90 and maxhp 100, a moving one as maxhp 90 and hp
 * 100.
 */
const LIFE = [
    [i32, 90],
    [i32, 100],
    [u8, 0],
    [i16, 17],
] as const;

const STANDING = [[pos3, [150, 200]], [u8, 5], [u8, 5], [u8, 2], [i16, 99], [i16, 0], ...LIFE] as const;
/**
 * The six bytes hold the cells 150, 200 and 151, 204, then 8 and 8.
 */
const MOVING = [
    [bytes, Uint8Array.of(0x25, 0x8c, 0x82, 0x5c, 0xcc, 0x88)],
    [u8, 5],
    [u8, 5],
    [i16, 99],
    [i16, 0],
    ...LIFE,
] as const;

/**
 * The earlier packet has no shield, and the reader must fill in 0.
 */
const ENTRIES = [
    { date: 20_180_620, hands: [[u32, 1101]] as const, shield: 0 },
    {
        date: 20_181_121,
        hands: [
            [u32, 1101],
            [u32, 2101],
        ] as const,
        shield: 2101,
    },
];
for (const { date, hands, shield } of ENTRIES) {
    test(`entries at ${date}`, () => {
        PACKETVER.value = date;
        const look = { GID: 7, AID: 2000001, head: 9, weapon: 1101, shield, accessory: 11, Robe: 16, sex: 1, body: 17 };
        const standing = [...IDS, ...STATES, ...hands, [u16, 11], ...OUTFIT, ...STANDING] as const;
        expect(readPacket(ZC.NOTIFY_STANDENTRY11, ...standing, [str(3), 'Ann'])).toMatchObject({
            ...look,
            PosDir: [150, 200, 0],
            state: 2,
            hp: 90,
            maxhp: 100,
            name: 'Ann',
        });
        const moving = [...IDS, ...STATES, ...hands, [u16, 11], [u32, 5000], ...OUTFIT, ...MOVING] as const;
        expect(readPacket(ZC.NOTIFY_MOVEENTRY11, ...moving)).toMatchObject({
            ...look,
            moveStartTime: 5000,
            MoveData: [150, 200, 151, 204, 8, 8],
            hp: 100,
            maxhp: 90,
            name: '',
        });
    });
}

test('an old entry has an object type only if its packet has the byte for it', () => {
    // With the packet id, 2 + 4 + 48 bytes make 54, the size without a type. The extra byte in the
    // second packet makes 55.
    const fields = [
        [u32, 7],
        [bytes, new Uint8Array(48)],
    ] as const;
    expect(readPacket(ZC.NOTIFY_STANDENTRY, ...fields)).not.toHaveProperty('objecttype');
    expect(readPacket(ZC.NOTIFY_STANDENTRY, [u8, 5], ...fields)).toMatchObject({ objecttype: 5, GID: 7 });
});

test('requests to turn and to walk', () => {
    PACKETVER.addSupport(0, [
        [CZ.CHANGE_DIRECTION, 0x009b, 5],
        [CZ.REQUEST_MOVE, 0x035f, 5],
    ]);
    const turn = new CZ.CHANGE_DIRECTION();
    const sent = [-1, 0, 1, 4, 5, 7].map((dir) => {
        turn.dir = dir;
        // Byte 4 is the direction, after 2 bytes of id and 2 of headDir.
        return sentBytes(turn)[4];
    });
    expect(sent).toEqual([5, 4, 3, 0, 7, 5]);
    const walk = new CZ.REQUEST_MOVE();
    walk.dest = [150, 200];
    // The id 0x035f goes out with its low byte first. Each coordinate then takes 10 bits: 150 is
    // 37 * 4 + 2, and 200 is 12 * 16 + 8. The byte 140 holds that 2 and 12, and 128 holds the 8.
    expect(sentBytes(walk)).toEqual([0x5f, 3, 37, 140, 128]);
});

test('structures read as many bytes as their packets have', () => {
    const faults = [20_031_223, 20_071_127, 20_180_620, 20_181_121].map((date) => {
        PACKETVER.value = date;
        return findSizeFaults(ZC);
    });
    expect(faults).toEqual([[], [], [], []]);
});
