import { ensureEntry } from './ensureEntry';
import { LoadedTables } from './state/LoadedTables';
import type { MapRecord } from './state/worldRecords';

/** A map's record by the name of its world file. It is created if it is missing. */
export const ensureMap = (worldFile: string): MapRecord => ensureEntry(LoadedTables.MapTable, worldFile, () => ({}));
