import { MountJobTable } from '../../db/tables/jobs/MountJobTable';
import { RidingJobTable } from '../../db/tables/jobs/RidingJobTable';
import type { JobId } from '../entityTypes';

/** Turns a table around. Where several jobs share a mount, the lowest job counts. */
function invert(table: Readonly<Record<number, number>>): ReadonlyMap<JobId, number> {
    const riders = new Map<JobId, number>();
    for (const [job, mounted] of Object.entries(table)) {
        if (!riders.has(mounted)) riders.set(mounted, Number(job));
    }
    return riders;
}

const ownMountRiders = invert(MountJobTable);
const ridingRiders = invert(RidingJobTable);

/** The classes that show a job on its mount. */
export const mountedJobs = {
    /** The job that sits on the mount; undefined for a class on foot. */
    getRider: (job: JobId): number | undefined => ownMountRiders.get(job) ?? ridingRiders.get(job),

    /** Whether the class sits on one of the mounts that every job can have. */
    isRiding: (job: JobId): boolean => ridingRiders.has(job),

    /** The class that shows `job` on the same kind of mount as `mounted`. */
    getSameMount: (job: number, mounted: JobId): number | undefined =>
        (ridingRiders.has(mounted) ? RidingJobTable : MountJobTable)[job],
};
