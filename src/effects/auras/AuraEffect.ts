/*
 * Draws an aura as two textured squares on the ground whose sizes change in fixed time steps. In
 * each frame, render turns the elapsed ticks into whole steps for both layers, then draws them
 * with their current width, height and angle. All instances share one painter, so beforeRender has
 * to set it up before their render calls.
 */
import type { ReadonlyMat4 } from 'gl-matrix';
import { WalkGrid } from '../../renderer/map/grid/WalkGrid';
import type { Fog } from '../../renderer/sprites/SpriteView';
import { EffectPainter } from '../drawing/EffectPainter';
import { SQUARE } from '../drawing/meshes';
import { TexturedEffect } from '../drawing/TexturedEffect';
import { EFFECT_TEXTURES } from '../drawing/textureStyles';
import { clamp } from '../effectMath';
import type { EffectPosition } from '../effectTypes';
import { AuraLayer } from './AuraLayer';
import { AURA_SHADER } from './auras.glsl';

const STEP_MS = 25;
const LONGEST_FRAME_MS = 250;
const LIFT = 0.05;

const painter = new EffectPainter(AURA_SHADER);

/** Two discs of light that grow and shrink on the ground: a part of the high-level aura. */
export class AuraEffect extends TexturedEffect {
    static readonly renderBeforeEntities = true;
    private readonly position: EffectPosition;
    private readonly layers: readonly AuraLayer[];
    private lastTick: number;
    private leftOverMs = 0;

    constructor(position: EffectPosition, size: number, distance: number, textureName: string, startTick: number) {
        super([EFFECT_TEXTURES + textureName]);
        this.position = position;
        this.layers = [new AuraLayer(0, size, distance), new AuraLayer(1, size, distance)];
        this.lastTick = startTick;
    }

    static beforeRender(gl: WebGL2RenderingContext, modelView: ReadonlyMat4, projection: ReadonlyMat4, fog: Fog): void {
        painter.beginGlow(gl, modelView, projection, fog);
    }

    render(gl: WebGL2RenderingContext, tick: number): void {
        const { position, layers } = this;
        this.leftOverMs += clamp(tick - this.lastTick, 0, LONGEST_FRAME_MS);
        this.lastTick = tick;
        // The layers move only in whole steps, so the rest waits for the next frame: 60 ms give
        // two steps and leave 10 ms over. The cap on a frame's time limits this loop to ten steps.
        for (; this.leftOverMs >= STEP_MS; this.leftOverMs -= STEP_MS) {
            for (const layer of layers) layer.advance();
        }

        const { uniform } = painter;
        const height = WalkGrid.getCellHeight(position[0], position[1]) + LIFT;
        gl.uniform3f(uniform.uPosition, position[0], position[1], height);
        this.bindTexture(gl);
        for (let i = 0; i < layers.length; i++) {
            gl.uniform2f(uniform.uSize, layers[i].width, layers[i].height);
            gl.uniform1f(uniform.uAngle, layers[i].angle);
            // Both squares lie in one plane, so each gets its own value: 0.01 and 0.02.
            gl.uniform1f(uniform.uZIndex, (1 + i) * 0.01);
            painter.draw(gl, SQUARE);
        }
    }
}
