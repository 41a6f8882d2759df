/*
 * Packs sprite frames into the layers of one WebGL texture array and reuses layers that no sprite
 * needs any more. `place` reserves room at a cursor that moves along rows, and `upload` then
 * writes the frames there, each with its border. `use` counts sprites per layer: `place` raises
 * it, `release` lowers it, and `nextLayer` takes a layer whose count is 0 or enlarges the array.
 * Enlarging replaces the texture object, so users must read `texture` again after a call of
 * `place`.
 */
import { resetUnpacking } from '../../core/gl/uploadTexture';
import type { CompiledFrame } from '../../Loaders/sprites/SPR';
import { GraphicsPreferences } from '../../preferences/GraphicsPreferences';

/** A frame's place in a layer. Its picture begins one texel later, after the border. */
export interface Placement {
    readonly frame: CompiledFrame;
    readonly layer: number;
    readonly x: number;
    readonly y: number;
}

/**
 * Copies a frame and adds a border that repeats its outermost texels. When the picture is smoothed, its edges then
 * don't mix with a neighbour.
 */
function copyWithBorder<T extends Uint8Array | Uint32Array>(
    staging: T,
    stagingWidth: number,
    left: number,
    { width, height }: CompiledFrame,
    texels: T,
): void {
    // The rows -1 and `height` are the border. For a frame two rows high, the rows -1, 0, 1 and 2
    // read the source rows 0, 0, 1 and 1.
    for (let row = -1; row <= height; row++) {
        const from = Math.min(Math.max(row, 0), height - 1) * width;
        const to = (row + 1) * stagingWidth + left;
        staging.set(texels.subarray(from, from + width), to + 1);
        staging[to] = texels[from];
        staging[to + width + 1] = texels[from + width - 1];
    }
}

/** A texture array that holds many sprite frames, arranged in rows. */
export class AtlasTextureArray {
    readonly gl: WebGL2RenderingContext;
    readonly rgba: boolean;
    readonly size: number;
    readonly maxLayers: number;
    capacity = 0;
    texture: WebGLTexture | null = null;
    filter: GLenum = 0;
    /** The number of sprites with frames in each layer. */
    readonly use: number[] = [];
    /**
     * The layer that is being filled; -1 until `nextLayer` has chosen one. `x` and `y` are the
     * place for the next frame in it.
     */
    layer = -1;
    x = 0;
    y = 0;
    /**
     * The height of the tallest frame in the current row. The next row begins this far below `y`.
     */
    shelf = 0;

    /**
     * `initialLayers` must be at least 1, because the array grows by doubling and twice 0 is still
     * 0.
     */
    constructor(gl: WebGL2RenderingContext, rgba: boolean, size: number, initialLayers: number, layerLimit: number) {
        this.gl = gl;
        this.rgba = rgba;
        this.size = Math.min(size, gl.getParameter(gl.MAX_TEXTURE_SIZE));
        this.maxLayers = Math.min(layerLimit, gl.getParameter(gl.MAX_ARRAY_TEXTURE_LAYERS));
        this.allocate(Math.min(initialLayers, this.maxLayers));
    }

    /** Enlarges the array to this many layers. The old content stays. */
    allocate(layers: number): void {
        const { gl, size } = this;
        const old = this.texture;
        // Storage made by `texStorage3D` has a fixed size, so more layers need a new texture.
        this.texture = gl.createTexture();
        gl.bindTexture(gl.TEXTURE_2D_ARRAY, this.texture);
        gl.texStorage3D(gl.TEXTURE_2D_ARRAY, 1, this.rgba ? gl.RGBA8 : gl.R8, size, size, layers);
        gl.texParameteri(gl.TEXTURE_2D_ARRAY, gl.TEXTURE_WRAP_S, gl.CLAMP_TO_EDGE);
        gl.texParameteri(gl.TEXTURE_2D_ARRAY, gl.TEXTURE_WRAP_T, gl.CLAMP_TO_EDGE);
        // The new texture has default filters. With the old value kept here, `updateFilter` would
        // see no change and return early.
        this.filter = 0;
        this.updateFilter();
        if (old) {
            this.copyLayers(old);
            gl.deleteTexture(old);
        }
        for (let layer = this.capacity; layer < layers; layer++) {
            this.use[layer] = 0;
        }
        // This is set last, because `copyLayers` and the loop above still need the old count.
        this.capacity = layers;
    }

    updateFilter(): void {
        const { gl } = this;
        // Textures with one byte per texel aren't smoothed, whatever the preference says.
        const filter = this.rgba && !GraphicsPreferences.pixelPerfectSprites ? gl.LINEAR : gl.NEAREST;
        if (filter === this.filter) {
            return;
        }
        this.filter = filter;
        gl.bindTexture(gl.TEXTURE_2D_ARRAY, this.texture);
        gl.texParameteri(gl.TEXTURE_2D_ARRAY, gl.TEXTURE_MIN_FILTER, filter);
        gl.texParameteri(gl.TEXTURE_2D_ARRAY, gl.TEXTURE_MAG_FILTER, filter);
    }

    /** Starts using an empty layer or a new one. False when there is none. */
    nextLayer(): boolean {
        // The layer being filled is passed over. Once it is left, its remaining room stays unused
        // until its count has dropped to 0.
        let next = this.use.findIndex((sprites, layer) => sprites === 0 && layer !== this.layer);
        if (next < 0) {
            if (this.capacity >= this.maxLayers) {
                return false;
            }
            // The old capacity is the index of the first new layer. With 4 layers and a limit of
            // 6, that is layer 4, and the array grows to 6.
            next = this.capacity;
            this.allocate(Math.min(this.capacity * 2, this.maxLayers));
        }
        this.layer = next;
        this.restartLayer();
        return true;
    }

    /** Finds room for a frame. `layersOfSprite` lists the layers that its sprite already uses. */
    place(width: number, height: number, layersOfSprite: Set<number>): Omit<Placement, 'frame'> | undefined {
        // Both sizes must include the border, since `upload` writes two texels more than the frame
        // in each direction. A frame of 30 by 40 needs 32 by 42.
        if (width > this.size || height > this.size || (this.layer < 0 && !this.nextLayer())) {
            return undefined;
        }
        // With a size of 1024, a width of 40 doesn't fit at x = 1000 and goes to the start of the
        // next row.
        if (this.x + width > this.size) {
            this.y += this.shelf;
            this.x = 0;
            this.shelf = 0;
        }
        if (this.y + height > this.size && !this.nextLayer()) {
            return undefined;
        }
        // A sprite counts once per layer, however many frames it has there. The same set must
        // later go to `release`, and only once, or the counts go wrong.
        if (!layersOfSprite.has(this.layer)) {
            layersOfSprite.add(this.layer);
            this.use[this.layer]++;
        }
        const place = { layer: this.layer, x: this.x, y: this.y };
        this.x += width;
        this.shelf = Math.max(this.shelf, height);
        return place;
    }

    release(layersOfSprite: Iterable<number>): void {
        for (const layer of layersOfSprite) {
            this.use[layer]--;
            // The current layer can be filled from the top again. Its old texels stay until new
            // frames overwrite them.
            if (this.use[layer] === 0 && layer === this.layer) {
                this.restartLayer();
            }
        }
    }

    /** Writes frames that lie side by side in one upload. */
    upload(placements: readonly Placement[]): void {
        const { gl, rgba } = this;
        // The frames must share a layer and a row and be sorted by x, because the first and the
        // last one set the bounds. Frames 20 and 30 wide at x = 10 and 32 give 32 + 30 + 2 - 10 =
        // 54. The list must not be empty.
        const first = placements[0];
        const last = placements[placements.length - 1];
        const width = last.x + last.frame.width + 2 - first.x;
        const height = Math.max(...placements.map(({ frame }) => frame.height)) + 2;

        // The area below a shorter frame stays 0 and is uploaded too.
        const bytes = new Uint8Array(width * height * (rgba ? 4 : 1));
        for (const { frame, x } of placements) {
            if (rgba) {
                // Taking four bytes as one number lets the same copying serve both formats. The
                // data's byte offset must be a multiple of 4, or the constructor throws.
                const texels = new Uint32Array(frame.data.buffer, frame.data.byteOffset, frame.width * frame.height);
                copyWithBorder(new Uint32Array(bytes.buffer), width, x - first.x, frame, texels);
            } else {
                copyWithBorder<Uint8Array>(bytes, width, x - first.x, frame, frame.data);
            }
        }

        resetUnpacking(gl);
        gl.bindTexture(gl.TEXTURE_2D_ARRAY, this.texture);
        gl.texSubImage3D(
            gl.TEXTURE_2D_ARRAY,
            0,
            first.x,
            first.y,
            first.layer,
            width,
            height,
            1,
            rgba ? gl.RGBA : gl.RED,
            gl.UNSIGNED_BYTE,
            bytes,
        );
    }

    destroy(): void {
        // WebGL ignores null here, so a second call does no harm.
        this.gl.deleteTexture(this.texture);
        this.texture = null;
    }

    private restartLayer(): void {
        this.x = this.y = this.shelf = 0;
    }

    /** Copies the old texture into the bound one on the GPU, which is faster than through the page's memory. */
    private copyLayers(old: WebGLTexture): void {
        const { gl, size } = this;
        // The caller's framebuffer is remembered and bound again at the end.
        const bound: WebGLFramebuffer | null = gl.getParameter(gl.READ_FRAMEBUFFER_BINDING);
        const reader = gl.createFramebuffer();
        gl.bindFramebuffer(gl.READ_FRAMEBUFFER, reader);
        for (let layer = 0; layer < this.capacity; layer++) {
            gl.framebufferTextureLayer(gl.READ_FRAMEBUFFER, gl.COLOR_ATTACHMENT0, old, 0, layer);
            // This reads from the framebuffer and writes to the texture that `allocate` has bound,
            // so no other array texture may be bound in between.
            gl.copyTexSubImage3D(gl.TEXTURE_2D_ARRAY, 0, 0, 0, layer, 0, 0, size, size);
        }
        gl.bindFramebuffer(gl.READ_FRAMEBUFFER, bound);
        gl.deleteFramebuffer(reader);
    }
}
