import type { Entity } from '../../entities/Entity';
import { EntityManager } from '../../entities/EntityManager';
import { ObjectTypes } from '../../entities/entityTypes';
import type { SprPart } from '../EffectPart';
import type { EffectSpawn } from '../effectTypes';
import { createCarrier } from './createCarrier';

const NOBODY = -1;

function findCarrier({ effect, Inst, Init: { ownerAID, ownerEntity } }: EffectSpawn<SprPart>): Entity {
    if (ownerEntity && effect.attachedEntity) return ownerEntity;
    // Under the owner's id a holder is found again when the owner's effects are removed.
    const GID = ownerEntity || !ownerAID ? NOBODY : ownerAID;
    const known = EntityManager.get(GID);
    // An earlier part of the same effect may have made it; a unit that has arrived since must not become a holder.
    if (known?.objecttype === ObjectTypes.TYPE_EFFECT) return known;
    return EntityManager.add(createCarrier(known ? NOBODY : GID, Inst.position));
}

/** Hangs a sprite on an entity, whose attachments draw, loop and end it. */
export function spawnSprEffect(spawn: EffectSpawn<SprPart>): void {
    const { effect: part, Inst } = spawn;
    findCarrier(spawn).attachments.add({
        uid: Inst.duplicateID === 0 ? Inst.effectID : `${Inst.effectID}_${Inst.duplicateID}`,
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
