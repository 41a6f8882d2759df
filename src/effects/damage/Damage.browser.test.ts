/*
 * Draws floating damage numbers in a real WebGL context and checks them by their pixels, by the
 * count that `Damage` reports and by mocked calls. Each test gets a canvas of its own, while
 * `Damage` and its skins are shared, so the hooks point the skins at the new context and empty the
 * list afterwards. Time enters only as the tick given to `add` and `draw`, so a test can look at a
 * moment in a number's life without waiting for it.
 */
import { mat4 } from 'gl-matrix';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { writeAct } from '../../../tools/sample-game/writers/writeAct';
import { writeSpr } from '../../../tools/sample-game/writers/writeSpr';
import { Client } from '../../core/files/Client';
import { WebGL } from '../../core/gl/WebGL';
import { PACKETVER } from '../../core/state/PACKETVER';
import { Entity } from '../../entities/Entity';
import { GraphicsPreferences } from '../../preferences/GraphicsPreferences';
import { MapPreferences } from '../../preferences/MapPreferences';
import { Sound } from '../../renderer/audio/Sound';
import { EffectBudget } from '../../renderer/frame/EffectBudget';
import { SpriteBatch } from '../../renderer/sprites/SpriteBatch';
import { SpriteRenderer } from '../../renderer/sprites/SpriteRenderer';
import { EffectManager } from '../EffectManager';
import { Damage } from './Damage';
import { toGlyphs } from './toGlyphs';

/** Side of the canvas: ten pixels for each cell, with cell 0, 0 in the middle. */
const SIDE = 300;
const VIEW = mat4.ortho(mat4.create(), -15, 15, -15, 15, -100, 100);
const FOG = { use: false, exist: false, near: 0, far: 1, color: [0, 0, 0] };
/**
 * Far above a total's life of 3000 ms: a number whose start is set to 0 must count as too old on
 * the next frame.
 */
const START = 50_000;

/**
 * Twelve frames are needed because glyph indexes run up to 11: ten digits and two suffixes. Every
 * palette entry is white, so a lit pixel shows the number's own colour.
 */
const spr = writeSpr({
    indexed: Array.from({ length: 12 }, () => ({ width: 14, height: 14, data: new Uint8Array(14 * 14).fill(1) })),
    palette: new Uint8Array(1024).fill(255),
});
const act = writeAct({ actions: [{ frames: [{ layers: [{ x: 0, y: 0, frame: 0 }] }] }] });

/**
 * Two entities may share a GID, as the monster and the player do here. Running totals are kept by
 * entity object, not by GID.
 */
const createEntity = (objecttype: number, GID = 1) => Object.assign(new Entity(), { objecttype, GID });
const monster = createEntity(Entity.TYPE_MOB);
const player = createEntity(Entity.TYPE_PC);

let gl: WebGL2RenderingContext;
const spam = vi.fn();

/** The brightest colour on the screen and how many pixels are lit. */
function draw(tick: number): { color: number[]; lit: number } {
    gl.clearColor(0, 0, 0, 1);
    gl.clear(gl.COLOR_BUFFER_BIT | gl.DEPTH_BUFFER_BIT);
    Damage.render(gl, mat4.create(), VIEW, FOG, tick);
    expect(gl.getError()).toBe(gl.NO_ERROR);
    const pixels = new Uint8Array(SIDE * SIDE * 4);
    gl.readPixels(0, 0, SIDE, SIDE, gl.RGBA, gl.UNSIGNED_BYTE, pixels);
    // The sum of red, green and blue decides which pixel is brightest. A black screen leaves this
    // at 0, 0, 0.
    let color = [0, 0, 0];
    let lit = 0;
    for (let i = 0; i < pixels.length; i += 4) {
        const pixel = [...pixels.subarray(i, i + 3)];
        const sum = pixel[0] + pixel[1] + pixel[2];
        if (sum > 0) lit++;
        if (sum > color[0] + color[1] + color[2]) color = pixel;
    }
    return { color, lit };
}

beforeEach(() => {
    const canvas = document.createElement('canvas');
    canvas.width = canvas.height = SIDE;
    gl = WebGL.getContext(canvas, { alpha: false, antialias: false, preserveDrawingBuffer: true });
    // A number fades through its alpha, which reaches the pixels only while blending is on.
    gl.enable(gl.BLEND);
    SpriteRenderer.init(gl);
    vi.spyOn(PACKETVER, 'value', 'get').mockReturnValue(20_220_821);
    vi.spyOn(Sound, 'playPosition').mockImplementation(() => {});
    // Numbers that start on the same tick would otherwise count against the budget, and the test
    // of the limit adds 97 of them.
    vi.spyOn(EffectBudget, 'allow').mockReturnValue(true);
    // Calls back before it returns, so the files are there as soon as a loader asks for them.
    vi.spyOn(Client, 'getFile').mockImplementation((name, onload) => {
        onload?.(name.endsWith('.act') ? act : spr);
        return undefined;
    });
    vi.spyOn(EffectManager, 'spam').mockImplementation(spam);
    Damage.init(gl);
    // The skins stay loaded for all tests, but each test has its own context.
    gl.canvas.dispatchEvent(new Event('webglcontextrestored'));
});
afterEach(() => {
    Damage.free();
    Object.assign(GraphicsPreferences, { damageSkin: 0, damageMotion: 0 });
    MapPreferences.miss = true;
    spam.mockClear();
    vi.restoreAllMocks();
    // Browsers keep only a limited number of contexts alive, so each test gives up its own.
    gl.getExtension('WEBGL_lose_context')?.loseContext();
});

const { HEAL, SP, COMBO, COMBO_FINAL, CRIT, DAMAGE } = Damage.TYPE;

// The rows also pin the order of the colours. A player's number gets the ENEMY bit as well, yet a
// heal stays green because HEAL is matched before ENEMY, and a COMBO turns red because ENEMY is
// matched before COMBO.
test.each([
    ['a hit on a monster is white', 12, monster, undefined, [1, 1, 1]],
    ['a hit on a player is red', 12, player, undefined, [1, 0, 0]],
    ['a heal is green', 12, player, HEAL, [0, 1, 0]],
    ['regained SP are blue', 12, player, HEAL | SP, [0.13, 0.19, 0.75]],
    ['a player under many hits sees red too', 12, player, COMBO, [1, 0, 0]],
    ['a heal of nothing is a green miss', 0, monster, HEAL, [0, 1, 0]],
])('%s', (_, amount, entity, type, color) => {
    Damage.add(amount, entity, START, undefined, type);
    const drawn = draw(START + 150).color;
    // After a tenth of its life, the number has lost a tenth of its opacity.
    for (let i = 0; i < 3; i++) expect(Math.abs(drawn[i] - color[i] * 0.9 * 255)).toBeLessThan(3);
});

test('a number shows from its tick to the end of its life', () => {
    Damage.add(5, monster, START);
    // The life is 1500 ms. At START + 1500 the number would still be in the list, and one tick
    // later it is removed.
    expect([START - 1, START + 300, START + 1501].map((tick) => draw(tick).lit > 0)).toEqual([false, true, false]);
    expect(Damage.mobileStats().numbers).toBe(0);
});

test('a critical hit has a burst behind it and an effect', () => {
    Damage.add(100, monster, START, undefined, CRIT);
    // The burst is an entry of its own in the list, added before the number.
    expect(Damage.mobileStats().numbers).toBe(2);
    expect(spam).toHaveBeenCalledOnce();
    expect(spam.mock.calls[0][0]).toMatchObject({ effectId: 1, ownerAID: 1, startTick: START });
});

test('no numbers float when the player has switched them off', () => {
    MapPreferences.miss = false;
    Damage.add(0, monster, START);
    GraphicsPreferences.damageSkin = 3;
    Damage.add(7, monster, START);
    expect(Damage.mobileStats().numbers).toBe(0);
    // Older clients have only the first skin.
    vi.spyOn(PACKETVER, 'value', 'get').mockReturnValue(20_220_820);
    // The choice is still 3, which hid the number above, but for this client it no longer means
    // hidden.
    Damage.add(7, monster, START);
    expect(Damage.mobileStats().numbers).toBe(1);
});

test('of the running totals of one entity only the newest is drawn, and the last one stays', () => {
    Damage.add(10, monster, START, undefined, COMBO);
    Damage.add(20, monster, START + 200, undefined, COMBO | COMBO_FINAL);
    Damage.add(30, createEntity(Entity.TYPE_MOB, 2), START, undefined, COMBO);
    const countDrawn = (tick: number) => {
        const drawn = vi.spyOn(gl, 'drawArraysInstanced');
        draw(tick);
        // The fourth argument is the instance count, one for each digit. All amounts here have two
        // digits, so half the sum is the count of numbers.
        const digits = drawn.mock.calls.reduce((sum, [, , , count]) => sum + count, 0);
        drawn.mockRestore();
        return digits / 2;
    };
    // The monster's second total hides its first one from the second frame on. The other monster's total vanishes by
    // itself.
    expect([190, 400, 460, 470, 2900].map((passed) => countDrawn(START + passed))).toEqual([2, 3, 2, 1, 1]);
});

test('a crowded fight leaves out numbers, but never the last total of an attack', () => {
    vi.mocked(EffectBudget.allow).mockReturnValue(false);
    for (const type of [undefined, COMBO, COMBO | COMBO_FINAL]) Damage.add(10, monster, START, undefined, type);
    expect(Damage.mobileStats().numbers).toBe(1);
});

test('the last totals of several dead monsters are all seen', () => {
    // Both have the same GID but are separate entities. If totals were kept by GID, the later one
    // would hide the earlier one on the second draw.
    [-1, -1].forEach((GID, i) => {
        const dead = createEntity(Entity.TYPE_MOB, GID);
        dead.position[0] = 8 * i;
        Damage.add(10, dead, START + 200 * i, undefined, COMBO | COMBO_FINAL);
    });
    const both = draw(START + 1000).lit;
    expect(draw(START + 1000).lit).toBe(both);
});

test('at most 96 damage numbers are kept', () => {
    // Amounts begin at 1 because 0 would add a miss message instead of a number.
    for (let i = 0; i < 97; i++) Damage.add(i + 1, monster, START);
    expect(Damage.mobileStats().numbers).toBe(96);
});

test('a hit is heard once, when it is first seen', () => {
    const heard = vi.mocked(Sound.playPosition);
    Damage.add(5, player, START, undefined, DAMAGE);
    draw(START - 10);
    expect(heard).not.toHaveBeenCalled();
    draw(START);
    draw(START + 10);
    expect(heard).toHaveBeenCalledOnce();
});

test('after a lost context the message pictures are there again', async () => {
    // Must be fetched now, since a lost context returns null for its extensions.
    const extension = gl.getExtension('WEBGL_lose_context')!;
    const event = (name: string) => new Promise((done) => gl.canvas.addEventListener(name, done, { once: true }));
    Damage.add(0, monster, START);
    const before = draw(START + 100);
    expect(before.lit).toBeGreaterThan(0);
    // Without this, the browser would not allow the context to be restored.
    gl.canvas.addEventListener('webglcontextlost', (lost) => lost.preventDefault());
    const lost = event('webglcontextlost');
    extension.loseContext();
    await lost;
    await new Promise((done) => setTimeout(done));
    const restored = event('webglcontextrestored');
    extension.restoreContext();
    await restored;
    // A restored context starts with default state, so blending is off again.
    gl.enable(gl.BLEND);
    SpriteBatch.contextRestored();
    // The restored event emptied the list, so the same miss is added again and compared at the
    // same tick.
    Damage.add(0, monster, START);
    expect(draw(START + 100)).toEqual(before);
});

test.each([
    [999_999, [9, 9, 9, 9, 9, 9]],
    [5_000_000, [5, 0, 0, 0, 10]],
    [123_456_789, [1, 2, 3, 11]],
])('%i is shortened where that saves digits', (amount, glyphs) => {
    expect(toGlyphs(amount, true)).toEqual(glyphs);
    expect(toGlyphs(amount, false)).toEqual(Array.from(String(amount), Number));
});
