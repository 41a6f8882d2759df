/*
 * Draws one sprite per call with WebGL 2, reading its values from the static fields of
 * SpriteRenderer. `bind` has to come first: it makes the program current, sends the camera and
 * fog, and connects the corners. After that, `draw` can run for sprite after sprite. Copies of the
 * last values decide which GL calls can be left out, so `use` has to clear the texture copies once
 * other code has drawn.
 */
import type { ShaderProgram } from '../../core/gl/ShaderProgram';
import { uploadTexture } from '../../core/gl/uploadTexture';
import { WebGL } from '../../core/gl/WebGL';
import { FRAGMENT_SHADER, VERTEX_SHADER } from './SpriteProgram.glsl';
import { SpriteQuad } from './SpriteQuad';
import type { SpriteRenderer } from './SpriteRenderer';
import type { SpriteView } from './SpriteView';

/** The number of sprite pixels in one world unit, at a scale of 1. */
export const PIXELS_PER_SIZE = 175;

/** Draws sprites one by one. Only values that have changed since the last sprite are sent to the GPU. */
export class SpriteProgram {
    private readonly gl: WebGL2RenderingContext;
    private readonly program: ShaderProgram;
    private readonly quad: SpriteQuad;
    private readonly blank: WebGLTexture;
    /**
     * Null means that the unit's content is unknown, so the next texture is bound again.
     */
    private boundTexture: WebGLTexture | null = null;
    private boundPalette: WebGLTexture | null = null;
    /**
     * Undefined until the first sprite, so that its value is sent in either case.
     */
    private isIndexed: boolean | undefined;
    private isCorrected: boolean | undefined;
    /**
     * NaN equals no number, so the first sprite's shadow, depth and angle are sent even if they
     * are 0.
     */
    private shadow = Number.NaN;
    private depth = Number.NaN;
    private angle = Number.NaN;

    constructor(gl: WebGL2RenderingContext) {
        this.gl = gl;
        this.program = WebGL.createShaderProgram(gl, VERTEX_SHADER, FRAGMENT_SHADER);
        this.quad = new SpriteQuad(gl);
        this.blank = uploadTexture(gl, { width: 1, height: 1, data: new Uint8Array(4) }, { filter: gl.NEAREST });
    }

    /** Starts drawing sprites with this camera and fog. */
    bind(view: SpriteView): void {
        // The program must be current before any uniform is set, because WebGL writes uniforms to
        // the current program.
        const { gl, program } = this;
        this.use();
        view.send(gl, program);
        gl.uniform1i(program.uniform.uDiffuse, 0);
        gl.uniform1i(program.uniform.uPalette, 1);
        this.quad.bind(program);
    }

    /** Makes the sprite program current again after another program has drawn. */
    use(): void {
        const { gl } = this;
        gl.useProgram(this.program);
        // Other code may have bound the current drawing target to this unit. WebGL would then refuse to draw.
        gl.activeTexture(gl.TEXTURE1);
        // A sprite in true colour binds no palette, so without this the unit would keep whatever
        // other code left there.
        gl.bindTexture(gl.TEXTURE_2D, this.blank);
        gl.activeTexture(gl.TEXTURE0);
        // Texture bindings belong to the context, and other programs change them. Uniform values
        // stay with this program, so their copies remain valid.
        this.boundTexture = this.boundPalette = null;
    }

    unbind(): void {
        const { gl, program } = this;
        gl.disableVertexAttribArray(program.attribute.aPosition);
        gl.disableVertexAttribArray(program.attribute.aTextureCoord);
    }

    draw(sprite: typeof SpriteRenderer): void {
        const { gl } = this;
        const { uniform } = this.program;
        const { position, offset, size, color, xSize, ySize } = sprite;
        this.sendChanges(sprite);
        gl.uniform3f(uniform.uPosition, position[0], position[1], position[2]);
        gl.uniform1i(uniform.uIgnoreDepthMinCap, sprite.ignoreDepthMinCap ? 1 : 0);
        gl.uniform1f(uniform.uZIndex, sprite.zIndex);
        // At the scale of 5, 35 sprite pixels make one unit: an offset of (10, -5) is sent as
        // about (0.286, -0.643). The half unit equals 17.5 pixels at that scale.
        gl.uniform2f(
            uniform.uOffset,
            (offset[0] / PIXELS_PER_SIZE) * xSize,
            (offset[1] / PIXELS_PER_SIZE) * ySize - 0.5,
        );
        gl.uniform2f(uniform.uSize, (size[0] / PIXELS_PER_SIZE) * xSize, (size[1] / PIXELS_PER_SIZE) * ySize);
        gl.uniform4f(uniform.uColor, color[0], color[1], color[2], color[3]);
        this.bindTextures(sprite.image);
        gl.drawArrays(gl.TRIANGLE_STRIP, 0, SpriteQuad.CORNER_COUNT);
    }

    private sendChanges({ shadow, depth, angle, disableDepthCorrection }: typeof SpriteRenderer): void {
        const { gl } = this;
        const { uniform } = this.program;
        if (shadow !== this.shadow) {
            this.shadow = shadow;
            gl.uniform1f(uniform.uShadow, shadow);
        }
        if (depth !== this.depth) {
            this.depth = depth;
            gl.uniform1f(uniform.uDepth, depth);
        }
        if (angle !== this.angle) {
            this.angle = angle;
            gl.uniform1f(uniform.uAngle, angle);
        }
        // The field holds the opposite of the flag, so equal values mean a change: with the
        // correction on (true), a flag of true switches it off.
        if (disableDepthCorrection === this.isCorrected || this.isCorrected === undefined) {
            this.isCorrected = !disableDepthCorrection;
            gl.uniform1i(uniform.uDepthCorrection, this.isCorrected ? 1 : 0);
        }
    }

    private bindTextures({ texture, palette, size }: typeof SpriteRenderer.image): void {
        const { gl } = this;
        const { uniform } = this.program;
        const isIndexed = palette !== null;
        if (isIndexed !== this.isIndexed) {
            this.isIndexed = isIndexed;
            gl.uniform1i(uniform.uUsePal, isIndexed ? 1 : 0);
        }
        if (isIndexed) {
            // The shader reads this size only for frames with a palette.
            gl.uniform2f(uniform.uTextSize, size[0], size[1]);
        }
        if (isIndexed && palette !== this.boundPalette) {
            this.boundPalette = palette;
            gl.activeTexture(gl.TEXTURE1);
            gl.bindTexture(gl.TEXTURE_2D, palette);
            // Unit 0 must be active again, since the sprite's own texture is bound below without
            // choosing a unit.
            gl.activeTexture(gl.TEXTURE0);
        }
        if (texture !== this.boundTexture) {
            this.boundTexture = texture;
            gl.bindTexture(gl.TEXTURE_2D, texture);
        }
    }
}
