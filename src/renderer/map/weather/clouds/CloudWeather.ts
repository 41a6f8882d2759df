/*
 * Draws clouds or fog around the player for one weather effect. The effect id selects a profile,
 * which is translated into the look of a `CloudField`; the field does all movement and fading. The
 * constructor scatters the clouds at once, so the first frame already shows them at full opacity.
 * Each `render` first checks the time that is left, and then either asks for clean-up or draws.
 */
import { EffectIds } from '../../../../db/tables/skills/EffectIds';
import { TextureSet } from '../../TextureSet';
import { WeatherInstance, type WeatherRequest } from '../WeatherInstance';
import { WeatherKind } from '../WeatherKind';
import { weatherStage } from '../weatherStage';
import { CloudField, type CloudLook } from './CloudField';

const STOP_MS = 2000;
const SIZE = 1000;
const toPaths = (names: readonly string[]) => names.map((name) => `data/texture/effect/${name}.tga`);
const FOG_TEXTURES = toPaths(['fog1', 'fog2', 'fog3']);
const CLOUD_TEXTURES = toPaths(['cloud4', 'cloud1', 'cloud2']);

interface CloudProfile {
    readonly maxClouds: number;
    /** Whether the clouds are drawn over everything else. */
    readonly isOverlay: boolean;
    readonly speed: number;
    readonly area: number;
    readonly zIndex: number;
    readonly color: readonly [red: number, green: number, blue: number, alpha: number];
}

const profile = (
    maxClouds: number,
    isOverlay: boolean,
    speed: number,
    area: number,
    zIndex: number,
    ...color: CloudProfile['color']
): CloudProfile => ({ maxClouds, isOverlay, speed, area, zIndex, color });

const { EF_CLOUD, EF_CLOUD2, EF_CLOUD3, EF_CLOUD4, EF_CLOUD5, EF_CLOUD6, EF_CLOUD7, EF_CLOUD8 } = EffectIds;
const DEFAULT_PROFILE = profile(40, true, 0.05, 35, -125, 1, 1, 1, 0.18);
/**
 * An id that is missing here gets `DEFAULT_PROFILE` in the constructor.
 */
const PROFILES: Readonly<Record<number, CloudProfile | undefined>> = {
    [EF_CLOUD]: DEFAULT_PROFILE,
    [EF_CLOUD2]: profile(60, false, 0.05, 35, 40, 1, 1, 1, 0.58),
    [EF_CLOUD3]: profile(40, true, 0.015, 45, 1, 0.47, 0.43, 0.39, 0.78),
    [EF_CLOUD4]: profile(80, false, 0.05, 35, -125, 1, 1, 1, 0.58),
    [EF_CLOUD5]: profile(80, false, 0.2, 50, 40, 0.88, 0.83, 0.76, 0.7),
    [EF_CLOUD6]: profile(80, false, 0.035, 35, 40, 1, 1, 1, 0.58),
    [EF_CLOUD7]: profile(80, false, 0.05, 35, 40, 0.2, 0.31, 0.63, 0.55),
    [EF_CLOUD8]: profile(80, false, 0.05, 35, 40, 1, 0.55, 0.2, 0.62),
};

/**
 * The fourth colour component becomes the opacity, because the field overwrites the sprite's alpha
 * for each cloud. The lift is a twentieth of the ground speed: 0.2 gives 0.01.
 */
function toLook({ maxClouds, area, speed, zIndex, color }: CloudProfile): CloudLook {
    return { count: maxClouds, area, speed, lift: speed / 20, size: SIZE, opacity: color[3], zIndex };
}

class Clouds extends WeatherInstance {
    private readonly profile: CloudProfile;
    private readonly field: CloudField;
    private textures: TextureSet | undefined;

    constructor(request: WeatherRequest, startTick: number) {
        super(request, startTick);
        this.profile = PROFILES[this.effectId] ?? DEFAULT_PROFILE;
        // Overlay clouds skip the depth test, so objects nearer to the camera don't hide them.
        this.depthTest = !this.profile.isOverlay;
        this.field = new CloudField(toLook(this.profile));
        // The texture indexes are chosen from this length even when the fog textures are used, so
        // both lists must have the same length.
        this.field.scatter(startTick, CLOUD_TEXTURES.length);
    }

    render(gl: WebGL2RenderingContext, tick: number): void {
        if (this.getRemaining(tick) <= 0) {
            this.needCleanUp = true;
            return;
        }
        // The textures wait for the first drawn frame, because the constructor has no GL context.
        this.textures ??= new TextureSet(gl, this.effectId === EF_CLOUD3 ? FOG_TEXTURES : CLOUD_TEXTURES);
        this.field.draw(tick, this.textures.textures, this.profile.color);
    }

    free(): void {
        // There are no textures to free if the effect ended before it was drawn.
        this.textures?.free();
    }
}

/** Large clouds or fog between the player and the camera. */
export const CloudWeather = new WeatherKind(Clouds, STOP_MS, () => weatherStage);
