import { Session } from '../../../../core/state/Session';
import { SpriteRenderer } from '../../../sprites/SpriteRenderer';

const LIFE_MS = 6000;
const FADE_IN_MS = 1000;
const FADE_OUT_MS = 2000;
const HEIGHT = -10;
/** A cloud moves by its `direction` in this time. */
const DRIFT_UNIT_MS = 25;
/** After a longer pause, clouds move only as far as in this time. */
const LONGEST_STEP_MS = 250;

export interface CloudLook {
    readonly count: number;
    /** The largest distance between a cloud and the player, in cells. */
    readonly area: number;
    /** The highest speed along the ground. */
    readonly speed: number;
    /** The highest speed upwards. */
    readonly lift: number;
    /** The size in sprite pixels. */
    readonly size: number;
    readonly opacity: number;
    readonly zIndex: number;
}

interface Cloud {
    /** The cloud's cell x and y, and its height. */
    readonly position: Float32Array;
    readonly direction: Float32Array;
    born_tick: number;
    /** The time at which the cloud begins to fade. */
    death_tick: number;
    _lastTick: number;
    /** The index of the cloud's texture. */
    sprite: number;
}

const createCloud = (): Cloud => ({
    position: new Float32Array(3),
    direction: new Float32Array(3),
    born_tick: 0,
    death_tick: 0,
    _lastTick: 0,
    sprite: 0,
});

const spread = (limit: number) => (Math.random() * 2 - 1) * limit;
const offset = (cells: number) => Math.floor(Math.random() * cells) * (Math.random() < 0.5 ? -1 : 1);

/** Clouds that appear and disappear around the player. */
export class CloudField {
    private readonly look: CloudLook;
    private readonly clouds: Cloud[];

    constructor(look: CloudLook) {
        this.look = look;
        this.clouds = Array.from({ length: look.count }, createCloud);
    }

    /** Places all clouds around the player. All are fully visible and have different times left. */
    scatter(now: number, textureCount: number): void {
        for (const cloud of this.clouds) {
            this.restart(cloud, now);
            cloud.sprite = Math.floor(Math.random() * textureCount);
            cloud.death_tick = now + Math.random() * (LIFE_MS + FADE_OUT_MS);
            cloud.born_tick = now - FADE_OUT_MS;
        }
        // Clouds with the same texture are drawn together, which is faster.
        this.clouds.sort((a, b) => a.sprite - b.sprite);
    }

    /** Moves and draws the clouds. A cloud whose texture hasn't loaded is invisible. */
    draw(tick: number, textures: readonly (WebGLTexture | undefined)[], color: ArrayLike<number>): void {
        const { size, zIndex } = this.look;
        SpriteRenderer.size.fill(size);
        SpriteRenderer.color.set(color);
        for (const cloud of this.clouds) {
            if (cloud.death_tick + FADE_OUT_MS < tick) this.restart(cloud, tick);
            SpriteRenderer.zIndex = zIndex;
            SpriteRenderer.color[3] = this.getAlpha(cloud, tick);
            SpriteRenderer.image.texture = textures[cloud.sprite] ?? null;
            this.move(cloud, tick);
            SpriteRenderer.position.set(cloud.position);
            SpriteRenderer.render(false);
        }
    }

    private restart(cloud: Cloud, now: number): void {
        const { area, speed, lift } = this.look;
        const player = Session.Entity?.position ?? [0, 0];
        cloud.position[0] = player[0] + offset(area);
        cloud.position[1] = player[1] + offset(area);
        cloud.position[2] = HEIGHT;
        cloud.direction[0] = spread(speed);
        cloud.direction[1] = spread(speed);
        cloud.direction[2] = spread(lift);
        cloud.born_tick = cloud._lastTick = now;
        cloud.death_tick = now + LIFE_MS;
    }

    private getAlpha(cloud: Cloud, tick: number): number {
        const { opacity } = this.look;
        if (cloud.born_tick + FADE_IN_MS > tick) return Math.min((tick - cloud.born_tick) / FADE_IN_MS, opacity);
        if (cloud.death_tick >= tick) return opacity;
        return Math.max(0, opacity - (tick - cloud.death_tick) / FADE_OUT_MS);
    }

    private move(cloud: Cloud, tick: number): void {
        const steps = Math.min(tick - cloud._lastTick, LONGEST_STEP_MS) / DRIFT_UNIT_MS;
        cloud._lastTick = tick;
        for (let axis = 0; axis < 3; axis++) cloud.position[axis] += cloud.direction[axis] * steps;
    }
}
