import type { Entity } from '../../entities/Entity';
import type { CompiledFrame, CompiledSprite } from '../../Loaders/sprites/SPR';
import { GraphicsPreferences } from '../../preferences/GraphicsPreferences';
import { SpriteRenderer } from '../../renderer/sprites/SpriteRenderer';
import { DamageType } from './DamageType';

const { HEAL, MISS, DAMAGE, COMBO, COMBO_FINAL, CRIT, LUCKY, COMBO_B } = DamageType;

const LIFETIME_MS = 1500;
/** Share of its life after which a running total vanishes, unless it is the final one. */
const TOTAL_SHOWN = 0.15;
const MISS_FADE_MS = 800;
const MAX_TOTALS = 128;

const MOTION_LEFT = 1;
const MOTION_UP = 2;
const MOTION_RIGHT = 3;

/** A floating number or message, such as "miss". */
export class DamageNumber {
    readonly entity: Entity;
    /** The game tick from which the number is shown. */
    startTick: number;
    readonly type: number;
    color: readonly [red: number, green: number, blue: number, alpha: number] = [1, 1, 1, 1];
    /** Lifetime in milliseconds. */
    delay = LIFETIME_MS;
    /** The picture of a message; null for a number. */
    texture: WebGLTexture | null = null;
    /** Size in sprite pixels. */
    width = 0;
    height = 0;
    /** The digits of a number, and the sprite to which they belong. */
    glyphs: readonly CompiledFrame[] = [];
    sprite: CompiledSprite | null = null;
    /** Offset in sprite pixels. */
    offset: readonly [x: number, y: number] = [0, 0];
    /** The sound that is played when the number is first drawn. */
    soundFile: string | undefined;

    constructor(entity: Entity, startTick: number, type: number) {
        this.entity = entity;
        this.startTick = startTick;
        this.type = type;
    }
}

/** The start of the newest running total drawn for each entity. */
export type NewestTotals = Map<Entity, number>;

function floatTotal(number: DamageNumber, progress: number, newest: NewestTotals): number | undefined {
    const { entity, startTick, type } = number;
    const isReplaced = (newest.get(entity) ?? 0) > startTick;
    // With a start of 0, the next frame removes the number as too old.
    if (isReplaced || (!(type & COMBO_FINAL) && progress > TOTAL_SHOWN)) number.startTick = 0;
    if (isReplaced) return undefined;
    newest.set(entity, startTick);
    if (newest.size > MAX_TOTALS) {
        const [oldest] = newest.keys();
        newest.delete(oldest);
    }
    SpriteRenderer.position[2] += 7 + progress;
    return Math.min(progress, 0.05) * 70;
}

function floatHit(progress: number): number {
    const { position } = SpriteRenderer;
    const way = 4 * progress;
    switch (GraphicsPreferences.damageMotion) {
        case MOTION_LEFT:
            position[0] -= way;
            break;
        case MOTION_UP:
            break;
        case MOTION_RIGHT:
            position[0] += way;
            break;
        default:
            position[0] += way;
            position[1] -= way;
    }
    position[2] += 2 + 5 * Math.sin(1.5 * Math.PI * progress);
    return (1 - progress) * 4;
}

function floatHeal(progress: number): number {
    SpriteRenderer.position[2] += 2 + Math.max(progress - 0.4, 0) * 5;
    return Math.max((1 - 2 * progress) * 3, 0.8);
}

/** Draws a picture with its centre at an offset from the number's place. */
function drawPicture(texture: WebGLTexture | null, width: number, height: number, offsetX: number, offsetY: number) {
    const { size, offset, image } = SpriteRenderer;
    size[0] = width;
    size[1] = height;
    offset[0] = offsetX;
    offset[1] = offsetY;
    image.texture = texture;
    SpriteRenderer.render(false);
}

/** Draws the digits in a row, around the number's place. */
function drawGlyphs(number: DamageNumber, sprite: CompiledSprite, scaleX: number, scaleY: number): void {
    const { image } = SpriteRenderer;
    let left = -number.width / 2;
    for (const glyph of number.glyphs) {
        const { width, height, texture = null } = glyph;
        image.spr = sprite;
        image.frame = glyph;
        drawPicture(texture, width * scaleX, height * scaleY, (left + width / 2) * scaleX, 0);
        left += width;
    }
}

/** Draws the number where it is at this tick. `scale` is the skin's. */
export function drawNumber(
    number: DamageNumber,
    tick: number,
    skinScale: readonly [x: number, y: number],
    newest: NewestTotals,
): void {
    const { entity, type, color } = number;
    let progress = (tick - number.startTick) / number.delay;
    let scale: number | undefined = 1;
    SpriteRenderer.position.set(entity.position);
    if (type & (COMBO | COMBO_B)) {
        scale = floatTotal(number, progress, newest);
    } else if (type & (DAMAGE | CRIT)) {
        scale = floatHit(progress);
    } else if (type & HEAL) {
        scale = floatHeal(progress);
    } else if (type & (MISS | LUCKY)) {
        progress = (tick - number.startTick) / MISS_FADE_MS;
        SpriteRenderer.position[2] += 3.5 + 7 * progress;
        scale = 0.5;
    }
    if (scale === undefined || progress >= 1) return;
    SpriteRenderer.color.set(color);
    SpriteRenderer.color[3] = 1 - progress;
    const scaleX = scale * skinScale[0];
    const scaleY = scale * skinScale[1];
    if (number.sprite) drawGlyphs(number, number.sprite, scaleX, scaleY);
    else drawPicture(number.texture, number.width * scaleX, number.height * scaleY, number.offset[0], number.offset[1]);
}
