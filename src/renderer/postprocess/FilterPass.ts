import type { ShaderProgram } from '../../core/gl/ShaderProgram';
import { FullScreenFilter, type SendUniforms } from './FullScreenFilter';
import type { PostProcessPass, RenderTarget } from './PostProcess';

interface FilterSettings {
    /** The fragment stage after `FRAGMENT_HEADER`. */
    readonly fragmentShader: string;
    /** Logged when the program can't be built. */
    readonly failure: string;
    readonly isActive: () => boolean;
    readonly sendUniforms?: SendUniforms;
}

/** A post-process pass of one filter. */
export class FilterPass implements PostProcessPass {
    private readonly settings: FilterSettings;
    private filter: FullScreenFilter | undefined;
    /** Where the filter is still to be built. */
    private context: WebGL2RenderingContext | undefined;

    constructor(settings: FilterSettings) {
        this.settings = settings;
    }

    /** Builds it at the first call: few players switch every pass on, and building takes time. */
    program(): ShaderProgram | undefined {
        const gl = this.context;
        this.context = undefined;
        try {
            if (gl) this.filter = new FullScreenFilter(gl, this.settings.fragmentShader);
        } catch (error) {
            console.error(this.settings.failure, error);
        }
        return this.filter?.program;
    }

    isActive(): boolean {
        return this.settings.isActive();
    }

    init(gl: WebGL2RenderingContext): void {
        if (!this.filter) this.context = gl;
    }

    render(gl: WebGL2RenderingContext, source: WebGLTexture, target: RenderTarget | undefined): void {
        if (this.isActive()) this.filter?.draw(gl, source, target, this.settings.sendUniforms);
    }

    clean(gl: WebGL2RenderingContext): void {
        this.filter?.free(gl);
        this.filter = this.context = undefined;
    }
}
