import { EFFECT_SECONDS, type FieldEffect, type PracticeField } from './PracticeField';
import type { Color, Point, Renderer, TextureRecord } from './Renderer';

export interface FieldSprites {
    readonly hero: TextureRecord;
    readonly target: TextureRecord;
}

/** A point of the screen, and the scale of the view. */
interface Projection {
    readonly x: number;
    readonly y: number;
    readonly s: number;
}

const LAST_TILE = 17;
/** Half the width and height of a tile at scale 1. */
const TILE = { width: 28, height: 14 };
const BUSHES = [
    { x: 3, y: 4, size: 1 },
    { x: 13, y: 3, size: 0.8 },
    { x: 4, y: 13, size: 1.2 },
    { x: 14, y: 13, size: 1 },
    { x: 2, y: 10, size: 0.7 },
];
const GRASS: Color = [0.24, 0.46, 0.28, 1];
const PATH: Color = [0.56, 0.48, 0.32, 1];
const EARTH: Color = [0.2, 0.19, 0.13, 1];
const LEAVES: Color = [0.13, 0.35, 0.23, 1];
const SHADOW: Color = [0, 0.08, 0.05, 0.3];
const GOLD: Color = [0.95, 0.8, 0.42, 1];
const FLAME: Color = [1, 0.45, 0.15, 1];
const GLOW: Color = [1, 0.97, 0.8, 1];
const MINT: Color = [0.6, 1, 0.7, 1];

const lighten = ([red, green, blue]: Color, by: number): Color => [red + by, green + by, blue + by, 1];
const fade = ([red, green, blue]: Color, opacity: number): Color => [red, green, blue, opacity];

export function project(x: number, y: number): Projection {
    const s = Math.min(window.innerWidth / 850, window.innerHeight / 390);
    return {
        x: window.innerWidth / 2 + (x - y) * TILE.width * s,
        y: 0.48 * window.innerHeight + (x + y - LAST_TILE) * TILE.height * s,
        s,
    };
}

function drawTile(renderer: Renderer, tileX: number, tileY: number): void {
    const { x, y, s } = project(tileX, tileY);
    const middle = y + TILE.height * s;
    const left: Point = [x - TILE.width * s, middle];
    const right: Point = [x + TILE.width * s, middle];
    const bottom: Point = [x, y + 2 * TILE.height * s];
    const isPath = Math.abs(tileX - 9) <= 1 || Math.abs(tileY - 8) <= 1;
    renderer.polygon(
        [[x, y], right, bottom, left],
        lighten(isPath ? PATH : GRASS, ((37 * tileX + 19 * tileY) % 13) / 100),
    );
    if (!isPath && (13 * tileX + 7 * tileY) % 5 === 0) {
        for (const lean of [-2, 3]) renderer.line(x, middle, x + lean * s, middle - 5 * s, s, lighten(GRASS, 0.25));
    }
    const below = ([atX, atY]: Point): Point => [atX, atY + 11 * s];
    if (tileX === LAST_TILE) renderer.polygon([bottom, right, below(right), below(bottom)], EARTH);
    if (tileY === LAST_TILE) renderer.polygon([bottom, left, below(left), below(bottom)], EARTH);
}

function drawGround(renderer: Renderer): void {
    for (let diagonal = 0; diagonal <= 2 * LAST_TILE; diagonal++) {
        const last = Math.min(diagonal, LAST_TILE);
        for (let x = Math.max(diagonal - LAST_TILE, 0); x <= last; x++) drawTile(renderer, x, diagonal - x);
    }
    for (const bush of BUSHES) {
        const { x, y, s } = project(bush.x, bush.y);
        const size = bush.size * s;
        renderer.circle(x, y, 24 * size, 9 * size, SHADOW);
        renderer.circle(x, y - 13 * size, 21 * size, 17 * size, LEAVES);
        renderer.circle(x - 5 * size, y - 19 * size, 11 * size, 7 * size, lighten(LEAVES, 0.14));
    }
}

const EFFECTS: Record<FieldEffect['type'], (renderer: Renderer, at: Projection, age: number) => void> = {
    fire(renderer, { x, y, s }, age) {
        for (let bolt = 0; bolt < 3; bolt++) {
            const phase = (age - 0.12 * bolt) / 0.5;
            if (phase < 0 || phase > 1.5) continue;
            const opacity = Math.min(1, (1.5 - phase) * 2);
            const tipX = x + (bolt - 1) * 12 * s;
            const tipY = y - 125 * s * (1 - Math.min(phase, 1));
            renderer.line(tipX + 12 * s, tipY - 34 * s, tipX, tipY, 7 * s, fade(FLAME, opacity));
            renderer.line(tipX + 7 * s, tipY - 20 * s, tipX, tipY, 3 * s, fade(GLOW, opacity));
        }
        if (age > 0.4 && age < 0.7) renderer.circle(x, y, 60 * age * s, 30 * age * s, fade(GOLD, (0.7 - age) / 0.3));
    },
    attack(renderer, { x, y, s }, age) {
        if (age < 0.3) renderer.line(x - 22 * s, y - 38 * s, x + 22 * s, y + 2 * s, 4 * s, fade(GLOW, 1 - age / 0.3));
    },
    heal(renderer, { x, y, s }, age) {
        const opacity = 1 - age / EFFECT_SECONDS;
        renderer.circle(x, y, (16 + 26 * age) * s, (8 + 13 * age) * s, fade(MINT, opacity / 2));
        const plusY = y - (10 + 45 * age) * s;
        for (const plusX of [x - 18 * s, x, x + 18 * s]) {
            renderer.line(plusX - 4 * s, plusY, plusX + 4 * s, plusY, 2 * s, fade(MINT, opacity));
            renderer.line(plusX, plusY - 4 * s, plusX, plusY + 4 * s, 2 * s, fade(MINT, opacity));
        }
    },
};

export function drawWorld(renderer: Renderer, field: PracticeField, sprites: FieldSprites): void {
    const { now, state } = field;
    const target = project(state.target.x, state.target.y);
    const { x, y, s } = project(state.player.x, state.player.y);
    renderer.begin();
    drawGround(renderer);
    renderer.circle(target.x, target.y, 30 * s, 15 * s, fade(GOLD, 0.35));
    renderer.circle(target.x, target.y, 22 * s, 11 * s, lighten(PATH, -0.12));
    renderer.circle(x, y, 20 * s, 8 * s, SHADOW);
    if (state.target.hp > 0) renderer.sprite(sprites.target, target.x, target.y + 2 + Math.sin(3 * now), 1.55 * s);
    const foot = y + (field.isHeroMoving ? Math.sin(16 * now) * 3 : Math.sin(4 * now) * 1.5);
    renderer.sprite(sprites.hero, x, foot, 1.7 * s, field.flip);
    renderer.polygon(
        [
            [x - 5 * s, foot - 55 * s],
            [x + 5 * s, foot - 55 * s],
            [x, foot - 50 * s],
        ],
        GOLD,
    );
    for (const effect of [...field.effects].reverse())
        EFFECTS[effect.type](renderer, project(effect.x, effect.y), now - effect.t);
    renderer.flush();
}
