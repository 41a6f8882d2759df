/*
 * Makes a light effect from one painted texture and a timeline of overlapping layers, each showing
 * that texture at its own place and time.
 */
import { BLEND, type EffectFile } from '../writers/writeStr';
import { Canvas } from './Canvas';

export const SPARKLE_TEXTURE = 'sparkle.tga';

/** A star of light with four rays. */
export function paintSparkle(): Canvas {
    return new Canvas(32, 32).fill((x, y) => {
        // The centre lies between pixels 15 and 16, which makes the star symmetrical.
        const [dx, dy] = [Math.abs(x - 15.5) / 16, Math.abs(y - 15.5) / 16];
        // The square roots pinch the shape between the axes: at dx = dy = 0.25 they add up to 1
        // and the ray is gone.
        const ray = Math.max(0, 1 - Math.sqrt(dx) - Math.sqrt(dy)) * 1.6;
        const glow = Math.max(0, 1 - Math.hypot(dx, dy)) ** 2 * 0.5;
        return [255, 246, 206, Math.round(255 * Math.min(1, ray + glow))];
    });
}

/**
 * Four x values come first, then the four y values, going round the square.
 */
const square = (half: number) => [-half, half, half, -half, -half, -half, half, half] as const;

/** Five sparkles that rise, turn and fade, one after another. */
export function buildSparkle(): EffectFile {
    const blend = { sourceBlend: BLEND.SOURCE_ALPHA, targetBlend: BLEND.ONE };
    const layers = Array.from({ length: 5 }, (_, i) => {
        // The starts are 0 to 24, so the last layer ends at 24 + 36 = 60, the effect's last frame.
        const start = i * 6;
        const position = [290 + ((i * 37) % 60), 320 - i * 9] as const;
        return {
            textures: [SPARKLE_TEXTURE],
            keys: [
                { frame: start, position, corners: square(14), ...blend },
                {
                    frame: start,
                    type: 1,
                    position: [0, -1] as const,
                    corners: square(0.3),
                    degrees: 4,
                    colour: [0, 0, 0, -7] as const,
                    ...blend,
                },
                { frame: start + 36, position, corners: square(0), colour: [255, 255, 255, 0] as const, ...blend },
            ],
        };
    });
    return { lastFrame: 60, layers };
}
