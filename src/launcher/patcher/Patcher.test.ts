/*
 * Drives a Patcher against a fake phone and reads back its status lines, its derived flags and the
 * requests that reached the phone. A fresh phone and an opened panel come before each test, so
 * each begins with a finished check and START allowed. A failure is staged by naming a phone call
 * in `refused`; the error text is then expected on one of the lines.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { FakePatcher } from '../../../tools/testing/FakePatcher';
import { Patcher } from './Patcher';

let phone: FakePatcher;
let patcher: Patcher;
const startGame = vi.fn<() => Promise<void>>();

beforeEach(async () => {
    // The mock is shared by the tests, so its recorded calls and the rejection that one test sets
    // have to be dropped here.
    startGame.mockReset();
    phone = new FakePatcher();
    patcher = new Patcher(phone, { startGame, checkApp: async () => {}, onChange() {} });
    await patcher.open();
});

test.each([
    { change: { latest: 5 }, status: '3 updates available. Tap Update game.' },
    { change: { repairRequired: true }, status: 'The patch list changed. Choose Repair files.' },
    { change: { archives: 'missing' }, status: 'Finish downloading game files before starting.' },
])('START checks the files again, and does not start the game: $status', async ({ change, status }) => {
    expect(patcher.canStart).toBe(true);
    // The phone changes only after the opening check has passed, so nothing but the check inside
    // `start` can notice it.
    Object.assign(phone, change);
    await patcher.start();
    expect([patcher.lines.status, patcher.canStart, patcher.isOpen]).toEqual([status, false, true]);
    expect(startGame).not.toHaveBeenCalled();
});

test.each([
    { call: 'checkUpdates', act: () => patcher.check(), line: 'status' },
    { call: 'verifyAssets', act: () => patcher.check(), line: 'status' },
    { call: 'verifyAssets', act: () => patcher.verify(), line: 'status' },
    { call: 'applyUpdates', act: () => patcher.update(true), line: 'status' },
    { call: 'archiveDownloadStatus', act: () => patcher.start(), line: 'status' },
    { call: 'archiveDownloadStatus', act: () => patcher.refresh(), line: 'archives' },
    { call: 'downloadArchives', act: () => patcher.download(true), line: 'archives' },
] as const)('a refused $call is shown, and a clean check allows START again', async ({ call, act, line }) => {
    // Set after `open`, so the refusal hits the action under test and not the opening check.
    phone.refused = call;
    await act();
    // `isBlocked` has to be false again after the failure, or the `verify` below would return at
    // once without checking.
    expect([patcher.lines[line], patcher.canStart, patcher.isBlocked]).toEqual([`No ${call}`, false, false]);
    phone.refused = undefined;
    await patcher.verify();
    expect([patcher.lines.status, patcher.canStart]).toEqual(['All files are whole · Ready to START.', true]);
});

test.each([
    { call: 'cancelArchiveDownloads', act: () => patcher.cancelDownloads(), line: 'archives' },
    { call: 'openHearthvaleLink', act: () => patcher.openLink('discord'), line: 'status' },
    { call: 'addListener', act: () => patcher.followProgress(), line: 'status' },
] as const)('a refused $call is shown, and nothing has to wait for it', async ({ call, act, line }) => {
    // These calls don't pass through `act`, so a failure writes its line but leaves `isReady` as
    // it was.
    phone.refused = call;
    await act();
    expect([patcher.lines[line], patcher.canStart]).toEqual([`No ${call}`, true]);
});

test('the opened panel checks the files even if the phone refuses to tell their status', async () => {
    // The refusal is first written to the status line, then overwritten by the check that `open`
    // runs next.
    phone.refused = 'status';
    await patcher.open();
    expect([patcher.lines.status, patcher.canStart]).toEqual(['Game files are up to date. Ready to START.', true]);
});

test('a game that does not start brings the panel back with the reason', async () => {
    // `start` closes the panel just before it calls `startGame`, so this rejection arrives with
    // the panel closed.
    startGame.mockRejectedValue(new Error('The archives are gone'));
    await patcher.start();
    expect([patcher.isOpen, patcher.isBlocked, patcher.lines.status]).toEqual([true, false, 'The archives are gone']);
});

test('one action runs at a time, and the panel stays until it ends', async () => {
    // Not awaited on purpose: `act` sets `isWorking` before its first wait, so the close and the
    // three calls below already find the patcher occupied. Only this first request, with `repair:
    // false`, reaches the phone.
    const updating = patcher.update(false);
    patcher.close();
    await Promise.all([patcher.update(true), patcher.download(true), patcher.start(), updating]);
    expect([phone.requests, patcher.isOpen, startGame.mock.calls]).toEqual([[{ repair: false }], true, []]);
});
