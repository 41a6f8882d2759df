import type { ShaderProgram } from '../../core/gl/ShaderProgram';
import { FullScreenFilter, type SendUniforms } from './FullScreenFilter';
import type { PostProcessPass, RenderTarget } from './PostProcess';

interface FilterSettings {
    /** The fragment shader's code after `FRAGMENT_HEADER`. */
    readonly fragmentShader: string;
    /** The message for the log when the program can't be built. */
    readonly failure: string;
    readonly isActive: () => boolean;
    readonly sendUniforms?: SendUniforms;
}

/** An effect over the whole picture that consists of a single filter. */
export class FilterPass implements PostProcessPass {
    private readonly settings: FilterSettings;
    private filter: FullScreenFilter | undefined;
    /** The context for which the filter must still be built. */
    private context: WebGL2RenderingContext | undefined;

    constructor(settings: FilterSettings) {
        this.settings = settings;
    }

    /**
     * Returns the filter's program and builds it at the first call. Building takes time, and few players use every
     * effect.
     */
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
