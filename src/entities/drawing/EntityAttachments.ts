import { Client } from '../../core/files/Client';
import { MemoryManager } from '../../core/files/MemoryManager';
import { GroundRenderer } from '../../renderer/map/ground/GroundRenderer';
import { SpriteRenderer } from '../../renderer/sprites/SpriteRenderer';
import type { Entity } from '../Entity';
import { EntityLinks } from '../EntityLinks';
import { EntityManager } from '../EntityManager';
import { type EntityId, ObjectTypes } from '../entityTypes';
import { drawSpriteAttachment, SPRITE_OPTIONS } from './drawSpriteAttachment';
import { drawStrAttachment } from './drawStrAttachment';
import { type Attachment, getFrameTick, normalizeAttachment } from './normalizeAttachment';

const STR_FOLDER = /^data\/texture\/effect\//;
/** Raises the attachments in front of an entity above its sprites. */
const SPRITE_LIFT = 0.2;
const savedColor = new Float32Array(4);

/** An animation to show on an entity: a sprite (`completeFile`, `file`, or `spr` and `act`) or an STR file. */
export interface AttachmentRecord {
    /** The animation's id. A new animation replaces those with the same id, unless it is `stackable`. */
    uid?: EntityId;
    stackable?: boolean;
    /** Game time in milliseconds; now when absent. */
    startTick?: number;
    opacity?: number;
    /** The action to show; without one it follows the direction that the entity shows. */
    frame?: number;
    /** Whether the animation turns with the entity, even if `frame` names an action. */
    direction?: boolean;
    /** The frame of the action that is shown all the time. The animation then never ends. */
    animationId?: number;
    depth?: number;
    /** Shows the animation over the head, unless the record has an offset. */
    head?: boolean;
    /** The offset in sprite pixels. */
    xOffset?: number;
    yOffset?: number;
    repeat?: boolean;
    /** Milliseconds after which a repeating animation ends; 0 for never. */
    duration?: number;
    /** Whether the animation stays on its last frame. */
    stopAtEnd?: boolean;
    /** Milliseconds a frame, in place of the file's. */
    delay?: number | false;
    /** Whether the animation is drawn behind the entity's own sprites. */
    renderBefore?: boolean;
    ignoreShadow?: boolean;
    /** Path of a sprite without its extension. */
    completeFile?: string;
    /** Name in the folder of the effect sprites. */
    file?: string;
    spr?: string;
    act?: string;
    strFile?: string;
}

function createStrEffect(entity: Entity, record: Attachment, strFile: string) {
    const path = strFile.replaceAll('\\', '/');
    const folder = path.slice(0, path.lastIndexOf('/') + 1).replace(STR_FOLDER, '');
    const { strAnimationEffect: StrAnimationEffect } = EntityLinks;
    if (!StrAnimationEffect) return undefined;
    const effect = new StrAnimationEffect(path, entity.position, record.startTick, folder);
    effect.ownerEntity = entity;
    effect.persistent = record.repeat;
    effect.xOffset = record.xOffset ?? 0;
    effect.yOffset = record.yOffset ?? 0;
    return effect;
}

/** The animations that are drawn on an entity and move with it. */
export class EntityAttachments {
    readonly list: Attachment[] = [];
    readonly entity: Entity;
    /** Attachments whose sprite has not loaded yet. */
    private readonly loading = new Set<Attachment>();
    /** Whether an attachment failed to load. An effect holder may then have nothing to show. */
    private hasMissed = false;

    constructor(entity: Entity) {
        this.entity = entity;
    }

    add(record: AttachmentRecord): void {
        if (record.uid && !record.stackable) this.drop(record.uid);
        const attachment = normalizeAttachment(record);
        if (record.strFile) {
            const strEffect = createStrEffect(this.entity, attachment, record.strFile);
            if (strEffect) this.list.push(Object.assign(attachment, { isStr: true, strEffect }));
        } else if (attachment.spr) {
            this.load(attachment, attachment.spr);
        }
    }

    /** An id may be given as a number or as its text. */
    get(uid: EntityId): AttachmentRecord | null {
        return this.list.find((record) => record.uid !== undefined && String(record.uid) === String(uid)) ?? null;
    }

    /** Whether the attachment of this record is still shown or loading. */
    has(record: AttachmentRecord): boolean {
        return this.list.includes(record as Attachment) || this.loading.has(record as Attachment);
    }

    /** Removes the attachment of this record, but no others with the same id. */
    take(record: AttachmentRecord): void {
        const index = this.list.indexOf(record as Attachment);
        if (index >= 0) this.list.splice(index, 1);
        this.loading.delete(record as Attachment);
        this.releaseHolder();
    }

    /** Removes the attachment with exactly this id, even while it loads. */
    remove(uid: EntityId): void {
        if (this.drop(uid)) this.releaseHolder();
    }

    removeIndex(index: number): void {
        this.list.splice(index, 1);
        this.releaseHolder();
    }

    /** Draws the attachments behind the entity's sprites. */
    renderBefore(now: number): void {
        this.renderPass(true, now);
    }

    render(now: number): void {
        this.renderPass(false, now);
    }

    /** Draws an attachment. True when it has ended. */
    renderAttachment(attachment: Attachment, now: number): boolean {
        if (attachment.startTick > now) return false;
        const { strEffect } = attachment;
        return strEffect
            ? drawStrAttachment(this.entity, strEffect, now)
            : drawSpriteAttachment(this.entity, attachment, now);
    }

    private load(attachment: Attachment, sprite: string): void {
        const { loading } = this;
        loading.add(attachment);
        // The action file is requested first, so that it has loaded when the animation starts. A short animation would
        // otherwise be over before it could be drawn.
        if (attachment.act) Client.loadFile(attachment.act);
        const onLoad = () => {
            if (!loading.delete(attachment)) return;
            attachment.startTick = Math.max(attachment.startTick, getFrameTick());
            this.list.push(attachment);
        };
        const onError = () => {
            const isLasting = attachment.repeat || attachment.animationId !== undefined;
            const mayCome = MemoryManager.getRetryDelayMs(sprite) !== undefined;
            if (isLasting && mayCome && this.entity.objecttype !== ObjectTypes.TYPE_EFFECT) {
                Client.loadFile(sprite, onLoad, undefined, SPRITE_OPTIONS);
            } else if (loading.delete(attachment)) {
                this.hasMissed = true;
            }
        };
        Client.loadFile(sprite, onLoad, onError, SPRITE_OPTIONS);
    }

    /** Removes the attachments with this id. Returns whether any was already shown. */
    private drop(uid: EntityId): boolean {
        const { list, loading } = this;
        for (const attachment of loading) {
            if (attachment.uid === uid) this.hasMissed = loading.delete(attachment);
        }
        const count = list.length;
        for (let i = count - 1; i >= 0; i--) {
            if (list[i].uid === uid) list.splice(i, 1);
        }
        return list.length < count;
    }

    /** Removes an effect holder that has nothing left to show. */
    private releaseHolder(): void {
        const { entity, list, loading } = this;
        if (entity.objecttype !== ObjectTypes.TYPE_EFFECT || entity.remove_tick) return;
        if (list.length > 0 || loading.size > 0) return;
        if (EntityManager.get(entity.GID) === entity) EntityManager.removeGID(entity.GID);
        entity.remove();
    }

    private renderPass(isBefore: boolean, now: number): void {
        if (this.hasMissed) {
            this.hasMissed = false;
            this.releaseHolder();
        }
        const { list, entity } = this;
        let i = 0;
        while (i < list.length && list[i].renderBefore !== isBefore) i++;
        if (i === list.length) return;

        const { position, effectColor } = entity;
        const shadow = GroundRenderer.getShadowFactor(position[0], position[1]);
        SpriteRenderer.position.set(position);
        if (!isBefore) SpriteRenderer.position[2] += SPRITE_LIFT;
        // An attachment keeps its own colours, whatever colour the entity has.
        savedColor.set(effectColor);
        effectColor.fill(1);
        try {
            while (i < list.length) {
                const attachment = list[i];
                SpriteRenderer.shadow = isBefore || attachment.ignoreShadow ? 1 : shadow;
                const hasEnded = attachment.renderBefore === isBefore && this.renderAttachment(attachment, now);
                if (hasEnded) this.removeIndex(i);
                else i++;
            }
        } finally {
            SpriteRenderer.depth = 0;
            SpriteRenderer.shadow = shadow;
            effectColor.set(savedColor);
        }
    }
}
