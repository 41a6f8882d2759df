import type { ReadonlyMat4 } from 'gl-matrix';
import { clock } from '../../../../core/clock';
import { Session } from '../../../../core/state/Session';
import { SpriteRenderer } from '../../../sprites/SpriteRenderer';
import type { MapFog } from '../../mapState';
import { WeatherInstance } from '../WeatherInstance';
import { WeatherKind } from '../WeatherKind';
import { weatherStage } from '../weatherStage';
import { getWeatherTexture } from '../weatherTextures';
import { Lightning } from './Lightning';
import { type RainDrop, RainDrops } from './RainDrops';
import { RainPuddles } from './RainPuddles';
import { RainSound } from './RainSound';
import { RainSplashes } from './RainSplashes';
import { RainWind } from './RainWind';

const STEP_MS = 25;
const DROPS_PER_STEP = 10;
/** The time in which even the slowest drop has landed. */
const LONGEST_FALL_MS = 3000;
/** No new drops appear during this time before the end. */
const LAST_EMISSION_MS = 4000;
const STOP_MS = 25_000;
const SPLASH_CHANCE = 0.6;
/** After a pause between two frames, drops that landed earlier than this make no splash or sound. */
const LATEST_SPLASH_MS = 220;

/** The size of the grey tint in sprite pixels, large enough for the whole view. */
const TINT_SIZE = 6000;
const GREY = [0.65, 0.67, 0.7, 0.14] as const;
const FLASH = [0.9, 0.95, 1] as const;

class Rainfall extends WeatherInstance {
    readonly sound = new RainSound();
    readonly puddles = new RainPuddles();
    private readonly lightning = new Lightning(clock.now());
    private readonly wind = new RainWind();
    private readonly splashes = new RainSplashes();
    private readonly drops = new RainDrops(this.wind, (drop) => this.land(drop));
    private tick = 0;

    render(gl: WebGL2RenderingContext, tick: number): void {
        const player = Session.Entity?.position;
        if (!player) return;
        this.tick = tick;
        this.wind.update(tick);
        this.sound.update();
        if (this.lightning.strike(tick)) this.sound.triggerThunderSound();
        const remaining = this.getRemaining(tick);
        this.drawTint(gl, player, remaining);
        if (remaining <= 0) {
            this.needCleanUp = true;
            return;
        }
        if (remaining > LAST_EMISSION_MS) this.emitSteps(tick, STEP_MS, LONGEST_FALL_MS, this.spawnDrops);
        this.drops.draw(gl, tick);
        this.splashes.draw(gl, tick);
    }

    free(): void {
        this.sound.free();
        this.drops.free();
        this.splashes.free();
        this.puddles.free();
    }

    private readonly spawnDrops = (tick: number): void => {
        for (let i = 0; i < DROPS_PER_STEP; i++) this.drops.spawn(tick);
    };

    private land({ x, y, groundZ, landTick, alphaScale }: RainDrop): void {
        if (this.tick - landTick < LATEST_SPLASH_MS && Math.random() < alphaScale * SPLASH_CHANCE) {
            this.splashes.add(x, y, groundZ, this.tick);
            this.sound.triggerRainDropSound();
        }
        this.puddles.update(x, y, groundZ, this.tick);
    }

    /** Makes the view grey, or bright during a flash. */
    private drawTint(gl: WebGL2RenderingContext, player: ArrayLike<number>, remainingMs: number): void {
        const { color, position, size, image } = SpriteRenderer;
        const light = this.lightning.getLight(this.tick);
        if (light === undefined) {
            color.set(GREY);
            color[3] *= Math.min(Math.max(remainingMs / STOP_MS, 0), 1);
        } else {
            color.set(FLASH);
            color[3] = light;
        }
        image.texture = getWeatherTexture(gl, 'white');
        position[0] = player[0];
        position[1] = player[1];
        position[2] = player[2];
        size.fill(TINT_SIZE);
        SpriteRenderer.zIndex = -1000;
        SpriteRenderer.render(false);
    }
}

class RainKind extends WeatherKind<Rainfall> {
    /** Draws the puddles. Must be called before the entities are drawn, because these stand in them. */
    renderPuddles(
        gl: WebGL2RenderingContext,
        modelView: ReadonlyMat4,
        projection: ReadonlyMat4,
        fog: MapFog,
        tick: number,
    ): void {
        if (Session.Entity) this.isActive()?.puddles.draw(gl, modelView, projection, fog, tick);
    }

    /** Stops the sound of the rain, for times when no map is drawn. */
    suspendSound(): void {
        this.isActive()?.sound.suspend();
    }
}

/** Rain with its puddles, its lightning and its sounds. */
export const RainWeather = new RainKind(Rainfall, STOP_MS, () => weatherStage);
