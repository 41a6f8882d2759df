/*
 * Draws one sprite attachment of an entity for a given moment and tells the caller whether it is
 * over. The action comes from the view direction or from a fixed number, and the picture from the
 * time since the attachment's start tick. The chosen layers are then left in the module's
 * `current` record, from which the callback run by `SpriteRenderer.runWithDepth` reads them, so
 * the record must be filled before that call.
 */
import { Client } from '../../core/files/Client';
import type { ActAction, ActLayer, CompiledActions } from '../../Loaders/sprites/ACT';
import type { CompiledSprite } from '../../Loaders/sprites/SPR';
import { Camera } from '../../renderer/camera/Camera';
import { SpriteRenderer } from '../../renderer/sprites/SpriteRenderer';
import type { Entity } from '../Entity';
import type { Attachment } from './normalizeAttachment';

export const SPRITE_OPTIONS = { to_rgba: true } as const;

const DEFAULT_DELAY_MS = 100;
const Z_INDEX_BEFORE = 1;
const Z_INDEX_AFTER = 500;
const AT_FEET = [0, 0];
const AT_HEAD = [0, -100];

/** The arguments for `drawLayers`. It is called back without arguments, so they are stored here. */
const current: { entity?: Entity; sprite?: CompiledSprite; layers: ActLayer[]; offset: ArrayLike<number> } = {
    layers: [],
    offset: AT_FEET,
};

function drawLayers(): void {
    const { entity, sprite, layers, offset } = current;
    if (!entity || !sprite) return;
    for (const layer of layers) entity.renderLayer(layer, sprite, sprite, 1, offset);
}

function findAction(entity: Entity, { direction, frame }: Attachment, { actions }: CompiledActions) {
    // Camera 3 and entity 7 give (3 + 7 + 8) % 8 = 2. Without `direction`, `frame` selects the
    // action, not a picture within it.
    const index = direction ? (Camera.direction + entity.direction + 8) % 8 : frame;
    // The index wraps round in files with fewer actions; a file without actions gives undefined,
    // which ends the attachment.
    return actions[index % actions.length] as ActAction | undefined;
}

/** Draws the attachment as it is at this time; true when it has ended. */
export function drawSpriteAttachment(entity: Entity, attachment: Attachment, now: number): boolean {
    const { spr, act, animationId, repeat, duration, head, position } = attachment;
    if (!spr || !act) return true;
    const sprite = Client.loadFile<CompiledSprite>(spr, undefined, undefined, SPRITE_OPTIONS);
    const actions = Client.loadFile<CompiledActions>(act);
    // Files that haven't loaded yet don't count as an end, so a later call can still draw the
    // attachment.
    if (!sprite?.frames.length || !actions) return false;

    const action = findAction(entity, attachment, actions);
    if (!action) return true;
    const elapsed = Math.max(now - attachment.startTick, 0);
    const isHeld = animationId !== undefined;
    // `duration` limits only repeating attachments; one held at `animationId` ignores it.
    if (!isHeld && repeat && duration > 0 && elapsed >= duration) return true;

    const step = Math.floor(elapsed / Math.max(attachment.delay || action.delay || DEFAULT_DELAY_MS, 1));
    const last = action.animations.length - 1;
    // With 4 pictures of 100 ms, 650 ms is step 6: a repeating attachment shows picture 2, any
    // other stays at 3. `??` lets an `animationId` of 0 hold the first picture.
    const frame = animationId ?? (repeat ? step % (last + 1) : Math.min(step, last));
    const layers = action.animations[frame]?.layers;
    if (layers) {
        current.entity = entity;
        current.sprite = sprite;
        current.layers = layers;
        current.offset = position || (head ? AT_HEAD : AT_FEET);
        entity.effectColor[3] = attachment.opacity;
        SpriteRenderer.depth = attachment.depth;
        SpriteRenderer.zIndex = attachment.renderBefore ? Z_INDEX_BEFORE : Z_INDEX_AFTER;
        SpriteRenderer.runWithDepth(true, false, false, drawLayers);
        current.entity = current.sprite = undefined;
    }
    // True as soon as the last picture is reached, at 300 ms in that example, and this call has
    // already drawn it.
    return !isHeld && !repeat && !attachment.stopAtEnd && step >= last;
}
