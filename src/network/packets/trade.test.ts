/*
 * Checks at two client dates, before and at 20181121, that trade structures read their packets'
 * exact sizes.
 */
import { expect, test } from 'vitest';
import { PACKETVER } from '../../core/PACKETVER';
import { findSizeFaults } from './packetFixtures';
import { ZC } from './trade';

test.each([20180620, 20181121])('structures read as many bytes as their packets have at %i', (date) => {
    PACKETVER.value = date;
    expect(findSizeFaults(ZC)).toEqual([]);
});
