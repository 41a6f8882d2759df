import { createTable } from '../../db/state/createTable';
import type { EffectPart } from '../EffectPart';
import type { EffectId } from '../effectTypes';
import { buildLook } from './looks/buildLook';
import { chooseLook, findChosenLook } from './looks/chooseLook';
import { bandRows } from './rows/bandRows';
import { billboardRows } from './rows/billboardRows';
import { bodyRows } from './rows/bodyRows';
import { fileRows } from './rows/fileRows';
import { keysWithoutParts } from './rows/keysWithoutParts';
import { objectRows } from './rows/objectRows';
import { ownLooks } from './rows/ownLooks';
import { spikeRows } from './rows/spikeRows';

type Parts = readonly EffectPart[];

/** The parts of every effect, by its number or name. The effect data file adds entries as the database loads. */
export const EffectTable: Record<EffectId, Parts | undefined> = createTable();

/** The entries of the effect table as they are without the game's own files. */
const ownEntries = new Map<string, Parts>();
/** The effects that have a look of our own; a few only sound, or only change the body. */
const ownLookKeys = new Set<string>();
/** The entries that show the game's own files: found ones, and those that an operator has written into `fileRows`. */
const found = new Set<string>();

function standIn(key: EffectId, parts: Parts): void {
    if (Object.hasOwn(fileRows, key)) {
        found.add(String(key));
        return;
    }
    const told = bodyRows[key];
    const entry = told ? [...parts, ...told] : parts;
    EffectTable[key] = entry;
    ownEntries.set(String(key), entry);
    if (parts.length > 0) ownLookKeys.add(String(key));
}

const keys = new Set(keysWithoutParts);
for (const key of keys) standIn(key, buildLook(chooseLook(key, keys)));
for (const key of Object.keys(bodyRows)) standIn(key, buildLook(findChosenLook(key)));
for (const [key, parts] of Object.entries(ownLooks)) standIn(key, parts);
Object.assign(EffectTable, fileRows, billboardRows, bandRows, spikeRows, objectRows);

export const isFound = (key: EffectId): boolean => found.has(String(key));
export const isStandIn = (key: EffectId): boolean => !isFound(key) && ownLookKeys.has(String(key));

/** Replaces an entry by the parts from the effect data file. */
export function setFoundEffect(key: EffectId, parts: Parts): void {
    EffectTable[key] = parts;
    ownEntries.delete(String(key));
    found.add(String(key));
}

/**
 * Lets parts repeat if the effect's own look does. Such an effect, for example the ring of a warp, is requested only once.
 */
export function keepRepeating(key: EffectId, parts: Parts): Parts {
    const lasts = ownEntries.get(String(key))?.some(({ repeat }) => repeat);
    return lasts ? parts.map((part) => ({ ...part, repeat: true })) : parts;
}

/**
 * Replaces our own looks by effects that were found in the game's archives, and restores our own where an earlier find
 * is gone. All other entries stay.
 */
export function replaceStandIns(effects: Iterable<readonly [key: EffectId, parts: Parts]>): void {
    for (const [key, entry] of ownEntries) {
        found.delete(key);
        EffectTable[key] = entry;
    }
    for (const [key, parts] of effects) {
        const entry = ownEntries.get(String(key));
        if (!entry) continue;
        if (!parts.some(({ type }) => type)) {
            // If only a sound was found, our look stays and the sound is added to it.
            EffectTable[key] = [...entry, ...parts];
            continue;
        }
        EffectTable[key] = [...keepRepeating(key, parts), ...(bodyRows[key] ?? [])];
        found.add(String(key));
    }
}
