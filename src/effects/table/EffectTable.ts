import { createTable } from '../../db/state/createTable';
import type { EffectPart } from '../EffectPart';
import { bandRows } from './rows/bandRows';
import { billboardRows } from './rows/billboardRows';
import { bodyRows } from './rows/bodyRows';
import { fileRows } from './rows/fileRows';
import { keysWithoutParts } from './rows/keysWithoutParts';
import { objectRows } from './rows/objectRows';
import { ownLooks } from './rows/ownLooks';
import { spikeRows } from './rows/spikeRows';

/** The parts of every effect, by its number or name. The effect data file adds entries as the database loads. */
export const EffectTable: Record<number | string, readonly EffectPart[] | undefined> = createTable();

for (const key of keysWithoutParts) EffectTable[key] = [];
Object.assign(EffectTable, fileRows, billboardRows, bandRows, spikeRows, bodyRows, objectRows, ownLooks);
