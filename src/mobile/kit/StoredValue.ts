/** What storage has refused. It holds for this run, for every reader of the key. */
const unsaved = new Map<string, string>();

/** Local storage that never throws. */
export const safeStorage = {
    getItem(key: string): string | null {
        try {
            return unsaved.get(key) ?? localStorage.getItem(key);
        } catch {
            return null;
        }
    },

    /** False when storage is full or forbidden. */
    setItem(key: string, text: string): boolean {
        try {
            localStorage.setItem(key, text);
            unsaved.delete(key);
            return true;
        } catch {
            unsaved.set(key, text);
            return false;
        }
    },
};

interface StoredValue<Value> {
    get(): Value;
    /** False when the value lasts only for this run. */
    set(value: Value): boolean;
}

/** One key of local storage. `check` makes a sound value of any text, and the default of `null`. */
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

/** The first choice is the default. */
export const storedChoice = <const Choice extends string>(key: string, choices: readonly Choice[]) =>
    storedValue<Choice>(key, (text) => choices.find((choice) => choice === text) ?? choices[0]);

/** Stored as "1" or "0"; off by default. */
export const storedFlag = (key: string) =>
    storedValue(
        key,
        (text) => text === '1',
        (isOn) => (isOn ? '1' : '0'),
    );
