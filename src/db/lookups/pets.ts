import { lowerAscii } from '../../core/bytes/lowerAscii';
import type { PetInfoRecord } from '../state/contentRecords';
import { LoadedTables } from '../state/LoadedTables';
import { JobNameTable } from '../tables/jobs/JobNameTable';
import { PetEmotionTable } from '../tables/pets/PetEmotionTable';
import { PetFriendlyState } from '../tables/pets/PetFriendlyState';
import { PetHungryState } from '../tables/pets/PetHungryState';
import { PetMotion } from '../tables/pets/PetMotion';

/**
 * How hungry or friendly a pet is, in states from the highest to the lowest. A pet is in the first state whose number
 * is below its own value.
 */
type StateSteps = readonly (readonly [above: number, state: number])[];

const HUNGER_STEPS: StateSteps = [
    [90, PetHungryState.PET_FULL],
    [75, PetHungryState.PET_ENOUGH],
    [25, PetHungryState.PET_SATISFIED],
    [10, PetHungryState.PET_HUNGRY],
];
const MAX_HUNGER = 100;

const FRIENDLY_STEPS: StateSteps = [
    [900, PetFriendlyState.PET_FAMILIAR],
    [750, PetFriendlyState.PET_FRIENDLY],
    [250, PetFriendlyState.PET_NORMAL],
    [100, PetFriendlyState.PET_AWKWARD],
];
const MAX_FRIENDLY = 1000;

/** Keys in the file of the pets' talk, with its spelling mistakes. */
const HUNGER_KEYS: Readonly<Record<number, string>> = {
    [PetHungryState.PET_HUNGER]: 'hungry',
    [PetHungryState.PET_HUNGRY]: 'bit_hungry',
    [PetHungryState.PET_SATISFIED]: 'noting',
    [PetHungryState.PET_ENOUGH]: 'full',
    [PetHungryState.PET_FULL]: 'so_full',
};
const MOTION_KEYS: Readonly<Record<number, string>> = {
    [PetMotion.PM_FEEDING]: 'feeding',
    [PetMotion.PM_HUNTING]: 'hunting',
    [PetMotion.PM_DANGER]: 'danger',
    [PetMotion.PM_DEAD]: 'dead',
    [PetMotion.PM_NORMAL]: 'stand',
    [PetMotion.PM_PERFORMANCE_S]: 'perfor_s',
    [PetMotion.PM_LEVELUP]: 'levelup',
    [PetMotion.PM_PERFORMANCE1]: 'perfor_1',
    [PetMotion.PM_PERFORMANCE2]: 'perfor_2',
    [PetMotion.PM_PERFORMANCE3]: 'perfor_3',
    [PetMotion.PM_CONNENCT]: 'connect',
};

const DEFAULT_PET = 1001;
const FIRST_PET = 1000;
const LAST_PET = 3999;

/** The state of a pet with this value. It is the lowest one if the value is below all numbers or above the maximum. */
function findState(steps: StateSteps, value: number, max: number): number {
    if (value > max) return 0;
    return steps.find(([above]) => value > above)?.[1] ?? 0;
}

export function getPetHungryState(hunger: number): number {
    return findState(HUNGER_STEPS, hunger, MAX_HUNGER);
}

export function getPetFriendlyState(intimacy: number): number {
    return findState(FRIENDLY_STEPS, intimacy, MAX_FRIENDLY);
}

export function getPetHungryText(hungerState: number): string {
    return HUNGER_KEYS[hungerState] ?? 'hungry';
}

export function getPetActText(motion: number): string {
    return MOTION_KEYS[motion] ?? 'stand';
}

/**
 * The number that tells other clients what a pet says. It consists of the pet's job, hunger (two digits) and motion.
 */
export function getPetTalkNumber(job: number, motion: number, hungerState: number): number {
    return Number(`${job}${String(hungerState).padStart(2, '0')}${motion}`);
}

function findTalk(job: number, hungerState: number, motion: number): string | string[] | undefined {
    if (job < FIRST_PET || job > LAST_PET) return undefined;
    const talk = LoadedTables.PetTalkTable[lowerAscii(JobNameTable[job] ?? JobNameTable[DEFAULT_PET]!)];
    return talk?.[getPetHungryText(hungerState)]?.[getPetActText(motion)];
}

/** A line for the pet to say; false when there is none. */
export function getPetTalk(talkNumber: number): string | false {
    const digits = String(talkNumber);
    const job = Number(digits.slice(0, 4)) || DEFAULT_PET;
    const hungerState = Number(digits.slice(4, 6)) || 0;
    const motion = Number(digits.slice(6, 7)) || 0;
    if (hungerState > PetHungryState.PET_FULL || motion > PetMotion.PM_CONNENCT) return false;
    const talk = findTalk(job, hungerState, motion);
    const line = Array.isArray(talk) ? talk[Math.floor(Math.random() * 100) % talk.length] : talk;
    return typeof line === 'string' && line;
}

/** The emotion for the pet to show; false when there is none. */
export function getPetEmotion(hungerState: number, friendlyState: number, motion: number): number | false {
    return PetEmotionTable[hungerState]?.[friendlyState]?.[motion] || false;
}

export function getPetByJobID(job: number): PetInfoRecord | null {
    return LoadedTables.PetInfoTable[job] ?? null;
}

export function getPetEvolutionByJob(job: number): PetInfoRecord['Evolution'] | null {
    return getPetByJobID(job)?.Evolution ?? null;
}

export function getPetByEggID(egg: number | string): PetInfoRecord | null {
    return Object.values(LoadedTables.PetInfoTable).find((pet) => pet.PetEggID === Number(egg)) ?? null;
}
