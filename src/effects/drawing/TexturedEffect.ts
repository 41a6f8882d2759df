import type { EffectObject } from '../effectTypes';
import { EffectPainter } from './EffectPainter';
import { EffectStore, type StoredTexture } from './EffectStore';
import { ORDINARY, type TextureStyle } from './textureStyles';

const isLoaded = (picture: StoredTexture) => picture.texture !== null;
const isMissing = (picture: StoredTexture) => picture.hasFailed;

/**
 * An effect that can be drawn once all its pictures have arrived. Pictures, shaders and meshes belong to `EffectStore`.
 */
export abstract class TexturedEffect implements EffectObject {
    static readonly ready = true;
    needCleanUp = false;
    private readonly paths: readonly string[];
    private readonly style: TextureStyle;
    private pictures: readonly StoredTexture[] | undefined;
    private hasArrived = false;

    constructor(paths: readonly string[], style = ORDINARY) {
        this.paths = paths;
        this.style = style;
    }

    static afterRender(gl: WebGL2RenderingContext): void {
        EffectPainter.end(gl);
    }

    get ready(): boolean {
        this.hasArrived ||= this.pictures?.every(isLoaded) ?? false;
        return this.hasArrived;
    }

    get hasFailed(): boolean {
        return this.pictures?.some(isMissing) ?? false;
    }

    init(gl: WebGL2RenderingContext): void {
        this.pictures = this.paths.map((path) => EffectStore.texture(gl, path, this.style));
    }

    abstract render(gl: WebGL2RenderingContext, tick: number): void;

    free(_gl: WebGL2RenderingContext): void {
        this.pictures = undefined;
        this.hasArrived = false;
    }

    protected getTexture(index = 0): WebGLTexture | null {
        return this.pictures?.[index]?.texture ?? null;
    }

    protected getPicture(index = 0): StoredTexture | undefined {
        return this.pictures?.[index];
    }

    protected bindTexture(gl: WebGL2RenderingContext, index = 0): void {
        gl.bindTexture(gl.TEXTURE_2D, this.getTexture(index));
    }
}
