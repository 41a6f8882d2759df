import type { Entity } from '../Entity';
import { type ActionTable, type AnimationState, ObjectTypes } from '../entityTypes';
import { findObjectType } from '../findObjectType';

const WARP_SIZE = 20;

const NO_ACTIONS: Readonly<ActionTable> = {
    IDLE: 0,
    ATTACK: -2,
    WALK: -1,
    SIT: -1,
    PICKUP: -1,
    READYFIGHT: -1,
    FREEZE: -1,
    HURT: -1,
    DIE: -1,
    FREEZE2: -1,
    ATTACK1: -1,
    ATTACK2: -1,
    ATTACK3: -1,
    SKILL: -1,
    ACTION: -1,
    SPECIAL: -1,
    PERF1: -1,
    PERF2: -1,
    PERF3: -1,
};

const ACTION_NAMES = Object.keys(NO_ACTIONS) as (keyof ActionTable)[];

type Actions = Readonly<Partial<ActionTable>>;

const PLAYER: Actions = {
    WALK: 1,
    SIT: 2,
    PICKUP: 3,
    READYFIGHT: 4,
    ATTACK1: 5,
    HURT: 6,
    FREEZE: 7,
    DIE: 8,
    FREEZE2: 9,
    ATTACK2: 10,
    ATTACK3: 11,
    SKILL: 12,
};
const WALKER: Actions = { WALK: 1 };
const MONSTER: Actions = { ...WALKER, ATTACK: 2, HURT: 3, DIE: 4 };
const COMPANION: Actions = { ...MONSTER, ATTACK2: 5, ATTACK3: 6, ACTION: 7 };

const ACTIONS_BY_TYPE: Readonly<Record<number, Actions>> = {
    [ObjectTypes.TYPE_PC]: PLAYER,
    [ObjectTypes.TYPE_DISGUISED]: PLAYER,
    [ObjectTypes.TYPE_MERC]: COMPANION,
    [ObjectTypes.TYPE_MOB]: MONSTER,
    [ObjectTypes.TYPE_NPC_ABR]: MONSTER,
    [ObjectTypes.TYPE_NPC_BIONIC]: MONSTER,
    [ObjectTypes.TYPE_WUG]: MONSTER,
    [ObjectTypes.TYPE_PET]: { ...MONSTER, SPECIAL: 5, PERF1: 6, PERF2: 7, PERF3: 8 },
    [ObjectTypes.TYPE_NPC]: WALKER,
    [ObjectTypes.TYPE_NPC2]: WALKER,
    [ObjectTypes.TYPE_HOM]: COMPANION,
    [ObjectTypes.TYPE_ELEM]: COMPANION,
    [ObjectTypes.TYPE_FALCON]: WALKER,
};

/** Mercenaries that move almost like players. */
const FIGHTER: Actions = { ...PLAYER, READYFIGHT: -1 };
const ACTIONS_BY_MERCENARY: Readonly<Record<number | string, Actions>> = {
    6017: { ...FIGHTER, DIE: 4, FREEZE2: 8 },
    6027: FIGHTER,
    6037: FIGHTER,
};

export const createAnimation = (): AnimationState => ({
    tick: 0,
    frame: 0,
    repeat: true,
    play: true,
    speed: false,
    length: false,
    next: false,
    delay: 0,
    save: false,
    cause: undefined,
});

/**
 * The actions of the body that is drawn: a person in a monster's shape moves like the monster, and a monster in a
 * person's shape like the person.
 */
function findActions({ objecttype, _job, job }: Entity): Actions | undefined {
    const own = ACTIONS_BY_TYPE[objecttype];
    if (objecttype === ObjectTypes.TYPE_MERC) return ACTIONS_BY_MERCENARY[_job] ?? own;
    const hasShape = typeof job === 'number' && job >= 0;
    if (!hasShape || (own !== PLAYER && own !== MONSTER)) return own;
    const body = ACTIONS_BY_TYPE[findObjectType(job)];
    const isOther = (body === PLAYER) !== (own === PLAYER);
    return isOther && body?.WALK !== undefined ? body : own;
}

/** Sets the action numbers for the entity's type and starts a new animation. Runs again when the type changes. */
export function initEntityAction(entity: Entity): void {
    entity.ACTION = { ...NO_ACTIONS, ...findActions(entity) };
    entity.animation = createAnimation();
    if (entity.objecttype === ObjectTypes.TYPE_WARP) entity.xSize = entity.ySize = WARP_SIZE;
}

/**
 * Updates the action numbers after a change of the body, since each kind of body numbers its actions in its own way.
 */
export function renumberActions(entity: Entity): void {
    const old = entity.ACTION;
    const actions: ActionTable = { ...NO_ACTIONS, ...findActions(entity) };
    const isSame = ACTION_NAMES.every((name) => actions[name] === old[name]);
    if (isSame) return;
    entity.ACTION = actions;
    entity.pose.renumber(old);
}
