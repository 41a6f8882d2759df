import type { EntityRecord } from './applyEntityRecord';
import type { Entity } from './Entity';

/** Looks that an entity was never given keep those of the other. */
const given = <Id>(id: Id) => (id === -1 ? undefined : id);

/**
 * What an entity passes on to the one that is already registered under its id: what it is, where it stands and how it
 * looks. The other keeps its parts, and with them its name, life, attachments and walk speed.
 */
export function toEntityRecord(entity: Entity): EntityRecord {
    const { _worn } = entity;
    return {
        objecttype: entity.objecttype,
        AID: entity.AID || undefined,
        creatorGID: entity.creatorGID || undefined,
        sex: given(entity._sex),
        job: given(entity._job),
        position: entity.position,
        direction: entity.direction,
        headDir: entity.headDir,
        hideShadow: entity.hideShadow,
        head: given(entity._head),
        headpalette: entity._headpalette || undefined,
        bodypalette: entity._bodypalette || undefined,
        weapon: given(_worn.weapon),
        shield: given(_worn.shield),
        accessory: given(_worn.accessory),
        accessory2: given(_worn.accessory2),
        accessory3: given(_worn.accessory3),
        robe: given(_worn.robe),
    };
}
