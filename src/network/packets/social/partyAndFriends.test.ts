/*
 * Reads party and clan packets from hand-made bytes, and checks the bytes of requests that have
 * more than one form. The request test registers each form's size in PACKETVER and then moves the
 * client date to it. That date and table are shared state, so the last test sets its own date
 * before it measures the readers.
 */
import { expect, test } from 'vitest';
import { findSizeFaults, readPacket, sentBytes } from '../../../../tools/testing/packetFixtures';
import { PACKETVER } from '../../../core/state/PACKETVER';
import { bin, i16, i32, str, u8, u16, u32 } from '../layout/fields';
import { CZ, ZC } from './partyAndFriends';

test('the names of a party are decoded in every version of its list', () => {
    // This part is the same in the three versions. The ids go before it, and in GROUP_LIST2 and
    // GROUP_LIST3 the class and level go after it.
    const member = [
        [str(24), 'Zoé'],
        [bin(16), 'harbour.gat'],
        [u8, 0],
        [u8, 1],
    ] as const;
    const level = [
        [u16, 7],
        [i16, 99],
    ] as const;
    const lists = [
        readPacket(ZC.GROUP_LIST, [str(24), 'Les Élus'], [u32, 1], ...member),
        readPacket(ZC.GROUP_LIST2, [str(24), 'Les Élus'], [u32, 1], ...member, ...level),
        readPacket(ZC.GROUP_LIST3, [str(24), 'Les Élus'], [u32, 1], [u32, 2], ...member, ...level),
    ];
    for (const list of lists) {
        expect(list).toMatchObject({ groupName: 'Les Élus', groupInfo: [{ characterName: 'Zoé', state: 1 }] });
    }
});

test('a clan lists its allies before its enemies', () => {
    // The counts 2 and 1 are the only thing that tells where the allies end.
    const clan = readPacket(
        ZC.CLANINFO,
        [i32, 1],
        [str(24), 'Swordsmen'],
        [str(24), 'Raffam'],
        [str(16), 'harbour'],
        [u8, 2],
        [u8, 1],
        [str(24), 'Archers'],
        [str(24), 'Mages'],
        [str(24), 'Thieves'],
    );
    expect(clan).toMatchObject({ allyList: ['Archers', 'Mages'], antagonistList: ['Thieves'] });
});

const answer = Object.assign(new CZ.ACK_REQ_ADD_FRIENDS(), { ReqAID: 1, ReqGID: 2, Result: 3 });
const search = Object.assign(new CZ.PARTY_BOOKING_REQ_SEARCH(), {
    Level: 1,
    MapID: 2,
    Job: 3,
    LastIndex: 4,
    ResultCount: 5,
});
const registration = new CZ.PARTY_BOOKING_REQ_REGISTER();
// Sets values for both forms at once. The form with jobs leaves out the notice, and the one with a
// text leaves out the map and the jobs.
registration.RegisterInfo = { Level: 1, MapID: 2, Job: [3, 4], Notice: 'Hi' };

/**
 * The sizes include the two bytes of the id, so 11 stands for nine bytes of data. Two jobs leave
 * four of six places empty, which gives 8 zeros, and 'Hi' leaves 35 of the 37 bytes of the notice.
 */
const FORMS = [
    { request: answer, structure: CZ.ACK_REQ_ADD_FRIENDS, size: 11, bytes: [1, 0, 0, 0, 2, 0, 0, 0, 3] },
    { request: answer, structure: CZ.ACK_REQ_ADD_FRIENDS, size: 14, bytes: [1, 0, 0, 0, 2, 0, 0, 0, 3, 0, 0, 0] },
    { request: search, structure: CZ.PARTY_BOOKING_REQ_SEARCH, size: 10, bytes: [1, 0, 4, 0, 0, 0, 5, 0] },
    { request: search, structure: CZ.PARTY_BOOKING_REQ_SEARCH, size: 12, bytes: [1, 0, 2, 0, 4, 0, 0, 0, 5, 0] },
    { request: search, structure: CZ.PARTY_BOOKING_REQ_SEARCH, size: 14, bytes: [1, 0, 2, 0, 3, 0, 4, 0, 0, 0, 5, 0] },
    {
        request: registration,
        structure: CZ.PARTY_BOOKING_REQ_REGISTER,
        size: 18,
        bytes: [1, 0, 2, 0, 3, 0, 4, 0, ...Array(8).fill(0)],
    },
    {
        request: registration,
        structure: CZ.PARTY_BOOKING_REQ_REGISTER,
        size: 41,
        bytes: [1, 0, 72, 105, ...Array(35).fill(0)],
    },
];
test('the size of a request decides which of its fields are sent', () => {
    FORMS.forEach(({ request, structure, size, bytes }, i) => {
        // Each form gets a later date than the one before, so its size takes over from an earlier
        // entry for the same request.
        PACKETVER.addSupport(20_030_000 + i, [[structure, 0x0102, size]]);
        PACKETVER.value = 20_030_000 + i;
        expect(sentBytes(request)).toEqual([2, 1, ...bytes]);
    });
});

test('structures read as many bytes as their packets have', () => {
    // At this date FRIENDS_STATE has its longer form of 35 bytes, while the two item packets still
    // have their shorter ones.
    PACKETVER.value = 20_180_620;
    expect(findSizeFaults(ZC)).toEqual([]);
});
