import { JobBodySpriteTable, type JobNames } from './JobBodySpriteTable';
import { JobClassLines } from './JobClassLines';

/** The names under which jobs with bodies of these names file what they hold: those of the head of their line. */
export function nameEquipment(bodies: JobNames): JobNames {
    const names = { ...bodies };
    for (const [leader, ...followers] of JobClassLines) {
        // Nothing is filed under a follower's own name, so without the leader's it does better with none.
        for (const follower of followers) names[follower] = bodies[leader];
    }
    return names;
}

/** Names under which the jobs' weapon, weapon trail and shield sprites are filed. */
export const JobEquipSpriteTable: JobNames = nameEquipment(JobBodySpriteTable);
