import { Camera } from '../../camera/Camera';
import { FilterPass } from '../../postprocess/FilterPass';
import { FRAGMENT_SHADER } from './Blind.glsl';

/** The zoom at which the circle has its normal size. From farther away, it is smaller. */
const REFERENCE_ZOOM = 63;
const RADIUS = 0.2;
const FALLOFF = 0.5;

let isBlind = false;

/** Darkens everything outside a circle around the player while the character is blind. */
class BlindPass extends FilterPass {
    constructor() {
        super({
            fragmentShader: FRAGMENT_SHADER,
            failure: 'Error compiling Blind shader.',
            isActive: () => isBlind,
            sendUniforms(gl, uniform) {
                const growth = (REFERENCE_ZOOM - Camera.zoomFinal) / 1000;
                gl.uniform1f(uniform.uFocusRadius, RADIUS + growth);
                gl.uniform1f(uniform.uFocusFalloff, FALLOFF + growth);
                gl.uniform2f(uniform.uAspectRatio, gl.drawingBufferWidth / gl.drawingBufferHeight, 1);
            },
        });
    }

    /** Starts or ends blindness, which continues on the next map. */
    setActive(isActive: boolean): void {
        isBlind = isActive;
    }
}

export const Blind = new BlindPass();
