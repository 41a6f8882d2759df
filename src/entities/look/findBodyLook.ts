import { hasFeature } from '../../core/state/features';
import { getAdminPath, getBodyPath } from '../../db/lookups/looks/bodyPaths';
import { isCostumeJob } from '../../db/tables/jobs/isCostumeJob';
import { JOBID } from '../../db/tables/jobs/JOBID';
import type { Entity } from '../Entity';
import type { JobId } from '../entityTypes';
import { mountedJobs } from './mountedJobs';
import { shownJob } from './shownJob';

/** Each row has a second outfit and the jobs that wear it: a fourth job and its third jobs. */
const SECOND_OUTFITS: readonly (readonly [outfit: number, ...jobs: number[]])[] = [
    [JOBID.RUNE_KNIGHT_2ND, JOBID.DRAGON_KNIGHT, JOBID.RUNE_KNIGHT, JOBID.RUNE_KNIGHT_H, JOBID.RUNE_KNIGHT_B],
    [JOBID.MECHANIC_2ND, JOBID.MEISTER, JOBID.MECHANIC, JOBID.MECHANIC_H, JOBID.MECHANIC_B],
    [
        JOBID.GUILLOTINE_CROSS_2ND,
        JOBID.SHADOW_CROSS,
        JOBID.GUILLOTINE_CROSS,
        JOBID.GUILLOTINE_CROSS_H,
        JOBID.GUILLOTINE_CROSS_B,
    ],
    [JOBID.WARLOCK_2ND, JOBID.ARCH_MAGE, JOBID.WARLOCK, JOBID.WARLOCK_H, JOBID.WARLOCK_B],
    [JOBID.ARCH_BISHOP_2ND, JOBID.CARDINAL, JOBID.ARCHBISHOP, JOBID.ARCHBISHOP_H, JOBID.ARCHBISHOP_B],
    [JOBID.RANGER_2ND, JOBID.WINDHAWK, JOBID.RANGER, JOBID.RANGER_H, JOBID.RANGER_B],
    [JOBID.ROYAL_GUARD_2ND, JOBID.IMPERIAL_GUARD, JOBID.ROYAL_GUARD, JOBID.ROYAL_GUARD_H, JOBID.ROYAL_GUARD_B],
    [JOBID.GENETIC_2ND, JOBID.BIOLO, JOBID.GENETIC, JOBID.GENETIC_H, JOBID.GENETIC_B],
    [JOBID.SHADOW_CHASER_2ND, JOBID.ABYSS_CHASER, JOBID.SHADOW_CHASER, JOBID.SHADOW_CHASER_H, JOBID.SHADOW_CHASER_B],
    [JOBID.SORCERER_2ND, JOBID.ELEMENTAL_MASTER, JOBID.SORCERER, JOBID.SORCERER_H, JOBID.SORCERER_B],
    [JOBID.SURA_2ND, JOBID.INQUISITOR, JOBID.SURA, JOBID.SURA_H, JOBID.SURA_B],
    [JOBID.MINSTREL_2ND, JOBID.TROUBADOUR, JOBID.MINSTREL, JOBID.MINSTREL_H, JOBID.MINSTREL_B],
    [JOBID.WANDERER_2ND, JOBID.TROUVERE, JOBID.WANDERER, JOBID.WANDERER_H, JOBID.WANDERER_B],
];

const secondOutfits: ReadonlyMap<JobId, number> = new Map(
    SECOND_OUTFITS.flatMap(([outfit, ...jobs]) => jobs.map((job) => [job, outfit] as const)),
);

/** A body's sprite without extension, null for none, and the class whose outfit it is. */
interface BodyLook {
    readonly path: string | null;
    readonly styleJob: number | null;
}

/** The class whose outfit the entity wears on foot. */
function findStyle({ body, _job }: Entity): number {
    if (hasFeature('severalOutfits')) return body;
    return secondOutfits.get(_job) ?? Number(_job);
}

/** The body in the outfit that the entity has chosen; null when it shows the plain one. */
function findOutfit(entity: Entity): BodyLook | null {
    const { body, _job, sex, costume } = entity;
    const isPossible = body > 0 && typeof _job === 'number' && hasFeature('outfits');
    if (!isPossible || shownJob.isTransformed(entity)) return null;
    const style = findStyle(entity);
    if (!costume) return style === _job ? null : { path: getBodyPath(_job, sex, style), styleJob: style };

    // A costume that is no mount, such as a wedding dress, replaces the outfit.
    const mounted = mountedJobs.getRider(costume) === undefined ? undefined : mountedJobs.getSameMount(style, costume);
    if (mounted === undefined) return null;
    if (mountedJobs.isRiding(costume) && isCostumeJob(style)) {
        return { path: getBodyPath(mounted, sex, style, true), styleJob: null };
    }
    return mounted === costume ? null : { path: getBodyPath(costume, sex, mounted), styleJob: mounted };
}

/** Chooses the body of the class that the entity is shown as. */
export function findBodyLook(entity: Entity, isPlain = false): BodyLook {
    const { job, sex } = entity;
    const path = getBodyPath(job, sex);
    if (path && entity.isAdmin && !shownJob.hidesHead(entity)) {
        return { path: getAdminPath(sex), styleJob: null };
    }
    return (path && !isPlain && findOutfit(entity)) || { path, styleJob: null };
}
