/**
 * A table's entry, but never what the table inherits: ids come from servers and other players, and "__proto__" would
 * find the object that all others share.
 */
export function findEntry<Row>(table: { readonly [id: number]: Row }, id: number | string): Row | undefined {
    return Object.hasOwn(table, id) ? table[id as number] : undefined;
}
