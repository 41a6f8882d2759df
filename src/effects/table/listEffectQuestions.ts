import type { EffectQuestion } from '../../core/files/nameSearch';
import { SKID } from '../../db/tables/skills/SKID';
import { nameEffect } from './looks/chooseLook';
import { fileRows } from './rows/fileRows';
import { keysWithoutParts } from './rows/keysWithoutParts';

/** The short forms of jobs at the start of skills' names. Monsters have none: their skills are called "NPC_". */
const listFamilies = (): ReadonlySet<string> =>
    new Set(Object.keys(SKID).flatMap((skill) => /^(?!NPC_)[A-Z]{2,3}_/.exec(skill)?.[0].toLowerCase() ?? []));

/**
 * Lists the effects for the search by file names. Those with known files aren't searched, but show at which moments a
 * skill has effects.
 */
export function listEffectQuestions(): EffectQuestion[] {
    const families = listFamilies();
    const describe = (key: string, isWanted: boolean): EffectQuestion => {
        const name = nameEffect(key);
        const start = name.slice(0, name.indexOf('_') + 1);
        return { key, name, family: families.has(start) ? start : '', isWanted };
    };
    return [
        ...keysWithoutParts
            .map(String)
            .filter((key) => !Object.hasOwn(fileRows, key))
            .map((key) => describe(key, true)),
        ...Object.keys(fileRows).map((key) => describe(key, false)),
    ];
}
