import { clock } from '../../core/clock';
import { Client } from '../../core/files/Client';
import type { ActAction, ActAnimation, CompiledActions } from '../../Loaders/sprites/ACT';
import type { CompiledSprite } from '../../Loaders/sprites/SPR';
import { Camera } from '../../renderer/camera/Camera';
import type { LoadedPalette } from '../../renderer/files/addTextures';
import { attachPolishArtwork } from '../../renderer/sprites/attachPolishArtwork';
import { SpriteRenderer } from '../../renderer/sprites/SpriteRenderer';
import type { Entity } from '../Entity';
import type { LayerKind, SpriteFileRecord } from '../entityTypes';
import { StateConsts } from '../look/StateConsts';
import { drawSpriteLayer } from './drawSpriteLayer';
import { EntityComposite } from './EntityComposite';
import { frameIndex } from './frameIndex';
import { isSpritePolishTarget } from './isSpritePolishTarget';
import { createDrawnFile, MotionTrail, TrailStyles } from './MotionTrail';

const DIRECTIONS = 8;

const HALO_SCALE = 1.15;
const HALO_ALPHA = 0.6;
const HALO_Z_DISTANCE = 100;

/** The cart's offset in sprite pixels, by the direction that the entity shows. */
const CART_OFFSETS = [
    [0, -30],
    [30, -10],
    [40, 0],
    [30, 10],
    [0, 20],
    [-30, 10],
    [-40, 0],
    [-30, -10],
] as const;

const { OPT3 } = StateConsts;
const TRAILING_STATES =
    OPT3.QUICKEN |
    OPT3.OVERTHRUST |
    OPT3.ENERGYCOAT |
    OPT3.EXPLOSIONSPIRITS |
    OPT3.BERSERK |
    OPT3.BUNSIN |
    OPT3.HALLUCINATIONWALK;

/** The options of `readFile`. They are constants, because it runs in every frame and must not allocate memory. */
const AS_IT_IS = {};
const AS_RGBA = { to_rgba: true };
const readFile = <Content>(path: string, toRgba = false) =>
    Client.loadFile<Content>(path, undefined, undefined, toRgba ? AS_RGBA : AS_IT_IS);

/** The style of the entity's trail, which effects may have chosen; 0 without one. */
function findTrailStyle({ walk }: Entity, virtue: number, chosenStyle: number): number {
    if (!(virtue & TRAILING_STATES) && !walk.leavesTrail && !chosenStyle) return 0;
    if (virtue & OPT3.BUNSIN) return TrailStyles.ATTACK;
    return virtue & OPT3.HALLUCINATIONWALK ? TrailStyles.ECHO : chosenStyle || TrailStyles.ORDINARY;
}

/** Draws the sprite files of an entity: one frame, aligned with the files before it. */
export class ViewFilePainter {
    /** The direction that the entity shows to the camera. */
    direction = 0;
    private readonly entity: Entity;
    private action = 0;
    private virtue = 0;
    private hasHalo = false;
    private trailStyle = 0;
    private readonly trail: MotionTrail;
    /** Where the body's picture has its neck. Head and headgear are moved until their own anchor lies there. */
    private readonly anchor = new Int32Array(2);
    /** The file that is being drawn. */
    private readonly file = createDrawnFile();
    private kind: LayerKind = 'body';
    private shadowFile: SpriteFileRecord | undefined;
    private shadowKind: LayerKind = 'shadow';
    private readonly color = new Float32Array(4);

    constructor(entity: Entity) {
        this.entity = entity;
        this.trail = new MotionTrail(entity);
    }

    /** Called before the files of a frame, with the halo and the style of the trail that effects give the entity. */
    begin(hasHalo: boolean, trailStyle: number): void {
        const { entity } = this;
        const { virtue } = entity;
        this.anchor.fill(0);
        this.action = Math.max(entity.action, 0);
        this.direction = (Camera.direction + entity.direction + DIRECTIONS) % DIRECTIONS;
        this.virtue = virtue;
        this.hasHalo = hasHalo || (virtue & OPT3.ASSUMPTIO) !== 0;
        this.trailStyle = findTrailStyle(entity, virtue, trailStyle);
        // A new trail must not begin where the last one ended.
        if (!this.trailStyle) this.trail.clear();
    }

    /** Draws nothing until the files have loaded. With `isAnchor`, the files after it are aligned at this one. */
    draw({ spr, act, pal, size, toRgba }: SpriteFileRecord, kind: LayerKind, isAnchor = false): void {
        if (!spr || !act) return;
        const sprite = readFile<CompiledSprite>(spr, toRgba);
        const actions = readFile<CompiledActions>(act);
        if (!sprite || !actions) return;
        if ((kind === 'body' || kind === 'head') && isSpritePolishTarget(this.entity)) attachPolishArtwork(sprite, spr);
        const action = actions.actions[(this.action * DIRECTIONS + this.direction) % actions.actions.length];
        const frame = action && this.findFrame(action, actions.sounds, kind);
        if (!frame) return;

        const { file } = this;
        file.layers = frame.layers;
        file.sprite = sprite;
        file.source = (pal && readFile<LoadedPalette>(pal)) || sprite;
        file.scale = size;
        this.kind = kind;
        this.findOffset(frame, isAnchor);
        this.drawFile();
        if (!isAnchor || frame.pos.length === 0) return;
        this.anchor[0] = frame.pos[0].x;
        this.anchor[1] = frame.pos[0].y;
    }

    /** Draws a shadow, on the ground and below all sprites. */
    drawShadow(file: SpriteFileRecord, kind: 'shadow' | 'cartshadow'): void {
        this.shadowFile = file;
        this.shadowKind = kind;
        EntityComposite.suspend(this.queueShadow);
    }

    private readonly queueShadow = (): void => {
        SpriteRenderer.shadowQueue = true;
        try {
            SpriteRenderer.runWithDepth(true, false, false, this.drawShadowFile);
        } finally {
            SpriteRenderer.shadowQueue = false;
        }
    };

    private readonly drawShadowFile = (): void => {
        if (this.shadowFile) this.draw(this.shadowFile, this.shadowKind);
    };

    private findFrame(action: ActAction, sounds: readonly string[], kind: LayerKind): ActAnimation | undefined {
        const { entity } = this;
        const index = frameIndex(entity, action, kind, clock.now() - entity.animation.tick);
        const frame = action.animations[index];
        const sound = frame && sounds[frame.sound];
        if (sound) entity.sound.play(sound, this.action, index);
        return frame;
    }

    private findOffset({ pos }: ActAnimation, isAnchor: boolean): void {
        const { anchor, file, kind, direction } = this;
        if (kind === 'cart' || kind === 'cartshadow') {
            file.offset[0] = CART_OFFSETS[direction][0];
            file.offset[1] = CART_OFFSETS[direction][1];
            return;
        }
        const isAligned = !isAnchor && pos.length > 0;
        file.offset[0] = isAligned ? anchor[0] - pos[0].x : 0;
        file.offset[1] = isAligned ? anchor[1] - pos[0].y : 0;
    }

    private drawFile(): void {
        const { kind, virtue } = this;
        const isShadow = kind === 'shadow' || kind === 'cartshadow';
        if (!isShadow && (this.hasHalo || this.trailStyle)) EntityComposite.suspend(this.drawHaloAndTrail);
        const isAdditive = (virtue & OPT3.MARIONETTE) !== 0 || (kind !== 'shadow' && (virtue & OPT3.BERSERK) !== 0);
        this.drawLayers(1, kind, isAdditive);
    }

    private readonly drawHaloAndTrail = (): void => {
        if (this.hasHalo) SpriteRenderer.runWithDepth(true, false, false, this.drawHalo);
        if (this.trailStyle) this.trail.draw(this.file, this.kind, this.trailStyle);
    };

    private readonly drawHalo = (): void => {
        const { effectColor } = this.entity;
        const { zIndex } = SpriteRenderer;
        this.color.set(effectColor);
        effectColor.fill(1);
        effectColor[3] = HALO_ALPHA;
        SpriteRenderer.zIndex = zIndex - HALO_Z_DISTANCE;
        this.drawLayers(HALO_SCALE, undefined, true);
        SpriteRenderer.zIndex = zIndex;
        effectColor.set(this.color);
    };

    private drawLayers(enlargement: number, kind: LayerKind | undefined, isAdditive: boolean): void {
        const { layers, sprite, source, scale, offset } = this.file;
        if (!sprite || !source) return;
        for (const layer of layers) {
            drawSpriteLayer(this.entity, layer, sprite, source, scale * enlargement, offset, kind, isAdditive);
        }
    }
}
