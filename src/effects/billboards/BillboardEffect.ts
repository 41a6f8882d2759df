import type { ReadonlyMat4 } from 'gl-matrix';
import { resetSprite } from '../../renderer/map/weather/resetSprite';
import { SpriteRenderer } from '../../renderer/sprites/SpriteRenderer';
import type { Fog } from '../../renderer/sprites/SpriteView';
import { ADDITIVE, ALPHA_BLEND, setBlendMode, toBlendMode } from '../drawing/blendModes';
import { TexturedEffect } from '../drawing/TexturedEffect';
import type { BillboardFields } from '../EffectPart';
import { clamp, DEGREE, type Draw, fadeAt, lifeOf } from '../effectMath';
import type { EffectPosition, PartInstance } from '../effectTypes';
import { readSizes, readTrack, Track } from './Track';

const drawAdding = () => SpriteRenderer.render(true);
const drawCovering = () => SpriteRenderer.render(false);
const drawAsBlended = () => SpriteRenderer.render();

/** The differences between 2D and 3D billboards in how they read their fields. */
interface BillboardRules {
    readonly files: readonly string[];
    readonly draw: Draw;
    /** Size of a picture without size fields, and the middle of the range for `sizeRand`. */
    readonly plainSize: number;
    readonly middleSize: number;
    readonly writesDepth: boolean;
}

/** A picture that faces the camera, and moves, grows, turns and fades over its life. */
export abstract class BillboardEffect extends TexturedEffect {
    protected readonly instance: PartInstance;
    protected readonly position: EffectPosition;
    protected readonly x: Track;
    protected readonly y: Track;
    protected readonly z: Track;
    protected readonly width: Track;
    protected readonly height: Track;
    protected readonly angle: Track;
    protected alphaMax: number;
    // Fields of the effect's part. The parts in the table differ so much in their fields that reading them in every
    // frame would be slow, so these are copies.
    private readonly tint: readonly number[];
    private readonly zIndex: number;
    private readonly turns: boolean;
    private readonly fadeIn: boolean;
    private readonly fadeOut: boolean;
    private readonly overlay: boolean;
    private readonly writesDepth: boolean;
    private readonly blendMode: number;

    constructor(part: BillboardFields, instance: PartInstance, rules: BillboardRules) {
        super(rules.files.map((file) => `data/texture/${file}`));
        this.instance = instance;
        this.position = instance.position;
        this.x = readTrack(part, 'posx', rules.draw);
        this.y = readTrack(part, 'posy', rules.draw);
        this.z = readTrack(part, 'posz', rules.draw);
        [this.width, this.height] = readSizes(part, rules.plainSize, rules.middleSize, rules.draw);
        this.angle = new Track(part.angle ?? 0, part.toAngle ?? 0);
        this.alphaMax = clamp(part.alphaMax ?? 1, 0, 1);
        this.tint = [part.red || 1, part.green || 1, part.blue || 1];
        this.zIndex = part.zIndex ?? 0;
        this.turns = Boolean(part.rotate);
        this.fadeIn = Boolean(part.fadeIn);
        this.fadeOut = Boolean(part.fadeOut);
        this.overlay = Boolean(part.overlay);
        this.writesDepth = rules.writesDepth && !part.overlay;
        this.blendMode = toBlendMode(part.blendMode);
    }

    static beforeRender(gl: WebGL2RenderingContext, modelView: ReadonlyMat4, projection: ReadonlyMat4, fog: Fog): void {
        SpriteRenderer.bind3DContext(gl, modelView, projection, fog);
        resetSprite();
    }

    static override afterRender(gl: WebGL2RenderingContext): void {
        SpriteRenderer.endBatch();
        SpriteRenderer.depth = 0;
        SpriteRenderer.unbind(gl);
        TexturedEffect.afterRender(gl);
    }

    render(gl: WebGL2RenderingContext, tick: number): void {
        const { instance, tint } = this;
        const { color, size } = SpriteRenderer;
        const elapsed = tick - instance.startTick;
        const life = lifeOf(instance);
        const progress = Math.min(elapsed / life, 1);
        color[0] = tint[0];
        color[1] = tint[1];
        color[2] = tint[2];
        color[3] = this.alphaMax * (fadeAt(elapsed, life, this.fadeIn, this.fadeOut) ?? this.shineAt(progress));
        size[0] = this.width.at(progress);
        size[1] = this.height.at(progress);
        SpriteRenderer.angle = this.turns ? this.angle.at(progress) : this.angle.start;
        SpriteRenderer.zIndex = this.zIndex;
        this.show(gl, progress, elapsed);
        this.needCleanUp = instance.endTick < tick;
    }

    /** Places the sprite, whose colour, size and angle are set, and draws it with `drawQuad`. */
    protected abstract show(gl: WebGL2RenderingContext, progress: number, elapsed: number): void;

    /** The opacity between fading in and fading out, as a share of the part's full opacity. */
    protected shineAt(_progress: number): number {
        return 1;
    }

    /** The angle at which the picture's upper end points along its path. */
    protected findHeading(): number {
        const { x, y } = this;
        return 90 - Math.atan2(y.end - y.start, x.end - x.start) / DEGREE;
    }

    protected drawQuad(gl: WebGL2RenderingContext): void {
        const { blendMode, overlay } = this;
        let draw = blendMode === ADDITIVE ? drawAdding : drawCovering;
        if (blendMode === ADDITIVE || blendMode === ALPHA_BLEND) {
            SpriteRenderer.beginBatch(gl);
        } else {
            // A batch of sprites supports only two ways to blend. For all others, the waiting sprites are drawn first.
            SpriteRenderer.endBatch();
            setBlendMode(gl, blendMode);
            draw = drawAsBlended;
        }
        SpriteRenderer.runWithDepth(!overlay, this.writesDepth, overlay, draw);
    }
}
