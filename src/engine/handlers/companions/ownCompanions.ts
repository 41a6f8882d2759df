import type { Entity } from '../../../entities/Entity';
import { ObjectTypes, VanishReasons } from '../../../entities/entityTypes';
import { companions, homunculus, mercenary, pet } from '../../../player/company/companions';

const COMPANIONS_BY_TYPE: Readonly<Record<number, (typeof companions)[number] | undefined>> = {
    [ObjectTypes.TYPE_PET]: pet,
    [ObjectTypes.TYPE_HOM]: homunculus,
    [ObjectTypes.TYPE_MERC]: mercenary,
};

/** A unit has left view: the player's own companion is out no longer. */
export function loseCompanion({ GID }: Entity, reason: number): void {
    for (const companion of companions) {
        if (companion.id !== 0 && companion.id === GID) companion.leave(reason === VanishReasons.OUTOFSIGHT);
    }
}

export function meetCompanion({ GID, objecttype }: Entity): void {
    COMPANIONS_BY_TYPE[objecttype]?.meet(Number(GID));
}
