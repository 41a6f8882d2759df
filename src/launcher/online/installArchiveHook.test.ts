/*
 * Plays the part of the file client: it asks the installed hook for three archives, reports how
 * many opened, and checks what the callbacks receive and whether the start may go on.
 */
import { expect, test } from 'vitest';
import { ConfigStore } from '../../core/state/ConfigStore';
import { installArchiveHook } from './installArchiveHook';

test.each([
    { opened: 3, error: null, says: ['loaded'] },
    {
        opened: 2,
        error: null,
        says: ['Only 2 of 3 game archives could be opened. Select the complete archives again.'],
    },
    {
        opened: 0,
        error: 'Cannot read installed game patches',
        says: [
            'Cannot read installed game patches. Restart the app, open the Patcher and choose Repair files.',
            'Could not open game patches',
        ],
    },
])('opening $opened of 3 archives with the error $error', ({ opened, error, says }) => {
    const client: Parameters<typeof installArchiveHook>[0] = { chooseArchives: undefined };
    const archives = ['main.dpk', 'data.dpk', 'palette.dpk'].map((name) => new File([], name));
    const said: unknown[] = [];
    installArchiveHook(
        client,
        ConfigStore,
        () => archives,
        (...message) => said.push(...message),
        () => said.push('loaded'),
    );
    // With an error, `onError` also gets a title, so two strings are collected. The count of 0
    // then adds no message of its own.
    const goesOn = client.chooseArchives?.()?.accept(opened, error);
    expect([said, goesOn]).toEqual([says, opened === 3]);
});
