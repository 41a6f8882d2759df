/** Takes out of a list, in place, what `isKept` refuses. */
export function retain<Item>(list: Item[], isKept: (item: Item) => boolean): void {
    let kept = 0;
    for (const item of list) {
        if (isKept(item)) list[kept++] = item;
    }
    list.length = kept;
}
