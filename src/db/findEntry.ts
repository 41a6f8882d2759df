/**
 * The entry of a table, but nothing that the table inherits. Ids come from servers and other players, and "__proto__"
 * would find an object that all tables share.
 */
export function findEntry<Row>(table: { readonly [id: number]: Row }, id: number | string): Row | undefined {
    return Object.hasOwn(table, id) ? table[id as number] : undefined;
}
