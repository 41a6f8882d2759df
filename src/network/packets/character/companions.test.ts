import { expect, test } from 'vitest';
import { findSizeFaults, readPacket, sentBytes } from '../../../../tools/testing/packetFixtures';
import { PACKETVER } from '../../../core/state/PACKETVER';
import { i16, str, u8, u16 } from '../layout/fields';
import { CZ, ZC } from './companions';

test('a pet from an old server has no job id', () => {
    const pet = [
        [str(24), 'Poppy'],
        [u8, 0],
        [i16, 3],
        [i16, 80],
        [i16, 900],
        [u16, 10013],
    ] as const;
    expect(readPacket(ZC.PROPERTY_PET, ...pet)).not.toHaveProperty('job');
    expect(readPacket(ZC.PROPERTY_PET, ...pet, [i16, 1002])).toMatchObject({ ITID: 10013, job: 1002 });
});

test('the request for a pet evolution contains its length', () => {
    const evolution = new CZ.PET_EVOLUTION();
    evolution.evolutionPetEggITID = 9001;
    PACKETVER.value = 20_180_620;
    expect(sentBytes(evolution)).toEqual([0xfb, 0x09, 6, 0, 0x29, 0x23]);
    PACKETVER.value = 20_181_121;
    expect(sentBytes(evolution)).toEqual([0xfb, 0x09, 8, 0, 0x29, 0x23, 0, 0]);
});

test.each([20_180_620, 20_181_121])('structures read as many bytes as their packets have at %i', (date) => {
    PACKETVER.value = date;
    expect(findSizeFaults(ZC)).toEqual([]);
});
