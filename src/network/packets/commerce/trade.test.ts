/*
 * Compares the declared size of each trade reply with what its reader consumes, before and from
 * the date 20181121.
 */
import { expect, test } from 'vitest';
import { findSizeFaults } from '../../../../tools/testing/packetFixtures';
import { PACKETVER } from '../../../core/state/PACKETVER';
import { ZC } from './trade';

test.each([20_180_620, 20_181_121])('structures read as many bytes as their packets have at %i', (date) => {
    PACKETVER.value = date;
    expect(findSizeFaults(ZC)).toEqual([]);
});
