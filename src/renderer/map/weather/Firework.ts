/*
 * Simulates a firework rocket in fixed steps and draws it as coloured dots. `step` counts up from
 * a negative number while the rocket waits, then lets it rise, and after the burst adds waves of
 * sparks until time runs out and the last one fades. `draw` changes nothing in the rocket, so
 * steps and frames may run at different rates. The owner can drop the rocket once `isOver` is
 * true.
 */
import { Sound } from '../../audio/Sound';
import { SpriteRenderer } from '../../sprites/SpriteRenderer';
import { retain } from './retain';

/**
 * Speeds and fading are per step, so the caller has to run one step per 16 ms to keep the intended
 * pace.
 */
export const FIREWORK_STEP_MS = 16;
const LAUNCH_SOUND = 'effect/\u00c6\u00f8\u00c1\u00d7.wav';
/** The height at which a rocket bursts. All lengths here are in cells, but sizes are in sprite pixels. */
const BURST_HEIGHT = 8;
const SIZE = 6;
/**
 * Waves can start only on a step, so 50 ms becomes 4 steps of 16 ms: they come at 16, 80, 144 and
 * so on up to 976 ms, 16 in all.
 */
const BETWEEN_WAVES_MS = 50;
const BURST_MS = 1000;
const WAVE = { colored: 15, trail: 60 };
const FIRST_TRAIL = 30;
const GRAVITY = 0.003;

type Color = readonly [red: number, green: number, blue: number];

const WHITE: Color = [1, 1, 1];
const COLORS: readonly Color[] = [
    [100 / 255, 160 / 255, 1],
    [1, 100 / 255, 100 / 255],
    [100 / 255, 1, 100 / 255],
    [1, 1, 130 / 255],
    [1, 130 / 255, 1],
];

type Position = [x: number, y: number, z: number];

interface Spark {
    readonly pos: Position;
    /** How far the spark moves in each step. */
    readonly vel: Position;
    readonly size: number;
    readonly color: Color;
    /** The opacity, up to 255. */
    alpha: number;
    readonly fadeSpeed: number;
}

function drawDot(pos: Position, [red, green, blue]: Color, alpha: number, size: number): void {
    SpriteRenderer.position.set(pos);
    SpriteRenderer.size.fill(size);
    const { color } = SpriteRenderer;
    color[0] = red;
    color[1] = green;
    color[2] = blue;
    color[3] = alpha / 255;
    SpriteRenderer.zIndex = 0;
    SpriteRenderer.render(false);
}

/** Moves a spark. Returns false when it has gone out. */
function stepSpark(spark: Spark): boolean {
    const { pos, vel, fadeSpeed } = spark;
    for (let axis = 0; axis < 3; axis++) pos[axis] += vel[axis];
    vel[2] -= GRAVITY;
    spark.alpha -= fadeSpeed;
    return spark.alpha > 0;
}

/** A rocket, from its launch near the player to its last spark. */
export class Firework {
    /** Whether nothing of the rocket is left. */
    isOver = false;
    /** Steps since the launch. */
    private process: number;
    private readonly pos: Position;
    private readonly startAlt: number;
    /**
     * The strength of the sideways turn, 3 to 5 in either direction along x.
     */
    private readonly arc = (Math.random() < 0.5 ? 1 : -1) * (3 + Math.random() * 2);
    private readonly sparks: Spark[] = [];
    private alpha = 0;
    /** The time since the burst; undefined while the rocket rises. */
    private burstMs: number | undefined;
    /**
     * Lets the first wave start on the first step of the burst.
     */
    private lastWaveMs = -BETWEEN_WAVES_MS;

    /** `delay` is in steps. */
    constructor(player: ArrayLike<number>, delay = 0) {
        // The wait is 600 to 999 steps, about 10 to 16 seconds, plus the delay.
        this.process = -(600 + Math.floor(Math.random() * 400)) - delay;
        this.pos = [player[0] + Math.random() * 20 - 10, player[1] + Math.random() * 20 - 10, player[2]];
        this.startAlt = player[2];
    }

    step(): void {
        this.process++;
        // `process` passes 1 a single time, so the sound doesn't repeat.
        if (this.process === 1) void Sound.play(LAUNCH_SOUND);
        if (this.process <= 0) return;
        if (this.burstMs === undefined) this.rise();
        else this.burst(this.burstMs + FIREWORK_STEP_MS);
    }

    draw(): void {
        if (this.process <= 0) return;
        if (this.burstMs === undefined) drawDot(this.pos, WHITE, this.alpha, SIZE);
        for (const { pos, color, alpha, size } of this.sparks) drawDot(pos, color, alpha, size);
    }

    /** Moves the rocket up. Near the top, it turns to one side. */
    private rise(): void {
        const { pos } = this;
        // At this speed, the 8 cells take about 200 steps, or 3.2 seconds.
        pos[2] += 0.04;
        const part = Math.min(Math.max((pos[2] - this.startAlt) / BURST_HEIGHT, 0), 1);
        // The turn starts at 30% of the height, 2.4 cells up, and grows with the square to 0.02 *
        // `arc` cells per step.
        pos[0] += Math.max(0, (part - 0.3) / 0.7) ** 2 * this.arc * 0.02;
        // The rocket fades in and is fully opaque from half the height on: 0.5 * 510 = 255.
        this.alpha = Math.floor(Math.min(part * 510, 255));
        if (pos[2] - this.startAlt <= BURST_HEIGHT) return;
        this.burstMs = 0;
        this.addTrail(FIRST_TRAIL);
    }

    private burst(burstMs: number): void {
        this.burstMs = burstMs;
        if (burstMs < BURST_MS && burstMs - this.lastWaveMs >= BETWEEN_WAVES_MS) {
            this.lastWaveMs = burstMs;
            const color = COLORS[Math.floor(Math.random() * COLORS.length)];
            for (let i = 0; i < WAVE.colored; i++) {
                // Losing 3 of 255 per step, a coloured spark lasts 85 steps; a trail spark loses 6
                // and lasts 43.
                this.addSpark(color, 0.08 + Math.random() * 0.07, (0.6 + Math.random() * 0.6) * SIZE, 3);
            }
            this.addTrail(WAVE.trail);
        }
        retain(this.sparks, stepSpark);
        // No wave starts after `BURST_MS`, so an empty list then stays empty.
        this.isOver = burstMs > BURST_MS && this.sparks.length === 0;
    }

    private addTrail(count: number): void {
        for (let i = 0; i < count; i++) this.addSpark(WHITE, 0.02 + Math.random() * 0.04, 0.4 * SIZE, 6, 0.5);
    }

    private addSpark(color: Color, speed: number, size: number, fadeSpeed: number, lift = 0): void {
        const azimuth = Math.random() * 2 * Math.PI;
        // An even spread of this angle, rather than of its cosine, gathers the sparks towards
        // straight up and straight down.
        const polar = Math.random() * Math.PI;
        const [x, y, z] = this.pos;
        // Each spark needs its own position array, because `stepSpark` changes it in place.
        this.sparks.push({
            pos: [x, y, z + lift],
            vel: [
                Math.sin(polar) * Math.cos(azimuth) * speed,
                Math.sin(polar) * Math.sin(azimuth) * speed,
                Math.cos(polar) * speed,
            ],
            size,
            color,
            alpha: 255,
            fadeSpeed,
        });
    }
}
