/*
 * Feeds hand-made fields to the readers of rankings, battlegrounds and the roulette, and compares
 * the objects that come out. Tests that depend on the client's date set the shared
 * `PACKETVER.value` themselves, and the value stays for the tests after them.
 */
import { expect, test } from 'vitest';
import { findSizeFaults, readPacket } from '../../../../tools/testing/packetFixtures';
import { PACKETVER } from '../../../core/state/PACKETVER';
import { bytes, i8, i16, i32, str, u16, u32 } from '../layout/fields';
import { ZC } from './rankingAndEvents';

test('a ranking lists all names before all points', () => {
    // All names are written before the first points. A reader that took them in pairs would read
    // points as part of a name.
    const names = Array.from({ length: 10 }, (_, i) => [str(24), `Smith ${i}`] as const);
    const points = Array.from({ length: 10 }, (_, i) => [i32, 100 - i] as const);
    const ranking = readPacket(ZC.ACK_RANKING, [i16, 2], ...names, ...points, [i32, 5]);
    expect(ranking).toMatchObject({ rankType: 2, myPoints: 5 });
    // The last place shows a shift best: its points are 100 - 9 = 91.
    expect([ranking.Name[9], ranking.Point[9]]).toEqual(['Smith 9', 91]);
});

test('the battlegrounds in a packet are counted, whatever number it contains', () => {
    // An entry has 4 + 56 + 2 = 62 bytes. The 9 bytes left after two entries are too few for a
    // third, so two are read although `Count` says 5.
    const list = readPacket(ZC.BATTLE_FIELD_LIST, [i16, 5], [i16, 0], [bytes, new Uint8Array(2 * 62 + 9)]);
    expect(list).toMatchObject({ Count: 5, InfoList: [{ BFNO: 0 }, { BFNO: 0 }] });
});

test('reads the prizes of the roulette, and the result of a spin', () => {
    // Four numbers of two bytes fill one item of 8 bytes. The 9 before the serial is skipped and
    // must not show up in the result.
    const prize = [1, 2, 501, 3].map((value) => [u16, value] as const);
    expect(readPacket(ZC.ACK_ROULETTE_INFO, [u16, 9], [u32, 7], ...prize)).toEqual({
        serial: 7,
        items: [{ row: 1, position: 2, itemId: 501, count: 3 }],
    });
    // From this date on an item id takes four bytes here; 100501 would not fit into two.
    PACKETVER.value = 20_181_121;
    const spin = [
        [i8, 0],
        [i32, 7],
        [i8, -1],
        [i8, 3],
        [u32, 100_501],
        [i32, 40],
        [i32, 50],
        [i32, 60],
    ] as const;
    expect(readPacket(ZC.ACK_OPEN_ROULETTE, ...spin)).toMatchObject({
        step: -1,
        additionItemID: 100_501,
        goldPoint: 40,
        bronzePoint: 60,
    });
});

test('structures read as many bytes as their packets have', () => {
    // The dates lie on both sides of the change in the size of item ids, so both sizes of the
    // roulette replies are checked.
    const faults = [20_180_620, 20_181_121].map((date) => {
        PACKETVER.value = date;
        return findSizeFaults(ZC);
    });
    expect(faults).toEqual([[], []]);
});
