import type { FoundNames, NameRequest } from './nameSearch';

// The messages between the page and the file worker. All are plain records that survive a structured copy.

/** A game file's bytes, or for some sound files the address to play it from. */
export type RawFile = ArrayBuffer | Uint8Array<ArrayBuffer> | string;

/**
 * A texture from the worker, null if it failed. It is decoded if the worker can do that; otherwise it is the bytes of a
 * TGA or the "blob:" address of another image. The page owns it and frees it.
 */
export type LoadedTexture = RawFile | ImageBitmap | null;

export type Vector3 = [number, number, number];

export interface ChosenFile {
    readonly file: File;
    readonly path: string;
}

export interface StorageQuota {
    readonly used: number;
    readonly remaining: number;
}

export interface ClientInitRequest {
    readonly files: readonly ChosenFile[];
    /** Name of the archive list file, or the archives' names themselves. */
    readonly dpkList: string | readonly string[];
    readonly save: boolean;
    readonly quota: StorageQuota;
}

export interface LoadFileOptions {
    /** Whether to turn a sprite's palette frames into RGBA frames. */
    readonly to_rgba?: boolean;
    /** Folder prefix of an effect file's textures. */
    readonly texturePath?: string;
    /**
     * Whether to make a bitmap's magenta transparent, if the worker can. Its address is then a text that nobody has to
     * free. The page asks for this unless the caller says no.
     */
    readonly keyOut?: boolean;
    /** Whether to decode a picture, if the worker can. */
    readonly isTexture?: boolean;
}

export interface FileRequest {
    readonly filename: string;
    readonly args: LoadFileOptions | null;
}

/** Every request type with its data and the result that its reply brings. */
export interface ThreadRequests {
    SET_HOST: { data: string; result: never };
    CLIENT_INIT: { data: ClientInitRequest; result: number };
    CLIENT_FILES_ALIAS: { data: Readonly<Record<string, string>>; result: never };
    GET_FILE: { data: FileRequest; result: RawFile };
    /** Loads and parses a file. The type of the result depends on the file's extension. */
    LOAD_FILE: { data: FileRequest; result: unknown };
    SEARCH_FILE: { data: RegExp; result: string[] };
    /** The reply has no result when the names that were found before are still right. */
    FIND_NAMES: { data: NameRequest; result: FoundNames };
    LOAD_MAP: { data: string; result: boolean };
}

export type ThreadRequestType = keyof ThreadRequests;

export interface CopyProgress {
    readonly total: number;
    readonly loaded: number;
    /** The progress in percent, with two decimals. */
    readonly perc: string;
}

export interface SaveProgress {
    readonly filename: string;
    readonly filePath: string;
    readonly file: CopyProgress;
    readonly total: CopyProgress;
}

export interface AltitudeData {
    /** Five floats per cell: four corner heights and the type flags. */
    readonly cells: Float32Array<ArrayBuffer>;
    readonly width: number;
    readonly height: number;
}

export interface WaterZone {
    level: number;
    type: number;
    waveHeight: number;
    waveSpeed: number;
    wavePitch: number;
    animSpeed: number;
}

export interface WaterData extends WaterZone {
    splitWidth: number;
    splitHeight: number;
    images: LoadedTexture[];
    Zones?: WaterZone[];
}

export interface LightData {
    longitude: number;
    latitude: number;
    diffuse: Vector3;
    ambient: Vector3;
    opacity: number;
    direction: Vector3;
}

export interface MapSound {
    name: string;
    file: string;
    pos: Vector3;
    vol: number;
    width: number;
    height: number;
    range: number;
    cycle: number;
}

export interface MapEffect {
    name: string;
    pos: Vector3;
    id: number;
    delay: number;
    param: [number, number, number, number];
}

export interface WorldData {
    readonly water: WaterData;
    readonly light: LightData;
    readonly sound: MapSound[];
    readonly effect: MapEffect[];
}

/** The ground of a map. `Texture` is a texture's name until the textures have loaded. */
export interface GroundData<Texture = LoadedTexture> {
    readonly width: number;
    readonly height: number;
    readonly textures: Texture[];
    readonly lightmap: Uint8Array<ArrayBuffer>;
    readonly lightmapSize: number;
    readonly tileColor: Uint8Array<ArrayBuffer>;
    readonly shadowMap: Uint8Array<ArrayBuffer>;
    readonly mesh: Float32Array<ArrayBuffer>;
    readonly meshVertCount: number;
    readonly waterMesh: Float32Array<ArrayBuffer>;
    readonly waterVertCount: number;
}

export interface ModelRun {
    readonly filename: string;
    readonly vertOffset: number;
    readonly vertCount: number;
    readonly texture: LoadedTexture;
}

export interface StaticModelsData {
    /** Nine floats per vertex: position, normal, texture coordinates and opacity. */
    readonly buffer: Float32Array<ArrayBuffer>;
    readonly infos: ModelRun[];
}

export interface ModelFace {
    readonly vertidx: ArrayLike<number>;
    readonly tvertidx: ArrayLike<number>;
    readonly texid: number;
    readonly twoSide: number;
    readonly smoothGroup?: number;
}

export interface AnimatedModelNode {
    readonly name: string;
    readonly parentname: string | null;
    readonly is_only: boolean;
    readonly textures: number[];
    readonly vertices: readonly ArrayLike<number>[];
    /** Six floats per texture vertex: colour, then u and v. */
    readonly tvertices: number[];
    readonly faces: readonly ModelFace[];
    readonly pos: number[];
    readonly rotangle: number;
    readonly rotaxis: number[];
    readonly scale: number[];
    readonly offset: number[];
    readonly mat3: number[];
    /** A 4 × 4 matrix. A node that has one ignores its parent's. */
    readonly baseMatrix?: number[];
    readonly rotKeyframes: readonly { readonly frame: number; readonly q: ArrayLike<number> }[];
    readonly posKeyframes: readonly {
        readonly frame: number;
        readonly px: number;
        readonly py: number;
        readonly pz: number;
    }[];
    readonly scaleKeyFrames: readonly { readonly Frame: number; readonly Scale: ArrayLike<number> }[];
}

export interface AnimatedModelData {
    readonly filename: string;
    readonly animLen: number;
    readonly frameRatePerSecond: number;
    readonly shadeType: number;
    readonly alpha: number;
    readonly textures: string[];
    /** One 4 × 4 matrix of 16 numbers per placement. */
    readonly instances: number[][];
    readonly nodes: AnimatedModelNode[];
    readonly box: Readonly<Record<'center' | 'max' | 'min' | 'offset' | 'range', number[]>>;
}

export interface MapEvents {
    MAP_PROGRESS: number;
    MAP_ALTITUDE: AltitudeData;
    MAP_WORLD: WorldData;
    MAP_GROUND: GroundData;
    MAP_MODELS: StaticModelsData;
    MAP_ANIMATED_MODEL: AnimatedModelData;
}

/** Every event type with its data. */
export interface ThreadEvents extends MapEvents {
    THREAD_READY: undefined;
    THREAD_ERROR: unknown[];
    THREAD_LOG: unknown[];
    CLIENT_SAVE_PROGRESS: SaveProgress;
    CLIENT_SAVE_COMPLETE: undefined;
    /** The name of the file system's error. The copy was removed; the game goes on with the chosen files. */
    CLIENT_SAVE_ERROR: string;
    /** A file of an installed patch is missing or incomplete. */
    PATCH_DAMAGED: undefined;
}

export type ThreadEventType = keyof ThreadEvents;

/** A message to the worker; `uid` is 0 when no reply is wanted. */
export type ThreadRequest = {
    [Type in ThreadRequestType]: {
        readonly type: Type;
        readonly data: ThreadRequests[Type]['data'];
        readonly uid: number;
    };
}[ThreadRequestType];

/**
 * The arguments of a reply's callback: the result, the error text, the data of the request, and for a file whether only
 * the connection failed, so that it may arrive if it is requested again.
 */
export type ThreadReplyArguments<Type extends ThreadRequestType = ThreadRequestType> = {
    [Each in Type]: [
        result: ThreadRequests[Each]['result'] | null | undefined,
        error: string | null | undefined,
        request: ThreadRequests[Each]['data'],
        isLost?: boolean,
    ];
}[Type];

export interface ThreadReply {
    readonly uid: number;
    readonly arguments: ThreadReplyArguments;
}

export type ThreadEvent = {
    [Type in ThreadEventType]: {
        readonly type: Type;
        readonly data?: ThreadEvents[Type];
        /** The `uid` of the map load that caused a map event. */
        readonly request?: number;
    };
}[ThreadEventType];
