import { JobBodySpriteTable } from './JobBodySpriteTable';
import { JobClassLines } from './JobClassLines';

/** Names under which the jobs' weapon, weapon trail and shield sprites are filed: those of the head of their line. */
export const JobEquipSpriteTable: Partial<Record<number, string>> = { ...JobBodySpriteTable };

for (const [leader, ...followers] of JobClassLines) {
    // Nothing is filed under a follower's own name, so without the leader's it does better with none.
    for (const follower of followers) JobEquipSpriteTable[follower] = JobBodySpriteTable[leader];
}
