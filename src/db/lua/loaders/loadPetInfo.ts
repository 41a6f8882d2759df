/*
 * Builds the pet records by joining six Lua tables. PASS sends every key and value to AddPetValue,
 * which collects them in one Map per table; buildPets then joins the Maps by job. The shared
 * tables are replaced only after a complete load, so a missing or faulty file leaves the earlier
 * pets in place.
 */
import type { PetInfoRecord } from '../../state/contentRecords';
import { createTable } from '../../state/createTable';
import { LoadedTables } from '../../state/LoadedTables';
import { loadLuaTable } from '../luaLoads';
import { plainValue, serverText } from '../machine/luaText';

const TABLES = [
    'PetEggItemID_PetJobID',
    'PetNameTable',
    'PetStringTable',
    'PetIllustNameTable_Eng',
    'PetAccIDs',
    'PetAccActNameTable',
] as const;

/** Tables with texts for players. The other tables have names of files. */
const SHOWN_TABLES = ['PetNameTable', 'PetStringTable'];

type PetTables = Record<(typeof TABLES)[number], Map<unknown, unknown>>;

/**
 * Makes one Lua loop per name in TABLES. A table that the file doesn't define makes pairs fail,
 * and with it the whole load.
 */
const PASS = TABLES.map((name) => `for key, value in pairs(${name}) do AddPetValue('${name}', key, value) end`).join(
    '\n',
);

function buildPets(tables: PetTables): Record<string, PetInfoRecord> {
    const pets = createTable<PetInfoRecord>();
    for (const [egg, job] of tables.PetEggItemID_PetJobID) {
        const name = (tables.PetNameTable.get(job) ?? null) as string | null;
        // Accessories are found by name, not by job: a pet named Poring is looked up as
        // ACC_PORING, and the number found there then leads to PetAcc_Name.
        const accessory = (tables.PetAccIDs.get(`ACC_${String(name).toUpperCase()}`) ?? null) as number | null;
        // The job is the key, so when two eggs share a job, the egg read last is kept.
        pets[Number(job)] = {
            PetJobID: Number(job),
            PetEggID: Number(egg),
            PetName: name,
            PetString: (tables.PetStringTable.get(job) ?? null) as string | null,
            PetIllust: (tables.PetIllustNameTable_Eng.get(job) ?? null) as string | null,
            PetAcc_ID: accessory,
            PetAcc_Name: (tables.PetAccActNameTable.get(accessory) ?? null) as string | null,
        };
    }
    return pets;
}

/** Loads the pets, which replace all earlier ones. */
export async function loadPetInfo(path: string): Promise<void> {
    const tables = Object.fromEntries(TABLES.map((name) => [name, new Map()])) as PetTables;
    const AddPetValue = (table: unknown, key: unknown, value: unknown) => {
        // Keys need to be plain values, since a Map compares byte arrays by identity and would
        // never find them again.
        const name = plainValue(table) as keyof PetTables;
        const isShown = SHOWN_TABLES.includes(name) && value instanceof Uint8Array;
        tables[name].set(plainValue(key), isShown ? serverText(value) : plainValue(value));
        return 1;
    };
    const end = await loadLuaTable({ name: 'loadPetInfo', path, globals: { AddPetValue }, pass: PASS });
    if (end !== 'loaded') return;
    LoadedTables.PetInfoTable = buildPets(tables);
    LoadedTables.PetEggTable = createTable();
    for (const pet of Object.values(LoadedTables.PetInfoTable)) {
        LoadedTables.PetEggTable[pet.PetEggID] = pet.PetJobID;
    }
}
