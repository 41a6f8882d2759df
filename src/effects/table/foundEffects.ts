import type { FoundEffect } from '../../core/files/nameSearch';
import { LoadedTables } from '../../db/state/LoadedTables';
import type { EffectPart } from '../EffectPart';
import { createFoundParts } from './createFoundParts';
import { EffectTable } from './EffectTable';
import { listEffectQuestions } from './listEffectQuestions';

let found: readonly FoundEffect[] = [];
/** The parts that the table has from here, by its keys. */
const shown = new Map<string, readonly EffectPart[]>();

/** Whether an effect has no parts but those that were found. */
const isFree = (key: string) => !EffectTable[key]?.length || EffectTable[key] === shown.get(key);

/** The animations of the effect data file, which adds them to their skills itself. */
function listPlayedFiles(): ReadonlySet<string> {
    const paths = Object.values(LoadedTables.StrEffectData).map(({ FilePath }) => FilePath.toLowerCase());
    return new Set(paths.map((path) => path.replaceAll('\\', '/').replace(/\.str$/, '')));
}

/** The effects whose files are not known, and what the names of the game's files tell of them. */
export const foundEffects = {
    listQuestions: listEffectQuestions,

    setFound(effects: readonly FoundEffect[]): void {
        found = effects;
        foundEffects.show();
    },

    /** Gives their parts to the effects that have none of their own; again when the effect data file has been read. */
    show(): void {
        for (const key of [...shown.keys()].filter(isFree)) EffectTable[key] = [];
        shown.clear();
        const played = listPlayedFiles();
        for (const { animations, ...effect } of found) {
            if (!isFree(effect.key)) continue;
            const others = animations?.filter(({ file }) => !played.has(file.toLowerCase().replace('%d', '1')));
            const parts = createFoundParts({ ...effect, animations: others });
            EffectTable[effect.key] = parts;
            shown.set(effect.key, parts);
        }
    },
};
