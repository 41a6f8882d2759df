import { JOBID } from '../../tables/jobs/JOBID';
import { JobBodyPaletteTable, nameBodyPalettes } from '../../tables/jobs/JobBodyPaletteTable';
import { JobBodySpriteTable, type JobNames } from '../../tables/jobs/JobBodySpriteTable';
import { JobEquipSpriteTable, nameEquipment } from '../../tables/jobs/JobEquipSpriteTable';
import { JobForms } from '../../tables/jobs/JobForms';
import { shareJobRow } from '../../tables/jobs/shareJobRow';

/** Names that were found among the game's files. They are used only where the tables have none. */
const found = { bodies: {} as JobNames, palettes: {} as JobNames, equipment: {} as JobNames };
/** Functions to call when more names are found; undefined when the search is over. */
let waiting: (() => void)[] | undefined = [];

const findBody = (job: number) => JobBodySpriteTable[job] ?? found.bodies[job];
const findEquipment = (job: number) => JobEquipSpriteTable[job] ?? found.equipment[job];

/** Names of the files with a job's looks. A job without known names looks like a novice. */
export const jobNames = {
    getBody: (job: number): string => (findBody(job) ?? findBody(JOBID.NOVICE))!,
    getEquipment: (job: number): string => (findEquipment(job) ?? findEquipment(JOBID.NOVICE))!,
    /** The name of the job's palette files; undefined for a job without palettes. */
    getPalette: (job: number): string | undefined => JobBodyPaletteTable[job] ?? found.palettes[job],

    /** Notes that a new search for names has begun. */
    expectMore(): void {
        waiting ??= [];
    },

    /** Calls back once, if the search finds names that aren't known yet. */
    whenFound(listener: () => void): void {
        waiting?.push(listener);
    },

    /** Replaces the found names of bodies, and derives the names of palettes and equipment from them. */
    setFound(names: JobNames): void {
        const bodies = { ...names };
        for (const [job, ...forms] of JobForms) shareJobRow(bodies, job, forms);
        const all = { ...bodies, ...JobBodySpriteTable };
        const isNew = JSON.stringify(bodies) !== JSON.stringify(found.bodies);
        Object.assign(found, { bodies, palettes: nameBodyPalettes(all), equipment: nameEquipment(all) });
        const listeners = waiting ?? [];
        waiting = undefined;
        if (isNew) for (const listener of listeners) listener();
    },
};
