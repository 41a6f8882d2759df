import type { EffectQuestion } from '../../core/files/nameSearch';
import { EffectIds } from '../../db/tables/skills/EffectIds';
import { fileRows } from './rows/fileRows';
import { keysWithoutParts } from './rows/keysWithoutParts';

const names = new Map(Object.entries(EffectIds).map(([name, id]) => [String(id), name]));

/** An effect's name in lower case, without "ef_". */
export const nameEffect = (key: string): string => (names.get(key) ?? key).toLowerCase().replace(/^ef_/, '');

/**
 * Lists the effects for the search by file names. Those with known files aren't searched, but show at which moments a
 * skill has effects.
 */
export const listEffectQuestions = (): EffectQuestion[] => [
    ...keysWithoutParts
        .map(String)
        .filter((key) => !Object.hasOwn(fileRows, key))
        .map((key) => ({ key, name: nameEffect(key), isWanted: true })),
    ...Object.keys(fileRows).map((key) => ({ key, name: nameEffect(key), isWanted: false })),
];
