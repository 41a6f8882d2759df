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

/** How night falls: the time of one step, the brightness that each step takes away, and the lowest brightness. */
const NIGHT_STEP_MS = 8;
const NIGHT_STEP = 0.005;
const NIGHT_BRIGHTNESS = 0.5;

type GetKind = () => WeatherKind;

/** The kinds of weather in the order in which they are drawn. */
const KINDS: readonly GetKind[] = [
    () => SnowWeather,
    () => RainWeather,
    () => LeavesWeather,
    () => FireworksWeather,
    () => CloudWeather,
];

/** The effect for each name of a weather. */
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

/** Makes the map one step darker or lighter. Returns whether night or day is reached. */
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

/** Everything that lies over the map: weather, night, and effects of the character's blindness or poisoning. */
export const WeatherEffects = {
    init(_gl: WebGL2RenderingContext, worldFile: string): void {
        isMapWeatherDue = mapWeather.effects[worldFile] !== undefined;
    },

    /** Starts a map's permanent weather, even if the player has turned effects off. */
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

    /** Draws the weather. Called twice in each frame: before the entities and after them. */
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
        // Hundreds of particles share few textures, so they are drawn together.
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

    /** Starts the effect that a new status of the player's character has on the view. */
    parseStatus(statusId: number): void {
        if (Session.Entity) findOverlay(statusId)?.setActive(true);
    },

    /** Ends the effect of a status that the player's character has lost. */
    cleanStatusEffect(statusId: number): void {
        if (Session.Entity) findOverlay(statusId)?.setActive(false);
    },

    /** Ends the effects of all statuses. */
    clean(): void {
        for (const overlay of [PoisonOverlay, Blind, VerticalFlip]) overlay.setActive(false);
    },

    /** Makes it night or day on the current map. */
    setNight(isNight: boolean): void {
        stopNightChange();
        endNightChange = every(NIGHT_STEP_MS, () => {
            if (stepNight(isNight)) stopNightChange();
        });
    },
};

spans.stay.onEnd(() => WeatherEffects.clean());
