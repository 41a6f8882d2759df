/*
 * Runs RsmEffect against a real WebGL view, with the file client replaced by mocks. showFile
 * builds the effect from the given bytes and returns a draw function that goes through a whole
 * pass and reads the red channel at five points in a row. The tests check where the model appears,
 * what is left of it after cleaning up, and how broken bytes are handled.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { writeRsm } from '../../../tools/sample-game/writers/writeRsm';
import { createColorImage, createTestView } from '../../../tools/testing/createTestView';
import { Client } from '../../core/files/Client';
import { EffectStore } from '../drawing/EffectStore';
import { RsmEffect } from './RsmEffect';

/** A model of two squares, each two cells wide, side by side. The second one's texture is missing. */
const TRAP = writeRsm({
    textures: ['trap.bmp', 'missing.bmp'],
    nodes: [
        {
            name: 'trap',
            textures: [0, 1],
            vertices: [-1, 0, 1].flatMap((x) => [[x * 26.6, 0, -13.3] as const, [x * 26.6, 0, 13.3] as const]),
            uvs: [[0.5, 0.5]],
            faces: [
                { vertices: [0, 1, 2], uvs: [0, 0, 0], texture: 0 },
                { vertices: [1, 2, 3], uvs: [0, 0, 0], texture: 0 },
                { vertices: [2, 3, 4], uvs: [0, 0, 0], texture: 1 },
            ],
        },
    ],
});

// Puts back Client and console.error, so that no mock reaches the next test.
afterEach(() => vi.restoreAllMocks());

function showFile(bytes: Uint8Array<ArrayBuffer>) {
    // Answers within the call, so the model is already parsed, or has failed, when init returns.
    vi.spyOn(Client, 'getFile').mockImplementation((name, onload) => {
        if (name === 'data\\model\\traps\\snare.rsm') onload?.(bytes);
        return undefined;
    });
    vi.spyOn(Client, 'loadFile').mockImplementation((name, onload, onerror) => {
        if (name === 'data/texture/trap.bmp') onload?.(createColorImage('#c80') as never);
        else onerror?.('missing');
        return undefined;
    });
    const view = createTestView(8);
    const position = [4, 4, 0];
    const effect = new RsmEffect({ effect: { file: 'traps\\snare' }, Inst: { position } });
    effect.init(view.gl);
    const draw = () => {
        view.clear();
        RsmEffect.beforeRender(view.gl, view.modelView, view.fromAbove, view.fog);
        if (effect.ready) effect.render(view.gl, 0);
        RsmEffect.afterRender(view.gl);
        // The point at 4.2 shows the shader's shift of 0.55 cells: a square that begins at 4.55
        // leaves it dark, but covers 5.
        return [1, 3, 4.2, 5, 7].map((x) => view.colorAt(x, 4)[0]);
    };
    return { view, position, effect, draw };
}

test('the model lies where its effect is, without the parts that have no picture', async () => {
    const { view, position, effect, draw } = showFile(TRAP);
    // Polls because the picture may arrive later than the model. 204 is the red of #c80.
    await expect.poll(draw).toEqual([0, 0, 0, 204, 0]);
    // The effect keeps this very array and reads it at each render, so it moves without another
    // init.
    position[0] = 2;
    expect(draw()).toEqual([0, 204, 204, 0, 0]);
    effect.free(view.gl);
    // The pictures belong to the store and not to the effect, so freeing the effect alone would
    // leave them.
    EffectStore.free(view.gl);
    expect(view.countObjects()).toBe(0);
});

test('a damaged model is reported once and never shown', () => {
    // Has to come before showFile, which already runs init and so causes the report.
    const report = vi.spyOn(console, 'error').mockImplementation(() => {});
    const { effect } = showFile(new Uint8Array(64));
    expect(report).toHaveBeenCalledOnce();
    expect(effect.ready).toBe(false);
});
