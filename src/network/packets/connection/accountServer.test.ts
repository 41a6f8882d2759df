/*
 * Checks how login answers are read and login requests are written, including server lists,
 * address texts and the hiding of passwords. ACCOUNT and SERVER hold typed values in packet order,
 * which the tests join into whole packets.
 */
import { expect, test } from 'vitest';
import { findSizeFaults, readPacket, sentBytes } from '../../../../tools/testing/packetFixtures';
import { PACKETVER } from '../../../core/state/PACKETVER';
import { bin, i32, str, u8, u16, u32 } from '../layout/fields';
import { AC, CA, SC } from './accountServer';

/**
 * These fields take 43 bytes, and the server list or the token follows directly.
 */
const ACCOUNT = [
    [i32, -5],
    [u32, 2000001],
    [u32, 10],
    [u32, 0],
    [bin(26), ''],
    [u8, 1],
] as const;
/**
 * One server record without an address text has 32 bytes.
 */
const SERVER = [
    [u32, 1],
    [u16, 6121],
    [str(20), 'Hearthvale'],
    [u16, 12],
    [u16, 0],
    [u16, 0],
] as const;

test('the answer to a login without servers has an empty list', () => {
    expect(readPacket(AC.ACCEPT_LOGIN, ...ACCOUNT)).toMatchObject({ AuthCode: -5, AID: 2000001, ServerList: [] });
});

test('a partial server record at the end is not read', () => {
    // The last four bytes are too few for a third record.
    const { ServerList } = readPacket(AC.ACCEPT_LOGIN, ...ACCOUNT, ...SERVER, ...SERVER, [u32, 1]);
    expect(ServerList.map(({ name }) => name)).toEqual(['Hearthvale', 'Hearthvale']);
});

const ADDRESSES = [
    { text: '10.0.0.5:6900', ip: 10 + 5 * 2 ** 24, port: 6900 },
    { text: '10.0.0.200:6900:1', ip: 10 + 200 * 2 ** 24, port: 6900 },
    { text: '', ip: 1, port: 6121 },
    { text: 'play.hearthvale.example:6900', ip: 1, port: 6121 },
    { text: '10.0.0.5:', ip: 1, port: 6121 },
];
for (const { text, ip, port } of ADDRESSES) {
    test(`the server address "${text}"`, () => {
        PACKETVER.value = 20_170_315;
        const packet = readPacket(AC.ACCEPT_LOGIN3, ...ACCOUNT, [bin(17), 'token'], ...SERVER, [bin(128), text]);
        expect(packet.webAuthToken).toBe('token');
        expect(packet.ServerList).toMatchObject([{ ip, port, serverAddress: text }]);
    });
}

test('the newer answer to a login has no token and short records before its date', () => {
    // One day before the token and the address text appear.
    PACKETVER.value = 20_170_314;
    const packet = readPacket(AC.ACCEPT_LOGIN3, ...ACCOUNT, ...SERVER);
    expect(packet).not.toHaveProperty('webAuthToken');
    expect(packet.ServerList).toHaveLength(1);
});

test('a login has 55 bytes whatever the password', () => {
    const login = new CA.LOGIN();
    login.Passwd = 'a password of more than 24 characters';
    const bytes = sentBytes(login);
    expect(bytes).toHaveLength(55);
    expect(bytes.slice(0, 2)).toEqual([0x64, 0]);
    // The password starts at byte 30, after 2 for the id, 4 for the version and 24 for the name,
    // and is cut to its 24 bytes.
    expect(String.fromCharCode(...bytes.slice(30, 54))).toBe('a password of more than ');
});

test('a request of variable size contains its length', () => {
    const login = new CA.SSO_LOGIN_REQ();
    // Without t1 the request has 92 bytes: 4 for id and length, then 4, 1, 24, 27, 17 and 15.
    expect(sentBytes(login).slice(0, 4)).toEqual([0x25, 0x08, 92, 0]);
    login.t1 = 'abc';
    expect(sentBytes(login).slice(2, 4)).toEqual([95, 0]);
    expect(sentBytes(login)).toHaveLength(95);
});

test('a copy for the log has no password', () => {
    const login = new CA.LOGIN();
    login.ID = 'player';
    login.Passwd = 'opensesame';
    const shown = login.withoutSecrets();
    // There are 24 asterisks, the width of the field, so the copy does not tell that this password
    // has 10 characters.
    expect(shown).toEqual(Object.assign(new CA.LOGIN(), { ID: 'player', Passwd: '*'.repeat(24) }));
    expect(login.Passwd).toBe('opensesame');
});

test('structures read as many bytes as their packets have', () => {
    PACKETVER.value = 20_180_620;
    // Two replies are expected to read less than their size: 49 of 51 bytes and 4 of 6.
    expect(findSizeFaults({ ...AC, ...SC })).toEqual([
        'ACCEPT_LOGIN2: 2 of 51 bytes unread',
        'OTP_AUTH_ACK: 2 of 6 bytes unread',
    ]);
});
