import { TextEncoding } from '../../core/bytes/TextEncoding';
import type { EffectQuestion, JobQuestion, MountQuestion, NamePlace, NameQuestions } from '../../core/files/nameSearch';
import { JOBID } from '../tables/jobs/JOBID';
import { getOtherPaletteName } from '../tables/jobs/JobBodyPaletteTable';
import { JobBodySpriteTable } from '../tables/jobs/JobBodySpriteTable';
import { JobForms } from '../tables/jobs/JobForms';
import { MountJobTable } from '../tables/jobs/MountJobTable';
import { plainJobs } from '../tables/jobs/plainJobs';
import { RidingJobTable } from '../tables/jobs/RidingJobTable';
import { SpokenJobNames } from '../tables/jobs/SpokenJobNames';
import { BODIES, EFFECTS, HUMANS, SEX_NAMES } from './archiveNames';

const KOREAN = 'windows-949';
const PLACES: readonly NamePlace[] = [
    ...SEX_NAMES.map((sex) => {
        return { kind: 'body', folder: `${HUMANS}/${BODIES}/${sex}/`, ending: `_${sex}.spr` } as const;
    }),
    { kind: 'animation', folder: 'data/texture/effect/', ending: '.str' },
    { kind: 'sprite', folder: `${EFFECTS}/`, ending: '.spr' },
    { kind: 'sound', folder: 'data/wav/', ending: '.wav' },
];
/** Jobs on a Peco, whose constants don't name the animal. The constants of other riders do, such as `PECO_SWORD`. */
const PECO_RIDERS: readonly number[] = [JOBID.KNIGHT2, JOBID.KNIGHT2_H, JOBID.CRUSADER2, JOBID.CRUSADER2_H];

const constants = Object.entries(JOBID);
/** The rebirth, costume and baby forms of jobs, which look like the job itself. */
const forms = new Set(JobForms.flatMap(([, ...others]) => others));
const ownMounts = new Set(Object.values(MountJobTable));
const mountedJobs = new Set([...Object.values(MountJobTable), ...Object.values(RidingJobTable)]);

/**
 * Whether the job is another job's second form, for example on a mount. Both have the same name, so it can't tell them
 * apart.
 */
const isSecondForm = (constant: string, job: number) => mountedJobs.has(job) || constant.endsWith('2');

function describeJob(constant: string, job: number): JobQuestion {
    const palette = getOtherPaletteName(job);
    const name = SpokenJobNames[job] ?? constant.toLowerCase().replaceAll('_', ' ');
    const spoken = isSecondForm(constant, job) ? [] : [name];
    if (palette) spoken.push(TextEncoding.decodeString(palette, KOREAN).replaceAll('_', ''));
    return { job, constant: constant.toLowerCase(), spoken, body: JobBodySpriteTable[job], palette };
}

function describeMounts(): MountQuestion[] {
    const names = new Map(constants.map(([name, job]) => [job, name]));
    const nameKind = (mounted: number) => {
        if (PECO_RIDERS.includes(mounted)) return 'PECO';
        return ownMounts.has(mounted) ? 'own' : names.get(mounted)!.split('_')[0];
    };
    return [MountJobTable, RidingJobTable]
        .flatMap((table) => Object.entries(table))
        .map(([rider, mounted]) => ({ kind: nameKind(mounted), rider: Number(rider), mounted }))
        .filter(({ rider, mounted }) => !forms.has(rider) && !forms.has(mounted));
}

/**
 * Lists everything that the tables lack and the names of the game's files may reveal. The caller passes the effects,
 * whose table stands on a higher floor.
 */
export function listNameQuestions(effects: readonly EffectQuestion[]): NameQuestions {
    const jobs = constants.filter(([, job]) => !plainJobs.has(job) && !forms.has(job));
    return {
        places: PLACES,
        jobs: jobs.map(([constant, job]) => describeJob(constant, job)),
        mounts: describeMounts(),
        effects,
    };
}
