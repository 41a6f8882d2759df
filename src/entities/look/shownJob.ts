import { isMonster } from '../../db/lookups/looks/classIds';
import { JOBID } from '../../db/tables/jobs/JOBID';
import type { EntityFields } from '../EntityFields';
import type { JobId } from '../entityTypes';

const getTransformation = ({ _active_monster_transform, _monster_transform, _job_transform }: EntityFields) =>
    _active_monster_transform || _monster_transform || _job_transform;

/** What an entity is shown as, which may not be its own class. */
export const shownJob = {
    isTransformed: (entity: EntityFields): boolean => Boolean(getTransformation(entity)),

    find: (entity: EntityFields): JobId => getTransformation(entity) || entity.costume || entity._job,

    /** Monsters and the transformed have a head of their own, which wears nothing. */
    hidesHead(entity: EntityFields): boolean {
        const job = entity._effectiveJob;
        if (shownJob.isTransformed(entity) || job === JOBID.WEREWOLF || job === JOBID.WERERAPTOR) return true;
        return typeof job === 'number' && isMonster(job);
    },
};
