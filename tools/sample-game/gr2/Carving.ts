import { vec3 } from 'gl-matrix';
import { Canvas, type Colour, colour, mix } from '../art/Canvas';
import type { TexturePart } from '../art/land/ModelMesh';
import { createNoise } from '../art/noise';
import type { Triple } from '../writers/writeRsw';
import type { Bone, Mesh, Texture, Vertex } from './writeGr2Model';

const TILE = 32;
const COLUMNS = 4;
const QUANTISER = 4;

const grain = createNoise(29, 32);
const between = (dark: string, light: string, part: number) => mix(colour(dark), colour(light), part);
/** Shades a tile: lighter along its upper and left edge, darker along the other two. */
const bevelled = (dark: string, light: string) => (x: number, y: number) =>
    between(dark, light, Math.max(x, y) > TILE - 5 ? 0.05 : Math.min(x, y) < 4 ? 1 : 0.45 + grain(x / 4, y / 4) * 0.3);

/** Painters of the materials. Each one fills a tile of the texture. */
const MATERIALS = {
    planks: (x, y) => between('5a3720', 'c08a52', y % 10 === 0 ? 0 : 0.45 + grain(x / 9, y) * 0.5),
    brass: bevelled('9a6a1c', 'ffe08a'),
    steel: bevelled('4d5a6e', 'dfe8f2'),
    stone: bevelled('5f5f5a', 'c4c0b2'),
    cloth: (x, y) =>
        Math.min(x, TILE - 1 - x, TILE - 1 - y) < 3
            ? colour('f0c860')
            : between('17666b', '2a9a96', grain(x / 3, y / 16)),
    coins: (x, y) => between('c4820e', 'fff2a0', grain(x / 1.5, y / 1.5)),
    shadow: () => colour('22202a'),
    glow: () => colour('8ffcff'),
} satisfies Record<string, (x: number, y: number) => Colour>;

type Material = keyof typeof MATERIALS;

export function paintMaterials(): Texture {
    const painters = Object.values(MATERIALS);
    const picture = new Canvas(COLUMNS * TILE, (painters.length / COLUMNS) * TILE).fill((x, y) =>
        painters[Math.floor(y / TILE) * COLUMNS + Math.floor(x / TILE)](x % TILE, y % TILE),
    );
    return { name: 'materials.tga', picture, quantiser: QUANTISER };
}

function findTile(material: Material): TexturePart {
    const names = Object.keys(MATERIALS);
    const [index, rows, inset] = [names.indexOf(material), names.length / COLUMNS, 1 / TILE];
    const [column, row] = [index % COLUMNS, Math.floor(index / COLUMNS)];
    return [(column + inset) / COLUMNS, (row + inset) / rows, (column + 1 - inset) / COLUMNS, (row + 1 - inset) / rows];
}

/** Collects a mesh of flat faces. X runs to the right, y to the back and z upward; five units are a cell. */
export class Carving {
    private readonly vertices: Vertex[] = [];
    private readonly indices: number[] = [];

    /** Seen from outside, the corners run clockwise from the left top. */
    addFace(bone: Bone, corners: readonly Triple[], [left, top, right, bottom]: TexturePart): this {
        const diagonal = (from: number) => vec3.subtract(vec3.create(), corners[from + 2], corners[from]);
        const across = vec3.cross(vec3.create(), diagonal(1), diagonal(0));
        const [x, y, z] = vec3.normalize(across, across);
        this.indices.push(...[0, 2, 1, 0, 3, 2].map((corner) => this.vertices.length + corner));
        for (const [i, position] of corners.entries())
            this.vertices.push({ bone, position, normal: [x, y, z], uv: [i % 3 ? right : left, i < 2 ? top : bottom] });
        return this;
    }

    /** Adds a block that stands on `foot`. Its top is `taper` times as wide and as deep as its bottom. */
    addBlock(bone: Bone, material: Material, foot: Triple, size: Triple, taper: readonly number[] = [1, 1]): this {
        const ring = (up: number, [wide, deep]: readonly number[]) =>
            [0, 1, 2, 3].map(
                (i): Triple => [
                    foot[0] + (i % 3 ? 0.5 : -0.5) * size[0] * wide,
                    foot[1] + (i < 2 ? -0.5 : 0.5) * size[1] * deep,
                    foot[2] + up,
                ],
            );
        const [low, high, tile] = [ring(0, [1, 1]), ring(size[2], taper), findTile(material)];
        for (let i = 0; i < 4; i++) this.addFace(bone, [high[i], high[(i + 1) % 4], low[(i + 1) % 4], low[i]], tile);
        return this.addFace(bone, high.toReversed(), tile).addFace(bone, low, tile);
    }

    finish(name: string, texture: Texture): Mesh {
        return { name, texture, vertices: this.vertices, indices: this.indices };
    }
}
