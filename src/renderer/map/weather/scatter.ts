/** A random place at most `cells` away in each direction. */
export function scatter(around: ArrayLike<number>, cells: number): [x: number, y: number] {
    const direction = Math.random() * 2 * Math.PI;
    const distance = Math.random() * cells;
    return [around[0] + Math.cos(direction) * distance, around[1] + Math.sin(direction) * distance];
}
