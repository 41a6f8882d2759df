import { SkillTree, SkillTreeCanonicalJob } from '../../../db/tables/skills/SkillTree';
import { resolveJobKey } from '../planning/jobChain';

const MARKER = /^\d+(?=\^[0-9a-f]{6})/i;
/** No job has an id between these two numbers, so such a number is part of the text. */
const isJobId = (number: number) => number < 1000 || number >= 4000;

function readMarker(line: string): string | undefined {
    const digits = MARKER.exec(line)?.[0];
    return digits !== undefined && isJobId(Number(digits)) ? digits : undefined;
}

/** Some lines begin with a job's id. Keeps only those for the given job, and removes the id. */
export function filterDescriptionByJob(text: string, job: number | undefined): string {
    const lines = text.split('\n');
    const markers = lines.map(readMarker);
    const jobs = markers.filter((marker) => marker !== undefined);
    const applying = resolveJobKey(jobs, job, SkillTree, SkillTreeCanonicalJob);
    const kept = lines.flatMap((line, index) => {
        const marker = markers[index];
        if (marker === undefined) return [line];
        return marker === applying ? [line.slice(marker.length)] : [];
    });
    return kept.join('\n');
}
