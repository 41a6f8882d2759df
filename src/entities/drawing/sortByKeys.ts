/**
 * Sorts a list by the number that `keys` holds for each of its items, the lowest first. It allocates nothing, and is
 * fast while little has changed since the last time.
 */
export function sortByKeys<Item>(list: Item[], keys: number[]): void {
    for (let i = 1; i < list.length; i++) {
        const item = list[i];
        const key = keys[i];
        let place = i;
        for (; place > 0 && keys[place - 1] > key; place--) {
            list[place] = list[place - 1];
            keys[place] = keys[place - 1];
        }
        list[place] = item;
        keys[place] = key;
    }
}
