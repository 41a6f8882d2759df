import { Client } from '../../core/files/Client';
import { WebGL } from '../../core/gl/WebGL';
import type { ImageSource } from '../../core/images/ImageLoader';
import { listen } from '../../core/listen';

/**
 * Textures from game files. Each one appears when it has loaded. After a loss of the graphics context, they are loaded
 * again.
 */
export class TextureSet {
    readonly textures: (WebGLTexture | undefined)[] = [];
    private readonly gl: WebGL2RenderingContext;
    private readonly paths: readonly string[];
    private readonly stopListening: () => void;
    private isFreed = false;

    constructor(gl: WebGL2RenderingContext, paths: readonly string[]) {
        this.gl = gl;
        this.paths = paths;
        this.stopListening = listen(gl.canvas, 'webglcontextrestored', () => this.load());
        this.load();
    }

    free(): void {
        this.isFreed = true;
        this.stopListening();
        for (const texture of this.textures.splice(0)) this.gl.deleteTexture(texture ?? null);
    }

    private load(): void {
        this.textures.length = 0;
        this.paths.forEach((path, place) => {
            Client.loadFile<ImageSource>(path, (image) => this.add(place, image));
        });
    }

    private add(place: number, image: ImageSource): void {
        if (this.isFreed) return;
        WebGL.texture(this.gl, image, (texture) => {
            // A file that was requested both before and after the context was lost arrives twice. The first texture is
            // then deleted.
            const unused = this.isFreed ? texture : this.textures[place];
            this.gl.deleteTexture(unused ?? null);
            if (!this.isFreed) this.textures[place] = texture;
        });
    }
}
