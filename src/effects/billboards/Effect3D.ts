/*
 * Shows a picture, a series of pictures or a layered sprite along a path through the world. The
 * base class's `render` sets colour, size and angle in the shared `SpriteRenderer` and then calls
 * `show`, which works out the position and adjusts the angle. A sprite is drawn layer by layer
 * once it is loaded; until then, or without one, the pictures are drawn. Since the renderer's
 * state is shared, the values for the whole sprite must be saved before its layers overwrite them.
 */
import { Client } from '../../core/files/Client';
import type { LoadFileOptions } from '../../core/files/ThreadMessages';
import { EFFECTS } from '../../db/lookups/archiveNames';
import type { Entity } from '../../entities/Entity';
import type { ActLayer, CompiledActions } from '../../Loaders/sprites/ACT';
import type { CompiledSprite } from '../../Loaders/sprites/SPR';
import { Camera } from '../../renderer/camera/Camera';
import { WalkGrid } from '../../renderer/map/grid/WalkGrid';
import { SpriteRenderer } from '../../renderer/sprites/SpriteRenderer';
import type { Part3D } from '../EffectPart';
import { clamp, DEGREE, drawReal } from '../effectMath';
import type { PartInstance, SpawnRequest } from '../effectTypes';
import { BillboardEffect } from './BillboardEffect';
import { Flight } from './Flight';

const FRAME_DELAY_MS = 10;
/**
 * A sparkling picture's brightness follows a cosine. During the effect, its angle grows by this many degrees for each
 * unit of `sparkNumber`.
 */
const SPARKLE_DEGREES = 1100;
/** The `spr_type` of a layer that shows a true-colour frame. */
const TRUE_COLOR = 1;
const AS_STORED = {};
const IN_TRUE_COLOR = { to_rgba: true };

interface SpriteSource {
    readonly spr: string;
    readonly act: string;
    readonly options: LoadFileOptions;
}

/** The colour of the whole sprite, while its layers are drawn. */
const spriteColor = new Float32Array(4);

/**
 * A shadow comes before an absolute name, and that before a name in the effects folder. Only the
 * absolute one asks for `to_rgba`.
 */
function findSprite({ shadowTexture, absoluteSpriteName, spriteName }: Part3D): SpriteSource | undefined {
    const at = (path: string, options: LoadFileOptions) => ({ spr: `${path}.spr`, act: `${path}.act`, options });
    if (shadowTexture) return at('data/sprite/shadow', AS_STORED);
    if (absoluteSpriteName) return at(absoluteSpriteName, IN_TRUE_COLOR);
    return spriteName ? at(`${EFFECTS}/${spriteName}`, AS_STORED) : undefined;
}

function listFiles({ fileList, file }: Part3D): readonly string[] {
    if (fileList?.length) return fileList;
    return file ? [file] : [];
}

function countSparks({ sparkNumber = 0, sparkNumberRand }: Part3D): number {
    if (sparkNumber > 0) return sparkNumber;
    return sparkNumberRand ? drawReal(...sparkNumberRand) : 1;
}

/** A billboard that moves through the world: bolts, sparks, thrown things. It shows pictures in turn, or a sprite. */
export class Effect3D extends BillboardEffect {
    private readonly part: Part3D;
    private readonly owner: Entity | null | undefined;
    private readonly flight: Flight;
    private readonly sprite: SpriteSource | undefined;
    private readonly pictureCount: number;
    private readonly frameDelay: number;
    /** By how many radians the angle of the brightness grows during the effect; 0 for even brightness. */
    private readonly sparkle: number;
    private readonly staysOnGround: boolean;
    private readonly turnsWithCamera: boolean;
    /** Whether the picture turns while its path does, because the target moves. */
    private readonly turnsWithPath: boolean;

    constructor(part: Part3D, instance: PartInstance, { ownerEntity }: SpawnRequest) {
        const files = listFiles(part);
        const { duplicateID } = instance;
        const middleSize = part.size || 1;
        const plainSize = middleSize + (part.sizeDelta ?? 0) * duplicateID;
        super(part, instance, { files, draw: drawReal, plainSize, middleSize, writesDepth: false });
        this.part = part;
        this.owner = ownerEntity;
        this.sprite = findSprite(part);
        this.pictureCount = files.length;
        this.frameDelay = Math.max(part.frameDelay ?? FRAME_DELAY_MS, 1);
        // The base class has already limited `alphaMax`, but the step for the copy can leave the
        // range again. From 1 with a delta of -0.2, copy 3 gets 0.4.
        this.alphaMax = clamp(this.alphaMax + (part.alphaMaxDelta ?? 0) * duplicateID, 0, 1);
        this.sparkle = part.sparkling ? countSparks(part) * SPARKLE_DEGREES * DEGREE : 0;
        this.staysOnGround = Boolean(part.shadowTexture);
        this.turnsWithCamera = Boolean(part.rotateWithCamera);
        this.flight = new Flight([this.x, this.y, this.z], part, instance);
        // Without `homing`, the heading is added once, here. With it, `show` adds the heading in
        // each frame instead; doing both would turn the picture twice.
        this.turnsWithPath = Boolean(part.rotateToTarget && part.homing);
        if (part.rotateToTarget && !part.homing) this.angle.start += this.findHeading();
        if (part.soulStrikePattern || part.drainPattern) this.angle.start += this.flight.enterLane(part, instance);
    }

    /**
     * Starts at full brightness and swings between 1 and 0: an angle of 90 degrees gives a half,
     * and 180 degrees gives 0.
     */
    protected override shineAt(progress: number): number {
        return this.sparkle ? (Math.cos(progress * this.sparkle) + 1) / 2 : 1;
    }

    protected show(gl: WebGL2RenderingContext, progress: number, elapsed: number): void {
        const { position, offset, image } = SpriteRenderer;
        // The offset overwrites the position, so the start is added afterwards, and the ground
        // height is looked up only once x and y are final.
        this.flight.writeOffset(position, progress);
        for (let i = 0; i < 3; i++) position[i] += this.position[i];
        if (this.staysOnGround) position[2] = WalkGrid.getCellHeight(position[0], position[1]);
        if (this.turnsWithPath) SpriteRenderer.angle += this.findHeading();
        if (this.turnsWithCamera) SpriteRenderer.angle += Camera.angle[1];
        offset[0] = offset[1] = 0;
        // The layers of a sprite may have left a palette in the shared image, which must not
        // colour a plain picture.
        image.palette = null;

        if (this.sprite && this.showSprite(gl, this.sprite, elapsed)) return;
        const { pictureCount } = this;
        // With 3 pictures and a delay of 10, an elapsed time of 25 shows index 2, and 30 starts
        // over at 0.
        const index = pictureCount > 1 ? Math.floor(elapsed / this.frameDelay) % pictureCount : 0;
        const picture = this.getPicture(index);
        image.texture = picture?.texture ?? null;
        image.spr = picture?.sprite ?? null;
        image.frame = picture?.sprite?.frames[0] ?? null;
        this.drawQuad(gl);
    }

    /** False while the sprite is not there. The cache is asked in every frame, or it would free the files. */
    private showSprite(gl: WebGL2RenderingContext, { spr, act, options }: SpriteSource, elapsed: number): boolean {
        const sprite = Client.loadFile<CompiledSprite>(spr, undefined, undefined, options);
        const actions = Client.loadFile<CompiledActions>(act, undefined, undefined, AS_STORED);
        if (!sprite) return false;
        if (actions) {
            this.drawAction(gl, sprite, actions, elapsed);
        } else {
            SpriteRenderer.image.texture = sprite.frames[0]?.texture ?? null;
            this.drawQuad(gl);
        }
        return true;
    }

    private drawAction(gl: WebGL2RenderingContext, sprite: CompiledSprite, file: CompiledActions, elapsed: number) {
        const { owner, part } = this;
        // The sum wraps round the 8 directions: camera 6 and owner 3 give 1. Actions come in
        // groups of 8, so action 2 with that facing is entry 17, wrapped round if the file has
        // fewer.
        const facing = (Camera.direction + (owner?.direction ?? 0) + 8) % 8;
        const action = file.actions[(Math.max(owner?.action ?? 0, 0) * 8 + facing) % file.actions.length];
        if (!action) return;
        const step = part.playSprite ? Math.floor(elapsed / Math.max(part.sprDelay || action.delay, 1)) : 0;
        const animation = action.animations[step % action.animations.length];
        if (!animation) return;

        const { color, size, angle } = SpriteRenderer;
        // Read before the loop, because `setLayer` overwrites `size` and `color`. A size of 100
        // keeps the frame's own scale and 50 halves it. `angle` is a copied number, so the layers'
        // angles do not add up.
        const scaleX = size[0] / 100;
        const scaleY = size[1] / 100;
        spriteColor.set(color);
        for (const layer of animation.layers) {
            SpriteRenderer.angle = angle + (part.rotateToTarget ? 0 : layer.angle);
            if (setLayer(sprite, layer, scaleX, scaleY)) this.drawQuad(gl);
        }
    }
}

/** Prepares a layer for drawing. Returns false if it has no frame. */
function setLayer(sprite: CompiledSprite, layer: ActLayer, scaleX: number, scaleY: number): boolean {
    const isTrueColor = layer.spr_type === TRUE_COLOR;
    // Layers number true-colour frames from 0, but the sprite holds them from `old_rgba_index` on:
    // with 30 there, index 2 is frame 32.
    const frame = sprite.frames[layer.index + (isTrueColor ? sprite.old_rgba_index : 0)];
    // The index is tested before the shift, which could turn a negative one into a frame of the
    // other kind.
    if (layer.index < 0 || !frame) return false;
    const { image, color, size, offset } = SpriteRenderer;
    image.texture = frame.texture ?? null;
    image.palette = !isTrueColor && sprite.rgba_index !== 0 ? (sprite.texture ?? null) : null;
    image.size[0] = frame.width;
    image.size[1] = frame.height;
    for (let i = 0; i < 4; i++) color[i] = spriteColor[i] * layer.color[i];
    // A negative width mirrors the layer: a width of 40, a scale of 1.5 and a `scaleX` of 0.5 give
    // 30, or -30 when mirrored.
    size[0] = frame.width * layer.scale[0] * scaleX * (layer.is_mirror ? -1 : 1);
    size[1] = frame.height * layer.scale[1] * scaleY;
    offset[0] = layer.pos[0];
    offset[1] = layer.pos[1];
    return true;
}
