/*
 * Checks the storage and cart packets: where a storage's name stands, how passwords are padded,
 * cut and masked, and whether the replies read exactly their declared sizes at each date where a
 * layout changes.
 */
import { expect, test } from 'vitest';
import { findSizeFaults, readPacket, sentBytes } from '../../../../tools/testing/packetFixtures';
import { PACKETVER } from '../../../core/state/PACKETVER';
import { bytes, str } from '../layout/fields';
import { CZ, ZC } from './storageAndCart';

test('the packet of a storage has its name before its items', () => {
    const name = [str(24), 'Cellar'] as const;
    // A stackable item of this version takes 24 bytes, so 48 bytes after the name hold two.
    const goods = readPacket(ZC.STORE_NORMAL_ITEMLIST4, name, [bytes, new Uint8Array(48)]);
    expect(goods).toMatchObject({ Name: 'Cellar', ItemInfo: [{ count: 0 }, { count: 0 }] });
    const { ItemInfo } = readPacket(ZC.STORE_EQUIPMENT_ITEMLIST5, name, [bytes, new Uint8Array(57).fill(1)]);
    expect(ItemInfo).toMatchObject([{ isOption: 1, IsIdentified: 1 }]);
    // The count must appear only under its new name, `isOption`.
    expect(ItemInfo[0]).not.toHaveProperty('nRandomOptionCnt');
});

test('storage passwords take 16 bytes and do not appear in logs', () => {
    PACKETVER.addSupport(20_050_608, [[CZ.ACK_STORE_PASSWORD, 0x023b, 36]]);
    const password = new CZ.ACK_STORE_PASSWORD();
    // One password is shorter than its field and one longer, so the test shows both the zero
    // padding and the cut after 16 characters.
    Object.assign(password, { Type: 3, Password: 'seashell', NewPassword: 'a far longer password' });
    const sent = String.fromCharCode(...sentBytes(password));
    expect(sent).toBe(`;\u0002\u0003\0seashell${'\0'.repeat(8)}a far longer pas`);
    // The mask has 16 characters for both passwords, so it doesn't tell their lengths.
    expect(password.withoutSecrets()).toMatchObject({ Password: '*'.repeat(16), NewPassword: '*'.repeat(16) });
});

test('structures read as many bytes as their packets have', () => {
    // The last two dates are where the item's grade disappears from the packets and where it
    // returns.
    const faults = [20_031_223, 20_180_620, 20_181_121, 20_191_016, 20_191_224].map((date) => {
        PACKETVER.value = date;
        return findSizeFaults(ZC);
    });
    expect(faults).toEqual(faults.map(() => []));
});
