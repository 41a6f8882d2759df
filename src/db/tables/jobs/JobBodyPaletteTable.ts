import { isCostumeJob } from './isCostumeJob';
import { JOBID } from './JOBID';
import { JobBodySpriteTable, type JobNames } from './JobBodySpriteTable';
import { JobForms } from './JobForms';

/** Names of palettes that differ from the name of the job's body. */
const OTHER_NAMES: Partial<Record<number, string>> = {
    [JOBID.CRUSADER]: '\xC5\xA9\xB7\xE7', // 크루
    [JOBID.DANCER]: '\xB4\xED\xBC\xAD', // 댄서
    [JOBID.CRUSADER2]: '\xC6\xE4\xC4\xDA\xC6\xE4\xC4\xDA_\xC5\xA9\xB7\xE7', // 페코페코_크루
    [JOBID.PRIEST_H]: '\xC7\xCF\xC0\xCC\xC7\xC1\xB8\xAE\xBD\xBA\xC6\xAE', // 하이프리스트
    [JOBID.ASSASSIN_H]: '\xBE\xEE\xBC\xBC\xBD\xC5\xC5\xA9\xB7\xCE\xBD\xBA', // 어세신크로스
    [JOBID.KNIGHT2_H]: '\xC6\xE4\xC4\xDA\xB7\xCE\xB3\xAA', // 페코로나
    [JOBID.BARD_H]: '\xC5\xA9\xB6\xF3\xBF\xEE', // 크라운
    [JOBID.CRUSADER2_H]: '\xC6\xE4\xC4\xDA\xC6\xC8\xB6\xF3', // 페코팔라
    [JOBID.RANGER]: '\xB7\xB9\xC0\xCE\xC0\xFA', // 레인저
    [JOBID.ROYAL_GUARD]: '\xB7\xCE\xBE\xE2\xB0\xA1\xB5\xE5', // 로얄가드
    [JOBID.RUNE_KNIGHT2]: '\xB7\xE9\xB5\xE5\xB7\xA1\xB0\xEF', // 룬드래곤
    [JOBID.RANGER2]: '\xBF\xEF\xC7\xC1\xB7\xB9\xC0\xCE\xC0\xFA', // 울프레인저
    [JOBID.MECHANIC2]: '\xB9\xCC\xC4\xC9\xB4\xD0_\xB8\xB6\xB5\xB5\xB1\xE2\xBE\xEE', // 미케닉_마도기어
    [JOBID.KAGEROU]: 'KAGEROU',
    [JOBID.OBORO]: 'OBORO',
    [JOBID.REBELLION]: '\xB8\xAE\xBA\xA7\xB8\xAE\xBF\xC2', // 리벨리온
    [JOBID.DO_SUMMONER]: '\xB9\xA6\xC1\xB7', // 묘족
    [JOBID.FROG_NINJA]: '\xB5\xCE\xB2\xA8\xBA\xF1\xB4\xD1\xC0\xDA', // 두꺼비닌자
    [JOBID.LION_CRUSADER_B]: '\xC5\xA9\xB7\xE7', // 크루
    [JOBID.FROG_NINJA_B]: '\xB5\xCE\xB2\xA8\xBA\xF1\xB4\xD1\xC0\xDA', // 두꺼비닌자
};

const WITHOUT_PALETTE = new Set([
    JOBID.DRUID,
    JOBID.ALITEA,
    JOBID.KARNOS,
    JOBID.DRUID_RIDING,
    JOBID.ALITEA_RIDING,
    JOBID.KARNOS_RIDING,
    JOBID.WEREWOLF,
    JOBID.WERERAPTOR,
]);

/** The names of the palettes for jobs with these bodies. */
export function nameBodyPalettes(bodies: JobNames): JobNames {
    const palettes: Partial<Record<number, string>> = {};
    for (const job of Object.keys(bodies).map(Number)) {
        if (!WITHOUT_PALETTE.has(job)) palettes[job] = OTHER_NAMES[job] ?? bodies[job];
    }
    for (const [job, ...forms] of JobForms) {
        for (const costume of forms.filter(isCostumeJob)) {
            if (job in palettes) palettes[costume] = `costume_1/${palettes[job]}`;
        }
    }
    return palettes;
}

/** The special palette name of a job, even if its body isn't known. */
export const getOtherPaletteName = (job: number): string | undefined => OTHER_NAMES[job];

/** File names of the jobs' body palettes, in the code page of the archives. */
export const JobBodyPaletteTable: JobNames = nameBodyPalettes(JobBodySpriteTable);
