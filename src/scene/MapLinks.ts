import type { ReadonlyMat3, ReadonlyMat4 } from 'gl-matrix';
import type { MapFog, MapLight } from '../renderer/map/mapState';

/** An effect that the map itself starts. */
export interface MapEffectRequest {
    readonly effectId: number;
    /** Whom the effect belongs to; the map's effect spots go by their names. */
    readonly ownerAID: number | string;
    readonly position: ArrayLike<number>;
    readonly startTick: number;
    /** Starts again whenever it ends, until it is removed. */
    readonly persistent: boolean;
}

/** What the map scene uses of later layers; each puts itself here, and until then its steps are left out. */
export interface MapLinks {
    effects?: {
        init(gl: WebGL2RenderingContext): void;
        free(gl: WebGL2RenderingContext): void;
        render(
            gl: WebGL2RenderingContext,
            modelView: ReadonlyMat4,
            projection: ReadonlyMat4,
            fog: MapFog,
            tick: number,
            isBeforeEntities: boolean,
        ): void;
        /** What runs goes on in the new graphics context, where nothing of the old one is left. */
        contextRestored(gl: WebGL2RenderingContext): void;
        spam(request: MapEffectRequest): void;
        /** Without a class, of every kind; without effect ids, all of the owner's. */
        remove(effectClass: null, ownerAID: number | string): void;
    };
    gr2ModelRenderer?: {
        render(
            gl: WebGL2RenderingContext,
            modelView: ReadonlyMat4,
            projection: ReadonlyMat4,
            normalMat: ReadonlyMat3,
            fog: MapFog,
            light: MapLight,
            tick: number,
        ): void;
        free(gl: WebGL2RenderingContext): void;
        /** Shown models are drawn on in the new graphics context, where nothing of the old one is left. */
        contextRestored(gl: WebGL2RenderingContext): void;
    };
}

export const MapLinks: MapLinks = {};
