import { type Binding, type ShortCutEntry, toKeyString } from '../../../preferences/ShortCutControls';

type KeyTable = Readonly<Record<string, ShortCutEntry | undefined>>;

const NO_KEY: Binding = { key: '', alt: false, ctrl: false, shift: false };

/** New bindings that wait to be written into the key table. */
export class KeyChanges {
    private readonly getTable: () => KeyTable;
    /** The changes by entry. False stands for the default binding. */
    private readonly pending = new Map<string, Binding | false>();

    constructor(getTable: () => KeyTable) {
        this.getTable = getTable;
    }

    /** The binding that an entry will have. */
    getShown(name: string): Binding | undefined {
        const entry = this.getTable()[name];
        return entry && ((this.pending.get(name) ?? entry.cust) || entry.init);
    }

    isChanged(name: string): boolean {
        const change = this.pending.get(name);
        return change === false ? Boolean(this.getTable()[name]?.cust) : change !== undefined;
    }

    /** Gives an entry a new key. If another entry already has this key, the two exchange their keys. */
    bind(name: string, binding: Binding): void {
        const hasKey = (other: string) => toKeyString(this.getShown(other) ?? NO_KEY) === toKeyString(binding);
        const holder = Object.keys(this.getTable()).find(hasKey);
        if (holder && holder !== name) this.pending.set(holder, this.getShown(name) ?? NO_KEY);
        this.pending.set(name, binding);
    }

    unbind(name: string): void {
        this.pending.set(name, NO_KEY);
    }

    reset(): void {
        for (const name of Object.keys(this.getTable())) this.pending.set(name, false);
    }

    apply(): void {
        for (const [name, change] of this.pending) {
            const entry = this.getTable()[name];
            if (!entry) continue;
            const { key, alt, ctrl, shift } = { ...NO_KEY, ...change };
            entry.cust = change && { key, alt, ctrl, shift };
        }
        this.discard();
    }

    discard(): void {
        this.pending.clear();
    }
}
