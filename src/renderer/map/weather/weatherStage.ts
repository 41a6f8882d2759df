import { Renderer } from '../../frame/Renderer';
import { SpriteRenderer } from '../../sprites/SpriteRenderer';
import { resetSprite } from './resetSprite';
import type { WeatherInstance } from './WeatherInstance';
import type { WeatherStage } from './WeatherKind';

const drawn: { instance?: WeatherInstance; gl?: WebGL2RenderingContext; tick: number } = { tick: 0 };
const drawInstance = () => {
    if (drawn.instance && drawn.gl) drawn.instance.render(drawn.gl, drawn.tick);
};

/**
 * The renderers for weather. Kinds of weather are created while modules load, when this object may not exist yet. So
 * they get a function that returns it.
 */
export const weatherStage: WeatherStage = {
    getTick: () => Renderer.tick,

    draw(instance, gl, tick) {
        resetSprite();
        drawn.instance = instance;
        drawn.gl = gl;
        drawn.tick = tick;
        SpriteRenderer.runWithDepth(instance.depthTest, false, true, drawInstance);
    },
};
