declare module 'rijndael-js' {
    type Run = (input: ArrayLike<number>, blockBytes: number, chain?: ArrayLike<number>) => number[];

    const Rijndael: new (key: ArrayLike<number>, mode: string) => { encrypt: Run; decrypt: Run };
    export = Rijndael;
}
