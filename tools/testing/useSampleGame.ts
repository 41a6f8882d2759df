import { afterEach, beforeAll, vi } from 'vitest';
import { cdp, page } from 'vitest/browser';
import { preventUnseenFlings } from '../../src/controls/touch/preventUnseenFlings';
import { Client } from '../../src/core/files/Client';
import { Thread } from '../../src/core/files/Thread';
import { MouseState } from '../../src/core/input/MouseState';
import { trackInput } from '../../src/core/input/trackInput';
import { ConfigStore } from '../../src/core/state/ConfigStore';
import { PACKETVER } from '../../src/core/state/PACKETVER';
import { spans } from '../../src/core/state/spans';
import { DBManager } from '../../src/db/DBManager';
import { nameInSession } from '../../src/player/nameInSession';
import { Renderer } from '../../src/renderer/frame/Renderer';
import type { GUIComponent } from '../../src/ui/window/GUIComponent';
import { startPageLayer } from '../../src/ui/window/startPageLayer';
import { UIManager } from '../../src/ui/window/UIManager';
import { RealInput } from './RealInput';

const DEFAULT_DATE = 20_250_716;
const DESKTOP = [1024, 700] as const;
/**
 * How long a screenshot waits for pictures. They are requested when first drawn, and no event tells when all have
 * arrived.
 */
const PICTURES_MS = 1000;

export interface SampleGameOptions {
    /** The client date that each test begins with. */
    readonly date?: number;
    /** Entries of the configuration, set before the tables load. */
    readonly config?: Readonly<Record<string, unknown>>;
    /** Starts the renderer, without which no sprite loads. */
    readonly sprites?: boolean;
}

/** The browser's real mouse and fingers. */
export const input = new RealInput(cdp());

export function centerOf(element: Element): { x: number; y: number } {
    const { left, top, width, height } = element.getBoundingClientRect();
    return { x: left + width / 2, y: top + height / 2 };
}

export function tap(element: Element): Promise<void> {
    return input.tap(centerOf(element));
}

/** Changes the size of the page, as turning a phone does. */
export async function setScreen(width: number, height: number): Promise<void> {
    await page.viewport(width, height);
    while (window.innerWidth !== width || window.innerHeight !== height) await new Promise(requestAnimationFrame);
    Object.assign(MouseState.screen, { width, height });
    Object.assign(Renderer, { width, height });
    UIManager.fixResizeOverflow(width, height);
}

/** Saves a picture of a window, else of the page, when the run names a folder for them in VITE_SHOTS. */
export async function takeShot(name: string, shown?: Pick<GUIComponent, '_host'>): Promise<void> {
    const folder = import.meta.env.VITE_SHOTS;
    if (!folder) return;
    await new Promise((resolve) => setTimeout(resolve, PICTURES_MS));
    await page.screenshot({ path: `${folder}/${name}.png`, element: shown?._host });
}

async function loadSampleGame(): Promise<void> {
    await new Promise<void>((resolve) => {
        Thread.hook('THREAD_READY', () => resolve());
        Thread.init();
    });
    await new Promise<void>((resolve, reject) => {
        Client.onFilesLoaded = () => resolve();
        Client.init([]).catch(reject);
    });
    await new Promise<void>((resolve) => {
        DBManager.onReady = resolve;
        DBManager.init();
    });
    await DBManager.lazyInit();
    while (!DBManager.isLoaded) await new Promise(requestAnimationFrame);
}

/**
 * For the top of a browser test of windows: the sample game's pictures, messages and tables on a desktop screen. After
 * each test the windows are removed, and storage, screen and client date are as they were.
 */
export function useSampleGame({ date = DEFAULT_DATE, config = {}, sprites = false }: SampleGameOptions = {}): void {
    beforeAll(async () => {
        localStorage.clear();
        for (const [key, value] of Object.entries({ packetver: date, loadLua: true, ...config })) {
            ConfigStore.set(key, value);
        }
        nameInSession();
        startPageLayer();
        await setScreen(...DESKTOP);
        if (sprites) Renderer.init();
        // The log is muted, because the long list of tables that the sample game lacks would hide the reports of a
        // test.
        const muted = (['log', 'warn'] as const).map((level) => vi.spyOn(console, level).mockImplementation(() => {}));
        await loadSampleGame();
        for (const spy of muted) spy.mockRestore();
        return trackInput();
    });

    beforeAll(preventUnseenFlings);

    afterEach(async () => {
        await input.liftFingers();
        UIManager.removeComponents();
        spans.stay.end();
        localStorage.clear();
        PACKETVER.value = date;
        await setScreen(...DESKTOP);
    });
}
