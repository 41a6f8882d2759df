/*
 * Draws animated models with WebGL and reads the colours of single points back. The models are
 * written as file bytes, parsed and described as for a real map, so the tests cover the path from
 * file to picture. Every texture that loads is plain red, so red shows where a model covers the
 * view. Textures arrive some time after `add`, which is why the first check of a picture polls,
 * while later ones expect the result at once.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { buildWindmill } from '../../../../tools/sample-game/art/land/buildModels';
import { writeRsm } from '../../../../tools/sample-game/writers/writeRsm';
import { createColorImage, createTestView } from '../../../../tools/testing/createTestView';
import { Client } from '../../../core/files/Client';
import type { AnimatedModelData } from '../../../core/files/ThreadMessages';
import { RsmModel } from '../../../Loaders/models/RsmModel';
import { GraphicsPreferences } from '../../../preferences/GraphicsPreferences';
import { describeAnimatedModel } from '../../../worker/map/describeAnimatedModel';
import { AnimatedModelRenderer } from './AnimatedModelRenderer';

/**
 * 20 * 20 copies of a single node need 400 matrices. That is more than the 256 in one row of the
 * matrix texture, so the last copies read from the second row.
 */
const CELLS = 20;

let view: ReturnType<typeof createTestView>;
beforeEach(() => {
    view = createTestView(CELLS);
    vi.spyOn(Client, 'loadFile').mockImplementation((name, onload) => {
        // The missing picture never gets an answer, so its run must stay undrawn without
        // disturbing the others.
        if (name !== 'data\\texture\\missing.bmp') onload?.(createColorImage('#f00') as never);
        return undefined;
    });
});
afterEach(() => {
    // The renderer keeps its models outside of any test, so they would show up in the next one.
    AnimatedModelRenderer.free(view.gl);
    GraphicsPreferences.performanceMode = false;
    vi.restoreAllMocks();
});

function drawAt(tick: number, projection = view.fromAbove): void {
    view.clear();
    AnimatedModelRenderer.render(view.gl, view.modelView, projection, [] as never, view.fog, view.light, tick);
}

/** A model with a square at the left of every cell, which jumps to the right after a millisecond. */
function createSquares(): AnimatedModelData {
    // The last face lies on top of the first but uses the missing texture. It must not hide the
    // red one.
    const bytes = writeRsm({
        textures: ['red.bmp', 'missing.bmp'],
        animationLength: 1000,
        nodes: [
            {
                name: 'square',
                textures: [0, 1],
                vertices: [
                    [0, 0, 0],
                    [0.5, 0, 0],
                    [0.5, 0, 1],
                    [0, 0, 1],
                ],
                uvs: [[0.5, 0.5]],
                faces: [
                    { vertices: [0, 1, 2], uvs: [0, 0, 0], texture: 0 },
                    { vertices: [0, 2, 3], uvs: [0, 0, 0], texture: 0 },
                    { vertices: [0, 1, 2], uvs: [0, 0, 0], texture: 1 },
                ],
            },
        ],
    });
    const model = new RsmModel(bytes);
    for (let i = 0; i < CELLS * CELLS; i++) {
        // The position is that of the square's centre: 0.25 with half a width of 0.25 covers the
        // left half of the cell.
        const position = [(i % CELLS) + 0.25, 0, Math.floor(i / CELLS) + 0.5] as const;
        model.createInstance({ position, rotation: [0, 0, 0], scale: [1, 1, 1] }, 0, 0);
    }
    const data = describeAnimatedModel(Object.assign(model, { filename: '' }));
    // The square is at 0 for time 0 and at 0.5 from time 1 on, since the last key holds. Any pose
    // later than the first therefore shows it on the right, which reveals exactly when a new pose
    // is computed.
    const posKeyframes = [0, 1].map((frame) => ({ frame, px: frame / 2, py: 0, pz: 0 }));
    return { ...data, nodes: data.nodes.map((node) => ({ ...node, posKeyframes })) };
}

/** Whether the left half and the right half of a cell are covered. */
const halves = (x: number, y: number) => [0.25, 0.75].map((half) => view.colorAt(x + half, y + 0.5)[0] === 255);
const LEFT = [true, false];
const RIGHT = [false, true];

test('hundreds of copies move together, and not more often than the frame rate requires', async () => {
    AnimatedModelRenderer.add(view.gl, createSquares());
    // Looks at the first and the last copy, whose matrices are in different rows of the texture.
    const cellsAt = (tick: number) => {
        drawAt(tick);
        return [halves(0, 0), halves(CELLS - 1, CELLS - 1)];
    };
    // 1.8e12 is a multiple of the loop's 1000 ms, so this is time 0 of the animation.
    await expect.poll(() => cellsAt(1.8e12)).toEqual([LEFT, LEFT]);
    // A pose lasts 1.14 frames of 33.3 ms, which is 38 ms. At 37 ms the first one is still shown,
    // at 39 ms the second.
    expect(cellsAt(1.8e12 + 37)).toEqual([LEFT, LEFT]);
    expect(cellsAt(1.8e12 + 39)).toEqual([RIGHT, RIGHT]);
    // The loop starts again, and the step falls back from 1 to 0.
    expect(cellsAt(1.8e12 + 1000)).toEqual([LEFT, LEFT]);
    // A pose now lasts 2 frames, or 66.7 ms, so the change comes between 66 and 67 ms.
    GraphicsPreferences.performanceMode = true;
    expect(cellsAt(1.8e12 + 1066)).toEqual([LEFT, LEFT]);
    expect(cellsAt(1.8e12 + 1067)).toEqual([RIGHT, RIGHT]);
});

test('the windmill turns its sails', async () => {
    const model = new RsmModel(writeRsm(buildWindmill()));
    model.createInstance({ position: [10, 8, 0], rotation: [0, 180, 0], scale: [0.2, 0.2, 0.2] }, 0, 0);
    AnimatedModelRenderer.add(view.gl, describeAnimatedModel(Object.assign(model, { filename: '' })));
    // The ground is 18 cells below the top of the picture. The centre of the sails is 38 * 0.2 cells above the ground,
    // and a sail is 24 * 0.2 cells long.
    const sailsAt = (tick: number) => {
        drawAt(tick, view.fromFront);
        // Eight directions, 45 degrees apart and clockwise from the top. The points are 4 cells
        // from the centre, within the sail's 4.8 cells, and turned back a little by 0.15.
        const around = Array.from({ length: 8 }, (_, i) => (i * Math.PI) / 4 - 0.15);
        const colors = around.map((angle) => view.colorAt(10 + 4 * Math.sin(angle), 10.4 - 4 * Math.cos(angle)));
        return colors.map(([red]) => (red > 0 ? 'x' : '.')).join('');
    };
    // The sails point up, right, down and left. At the later time they cover the four directions
    // in between.
    await expect.poll(() => sailsAt(0)).toBe('x.x.x.x.');
    // Below the centre, the tower is always visible.
    expect(sailsAt(1125)).toBe('.x.xxx.x');
});

test('leaving a map while it loads frees everything but the program', async () => {
    drawAt(0);
    AnimatedModelRenderer.add(view.gl, createSquares());
    // The textures are still on their way here, so their callbacks find a disposed model and must
    // delete what they receive.
    AnimatedModelRenderer.free(view.gl);
    // The one object left is the program, which is kept for the next map.
    await expect.poll(() => view.countObjects()).toBe(1);
    expect(AnimatedModelRenderer.hasAnimatedModels()).toBe(false);
});
