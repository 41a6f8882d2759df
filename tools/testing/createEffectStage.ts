import { mat4 } from 'gl-matrix';
import { Client } from '../../src/core/files/Client';
import { Thread } from '../../src/core/files/Thread';
import { GraphicsDevice } from '../../src/core/gl/GraphicsDevice';
import { EffectManager } from '../../src/effects/EffectManager';
import { Camera } from '../../src/renderer/camera/Camera';
import { addTextures } from '../../src/renderer/files/addTextures';
import { Renderer } from '../../src/renderer/frame/Renderer';
import { WalkGrid } from '../../src/renderer/map/grid/WalkGrid';
import { SpriteRenderer } from '../../src/renderer/sprites/SpriteRenderer';
import { createTestView } from './createTestView';

const CELLS = 16;
const DISTANCE = 40;
const DEGREE = Math.PI / 180;
/** The stage's first tick, as large as the real clock's time. A 32-bit float can't hold it exactly. */
export const STAGE_START = 1_700_000_000_000;
/** The cell that the camera looks at. */
export const STAGE_MIDDLE = [8, 8, 0] as const;

/** Makes the file worker serve the sample game. */
export async function openSampleFiles(): Promise<void> {
    await new Promise<void>((resolve) => {
        Thread.hook('THREAD_READY', () => resolve());
        Thread.init();
    });
    await new Promise<void>((resolve, reject) => {
        Client.onFilesLoaded = () => resolve();
        Client.init([]).catch(reject);
    });
}

/** For tests and benchmarks: a flat map that shows only effects, seen from above and aside as in the game. */
export function createEffectStage() {
    const view = createTestView(CELLS);
    const { gl, modelView, fog } = view;
    const projection = mat4.perspective(mat4.create(), 15 * DEGREE, 1, 1, 1000);
    GraphicsDevice.gl = gl;
    Client.addTextures = addTextures;
    WalkGrid.init({ width: CELLS, height: CELLS, cells: new Float32Array(CELLS * CELLS * 5) });
    SpriteRenderer.init(gl);
    EffectManager.init(gl);
    Object.assign(Camera, { angle: [230, 20], zoom: 80, direction: 0 });
    mat4.translate(modelView, modelView, [0, 0, -DISTANCE]);
    mat4.rotateX(modelView, modelView, Camera.angle[0] * DEGREE);
    mat4.rotateY(modelView, modelView, Camera.angle[1] * DEGREE);
    mat4.translate(modelView, modelView, [-STAGE_MIDDLE[0] - 0.5, 1, -STAGE_MIDDLE[1] - 0.5]);
    Renderer.tick = STAGE_START;

    return {
        ...view,
        projection,

        /** Draws all effects as they look this many milliseconds after the stage's start. */
        frameAt(ms: number): void {
            Renderer.tick = STAGE_START + ms;
            view.clear(0.1, 0.2, 0.15);
            EffectManager.render(gl, modelView, projection, fog, Renderer.tick, true);
            EffectManager.render(gl, modelView, projection, fog, Renderer.tick, false);
        },
    };
}
