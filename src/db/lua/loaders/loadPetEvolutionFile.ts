/*
 * Adds evolution recipes and automatic feeding to pets that are already in
 * LoadedTables.PetInfoTable. The Lua file's main() calls the functions in globals, and both find
 * their pet through its egg.
 */
import { findEntry } from '../../findEntry';
import type { PetInfoRecord } from '../../state/contentRecords';
import { LoadedTables } from '../../state/LoadedTables';
import { loadLuaTable } from '../luaLoads';
import { toNumber } from '../machine/luaText';

/**
 * Goes from egg to job to pet, so both tables must be filled before.
 */
function findByEgg(egg: unknown): PetInfoRecord | undefined {
    const job = findEntry(LoadedTables.PetEggTable, toNumber(egg));
    return job === undefined ? undefined : findEntry(LoadedTables.PetInfoTable, job);
}

const globals = {
    InsertEvolutionRecipeLGU(baseEgg: unknown, targetEgg: unknown, material: unknown, amount: unknown): number {
        const pet = findByEgg(baseEgg);
        if (!pet) {
            console.warn(`[PetEvolution] Unknown base EggID ${toNumber(baseEgg)}`);
            // An unknown egg only gives a warning. Throwing would end main() and lose the recipes
            // after this one.
            return 1;
        }
        const target = toNumber(targetEgg);
        pet.Evolution ??= {};
        // Each call brings one material, so a target that needs three materials gets a list of
        // three entries.
        pet.Evolution[target] ??= [];
        pet.Evolution[target].push({ MaterialID: toNumber(material), Amount: toNumber(amount) });
        return 1;
    },
    InsertPetAutoFeeding(egg: unknown): number {
        const pet = findByEgg(egg);
        if (pet) pet.AutoFeeding = true;
        else console.warn(`[PetAutoFeeding] Unknown EggID ${toNumber(egg)}`);
        return 1;
    },
    main: undefined,
};

/** Loads the evolutions of pets, which must be loaded before. Returns whether the file was used. */
export async function loadPetEvolutionFile(path: string): Promise<boolean> {
    return (await loadLuaTable({ name: 'loadPetEvolutionFile', path, globals, pass: 'main()' })) === 'loaded';
}
