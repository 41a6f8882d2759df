import { spans } from '../../core/state/spans';
import { CYLINDER_SHADER } from '../bands/bands.glsl';
import { LOCK_ON_SHADER } from '../ground/ground.glsl';
import { SPIKE_SHADER } from '../spikes/QuadHornEffect.glsl';
import { EffectStore } from './EffectStore';
import { ownPictures } from './ownPictures';
import { ORDINARY } from './textureStyles';

/** The pause between two pictures, in which the game draws its frames. */
const PAUSE_MS = 50;

/** The number of the latest call. It ends the earlier ones, since several at once would hold up the frames. */
let latestCall = 0;

/**
 * Compiles shaders and draws the pictures that most effects need, so that no frame of a fight is held up by it. It goes
 * on until the map ends, while the player can already see and use it.
 */
export async function prepareDrawing(gl: WebGL2RenderingContext): Promise<void> {
    // No shader compiles while the context is lost. The scene calls this again when it is restored.
    if (gl.isContextLost()) return;
    const call = ++latestCall;
    const { signal } = spans.map;
    for (const shader of [CYLINDER_SHADER, LOCK_ON_SHADER, SPIKE_SHADER]) EffectStore.program(gl, shader);
    for (const path of ownPictures.keys()) {
        await new Promise((resolve) => setTimeout(resolve, PAUSE_MS));
        if (signal.aborted || call !== latestCall || gl.isContextLost()) return;
        EffectStore.texture(gl, path, ORDINARY);
    }
}
