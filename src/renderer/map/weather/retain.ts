/** Removes all items from a list, in place, for which `isKept` returns false. */
export function retain<Item>(list: Item[], isKept: (item: Item) => boolean): void {
    let kept = 0;
    for (const item of list) {
        if (isKept(item)) list[kept++] = item;
    }
    list.length = kept;
}
