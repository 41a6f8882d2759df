import { JOBID } from '../../tables/jobs/JOBID';
import { JobBodyPaletteTable, nameBodyPalettes } from '../../tables/jobs/JobBodyPaletteTable';
import { JobBodySpriteTable, type JobNames } from '../../tables/jobs/JobBodySpriteTable';
import { JobEquipSpriteTable, nameEquipment } from '../../tables/jobs/JobEquipSpriteTable';
import { JobForms } from '../../tables/jobs/JobForms';
import { shareJobRow } from '../../tables/jobs/shareJobRow';

/** What was found among the names of the game's files. It stands behind the tables, whose rows always win. */
const found = { bodies: {} as JobNames, palettes: {} as JobNames, equipment: {} as JobNames };
/** Called once more names are there; undefined when none are looked for any more. */
let waiting: (() => void)[] | undefined = [];

const findBody = (job: number) => JobBodySpriteTable[job] ?? found.bodies[job];
const findEquipment = (job: number) => JobEquipSpriteTable[job] ?? found.equipment[job];

/** The names under which the archives file what a job looks like. One whose names aren't known looks like a novice. */
export const jobNames = {
    getBody: (job: number): string => (findBody(job) ?? findBody(JOBID.NOVICE))!,
    getEquipment: (job: number): string => (findEquipment(job) ?? findEquipment(JOBID.NOVICE))!,
    /** Undefined for a job that has no palettes. */
    getPalette: (job: number): string | undefined => JobBodyPaletteTable[job] ?? found.palettes[job],

    /** Names are looked for anew. */
    expectMore(): void {
        waiting ??= [];
    },

    /** Calls back if there are more names than now, and at most once. */
    whenFound(listener: () => void): void {
        waiting?.push(listener);
    },

    /** Takes the names of bodies in place of those found before, and names all that follows from them. */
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
