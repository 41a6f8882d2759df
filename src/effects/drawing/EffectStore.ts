import { Disposables } from '../../core/Disposables';
import { Client } from '../../core/files/Client';
import type { ShaderProgram } from '../../core/gl/ShaderProgram';
import { type Texels, uploadTexture } from '../../core/gl/uploadTexture';
import { WebGL } from '../../core/gl/WebGL';
import { ImageLoader, type ImageSource } from '../../core/images/ImageLoader';
import { ConfigStore } from '../../core/state/ConfigStore';
import type { CompiledSprite } from '../../Loaders/sprites/SPR';
import { uploadVertices } from '../../renderer/map/uploadVertices';
import { drawOwnPicture } from './drawOwnPicture';
import type { TextureStyle } from './textureStyles';

export interface EffectShader {
    readonly vertex: string;
    readonly fragment: string;
}

/** Triangles that never change. */
export interface StaticMesh {
    /** The attributes of a vertex in their order, each with its number of floats. */
    readonly layout: Readonly<Record<string, number>>;
    readonly vertices: Float32Array<ArrayBuffer>;
    readonly vertexCount: number;
}

/** A picture that may still be loading. */
export interface StoredTexture {
    texture: WebGLTexture | null;
    hasFailed: boolean;
    /**
     * The picture as a sprite. Only the app's own pictures have one, because they are drawn together with all sprites.
     */
    sprite?: CompiledSprite;
}

class Stock {
    readonly owned = new Disposables();
    readonly programs = new Map<EffectShader, ShaderProgram>();
    readonly vertexArrays = new Map<EffectShader, Map<StaticMesh, WebGLVertexArrayObject>>();
    readonly textures = new Map<TextureStyle, Map<string, StoredTexture>>();
}

const stocks = new WeakMap<WebGL2RenderingContext, Stock>();

function getStock(gl: WebGL2RenderingContext): Stock {
    let stock = stocks.get(gl);
    if (!stock) {
        stock = new Stock();
        stocks.set(gl, stock);
    }
    return stock;
}

function getShelf<Kind, Key, Item>(shelves: Map<Kind, Map<Key, Item>>, kind: Kind): Map<Key, Item> {
    let shelf = shelves.get(kind);
    if (!shelf) {
        shelf = new Map();
        shelves.set(kind, shelf);
    }
    return shelf;
}

function upload(gl: WebGL2RenderingContext, image: HTMLCanvasElement | Texels, style: TextureStyle): WebGLTexture {
    return uploadTexture(gl, image, {
        filter: gl.LINEAR,
        wrap: style.repeatsAcross ? gl.REPEAT : gl.CLAMP_TO_EDGE,
        wrapDown: gl.CLAMP_TO_EDGE,
        hasMipmaps: style.usesMipmaps && ConfigStore.get('enableMipmap', false),
    });
}

function load(gl: WebGL2RenderingContext, stock: Stock, path: string, style: TextureStyle): StoredTexture {
    const stored: StoredTexture = { texture: null, hasFailed: false };
    const fail = () => {
        stored.hasFailed = true;
    };
    const isUseless = () => stocks.get(gl) !== stock || gl.isContextLost();
    const keep = (texture: WebGLTexture) => {
        stored.texture = texture;
        stored.hasFailed = false;
        stock.owned.add(() => {
            gl.deleteTexture(texture);
            stored.sprite?._atlasRelease?.();
            stored.texture = null;
        });
    };
    const decode = (source: ImageSource) =>
        ImageLoader.load(source, function (isLoaded) {
            if (isUseless()) return;
            if (!isLoaded || this.width === 0 || this.height === 0) return fail();
            keep(upload(gl, style.prepare(this), style));
        });
    const isOwn = drawOwnPicture(path, (frame) => {
        if (isUseless()) return;
        const texture = upload(gl, frame, style);
        stored.sprite = { frames: [{ ...frame, texture }], palette: null, rgba_index: 0, old_rgba_index: 0 };
        keep(texture);
    });
    if (isOwn) return stored;
    Client.loadFile<ImageSource>(path, decode, () => {
        fail();
        // Perhaps only the connection failed. The file is then requested again, and is in the cache for the effects of
        // the next map.
        Client.loadFile<ImageSource>(path, decode);
    });
    return stored;
}

/**
 * The programs, meshes and pictures of all effects. Each is created at its first use and stays until the map's effects
 * are freed, so that no later effect has to wait for it. Effects don't own these objects and must not delete them.
 */
export const EffectStore = {
    program(gl: WebGL2RenderingContext, shader: EffectShader): ShaderProgram {
        const { programs, owned } = getStock(gl);
        const known = programs.get(shader);
        if (known) return known;
        const program = WebGL.createShaderProgram(gl, shader.vertex, shader.fragment);
        owned.add(() => gl.deleteProgram(program));
        programs.set(shader, program);
        return program;
    },

    vertexArray(gl: WebGL2RenderingContext, shader: EffectShader, mesh: StaticMesh): WebGLVertexArrayObject {
        const { vertexArrays, owned } = getStock(gl);
        const shelf = getShelf(vertexArrays, shader);
        let vertexArray = shelf.get(mesh);
        if (!vertexArray) {
            vertexArray = uploadVertices(gl, EffectStore.program(gl, shader), mesh.vertices, mesh.layout, owned);
            shelf.set(mesh, vertexArray);
        }
        return vertexArray;
    },

    texture(gl: WebGL2RenderingContext, path: string, style: TextureStyle): StoredTexture {
        const stock = getStock(gl);
        const shelf = getShelf(stock.textures, style);
        let stored = shelf.get(path);
        if (!stored) {
            stored = load(gl, stock, path, style);
            shelf.set(path, stored);
        }
        return stored;
    },

    free(gl: WebGL2RenderingContext): void {
        stocks.get(gl)?.owned.dispose();
        stocks.delete(gl);
    },
};
