/*
 * Turns a decoded model into GPU objects that are ready to draw: a vertex array, an index count
 * and a texture for each mesh. The textures are uploaded first and looked up by name, so meshes
 * that name the same file share one. Bone indices are mapped to the shader's palette before the
 * vertices are written. The deleters of textures and index buffers go into the caller's `owned`,
 * so a model's objects live until that is disposed of.
 */
import type { Disposables } from '../../core/Disposables';
import type { ShaderProgram } from '../../core/gl/ShaderProgram';
import { type Texels, uploadTexture } from '../../core/gl/uploadTexture';
import { BONES_PER_VERTEX, type PackedMesh } from '../../Loaders/gr2/GR2Loader';
import { type GR2Bone, parentOf } from '../../Loaders/gr2/model/extractSkeletons';
import type { GR2Texture } from '../../Loaders/gr2/textures/extractTextures';
import { uploadVertices } from '../../renderer/map/uploadVertices';
import { PALETTE_BONES } from './GR2ModelRenderer.glsl';

/**
 * The floats of one vertex, in the order in which `interleave` writes them: 3 + 3 + 2 + 4 + 4 =
 * 16, which is VERTEX_FLOATS. The three must change together.
 */
const VERTEX_LAYOUT = { aPosition: 3, aNormal: 3, aTextureCoord: 2, aBoneIndex: 4, aBoneWeight: 4 };
const VERTEX_FLOATS = 16;

/** The texture for meshes whose own texture has no pixels or is missing in the file. */
const PLACEHOLDER: Texels = { width: 1, height: 1, data: Uint8Array.of(200, 200, 200, 255) };
const GREY: Texels = { width: 1, height: 1, data: Uint8Array.of(180, 180, 185, 255) };
const GREY_NAME = '__grey';

const KEY_HIGH = 248;
const KEY_LOW = 8;

export interface Submesh {
    readonly vao: WebGLVertexArrayObject;
    /** Number of indices. */
    readonly count: number;
    readonly tex: WebGLTexture;
    readonly emblem: boolean;
}

export interface ModelContent {
    readonly meshes: readonly PackedMesh[];
    readonly textures: readonly GR2Texture[];
    readonly bones: readonly GR2Bone[];
}

/** Makes magenta pixels transparent in a picture that has no transparency of its own. */
function applyColorKey(pixels: Uint8Array): Uint8Array {
    for (let i = 3; i < pixels.length; i += 4) {
        if (pixels[i] < 0xff) return pixels;
    }
    // Works on a copy, so the decoded pixels stay as they are for another upload after a lost
    // context.
    const keyed = pixels.slice();
    for (let i = 0; i < keyed.length; i += 4) {
        // A pixel of (250, 5, 255) passes and becomes (0, 0, 0, 0). Its colour is cleared along
        // with its alpha, so linear filtering finds no magenta in it to blend into the edges.
        if (keyed[i] >= KEY_HIGH && keyed[i + 1] < KEY_LOW && keyed[i + 2] >= KEY_HIGH) keyed.fill(0, i, i + 4);
    }
    return keyed;
}

function uploadTextures(gl: WebGL2RenderingContext, textures: readonly GR2Texture[], owned: Disposables) {
    const pictures = new Map<string, Texels>();
    // Only the largest version of a texture is used. The smaller ones are decoded at full size, which turns them into
    // noise.
    for (const { name, width, height, pixels } of textures.filter(({ mipIdx }) => mipIdx === 0)) {
        pictures.set(name, pixels.length > 0 ? { width, height, data: applyColorKey(pixels) } : PLACEHOLDER);
    }
    // Set after the loop, so that a texture of the same name in the file can't replace it.
    pictures.set(GREY_NAME, GREY);
    const byFile = new Map<string, WebGLTexture>();
    for (const [name, picture] of pictures) {
        const texture = uploadTexture(gl, picture, { filter: gl.LINEAR });
        owned.add(() => gl.deleteTexture(texture));
        byFile.set(name, texture);
    }
    return byFile;
}

/** Chooses a matrix for each bone. A bone beyond the shader's limit uses the one of its nearest ancestor within it. */
function mapToPalette(bones: readonly GR2Bone[]): number[] {
    const palette: number[] = [];
    // Relies on parents coming before their children. With a limit of 64, bone 65 under bone 10
    // gets 10, and bone 70 under bone 65 then gets 10 as well. Without a parent entry, matrix 0 is
    // used.
    for (let i = 0; i < bones.length; i++) palette.push(i < PALETTE_BONES ? i : (palette[parentOf(bones, i)] ?? 0));
    return palette;
}

function interleave({ vcount, bind, nrm, uv, bidx, bw }: PackedMesh, palette: readonly number[]) {
    const vertices = new Float32Array(vcount * VERTEX_FLOATS);
    let at = 0;
    for (let vertex = 0; vertex < vcount; vertex++) {
        for (let i = 0; i < 3; i++) vertices[at++] = bind[3 * vertex + i];
        for (let i = 0; i < 3; i++) vertices[at++] = nrm[3 * vertex + i];
        for (let i = 0; i < 2; i++) vertices[at++] = uv[2 * vertex + i];
        // An index without a palette entry would be stored as NaN, so it falls back to matrix 0.
        for (let i = 0; i < BONES_PER_VERTEX; i++) vertices[at++] = palette[bidx[BONES_PER_VERTEX * vertex + i]] ?? 0;
        for (let i = 0; i < BONES_PER_VERTEX; i++) vertices[at++] = bw[BONES_PER_VERTEX * vertex + i];
    }
    return vertices;
}

export function uploadModel(
    gl: WebGL2RenderingContext,
    program: ShaderProgram,
    { meshes, textures, bones }: ModelContent,
    owned: Disposables,
): Submesh[] {
    const byFile = uploadTextures(gl, textures, owned);
    const palette = mapToPalette(bones);
    return meshes.map((mesh) => {
        const vao = uploadVertices(gl, program, interleave(mesh, palette), VERTEX_LAYOUT, owned);
        const ibo = gl.createBuffer();
        owned.add(() => gl.deleteBuffer(ibo));
        // The vertex array records the index buffer bound while it is active, so it is bound first
        // and released before other code binds a different one.
        gl.bindVertexArray(vao);
        gl.bindBuffer(gl.ELEMENT_ARRAY_BUFFER, ibo);
        gl.bufferData(gl.ELEMENT_ARRAY_BUFFER, mesh.indices, gl.STATIC_DRAW);
        gl.bindVertexArray(null);
        const tex = byFile.get(mesh.texFile) ?? byFile.get(GREY_NAME)!;
        return { vao, count: mesh.indices.length, tex, emblem: mesh.emblem };
    });
}
