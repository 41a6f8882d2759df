import { vec3 } from 'gl-matrix';
import { beforeEach, expect, test, vi } from 'vitest';
import { clock } from '../../core/clock';
import { KeyState } from '../../core/input/KeyState';
import { MouseState } from '../../core/input/MouseState';
import { ConfigStore } from '../../core/state/ConfigStore';
import { Session } from '../../core/state/Session';
import { LoadedTables } from '../../db/state/LoadedTables';
import { CameraPreferences } from '../../preferences/CameraPreferences';
import { Renderer } from '../frame/Renderer';
import { TickTimers } from '../frame/TickTimers';
import { mapState } from '../map/mapState';
import { Camera } from './Camera';

const FRAME_MS = 1000 / 60;
const player = { GID: 1, position: [50, 60, 4], hideEntity: false };
let now = 0;
vi.spyOn(clock, 'now').mockImplementation(() => now);
vi.spyOn(Renderer, 'resize').mockImplementation(() => {});
LoadedTables.MapTable.house = { indoor: true };

/** Enters a map as the map engine does. */
async function enter(currentMap: string, settings: Record<string, unknown> = {}): Promise<void> {
    for (const key of ['ThirdPersonCamera', 'FirstPersonCamera']) ConfigStore.set(key, settings[key] ?? false);
    ConfigStore.set('CameraMaxZoomOut', settings.CameraMaxZoomOut ?? 5);
    Camera.setTarget(player);
    Camera.init();
    mapState.currentMap = currentMap;
    await Promise.resolve();
}

function drawFrames(count: number): void {
    for (let i = 0; i < count; i++) {
        now += FRAME_MS;
        Camera.update(now);
    }
}

function drag(toX: number, toY: number): void {
    MouseState.screen.x = toX;
    MouseState.screen.y = toY;
    drawFrames(1);
}

function press(x: number, y: number): void {
    MouseState.screen.x = x;
    MouseState.screen.y = y;
    Camera.rotate(true);
}

beforeEach(async () => {
    now += 100_000;
    Session.GID++;
    Object.assign(MouseState.screen, { x: 0, y: 0, width: 1000, height: 500 });
    KeyState.SHIFT = KeyState.CTRL = false;
    Camera.rotate(false);
    Session.Entity = player;
    Object.assign(CameraPreferences, { smooth: true, save: () => {} });
    TickTimers.process(now);
    Object.assign(CameraPreferences, { zoom: 125, indoorZoom: undefined });
    await enter('field');
});

const zooms = [
    { map: 'field', settings: {}, closest: 65, farthest: 325 },
    { map: 'field', settings: { CameraMaxZoomOut: 8 }, closest: 65, farthest: 520 },
    { map: 'house', settings: { CameraMaxZoomOut: 8 }, closest: 65, farthest: 162.5 },
    { map: 'field', settings: { ThirdPersonCamera: true }, closest: 13, farthest: 325 },
    { map: 'field', settings: { FirstPersonCamera: true }, closest: 0, farthest: 325 },
];
for (const { map, settings, closest, farthest } of zooms) {
    test(`zooms from ${closest} to ${farthest} on "${map}" with ${JSON.stringify(settings)}`, async () => {
        await enter(map, settings);
        Camera.setZoom(1);
        expect(Camera.zoomFinal).toBe(140);
        for (let step = 0; step < 200; step++) Camera.setZoom(1);
        expect(Camera.zoomFinal).toBe(farthest);
        for (let step = 0; step < 200; step++) Camera.setZoom(-1);
        expect(Camera.zoomFinal).toBeCloseTo(closest);
        Camera.clampZoomFinal();
        expect(Camera.zoomFinal).toBe(100);
    });
}

test('the view changes with the zoom, and the character is hidden in first person', async () => {
    await enter('field', { ThirdPersonCamera: true, FirstPersonCamera: true });
    const look = async (zoom: number) => {
        Camera.zoomFinal = zoom;
        Camera.updateState();
        await Promise.resolve();
        return [Camera.state, Renderer.vFov, player.hideEntity];
    };
    expect(await look(64)).toEqual([Camera.states.third_person, 30, false]);
    expect(await look(0)).toEqual([Camera.states.first_person, 50, true]);
    expect(await look(65)).toEqual([Camera.states.isometric, 15, false]);
});

test('the followed character is in the middle of the picture, and the zoom is its distance', () => {
    drawFrames(300);
    const [x, y, z] = vec3.transformMat4(vec3.create(), [50.5, -4, 60.5], Camera.modelView);
    expect(x).toBeCloseTo(0, 3);
    expect(y).toBeCloseTo(0, 3);
    expect(z).toBeCloseTo(-125 / 2, 3);
    expect(Array.from(Camera.focus)).toEqual([50.5, -4, 60.5]);
    expect(Camera.getLatitude()).toBeCloseTo(50, 3);
});

test('a drag turns the view, with Shift it tilts and with Ctrl it zooms, within the limits', () => {
    press(500, 250);
    drag(600, 250);
    expect(Camera.angleFinal).toEqual([230, -72]);
    KeyState.SHIFT = true;
    drag(600, 260);
    expect(Camera.angleFinal[0]).toBe(236);
    drag(600, 500);
    expect(Camera.angleFinal[0]).toBe(270);
    KeyState.SHIFT = false;
    KeyState.CTRL = true;
    drag(600, 490);
    expect(Camera.zoomFinal).toBe(140);
});

test('a turn of more than half a circle takes the shorter way', () => {
    const turnTo = (angle: number, goal: number) => {
        Camera.angle[1] = angle;
        Camera.angleFinal[1] = goal;
        Camera.processMouseAction();
        return [Camera.angle[1], Camera.angleFinal[1]];
    };
    press(0, 0);
    expect(turnTo(-200, -190)).toEqual([160, 170]);
    expect(turnTo(-200, -100)).toEqual([-200, -100]);
    expect(turnTo(200, 190)).toEqual([-160, -170]);
});

test('after a swipe of a full circle and a delayed frame, the view does not spin', () => {
    press(0, 0);
    drag(-500, 0);
    now += 1000;
    drag(-500, 0);
    Camera.rotate(false);
    const seen = new Set<number>();
    for (let frame = 0; frame < 60; frame++) {
        drawFrames(1);
        seen.add(Math.round(Math.cos((Camera.angle[1] * Math.PI) / 180) * 100));
    }
    expect([...seen]).toEqual([100]);
});

test('a warp within the map keeps the view, and another character resets it', async () => {
    Camera.setZoom(3);
    Camera.angleFinal = [240, 60];
    drawFrames(300);
    await enter('field');
    expect([Camera.zoomFinal, ...Camera.angleFinal, Math.round(Camera.angle[1])]).toEqual([170, 240, 60, 60]);
    Session.GID++;
    await enter('field');
    expect(Camera.angleFinal).toEqual([230, 0]);
});

test('another map is seen from the saved distance, a warp within it in the first person', async () => {
    const settings = { FirstPersonCamera: true };
    await enter('field', settings);
    Camera.setZoom(-20);
    Session.Entity = { ...player };
    await enter('field', settings);
    expect([Camera.state, Renderer.vFov, Session.Entity]).toMatchObject([2, 50, { hideEntity: true }]);
    await enter('house', settings);
    await Promise.resolve();
    expect([Camera.state, Renderer.vFov, Session.Entity]).toMatchObject([0, 15, { hideEntity: false }]);
});

test('a double press resets the rotation, with Ctrl the zoom and with Shift also the tilt', () => {
    const pressTwice = () => {
        Camera.angleFinal = [250, 90];
        Camera.zoomFinal = 200;
        now += 1000;
        press(10, 10);
        now += 400;
        press(15, 5);
        return [...Camera.angleFinal, Camera.zoomFinal];
    };
    expect(pressTwice()).toEqual([250, 0, 200]);
    KeyState.CTRL = true;
    expect(pressTwice()).toEqual([250, 90, 125]);
    KeyState.SHIFT = true;
    expect(pressTwice()).toEqual([230, 90, 125]);
    now += 1000;
    Camera.zoomFinal = 200;
    press(15, 5);
    expect(Camera.zoomFinal).toBe(200);
});

test('the last zoom is stored, separately for indoor maps', async () => {
    Camera.setZoom(1);
    Camera.setZoom(1);
    TickTimers.process(now + 3000);
    expect(CameraPreferences).toMatchObject({ zoom: 155, indoorZoom: undefined });
    await enter('house');
    expect(Camera.angleFinal).toEqual([230, -40]);
    Camera.setZoom(-1);
    TickTimers.process(now + 10_000);
    expect(CameraPreferences).toMatchObject({ zoom: 155, indoorZoom: 110 });
    await enter('field');
    expect(Camera.zoomFinal).toBe(155);
});

test('earthquakes shake the view for their time, and then it is back in its place', () => {
    drawFrames(300);
    const rest = Array.from(Camera.modelView);
    const isStill = () => Array.from(Camera.modelView).every((value, i) => Math.abs(value - rest[i]) < 0.001);
    Camera.setQuake(now + 100, 0);
    Camera.setQuake(now + 100, 50);
    drawFrames(3);
    expect(isStill()).toBe(true);
    drawFrames(6);
    expect(isStill()).toBe(false);
    drawFrames(10);
    expect(Camera.quakes.length).toBe(1);
    drawFrames(300);
    expect(Camera.quakes.length).toBe(0);
    expect(isStill()).toBe(true);
});
