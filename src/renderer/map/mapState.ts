import type { LightData, Vector3 } from '../../core/files/ThreadMessages';

/** The map file's light, with what its colours make together. */
export interface MapLight extends LightData {
    /** How bright a surface is at most, for each colour channel. */
    env: Vector3;
}

/** Shown only while both `use` and `exist` are set. */
export interface MapFog {
    /** The player's preference. */
    use: boolean;
    /** The current map has fog. */
    exist: boolean;
    /** World units from the camera. */
    near: number;
    far: number;
    factor: number;
    color: ArrayLike<number>;
}

interface MapState {
    /** The map that is shown or being loaded, with its extension; empty before the first. */
    currentMap: string;
    light: MapLight | null;
    /** The light's diffuse colour at this time of day. */
    diffuse: Vector3 | null;
    readonly fog: MapFog;
}

/** What the renderers, the weather and the camera need to know of the map scene. */
export const mapState: MapState = {
    currentMap: '',
    light: null,
    diffuse: null,
    fog: { use: false, exist: true, near: 180, far: 30, factor: 1, color: [1, 1, 1] },
};
