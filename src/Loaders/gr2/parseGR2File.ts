/*
 * Turns the bytes of a GR2 file into its root object, skeletons, meshes and animations and, for a
 * full model file, its textures and models too. Both entry points read the header, load the
 * sections it describes and hand that one loaded result to every reader, so the container is
 * opened once per call. Nothing here catches errors: when one reader throws, the whole parse fails
 * and there is no partial result.
 */
import { type GR2Animation, readAnimations } from './animation/readAnimations';
import { type GR2LoadedFile, loadGR2Sections } from './container/loadGR2Sections';
import { type GR2Bytes, type GR2File, readGR2Header } from './container/readGR2Header';
import type { GR2Options } from './gr2Limits';
import { extractMeshes, type GR2Mesh } from './model/extractMeshes';
import { extractModels, type GR2Model } from './model/extractModels';
import { extractSkeletons, type GR2Skeleton } from './model/extractSkeletons';
import { type GR2Fields, readObject } from './objects/readObject';
import { type GR2Type, readTypeTree } from './objects/readTypeTree';
import { extractTextures, type GR2Texture } from './textures/extractTextures';

interface ParsedGR2Animations {
    readonly file: GR2File;
    /** The file's root object and its type. */
    readonly typeTree: GR2Type;
    readonly root: GR2Fields;
    readonly skeletons: readonly GR2Skeleton[];
    readonly meshes: readonly GR2Mesh[];
    readonly animations: readonly GR2Animation[];
}

export interface ParsedGR2 extends ParsedGR2Animations {
    readonly textures: readonly GR2Texture[];
    readonly models: readonly GR2Model[];
}

/**
 * Reads what both entry points return. The type tree has to come first, because the root object is
 * read according to it.
 */
function readShapes(loaded: GR2LoadedFile, options: GR2Options) {
    const { file } = loaded;
    const typeTree = readTypeTree(loaded, file.header.root_type);
    return {
        file,
        typeTree,
        root: readObject(loaded, typeTree, file.header.root_object),
        skeletons: extractSkeletons(loaded, options),
        meshes: extractMeshes(loaded, options),
    };
}

/**
 * The readers run in the order of the properties, so in a file with several damaged parts the
 * earliest reader decides which error is thrown.
 */
export function parseGR2File(bytes: GR2Bytes, options: GR2Options = {}): ParsedGR2 {
    const loaded = loadGR2Sections(readGR2Header(bytes));
    return {
        ...readShapes(loaded, options),
        textures: extractTextures(loaded, options),
        animations: readAnimations(loaded, options),
        models: extractModels(loaded, options),
    };
}

/** Reads a file that holds only further animations of a model. */
export function parseGR2AnimationFile(bytes: GR2Bytes, options: GR2Options = {}): ParsedGR2Animations {
    // Textures and models are not extracted here, so errors such as that for an S3TC texture don't
    // arise.
    const loaded = loadGR2Sections(readGR2Header(bytes));
    return { ...readShapes(loaded, options), animations: readAnimations(loaded, options) };
}
