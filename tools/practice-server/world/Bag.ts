import { type Item, isStackable } from './items';

/** An inventory, a cart or a storage. It tells no client what happens to it. */
export class Bag {
    readonly items: Item[] = [];
    capacity: number;
    private readonly firstIndex: number;

    constructor(firstIndex: number, capacity: number) {
        this.firstIndex = firstIndex;
        this.capacity = capacity;
    }

    get weight(): number {
        return this.items.reduce((sum, { weight, count }) => sum + weight * count, 0);
    }

    at(index: number): Item | undefined {
        return this.items.find((item) => item.index === index);
    }

    find(id: number): Item | undefined {
        return this.items.find((item) => item.id === id);
    }

    countOf(id: number): number {
        return this.items.reduce((sum, item) => sum + (item.id === id ? item.count : 0), 0);
    }

    /** Adds an item and returns its entry, or undefined if the bag is full. */
    add(item: Item): Item | undefined {
        const stack = isStackable(item) ? this.find(item.id) : undefined;
        if (stack) {
            stack.count += item.count;
            return stack;
        }
        if (this.items.length >= this.capacity) return undefined;
        let index = this.firstIndex;
        while (this.at(index)) index++;
        this.items.push({ ...item, index, worn: 0 });
        return this.items.at(-1);
    }

    /** Removes pieces of an item and returns them, or undefined if there are not enough. */
    remove(index: number, count: number): Item | undefined {
        const item = this.at(index);
        if (!item || count < 1 || count > item.count) return undefined;
        item.count -= count;
        if (item.count === 0) this.items.splice(this.items.indexOf(item), 1);
        return { ...item, count };
    }
}
