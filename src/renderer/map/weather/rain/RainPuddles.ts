/*
 * Keeps the puddles that raindrops leave on the ground and draws them all in one instanced call.
 * `update` lets a landed drop feed a puddle or start one, while `draw` first dries the puddles by
 * the time that has passed, then packs the remaining ones into a shared array and uploads it. The
 * GL objects and that array belong to the module, so all instances of the class share them, and
 * `free` drops only the puddles.
 */
import type { ReadonlyMat4 } from 'gl-matrix';
import type { ShaderProgram } from '../../../../core/gl/ShaderProgram';
import { WebGL } from '../../../../core/gl/WebGL';
import { listen } from '../../../../core/listen';
import type { MapFog } from '../../mapState';
import { worldUniforms } from '../../worldUniforms';
import { retain } from '../retain';
import { getWeatherTexture } from '../weatherTextures';
import { FRAGMENT_SHADER, VERTEX_SHADER } from './RainPuddles.glsl';

const MOST_PUDDLES = 600;
/** Sizes are in sprite pixels; a cell has this many. */
const PIXELS_PER_CELL = 35;
const NEW_SIZE = 20;
const LARGEST_SIZE = 230;
const NEW_ALPHA = 0.12;
const HIGHEST_ALPHA = 0.45;
const GROWTH = 4.5;
/** The chance that a drop on dry ground starts a new puddle. */
const NEW_CHANCE = 0.06;
/** If a puddle is this near, it grows and no new one appears. The number is the squared distance in cells. */
const NEIGHBOUR_DISTANCE = 57.5;
const NEW_WET_MS = 3500;
const WET_MS_PER_DROP = 1500;
const LONGEST_WET_MS = 10_000;
/**
 * The opacity lost per millisecond, before large puddles slow it down.
 */
const DRYING = 0.00004;
/**
 * The time after which the waves repeat. The shader gets the time since the last repeat, because the tick is too large
 * for its precision.
 */
const WAVE_SECONDS = 10 * Math.PI;

/**
 * The corners are in the order of a triangle strip.
 */
const CORNERS = new Float32Array([-0.5, -0.5, 0.5, -0.5, -0.5, 0.5, 0.5, 0.5]);
/**
 * Must match the attribute layout in `createResources` and the values in `writeInstances`.
 */
const FLOATS_PER_PUDDLE = 6;
const PUDDLE_BYTES = FLOATS_PER_PUDDLE * 4;

interface Puddle {
    readonly x: number;
    readonly y: number;
    readonly z: number;
    readonly angle: number;
    size: number;
    alpha: number;
    /** The tick at which the puddle begins to dry. */
    nextDryTick: number;
    /**
     * The tick of the last draw, or of the puddle's creation.
     */
    lastTick: number;
}

interface Resources {
    readonly program: ShaderProgram;
    readonly vertexArray: WebGLVertexArrayObject;
    readonly instances: WebGLBuffer;
}

const instanceData = new Float32Array(MOST_PUDDLES * FLOATS_PER_PUDDLE);
let resources: Resources | undefined;

function createResources(gl: WebGL2RenderingContext): Resources {
    const program = WebGL.createShaderProgram(gl, VERTEX_SHADER, FRAGMENT_SHADER);
    const { aCorner, aWorldPosition, aShape } = program.attribute;
    const vertexArray = gl.createVertexArray();
    gl.bindVertexArray(vertexArray);
    gl.bindBuffer(gl.ARRAY_BUFFER, gl.createBuffer());
    gl.bufferData(gl.ARRAY_BUFFER, CORNERS, gl.STATIC_DRAW);
    gl.vertexAttribPointer(aCorner, 2, gl.FLOAT, false, 0, 0);
    const instances = gl.createBuffer();
    gl.bindBuffer(gl.ARRAY_BUFFER, instances);
    // This only reserves space for the largest number of puddles. Each draw fills in the data.
    gl.bufferData(gl.ARRAY_BUFFER, instanceData.byteLength, gl.DYNAMIC_DRAW);
    gl.vertexAttribPointer(aWorldPosition, 3, gl.FLOAT, false, PUDDLE_BYTES, 0);
    gl.vertexAttribPointer(aShape, 3, gl.FLOAT, false, PUDDLE_BYTES, PUDDLE_BYTES / 2);
    for (const attribute of [aCorner, aWorldPosition, aShape]) gl.enableVertexAttribArray(attribute);
    // These attributes advance once per puddle, while `aCorner` advances with each vertex.
    for (const attribute of [aWorldPosition, aShape]) gl.vertexAttribDivisor(attribute, 1);
    gl.bindVertexArray(null);
    return { program, vertexArray, instances };
}

/** The program and buffers, which are created for the first puddle and then kept. */
function getResources(gl: WebGL2RenderingContext): Resources {
    if (resources) return resources;
    const forget = () => {
        resources = undefined;
    };
    // A restored context has lost its old objects, so the next draw must create new ones.
    listen(gl.canvas, 'webglcontextrestored', forget, { once: true });
    resources = createResources(gl);
    return resources;
}

/** Puddles, which grow while drops fall into them, and then dry up. */
export class RainPuddles {
    private puddles: Puddle[] = [];
    private tick = 0;

    get count(): number {
        return this.puddles.length;
    }

    /** Adds the water of a drop that has landed. */
    update(x: number, y: number, groundZ: number, tick: number): void {
        const puddle = this.findHit(x, y);
        if (puddle) {
            puddle.size = Math.min(LARGEST_SIZE, puddle.size + GROWTH);
            puddle.alpha = Math.min(HIGHEST_ALPHA, puddle.alpha + 0.02);
            // A puddle that is already drying counts as having no wet time left. With 2000 ms
            // left, a drop extends it to 3500 ms; with 9500 ms left, the limit holds it at 10,000
            // ms.
            const wetMs = Math.max(0, puddle.nextDryTick - tick);
            puddle.nextDryTick = tick + Math.min(LONGEST_WET_MS, wetMs + WET_MS_PER_DROP);
            return;
        }
        if (Math.random() >= NEW_CHANCE) return;
        // The limit is about 7.6 cells. This takes the first such puddle in the list, not the
        // nearest.
        const neighbour = this.puddles.find((other) => (other.x - x) ** 2 + (other.y - y) ** 2 < NEIGHBOUR_DISTANCE);
        if (neighbour) {
            // A near miss adds half the growth and changes neither the opacity nor the drying
            // time.
            neighbour.size = Math.min(LARGEST_SIZE, neighbour.size + GROWTH / 2);
            return;
        }
        // Making room first keeps the list within the size of `instanceData`.
        if (this.puddles.length >= MOST_PUDDLES) this.removeWeakest();
        this.puddles.push({
            x,
            y,
            z: groundZ,
            angle: Math.random() * 2 * Math.PI,
            size: NEW_SIZE,
            alpha: NEW_ALPHA,
            nextDryTick: tick + NEW_WET_MS,
            lastTick: tick,
        });
    }

    draw(
        gl: WebGL2RenderingContext,
        modelView: ReadonlyMat4,
        projection: ReadonlyMat4,
        fog: MapFog,
        tick: number,
    ): void {
        this.tick = tick;
        retain(this.puddles, this.dry);
        if (this.puddles.length === 0) return;
        const { program, vertexArray, instances } = getResources(gl);
        const { uniform } = program;
        // The vertex array doesn't remember this binding, so the upload needs it here.
        gl.bindBuffer(gl.ARRAY_BUFFER, instances);
        gl.bufferSubData(gl.ARRAY_BUFFER, 0, instanceData, 0, this.writeInstances());
        gl.useProgram(program);
        worldUniforms.sendView(gl, program, modelView, projection);
        worldUniforms.sendFog(gl, program, fog);
        // The shader multiplies the time by 2.2 and 1.4. Over 10π seconds that makes 11 and 7 full
        // waves, so the jump back to 0 can't be seen. Other factors must also give whole waves.
        gl.uniform1f(uniform.uTime, (tick / 1000) % WAVE_SECONDS);
        gl.uniform1i(uniform.uDiffuse, 0);
        gl.activeTexture(gl.TEXTURE0);
        gl.bindTexture(gl.TEXTURE_2D, getWeatherTexture(gl, 'puddle'));
        gl.blendFunc(gl.SRC_ALPHA, gl.ONE_MINUS_SRC_ALPHA);
        // Puddles don't write depth, so they can't hide each other or what is drawn later. The
        // mask is switched on again afterwards.
        gl.depthMask(false);
        gl.bindVertexArray(vertexArray);
        gl.drawArraysInstanced(gl.TRIANGLE_STRIP, 0, 4, this.puddles.length);
        gl.bindVertexArray(null);
        gl.depthMask(true);
    }

    free(): void {
        this.puddles = [];
    }

    /** The nearest puddle that a drop at this place hits. */
    private findHit(x: number, y: number): Puddle | undefined {
        let found: Puddle | undefined;
        let nearest = Number.POSITIVE_INFINITY;
        for (const puddle of this.puddles) {
            const distance = (puddle.x - x) ** 2 + (puddle.y - y) ** 2;
            // The reach is 80% of the size in cells, but at least 1.5. A new puddle of 20 pixels
            // gets 1.5 cells, and the largest of 230 gets about 5.3.
            const reach = Math.max(1.5, (puddle.size / PIXELS_PER_CELL) * 0.8);
            if (distance >= nearest || distance >= reach ** 2) continue;
            nearest = distance;
            found = puddle;
        }
        return found;
    }

    private removeWeakest(): void {
        // The weakest puddle has the smallest product of size and opacity. The earliest one wins a
        // tie. The list must not be empty.
        let weakest = 0;
        this.puddles.forEach(({ size, alpha }, i) => {
            if (size * alpha < this.puddles[weakest].size * this.puddles[weakest].alpha) weakest = i;
        });
        this.puddles.splice(weakest, 1);
    }

    /** Dries a puddle. Returns false when it is gone. */
    private readonly dry = (puddle: Puddle): boolean => {
        const { tick } = this;
        if (tick > puddle.nextDryTick) {
            // Larger puddles dry more slowly. At size 100 the divisor is 1.3, so 16 ms cost about
            // 0.0005 opacity and 4.2 pixels.
            const loss = (DRYING / (1 + puddle.size * 0.003)) * (tick - puddle.lastTick);
            puddle.alpha -= loss;
            puddle.size -= loss * 8500;
        }
        // This is also updated while the puddle is wet. Otherwise the first drying step would
        // count the whole wet period.
        puddle.lastTick = tick;
        return puddle.size > 0.1 && puddle.alpha > 0.0001;
    };

    /** Writes the data for drawing. Returns the number of floats. */
    private writeInstances(): number {
        let at = 0;
        for (const { x, y, z, size, angle, alpha } of this.puddles) {
            instanceData[at] = x;
            instanceData[at + 1] = y;
            // Lifts the puddle slightly off the ground.
            instanceData[at + 2] = z + 0.01;
            instanceData[at + 3] = size / PIXELS_PER_CELL;
            instanceData[at + 4] = angle;
            instanceData[at + 5] = alpha;
            at += FLOATS_PER_PUDDLE;
        }
        // Three puddles give 18, so only the used part of the array is uploaded.
        return at;
    }
}
