type SlotName = 'first' | 'reserved';

/**
 * The commands that wait for the companions' scripts. Each is a text of numbers parted by commas; the first number says
 * what to do.
 */
export class MessageSlots {
    private readonly slots = { first: new Map<string, string>(), reserved: new Map<string, string>() };

    /** Saves a command for a companion. At most two wait; a third replaces the second. */
    post(companionId: number, text: string): void {
        const { first, reserved } = this.slots;
        const key = String(companionId);
        (first.has(key) ? reserved : first).set(key, text);
    }

    /** Takes the command from a slot. An empty slot gives the command 0. */
    take(slot: SlotName, companionId: number): number[] {
        const key = String(companionId);
        const text = this.slots[slot].get(key) ?? '0';
        this.slots[slot].delete(key);
        return text.split(',').map(Number);
    }
}
