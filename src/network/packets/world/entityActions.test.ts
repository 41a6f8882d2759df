/*
 * Builds packets field by field and compares what the replies of entityActions read from them. The
 * action packets share their rows, and the later tests set PACKETVER themselves, because sizes and
 * field widths depend on the client date.
 */
import { expect, test } from 'vitest';
import { findSizeFaults, readPacket } from '../../../../tools/testing/packetFixtures';
import { PACKETVER } from '../../../core/state/PACKETVER';
import { i16, i32, u8, u32 } from '../layout/fields';
import { ZC } from './entityActions';

const ACT = [
    [u32, 7],
    [u32, 8],
    [u32, 5000],
    [i32, 400],
    [i32, 300],
    [i32, 70000],
] as const;
const HITS = [
    [i16, 2],
    [u8, 8],
    [i32, 9],
] as const;

test('the longer form of an action has one more byte before the count', () => {
    const act = { GID: 7, targetGID: 8, startTime: 5000, attackMT: 400, attackedMT: 300, damage: 70000 };
    const hits = { count: 2, action: 8, leftDamage: 9 };
    expect(readPacket(ZC.NOTIFY_ACT2, ...ACT, ...HITS)).toEqual({ ...act, ...hits });
    // Both forms must give the same object, so the byte 1 that only this packet has must not reach
    // the result.
    expect(readPacket(ZC.NOTIFY_ACT3, ...ACT, [u8, 1], ...HITS)).toEqual({ ...act, ...hits });
});

test('sprite numbers are signed before they became wider', () => {
    const changed = { GID: 7, type: 2 };
    PACKETVER.value = 20_181_120;
    // In 16 bits, 65535 reads back as -1, since the narrow field is signed; the wide one below
    // keeps 65535.
    const narrow = readPacket(ZC.SPRITE_CHANGE2, [u32, 7], [u8, 2], [i16, 65535], [i16, 3]);
    expect(narrow).toEqual({ ...changed, value: -1, value2: 3 });
    PACKETVER.value = 20_181_121;
    const wide = readPacket(ZC.SPRITE_CHANGE2, [u32, 7], [u8, 2], [u32, 65535], [u32, 3]);
    expect(wide).toEqual({ ...changed, value: 65535, value2: 3 });
});

test('structures read as many bytes as their packets have', () => {
    PACKETVER.value = 20_180_620;
    expect(findSizeFaults(ZC)).toEqual([]);
    PACKETVER.value = 20_181_121;
    expect(findSizeFaults(ZC)).toEqual([]);
});
