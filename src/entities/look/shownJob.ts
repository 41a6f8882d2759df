import { isMonster } from '../../db/lookups/looks/classIds';
import { JOBID } from '../../db/tables/jobs/JOBID';
import type { Entity } from '../Entity';
import type { JobId } from '../entityTypes';

const getTransformation = ({ active_monster_transform, monster_transform, job_transform }: Entity) =>
    active_monster_transform || monster_transform || job_transform;

/** The class that an entity is drawn as. A transformation or a costume replaces its own class. */
export const shownJob = {
    isTransformed: (entity: Entity): boolean => Boolean(getTransformation(entity)),

    find: (entity: Entity): JobId => getTransformation(entity) || entity.costume || entity._job,

    /** Monsters and the transformed have a head of their own, which wears nothing. */
    hidesHead(entity: Entity): boolean {
        const { job } = entity;
        if (shownJob.isTransformed(entity) || job === JOBID.WEREWOLF || job === JOBID.WERERAPTOR) return true;
        return typeof job === 'number' && isMonster(job);
    },
};
