export interface MapFog {
    near: number;
    far: number;
    /** The colour as red, green and blue from 0 to 1. */
    color: number[];
    factor: number;
}

export interface MapRecord {
    mp3?: string;
    name?: string;
    fog?: MapFog;
    indoor?: boolean;
}

export interface SignboardRecord {
    mapname: string | null;
    x: number;
    y: number;
    height: number;
    type: number;
    icon_location: string | null;
    description: string | null;
    color: string | null;
}

/** Signboards of a map by the x, then the y of their cell. */
export type MapSignboards = Record<number, Record<number, SignboardRecord>>;

/** An entry of the navigation files. The meaning of a value depends on its position. */
export type NaviRecord = readonly (string | number)[];
