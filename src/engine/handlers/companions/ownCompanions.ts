import type { Entity } from '../../../entities/Entity';
import { ObjectTypes, VanishReasons } from '../../../entities/entityTypes';
import { companions, homunculus, mercenary, pet } from '../../../player/company/companions';
import { findFighter } from '../../../windows/companions/Fighter';
import { showAccessory } from './petActs';

const COMPANIONS_BY_TYPE: Readonly<Record<number, (typeof companions)[number] | undefined>> = {
    [ObjectTypes.TYPE_PET]: pet,
    [ObjectTypes.TYPE_HOM]: homunculus,
    [ObjectTypes.TYPE_MERC]: mercenary,
};

/** Updates the player's own companion when its unit leaves the view. One that teleports will be back soon. */
export function loseCompanion({ GID }: Entity, reason: number): void {
    const isOutOfSight = reason === VanishReasons.OUTOFSIGHT || reason === VanishReasons.TELEPORT;
    for (const companion of companions) {
        if (companion.id !== 0 && companion.id === GID) companion.leave(isOutOfSight);
    }
}

/** Restores, when the player's own companion comes into view, what its entry packet doesn't tell. */
export function meetCompanion(unit: Entity): void {
    COMPANIONS_BY_TYPE[unit.objecttype]?.meet(Number(unit.GID));
    if (pet.id === unit.GID && pet.record.accessory) showAccessory(unit, pet.record.accessory);
    const fighter = findFighter(unit);
    if (!fighter) return;
    unit.attack_range = fighter.traits.companion.record.ATKRange ?? unit.attack_range;
    fighter.startAI();
}
