import type { ReadonlyMat4 } from 'gl-matrix';
import { every } from '../../../core/every';
import { Session } from '../../../core/state/Session';
import { spans } from '../../../core/state/spans';
import { EFST_IDs } from '../../../db/tables/skills/EFST_IDs';
import { EffectIds } from '../../../db/tables/skills/EffectIds';
import { Renderer } from '../../frame/Renderer';
import { VerticalFlip } from '../../postprocess/VerticalFlip';
import { SpriteRenderer } from '../../sprites/SpriteRenderer';
import { mixEnvironment } from '../createMapLight';
import { type MapFog, mapState } from '../mapState';
import { Blind } from './Blind';
import { CloudWeather } from './clouds/CloudWeather';
import { FireworksWeather } from './FireworksWeather';
import { LeavesWeather } from './LeavesWeather';
import { mapWeather } from './mapWeather';
import { PoisonOverlay } from './PoisonOverlay';
import { RainWeather } from './rain/RainWeather';
import { SnowWeather } from './SnowWeather';
import type { WeatherKind } from './WeatherKind';

/** Night falls in steps of the light's colour, down to this brightness. */
const NIGHT_STEP_MS = 8;
const NIGHT_STEP = 0.005;
const NIGHT_BRIGHTNESS = 0.5;

type GetKind = () => WeatherKind;

/** In the order in which they are drawn. */
const KINDS: readonly GetKind[] = [
    () => SnowWeather,
    () => RainWeather,
    () => LeavesWeather,
    () => FireworksWeather,
    () => CloudWeather,
];

/** What the names of weather stand for. */
const WEATHER: Readonly<Record<string, readonly [effectId: number, getKind: GetKind] | undefined>> = {
    snow: [EffectIds.EF_SNOW, () => SnowWeather],
    rain: [EffectIds.EF_RAIN, () => RainWeather],
    fireworks: [EffectIds.EF_POKJUK, () => FireworksWeather],
    leaves: [EffectIds.EF_MAPLE, () => LeavesWeather],
    sakura: [EffectIds.EF_SAKURA, () => LeavesWeather],
    cloud: [EffectIds.EF_CLOUD, () => CloudWeather],
    cloud2: [EffectIds.EF_CLOUD2, () => CloudWeather],
    cloud3: [EffectIds.EF_CLOUD3, () => CloudWeather],
    cloud4: [EffectIds.EF_CLOUD4, () => CloudWeather],
    cloud5: [EffectIds.EF_CLOUD5, () => CloudWeather],
    cloud6: [EffectIds.EF_CLOUD6, () => CloudWeather],
    cloud7: [EffectIds.EF_CLOUD7, () => CloudWeather],
    cloud8: [EffectIds.EF_CLOUD8, () => CloudWeather],
};

function findOverlay(statusId: number): { setActive(isActive: boolean): void } | undefined {
    switch (statusId) {
        case EFST_IDs.HEALTHSTATE_POISON:
            return PoisonOverlay;
        case EFST_IDs.HEALTHSTATE_BLIND:
            return Blind;
        case EFST_IDs.ILLUSION:
            return VerticalFlip;
        default:
            return undefined;
    }
}

/** Goes one step towards night or day, and returns whether it has been reached. */
function stepNight(isNight: boolean): boolean {
    const { light, diffuse } = mapState;
    if (!light || !diffuse) return true;
    for (const channel of [0, 1]) {
        if (isNight && diffuse[channel] > NIGHT_BRIGHTNESS) diffuse[channel] -= NIGHT_STEP;
        if (!isNight && diffuse[channel] < light.diffuse[channel]) diffuse[channel] += NIGHT_STEP;
    }
    light.env = mixEnvironment(diffuse, light.ambient);
    return [0, 1].every((channel) =>
        isNight ? diffuse[channel] <= NIGHT_BRIGHTNESS : diffuse[channel] >= light.diffuse[channel],
    );
}

let isMapWeatherDue = false;
let endNightChange: (() => void) | undefined;

function stopNightChange(): void {
    endNightChange?.();
    endNightChange = undefined;
}
spans.map.onEnd(stopNightChange);

/** All that lies over the map: weather, night, and what the character's ailments do to the view. */
export const WeatherEffects = {
    init(_gl: WebGL2RenderingContext, worldFile: string): void {
        isMapWeatherDue = mapWeather.effects[worldFile] !== undefined;
    },

    /** Starts the weather that a map always has, whatever effects the player wants to see. */
    startMapflagEffect(worldFile: string): void {
        if (!isMapWeatherDue) return;
        isMapWeatherDue = false;
        const weather = WEATHER[mapWeather.effects[worldFile] ?? ''];
        if (!weather) return;
        const [effectID, getKind] = weather;
        getKind().startOrRestart({ Inst: { effectID, startTick: Renderer.tick, endTick: -1 }, Init: { ownerAID: -1 } });
    },

    hasAnyActiveEffect(): boolean {
        if (KINDS.some((getKind) => getKind().isActive())) return true;
        return (
            Session.Entity !== undefined && (PoisonOverlay.isActive() || Blind.isActive() || VerticalFlip.isActive())
        );
    },

    /** Called twice in a frame: before the entities, and after them. */
    render(
        gl: WebGL2RenderingContext,
        modelView: ReadonlyMat4,
        projection: ReadonlyMat4,
        fog: MapFog,
        tick: number,
        isBeforeEntities = false,
    ): void {
        if (!WeatherEffects.hasAnyActiveEffect()) return;
        if (isBeforeEntities) {
            WeatherEffects.renderBeforeEntities(gl, modelView, projection, fog, tick);
            return;
        }
        SpriteRenderer.bind3DContext(gl, modelView, projection, fog);
        // Hundreds of particles share few textures.
        SpriteRenderer.beginBatch(gl);
        try {
            for (const getKind of KINDS) getKind().renderAll(gl, modelView, projection, fog, tick);
            WeatherEffects.renderStatusEffects(gl);
        } finally {
            SpriteRenderer.endBatch();
        }
        SpriteRenderer.unbind(gl);
        gl.blendFunc(gl.SRC_ALPHA, gl.ONE_MINUS_SRC_ALPHA);
    },

    renderBeforeEntities(
        gl: WebGL2RenderingContext,
        modelView: ReadonlyMat4,
        projection: ReadonlyMat4,
        fog: MapFog,
        tick: number,
    ): void {
        RainWeather.renderPuddles(gl, modelView, projection, fog, tick);
    },

    renderStatusEffects(gl: WebGL2RenderingContext): void {
        PoisonOverlay.render(gl);
    },

    /** The player's character gets a status. */
    parseStatus(statusId: number): void {
        if (Session.Entity) findOverlay(statusId)?.setActive(true);
    },

    /** The player's character loses a status. */
    cleanStatusEffect(statusId: number): void {
        if (Session.Entity) findOverlay(statusId)?.setActive(false);
    },

    /** The player's character loses all statuses. */
    clean(): void {
        for (const overlay of [PoisonOverlay, Blind, VerticalFlip]) overlay.setActive(false);
    },

    /** Lets night fall over the current map, or the day come back. */
    setNight(isNight: boolean): void {
        stopNightChange();
        endNightChange = every(NIGHT_STEP_MS, () => {
            if (stepNight(isNight)) stopNightChange();
        });
    },
};

spans.stay.onEnd(() => WeatherEffects.clean());
