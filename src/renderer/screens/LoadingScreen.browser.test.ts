/*
 * Runs the loading screen with real page elements, while file loading is replaced by functions
 * that the tests call themselves. A test thus decides in which order pictures arrive or fail. The
 * tests share one `LoadingScreen` object, so it is set up again before each test and has to leave
 * the page after it. The checks read inline styles, element positions and canvas pixels.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Client } from '../../core/files/Client';
import { ConfigStore } from '../../core/state/ConfigStore';
import { PACKETVER } from '../../core/state/PACKETVER';
import { LoadingScreen } from './LoadingScreen';

/** Functions that finish the loading of a picture, with its address or, when it fails, without one. */
const loads = new Map<string, (address?: string) => void>();
const PICTURE = 'data:image/gif;base64,R0lGODlhAQABAAAAACH5BAEKAAEALAAAAAABAAEAAAICTAEAOw==';

const canvas = () => document.body.querySelector<HTMLCanvasElement>(':scope > canvas')!;
/**
 * The screen appends its background and its canvas together, so the two are neighbours. This
 * helper and the one above work only while the screen is on the page.
 */
const background = () => canvas().previousElementSibling as HTMLElement;
const setImage = (names: string | readonly string[]) =>
    new Promise<void>((done) => LoadingScreen.setImage(names, done));
const remove = () => new Promise<void>((done) => LoadingScreen.remove(done));

beforeEach(() => {
    // Fades take 40 ms instead of the default 500, which keeps the tests short.
    ConfigStore.set('transitionDuration', 40);
    vi.spyOn(console, 'log').mockImplementation(() => {});
    vi.spyOn(Client, 'loadFile').mockImplementation((name, onload, onerror) => {
        const end = (address?: string) => (address ? onload?.(address as never) : onerror?.('missing'));
        loads.set(name.slice(name.lastIndexOf('/') + 1), end);
        return undefined;
    });
    LoadingScreen.init();
    LoadingScreen.resize(1200, 900);
});
afterEach(async () => {
    await remove();
    loads.clear();
    vi.restoreAllMocks();
});

test('the first picture calls back while the page is black, and a later one when its last part has loaded', async () => {
    // No file has arrived at this point. The promise resolves through the fade, once the page is
    // black.
    await setImage('first.jpg');
    expect(loads.has('first.jpg')).toBe(true);

    const onDone = vi.fn();
    vi.spyOn(PACKETVER, 'value', 'get').mockReturnValue(20_181_114);
    LoadingScreen.setLoginBackground(onDone);
    // On a screen of 1200 by 900, each tile is about 300 pixels square, so the tile with index 6
    // is in column 2 and row 1. Rounding absorbs the height of 33.333%.
    const tiles = [...background().children].map((tile) => tile.getBoundingClientRect());
    expect(tiles.map(({ x, y }) => [Math.round(x / 300), Math.round(y / 300)])).toEqual(
        Array.from({ length: 12 }, (_, i) => [i % 4, Math.floor(i / 4)]),
    );
    loads.get('t_¹è°æ3-4.bmp')?.(PICTURE);
    expect((background().lastElementChild as HTMLElement).style.backgroundImage).toContain('data:');
    const others = [...loads].filter(([name]) => /\d-\d\.bmp$/.test(name) && name !== 't_¹è°æ3-4.bmp');
    expect(others).toHaveLength(11);
    // One tile has loaded, and the other eleven now fail one by one. A failure counts as an end
    // too, so the callback comes after the eleventh and not earlier.
    for (const [, end] of others) {
        expect(onDone).not.toHaveBeenCalled();
        end();
    }
    expect(onDone).toHaveBeenCalledOnce();
});

test('a picture that arrives after a newer one was chosen is ignored', async () => {
    await setImage('first.jpg');
    const done = setImage('second.jpg');
    loads.get('second.jpg')?.(PICTURE);
    // This answers the older request, whose number no longer matches the last one, so its address
    // must be dropped.
    loads.get('first.jpg')?.('data:,late');
    await done;
    expect(background().style.backgroundImage).toContain(PICTURE);
});

test('a picture that is set while the screen fades away keeps the screen, at its old height', async () => {
    await setImage('first.jpg');
    const heights = () => [background().style.zIndex, canvas().style.zIndex];
    const resting = heights();
    const removed = remove();
    expect(heights()).toEqual(['1008', '1009']);
    // The page isn't black yet, so this cancels the removal and puts the heights back. The fade
    // still runs on and calls back, which resolves `removed`.
    LoadingScreen.setImage('second.jpg');
    await removed;
    expect(heights()).toEqual(resting);

    // The element is kept here, because `background()` can't find it once the canvas has left the
    // page.
    const layer = background();
    await remove();
    expect(layer.isConnected).toBe(false);
});

test('replacing a fade restores the height of the screen, for the next picture and its progress bar', async () => {
    await setImage('first.jpg');
    await remove();
    // The next call replaces this fade before the page is black, so a callback given here would
    // not run.
    LoadingScreen.remove();
    await new Promise<void>((done) => LoadingScreen.setLoading(done));
    expect([background().style.zIndex, canvas().style.zIndex]).toEqual(['0', '999']);
    // The player leaves while the map loads. The next picture lies behind windows.
    LoadingScreen.setLoginBackground();
    expect(canvas().style.zIndex).toBe('1');
});

test('the progress bar grows with the percentage, keeps its place after a resize and disappears with the next picture', async () => {
    await setImage('first.jpg');
    const isBlue = (x: number) => canvas().getContext('2d')!.getImageData(x, 5, 1, 1).data.join() === BAR;
    const BAR = '66,99,165,255';
    // 37.8% of the 236 pixels inside the frame is 89.2, rounded down to 89. That fills columns 2
    // to 90.
    LoadingScreen.setPercent(37.8);
    // The bar begins two pixels from the edge and is 89 pixels long.
    const findBar = () => [canvas().offsetLeft, canvas().offsetTop, isBlue(2), isBlue(90), isBlue(91)];
    expect(findBar()).toEqual([480, 675, true, true, false]);
    // Only the styles of the canvas change, so the drawn bar survives. The new place is (600 -
    // 240) / 2 = 180 and 400 * 0.75 = 300.
    LoadingScreen.resize(600, 400);
    expect(findBar()).toEqual([180, 300, true, true, false]);
    LoadingScreen.setImage('second.jpg');
    expect(isBlue(2)).toBe(false);
});

// The first number is one below `LOGIN_TILES_DATE`, and the second equals `LOGIN_PICTURE_DATE`,
// which already belongs to the newer picture.
test.each([
    [20_181_113, 'bgi_temp.bmp'],
    [20_221_207, 't_login.jpg'],
])('a client of %i has the login background %s', (date, name) => {
    vi.spyOn(PACKETVER, 'value', 'get').mockReturnValue(date);
    expect(LoadingScreen.getLoginBackgroundName()).toBe(name);
});
