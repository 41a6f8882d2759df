// Shared by all screens before the map: sounds and the background picture.
import { clock } from '../core/clock';
import { DBManager } from '../db/DBManager';
import { BGM } from '../renderer/audio/BGM';
import { Sound } from '../renderer/audio/Sound';
import { Renderer } from '../renderer/frame/Renderer';
import { LoadingScreen } from '../renderer/screens/LoadingScreen';
import { MapScene } from '../scene/MapScene';
import { UIManager } from '../ui/window/UIManager';

/** How long the first tables may take before a bar shows their progress. For quick ones it would only flash. */
const BAR_DELAY_MS = 200;
const TITLE_MUSIC = '01.mp3';
/** The file has a Korean name, whose bytes are written here as Latin letters. */
const BUTTON_SOUND = '¹öÆ°¼Ò¸®.wav';

export const playTitleMusic = (): void => BGM.play(TITLE_MUSIC);

export const playButtonSound = (): void => void Sound.play(BUTTON_SOUND);

/** Takes all windows away and readies the loading screen for a picture. */
export function clearScreen(): void {
    UIManager.removeComponents();
    LoadingScreen.init();
    LoadingScreen.resize(Renderer.width, Renderer.height);
}

/** Removes the last map. To be called once another picture covers it. */
export function leaveScene(): void {
    Renderer.stop();
    MapScene.free();
    playTitleMusic();
}

export const showTableProgress = (loaded: number, total: number): void =>
    LoadingScreen.setPercent(Math.floor((loaded / total) * 100));

/**
 * Loads the first stage of the database. Meanwhile, `showPicture` covers the screen with a picture and a progress bar.
 */
export function loadFirstTables(showPicture: (done: () => void) => void, onReady: () => void): void {
    const whenLoaded = new Promise<void>((resolve) => {
        DBManager.onReady = resolve;
    });
    const startedAt = clock.now();
    DBManager.onProgress = (loaded, total) => {
        if (clock.now() - startedAt > BAR_DELAY_MS) showTableProgress(loaded, total);
    };
    clearScreen();
    const whenShown = new Promise<void>(showPicture);
    DBManager.init();
    void Promise.all([whenLoaded, whenShown]).then(() => {
        // The second stage loads while the player types, when no bar is visible.
        DBManager.onProgress = undefined;
        onReady();
    });
}
