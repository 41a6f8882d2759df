import { BrowserContext } from '../core/BrowserContext';
import { errorText } from '../core/errorText';
import { loadCode } from '../core/loadCode';
import { findPhonePlugins } from '../platform/PhonePlugins';
import { describeStartFailure, hasStartedField } from './enterTrainingGrounds';
import { getPageElement } from './getPageElement';
import { LoadingPage } from './LoadingPage';
import { takeSavedArchives } from './takeSavedArchives';

/** Key for a press on "Play" that continues after a reload. Its value says whether the player had picked files. */
const PENDING_KEY = 'hvl-play-after-reload';

let hasStarted = false;

/** Windows take their height from this unit, which web views know from 108 on. */
const NEEDED_UNIT = '1dvh';
const TOO_OLD =
    'The game fits its windows to the visible part of the screen, which this browser does not offer. An update may bring it.';

const importOnline = () => import('./online/startOnline');

function reloadAndPlay(): void {
    const hasPicks = Boolean(getPageElement<HTMLInputElement>('archives').files?.length);
    try {
        sessionStorage.setItem(PENDING_KEY, String(hasPicks));
    } catch (error) {
        console.warn(`[Launcher] "Play" has to be pressed again: ${errorText(error)}`);
    }
    location.reload();
}

/**
 * Loads the code of the online game, and starts its file worker and its graphics, while the player still looks at the
 * start page.
 */
export function preloadOnline(): void {
    // An error is ignored here and shown when the player chooses "Play".
    importOnline()
        .then(async ({ preloadTables }) => {
            const { Client } = await import('../core/files/Client');
            const { Renderer } = await import('../renderer/frame/Renderer');
            BrowserContext.checkSupport();
            Renderer.preload();
            await Client.preload();
            await preloadTables();
        })
        .catch(() => {});
}

/** Starts the online game, with the archives that the player picked, else with those that the phone has saved. */
export async function playOnline(): Promise<void> {
    // The file worker can start only once on a page. If the offline field has used it, the page has to reload.
    if (hasStartedField()) return reloadAndPlay();
    if (hasStarted) return;
    hasStarted = true;
    getPageElement('launcher').hidden = true;
    LoadingPage.show();
    try {
        if (!CSS.supports('height', NEEDED_UNIT)) throw new Error(TOO_OLD);
        await takeSavedArchives();
        const hasArchives = Boolean(globalThis.mobileDpkFiles?.length);
        const { startOnline } = await loadCode(importOnline);
        await startOnline({ streamed: !(findPhonePlugins() && hasArchives) });
        // With chosen archives, the loading page stays until they have opened.
        if (!hasArchives) LoadingPage.hide();
    } catch (error) {
        console.error(error);
        LoadingPage.fail('Could not start the game', describeStartFailure(error));
    }
}

/** Whether a "Play" had to reload the page, and can go on. Files that the player had picked are lost by the reload. */
export function takePendingPlay(say: (text: string) => void): boolean {
    let hadPicks: string | null;
    try {
        hadPicks = sessionStorage.getItem(PENDING_KEY);
        sessionStorage.removeItem(PENDING_KEY);
    } catch {
        return false; // A page without storage can't remember a press on "Play".
    }
    if (hadPicks === 'true') say('Choose your game files again, then press Play.');
    return hadPicks === 'false';
}
