/*
 * Animates a few rockets in fixed time steps, so their speed doesn't depend on the frame rate.
 * Starting, drawing and stopping all go through one slot of the module, which the shared weather
 * helpers receive. In a frame, the elapsed time is first turned into steps, then the rockets are
 * drawn. A burnt-out rocket is replaced in its place, so their number stays as the constructor
 * chose it.
 */
import type { ReadonlyMat4 } from 'gl-matrix';
import { Session } from '../../core/Session';
import { SpriteRenderer } from '../SpriteRenderer';
import { FIREWORK_STEP_MS, Firework } from './Firework';
import type { MapFog } from './mapState';
import { WeatherInstance, type WeatherRequest } from './WeatherInstance';
import { clearSlot, renderWeather, startWeather, type WeatherSlot } from './weatherSlot';
import { getWeatherTexture } from './weatherTextures';

const MOST_ROCKETS = 3;
/** Steps from one rocket's launch to the next one's. */
const BETWEEN_ROCKETS = 100;
/** However long a pause was, no more than this is caught up. */
const LONGEST_FRAME_MS = 250;

class Fireworks extends WeatherInstance {
    private readonly rockets: Firework[] = [];
    private lastTick = 0;
    private waitingMs = 0;

    constructor(request: WeatherRequest, startTick: number) {
        super(request, startTick);
        const player = Session.Entity?.position;
        // Without a player the list stays empty for good, because `step` only replaces rockets
        // that exist.
        if (!player) return;
        // A random value of 0.5 gives 1 + floor(1.5) = 2 rockets, with delays of 0 and 100 steps.
        const count = 1 + Math.floor(Math.random() * MOST_ROCKETS);
        for (let i = 0; i < count; i++) this.rockets.push(new Firework(player, i * BETWEEN_ROCKETS));
    }

    render(gl: WebGL2RenderingContext, tick: number): void {
        // The first frame has no earlier tick to compare with, so it adds nothing. A pause of 5000
        // ms adds 250.
        this.waitingMs += this.lastTick === 0 ? 0 : Math.min(tick - this.lastTick, LONGEST_FRAME_MS);
        this.lastTick = tick;
        // Time that is too short for a step stays in `waitingMs` and counts in the next frame.
        for (; this.waitingMs >= FIREWORK_STEP_MS; this.waitingMs -= FIREWORK_STEP_MS) this.step();
        SpriteRenderer.image.texture = getWeatherTexture(gl, 'spark');
        for (const rocket of this.rockets) rocket.draw();
    }

    free(): void {
        this.rockets.length = 0;
    }

    /** Rockets that have burnt out make room for new ones. */
    private step(): void {
        for (let i = 0; i < this.rockets.length; i++) {
            const rocket = this.rockets[i];
            rocket.step();
            const player = Session.Entity?.position;
            // While there is no player, the burnt-out rocket keeps its place and is checked again
            // at the next step.
            if (rocket.isOver && player) this.rockets[i] = new Firework(player);
        }
    }
}

const slot: WeatherSlot<Fireworks> = {};

/** Rockets that rise near the player until they are stopped. */
export const FireworksWeather = {
    isActive: (): WeatherInstance | undefined => slot.instance,

    startOrRestart: (request: WeatherRequest): WeatherInstance =>
        startWeather(slot, request, (from, startTick) => new Fireworks(from, startTick)),

    renderAll(
        gl: WebGL2RenderingContext,
        _modelView: ReadonlyMat4,
        _projection: ReadonlyMat4,
        _fog: MapFog,
        tick: number,
    ): void {
        renderWeather(slot, gl, tick);
    },

    stop(): void {
        clearSlot(slot);
    },
};
