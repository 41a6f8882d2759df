import { JobBodySpriteTable, type JobNames } from './JobBodySpriteTable';
import { JobClassLines } from './JobClassLines';

/**
 * The names of the weapon and shield files for jobs with these bodies. All jobs in a line use the name of its first
 * job.
 */
export function nameEquipment(bodies: JobNames): JobNames {
    const names = { ...bodies };
    for (const [leader, ...followers] of JobClassLines) {
        // The later jobs have no files under their own names, so if the first job has no name, they get none either.
        for (const follower of followers) names[follower] = bodies[leader];
    }
    return names;
}

/** Names in the file names of the jobs' weapons, weapon flashes and shields. */
export const JobEquipSpriteTable: JobNames = nameEquipment(JobBodySpriteTable);
