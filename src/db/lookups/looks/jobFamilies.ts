/*
 * Answers whether a job belongs to a family, whichever of its forms the player has. Each function
 * is a plain lookup in one of the exported sets, so code that uses a set directly gets the same
 * answer as code that calls the function. The sets are shared and can be changed, so callers must
 * treat them as read-only. A new form of a job has to be added here by hand, and separately to the
 * job lists in attackMotions.ts, which aren't derived from these.
 */
import { JOBID } from '../../tables/jobs/JOBID';

/** Families of jobs: each contains a job with its reborn, later, baby and mounted forms. */
export const jobFamilies = {
    S_JOBS_ASSASSIN: new Set<number>([
        JOBID.ASSASSIN,
        JOBID.ASSASSIN_H,
        JOBID.GUILLOTINE_CROSS,
        JOBID.GUILLOTINE_CROSS_H,
        JOBID.SHADOW_CROSS,
        JOBID.ASSASSIN_B,
        JOBID.GUILLOTINE_CROSS_B,
        JOBID.DOG_ASSASSIN,
        JOBID.DOG_ASSA_X,
        JOBID.DOG_G_CROSS,
        JOBID.DOG_ASSASSIN_B,
        JOBID.DOG_G_CROSS_B,
        JOBID.SHADOW_CROSS_RIDING,
    ]),
    S_JOBS_HUNTER: new Set<number>([
        JOBID.HUNTER,
        JOBID.HUNTER_H,
        JOBID.RANGER,
        JOBID.RANGER_H,
        JOBID.WINDHAWK,
        JOBID.WINDHAWK2,
        JOBID.HUNTER_B,
        JOBID.RANGER_B,
        JOBID.OSTRICH_HUNTER,
        JOBID.OSTRICH_SNIPER,
        JOBID.OSTRICH_RANGER,
        JOBID.OSTRICH_HUNTER_B,
        JOBID.OSTRICH_RANGER_B,
        JOBID.WINDHAWK_RIDING,
    ]),
    S_JOBS_MONK: new Set<number>([
        JOBID.MONK,
        JOBID.MONK_H,
        JOBID.SURA,
        JOBID.SURA_H,
        JOBID.SURA_2ND,
        JOBID.INQUISITOR,
        JOBID.MONK_B,
        JOBID.SURA_B,
        JOBID.SHEEP_MONK,
        JOBID.SHEEP_CHAMP,
        JOBID.SHEEP_SURA,
        JOBID.SHEEP_MONK_B,
        JOBID.SHEEP_SURA_B,
        JOBID.INQUISITOR_RIDING,
    ]),
    S_JOBS_SN: new Set<number>([
        JOBID.SUPERNOVICE,
        JOBID.SUPERNOVICE2,
        JOBID.HYPER_NOVICE,
        JOBID.SUPERNOVICE_B,
        JOBID.SUPERNOVICE2_B,
        JOBID.RADERE_SNOVICE,
        JOBID.RADERE_SNOVICE2,
        JOBID.RADERE_SNOVICE_B,
        JOBID.RADERE_SNOVICE2_B,
        JOBID.HYPER_NOVICE_RIDING,
    ]),
    S_JOBS_TAEKWON: new Set<number>([
        JOBID.TAEKWON,
        JOBID.STAR,
        JOBID.STAR2,
        JOBID.LINKER,
        JOBID.STAR_EMPEROR,
        JOBID.STAR_EMPEROR2,
        JOBID.SOUL_REAPER,
        JOBID.SKY_EMPEROR,
        JOBID.SKY_EMPEROR2,
        JOBID.SOUL_ASCETIC,
        JOBID.TAEKWON_B,
        JOBID.STAR_B,
        JOBID.STAR2_B,
        JOBID.LINKER_B,
        JOBID.STAR_EMPEROR_B,
        JOBID.STAR_EMPEROR2_B,
        JOBID.SOUL_REAPER_B,
        JOBID.RADERE_TAEKWON,
        JOBID.RADERE_STAR,
        JOBID.FROG_LINKER,
        JOBID.RADERE_TAEKWON_B,
        JOBID.RADERE_STAR_B,
        JOBID.FROG_LINKER_B,
        JOBID.HAETAE_STAR_EMPEROR,
        JOBID.HAETAE_SOUL_REAPER,
        JOBID.HAETAE_STAR_EMPEROR_B,
        JOBID.HAETAE_SOUL_REAPER_B,
        JOBID.SKY_EMPEROR_RIDING,
        JOBID.SOUL_ASCETIC_RIDING,
    ]),
    S_JOBS_GS: new Set<number>([
        JOBID.GUNSLINGER,
        JOBID.REBELLION,
        JOBID.NIGHT_WATCH,
        JOBID.GUNSLINGER_B,
        JOBID.REBELLION_B,
        JOBID.PECO_GUNNER,
        JOBID.PECO_REBELLION,
        JOBID.NIGHT_WATCH_RIDING,
        JOBID.PECO_GUNNER_B,
        JOBID.PECO_REBELLION_B,
    ]),
    S_JOBS_RG: new Set<number>([
        JOBID.ROYAL_GUARD,
        JOBID.ROYAL_GUARD_H,
        JOBID.ROYAL_GUARD2,
        JOBID.ROYAL_GUARD2_H,
        JOBID.IMPERIAL_GUARD,
        JOBID.ROYAL_GUARD_B,
        JOBID.ROYAL_GUARD2_B,
        JOBID.LION_ROYAL_GUARD,
        JOBID.LION_ROYAL_GUARD_B,
        JOBID.IMPERIAL_GUARD_RIDING,
    ]),
    S_JOBS_MADO: new Set<number>([JOBID.MECHANIC2, JOBID.MECHANIC2_H, JOBID.MECHANIC2_B, JOBID.MEISTER2]),
};

/**
 * True for mounted forms such as DOG_ASSASSIN as well, which the ASSASSINS list in
 * attackMotions.ts doesn't contain.
 */
export function isAssassin(job: number): boolean {
    return jobFamilies.S_JOBS_ASSASSIN.has(job);
}

export function isHunter(job: number): boolean {
    return jobFamilies.S_JOBS_HUNTER.has(job);
}

/**
 * Wider than MONKS in attackMotions.ts, which leaves out the SHEEP_ forms.
 */
export function isMonk(job: number): boolean {
    return jobFamilies.S_JOBS_MONK.has(job);
}

/**
 * False for a plain novice, unlike the NOVICES list in attackMotions.ts, which mixes both.
 */
export function isSuperNovice(job: number): boolean {
    return jobFamilies.S_JOBS_SN.has(job);
}

/**
 * Covers both branches that follow TAEKWON, the STAR and the LINKER jobs, so it can't be used to
 * tell them apart.
 */
export function isTaeKwon(job: number): boolean {
    return jobFamilies.S_JOBS_TAEKWON.has(job);
}

export function isGunslinger(job: number): boolean {
    return jobFamilies.S_JOBS_GS.has(job);
}

/**
 * Begins at ROYAL_GUARD: a CRUSADER gives false, although its weapons share a row with this family
 * in attackMotions.ts.
 */
export function isRoyalGuard(job: number): boolean {
    return jobFamilies.S_JOBS_RG.has(job);
}

/**
 * Tells a form of the job rather than the job itself: MECHANIC2 and MEISTER2 give true, MECHANIC
 * and MEISTER false.
 */
export function isMadogear(job: number): boolean {
    return jobFamilies.S_JOBS_MADO.has(job);
}
