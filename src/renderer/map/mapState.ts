import type { LightData, Vector3 } from '../../core/files/ThreadMessages';

/** The light from the map's file, with the brightness that results from it. */
export interface MapLight extends LightData {
    /** The highest brightness of a surface, for each colour channel. */
    env: Vector3;
}

/** The map's fog, shown only while both `use` and `exist` are set. */
export interface MapFog {
    /** Whether the player wants to see fog. */
    use: boolean;
    /** Whether the current map has fog. */
    exist: boolean;
    /** The distance from the camera at which the fog begins, in world units. */
    near: number;
    far: number;
    factor: number;
    color: ArrayLike<number>;
}

interface MapState {
    /** The name of the map that is shown or loading, with its extension. Empty before the first one. */
    currentMap: string;
    light: MapLight | null;
    /** The light's diffuse colour at the current time of day. */
    diffuse: Vector3 | null;
    readonly fog: MapFog;
}

/** Data about the map that renderers, weather and camera share. */
export const mapState: MapState = {
    currentMap: '',
    light: null,
    diffuse: null,
    fog: { use: false, exist: true, near: 180, far: 30, factor: 1, color: [1, 1, 1] },
};
