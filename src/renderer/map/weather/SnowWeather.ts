/*
 * Lets snow fall around the player. Each frame, render creates the flakes that are due through
 * emitSteps, then draws those still alive and removes the others through retain. A flake is never
 * changed after it appears: its height is worked out from its age, so only the current tick has to
 * be shared with drawFlake.
 */
import { Session } from '../../../core/state/Session';
import { SpriteRenderer } from '../../sprites/SpriteRenderer';
import { WalkGrid } from '../grid/WalkGrid';
import { type ParticleLife, ParticleSprite } from './ParticleSprite';
import { retain } from './retain';
import { scatter } from './scatter';
import { WeatherInstance } from './WeatherInstance';
import { WeatherKind } from './WeatherKind';
import { weatherStage } from './weatherStage';

const SPRITE = 'data/sprite/\u00c0\u00cc\u00c6\u00d1\u00c6\u00ae/ef_snow';
const STEP_MS = 25;
/**
 * Two flakes every 25 ms are 80 per second, or about 640 at once over a life of 8000 ms.
 */
const FLAKES_PER_STEP = 2;
const LIFE: ParticleLife = { lifeMs: 8000, fadeInMs: 250, fadeOutMs: 1600 };
/** No new flakes appear during this time before the end. */
const LAST_EMISSION_MS = 4000;
const STOP_MS = 25_000;
/** The distance from the player within which snow falls. All lengths here are in cells. */
const SPREAD = 60;
const FALL_PER_MS = 0.004;

interface Flake {
    readonly spawnTick: number;
    readonly x: number;
    readonly y: number;
    /** The height at which the flake appeared. */
    readonly z: number;
    readonly size: number;
}

class Snowfall extends WeatherInstance {
    private readonly flakes: Flake[] = [];
    private readonly sprite = new ParticleSprite(SPRITE, LIFE);
    private tick = 0;

    render(_gl: WebGL2RenderingContext, tick: number): void {
        if (!Session.Entity || !this.sprite.load()) return;
        const remaining = this.getRemaining(tick);
        if (remaining <= 0) {
            this.needCleanUp = true;
            return;
        }
        this.tick = tick;
        // Steps missed while the sprite was loading are made up for here: after 2000 ms, 80 steps
        // give 160 flakes of different ages, so they start at different heights. While the snow is
        // stopping, emitSteps only moves its tick forward.
        if (remaining > LAST_EMISSION_MS) this.emitSteps(tick, STEP_MS, LIFE.lifeMs, this.spawnFlakes);
        retain(this.flakes, this.drawFlake);
    }

    free(): void {
        this.flakes.length = 0;
    }

    /**
     * An arrow function keeps `this` when emitSteps calls it. The tick it receives can be earlier
     * than the current frame.
     */
    private readonly spawnFlakes = (tick: number): void => {
        for (let i = 0; i < FLAKES_PER_STEP; i++) this.spawnFlake(tick);
    };

    private spawnFlake(spawnTick: number): void {
        const player = Session.Entity?.position;
        if (!player) return;
        const [x, y] = scatter(player, SPREAD);
        const z = WalkGrid.getCellHeight(x, y) + 18 + Math.random() * 4;
        this.flakes.push({ spawnTick, x, y, z, size: 0.5 + Math.random() * 0.3 });
    }

    /** Moves and draws a flake. Returns false when it has melted. */
    private readonly drawFlake = ({ spawnTick, x, y, z, size }: Flake): boolean => {
        const age = this.tick - spawnTick;
        if (age >= LIFE.lifeMs) return false;
        const { position } = SpriteRenderer;
        position[0] = x;
        position[1] = y;
        // A flake sinks 4 cells per second, so the 18 to 22 cells above its cell's height take 4.5
        // to 5.5 seconds.
        position[2] = z - FALL_PER_MS * age;
        this.sprite.draw(age, size);
        return true;
    };
}

export const SnowWeather = new WeatherKind(Snowfall, STOP_MS, () => weatherStage);
