import { Emitter } from '../Emitter';
import { errorText } from '../errorText';

/** An owner's record as the store hands it back. */
export type Preferences<T extends object> = T & {
    /** The key in local storage. */
    _key: string;
    _version: number;
    /** False when storage is full or forbidden: then the record holds for this run. */
    save(): boolean;
};

/** The page's local storage, or undefined in workers, in Node and in frames that may not use it. */
function findStorage(): Storage | undefined {
    try {
        return globalThis.localStorage;
    } catch {
        return undefined;
    }
}

/** The stored fields of a record of this version; a damaged text counts as none. */
function readFields(key: string, version: number): object | undefined {
    const text = findStorage()?.getItem(key);
    if (!text) return undefined;
    try {
        const fields: { _version?: unknown } | null = JSON.parse(text);
        return fields?._version === version ? fields : undefined;
    } catch {
        console.warn(`[PreferenceStore] The stored record "${key}" is damaged, its defaults are used`);
        return undefined;
    }
}

/** The fields of a record as they are stored. */
const toText = (record: object): string => JSON.stringify({ ...record, _key: undefined, save: undefined });

const saved = new Emitter<[record: object]>();
/** The last record of each key. */
const records = new Map<string, Preferences<object>>();
/** While nothing is stored: the records, and what they held when that began, or when they were first asked for since. */
let held: Map<Preferences<object>, string> | undefined;
let holdCount = 0;

/** Versioned records in local storage, one for each window or feature. */
export const PreferenceStore = {
    /** Tells whenever an owner has changed its record, also when storage refuses it. */
    onSaved: saved.on,

    /** Fills the owner's defaults from storage, when the stored record has the same version, and returns them. */
    get<T extends object>(key: string, defaults: T, version = 0): Preferences<T> {
        const record = Object.assign(defaults, readFields(key, version), {
            _key: key,
            _version: version,
            save: () => PreferenceStore.save(record),
        }) as Preferences<T>;
        records.set(key, record);
        held?.set(record, toText(record));
        return record;
    },

    /** Costs the player a setting at worst, and never what they are doing. */
    save(record: Preferences<object>): boolean {
        saved.emit(record);
        if (held) return true;
        const text = toText(record);
        try {
            const storage = findStorage();
            storage?.setItem(record._key, text);
            return storage !== undefined;
        } catch (error) {
            console.warn(`[PreferenceStore] The record "${record._key}" was not saved: ${errorText(error)}`);
            return false;
        }
    },

    /**
     * From now on nothing is stored; returns the way to end that, which gives every record back what it held. Of several
     * holds the last one to end does so.
     */
    hold(): () => void {
        const holding = held ?? new Map([...records.values()].map((record) => [record, toText(record)]));
        held = holding;
        holdCount++;
        return () => {
            if (--holdCount > 0) return;
            held = undefined;
            for (const [record, text] of holding) if (toText(record) !== text) Object.assign(record, JSON.parse(text));
        };
    },
};
