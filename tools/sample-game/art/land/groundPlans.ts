/*
 * Builds three ground plans as data when the module loads: a meadow, a glade and an orchard. Ways,
 * heights and the pond are measured in cells, but models and effects in half cells, so a model at
 * 48 stands at cell 24. Each plan joins models placed by hand with a wood that keeps off the
 * plan's ways; the meadow and the orchard are then wrapped in a wider wood, which shifts their
 * contents. All chance comes from fixed seeds, so every run gives the same layout.
 */
import { createDice, createNoise } from '../noise';
import type { GroundPlan, PlannedModel } from './GroundPlan';

type Point = readonly [number, number];

const TREE = 'hearthvale\\tree.rsm';
const FENCE = 'hearthvale\\fence.rsm';
const HUT = 'hearthvale\\hut.rsm';
const WINDMILL = 'hearthvale\\windmill.rsm';

/**
 * Measures to each segment in turn and keeps the shortest distance. A way with fewer than two
 * points gives Infinity, so it never counts as near. Neighbouring points must differ, or the
 * division yields NaN, which then sticks.
 */
function distanceToWay(x: number, y: number, way: readonly Point[]): number {
    let nearest = Infinity;
    for (let i = 1; i < way.length; i++) {
        const [[ax, ay], [bx, by]] = [way[i - 1], way[i]];
        const [dx, dy] = [bx - ax, by - ay];
        // The clamp makes a place beyond the end of a segment measure to that end point, not to
        // the endless line.
        const along = Math.max(0, Math.min(1, ((x - ax) * dx + (y - ay) * dy) / (dx * dx + dy * dy)));
        nearest = Math.min(nearest, Math.hypot(x - ax - dx * along, y - ay - dy * along));
    }
    return nearest;
}

/**
 * Draws twice from the dice, first for the scale (0.85 to 1.35), then for the turn, so the order
 * of the two decides how a tree looks.
 */
const plantTree = (x: number, y: number, dice: () => number, shade = 0): PlannedModel => {
    const scale = 0.85 + dice() * 0.5;
    return { file: TREE, x, y, turn: Math.floor(dice() * 360), scale, blocks: [0.9, 0.9], shade: shade * scale };
};

/** A wood around the map that leaves its ways free. */
function plantWood(side: number, ways: readonly (readonly Point[])[], seed: number): PlannedModel[] {
    const dice = createDice(seed);
    const trees: PlannedModel[] = [];
    for (let row = 0; row < 2; row++) {
        const edge = 2.4 + row * 4.2;
        const length = side * 2 - edge * 2;
        // Walks once round the four walls. With side 36 the first row has an edge of 2.4 and a
        // length of 67.2, so 70.2 along falls on wall 1 at 5.4.
        for (let along = row * 2.5; along < length * 4; along += 5.4 + row * 3) {
            const [wall, at] = [Math.floor(along / length), (along % length) + edge];
            // This draw also happens for a tree that is then left out, while plantTree draws only
            // for planted ones. Moving a way therefore changes the trees after it as well.
            const far = edge + dice() * 1.8;
            const opposite = side * 2 - far;
            const [x, y] = [
                [at, far],
                [opposite, at],
                [at, opposite],
                [far, at],
            ][wall];
            // Halved because ways are in cells. An empty list of ways leaves out no tree.
            if (ways.every((way) => distanceToWay(x / 2, y / 2, way) > 2.2)) trees.push(plantTree(x, y, dice));
        }
    }
    return trees;
}

/**
 * Surrounds a plan with a deep wood, which hides the end of the ground. Only the outermost cells of the plan itself
 * become blocked.
 */
function surround(plan: GroundPlan, width: number, seed: number): GroundPlan {
    const side = plan.side + width * 2;
    // Holds a place at the plan's edge, so the ground outside continues at the height found there.
    // With side 36 and width 4, places 2 and 4 both give 0, and 43 gives 36.
    const within = (place: number) => Math.max(0, Math.min(plan.side, place - width));
    const isInside = (place: number) => place >= width && place <= side - width;
    return {
        ...plan,
        side,
        border: width + plan.border,
        height: (x, y) => plan.height(within(x), within(y)),
        // Without the check for inside, a plan would be asked about places beyond its own ground.
        bare: (x, y) => isInside(x) && isInside(y) && plan.bare(x - width, y - width),
        models: [
            ...plan.models.map((model) => ({ ...model, x: model.x + width * 2, y: model.y + width * 2 })),
            ...plantWood(side, [], seed),
        ],
        effects: plan.effects?.map((effect) => ({ ...effect, x: effect.x + width * 2, y: effect.y + width * 2 })),
    };
}

const SIDE = 36;
const WAYS: readonly (readonly Point[])[] = [
    [
        [18, 0],
        [18.5, 8],
        [17, 17],
        [20, 22],
        [23.5, 24.5],
    ],
    [
        [17, 17],
        [11.5, 20],
    ],
    [
        [18.4, 9],
        [23, 9.5],
        [28, 10],
    ],
];
const POND: Point = [8.5, 21];
const POND_RADIUS = 3.6;
const SMALL_WATERFALL = 351;
const LEVEL_SPOTS: readonly Point[] = [
    [24, 27],
    [28, 12.5],
    [18, 18],
];

function meadowHeight(x: number, y: number): number {
    const edge = Math.min(x, y, SIDE - x, SIDE - y);
    // Rises over the outer five cells, to about 1.33 at the very edge.
    const rim = Math.max(0, 5 - edge) ** 1.4 * 0.14;
    const level = Math.min(...LEVEL_SPOTS.map(([sx, sy]) => Math.hypot(x - sx, y - sy)));
    // Noise below 0.3 stays flat. Hills vanish within 3 cells of a level spot and reach full
    // height 7 cells away.
    const hills = Math.max(0, MEADOW_HILLS(x / 5, y / 5) - 0.3) * 1.5 * Math.max(0, Math.min(1, (level - 3) / 4));
    // Is 0 up to 2.4 cells from the pond's middle, where the bed lies at -0.55, and 1 from 4.8
    // cells on, where the pond no longer counts.
    const shore = Math.max(0, Math.min(1, (Math.hypot(x - POND[0], y - POND[1]) - POND_RADIUS + 1.2) / 2.4));
    return (rim + hills) * shore - 0.55 * (1 - shore);
}

/**
 * Must be set before the first height is asked for; until then the plans only hold the function.
 * The hills repeat after 60 cells, more than the meadow's 36.
 */
const MEADOW_HILLS = createNoise(61, 12);

const fenceRow = (from: Point, count: number, turn: number): PlannedModel[] =>
    Array.from({ length: count }, (_, i) => {
        // A turn of 0 runs along x and any other along y; the blocked area swaps its sides to
        // match.
        const [x, y] = turn === 0 ? [from[0] + i * 2, from[1]] : [from[0], from[1] + i * 2];
        return { file: FENCE, x, y, turn, blocks: turn === 0 ? [1.1, 0.6] : [0.6, 1.1] };
    });

const CLEARING: GroundPlan = {
    name: 'new_zone01',
    side: SIDE,
    border: 4,
    height: meadowHeight,
    bare: (x, y) =>
        WAYS.some((way) => distanceToWay(x, y, way) < 0.95) || Math.hypot(x - POND[0], y - POND[1]) < POND_RADIUS + 0.4,
    water: -0.14,
    tint: [1, 1, 0.96],
    models: [
        { file: HUT, x: 48, y: 54, blocks: [4.6, 3.6], shade: 7.5 },
        { file: WINDMILL, x: 57, y: 25, blocks: [2.7, 2.7], shade: 6 },
        ...fenceRow([55, 48], 4, 0),
        ...fenceRow([62, 49], 4, 90),
        ...fenceRow([36, 52], 3, 0),
        ...fenceRow([34, 8], 3, 0),
        ...[
            [26, 47],
            [29, 28],
            [46, 34],
            [12, 32],
            [22, 58],
            [44, 14],
            [27, 11],
        ].map(([x, y], i) => plantTree(x, y, createDice(70 + i), 3.8)),
        ...plantWood(SIDE, WAYS, 62),
    ],
    effects: [{ id: SMALL_WATERFALL, x: POND[0] * 2, y: POND[1] * 2 + 3 }],
};

/** The training field: a meadow with a hut, a windmill and a pond. */
export const MEADOW = surround(CLEARING, 4, 66);

const GLADE_SIDE = 16;
const GLADE_WAYS: readonly (readonly Point[])[] = [
    [
        [8, 0],
        [7, 8],
        [8, 11],
    ],
];
const GLADE_HILLS = createNoise(63, 8);

/** A small clearing that lies in the archive, not among the files that ship with the app. */
export const GLADE: GroundPlan = {
    name: 'new_zone02',
    side: GLADE_SIDE,
    border: 1,
    height: (x, y) => GLADE_HILLS(x / 4, y / 4) * 0.8,
    bare: (x, y) => GLADE_WAYS.some((way) => distanceToWay(x, y, way) < 0.9),
    tint: [0.92, 0.98, 0.86],
    models: [plantTree(16, 25, createDice(65), 4.6), ...plantWood(GLADE_SIDE, GLADE_WAYS, 64)],
};

const ORCHARD_SIDE = 18;
const ORCHARD_WAYS: readonly (readonly Point[])[] = [
    [
        [9, 18],
        [9.5, 11],
        [8.5, 6],
        [9, 0],
    ],
];
const ORCHARD_HILLS = createNoise(67, 8);

/** A map south of the meadow, with rows of trees beside a path. Grass would show seams between its cells. */
export const ORCHARD = surround(
    {
        name: 'new_zone03',
        side: ORCHARD_SIDE,
        border: 1,
        height: (x, y) => ORCHARD_HILLS(x / 5, y / 5) * 0.5,
        bare: (x, y) => ORCHARD_WAYS.some((way) => distanceToWay(x, y, way) < 0.9),
        grassCells: 1,
        tint: [1, 0.96, 0.84],
        models: [
            ...[10, 26].flatMap((x) => [11, 16, 21].map((y) => plantTree(x, y, createDice(x + y), 3.8))),
            ...fenceRow([9, 29], 3, 0),
            ...fenceRow([23, 29], 3, 0),
            ...plantWood(ORCHARD_SIDE, ORCHARD_WAYS, 68),
        ],
    },
    3,
    69,
);
