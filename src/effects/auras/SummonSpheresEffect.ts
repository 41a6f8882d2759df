import type { EffectPosition } from '../effectTypes';
import { OrbitingSpheres } from './OrbitingSpheres';

/** One sphere for each that a warlock has summoned, whatever its element. Nothing hides them. */
export class SummonSpheresEffect extends OrbitingSpheres {
    constructor(owner: { readonly position: EffectPosition }, summons: readonly number[]) {
        super(owner, summons.length);
    }

    override render(gl: WebGL2RenderingContext): void {
        gl.disable(gl.DEPTH_TEST);
        super.render(gl);
    }
}
