/*
 * Keeps the rain's short-lived splashes in one list, in the order they were added, and paints them
 * through the shared `SpriteRenderer`. `draw` sets the state common to all splashes, then lets
 * `retain` call `drawSplash`, which paints a splash and also decides whether it stays in the list.
 */
import { SpriteRenderer } from '../../../sprites/SpriteRenderer';
import { retain } from '../retain';
import { getWeatherTexture } from '../weatherTextures';

const MOST_SPLASHES = 300;
const LIFE_MS = 220;
const START_ALPHA = 0.45;

interface Splash {
    readonly x: number;
    readonly y: number;
    readonly z: number;
    readonly startTick: number;
    readonly maxSizePx: number;
}

/** Splashes where drops have just landed. */
export class RainSplashes {
    private readonly splashes: Splash[] = [];
    private tick = 0;

    add(x: number, y: number, groundZ: number, startTick: number): void {
        this.splashes.push({ x, y, z: groundZ + 0.02, startTick, maxSizePx: 10 + Math.random() * 8 });
        // Drops the splash added first, so the list never holds more than 300.
        if (this.splashes.length > MOST_SPLASHES) this.splashes.shift();
    }

    draw(gl: WebGL2RenderingContext, tick: number): void {
        // `retain` passes only the splash, so `drawSplash` reads the time from this field.
        this.tick = tick;
        SpriteRenderer.image.texture = getWeatherTexture(gl, 'splash');
        SpriteRenderer.angle = 0;
        retain(this.splashes, this.drawSplash);
    }

    free(): void {
        this.splashes.length = 0;
    }

    /** Draws a splash. Returns false when it is over. */
    private readonly drawSplash = ({ x, y, z, startTick, maxSizePx }: Splash): boolean => {
        const age = (this.tick - startTick) / LIFE_MS;
        if (age >= 1) return false;
        const { position, color, size } = SpriteRenderer;
        position[0] = x;
        position[1] = y;
        position[2] = z;
        color[0] = 0.75;
        color[1] = 0.8;
        color[2] = 0.9;
        color[3] = START_ALPHA * (1 - age);
        // The size grows from 0.6 to almost 1.4 times `maxSizePx`. Halfway, after 110 ms, it
        // equals `maxSizePx` and the opacity is 0.225.
        size.fill(maxSizePx * (0.6 + 0.8 * age));
        SpriteRenderer.zIndex = 0;
        SpriteRenderer.render(false);
        return true;
    };
}
