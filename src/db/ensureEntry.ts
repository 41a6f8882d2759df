/** The entry of a table, which is created if it is missing. Inherited entries don't count. */
export function ensureEntry<Row extends object>(
    table: { [id: number]: Row | undefined },
    id: number | string,
    create: () => Row,
): Row {
    const key = id as number;
    if (!Object.hasOwn(table, key)) table[key] = create();
    return table[key] as Row;
}
