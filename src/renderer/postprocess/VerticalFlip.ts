import { FilterPass } from './FilterPass';
import { FRAGMENT_SHADER } from './VerticalFlip.glsl';

/** Turns the picture upside down while it is switched on. */
class FlipPass extends FilterPass {
    private isFlipped = false;

    constructor() {
        super({
            fragmentShader: FRAGMENT_SHADER,
            failure: 'Error when compiling shader VerticalFlip.',
            isActive: () => this.isFlipped,
        });
    }

    setActive(isActive: boolean): void {
        this.isFlipped = isActive;
    }

    override clean(gl: WebGL2RenderingContext): void {
        this.isFlipped = false;
        super.clean(gl);
    }
}

export const VerticalFlip = new FlipPass();
