// Web views know these methods from 97 on, but TypeScript only offers them together with the others of ES2023, which
// came with 110.

interface ReadonlyArray<T> {
    findLast<S extends T>(predicate: (value: T, index: number) => value is S): S | undefined;
    findLast(predicate: (value: T, index: number) => unknown): T | undefined;
    findLastIndex(predicate: (value: T, index: number) => unknown): number;
}

interface Array<T> {
    findLast<S extends T>(predicate: (value: T, index: number) => value is S): S | undefined;
    findLast(predicate: (value: T, index: number) => unknown): T | undefined;
    findLastIndex(predicate: (value: T, index: number) => unknown): number;
}
