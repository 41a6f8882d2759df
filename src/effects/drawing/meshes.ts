import type { StaticMesh } from './EffectStore';

export function createMesh(layout: StaticMesh['layout'], floats: readonly number[]): StaticMesh {
    const vertexFloats = Object.values(layout).reduce((sum, count) => sum + count, 0);
    return { layout, vertices: Float32Array.from(floats), vertexCount: floats.length / vertexFloats };
}

/** A square from -1 to 1 that shows the whole picture. */
export const SQUARE = createMesh(
    { aPosition: 2, aTextureCoord: 2 },
    [
        [-1, -1, 0, 0],
        [1, -1, 1, 0],
        [1, 1, 1, 1],
        [1, 1, 1, 1],
        [-1, 1, 0, 1],
        [-1, -1, 0, 0],
    ].flat(),
);

/**
 * Lists the triangles of a strip of quads. `vertexAt` returns the vertex at a step along the strip, on its lower (0) or
 * upper (1) rim.
 */
export function createStrip(steps: number, vertexAt: (step: number, rim: number) => number[]): number[] {
    return Array.from({ length: steps }, (_, i) => [
        ...vertexAt(i, 0),
        ...vertexAt(i, 1),
        ...vertexAt(i + 1, 0),
        ...vertexAt(i, 1),
        ...vertexAt(i + 1, 1),
        ...vertexAt(i + 1, 0),
    ]).flat();
}
