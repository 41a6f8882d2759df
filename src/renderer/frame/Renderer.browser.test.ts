import { afterAll, afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { clock } from '../../core/clock';
import { MemoryManager } from '../../core/files/MemoryManager';
import { WebGL } from '../../core/gl/WebGL';
import { MouseState } from '../../core/input/MouseState';
import { ConfigStore } from '../../core/state/ConfigStore';
import { Session } from '../../core/state/Session';
import { GraphicsPreferences } from '../../preferences/GraphicsPreferences';
import { Camera } from '../camera/Camera';
import { Cursor } from '../cursor/Cursor';
import { PostProcess } from '../postprocess/PostProcess';
import { PerfProbe } from '../probes/PerfProbe';
import { LoadingScreen } from '../screens/LoadingScreen';
import { Renderer } from './Renderer';
import { TickTimers } from './TickTimers';

/** The display's and the system's clock, which the test moves forward. */
const display = { time: 0, nextId: 1, requests: new Map<number, FrameRequestCallback>() };
const REFRESH_MS = 1000 / 60;
const EPOCH = 1_700_000_000_000;

function refresh(count = 1): void {
    for (let i = 0; i < count; i++) {
        display.time += REFRESH_MS;
        const due = [...display.requests.values()];
        display.requests.clear();
        for (const callback of due) callback(display.time);
    }
}

let calls: string[] = [];
const note = (name: string) => () => void calls.push(name);
const errors = vi.spyOn(console, 'error').mockImplementation(() => {});

beforeAll(() => {
    vi.stubGlobal('requestAnimationFrame', (callback: FrameRequestCallback) => {
        display.requests.set(display.nextId, callback);
        return display.nextId++;
    });
    vi.stubGlobal('cancelAnimationFrame', (id: number) => display.requests.delete(id));
    vi.spyOn(clock, 'frameTime').mockImplementation(() => display.time);
    vi.spyOn(clock, 'now').mockImplementation(() => EPOCH + display.time);
    ConfigStore.set('perfProbe', true);
    Renderer.preload();
    WebGL.getContext(Renderer.canvas).getExtension('WEBGL_lose_context')?.loseContext();
    Renderer.init();
    Renderer.show();
    // After this refresh, the display's rate is known.
    refresh(10);
});

afterAll(() => {
    Renderer.stop();
    vi.unstubAllGlobals();
    vi.restoreAllMocks();
});

beforeEach(() => {
    Renderer.stop();
    Renderer.frameLimit = 60;
    Renderer.render();
    refresh(2);
    calls = [];
    errors.mockClear();
});

afterEach(() => {
    Session.Playing = false;
    GraphicsPreferences.bloom = false;
});

test('a preloaded context that was lost before the game started is replaced', () => {
    expect(Renderer.gl?.isContextLost()).toBe(false);
});

test('callbacks run in order, and the list may change during a frame', () => {
    const removed = note('removed');
    const once = () => {
        calls.push('once');
        Renderer.stop(once);
        Renderer.stop(removed);
        Renderer.render(added);
    };
    const added = note('added');
    Renderer.render(once);
    Renderer.render(removed);
    Renderer.render(note('last'));
    refresh();
    expect(calls).toEqual(['once', 'last']);
    refresh();
    expect(calls).toEqual(['once', 'last', 'last', 'added']);
});

test('an error in a callback turns bloom off, and the loop continues', () => {
    vi.spyOn(console, 'warn').mockImplementationOnce(() => {});
    GraphicsPreferences.bloom = true;
    Renderer.render(() => {
        throw new Error('broken');
    });
    Renderer.render(note('next'));
    const cursor = vi.spyOn(Cursor, 'render').mockImplementation(() => {
        throw new Error('broken');
    });
    refresh(2);
    cursor.mockRestore();
    expect(calls).toEqual(['next', 'next']);
    expect(GraphicsPreferences.bloom).toBe(false);
    expect(errors).toHaveBeenCalledTimes(4);
});

test('a loop that is restarted inside a frame requests only one frame, and a stopped one requests none', () => {
    Renderer.render(() => {
        Renderer.stop();
        Renderer.render(note('restarted'));
    });
    refresh();
    expect(display.requests.size).toBe(1);
    refresh(2);
    expect(calls).toEqual(['restarted']);
    Renderer.render(() => Renderer.stop());
    refresh();
    expect(display.requests.size).toBe(0);
});

test("the server's tick grows by the time between frames, and timers run before the callbacks", () => {
    Session.serverTick = 5000;
    const before = display.time;
    TickTimers.setTimeout(note('timer'), 1);
    Renderer.render((tick) => calls.push(`${tick === EPOCH + display.time && tick === Renderer.tick}`));
    refresh(3);
    expect(calls).toEqual(['timer', 'true', 'true', 'true']);
    expect(Session.serverTick).toBeCloseTo(5000 + display.time - before, 0);

    // While a map loads, the server may tell its clock long after the last frame.
    display.time += 900;
    Session.serverTick = 9000;
    Session.ping.toldAt = clock.now();
    refresh();
    expect(Session.serverTick).toBeCloseTo(9000 + REFRESH_MS, 0);
});

test('the frame limit follows the settings while a character plays, and is at most 60 otherwise', () => {
    const limit = (fpslimit: number, isPlaying: boolean) => {
        GraphicsPreferences.fpslimit = fpslimit;
        Session.Playing = isPlaying;
        refresh();
        return Renderer.frameLimit;
    };
    expect([limit(-1, false), limit(-1, true), limit(144, true), limit(144, false)]).toEqual([60, -1, 144, 60]);
    expect([limit(30, true), limit(144, false)]).toEqual([30, 30]);
    GraphicsPreferences.fpslimit = -1;
});

test('the scene gets the new size of the window once, after half a second, at the chosen quality', async () => {
    const resizes: number[][] = [];
    const follow = (...size: number[]) => void resizes.push(size);
    const screenResize = vi.spyOn(LoadingScreen, 'resize').mockImplementation(follow);
    const stopFollowing = Renderer.onResize(follow);
    vi.stubGlobal('innerWidth', 500);
    vi.stubGlobal('innerHeight', 1000);
    vi.stubGlobal('devicePixelRatio', 2);
    ConfigStore.set('quality', 60);
    window.dispatchEvent(new Event('resize'));
    refresh(20);
    window.dispatchEvent(new Event('resize'));
    refresh(20);
    expect(resizes).toEqual([]);
    refresh(20);
    await Promise.resolve();
    expect(resizes).toEqual([
        [500, 1000],
        [500, 1000],
    ]);
    const { canvas } = Renderer;
    expect([canvas.width, canvas.height, canvas.clientWidth, canvas.clientHeight]).toEqual([600, 1200, 500, 1000]);
    expect(MouseState.screen).toMatchObject({ width: 500, height: 1000 });
    expect(Camera.projection[5] / Camera.projection[0]).toBeCloseTo(0.5);
    ConfigStore.set('quality', 100);
    screenResize.mockRestore();
    stopFollowing();
});

test('after a phone is turned, the scene fills the screen at once', () => {
    for (const size of [
        [844, 390],
        [390, 844],
    ]) {
        vi.stubGlobal('innerWidth', size[0]);
        vi.stubGlobal('innerHeight', size[1]);
        window.dispatchEvent(new Event('resize'));
        expect([Renderer.canvas.clientWidth, Renderer.canvas.clientHeight]).toEqual(size);
    }
});

test('the probe measures frames and their draw calls', () => {
    PerfProbe.reset();
    Renderer.render((_, gl) => {
        gl.drawArrays(gl.TRIANGLES, 0, 6);
        gl.drawArraysInstanced(gl.TRIANGLES, 0, 6, 4);
    });
    refresh(10);
    display.time += 40;
    refresh();
    const { frames, drawCalls, verticesPerFrame, fps, hitches, slowFrames } = PerfProbe.stats();
    expect({ frames, draws: drawCalls.avg, verticesPerFrame, fps, hitches, slowFrames }).toEqual({
        frames: 11,
        draws: 2,
        verticesPerFrame: 30,
        fps: 49.3,
        hitches: 1,
        slowFrames: 1,
    });
    expect(PerfProbe.slowFrames()).toMatchObject([{ frameMs: 56.7, draws: 2 }]);

    vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
    PerfProbe.overlay(false);
    PerfProbe.overlay(true);
    vi.advanceTimersByTime(500);
    vi.useRealTimers();
    expect(document.getElementById('woPerfOverlay')?.textContent).toBe(
        '49 fps  20.3 ms (max 57)\nwork 0.0 ms  draws 2',
    );
});

test('after a lost context, the loop continues with its callbacks and those that were added meanwhile', async () => {
    vi.spyOn(console, 'warn').mockImplementationOnce(() => {});
    const { canvas, gl } = Renderer;
    const loss = gl?.getExtension('WEBGL_lose_context');
    const next = (type: string) => new Promise((resolve) => canvas.addEventListener(type, resolve, { once: true }));
    const lost = next('webglcontextlost');
    const restored = next('webglcontextrestored');
    const picture = URL.createObjectURL(new Blob(['picture']));
    MemoryManager.set('loading01.jpg', picture);
    Renderer.render(note('kept'));
    PostProcess.validateBuffers(gl!);
    loss?.loseContext();
    // The page is resized before the browser reports the lost context.
    ConfigStore.set('quality', 50);
    Renderer.resize();
    await lost;
    expect(document.body.textContent).toContain('Graphics Context Lost');
    Renderer.render(note('added'));
    refresh(3);
    expect(calls).toEqual([]);
    // The browser refuses to restore a context while it is still reporting the loss.
    setTimeout(() => loss?.restoreContext());
    await restored;
    expect(document.body.textContent).not.toContain('Graphics Context Lost');
    refresh(3);
    expect(calls).toEqual(['kept', 'added', 'kept', 'added']);
    expect(gl?.isEnabled(gl.DEPTH_TEST)).toBe(true);
    expect(canvas.width).toBe(Math.floor((innerWidth * devicePixelRatio) / 2));
    expect(errors).not.toHaveBeenCalled();
    // The picture must still be there, because a window may show it only now.
    expect(await (await fetch(picture)).text()).toBe('picture');
    ConfigStore.set('quality', 100);
});
