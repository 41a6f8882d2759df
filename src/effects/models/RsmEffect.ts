import { mat3, type ReadonlyMat4 } from 'gl-matrix';
import { Disposables } from '../../core/Disposables';
import { Client } from '../../core/files/Client';
import type { RawFile } from '../../core/files/ThreadMessages';
import type { ShaderProgram } from '../../core/gl/ShaderProgram';
import { WebGL } from '../../core/gl/WebGL';
import type { ImageSource } from '../../core/images/ImageLoader';
import type { MapFog } from '../../renderer/map/mapState';
import { uploadVertices } from '../../renderer/map/uploadVertices';
import { worldUniforms } from '../../renderer/map/worldUniforms';
import { FRAGMENT_SHADER, VERTEX_SHADER } from './RsmEffect.glsl';
import { type EffectMesh, RsmEffectModel } from './RsmEffectModel';

const LAYOUT = { aPosition: 3, aVertexNormal: 3, aTextureCoord: 2, aAlpha: 1 };
/** The same on every map, and so bright that textures show as they are. */
const LIGHT = { direction: [0, 1, 0], opacity: 1, ambient: [Math.PI, Math.PI, Math.PI], diffuse: [0, 0, 0] };

/** What the effect manager creates the effect with, as far as it counts here. */
export interface RsmEffectSpawn {
    readonly effect: { readonly file: string; readonly size?: number };
    /** `position` is cell x, cell y and height; it changes with whatever the effect is tied to. */
    readonly Inst: { readonly position: Float32List; readonly startTick?: number };
}

interface TexturedMesh extends EffectMesh {
    texture?: WebGLTexture;
}

const normalMat = mat3.create();
let program: ShaderProgram | undefined;

/** A 3D model shown as an effect. It stays until the effect manager removes it. */
export class RsmEffect {
    /** Whether the class can draw. */
    static ready = false;
    ready = false;
    readonly position: Float32List;
    readonly size: number;
    readonly filename: string;
    readonly startTick: number;
    private readonly owned = new Disposables();
    private isFreed = false;
    private model: RsmEffectModel | undefined;
    private objects: readonly TexturedMesh[] = [];
    private vertexArray: WebGLVertexArrayObject | null = null;

    constructor({ effect, Inst }: RsmEffectSpawn) {
        this.position = Inst.position;
        this.size = effect.size ?? 1;
        this.filename = `data\\model\\${effect.file}.rsm`;
        this.startTick = Inst.startTick ?? 0;
    }

    static init(gl: WebGL2RenderingContext): void {
        program = WebGL.createShaderProgram(gl, VERTEX_SHADER, FRAGMENT_SHADER);
        RsmEffect.ready = true;
    }

    static free(gl: WebGL2RenderingContext): void {
        if (program) gl.deleteProgram(program);
        program = undefined;
        RsmEffect.ready = false;
    }

    static beforeRender(
        gl: WebGL2RenderingContext,
        modelView: ReadonlyMat4,
        projection: ReadonlyMat4,
        fog: Omit<MapFog, 'factor'>,
        _tick: number,
    ): void {
        if (!program) return;
        const { uniform } = program;
        gl.useProgram(program);
        worldUniforms.sendView(gl, program, modelView, projection);
        worldUniforms.sendFog(gl, program, fog);
        mat3.normalFromMat4(normalMat, modelView);
        gl.uniformMatrix3fv(uniform.uNormalMat, false, normalMat);
        gl.uniform3fv(uniform.uLightDirection, LIGHT.direction);
        gl.uniform1f(uniform.uLightOpacity, LIGHT.opacity);
        gl.uniform3fv(uniform.uLightAmbient, LIGHT.ambient);
        gl.uniform3fv(uniform.uLightDiffuse, LIGHT.diffuse);
        gl.uniform1i(uniform.uDiffuse, 0);
        gl.activeTexture(gl.TEXTURE0);
    }

    static afterRender(gl: WebGL2RenderingContext): void {
        gl.bindVertexArray(null);
        gl.blendFunc(gl.SRC_ALPHA, gl.ONE_MINUS_SRC_ALPHA);
    }

    /** Loads the model; without its file the effect never becomes ready. */
    init(gl: WebGL2RenderingContext): void {
        Client.getFile(this.filename, (bytes) => {
            if (this.isFreed) return;
            try {
                this.setModel(gl, bytes);
            } catch (error) {
                console.error(`RsmEffect::init() - "${this.filename}"`, error);
            }
        });
    }

    render(gl: WebGL2RenderingContext, tick: number): void {
        if (!program || !this.model) return;
        const { uniform } = program;
        this.model.update(tick - this.startTick);
        gl.uniform3fv(uniform.uPosition, this.position);
        gl.uniform1f(uniform.uSize, this.size);
        gl.uniform1i(uniform.uApplyNodeNormal, this.model.isShaded ? 1 : 0);
        gl.bindVertexArray(this.vertexArray);
        for (const object of this.objects) {
            if (!object.texture) continue;
            gl.bindTexture(gl.TEXTURE_2D, object.texture);
            gl.uniformMatrix4fv(uniform.uModelMat, false, object.modelMat);
            gl.uniformMatrix3fv(uniform.uNodeNormalMat, false, object.normalMat);
            gl.drawArrays(gl.TRIANGLES, object.vertOffset, object.vertCount);
        }
    }

    free(_gl: WebGL2RenderingContext): void {
        this.isFreed = true;
        this.ready = false;
        this.objects = [];
        this.owned.dispose();
    }

    private setModel(gl: WebGL2RenderingContext, bytes: RawFile): void {
        if (typeof bytes === 'string') throw new Error('Expected the bytes of a model, found an address');
        const model = new RsmEffectModel(bytes);
        const names = [...new Set(model.meshes.map((mesh) => mesh.textureName))];
        const paths = names.map((name) => `data/texture/${name}`);
        Client.loadFiles<ImageSource>(paths, (...images) => {
            if (this.isFreed || !program) return;
            this.model = model;
            this.objects = model.meshes.map((mesh) => ({ ...mesh }));
            this.vertexArray = uploadVertices(gl, program, model.vertices, LAYOUT, this.owned);
            for (const [i, name] of names.entries()) this.createTexture(gl, images[i], name);
            this.ready = true;
        });
    }

    /** All meshes that show the image share its texture. */
    private createTexture(gl: WebGL2RenderingContext, image: ImageSource, name: string): void {
        WebGL.texture(gl, image, (texture) => {
            if (this.isFreed) {
                gl.deleteTexture(texture);
                return;
            }
            this.owned.add(() => gl.deleteTexture(texture));
            for (const object of this.objects) {
                if (object.textureName === name) object.texture = texture;
            }
        });
    }
}
