import { Session } from '../../../core/state/Session';
import { SpriteRenderer } from '../../sprites/SpriteRenderer';
import { FIREWORK_STEP_MS, Firework } from './Firework';
import { WeatherInstance, type WeatherRequest } from './WeatherInstance';
import { WeatherKind } from './WeatherKind';
import { weatherStage } from './weatherStage';
import { getWeatherTexture } from './weatherTextures';

const MOST_ROCKETS = 3;
/** The number of steps between two launches. */
const BETWEEN_ROCKETS = 100;
/** After a longer pause, only this much time is made up for. */
const LONGEST_FRAME_MS = 250;

class Fireworks extends WeatherInstance {
    private readonly rockets: Firework[] = [];
    private lastTick = 0;
    private waitingMs = 0;

    constructor(request: WeatherRequest, startTick: number) {
        super(request, startTick);
        const player = Session.Entity?.position;
        if (!player) return;
        const count = 1 + Math.floor(Math.random() * MOST_ROCKETS);
        for (let i = 0; i < count; i++) this.rockets.push(new Firework(player, i * BETWEEN_ROCKETS));
    }

    render(gl: WebGL2RenderingContext, tick: number): void {
        this.waitingMs += this.lastTick === 0 ? 0 : Math.min(tick - this.lastTick, LONGEST_FRAME_MS);
        this.lastTick = tick;
        for (; this.waitingMs >= FIREWORK_STEP_MS; this.waitingMs -= FIREWORK_STEP_MS) this.step();
        SpriteRenderer.image.texture = getWeatherTexture(gl, 'spark');
        for (const rocket of this.rockets) rocket.draw();
    }

    free(): void {
        this.rockets.length = 0;
    }

    /** Moves all rockets. New ones replace those that have burnt out. */
    private step(): void {
        for (let i = 0; i < this.rockets.length; i++) {
            const rocket = this.rockets[i];
            rocket.step();
            const player = Session.Entity?.position;
            if (rocket.isOver && player) this.rockets[i] = new Firework(player);
        }
    }
}

/** Fireworks near the player, which continue until they are stopped. */
export const FireworksWeather = new WeatherKind(Fireworks, 0, () => weatherStage);
