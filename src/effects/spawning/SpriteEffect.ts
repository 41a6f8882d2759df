import type { AttachmentRecord } from '../../entities/drawing/EntityAttachments';
import type { Entity } from '../../entities/Entity';
import type { EffectObject } from '../effectTypes';

/**
 * An effect's sprite that an entity carries. The entity's attachments draw, repeat and end it; this object only lets
 * the effect manager find and remove it.
 */
export class SpriteEffect implements EffectObject {
    static readonly ready = true;
    readonly ready = false;
    needCleanUp = false;
    private readonly carrier: Entity;
    private readonly record: AttachmentRecord;

    constructor(carrier: Entity, record: AttachmentRecord) {
        this.carrier = carrier;
        this.record = record;
        carrier.attachments.add(record);
    }

    static beforeRender(): void {}

    static afterRender(): void {}

    render(): void {}

    isOver(): boolean {
        return !this.carrier.attachments.has(this.record);
    }

    end(): void {
        this.carrier.attachments.take(this.record);
    }
}
