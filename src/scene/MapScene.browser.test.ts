import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { buildMap } from '../../tools/sample-game/art/land/buildMap';
import { GLADE } from '../../tools/sample-game/art/land/groundPlans';
import { gr2Files } from '../../tools/sample-game/gr2/gr2Files';
import { writeDpk } from '../../tools/sample-game/writers/writeDpk';
import { countObjects } from '../../tools/testing/createTestView';
import { Client } from '../core/files/Client';
import { Thread } from '../core/files/Thread';
import { MouseState } from '../core/input/MouseState';
import { ConfigStore } from '../core/state/ConfigStore';
import { Session } from '../core/state/Session';
import { spans } from '../core/state/spans';
import { LoadedTables } from '../db/state/LoadedTables';
import { EFST_IDs } from '../db/tables/skills/EFST_IDs';
import { EffectIds } from '../db/tables/skills/EffectIds';
import { Entity } from '../entities/Entity';
import { EntityManager } from '../entities/EntityManager';
import { ObjectTypes } from '../entities/entityTypes';
import { GR2ModelRenderer } from '../entities/gr2/GR2ModelRenderer';
import { MapPreferences } from '../preferences/MapPreferences';
import { Camera } from '../renderer/camera/Camera';
import { Renderer } from '../renderer/frame/Renderer';
import { WalkGrid } from '../renderer/map/grid/WalkGrid';
import { RainWeather } from '../renderer/map/weather/rain/RainWeather';
import { WeatherEffects } from '../renderer/map/weather/WeatherEffects';
import { LoadingScreen } from '../renderer/screens/LoadingScreen';
import { GUIComponent } from '../ui/window/GUIComponent';
import { MouseMode } from '../ui/window/windowTypes';
import { MapScene } from './MapScene';
import { SignboardManager } from './SignboardManager';

const MEADOW_MAP = 'new_zone01.gat';
const GLADE_MAP = 'new_zone02.gat';
const SCREEN = { width: 400, height: 300 };
const PATH = [48, 52] as const;
const POND = [25, 50] as const;
const HUT = [56, 62] as const;
const WINDMILL = [65, 33] as const;
const TREASURE_BOX = 'data/model/3dmob/treasurebox_2.gr2';
/** A raw cell type of the map's files. */
const BLOCKED = 1;

/** Time for tests that wait for frames, because software drawing is slow on a busy machine. */
const PATIENCE = { timeout: 30_000 };

type Color = number[];

const player = { GID: 1, position: [0, 0, 0] };
const onLoad = vi.fn(() => {
    Session.Entity = player;
    Camera.setTarget(player);
    Camera.init();
});
let countAlive: () => number;

beforeAll(async () => {
    vi.spyOn(console, 'log').mockImplementation(() => {});
    vi.spyOn(console, 'info').mockImplementation(() => {});
    await page.viewport(SCREEN.width, SCREEN.height);
    ConfigStore.set('transitionDuration', 1);
    const fog = { near: 0, far: 0.001, factor: 1, color: [1, 0, 1] };
    LoadedTables.MapTable['new_zone01.rsw'] = { fog };
    MapPreferences.fog = false;
    const ready = new Promise<void>((resolve) => Thread.hook('THREAD_READY', () => resolve()));
    Thread.init();
    await ready;
    const opened = new Promise((resolve) => {
        Client.onFilesLoaded = resolve;
    });
    await Client.init([new File([writeDpk(new Map([...buildMap(GLADE), ...gr2Files()]))], 'data.dpk')]);
    expect(await opened).toBe(1);
    Renderer.init();
    countAlive = countObjects(Renderer.gl!);
    LoadingScreen.init();
    MapScene.onLoad = onLoad;
});

afterEach(() => {
    WeatherEffects.clean();
    MapPreferences.fog = false;
});

afterAll(() => {
    MapScene.cancelLoad();
    MapScene.free();
    Renderer.stop();
    vi.restoreAllMocks();
});

/** Shows a map, and waits until the loading screen is gone. */
async function enter(name: string): Promise<void> {
    onLoad.mockClear();
    MapScene.setMap(name);
    await expect.poll(() => onLoad.mock.calls.length, PATIENCE).toBe(1);
    await expect.poll(() => MouseState.intersect, PATIENCE).toBe(true);
}

function stand([x, y]: readonly [number, number]): void {
    player.position = [x, y, WalkGrid.getCellHeight(x, y)];
    Camera.init();
}

/** The mean colour of a square of the screen, given by its middle as parts of the screen's sides. */
function colorAt(x: number, y: number, side = 6): Color {
    const gl = Renderer.gl!;
    const pixels = new Uint8Array(side * side * 4);
    const left = Math.round(gl.drawingBufferWidth * x - side / 2);
    const bottom = Math.round(gl.drawingBufferHeight * (1 - y) - side / 2);
    gl.readPixels(left, bottom, side, side, gl.RGBA, gl.UNSIGNED_BYTE, pixels);
    const sum = [0, 0, 0];
    pixels.forEach((value, i) => {
        if (i % 4 < 3) sum[i % 4] += value;
    });
    return sum.map((value) => Math.round(value / side ** 2));
}

/** Runs all hundred steps of nightfall or daybreak at once. On a busy machine, their timer would take long. */
function changeNight(isNight: boolean): void {
    vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
    WeatherEffects.setNight(isNight);
    vi.runAllTimers();
    vi.useRealTimers();
}

const middle = () => colorAt(0.5, 0.5);
const isSand = ([red, green, blue]: Color) => red > green && green > blue && red > 150;
const isWater = ([red, green, blue]: Color) => blue > red && green > red && blue > 100;
const isRoof = ([red, green, blue]: Color) => red > 1.4 * green && red > 1.4 * blue;

test('the map is drawn with ground, water, models, fog, night, rain and the ailments of the character', async () => {
    await enter(MEADOW_MAP);
    expect(Renderer.gl!.getError()).toBe(0);
    for (const [place, isRight] of [
        [PATH, isSand],
        [POND, isWater],
        [HUT, isRoof],
    ] as const) {
        stand(place);
        await expect.poll(() => isRight(middle()), { ...PATIENCE, message: String(place) }).toBe(true);
    }
    stand(WINDMILL);
    const sails = new Set<string>();
    await expect.poll(() => sails.add(colorAt(0.5, 0.4, 40).join()).size, PATIENCE).toBeGreaterThan(4);

    stand(PATH);
    await expect.poll(() => isSand(middle()), PATIENCE).toBe(true);
    MapPreferences.fog = true;
    await expect.poll(middle, PATIENCE).toEqual([255, 0, 255]);
    MapPreferences.fog = false;
    await expect.poll(() => isSand(middle()), PATIENCE).toBe(true);

    const [day, corner] = [middle(), colorAt(0.05, 0.05)];
    WeatherEffects.parseStatus(EFST_IDs.HEALTHSTATE_BLIND);
    await expect.poll(() => Math.max(...colorAt(0.05, 0.05)), PATIENCE).toBeLessThan(Math.max(...corner) / 2);
    // The canvas is antialiased and the texture that a filter reads is not, so the edges of triangles differ a little.
    expect(Math.max(...middle().map((value, i) => Math.abs(value - day[i])))).toBeLessThanOrEqual(1);
    WeatherEffects.cleanStatusEffect(EFST_IDs.HEALTHSTATE_BLIND);
    WeatherEffects.parseStatus(EFST_IDs.HEALTHSTATE_POISON);
    await expect
        .poll(middle, PATIENCE)
        .toEqual(day.map((value, i) => expect.closeTo(value * 0.85 + [19, 0, 19][i], -1)));
    WeatherEffects.clean();

    RainWeather.startOrRestart({ Inst: { effectID: EffectIds.EF_RAIN }, Init: {} });
    await expect.poll(middle, PATIENCE).toEqual(day.map((value) => expect.closeTo(value * 0.86 + 24, -1)));

    changeNight(true);
    await expect.poll(() => middle()[0], PATIENCE).toBeLessThan(day[0] * 0.8);
    changeNight(false);
    await expect.poll(() => middle()[0], PATIENCE).toBeGreaterThan(day[0] * 0.9);
}, 90_000);

test('signs stand over their cells, and only a caption takes the pointer', async () => {
    await enter(MEADOW_MAP);
    stand(PATH);
    const record = { icon_location: 'sign.bmp', description: '<b>Tools', mapname: 'new_zone01' } as const;
    for (const type of [1, 2]) SignboardManager.add(...PATH, { ...record, type, x: 0, y: 0, height: 0, color: null });
    const [icon, title] = document.querySelectorAll<HTMLElement>('#EntitySignboard');
    // The icon hangs 120 sprite pixels above the middle of the screen, and the title 140.
    await expect.poll(() => Number.parseInt(icon.style.left, 10), PATIENCE).toBe(SCREEN.width / 2 - 15);
    expect(Number.parseInt(title.style.left, 10)).toBe(SCREEN.width / 2 - 70);
    const lifts = [icon, title].map(({ style }) => SCREEN.height / 2 - Number.parseInt(style.top, 10));
    expect(lifts[1] / lifts[0]).toBeCloseTo(140 / 120, 1);
    expect(title.shadowRoot?.querySelector('.title')?.textContent).toBe('<b>Tools');

    const onPress = vi.fn();
    document.body.addEventListener('mousedown', onPress);
    title.shadowRoot
        ?.querySelector('button')
        ?.dispatchEvent(new MouseEvent('mousedown', { bubbles: true, composed: true, cancelable: true }));
    document.body.removeEventListener('mousedown', onPress);
    expect(onPress).not.toHaveBeenCalled();

    // Entering the map again also adds its signs again, so the old ones must be gone.
    await enter(MEADOW_MAP.replace('.gat', '.rsw'));
    expect(document.querySelectorAll('#EntitySignboard')).toHaveLength(0);
});

test('of several maps that are requested while one is loading, only the last one is shown', async () => {
    const shown: string[] = [];
    onLoad.mockImplementation(() => shown.push(MapScene.currentMap));
    MapScene.setMap(GLADE_MAP);
    MapScene.setMap('new_zone09.gat');
    MapScene.setMap(MEADOW_MAP);
    await expect.poll(() => shown, PATIENCE).toEqual([MEADOW_MAP]);
    MapScene.setMap('new_zone09.gat');
    MapScene.setMap(`0011@${GLADE_MAP}`);
    MapScene.setMap(`001#${GLADE_MAP}`);
    await expect.poll(() => shown, PATIENCE).toEqual([MEADOW_MAP, GLADE_MAP]);
    expect([WalkGrid.width, MapScene.fog.exist]).toEqual([GLADE.side * 2, false]);
});

test('a player who leaves during a move within the map is not brought back to it', async () => {
    await enter(MEADOW_MAP);
    onLoad.mockClear();
    const fade = LoadingScreen.remove.bind(LoadingScreen);
    const faded = new Promise<void>((resolve) => {
        vi.spyOn(LoadingScreen, 'remove').mockImplementationOnce((onEnd) =>
            fade(() => {
                onEnd?.();
                resolve();
            }),
        );
    });
    MapScene.setMap(MEADOW_MAP);
    spans.map.end();
    await faded;
    expect([onLoad.mock.calls.length, MouseState.intersect]).toEqual([0, false]);
});

test('a map that the player has left while its tables were loaded is not requested', async () => {
    await enter(MEADOW_MAP);
    const prepare = vi.spyOn(MapScene, 'prepareLoad').mockReturnValueOnce();
    MapScene.setMap(GLADE_MAP);
    await expect.poll(() => prepare.mock.calls.length, PATIENCE).toBe(1);
    MapScene.cancelLoad();
    const send = vi.spyOn(Thread, 'send');
    prepare.mock.calls[0][0]();
    expect(send).not.toHaveBeenCalled();
    for (const spy of [prepare, send]) spy.mockRestore();
});

test('after a map that could not be loaded, the next one is loaded only once the load was cancelled', async () => {
    await enter(MEADOW_MAP);
    const onError = vi.spyOn(MapScene, 'onError').mockReturnValue(true);
    vi.spyOn(console, 'error').mockImplementation(() => {});
    MapScene.setMap('gone.gat');
    await expect.poll(() => onError.mock.calls.length, PATIENCE).toBe(1);
    expect(onError.mock.calls[0][0]).toContain('gone.rsw');
    expect(MapScene.loading).toBe(true);
    MapScene.cancelLoad();
    await enter(MEADOW_MAP);
});

/** Loses and restores the graphics context, as a phone does while the player looks at another app. */
async function loseContext(canReturn = () => true): Promise<void> {
    const loss = Renderer.gl!.getExtension('WEBGL_lose_context')!;
    loss.loseContext();
    await expect.poll(() => Renderer.contextLost && canReturn(), PATIENCE).toBe(true);
    loss.restoreContext();
    await expect.poll(() => Renderer.contextLost, PATIENCE).toBe(false);
}

test('a map comes back by itself after the graphics context was lost, and the game on it goes on', async () => {
    await enter(MEADOW_MAP);
    stand(POND);
    await expect.poll(() => isWater(middle()), PATIENCE).toBe(true);
    const bystander = new Entity({ GID: 7, objecttype: ObjectTypes.TYPE_NPC });
    EntityManager.add(bystander);
    WalkGrid.setCellType(...PATH, BLOCKED);
    vi.spyOn(console, 'warn').mockImplementation(() => {});
    onLoad.mockClear();

    await loseContext();
    await expect.poll(() => isWater(middle()), PATIENCE).toBe(true);
    stand(HUT);
    await expect.poll(() => isRoof(middle()), PATIENCE).toBe(true);
    expect(Renderer.gl!.getError()).toBe(0);
    expect(EntityManager.get(7)).toBe(bystander);
    expect(WalkGrid.getCellType(...PATH) & WalkGrid.TYPE.WALKABLE).toBe(0);
    expect(onLoad).not.toHaveBeenCalled();
});

test('a map is shown even if the graphics context was lost while it was loading', async () => {
    await enter(MEADOW_MAP);
    onLoad.mockClear();
    const send = vi.spyOn(Thread, 'send');
    const countRequests = () => send.mock.calls.filter(([type]) => type === 'LOAD_MAP').length;
    MapScene.setMap(GLADE_MAP);
    await expect.poll(countRequests, PATIENCE).toBe(1);
    await loseContext();
    await expect.poll(() => onLoad.mock.calls.length, PATIENCE).toBe(1);
    await expect.poll(() => MouseState.intersect, PATIENCE).toBe(true);
    expect([WalkGrid.width, countRequests()]).toEqual([GLADE.side * 2, 2]);
    stand([GLADE.side, GLADE.side]);
    await expect.poll(() => Math.max(...middle()), PATIENCE).toBeGreaterThan(50);
    expect(Renderer.gl!.getError()).toBe(0);
});

test('a map is shown even if the graphics context is lost while the loading screen disappears', async () => {
    const isBack = new Promise((resolve) => {
        const stop = MapScene.onEntering(() => {
            stop();
            resolve(loseContext(() => MouseState.intersect));
        });
    });
    MapScene.setMap(MEADOW_MAP);
    await isBack;
    stand(HUT);
    await expect.poll(() => isRoof(middle()), PATIENCE).toBe(true);
    expect(Renderer.gl!.getError()).toBe(0);
});

test('a map can be left while the graphics context is away, and its 3D models take nothing with them', async () => {
    await enter(MEADOW_MAP);
    stand(PATH);
    const { model } = GR2ModelRenderer.spawn(TREASURE_BOX, { pos: [...PATH] });
    await expect.poll(() => model.glReady, PATIENCE).toBe(true);
    onLoad.mockClear();
    await loseContext(() => {
        MapScene.setMap(GLADE_MAP);
        return true;
    });
    await expect.poll(() => onLoad.mock.calls.length, PATIENCE).toBe(1);
    await expect.poll(() => MouseState.intersect, PATIENCE).toBe(true);
    expect(Renderer.gl!.getError()).toBe(0);
});

test('a question that has opened while the map was loading keeps the pointer from the map', async () => {
    const question = Object.assign(new GUIComponent('Question'), { mouseMode: MouseMode.FREEZE });
    const hasPointer = new Promise((resolve) => {
        const stop = MapScene.onUncovered(() => {
            stop();
            resolve(MouseState.intersect);
        });
    });
    MapScene.setMap(MEADOW_MAP);
    question.append();
    expect(await hasPointer).toBe(false);
    question.remove();
    expect(MouseState.intersect).toBe(true);
});

test('maps that were left keep nothing alive on the graphics device', async () => {
    await enter(GLADE_MAP);
    await enter(MEADOW_MAP);
    stand(POND);
    await expect.poll(() => isWater(middle()), PATIENCE).toBe(true);
    const alive = countAlive();
    for (let i = 0; i < 20; i++) await enter(i % 2 ? MEADOW_MAP : GLADE_MAP);
    await expect.poll(() => isWater(middle()), PATIENCE).toBe(true);
    // A texture may have arrived after the first count, so a small difference is allowed. If each map left something
    // behind, it would be ten times as much.
    await expect.poll(countAlive, PATIENCE).toBeLessThan(alive + 10);
}, 120_000);
