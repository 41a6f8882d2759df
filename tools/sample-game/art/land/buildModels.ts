/*
 * Builds the hut, tree, fence and windmill of the map as model files. Each builder fills a
 * ModelMesh with boxes, round bodies or flat pieces, gives them parts of the painted textures and
 * finishes the mesh as a node. Heights grow upward in the mesh, which turns them over itself, but
 * a node's own position is written as the file wants it. The windmill has two nodes, since its
 * sails turn while the tower stands.
 */
import { type ModelFile, SHADING } from '../../writers/writeRsm';
import type { Triple } from '../../writers/writeRsw';
import { ModelMesh, type TexturePart } from './ModelMesh';
import { FOLIAGE } from './paintFoliage';
import { HOMESTEAD } from './paintHomestead';

export const HOMESTEAD_TEXTURE = 'hearthvale\\homestead.jpg';
export const LEAVES_TEXTURE = 'hearthvale\\leaves.tga';

/**
 * Numbers of the textures in a model's list. The nodes name them in the same order, so the
 * homestead texture has to come first.
 */
const [BUILDING, LEAVES] = [0, 1];

/** Adds a piece of wall that stands a little before another one: a door or a window on the side towards smaller z. */
function addFront(mesh: ModelMesh, [x, up, z]: Triple, width: number, height: number, part: TexturePart): void {
    const [left, right, top] = [x - width / 2, x + width / 2, up + height];
    const inside: Triple = [x, up, z + 10];
    mesh.addQuad(
        [
            [left, top, z],
            [right, top, z],
            [right, up, z],
            [left, up, z],
        ],
        BUILDING,
        inside,
        part,
    );
}

export function buildHut(): ModelFile {
    const mesh = new ModelMesh();
    // Half the length and half the depth, then the heights of the wall's top and of the gable.
    const [x, z, eaves, ridge] = [20, 14, 21, 42];
    const inside: Triple = [0, 12, 0];
    mesh.addBox([-x - 1, 0, -z - 1], [x + 1, 3, z + 1], BUILDING, HOMESTEAD.sill);
    mesh.addBox([-x, 3, -z], [x, eaves, z], BUILDING, HOMESTEAD.wall, false);
    const [wallLeft, wallTop, wallRight] = HOMESTEAD.wall;
    const middle = (wallLeft + wallRight) / 2;
    const gable = [
        [middle, wallTop],
        [wallRight, wallTop + 0.24],
        [wallLeft, wallTop + 0.24],
    ] as const;
    // The same sign picks a gable end along x and a roof slope along z.
    for (const side of [-1, 1]) {
        mesh.addFace(
            [
                [side * x, ridge, 0],
                [side * x, eaves, z],
                [side * x, eaves, -z],
            ],
            gable,
            BUILDING,
            inside,
        );
        // The slope has to clear the walls: it falls from 43.5 to 17 over a depth of 18.5, so at z
        // 14 it is still above 23, over the eaves at 21.
        const [top, low, out] = [ridge + 1.5, eaves - 4, z + 4.5];
        const roof: Triple[] = [
            [-x - 4, top, 0],
            [x + 4, top, 0],
            [x + 4, low, side * out],
            [-x - 4, low, side * out],
        ];
        mesh.addQuad(roof, BUILDING, inside, HOMESTEAD.roof);
        for (const end of [-1, 1]) {
            const edge = end * (x + 4);
            const board: Triple[] = [
                [edge, top, 0],
                [edge, low, side * out],
                [edge, low - 2, side * out],
                [edge, top - 2.4, 0],
            ];
            mesh.addQuad(board, BUILDING, inside, HOMESTEAD.planks);
        }
    }
    // The door stands 0.2 before the sill and the windows 0.3 before the wall, because surfaces in
    // the same plane would flicker.
    addFront(mesh, [-2, 0.5, -z - 1.2], 11, 15.5, HOMESTEAD.door);
    addFront(mesh, [-13, 8, -z - 0.3], 7.5, 7.5, HOMESTEAD.window);
    addFront(mesh, [11, 8, -z - 0.3], 7.5, 7.5, HOMESTEAD.window);
    // The chimney starts at 26, under the roof, because a box has no bottom face.
    mesh.addBox([9, 26, 3], [15, 48, 9], BUILDING, HOMESTEAD.stone);
    return {
        shading: SHADING.FLAT,
        textures: [HOMESTEAD_TEXTURE],
        nodes: [mesh.finish({ name: 'hut', textures: [BUILDING] })],
    };
}

/**
 * Adds a cushion of leaves, round when seen from above. The picture is laid over it from its middle outward, so that
 * its leaves keep their size on the steep sides.
 */
function addCushion(mesh: ModelMesh, middle: Triple, radius: number, height: number, look: TexturePart): void {
    const [left, top, right, bottom] = look;
    const at = (ring: number, side: number) => {
        // Slope is the angle from the top. The last ring, at 1.9, lies past the quarter turn of
        // 1.57: with radius and height 8 it is 7.6 out and 2.6 below the middle.
        const [slope, around] = [(ring / CUSHION_RINGS) * CUSHION_REACH, (side / CUSHION_SIDES) * 2 * Math.PI];
        const [sin, cos] = [Math.sin(around), Math.cos(around)];
        const [out, far] = [radius * Math.sin(slope), ring / CUSHION_RINGS / 2];
        const point: Triple = [middle[0] + out * sin, middle[1] + height * Math.cos(slope), middle[2] + out * cos];
        const uv = [left + (right - left) * (0.5 + far * sin), top + (bottom - top) * (0.5 + far * cos)] as const;
        return { point, uv };
    };
    for (let ring = 0; ring < CUSHION_RINGS; ring++)
        for (let side = 0; side < CUSHION_SIDES; side++) {
            const outer = [at(ring + 1, side + 1), at(ring + 1, side)];
            // At ring 0 all points coincide, so a triangle takes the place of a quad with an edge
            // of no length.
            const corners = ring === 0 ? [at(0, 0), ...outer] : [at(ring, side), at(ring, side + 1), ...outer];
            mesh.addFace(
                corners.map(({ point }) => point),
                corners.map(({ uv }) => uv),
                LEAVES,
                [middle[0], middle[1] - height, middle[2]],
            );
        }
}

/**
 * The cushion's constants are read only when addCushion runs, so they may stand below it, but a
 * call while the module is still loading above here would throw.
 */
const CUSHION_RINGS = 3;
const CUSHION_SIDES = 10;
/** How far the cushion reaches down from its top: a little beyond the widest place, so that the rim hangs down. */
const CUSHION_REACH = 1.9;

export function buildTree(): ModelFile {
    const mesh = new ModelMesh();
    const trunk = [
        [1.1, 22],
        [1.3, 9],
        [1.7, 2],
        [2.5, 0],
    ] as const;
    // Sides divided by repeats must be whole for the bark to join: here each strip spans 3 of the
    // 6 sides.
    mesh.addRound([0, 0, 0], trunk, 6, BUILDING, { part: HOMESTEAD.bark, repeats: 2 });
    for (let i = 0; i < 5; i++) {
        const around = (i / 5) * 2 * Math.PI;
        const place: Triple = [Math.sin(around) * 8, 21 + (i % 2) * 2.5, Math.cos(around) * 8];
        addCushion(mesh, place, 8 + (i % 3), 8, FOLIAGE.shaded);
    }
    addCushion(mesh, [0.5, 29, -0.5], 9.5, 8, FOLIAGE.lit);
    return {
        shading: SHADING.NONE,
        textures: [HOMESTEAD_TEXTURE, LEAVES_TEXTURE],
        nodes: [mesh.finish({ name: 'tree', textures: [BUILDING, LEAVES] })],
    };
}

/** Builds a fence of two posts and two rails along x, one ground cell long. */
export function buildFence(): ModelFile {
    const mesh = new ModelMesh();
    // Posts stand at the start and the middle only. The next fence of a row brings the post at 5,
    // and the last one ends in bare rails.
    for (const x of [-5, 0]) mesh.addBox([x - 0.7, 0, -0.7], [x + 0.7, 7.5, 0.7], BUILDING, HOMESTEAD.planks);
    for (const up of [2.4, 5]) mesh.addBox([-5, up, -0.4], [5, up + 1.3, 0.4], BUILDING, HOMESTEAD.planks);
    return {
        shading: SHADING.FLAT,
        textures: [HOMESTEAD_TEXTURE],
        nodes: [mesh.finish({ name: 'fence', textures: [BUILDING] })],
    };
}

const TURN_MS = 9000;

function buildSails(): ModelMesh {
    const mesh = new ModelMesh();
    // A point behind the sails, so that arms and cloths face smaller z like the windmill's door.
    const inside: Triple = [0, 0, 8];
    mesh.addBox([-1.6, -1.6, -1.5], [1.6, 1.6, 3], BUILDING, HOMESTEAD.planks);
    for (let i = 0; i < 4; i++) {
        const [sin, cos] = [Math.sin((i * Math.PI) / 2), Math.cos((i * Math.PI) / 2)];
        const at = (x: number, y: number, z: number): Triple => [x * cos - y * sin, x * sin + y * cos, z];
        const arm = [at(-0.6, 25, -1), at(0.6, 25, -1), at(0.6, 0, -1), at(-0.6, 0, -1)];
        mesh.addQuad(arm, BUILDING, inside, HOMESTEAD.planks);
        const cloth = [at(0.6, 24, -0.9), at(7, 24, 0.6), at(7, 6, 0.6), at(0.6, 6, -0.9)];
        mesh.addQuad(cloth, BUILDING, inside, HOMESTEAD.cloth);
    }
    return mesh;
}

export function buildWindmill(): ModelFile {
    const tower = new ModelMesh();
    tower.addRound(
        [0, 0, 0],
        [
            [9.4, 14],
            [12, 0],
        ],
        10,
        BUILDING,
        { part: HOMESTEAD.stone, repeats: 5 },
    );
    tower.addRound(
        [0, 0, 0],
        [
            [7, 42],
            [9.4, 14],
        ],
        10,
        BUILDING,
        { part: HOMESTEAD.wall, repeats: 2 },
    );
    // The tip has radius 0, so addRound makes triangles there. The rim, at 40 with radius 9, hangs
    // over the wall, which ends at 42 with radius 7.
    tower.addRound(
        [0, 0, 0],
        [
            [0, 54],
            [5, 48],
            [9, 40],
        ],
        10,
        BUILDING,
        { part: HOMESTEAD.roof, repeats: 2 },
    );
    addFront(tower, [0, 0, -12.3], 8, 12, HOMESTEAD.door);
    addFront(tower, [0, 21, -9.6], 5, 5.5, HOMESTEAD.window);
    tower.addBox([-0.9, 37, -13], [0.9, 38.8, -4], BUILDING, HOMESTEAD.planks);
    // A quaternion holds half the angle, so a quarter turn counts as 45 degrees here. The steps
    // between are needed because start and end are the same attitude and alone would show no turn.
    // The last one, 0, 0, 0, -1, equals the first, so the animation loops without a jump.
    const turns = [0, 1, 2, 3, 4].map((quarter) => ({
        frame: (quarter * TURN_MS) / 4,
        quaternion: [0, 0, Math.sin((quarter * Math.PI) / 4), Math.cos((quarter * Math.PI) / 4)],
    }));
    // The sails hang on the tower by its name. Their height of 38 is negative because finish
    // passes the position on unchanged; arms of 25 then reach down to 13 above the ground.
    return {
        animationLength: TURN_MS,
        shading: SHADING.FLAT,
        textures: [HOMESTEAD_TEXTURE],
        nodes: [
            tower.finish({ name: 'tower', textures: [BUILDING] }),
            buildSails().finish({
                name: 'sails',
                parent: 'tower',
                textures: [BUILDING],
                position: [0, -38, -13],
                turns,
            }),
        ],
    };
}
