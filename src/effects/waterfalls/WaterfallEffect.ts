import type { ReadonlyMat4 } from 'gl-matrix';
import { Disposables } from '../../core/Disposables';
import { uploadVertices } from '../../renderer/map/uploadVertices';
import type { Fog } from '../../renderer/sprites/SpriteView';
import { ADDITIVE, ALPHA_BLEND, setBlendMode } from '../drawing/blendModes';
import { EffectPainter } from '../drawing/EffectPainter';
import { SQUARE } from '../drawing/meshes';
import { TexturedEffect } from '../drawing/TexturedEffect';
import { EFFECT_TEXTURES } from '../drawing/textureStyles';
import type { WaterfallPart } from '../EffectPart';
import { drawBetween } from '../effectMath';
import type { PartInstance } from '../effectTypes';
import { SHEET_SHADER, SPRAY_SHADER } from './WaterfallEffect.glsl';

const LARGE = { width: 7.2, puffs: 640, spread: 4.4 };
const SMALL = { width: 3.6, puffs: 320, spread: 2.4 };

/** The number of steps in which each layer of water falls by one segment. */
const LAYER_PERIODS = [80, 67, 54, 41];
const LAYER_GAP = 0.2;
const STEP_MS = 24;
const SEGMENT_COUNT = 5;
const SEGMENT_LENGTH = 8;
const SHEET_HEIGHT = 32;
/** Number of pictures of the sheet; the picture of the spray follows them. */
const SHEET_PICTURES = 3;
const SPRAY_CYCLE_MS = 18_240;

const sheet = new EffectPainter(SHEET_SHADER);
const spray = new EffectPainter(SPRAY_SHADER);

const listPictures = (set: number) =>
    [`waterfall${set}1.tga`, `waterfall${set}2.tga`, `waterfall${set}3.tga`, 'freeze_a_small.bmp'].map(
        (name) => EFFECT_TEXTURES + name,
    );

/** Sheets of falling water with spray at their foot. It stays until it is removed. */
export class WaterfallEffect extends TexturedEffect {
    private readonly owned = new Disposables();
    private readonly instance: PartInstance;
    private readonly size: typeof LARGE;
    private readonly vertical: boolean;
    private puffs: WebGLVertexArrayObject | null = null;

    constructor({ variant = 'large', vertical = false }: WaterfallPart, instance: PartInstance) {
        super(listPictures(variant.includes('dark') ? 3 : 1));
        this.instance = instance;
        this.size = variant.includes('small') ? SMALL : LARGE;
        this.vertical = vertical;
    }

    static beforeRender(gl: WebGL2RenderingContext, modelView: ReadonlyMat4, projection: ReadonlyMat4, fog: Fog): void {
        spray.begin(gl, modelView, projection, fog);
        sheet.begin(gl, modelView, projection, fog);
        gl.depthMask(false);
    }

    override init(gl: WebGL2RenderingContext): void {
        super.init(gl);
        const { puffs, spread } = this.size;
        const seeds = Array.from({ length: puffs }, () => [
            drawBetween(-spread, spread),
            drawBetween(-1, 1),
            drawBetween(0, 1),
            drawBetween(0, 2 * Math.PI),
        ]);
        const program = spray.getProgram(gl);
        this.puffs = uploadVertices(gl, program, Float32Array.from(seeds.flat()), { aSeed: 4 }, this.owned);
        gl.bindVertexArray(this.puffs);
        gl.vertexAttribDivisor(program.attribute.aSeed, 1);
        gl.bindVertexArray(null);
    }

    override free(gl: WebGL2RenderingContext): void {
        super.free(gl);
        this.owned.dispose();
    }

    render(gl: WebGL2RenderingContext, tick: number): void {
        const elapsed = tick - this.instance.startTick;
        this.use(gl, sheet, ALPHA_BLEND);
        for (let layer = 0; layer < LAYER_PERIODS.length; layer++) {
            this.renderLayer(gl, layer, Math.floor(elapsed / STEP_MS));
        }
        this.renderParticles(gl, elapsed);
    }

    private use(gl: WebGL2RenderingContext, painter: EffectPainter, blendMode: number): void {
        gl.useProgram(painter.getProgram(gl));
        painter.place(gl, this.instance.position);
        gl.uniform1i(painter.uniform.uVertical, this.vertical ? 1 : 0);
        setBlendMode(gl, blendMode);
    }

    /**
     * Draws a falling layer of water. After a fall of one segment's length, each segment takes the picture of the one
     * above, so the motion has no jumps.
     */
    private renderLayer(gl: WebGL2RenderingContext, layer: number, step: number): void {
        const period = LAYER_PERIODS[layer];
        const fallen = (step % period) / period;
        gl.uniform2f(sheet.uniform.uLayer, this.size.width + LAYER_GAP * layer, (layer - 1) * LAYER_GAP);
        for (let segment = 0; segment < SEGMENT_COUNT; segment++) {
            const foot = (segment - fallen) * SEGMENT_LENGTH;
            const lower = Math.max(foot, 0);
            const upper = Math.min(foot + SEGMENT_LENGTH, SHEET_HEIGHT);
            const lowerV = (lower - foot) / SEGMENT_LENGTH;
            gl.uniform4f(sheet.uniform.uSegment, lower, lowerV, upper, (upper - foot) / SEGMENT_LENGTH);
            this.bindTexture(gl, (segment + Math.floor(step / period)) % SHEET_PICTURES);
            sheet.draw(gl, SQUARE);
        }
    }

    private renderParticles(gl: WebGL2RenderingContext, elapsed: number): void {
        this.use(gl, spray, ADDITIVE);
        gl.uniform1f(spray.uniform.uTime, (elapsed / SPRAY_CYCLE_MS) % 1);
        this.bindTexture(gl, SHEET_PICTURES);
        gl.bindVertexArray(this.puffs);
        gl.drawArraysInstanced(gl.TRIANGLE_STRIP, 0, 4, this.size.puffs);
    }
}
