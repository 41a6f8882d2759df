/*
 * Gives the checker whole configurations, first those that must yield an empty list, then those
 * that must yield one message. The cases vary a valid server entry, so that a message can only
 * come from the changed setting.
 */
import { expect, test } from 'vitest';
import { listConfigFaults } from './listConfigFaults';

const server = { address: '203.0.113.5', port: 6900, packetver: 20250716, socketProxy: 'wss://proxy.example' };

// Port and date may be texts, and unknown settings are ignored. The word 'auto' passes only where
// the date is also given in the other place: as a number outside the entries, or in every entry.
test.each([
    { servers: [server] },
    { servers: [{ ...server, port: '6900', packetver: '20250716' }], unknown: { packetver: 1 } },
    { servers: [{ address: 'game.example', port: 6900, packetver: '', socketProxy: '' }], packetver: 'Executable' },
    { servers: 'data/sclientinfo.xml', packetver: 20250716 },
    { servers: [{ ...server, packetver: 0 }], packetver: 20250716 },
    { servers: [{ ...server, packetver: 'auto' }, server], packetver: 20250716 },
    { servers: [server], packetver: 'auto' },
    {},
])('lets the game start with %j', (config) => {
    expect(listConfigFaults(config, true)).toEqual([]);
});

// A key `servers` with the value undefined is a fault, though a configuration without the key
// passes. The outer date '20250716' is a text, so it can't stand in for 'auto' in an entry. The
// text '2025' is a fault even beside a valid outer date, because digits always count as the date.
test.each([
    [undefined, /WOConfig is missing/],
    [{ servers: server }, /servers is an object\. It should be a list/],
    [{ servers: undefined }, /servers is missing/],
    [{ servers: [server, null] }, /servers\[1\] is null/],
    [{ servers: [{ ...server, address: undefined }] }, /servers\[0\]\.address is missing/],
    [{ servers: [{ ...server, port: '' }] }, /servers\[0\]\.port is ''/],
    [{ servers: [{ ...server, packetver: 2025 }] }, /servers\[0\]\.packetver is 2025\. It should be eight digits/],
    [{ servers: [server, { ...server, packetver: '' }], packetver: '2025-07-16' }, /: packetver is '2025-07-16'/],
    [{ servers: [{ ...server, packetver: 'auto' }], packetver: '20250716' }, /servers\[0\]\.packetver is 'auto'/],
    [{ servers: [{ ...server, packetver: '2025' }], packetver: 20250716 }, /servers\[0\]\.packetver is '2025'/],
    [{ servers: [{ ...server, packetver: 16072025 }] }, /packetver is 16072025\. .* year, month and day/],
    [{ servers: [{ ...server, packetver: 20251607 }] }, /packetver is 20251607/],
    [{ servers: [server], BGMFileExtension: 'mp3' }, /: BGMFileExtension is 'mp3'\. It should be a list/],
    [{ servers: [{ ...server, adminList: 2_000_001 }] }, /servers\[0\]\.adminList is 2000001/],
    [{ servers: [{ ...server, socketProxy: 'https://proxy.example' }] }, /socketProxy is 'https:.*wss:\/\//],
    [{ servers: [server], socketProxy: 'ws://proxy.example' }, /socketProxy is 'ws:.*the page has https/],
])('names the setting that stops the game: %j', (config, fault) => {
    // The list must have exactly one element, so a second message for the same mistake would fail
    // too.
    expect(listConfigFaults(config, true)).toEqual([expect.stringMatching(fault)]);
});

test('a page without https may use a proxy without encryption', () => {
    // With true as the second argument, the same proxy would be reported.
    expect(listConfigFaults({ socketProxy: 'ws://127.0.0.1:6950' }, false)).toEqual([]);
});
