/*
 * Picks the textures out of a loaded map part with the reader listed for its event type; a type
 * without a reader gives an empty list.
 */
import type { LoadedTexture, MapEvents } from './ThreadMessages';

type ImageLists = { readonly [Type in keyof MapEvents]?: (data: MapEvents[Type]) => readonly LoadedTexture[] };

const IMAGES: ImageLists = {
    MAP_WORLD: ({ water }) => water.images,
    MAP_GROUND: ({ textures }) => textures,
    MAP_MODELS: ({ infos }) => infos.map(({ texture }) => texture),
};

/** The images in one part of a loaded map. */
export const listMapImages = <Type extends keyof MapEvents>(
    type: Type,
    data: MapEvents[Type],
): readonly LoadedTexture[] => IMAGES[type]?.(data) ?? [];
