import type { ReadonlyMat4 } from 'gl-matrix';
import { Disposables } from '../../core/Disposables';
import { Client } from '../../core/files/Client';
import type { RawFile } from '../../core/files/ThreadMessages';
import type { ShaderProgram } from '../../core/gl/ShaderProgram';
import type { GR2Animation } from '../../Loaders/gr2/animation/readAnimations';
import { GR2Loader } from '../../Loaders/gr2/GR2Loader';
import type { GR2Skeleton } from '../../Loaders/gr2/model/extractSkeletons';
import { parseGR2AnimationFile } from '../../Loaders/gr2/parseGR2File';
import {
    ACTION_SLOTS,
    type ActionName,
    type Bank,
    findLightingKind,
    type LightingKind,
    listBanks,
} from './modelCatalogue';
import { PoseCache } from './PoseCache';
import { type Bounds, measureModel } from './placeModel';
import { type ModelContent, type Submesh, uploadModel } from './uploadModel';

function toBytes(content: RawFile): ArrayBuffer | ArrayBufferView {
    if (content instanceof ArrayBuffer || ArrayBuffer.isView(content)) return content;
    throw new Error('not a GR2 file');
}

/** The data of one model file that all its instances share: its state of loading, buffers and animations. */
export class SharedModel {
    readonly path: string;
    readonly lighting: LightingKind | undefined;
    readonly poses = new PoseCache();
    /** Number of instances. A model without any stays loaded until the player leaves the map. */
    refcount = 0;
    skeletons: readonly GR2Skeleton[] = [];
    /** The animations by action slot. */
    readonly animations: (GR2Animation | undefined)[] = [];
    ipRow: ReadonlyMat4 | undefined;
    groundOffset = 0;
    aabb: Bounds | null = null;
    hasEmblem = false;
    glReady = false;
    submeshes: readonly Submesh[] = [];

    private owned = new Disposables();
    /** The model's content; undefined until the file is decoded. */
    private content: ModelContent | undefined;
    private readonly bankQueue: Bank[];
    private bankLoading = false;
    private isFreed = false;

    constructor(path: string) {
        this.path = path;
        this.lighting = findLightingKind(path);
        this.bankQueue = listBanks(path);
    }

    /** Asks for the file; `onMissing` hears when it can't be had or read, `onFound` when it comes after all. */
    load(onMissing: () => void, onFound: () => void): void {
        const onLoad = async (file: RawFile) => {
            await GR2Loader.ready();
            if (this.isFreed) return;
            try {
                this.take(new GR2Loader(toBytes(file)));
            } catch (error) {
                console.error('[GR2ModelRenderer] decode failed', this.path, error);
                onMissing();
            }
        };
        Client.getFile(this.path, onLoad, () => {
            if (this.isFreed) return;
            console.warn('[GR2ModelRenderer] failed to fetch', this.path);
            onMissing();
            Client.getFile(this.path, onFound);
        });
    }

    /** Loads the files with the model's animations one after another. The wanted animation comes first. */
    loadBanks(wanted?: ActionName): void {
        const queue = this.bankQueue;
        for (let i = 1; i < queue.length; i++) {
            if (queue[i].name === wanted) queue.unshift(...queue.splice(i, 1));
        }
        const bank = this.bankLoading ? undefined : queue.shift();
        if (bank) this.requestBank(bank);
    }

    uploadIfDecoded(gl: WebGL2RenderingContext, program: ShaderProgram): void {
        if (this.glReady || !this.content) return;
        this.submeshes = uploadModel(gl, program, this.content, this.owned);
        this.glReady = true;
    }

    /** Forgets the objects of a lost context. They must not be deleted in the next one. */
    forgetContext(): void {
        this.owned = new Disposables();
        this.submeshes = [];
        this.glReady = false;
    }

    free(): void {
        this.isFreed = true;
        this.owned.dispose();
        this.forgetContext();
    }

    private take({ parsed, meshes, ipRow }: GR2Loader): void {
        const { aabb, groundOffset } = measureModel(meshes, ipRow);
        this.aabb = aabb;
        this.groundOffset = groundOffset;
        this.ipRow = ipRow;
        this.skeletons = parsed.skeletons;
        this.animations[ACTION_SLOTS.stand] = parsed.animations.at(0);
        this.hasEmblem = meshes.some(({ emblem }) => emblem);
        this.content = { meshes, textures: parsed.textures, bones: parsed.skeletons[0].bones };
    }

    private requestBank({ name, path }: Bank): void {
        this.bankLoading = true;
        const take = (file: RawFile) => {
            if (this.isFreed) return;
            // A cached answer arrives in the middle of a frame, which an error would end.
            try {
                this.animations[ACTION_SLOTS[name]] = parseGR2AnimationFile(toBytes(file)).animations.at(0);
            } catch (error) {
                console.error('[GR2ModelRenderer] bank decode failed', path, error);
            }
        };
        const goOn = () => {
            this.bankLoading = false;
            if (!this.isFreed) this.loadBanks();
        };
        const onLoad = (file: RawFile) => {
            take(file);
            goOn();
        };
        Client.getFile(path, onLoad, () => {
            goOn();
            Client.getFile(path, take);
        });
    }
}
