/*
 * Loads an RSM model and draws it at the position of its effect. init requests the file, setModel
 * turns the bytes into meshes, pictures and a vertex array, and only then does ready become true.
 * In a pass, beforeRender sets the view and light that all models share, and render adds the
 * place, size and matrices of one model. free releases the vertex data and cancels a load that is
 * still under way.
 */
import { mat3, type ReadonlyMat4 } from 'gl-matrix';
import { Disposables } from '../../core/Disposables';
import { Client } from '../../core/files/Client';
import type { RawFile } from '../../core/files/ThreadMessages';
import { uploadVertices } from '../../renderer/map/uploadVertices';
import type { Fog } from '../../renderer/sprites/SpriteView';
import { EffectPainter } from '../drawing/EffectPainter';
import { EffectStore, type StoredTexture } from '../drawing/EffectStore';
import { ORDINARY } from '../drawing/textureStyles';
import type { EffectObject, EffectPosition } from '../effectTypes';
import { FRAGMENT_SHADER, VERTEX_SHADER } from './RsmEffect.glsl';
import { type EffectMesh, RsmEffectModel } from './RsmEffectModel';

/**
 * In the order of the floats that RsmEffectModel writes. The sizes add up to its nine floats for
 * each vertex.
 */
const LAYOUT = { aPosition: 3, aVertexNormal: 3, aTextureCoord: 2, aAlpha: 1 };
/** Light that is the same on every map and shows textures in their own colours. */
const LIGHT = { direction: [0, 1, 0], opacity: 1, ambient: [Math.PI, Math.PI, Math.PI], diffuse: [0, 0, 0] };

/** The arguments from the effect manager that this effect uses. */
interface RsmEffectSpawn {
    readonly effect: { readonly file: string; readonly size?: number };
    readonly Inst: { readonly position: EffectPosition; readonly startTick?: number };
}

interface TexturedMesh extends EffectMesh {
    readonly picture: StoredTexture;
}

const painter = new EffectPainter({ vertex: VERTEX_SHADER, fragment: FRAGMENT_SHADER });
/**
 * Reused by each beforeRender call to save an allocation; its content doesn't outlast the call.
 */
const normalMat = mat3.create();

/** A 3D model shown as an effect. It stays until the effect manager removes it. */
export class RsmEffect implements EffectObject {
    static readonly ready = true;
    /**
     * Turns true at the end of setModel, unlike the static field, which is true from the start.
     */
    ready = false;
    hasFailed = false;
    /**
     * The caller's own array, not a copy, so changes to it move the model.
     */
    readonly position: EffectPosition;
    readonly size: number;
    readonly filename: string;
    readonly startTick: number;
    private readonly owned = new Disposables();
    private model: RsmEffectModel | undefined;
    private objects: readonly TexturedMesh[] = [];
    private vertexArray: WebGLVertexArrayObject | null = null;

    constructor({ effect, Inst }: RsmEffectSpawn) {
        this.position = Inst.position;
        this.size = effect.size ?? 1;
        this.filename = `data\\model\\${effect.file}.rsm`;
        // Without a start, the animation follows the tick itself, and its first frame needn't be
        // the first one shown.
        this.startTick = Inst.startTick ?? 0;
    }

    static beforeRender(gl: WebGL2RenderingContext, modelView: ReadonlyMat4, projection: ReadonlyMat4, fog: Fog): void {
        painter.beginSolid(gl, modelView, projection, fog);
        const { uniform } = painter;
        mat3.normalFromMat4(normalMat, modelView);
        gl.uniformMatrix3fv(uniform.uNormalMat, false, normalMat);
        gl.uniform3fv(uniform.uLightDirection, LIGHT.direction);
        gl.uniform1f(uniform.uLightOpacity, LIGHT.opacity);
        // The shader computes π * 1 + 0 and clamps it to 1, so texels keep their colours. As the
        // diffuse light is 0, the normals make no difference.
        gl.uniform3fv(uniform.uLightAmbient, LIGHT.ambient);
        gl.uniform3fv(uniform.uLightDiffuse, LIGHT.diffuse);
    }

    static afterRender(gl: WebGL2RenderingContext): void {
        EffectPainter.end(gl);
    }

    /** Loads the model; without its file the effect never becomes ready. */
    init(gl: WebGL2RenderingContext): void {
        // The file can arrive after free. By then the flag is false and the bytes are dropped,
        // since nothing would release the buffers made from them.
        let isWanted = true;
        this.owned.add(() => {
            isWanted = false;
        });
        const onLoad = (bytes: RawFile) => {
            // Catches what the parser throws on a damaged file, so that the error stays with this
            // effect and ready remains false.
            try {
                if (isWanted) this.setModel(gl, bytes);
            } catch (error) {
                this.hasFailed = true;
                console.error(`RsmEffect::init() - "${this.filename}"`, error);
            }
        };
        Client.getFile(this.filename, onLoad, () => {
            this.hasFailed = true;
        });
    }

    render(gl: WebGL2RenderingContext, tick: number): void {
        if (!this.model) return;
        const { uniform } = painter;
        // Has to come before the loop, as it rewrites the matrices that the loop uploads.
        this.model.update(tick - this.startTick);
        painter.place(gl, this.position);
        gl.uniform1f(uniform.uSize, this.size);
        gl.uniform1i(uniform.uApplyNodeNormal, this.model.isShaded ? 1 : 0);
        gl.bindVertexArray(this.vertexArray);
        for (const object of this.objects) {
            // The picture may still be loading or may be missing. Its mesh is skipped until there
            // is a texture, while the others are drawn.
            if (!object.picture.texture) continue;
            gl.bindTexture(gl.TEXTURE_2D, object.picture.texture);
            gl.uniformMatrix4fv(uniform.uModelMat, false, object.modelMat);
            gl.uniformMatrix3fv(uniform.uNodeNormalMat, false, object.normalMat);
            gl.drawArrays(gl.TRIANGLES, object.vertOffset, object.vertCount);
        }
    }

    /**
     * The pictures stay in EffectStore, which shares them between effects and frees them itself.
     */
    free(_gl: WebGL2RenderingContext): void {
        this.ready = false;
        this.objects = [];
        this.owned.dispose();
    }

    private setModel(gl: WebGL2RenderingContext, bytes: RawFile): void {
        if (typeof bytes === 'string') throw new Error('Expected the bytes of a model, found an address');
        const model = new RsmEffectModel(bytes);
        this.model = model;
        // The spread copies references, so each object keeps the same matrices that the model
        // updates in place. Cloned matrices would freeze the animation.
        this.objects = model.meshes.map((mesh) => ({
            ...mesh,
            picture: EffectStore.texture(gl, `data/texture/${mesh.textureName}`, ORDINARY),
        }));
        this.vertexArray = uploadVertices(gl, painter.getProgram(gl), model.vertices, LAYOUT, this.owned);
        // Comes last, so that an error in any step above leaves the effect not ready.
        this.ready = true;
    }
}
