/*
 * Paints the textures of the ground: grass, the 16 path tiles and the frames of water. The path
 * starts from a fresh copy of the grass, which fixed seeds make identical to the grass texture,
 * and lays earth over it wherever the corners of a tile call for it. Noise periods are chosen to
 * fit the size of a texture or tile, so changing a scale means changing its period too.
 */
import { Canvas, colour, mix } from '../Canvas';
import { createDice, createNoise } from '../noise';

const GROUND_TEXTURE_SIDE = 256;
/** The path texture holds 16 tiles: which corners of a tile are bare is the tile's number in bits. */
export const PATH_TILES = 4;
const TILE = GROUND_TEXTURE_SIDE / PATH_TILES;

const GRASS = colour('7fae55');
const GRASS_SHADE = colour('5f9350');
const BLADES = [colour('a9cc6b', 150), colour('8dbb5c', 170), colour('4f8349', 130), colour('68994c', 150)];
const PETALS = [colour('fdf6e3'), colour('f6c9d4'), colour('f7e08a')];
const EARTH = colour('d9bd8b');
const EARTH_SHADE = colour('bf9c6c');
const PEBBLES = [colour('efe0ba', 190), colour('a98a63', 170), colour('cdb492', 190)];

/**
 * The dice stay below 1, so the index is always within a list that has entries.
 */
const pick = <T>(list: readonly T[], dice: () => number) => list[Math.floor(dice() * list.length)];

export function paintGrass(): Canvas {
    // Both noises repeat after 256 pixels (8 hills of 32 and 32 hills of 8), so the shading joins
    // up when the texture is repeated.
    const [soft, fine] = [createNoise(11, 8), createNoise(12, 32)];
    const canvas = new Canvas(GROUND_TEXTURE_SIDE, GROUND_TEXTURE_SIDE).fill((x, y) =>
        mix(GRASS_SHADE, GRASS, 0.35 + 0.4 * soft(x / 32, y / 32) + 0.35 * fine(x / 8, y / 8)),
    );
    const dice = createDice(13);
    for (let i = 0; i < 2600; i++) {
        const [x, y] = [dice() * GROUND_TEXTURE_SIDE, dice() * GROUND_TEXTURE_SIDE];
        canvas.stroke(x, y, dice() * 3 - 1.5, -2 - dice() * 4, pick(BLADES, dice));
    }
    for (let i = 0; i < 16; i++) {
        const [x, y] = [dice() * GROUND_TEXTURE_SIDE, dice() * GROUND_TEXTURE_SIDE];
        const petal = pick(PETALS, dice);
        for (const [dx, dy] of [
            [-2, 0],
            [2, 0],
            [0, -2],
            [0, 2],
        ] as const)
            canvas.disc(x + dx, y + dy, 1.2, petal);
        // Comes after the four petals, which would otherwise cover the middle.
        canvas.disc(x, y, 1, colour('e8a33d'));
    }
    return canvas;
}

/**
 * Calculates how bare a tile is at a place, from its corners (bits: left top, right top, left bottom, right bottom).
 */
function bareness(corners: number, x: number, y: number): number {
    // Along an edge only its two corners count, so tiles that share them agree there. Tile 5 has
    // bits 0 and 2 set, both on the left: a quarter of the way across it is 0.75 bare.
    const corner = (bit: number) => (corners >> bit) & 1;
    const top = corner(0) * (1 - x) + corner(1) * x;
    const bottom = corner(2) * (1 - x) + corner(3) * x;
    return top * (1 - y) + bottom * y;
}

/** Earth that ends in the grass, in every form that a path's edge takes; the edges of neighbouring tiles meet. */
export function paintPath(): Canvas {
    const grass = paintGrass();
    const [soft, fine] = [createNoise(21, 4), createNoise(22, 16)];
    const dice = createDice(23);
    // All stones are drawn from the dice before any colour is picked, so their number also affects
    // the colours.
    const stones = Array.from({ length: 26 }, () => [dice() * TILE, dice() * TILE, 0.8 + dice() * 1.6] as const);
    const earth = new Canvas(TILE, TILE).fill((x, y) =>
        mix(EARTH_SHADE, EARTH, 0.3 + 0.5 * soft(x / 16, y / 16) + 0.4 * fine(x / 4, y / 4)),
    );
    for (const [x, y, radius] of stones) {
        earth.disc(x, y + 1, radius, colour('9c7d58', 120));
        earth.disc(x, y, radius, pick(PEBBLES, dice));
    }
    return new Canvas(GROUND_TEXTURE_SIDE, GROUND_TEXTURE_SIDE).fill((px, py) => {
        const corners = Math.floor(px / TILE) + PATH_TILES * Math.floor(py / TILE);
        const [x, y] = [px % TILE, py % TILE];
        // Uses places within the tile, and both noises repeat after its 64 pixels. Every tile thus
        // gets the same wave, and borders stay joined. It shifts the bareness by at most 0.32, too
        // little to bring earth into tile 0.
        const wave = (soft(x / 16, y / 16) - 0.5) * 0.34 + (fine(x / 4, y / 4) - 0.5) * 0.3;
        const bare = bareness(corners, (x + 0.5) / TILE, (y + 0.5) / TILE) + wave * (corners === 15 ? 0 : 1) - 0.5;
        // Four bytes for each pixel; the earth is one tile wide, the grass below a whole texture.
        const at = (y * TILE + x) * 4;
        const ground = [...earth.data.subarray(at, at + 3)] as unknown as [number, number, number];
        const grassAt = (py * GROUND_TEXTURE_SIDE + px) * 4;
        if (bare > 0.06 || corners === 15) return ground;
        if (bare > 0) return mix(ground, colour('8a7346'), 0.55); // the grass throws a narrow shadow
        return [...grass.data.subarray(grassAt, grassAt + 3)] as unknown as [number, number, number];
    });
}

/** Paints a frame of moving water: two nets of light that drift across each other. */
export function paintWater(frame: number, frames: number): Canvas {
    const side = 64;
    const turn = (2 * Math.PI) / side;
    const time = (2 * Math.PI * frame) / frames;
    return new Canvas(side, side).fill((x, y) => {
        // Places enter the waves in whole turns per 64 pixels, so the frame joins itself on all
        // sides. Time makes one full turn over all frames, so the last leads back to the first;
        // frames must not be 0.
        const bend = Math.sin(turn * y * 2 + time) * 3 + Math.sin(turn * (x + y) - time) * 4;
        const first = Math.abs(Math.sin((turn * (x * 2 + y * 2 + bend * 2)) / 2 + Math.sin(time) * 0.6));
        const second = Math.abs(Math.sin((turn * (x * 2 - y * 4 + bend * 2)) / 2 - Math.cos(time) * 0.6));
        // Light appears only where one of the nets falls below 0.2: a value of 0.1 gives a glint
        // of 0.5.
        const glint = Math.max(0, 1 - Math.min(first, second) * 5);
        return mix(mix(colour('3f8fa8'), colour('5fb4bd'), first * second), colour('d3f3ec'), glint * 0.6);
    });
}
