import type { ReadonlyMat4 } from 'gl-matrix';
import type { Fog } from '../../renderer/sprites/SpriteView';
import { EffectPainter } from '../drawing/EffectPainter';
import { SQUARE } from '../drawing/meshes';
import { TexturedEffect } from '../drawing/TexturedEffect';
import { createTurnedStyle, EFFECT_TEXTURES, type TextureStyle } from '../drawing/textureStyles';
import type { EffectClass, EffectObject, EffectPosition } from '../effectTypes';
import { FLOATING_SHADER, PULSE_SHADER } from './ground.glsl';

const WAVE_MS_PER_RADIAN = 540 * Math.PI;
const SWELL = 0.05;
const FLOAT_HEIGHT = 0.4;
const FLOAT_REACH = 0.2;
const SMALL_PICTURE = createTurnedStyle(64);
const LARGE_PICTURE = createTurnedStyle(128);

/** A class whose objects mark one cell each, until they are removed. */
export type GroundEffectClass = EffectClass & (new (position: EffectPosition, startTick?: number) => EffectObject);

interface QuadLook {
    readonly painter: EffectPainter;
    readonly file: string;
    readonly style: TextureStyle;
    readonly halfSize: number;
    /** Opacity of a square that bobs over the ground. Without it, the square lies on the ground and pulses. */
    readonly floatingAlpha?: number;
    /** Counts the squares of one kind, so that every second one moves in the opposite rhythm. */
    readonly serial: { count: number };
}

const pulsePainter = new EffectPainter(PULSE_SHADER);
const floatingPainter = new EffectPainter(FLOATING_SHADER);
const floatingSerial = { count: 0 };

/** Makes a class of textured squares that lie flat on their cells. */
function GroundQuadEffect({ painter, file, style, halfSize, floatingAlpha, serial }: QuadLook): GroundEffectClass {
    return class GroundQuad extends TexturedEffect {
        static readonly renderBeforeEntities = true;
        private readonly position: EffectPosition;
        private readonly phase = ++serial.count % 2 === 0 ? Math.PI : 0;

        constructor(position: EffectPosition) {
            super([file], style);
            this.position = position;
        }

        static beforeRender(gl: WebGL2RenderingContext, modelView: ReadonlyMat4, projection: ReadonlyMat4, fog: Fog) {
            painter.begin(gl, modelView, projection, fog);
        }

        render(gl: WebGL2RenderingContext, tick: number): void {
            const { uniform } = painter;
            const { position } = this;
            const wave = Math.sin(this.phase + tick / WAVE_MS_PER_RADIAN);
            const floats = floatingAlpha !== undefined;
            const lift = floats ? FLOAT_HEIGHT - FLOAT_REACH * wave : 0;
            gl.uniform3f(uniform.uPosition, position[0], position[1], position[2] + lift);
            gl.uniform1f(uniform.uSize, floats ? halfSize : halfSize + SWELL * wave);
            if (floats) gl.uniform1f(uniform.uAlpha, floatingAlpha);
            this.bindTexture(gl);
            painter.draw(gl, SQUARE);
        }
    };
}

const createPulsing = (name: string, style: TextureStyle, halfSize: number) =>
    GroundQuadEffect({ painter: pulsePainter, file: EFFECT_TEXTURES + name, style, halfSize, serial: { count: 0 } });

/** The pulsing square on a cell of a land protector, which keeps other spells off the ground. */
export const PulseGroundQuadEffect = createPulsing('aaa copy.bmp', SMALL_PICTURE, 0.8);

export const SpiderWebEffect = createPulsing('spiderweb.tga', LARGE_PICTURE, 1.5);

/** Makes a class of symbols that bob over their cells. */
export function FloatingQuadEffect(textureFile: string, effectSize = 1, alpha = 1): GroundEffectClass {
    return GroundQuadEffect({
        painter: floatingPainter,
        file: textureFile,
        style: SMALL_PICTURE,
        halfSize: effectSize,
        floatingAlpha: alpha,
        serial: floatingSerial,
    });
}
