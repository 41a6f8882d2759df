import { CYLINDER_SHADER } from '../bands/bands.glsl';
import { LOCK_ON_SHADER } from '../ground/ground.glsl';
import { SPIKE_SHADER } from '../spikes/QuadHornEffect.glsl';
import { EffectStore } from './EffectStore';
import { ownPictures } from './ownPictures';
import { ORDINARY } from './textureStyles';

/** Compiles shaders and loads data that most effects need, so that no frame of a fight is held up by it. */
export function prepareDrawing(gl: WebGL2RenderingContext): void {
    for (const shader of [CYLINDER_SHADER, LOCK_ON_SHADER, SPIKE_SHADER]) EffectStore.program(gl, shader);
    for (const path of ownPictures.keys()) EffectStore.texture(gl, path, ORDINARY);
}
