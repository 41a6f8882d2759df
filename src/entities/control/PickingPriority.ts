import { ObjectTypes as T } from '../entityTypes';

const LOWEST = { [T.TYPE_EFFECT]: -1, [T.TYPE_FALCON]: -1, [T.TYPE_WUG]: -1 };

/**
 * Which entity is picked where several lie under the pointer, by object type. The highest number wins; other types
 * count as 0.
 */
export const PickingPriority: Record<'Normal' | 'Support', Partial<Record<number, number>>> = {
    Normal: {
        [T.TYPE_MOB]: 3,
        [T.TYPE_NPC_ABR]: 3,
        [T.TYPE_NPC_BIONIC]: 3,
        [T.TYPE_ITEM]: 2,
        [T.TYPE_ITEM2]: 2,
        [T.TYPE_NPC]: 1,
        [T.TYPE_NPC2]: 1,
        ...LOWEST,
    },
    /** The priorities while the player aims a skill for friends. */
    Support: {
        [T.TYPE_PC]: 3,
        [T.TYPE_DISGUISED]: 3,
        [T.TYPE_HOM]: 3,
        [T.TYPE_MERC]: 3,
        [T.TYPE_ELEM]: 3,
        [T.TYPE_MOB]: 2,
        [T.TYPE_NPC_ABR]: 2,
        [T.TYPE_NPC_BIONIC]: 2,
        [T.TYPE_PET]: 1,
        ...LOWEST,
    },
};
