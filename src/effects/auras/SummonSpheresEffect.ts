import type { EffectPosition } from '../effectTypes';
import { OrbitingSpheres } from './OrbitingSpheres';

/**
 * The spheres that a warlock has summoned. All elements look the same, and the spheres stay visible when the warlock
 * hides.
 */
export class SummonSpheresEffect extends OrbitingSpheres {
    constructor(owner: { readonly position: EffectPosition }, summons: readonly number[]) {
        super(owner, summons.length);
    }

    override render(gl: WebGL2RenderingContext, tick: number): void {
        gl.disable(gl.DEPTH_TEST);
        super.render(gl, tick);
    }
}
