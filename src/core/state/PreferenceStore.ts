import { Emitter } from '../Emitter';
import { errorText } from '../errorText';
import { safeStorage } from './StoredValue';

/** A module's settings as the store returns them. */
export type Preferences<T extends object> = T & {
    /** The settings' key in local storage. */
    _key: string;
    _version: number;
    /**
     * Saves the settings. False when the storage is full or forbidden; the settings then last until the page is closed.
     */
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

/** Reads stored settings. Undefined if they have another version or are damaged. */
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

/** The settings as text for the storage. */
const toText = (record: object): string => JSON.stringify({ ...record, _key: undefined, save: undefined });

const saved = new Emitter<[record: object]>();
/** The current settings by key. */
const records = new Map<string, Preferences<object>>();
/**
 * The settings that are restored when saving is allowed again: as they were before `hold`, or when they were first
 * requested after it. Undefined while saving is allowed.
 */
let held: Map<Preferences<object>, string> | undefined;
let holdCount = 0;

/** Settings in local storage, one versioned record for each window or feature. */
export const PreferenceStore = {
    /** Tells when settings have changed, even if the storage refuses them. */
    onSaved: saved.on,

    /**
     * Fills the defaults with the stored values, if these have the same version, and returns them. `isSetting` is false
     * for what the app has found out by itself: a recording can't change it, so it is also saved during a `hold`.
     */
    get<T extends object>(key: string, defaults: T, version = 0, isSetting = true): Preferences<T> {
        const record = Object.assign(defaults, readFields(key, version), {
            _key: key,
            _version: version,
            save: () => PreferenceStore.save(record, isSetting),
        }) as Preferences<T>;
        if (isSetting) {
            records.set(key, record);
            held?.set(record, toText(record));
        }
        return record;
    },

    /** Saves settings. A failure must not interrupt the player, so it is only logged. */
    save(record: Preferences<object>, isSetting = true): boolean {
        saved.emit(record);
        if (held && isSetting) return true;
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
     * Stops saving settings, also those of `StoredValue`, so that a recording can change them. Returns a function that
     * restores the old values and allows saving again; after several calls, the last one to end does so.
     */
    hold(): () => void {
        const holding = held ?? new Map([...records.values()].map((record) => [record, toText(record)]));
        held = holding;
        holdCount++;
        const forgetValues = safeStorage.hold();
        return () => {
            if (--holdCount > 0) return;
            held = undefined;
            forgetValues();
            for (const [record, text] of holding) if (toText(record) !== text) Object.assign(record, JSON.parse(text));
        };
    },
};
