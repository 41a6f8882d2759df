export const FLOATS_PER_INSTANCE = 24;
const INITIAL_INSTANCES = 256;

/** Sprites in a row that one call can draw, with the GL state that they share. */
export class BatchRun {
    start = 0;
    count = 0;
    /** The textures of the frame and of the palette; null when they are in the atlas. */
    texture: WebGLTexture | null = null;
    palette: WebGLTexture | null = null;
    textSizeX = 0;
    textSizeY = 0;
    /** True for additive blending, false for normal blending, undefined to leave it as it is. */
    blendOne: boolean | undefined;
    depthTest = true;
    depthMask = true;
    noCorrection = false;
}

/** Sprites that wait to be drawn. The memory is reused from frame to frame. */
export class InstanceList {
    data = new Float32Array(INITIAL_INSTANCES * FLOATS_PER_INSTANCE);
    count = 0;
    readonly runs: BatchRun[] = [];
    runCount = 0;

    /** Makes room for a sprite and returns the index of its first float. `data` may be a new array afterwards. */
    reserve(): number {
        const offset = this.count++ * FLOATS_PER_INSTANCE;
        if (offset === this.data.length) {
            const grown = new Float32Array(this.data.length * 2);
            grown.set(this.data);
            this.data = grown;
        }
        return offset;
    }

    startRun(): BatchRun {
        const run = this.runs[this.runCount] ?? new BatchRun();
        this.runs[this.runCount++] = run;
        run.start = this.count;
        run.count = 0;
        return run;
    }

    clear(): void {
        this.count = this.runCount = 0;
    }
}
