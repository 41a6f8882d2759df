/*
 * Simulates falling raindrops near the player and draws them as streaks. `spawn` fixes a drop's
 * speed, look and landing time in advance; `draw` then moves each drop sideways with the wind, and
 * derives its height from the time that it has left. A drop that reaches its landing time is
 * passed to the `onLand` callback and leaves the list instead of being drawn.
 */
import { Session } from '../../../../core/state/Session';
import { Camera } from '../../../camera/Camera';
import { SpriteRenderer } from '../../../sprites/SpriteRenderer';
import { WalkGrid } from '../../grid/WalkGrid';
import { retain } from '../retain';
import { scatter } from '../scatter';
import { getWeatherTexture } from '../weatherTextures';
import type { RainWind } from './RainWind';

const MOST_DROPS = 1100;
const SPREAD = 70;
/** A drop's speed is the distance that it moves in this time. */
const SPEED_UNIT_MS = 25;

type Range = readonly [from: number, to: number];

interface DropLayer {
    /**
     * The chance that a drop belongs to this layer. The weights of all layers add up to 1.
     */
    readonly weight: number;
    readonly speed: Range;
    readonly width: Range;
    readonly length: Range;
    readonly alpha: number;
    readonly brightness: Range;
}

/** Layers of drops, from the finest to the nearest and heaviest. */
const LAYERS: readonly DropLayer[] = [
    { weight: 0.55, speed: [0.35, 0.55], width: [1, 1.8], length: [22, 36], alpha: 0.12, brightness: [0.45, 0.65] },
    { weight: 0.3, speed: [0.55, 0.85], width: [1.6, 2.6], length: [36, 55], alpha: 0.22, brightness: [0.65, 0.85] },
    { weight: 0.15, speed: [0.85, 1.25], width: [2.3, 3.4], length: [55, 78], alpha: 0.35, brightness: [0.8, 1] },
];

export interface RainDrop {
    x: number;
    y: number;
    readonly groundZ: number;
    readonly speedMs: number;
    readonly fallMs: number;
    /**
     * This can be a fraction, because the fall time isn't rounded.
     */
    readonly landTick: number;
    /** The drop's own sideways movement, added to the wind. */
    readonly driftXMs: number;
    readonly driftYMs: number;
    readonly tilt: number;
    readonly widthPx: number;
    readonly lengthPx: number;
    readonly alphaScale: number;
    readonly brightness: number;
    readonly flickerMs: number;
    /**
     * The time up to which `x` and `y` have been computed.
     */
    lastTick: number;
}

const between = ([from, to]: Range) => from + Math.random() * (to - from);

function pickLayer(): DropLayer {
    // Subtracts weights until the random number is used up. For example, 0.7 leaves 0.15 after the
    // first layer and falls below 0 at the second, which is chosen.
    let left = Math.random();
    for (const layer of LAYERS) {
        left -= layer.weight;
        if (left <= 0) return layer;
    }
    // Reached only if rounding leaves a tiny rest after the last weight.
    return LAYERS[LAYERS.length - 1];
}

/** The angle on the screen, in degrees, of a movement in the world. The world's vertical axis points down. */
function toScreenAngle(driftX: number, fall: number, driftY: number): number {
    // A movement has no position, so the matrix's translation is left out. The world's second axis
    // is the vertical one, which is why `fall` stands between the two ground directions.
    const m = Camera.modelView;
    const x = m[0] * driftX + m[4] * fall + m[8] * driftY;
    const y = m[1] * driftX + m[5] * fall + m[9] * driftY;
    // With x as the first argument, the angle is measured from the screen's vertical: x = 0 with a
    // positive y gives 0, and equal positive values give 45.
    return (Math.atan2(x, y) * 180) / Math.PI;
}

export class RainDrops {
    private readonly drops: RainDrop[] = [];
    private readonly wind: RainWind;
    /**
     * Called once for each drop that lands, after the drop has been moved to its final place.
     */
    private readonly onLand: (drop: RainDrop) => void;
    private tick = 0;

    constructor(wind: RainWind, onLand: (drop: RainDrop) => void) {
        this.wind = wind;
        this.onLand = onLand;
    }

    spawn(tick: number): void {
        const player = Session.Entity?.position;
        if (!player) return;
        const layer = pickLayer();
        const speed = between(layer.speed);
        // The fall covers a height of 22 to 42. A height of 30 at speed 0.5 takes 60 units of 25
        // ms, which is 1500 ms.
        const fallMs = ((22 + Math.random() * 20) / speed) * SPEED_UNIT_MS;
        const [fromX, fromY] = scatter(player, SPREAD);
        // The drop starts upwind of its goal, because the wind carries it while it falls.
        const x = fromX - this.wind.xMs * fallMs;
        const y = fromY - this.wind.yMs * fallMs;
        this.drops.push({
            x,
            y,
            groundZ: WalkGrid.getCellHeight(x, y),
            speedMs: speed / SPEED_UNIT_MS,
            fallMs,
            landTick: tick + fallMs,
            driftXMs: (Math.random() - 0.5) * 0.002,
            driftYMs: (Math.random() - 0.5) * 0.002,
            tilt: Math.random() * 8 - 4,
            widthPx: between(layer.width),
            lengthPx: between(layer.length),
            alphaScale: layer.alpha,
            brightness: between(layer.brightness),
            flickerMs: Math.random() * 1000,
            lastTick: tick,
        });
        // One drop is added per call, so removing one is enough to keep the limit. The oldest drop
        // disappears without a call to `onLand`.
        if (this.drops.length > MOST_DROPS) this.drops.shift();
    }

    draw(gl: WebGL2RenderingContext, tick: number): void {
        // `updateDrop` gets only the drop, so it reads the tick from this field.
        this.tick = tick;
        SpriteRenderer.image.texture = getWeatherTexture(gl, 'streak');
        retain(this.drops, this.updateDrop);
    }

    free(): void {
        this.drops.length = 0;
    }

    /** Moves a drop. Returns false when it has landed. */
    private readonly updateDrop = (drop: RainDrop): boolean => {
        // Stops the movement at the landing time, however late the frame is. A drop last moved at
        // 990 that lands at 1000 moves for 10 ms in a frame at 1040. The clamp also makes the
        // exact comparison with `landTick` below reliable.
        const tick = Math.min(this.tick, drop.landTick);
        const elapsedMs = tick - drop.lastTick;
        const driftX = this.wind.xMs + drop.driftXMs;
        const driftY = this.wind.yMs + drop.driftYMs;
        drop.lastTick = tick;
        drop.x += driftX * elapsedMs;
        drop.y += driftY * elapsedMs;
        if (tick === drop.landTick) {
            this.onLand(drop);
            return false;
        }
        this.drawDrop(drop, toScreenAngle(driftX, drop.speedMs, driftY));
        return true;
    };

    private drawDrop(drop: RainDrop, angle: number): void {
        const { position, size, color } = SpriteRenderer;
        const { brightness } = drop;
        const leftMs = drop.landTick - this.tick;
        position[0] = drop.x;
        position[1] = drop.y;
        // The height follows from the time left and isn't accumulated, so it reaches the ground
        // exactly at `landTick`. At 0.02 per ms, a drop with 500 ms left is 10 above the ground.
        position[2] = drop.groundZ + leftMs * drop.speedMs;
        size[0] = drop.widthPx;
        size[1] = drop.lengthPx;
        color[0] = 0.6 * brightness;
        color[1] = 0.72 * brightness;
        color[2] = brightness;
        color[3] = this.getAlpha(drop, 1 - leftMs / drop.fallMs);
        SpriteRenderer.angle = angle + drop.tilt;
        SpriteRenderer.zIndex = 0;
        SpriteRenderer.render(false);
    }

    /** The drop's opacity. `fallen` is the part of its way that is behind it. */
    private getAlpha({ alphaScale, flickerMs }: RainDrop, fallen: number): number {
        // The drop fades in over the first 8% of its way and out over the last 15%. At 0.04 it has
        // half its opacity, at 0.94 it has 40%.
        const fadeIn = Math.min(fallen / 0.08, 1);
        const fadeOut = Math.min((1 - fallen) / 0.15, 1);
        // The flicker varies the opacity between 80% and 100%. `flickerMs` shifts its phase, so
        // that the drops don't pulse together.
        return alphaScale * fadeIn * fadeOut * (0.9 + 0.1 * Math.sin((this.tick + flickerMs) * 0.015));
    }
}
