import { type Texels, uploadTexture } from '../../../core/gl/uploadTexture';
import { listen } from '../../../core/listen';

type Shade = (x: number, y: number) => number;

const WHITE = [255, 255, 255];
const PUDDLE_BLUE = [18, 32, 55];

/** Creates a picture in one colour. `shade` gives the opacity of each texel, from 0 to 1. */
function paint(width: number, height: number, [red, green, blue]: readonly number[], shade: Shade): Texels {
    const data = new Uint8Array(width * height * 4);
    for (let i = 0; i < width * height; i++) {
        const alpha = Math.floor(shade(i % width, Math.floor(i / width)) * 255);
        data.set([red, green, blue, Math.min(Math.max(alpha, 0), 255)], i * 4);
    }
    return { width, height, data };
}

/** A streak of rain, brightest at seven tenths of its length. */
const shadeStreak: Shade = (_, row) => {
    const part = row / 15;
    return part <= 0.7 ? part / 0.7 : 1 - ((part - 0.7) / 0.3) * 0.35;
};

/** A splash: a soft dot inside a ring. */
const shadeSplash: Shade = (x, y) => {
    const distance = Math.hypot(x - 7.5, y - 7.5) / 7.5;
    if (distance > 1) return 0;
    return Math.max(Math.exp(-2.8 * distance ** 2), 0.9 * Math.exp(-(((distance - 0.65) / 0.12) ** 2)));
};

/** A blot with a wavy edge. */
const shadePuddle: Shade = (x, y) => {
    const [dx, dy] = [x - 31.5, y - 31.5];
    const angle = Math.atan2(dy, dx);
    const waves = 0.15 * Math.sin(5 * angle) + 0.08 * Math.sin(3 * angle + 1.5) + 0.05 * Math.cos(11 * angle);
    const part = Math.hypot(dx, dy) / (26.775 * (1 + waves));
    return part <= 1 ? (1 - part) ** 0.7 : 0;
};

/** A glowing dot. */
const shadeSpark: Shade = (x, y) => {
    const distance = Math.hypot(x - 2.5, y - 2.5) / 2;
    if (distance > 1) return 0;
    return distance < 0.7 ? 1 - (distance / 0.7) * 0.2 : ((1 - distance) / 0.3) * 0.8;
};

const PICTURES = {
    white: { isSmooth: false, paint: () => paint(1, 1, WHITE, () => 1) },
    streak: { isSmooth: false, paint: () => paint(1, 16, WHITE, shadeStreak) },
    splash: { isSmooth: true, paint: () => paint(16, 16, WHITE, shadeSplash) },
    puddle: { isSmooth: true, paint: () => paint(64, 64, PUDDLE_BLUE, shadePuddle) },
    spark: { isSmooth: true, paint: () => paint(6, 6, WHITE, shadeSpark) },
} as const;

const textures = new Map<keyof typeof PICTURES, WebGLTexture>();

/** A texture that is drawn by code. It is created at its first use and then kept. */
export function getWeatherTexture(gl: WebGL2RenderingContext, name: keyof typeof PICTURES): WebGLTexture {
    const known = textures.get(name);
    if (known) return known;
    // After a loss of the context, the textures are invalid.
    if (textures.size === 0) listen(gl.canvas, 'webglcontextrestored', () => textures.clear(), { once: true });
    const { isSmooth, paint } = PICTURES[name];
    const texture = uploadTexture(gl, paint(), { filter: isSmooth ? gl.LINEAR : gl.NEAREST });
    textures.set(name, texture);
    return texture;
}
