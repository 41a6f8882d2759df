import { MapControl } from '../controls/map/MapControl';
import { Client } from '../core/files/Client';
import { Thread } from '../core/files/Thread';
import { ConfigStore } from '../core/state/ConfigStore';
import { Session } from '../core/state/Session';
import { DBManager } from '../db/DBManager';
import { findGameNames } from '../db/stages/findGameNames';
import { Entity } from '../entities/Entity';
import { setStage } from '../launcher/BuildRecord';
import { getPageElement } from '../launcher/getPageElement';
import { LoadingPage } from '../launcher/LoadingPage';
import { DAMAGED_UPDATE, REPAIR_ADVICE } from '../launcher/patcher/repairAdvice';
import { AudioPreferences } from '../preferences/AudioPreferences';
import { GraphicsPreferences } from '../preferences/GraphicsPreferences';
import { BGM } from '../renderer/audio/BGM';
import { Renderer } from '../renderer/frame/Renderer';
import { WalkGrid } from '../renderer/map/grid/WalkGrid';
import { MapScene } from '../scene/MapScene';
import { TrainingField } from './TrainingField';
import { wireFieldControls } from './wireFieldControls';

const MAP = 'new_1-1.rsw';
/** Number of frames in which the game's loading screen gives way to the first picture of the map. */
const FRAMES_TO_CLEAR = 5;

declare global {
    /** The state of the training field, for tests and tools outside the game. */
    var mobileWorld: { snapshot(): ReturnType<typeof takeSnapshot> } | undefined;
}

function startFileWorker(): Promise<void> {
    Thread.hook('THREAD_ERROR', (error) => console.warn('Asset:', error));
    Thread.hook('PATCH_DAMAGED', () => tellMissingFiles(DAMAGED_UPDATE));
    return Thread.init();
}

/** Shows on the start page which files are missing, for a player who wonders why the world looks different. */
function tellMissingFiles(text: string): void {
    getPageElement('file-status').textContent = text;
}

/** Opens the game's files. No archive is needed, because the map may come from the files that ship with the app. */
function openGameFiles(): Promise<void> {
    const chosen = globalThis.mobileDpkFiles ?? [];
    return new Promise((resolve, reject) => {
        Client.onFilesLoaded = (opened, error) => {
            const counts = `Only ${opened ?? 0} of ${chosen.length} chosen files could be opened.`;
            if (error) tellMissingFiles(`${error}. ${REPAIR_ADVICE}`);
            else if (opened !== chosen.length) tellMissingFiles(`${counts} Restart the app to choose again.`);
            resolve();
        };
        Client.init(chosen).catch(reject);
    });
}

function loadGameTables(): Promise<void> {
    return new Promise((resolve) => {
        DBManager.onReady = resolve;
        DBManager.onProgress = (done, total) =>
            LoadingPage.setDetail(`Loading game tables · ${Math.round((done / total) * 100)}%`);
        DBManager.init();
    });
}

function takeSnapshot() {
    const { position, action, files, walk } = TrainingField.player!;
    return {
        map: MapScene.currentMap,
        position: [...position],
        action,
        body: files.body,
        head: files.head,
        walking: walk.total > 0,
        width: WalkGrid.width,
        height: WalkGrid.height,
    };
}

/**
 * Turns off the fades of the game's loading screen, which the page's own one covers. Returns a function that turns them
 * on again.
 */
function skipFades(): () => void {
    const fadeMs = ConfigStore.get('transitionDuration', 0);
    ConfigStore.set('transitionDuration', 1);
    return () => ConfigStore.set('transitionDuration', fadeMs);
}

function afterFrames(count: number, task: () => void): void {
    if (count === 0) task();
    else requestAnimationFrame(() => afterFrames(count - 1, task));
}

function onFieldLoaded(): void {
    BGM.stop();
    TrainingField.enter();
    MapControl.init();
    MapControl.onRequestWalk = TrainingField.walkToPointer;
    afterFrames(FRAMES_TO_CLEAR, LoadingPage.hide);
    getPageElement('field-ui').hidden = false;
    setStage('world');
    globalThis.mobileWorld = { snapshot: takeSnapshot };
    findGameNames();
}

function onMapError(reason: string): boolean {
    LoadingPage.fail('Could not load this map', `Choose other game files, or try again. (${reason})`);
    return true;
}

/** Starts or stops drawing the field. It stops while the start page covers it. */
export function showWorld(isShown: boolean): void {
    if (isShown) Renderer.render(MapScene.onRender);
    else Renderer.stop();
}

/** Starts the offline training field, once in a page's life; it is ready when its map has loaded. */
export async function startWorld(): Promise<void> {
    // Modules that read the player's entity must find one from the start.
    Session.Entity = new Entity();
    // These settings are not saved, so they hold for this run only.
    AudioPreferences.BGM.play = AudioPreferences.Sound.play = false;
    Object.assign(GraphicsPreferences, { occluderFade: 'alpha', occluderFadeOpacity: 0.12 });
    const isWorkerReady = startFileWorker();
    Renderer.init(); // takes about as long as the worker does
    await isWorkerReady;
    await openGameFiles();
    await loadGameTables();
    Thread.send('CLIENT_FILES_ALIAS', DBManager.mapalias);
    const restoreFades = skipFades();
    MapScene.onLoad = () => {
        onFieldLoaded();
        queueMicrotask(restoreFades); // The map scene ends its loading screen right after this.
    };
    MapScene.onError = onMapError;
    MapScene.setMap(MAP);
    wireFieldControls();
}
