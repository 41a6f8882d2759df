import { revokeAddress } from '../core/files/revokeAddress';
import type { LoadedTexture, MapEvents } from '../core/files/ThreadMessages';

type ImageLists = { readonly [Type in keyof MapEvents]?: (data: MapEvents[Type]) => readonly LoadedTexture[] };

const IMAGES: ImageLists = {
    MAP_WORLD: ({ water }) => water.images,
    MAP_GROUND: ({ textures }) => textures,
    MAP_MODELS: ({ infos }) => infos.map(({ texture }) => texture),
};

/** Frees the images of a piece of a map that nobody will draw. */
export function releaseMapImages<Type extends keyof MapEvents>(type: Type, data: MapEvents[Type]): void {
    for (const image of IMAGES[type]?.(data) ?? []) revokeAddress(image);
}
