/*
 * Checks when `openGameFiles` requests the patch index and what a failed request leaves behind.
 * The steps depend on their order, because a successfully read index is kept in the module: the
 * failing answer has to come before the good one.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { APP_ORIGIN } from '../../platform/appOrigin';
import { AssetStore } from './AssetStore';
import { openGameFiles } from './openGameFiles';

afterEach(() => vi.unstubAllGlobals());

function serve(origin: string, status: number, responseText: string): void {
    vi.stubGlobal('location', { origin });
    vi.stubGlobal(
        'XMLHttpRequest',
        class {
            /**
             * The right-hand name is the parameter of `serve`, since a class field can only be
             * reached through `this`.
             */
            status = status;
            responseText = responseText;
            open() {}
            send() {}
        },
    );
}

const readError = (name: string) => new Promise((resolve) => AssetStore.get(name, (_, error) => resolve(error)));

test('patches are used only at the address of the app, and an unreadable index is requested again', async () => {
    vi.stubGlobal('fetch', () => Promise.reject(new Error('offline')));
    serve('http://elsewhere.example', 404, '');
    openGameFiles('DATA.INI');

    serve(APP_ORIGIN, 404, '');
    expect(() => openGameFiles('DATA.INI')).toThrow('Cannot read installed game patches');
    serve(APP_ORIGIN, 200, '{"data/old.txt":null}');
    openGameFiles('DATA.INI');
    // The index has the key `data/old.txt` with null, which marks a removed file. Asking with a
    // backslash and capitals must find the same entry.
    expect(await readError('data\\OLD.txt')).toBe('This resource was removed by a game update');
});
