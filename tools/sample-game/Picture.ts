/** Pixels as red, green, blue and alpha bytes, rows from the top down. */
export interface Picture {
    readonly width: number;
    readonly height: number;
    readonly data: Uint8Array;
}

/** Pixels as palette indices, rows from the top down; index 0 is transparent. */
export interface IndexedPicture {
    readonly width: number;
    readonly height: number;
    readonly data: Uint8Array;
}
