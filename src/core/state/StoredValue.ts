import { errorText } from '../errorText';

/** Values that local storage has refused. They are kept here until the app is closed. */
const unsaved = new Map<string, string>();
/** The values that were set during a hold. Undefined while there is none. */
let held: Map<string, string> | undefined;

/** Local storage that never throws. */
export const safeStorage = {
    getItem(key: string): string | null {
        try {
            return held?.get(key) ?? unsaved.get(key) ?? localStorage.getItem(key);
        } catch {
            return null;
        }
    },

    /** Stores a text. False when storage is full or forbidden; the text is then kept until the app is closed. */
    setItem(key: string, text: string): boolean {
        if (held) {
            held.set(key, text);
            return true;
        }
        try {
            localStorage.setItem(key, text);
            unsaved.delete(key);
            return true;
        } catch (error) {
            console.warn(`[StoredValue] "${key}" was not saved: ${errorText(error)}`);
            unsaved.set(key, text);
            return false;
        }
    },

    /** The part of `PreferenceStore.hold` for these values. The returned function forgets what was set meanwhile. */
    hold(): () => void {
        held ??= new Map();
        return () => {
            held = undefined;
        };
    },
};

interface StoredValue<Value> {
    get(): Value;
    /** Stores a value. False when it will be lost once the app is closed. */
    set(value: Value): boolean;
}

/** A value that is kept in local storage. `check` turns any text into a valid value, and `null` into the default. */
export function storedValue<Value>(
    key: string,
    check: (text: string | null) => Value,
    toText: (value: Value) => string = String,
): StoredValue<Value> {
    return {
        get: () => check(safeStorage.getItem(key)),
        set: (value) => safeStorage.setItem(key, toText(value)),
    };
}

/** A stored choice among some words. The first one is the default. */
export const storedChoice = <const Choice extends string>(key: string, choices: readonly Choice[]) =>
    storedValue<Choice>(key, (text) => choices.find((choice) => choice === text) ?? choices[0]);

/** A stored switch, kept as "1" or "0". It is off by default. */
export const storedFlag = (key: string) =>
    storedValue(
        key,
        (text) => text === '1',
        (isOn) => (isOn ? '1' : '0'),
    );
