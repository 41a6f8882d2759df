/*
 * Sorts class ids into kinds by fixed ranges, so that callers can choose folders and behaviour
 * from the number alone. The kinds aren't exclusive: Dorams are also players, and elementals also
 * lie in the monster ranges. Code that tells such kinds apart must therefore test the narrower one
 * first.
 */
import { BabyJobList } from '../../tables/jobs/BabyJobList';

/** A range of ids, first and last included. */
type IdRange = readonly [first: number, last: number];

const NPCS: readonly IdRange[] = [
    [46, 129],
    [401, 999],
    [10_001, 19_998],
    [22_301, 22_312],
    [32_767, 32_767],
    [-1, -1],
];
const MERCENARIES: readonly IdRange[] = [[6017, 6046]];
const HOMUNCULI: readonly IdRange[] = [
    [6001, 6016],
    [6048, 6052],
];
const MONSTERS: readonly IdRange[] = [
    [1001, 3999],
    [20_000, 20_833],
    [20_852, 22_300],
    [22_314, 22_321],
];
const PLAYERS: readonly IdRange[] = [
    [0, 44],
    [4001, 4361],
    [4_294_967_294, 4_294_967_294],
];
const DORAMS: readonly IdRange[] = [
    [4217, 4220],
    [4308, 4308],
    [4315, 4315],
];
const ELEMENTALS: readonly IdRange[] = [
    [2114, 2125],
    [20_816, 20_820],
];
/**
 * Falls in the gap that MONSTERS leaves between 20833 and 20852, as BIONICS does, so isMonster is
 * false for both.
 */
const ABRS: readonly IdRange[] = [[20_834, 20_837]];
const BIONICS: readonly IdRange[] = [[20_848, 20_851]];
/**
 * Neither id is in NPCS, whose first range runs from 46 to 129.
 */
const WARPS: readonly IdRange[] = [
    [45, 45],
    [139, 139],
];

/**
 * Both ends count: for NPCS, 129 matches and 130 doesn't.
 */
const isIn = (ranges: readonly IdRange[], id: number) => ranges.some(([first, last]) => id >= first && id <= last);

export function isNPC(id: number): boolean {
    return isIn(NPCS, id);
}

export function isMercenary(id: number): boolean {
    return isIn(MERCENARIES, id);
}

export function isHomunculus(id: number): boolean {
    return isIn(HOMUNCULI, id);
}

export function isMonster(id: number): boolean {
    return isIn(MONSTERS, id);
}

export function isPlayer(id: number): boolean {
    return isIn(PLAYERS, id);
}

export function isDoram(id: number): boolean {
    return isIn(DORAMS, id);
}

export function isBaby(id: number): boolean {
    return BabyJobList.includes(id);
}

export function isElem(id: number): boolean {
    return isIn(ELEMENTALS, id);
}

export function isAbr(id: number): boolean {
    return isIn(ABRS, id);
}

export function isBionic(id: number): boolean {
    return isIn(BIONICS, id);
}

export function isWarp(id: number): boolean {
    return isIn(WARPS, id);
}
