/*
 * Sets the background colour of a map and draws its clouds. `init` chooses the colours by world
 * file, `setUpCloudData` scatters the clouds, and `render` draws only when both have left their
 * results in the module's variables. The cloud field and textures are created once and reused by
 * later maps.
 */
import type { ReadonlyMat4 } from 'gl-matrix';
import { clock } from '../../../../core/clock';
import { SpriteRenderer } from '../../../sprites/SpriteRenderer';
import type { MapFog } from '../../mapState';
import { TextureSet } from '../../TextureSet';
import { mapWeather } from '../mapWeather';
import { resetSprite } from '../resetSprite';
import { CloudField, type CloudLook } from './CloudField';

const TEXTURES = Array.from({ length: 7 }, (_, i) => `data/texture/effect/cloud${i + 1}.tga`);
/**
 * The clouds' colours have no alpha component, so their opacity comes only from here and from the
 * fading.
 */
const CLOUDS: CloudLook = { count: 150, area: 35, speed: 0.01, lift: 0.001, size: 500, opacity: 1, zIndex: 0 };

let clouds: CloudField | undefined;
/** The textures of the clouds, which stay for all maps. */
let textures: TextureSet | undefined;
let color: readonly number[] | undefined;
/**
 * `drawClouds` takes no arguments, so `render` leaves the tick here before it runs.
 */
let tickNow = 0;

const drawClouds = () => {
    if (clouds && textures && color) clouds.draw(tickNow, textures.textures, color);
};

/** Draws the sky around maps that have one: its colour and clouds. Around other maps it is black. */
export const SkyRenderer = {
    init(gl: WebGL2RenderingContext, worldFile: string): void {
        const colors = mapWeather.sky[worldFile];
        // On a map without a sky this becomes undefined, which stops `render` from drawing clouds
        // that an earlier map left behind.
        color = colors?.cloud;
        if (!colors) {
            gl.clearColor(0, 0, 0, 1);
            return;
        }
        gl.clearColor(...colors.sky);
        textures ??= new TextureSet(gl, TEXTURES);
    },

    /** Puts the clouds around the player. */
    setUpCloudData(): void {
        clouds ??= new CloudField(CLOUDS);
        // An existing field is scattered again too, which brings its clouds to the player's
        // present position.
        clouds.scatter(clock.now(), TEXTURES.length);
    },

    render(
        gl: WebGL2RenderingContext,
        modelView: ReadonlyMat4,
        projection: ReadonlyMat4,
        fog: MapFog,
        tick: number,
    ): void {
        if (!color || !clouds) return;
        SpriteRenderer.bind3DContext(gl, modelView, projection, fog);
        resetSprite();
        tickNow = tick;
        SpriteRenderer.beginBatch(gl);
        SpriteRenderer.runWithDepth(true, false, true, drawClouds);
        SpriteRenderer.endBatch();
        SpriteRenderer.unbind(gl);
    },
};
