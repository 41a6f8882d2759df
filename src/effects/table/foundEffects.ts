import type { FoundEffect } from '../../core/files/nameSearch';
import { LoadedTables } from '../../db/state/LoadedTables';
import { createFoundParts } from './createFoundParts';
import { replaceStandIns } from './EffectTable';
import { listEffectQuestions } from './listEffectQuestions';

let found: readonly FoundEffect[] = [];

/**
 * Lists the animations in the effect data file. `mapStrEffectsToSkills` adds them to their skills, so no effect that
 * was found by its name uses them.
 */
function listPlayedFiles(): ReadonlySet<string> {
    const paths = Object.values(LoadedTables.StrEffectData).map(({ FilePath }) => FilePath.toLowerCase());
    return new Set(paths.map((path) => path.replaceAll('\\', '/').replace(/\.str$/, '')));
}

/** Effects that are known only by their names, with the files that were found for them in the archives. */
export const foundEffects = {
    listQuestions: listEffectQuestions,

    setFound(effects: readonly FoundEffect[]): void {
        found = effects;
        foundEffects.show();
    },

    /** Fills the effect table with the files that were found. Called again after the effect data file was read. */
    show(): void {
        const played = listPlayedFiles();
        const isFree = ({ file }: { readonly file: string }) => !played.has(file.toLowerCase().replace('%d', '1'));
        const effects = found.map((effect) => ({ ...effect, animations: effect.animations?.filter(isFree) }));
        replaceStandIns(effects.map((effect) => [effect.key, createFoundParts(effect)] as const));
    },
};
