import { Entity } from '../../../entities/Entity';
import { EntityManager } from '../../../entities/EntityManager';
import { ObjectTypes } from '../../../entities/entityTypes';
import { StateConsts } from '../../../entities/look/StateConsts';

const ANIMALS = {
    falcon: { objecttype: ObjectTypes.TYPE_FALCON, suffix: '_FALCON', hideShadow: true },
    wug: { objecttype: ObjectTypes.TYPE_WUG, suffix: '_WUG', hideShadow: false },
};
/** Milliseconds a cell by which an animal is faster than its owner. */
const LEAD_MS = 50;

type HuntingAnimal = keyof typeof ANIMALS;

/** The kinds of hunting animals, each with its bit in the owner's effect state. */
export const HUNTING_ANIMALS: readonly (readonly [kind: HuntingAnimal, bit: number])[] = [
    ['falcon', StateConsts.EffectState.FALCON],
    ['wug', StateConsts.EffectState.WUG],
];

/** Puts a hunter's falcon or wolf, of which the server knows nothing, on its owner's cell. */
export function placeAnimal(owner: Entity, kind: HuntingAnimal): void {
    const { objecttype, suffix, hideShadow } = ANIMALS[kind];
    const GID = `${owner.GID}${suffix}`;
    // The animal may still be there: it stays when its owner vanishes by playing dead.
    const animal = owner[kind] ?? EntityManager.get(GID) ?? new Entity();
    owner[kind] = animal;
    animal.set({
        objecttype,
        GID,
        PosDir: [owner.position[0], owner.position[1], 0],
        job: `${owner._job}${suffix}`,
        speed: Math.max(owner.walk.speed - LEAD_MS, 1),
        name: '',
        hideShadow,
    });
    EntityManager.add(animal);
}

export function dismissAnimal(owner: Entity, kind: HuntingAnimal, reason?: number): void {
    const animal = owner[kind];
    if (!animal) return;
    owner[kind] = null;
    EntityManager.removeGID(animal.GID);
    animal.remove(reason);
}
