/** The two ways to show a headgear's effect: as an attachment of the wearer, or as an entry of the effect table. */
type WornHatEffect =
    { readonly type: 'str'; readonly uid: string } | { readonly type: 'effect'; readonly effectTableId: number };

/** The hat effects that an entity shows, by their ids. */
export class EntityHatEffects {
    private readonly _hatEffects = new Map<number, WornHatEffect>();

    get ids(): number[] {
        return [...this._hatEffects.keys()];
    }

    has(id: number): boolean {
        return this._hatEffects.has(id);
    }

    add(id: number, effect: WornHatEffect): void {
        this._hatEffects.set(id, effect);
    }

    remove(id: number): void {
        this._hatEffects.delete(id);
    }

    /**
     * Forgets the effects of the table when a map ends. The player stays, and they must not count as shown on the next
     * map.
     */
    clean(): void {
        for (const [id, { type }] of this._hatEffects) {
            if (type === 'effect') this._hatEffects.delete(id);
        }
    }
}
