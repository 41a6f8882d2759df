import { JOBID } from '../tables/jobs/JOBID';

interface TabRule {
    readonly tab: number;
    /** The rule applies to all jobs whose id is lower than this. */
    readonly below: number;
    /** Ranges of further jobs, first and last included. */
    readonly runs: readonly (readonly [first: number, last: number])[];
}

const only = (job: number) => [job, job] as const;

/** Rules for the tab of a job; the first one that fits counts. */
const RULES: readonly TabRule[] = [
    {
        tab: 1,
        below: JOBID.KNIGHT,
        runs: [only(JOBID.TAEKWON), [JOBID.SUPERNOVICE, JOBID.NINJA], only(JOBID.DO_SUMMONER), only(JOBID.DRUID)],
    },
    {
        tab: 2,
        below: JOBID.NOVICE_H,
        runs: [
            only(JOBID.STAR),
            only(JOBID.LINKER),
            [JOBID.KAGEROU, JOBID.REBELLION],
            only(JOBID.SUPERNOVICE2),
            only(JOBID.SPIRIT_HANDLER),
            only(JOBID.KARNOS),
        ],
    },
    {
        tab: 1,
        below: 0,
        runs: [
            [JOBID.NOVICE_H, JOBID.THIEF_H],
            [JOBID.NOVICE_B, JOBID.THIEF_B],
            only(JOBID.DO_SUMMONER_B),
            only(JOBID.NINJA_B),
            only(JOBID.TAEKWON_B),
            only(JOBID.GUNSLINGER_B),
        ],
    },
    {
        tab: 2,
        below: JOBID.RUNE_KNIGHT,
        runs: [
            [JOBID.KNIGHT_B, JOBID.DANCER_B],
            [JOBID.KAGEROU_B, JOBID.REBELLION_B],
        ],
    },
    {
        tab: 3,
        below: JOBID.DRAGON_KNIGHT,
        runs: [
            only(JOBID.STAR_EMPEROR),
            only(JOBID.SOUL_REAPER),
            [JOBID.RUNE_KNIGHT_B, JOBID.SHADOW_CHASER_B],
            only(JOBID.ALITEA),
        ],
    },
    { tab: 4, below: JOBID.TROUVERE + 1, runs: [[JOBID.SKY_EMPEROR, JOBID.HYPER_NOVICE]] },
];

/** The tab of the skill window that shows a job's skills. */
export function getSkillTab(job: number): number {
    const fits = ({ below, runs }: TabRule) => job < below || runs.some(([first, last]) => job >= first && job <= last);
    const rule = RULES.find(fits);
    if (!rule) console.error(`[loadSkillTreeViewData] Failed to find inherith list job: (${job})`);
    return rule?.tab ?? 1;
}
