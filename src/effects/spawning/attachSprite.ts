import type { Entity } from '../../entities/Entity';
import { EntityManager } from '../../entities/EntityManager';
import { ObjectTypes } from '../../entities/entityTypes';
import type { SprPart } from '../EffectPart';
import type { EffectSpawn } from '../effectTypes';
import { createCarrier } from './createCarrier';
import { SpriteEffect } from './SpriteEffect';

const NOBODY = -1;

function findCarrier({ effect, Inst, Init: { ownerAID, ownerEntity } }: EffectSpawn<SprPart>): Entity {
    if (ownerEntity && effect.attachedEntity) return ownerEntity;
    // The invisible entity that carries the effect gets the owner's id, so that it is found when the owner's effects
    // are removed.
    const GID = ownerEntity || !ownerAID ? NOBODY : ownerAID;
    const known = EntityManager.get(GID);
    // An earlier part of the same effect may have created this entity already. If a real unit with this id has arrived
    // meanwhile, it must not carry the effect.
    if (known?.objecttype === ObjectTypes.TYPE_EFFECT) return known;
    return EntityManager.add(createCarrier(known ? NOBODY : GID, Inst.position));
}

/**
 * Makes the sprite's id. A new sprite replaces the one with the same id, but never the sprite of another hat with the
 * same look.
 */
function createUid({ Inst: { effectID, duplicateID }, Init: { ownerAID } }: EffectSpawn<SprPart>, carrier: Entity) {
    const uid = duplicateID === 0 ? effectID : `${effectID}_${duplicateID}`;
    return !ownerAID || ownerAID === carrier.GID || carrier.GID === NOBODY ? uid : `${ownerAID}-${uid}`;
}

/** Attaches the part's sprite to an entity. */
export function attachSprite(spawn: EffectSpawn<SprPart>): SpriteEffect {
    const { effect: part, Inst } = spawn;
    const carrier = findCarrier(spawn);
    return new SpriteEffect(carrier, {
        uid: createUid(spawn, carrier),
        startTick: Inst.startTick,
        file: part.file,
        head: part.head,
        repeat: Inst.persistent,
        duration: part.duration,
        stackable: part.stackable,
        stopAtEnd: part.stopAtEnd,
        xOffset: part.xOffset,
        yOffset: part.yOffset,
        delay: part.delayFrame,
        renderBefore: part.renderBeforeEntities,
        frame: part.direction ? undefined : (part.frame ?? 0),
    });
}
