import { errorText } from '../core/errorText';
import { loadCode } from '../core/loadCode';
import { setStage } from './BuildRecord';
import { getPageElement } from './getPageElement';
import { LoadingPage } from './LoadingPage';
import { takeSavedArchives } from './takeSavedArchives';

const NO_WEBGL = 'The game draws with WebGL 2, which this browser does not offer. An update may bring it.';

let showWorld: ((isShown: boolean) => void) | undefined;

const importGame = () => Promise.all([import('./prepareGame'), import('../offline/startWorld')]);

const hasWebGL2 = () => document.createElement('canvas').getContext('webgl2') !== null;

/** Why a game could not start, for the player. The check of the platform throws its message as markup. */
export function describeStartFailure(error: unknown): string {
    if (!hasWebGL2()) return NO_WEBGL;
    if (typeof error !== 'string') return errorText(error);
    return new DOMParser().parseFromString(error, 'text/html').body.textContent ?? error;
}

export const hasStartedField = (): boolean => showWorld !== undefined;

/** Locks the choice of archives, because the file worker keeps the files with which it was started. */
function fixChosenFiles(): void {
    getPageElement('archives').closest('label')!.hidden = true;
    getPageElement('file-status').textContent = 'Game files loaded. Restart the app to choose others.';
}

async function start(): Promise<void> {
    LoadingPage.show();
    fixChosenFiles();
    try {
        await takeSavedArchives();
        const [{ prepareGame }, world] = await loadCode(importGame);
        prepareGame();
        await world.startWorld();
        showWorld = world.showWorld;
    } catch (error) {
        console.error(error);
        LoadingPage.fail('Could not start the game', describeStartFailure(error));
    }
}

/**
 * Loads the game's code while the player still looks at the start page. If this fails, the player is told when the
 * offline field starts.
 */
export function preloadGame(): void {
    importGame().catch(() => {});
}

/** Starts the offline field, or returns to it if it was left before. */
export async function enterTrainingGrounds(): Promise<void> {
    getPageElement('launcher').hidden = true;
    if (!showWorld) return start();
    showWorld(true);
    setStage('world');
}

/** Pauses the field and shows the start page. Returns false if the field was never started. */
export function leaveTrainingGrounds(): boolean {
    if (globalThis.mobileBuild?.stage !== 'world') return false;
    showWorld?.(false);
    return true;
}
