import type { ModelFace, ModelNode } from '../../writers/writeRsm';
import type { Triple } from '../../writers/writeRsw';

/** Left, top, right and bottom of a part of a texture. */
export type TexturePart = readonly [number, number, number, number];

const WHOLE: TexturePart = [0, 0, 1, 1];

const minus = (a: Triple, b: Triple): Triple => [a[0] - b[0], a[1] - b[1], a[2] - b[2]];

/** Whether the face a, b, c turns its front towards a point. */
function looksAt(a: Triple, b: Triple, c: Triple, point: Triple): boolean {
    const [u, v, way] = [minus(b, a), minus(c, a), minus(point, a)];
    const normal = [u[1] * v[2] - u[2] * v[1], u[2] * v[0] - u[0] * v[2], u[0] * v[1] - u[1] * v[0]];
    return normal[0] * way[0] + normal[1] * way[1] + normal[2] * way[2] > 0;
}

/**
 * Collects the faces of a model's node. Points are x, height and z; five units are the width of a walk cell, and
 * heights grow upward here, though they grow downward in the file.
 */
export class ModelMesh {
    private readonly vertices: Triple[] = [];
    private readonly uvs: [number, number][] = [];
    private readonly faces: ModelFace[] = [];

    /** Adds a flat face of three or four corners, turned away from a point inside the model. */
    addFace(
        corners: readonly Triple[],
        uvs: readonly (readonly [number, number])[],
        texture: number,
        inside: Triple,
    ): void {
        const first = this.vertices.length;
        const points = corners.map(([x, up, z]): Triple => [x, -up, z]);
        this.vertices.push(...points);
        this.uvs.push(...uvs.map(([u, v]): [number, number] => [u, v]));
        const turned = looksAt(points[0], points[1], points[2], [inside[0], -inside[1], inside[2]]);
        for (let i = 2; i < corners.length; i++) {
            const triangle: Triple = turned ? [first, first + i, first + i - 1] : [first, first + i - 1, first + i];
            this.faces.push({ vertices: triangle, uvs: triangle, texture, twoSided: true });
        }
    }

    /** Corners run around the face from its left top. */
    addQuad(corners: readonly Triple[], texture: number, inside: Triple, part: TexturePart = WHOLE): void {
        const [left, top, right, bottom] = part;
        const uvs = [
            [left, top],
            [right, top],
            [right, bottom],
            [left, bottom],
        ] as const;
        this.addFace(corners, uvs, texture, inside);
    }

    /** Adds the four sides of a box, and its top when asked for. */
    addBox([x0, y0, z0]: Triple, [x1, y1, z1]: Triple, texture: number, part?: TexturePart, top = true): void {
        const inside: Triple = [(x0 + x1) / 2, (y0 + y1) / 2, (z0 + z1) / 2];
        const around = [
            [x0, z0],
            [x1, z0],
            [x1, z1],
            [x0, z1],
        ] as const;
        for (const [i, [x, z]] of around.entries()) {
            const [nextX, nextZ] = around[(i + 1) % 4];
            this.addQuad(
                [
                    [x, y1, z],
                    [nextX, y1, nextZ],
                    [nextX, y0, nextZ],
                    [x, y0, z],
                ],
                texture,
                inside,
                part,
            );
        }
        if (top)
            this.addQuad(
                [
                    [x0, y1, z1],
                    [x1, y1, z1],
                    [x1, y1, z0],
                    [x0, y1, z0],
                ],
                texture,
                inside,
                part,
            );
    }

    /**
     * Adds a round body. Its outline is given as radius and height, from the top down. A part of the texture is laid
     * around it, repeatedly.
     */
    addRound(
        middle: Triple,
        outline: readonly (readonly [number, number])[],
        sides: number,
        texture: number,
        { part = WHOLE, repeats = 1 }: { readonly part?: TexturePart; readonly repeats?: number } = {},
    ): void {
        const at = (row: number, side: number): Triple => {
            const angle = (2 * Math.PI * side) / sides;
            const [radius, up] = outline[row];
            return [middle[0] + radius * Math.sin(angle), middle[1] + up, middle[2] + radius * Math.cos(angle)];
        };
        const [top, bottom] = [outline[0][1], outline[outline.length - 1][1]];
        const inside: Triple = [middle[0], middle[1] + (top + bottom) / 2, middle[2]];
        const v = (row: number) => part[1] + ((part[3] - part[1]) * (top - outline[row][1])) / (top - bottom);
        const width = ((part[2] - part[0]) * repeats) / sides;
        for (let row = 0; row + 1 < outline.length; row++)
            for (let side = 0; side < sides; side++) {
                const left = part[0] + width * (side % (sides / repeats));
                const right = left + width;
                const corners = [at(row, side), at(row, side + 1), at(row + 1, side + 1), at(row + 1, side)];
                const uvs = [
                    [left, v(row)],
                    [right, v(row)],
                    [right, v(row + 1)],
                    [left, v(row + 1)],
                ] as const;
                const kept = outline[row][0] === 0 ? [0, 2, 3] : outline[row + 1][0] === 0 ? [0, 1, 2] : [0, 1, 2, 3];
                this.addFace(
                    kept.map((i) => corners[i]),
                    kept.map((i) => uvs[i]),
                    texture,
                    inside,
                );
            }
    }

    finish(node: Omit<ModelNode, 'vertices' | 'uvs' | 'faces'>): ModelNode {
        return { ...node, vertices: this.vertices, uvs: this.uvs, faces: this.faces };
    }
}
