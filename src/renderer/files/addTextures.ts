import { Client } from '../../core/files/Client';
import { createPaletteTexture } from '../../core/gl/createPaletteTexture';
import { GraphicsDevice } from '../../core/gl/GraphicsDevice';
import { WebGL } from '../../core/gl/WebGL';
import type { ImageSource } from '../../core/images/ImageLoader';
import { ConfigStore } from '../../core/state/ConfigStore';
import type { CompiledSprite } from '../../Loaders/sprites/SPR';
import type { STR, StrLayer } from '../../Loaders/sprites/STR';
import { createSpriteTextures } from './createSpriteTextures';

/** A palette file in the memory cache, with its texture. */
export interface LoadedPalette {
    readonly palette: Uint8Array;
    readonly texture: WebGLTexture;
}

/** An effect file in the memory cache. A texture is missing until it has loaded. */
export type LoadedEffect = Omit<STR, 'load' | 'layers'> & {
    readonly layers: (StrLayer & { materials: (WebGLTexture | undefined)[] })[];
    /** Whether the cache has dropped the file. A texture that arrives later must then be freed. */
    readonly isFreed?: boolean;
};

function getContext(): WebGL2RenderingContext {
    if (!GraphicsDevice.gl) throw new Error('Client::loadFile() - The renderer has not started yet');
    return GraphicsDevice.gl;
}

/** Sends for the textures of every layer; they arrive after the effect itself. */
function requestMaterials(effect: LoadedEffect): void {
    const gl = getContext();
    for (const layer of effect.layers) {
        layer.materials = new Array(layer.texcnt);
        layer.texname.forEach((name, slot) => {
            Client.loadFile<ImageSource>(name, (image) =>
                WebGL.texture(gl, image, (texture) => {
                    if (effect.isFreed) gl.deleteTexture(texture);
                    else layer.materials[slot] = texture;
                }),
            );
        });
    }
}

function preparePalette(bytes: ArrayBuffer | Uint8Array): LoadedPalette {
    const palette = new Uint8Array(bytes);
    return { palette, texture: createPaletteTexture(getContext(), palette, ConfigStore.get('enableMipmap', false)) };
}

/** Creates the textures of a sprite, palette or effect that the worker has parsed. */
export function addTextures(filename: string, content: unknown): unknown {
    switch (filename.slice(-3)) {
        case 'str':
            requestMaterials(content as LoadedEffect);
            return content;
        case 'spr':
            createSpriteTextures(getContext(), content as CompiledSprite);
            return content;
        case 'pal':
            return preparePalette(content as ArrayBuffer);
        default:
            return content;
    }
}
