/*
 * Puts the launcher of the real start page into a browser, installs the panel on a fake phone, and
 * presses buttons while polling the texts that a player would see. The page, the phone and the
 * panel are set up once and shared. The tests therefore depend on their order: the last one needs
 * the panel open, the archives still missing and the list of requests emptied by the first.
 */
import { beforeAll, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import startPage from '../../../index.html?raw';
import { FakePatcher } from '../../../tools/testing/FakePatcher';
import { takeShot } from '../../../tools/testing/useSampleGame';
import { getPageElement } from '../getPageElement';
import '../launcher.css';
import { installPatcherPanel } from './installPatcherPanel';

const phone = new FakePatcher();
const startGame = vi.fn(async () => {});
/**
 * Code 122 is just above the installed one; a later case with 121 is reported as up to date.
 */
const newRelease = {
    ...phone.release,
    version: '0.3.0',
    versionCode: 122,
    downloadUrl: 'https://www.hearthvale.example/downloads/Hearthvale-Mobile-0.3.0.apk',
};

const press = (id: string) => userEvent.click(getPageElement(id));
/**
 * Returns a polling assertion that has to be awaited. It retries until the text matches, since the
 * panel changes some time after a press.
 */
const textOf = (id: string) => expect.poll(() => getPageElement(id).textContent);
const isEnabled = (id: string) => !getPageElement<HTMLButtonElement>(id).disabled;

beforeAll(async () => {
    await page.viewport(360, 640);
    // The page is parsed as a separate document, so its scripts don't run and only the launcher is
    // taken over.
    document.body.append(new DOMParser().parseFromString(startPage, 'text/html').getElementById('launcher')!);
    globalThis.mobileBuild = { stage: 'menu', errors: [] };
    // Set before the installation, so that the first check already finds no archives, no patch and
    // a newer app.
    Object.assign(phone, { archives: 'missing', installed: 0, release: newRelease });
    installPatcherPanel(phone, startGame);
});

test('a new app opens the panel by itself and can be downloaded', async () => {
    await expect.poll(() => getPageElement('patch-panel').hidden).toBe(false);
    await textOf('patch-status').toBe('2 updates available. Tap Update game.');
    await textOf('patch-version').toBe('App v0.2.121\nNo game patch installed\nLatest available: patch #2');
    phone.refused = 'downloadAppUpdate';
    await press('apk-download');
    await textOf('apk-update-status').toBe('No downloadAppUpdate');
    phone.refused = undefined;
    // The refused attempt has kept the offer and enabled the button again, so a second press is
    // enough.
    await press('apk-download');
    await textOf('apk-update-status').toContain('APK download opened');
    // `splice(0)` also empties the list, so that the last test can compare its own requests from
    // the start.
    expect(phone.requests.splice(0)).toEqual([{ version: '0.3.0', downloadUrl: newRelease.downloadUrl }]);
});

test('a failed search for a new app is reported in the box for new apps', async () => {
    phone.refused = 'checkAppUpdate';
    await press('patch-check');
    await textOf('apk-update-status').toBe('No checkAppUpdate. Tap Check updates to try again.');
    phone.refused = undefined;
});

// The first four changes make the release invalid, while the last leaves it valid but no newer.
// The version is tested before the link, so "1.2" is reported as invalid information although the
// link no longer fits it either.
test.each([
    [{ version: '1.2' }, 'Invalid app release information. Tap Check updates to try again.'],
    [{ version: '1.2.3.4' }, 'Invalid app release information. Tap Check updates to try again.'],
    [{ versionCode: 1.5 }, 'Invalid app release information. Tap Check updates to try again.'],
    [{ downloadUrl: `${newRelease.downloadUrl}x` }, 'Invalid app download link. Tap Check updates to try again.'],
    [{ versionCode: 121 }, 'Installed: v0.2.121 · Latest published: v0.3.0'],
])('a release with %o is not offered', async (change, status) => {
    phone.release = { ...newRelease, ...change };
    await press('patch-check');
    await textOf('apk-update-status').toBe(status);
    expect(getPageElement('apk-download').checkVisibility()).toBe(false);
});

test('"Back" presses the button of that name, which does nothing while the panel works', async () => {
    const goBack = async () => {
        // The listener is added before going back, because the history moves asynchronously and
        // the event marks its end.
        const moved = new Promise((resolve) => addEventListener('popstate', resolve, { once: true }));
        history.back();
        await moved;
    };
    let finish = () => {};
    const working = new Promise<void>((resolve) => {
        finish = resolve;
    });
    // Holds the app check open. The patcher awaits it at the end of its own check, so the panel
    // keeps working until `finish` is called.
    const check = vi.spyOn(phone, 'checkAppUpdate').mockImplementationOnce(async () => {
        await working;
        return phone.release;
    });
    await press('patch-check');
    await goBack();
    expect(getPageElement('patch-panel').hidden).toBe(false);
    finish();
    // The button has to be enabled before going back again, or the second attempt would do nothing
    // like the first.
    await expect.poll(() => isEnabled('patch-back')).toBe(true);
    await goBack();
    await expect.poll(() => getPageElement('patch-panel').hidden).toBe(true);
    check.mockRestore();
    // Opens the panel again for the next test.
    await press('patcher');
});

test('from an empty phone into the game, with the panel closed while the archives come', async () => {
    await textOf('file-status').toBe('Open Patcher to download game files.');
    // With archives missing, the download section is moved to just before the status line.
    expect(getPageElement('patch-status').previousElementSibling?.id).toBe('patch-setup');
    // The first download asks for Wi-Fi only and is cancelled; the switch is then pressed, so the
    // second asks without that limit. The requests at the end show both.
    await press('base-download');
    await press('base-cancel');
    await press('base-wifi');
    await press('base-download');
    // The name and the size touch because `textContent` joins the two elements of a row without a
    // space.
    await textOf('base-files').toContain('main.dpk1.48 GB / 2.95 GB · Downloading');
    expect(['play', 'patch-update', 'patch-start'].filter(isEnabled)).toEqual([]);
    await takeShot('patcher-downloading');
    // Going back works here, unlike during an action, because a download doesn't occupy the panel.
    await press('patch-back');
    // The archives become ready while the panel is closed, and the start page has to show it
    // without a press.
    phone.archives = 'verified';
    await textOf('file-status').toBe('Game files saved · loaded automatically at start');

    await press('patcher');
    await press('patch-update');
    await textOf('patch-status').toBe('Game files are up to date. Ready to START.');
    // The tags have to appear as written, which shows that a message from the phone is drawn as
    // text and not as markup.
    phone.tell({ message: '<b>x</b>' });
    await textOf('patch-status').toBe('<b>x</b>');
    await page.viewport(740, 360);
    await takeShot('patcher-ready');
    await press('patch-start');
    await expect.poll(() => startGame).toHaveBeenCalledOnce();
    expect(getPageElement('patch-panel').hidden).toBe(true);
    // Compares the order too: both downloads, then one update without repair.
    expect(phone.requests).toEqual([{ wifiOnly: true }, { wifiOnly: false }, { repair: false }]);
});
