import type { Tint } from '../skin/painters/Painter';
import type { Shape } from '../skin/painters/traceShape';

export interface SkillExtras {
    /** The skill's highest level; 1 when absent. */
    readonly maxLevel?: number;
    /** The SP that the skill costs, at every level. A passive skill costs none. */
    readonly sp?: number;
    readonly range?: number;
    /** Whether the skill can be used at a lower level than the learned one. */
    readonly isByLevel?: boolean;
    /** The levels of the skills that must be learnt before, by their keys. */
    readonly needs?: Readonly<Record<string, number>>;
    /**
     * The skill's place in the novice's tree, which has seven places in a row. A skill without a place is in no tree.
     */
    readonly place?: number;
}

/** The key is the game's name for the id, and the name of the skill's icon. */
export type SampleSkill = readonly [id: number, key: string, name: string, Shape, Tint, text: string, SkillExtras?];

// biome-ignore format: a row for each skill
export const sampleSkills: readonly SampleSkill[] = [
    [1, 'NV_BASIC', 'Basic Skill', 'sprout', 'green', 'What everyone learns first.', { maxLevel: 9, place: 0 }],
    [142, 'NV_FIRSTAID', 'First Aid', 'bandage', 'red', 'A bandage and a kind word.', { sp: 3, range: 1, place: 1 }],
    [143, 'NV_TRICKDEAD', 'Lie Low', 'ghost', 'grey', 'The knack of not being noticed.', { needs: { NV_BASIC: 3 }, place: 2 }],
    [2, 'SM_SWORD', 'Edge Craft', 'sword', 'steel', 'Every level makes a blade bite deeper.', { maxLevel: 5, needs: { NV_BASIC: 1 }, place: 7 }],
    [5, 'SM_BASH', 'Bash', 'hammer', 'red', 'One heavy blow.\n^777777Aim it at a monster beside you.^000000', { maxLevel: 5, sp: 2, range: 1, isByLevel: true, needs: { SM_SWORD: 1 }, place: 14 }],
    [19, 'MG_FIREBOLT', 'Ember Dart', 'flame', 'orange', 'Throws an ember at a monster.\n^777777A blow or a step breaks the cast.^000000', { maxLevel: 5, sp: 3, range: 9, isByLevel: true, needs: { NV_BASIC: 2 }, place: 9 }],
    [21, 'MG_THUNDERSTORM', 'Cloudburst', 'cloud-lightning', 'blue', 'Strikes every monster near a spot.\n^777777Aim it at the ground.^000000', { maxLevel: 3, sp: 4, range: 9, isByLevel: true, needs: { MG_FIREBOLT: 1 }, place: 16 }],
    [28, 'AL_HEAL', 'Mend', 'heart', 'pink', 'Restores the HP of a friend, or your own.', { maxLevel: 5, sp: 3, range: 9, isByLevel: true, needs: { NV_FIRSTAID: 1 }, place: 8 }],
    [10000, 'GD_APPROVAL', 'Charter', 'scroll', 'gold', 'The guild is known throughout the vale.'],
    [10004, 'GD_EXTENSION', 'Long Table', 'users', 'wood', 'There is always a seat for one more.'],
];
