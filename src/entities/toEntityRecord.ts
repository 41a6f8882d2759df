import type { EntityRecord } from './applyEntityRecord';
import type { Entity } from './Entity';

/** Returns undefined for a look that was never set, so that the other entity keeps its own. */
const given = <Id>(id: Id) => (id === -1 ? undefined : id);

/**
 * Lists what an entity passes on to the one already registered under its id: its kind, place and look. The other one
 * keeps its name, life, attachments and walk speed.
 */
export function toEntityRecord(entity: Entity): EntityRecord {
    const { worn } = entity.view;
    return {
        objecttype: entity.objecttype,
        AID: entity.AID || undefined,
        creatorGID: entity.creatorGID || undefined,
        sex: given(entity.sex),
        job: given(entity._job),
        position: entity.position,
        direction: entity.direction,
        headDir: entity.headDir,
        hideShadow: entity.hideShadow,
        head: given(entity.head),
        headpalette: entity.headpalette || undefined,
        bodypalette: entity.bodypalette || undefined,
        weapon: given(worn.weapon),
        shield: given(worn.shield),
        accessory: given(worn.accessory),
        accessory2: given(worn.accessory2),
        accessory3: given(worn.accessory3),
        robe: given(worn.robe),
    };
}
