import { Session } from '../../../core/state/Session';
import { spans } from '../../../core/state/spans';
import type { Entity } from '../../../entities/Entity';
import { ObjectTypes, VanishReasons } from '../../../entities/entityTypes';
import { HomunInformations } from '../../../windows/companions/HomunInformations/HomunInformations';
import { MercenaryInformations } from '../../../windows/companions/MercenaryInformations/MercenaryInformations';
import { PetInformations } from '../../../windows/companions/PetInformations/PetInformations';

const KINDS = [
    { id: 'petId', type: ObjectTypes.TYPE_PET, close: () => PetInformations.remove() },
    { id: 'homunId', type: ObjectTypes.TYPE_HOM, close: () => HomunInformations.leave() },
    { id: 'mercId', type: ObjectTypes.TYPE_MERC, close: () => MercenaryInformations.leave() },
] as const;

/** The companions that have left view. Of one that comes back, the server does not say again whose it is. */
const away = spans.stay.keep(() => ({ petId: 0, homunId: 0, mercId: 0 }));

/** A unit has left view: the player's own companion is out no longer. */
export function loseCompanion({ GID }: Entity, reason: number): void {
    for (const { id, close } of KINDS) {
        if (!Session[id] || Session[id] !== GID) continue;
        away[id] = Session[id];
        Session[id] = 0;
        if (reason !== VanishReasons.OUTOFSIGHT) close();
    }
}

export function meetCompanion({ GID, objecttype }: Entity): void {
    for (const { id, type } of KINDS) {
        if (objecttype !== type || !away[id] || away[id] !== GID) continue;
        // The player may have another one by now.
        Session[id] ||= away[id];
        away[id] = 0;
    }
}
