/*
 * Shows one picture whose path is given in the camera's ground directions, so that it turns with
 * the view. The constructor settles the random choices for a copy by overwriting the ends of the
 * tracks that the base class has read, and `show` only reads them at the current progress. The
 * effect can also give its owner a shadow: `init` adds it and `free` takes it away, so the two
 * belong together.
 */
import type { Entity } from '../../entities/Entity';
import { Camera } from '../../renderer/camera/Camera';
import { SpriteRenderer } from '../../renderer/sprites/SpriteRenderer';
import type { Part2D } from '../EffectPart';
import { DEGREE, drawWhole } from '../effectMath';
import type { PartInstance, SpawnRequest } from '../effectTypes';
import { BillboardEffect } from './BillboardEffect';
import { DEFAULT_SIZE, readTrack, type Track } from './Track';

/** Moves the picture towards the camera, in front of the scene around it. */
const DEPTH = 10;

/**
 * Counts on over all effects and is never reset, so two effects on one entity get different shadow
 * ids and neither removes the other's.
 */
let shadowCount = 0;

/** A billboard that moves as the camera sees the ground: the streaks of a hit, flying coins. */
export class Effect2D extends BillboardEffect {
    private readonly offsetX: Track;
    private readonly offsetY: Track;
    /**
     * The entity that gets a shadow during the effect, and the shadow's id among the entity's attachments. The id is a
     * text, because sprite effects use numbers.
     */
    private readonly shadow: { readonly owner: Entity; readonly uid: string } | undefined;

    constructor(part: Part2D, instance: PartInstance, { ownerEntity }: SpawnRequest) {
        super(part, instance, {
            files: [part.file],
            draw: drawWhole,
            plainSize: part.size || DEFAULT_SIZE,
            middleSize: DEFAULT_SIZE,
            writesDepth: true,
        });
        this.offsetX = readTrack(part, 'offsetx', drawWhole);
        this.offsetY = readTrack(part, 'offsety', drawWhole);
        this.aim(part);

        const { width, height } = this;
        // These ranges override what the base class read from the size fields.
        if (part.sizeRandStartX) width.start = drawWhole(...part.sizeRandStartX);
        if (part.sizeRandStartY) height.start = drawWhole(...part.sizeRandStartY);
        if (part.sizeRandEndY) height.end = drawWhole(...part.sizeRandEndY);
        if (part.sizeRandEndX) width.end = drawWhole(...part.sizeRandEndX);
        if (part.durationRand) {
            // At least 1, because progress is a division by the life. The end follows the new
            // length: a start of 200 and a draw of 300 end at 500.
            instance.duration = Math.max(drawWhole(...part.durationRand), 1);
            instance.endTick = instance.startTick + instance.duration;
        }
        if (part.shadowTexture && ownerEntity) this.shadow = { owner: ownerEntity, uid: `shadow-${shadowCount++}` };
    }

    override init(gl: WebGL2RenderingContext): void {
        super.init(gl);
        if (!this.shadow) return;
        const { owner, uid } = this.shadow;
        owner.attachments.add({
            uid,
            completeFile: 'data/sprite/shadow',
            head: true,
            direction: true,
            stopAtEnd: true,
        });
    }

    override free(gl: WebGL2RenderingContext): void {
        super.free(gl);
        this.shadow?.owner.attachments.remove(this.shadow.uid);
    }

    protected show(gl: WebGL2RenderingContext, progress: number): void {
        const { position, offset, image } = SpriteRenderer;
        const heading = Camera.angle[1] * DEGREE;
        const x = this.x.at(progress);
        const y = this.y.at(progress);
        // Turns the path by the camera's heading: at 90 degrees, (0, 2) becomes (-2, 0). The
        // height is left alone.
        position[0] = this.position[0] + x * Math.cos(heading) - y * Math.sin(heading);
        position[1] = this.position[1] + y * Math.cos(heading) + x * Math.sin(heading);
        position[2] = this.position[2] + this.z.at(progress);
        offset[0] = this.offsetX.at(progress);
        offset[1] = this.offsetY.at(progress);
        image.texture = this.getTexture();
        SpriteRenderer.depth = DEPTH;
        this.drawQuad(gl);
    }

    /**
     * The order counts. The heading is taken from the path before a circle pattern replaces that
     * path, a random angle replaces the sum so far, and the circle uses the final start angle: at
     * 90 degrees, with sizes 1 and 5, the picture goes from (1, 0) to (5, 0).
     */
    private aim(part: Part2D): void {
        const { angle, x, y } = this;
        const delta = (part.angleDelta ?? 0) * this.instance.duplicateID;
        angle.start += delta;
        angle.end += delta;
        if (part.rotateToTarget) angle.start += this.findHeading();
        if (part.angleRand) angle.start = drawWhole(...part.angleRand);
        if (!part.circlePattern) return;
        const inner = part.circleInnerSize ?? 0;
        const outer = part.circleOuterSizeRand ? drawWhole(...part.circleOuterSizeRand) : inner;
        x.start = Math.sin(angle.start * DEGREE) * inner;
        y.start = Math.cos(angle.start * DEGREE) * inner;
        x.end = Math.sin(angle.start * DEGREE) * outer;
        y.end = Math.cos(angle.start * DEGREE) * outer;
    }
}
