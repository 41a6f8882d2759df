import { releaseImage } from '../../core/files/releaseImage';
import type { LoadedTexture, MapEvents, ModelRun, WaterData } from '../../core/files/ThreadMessages';
import type { GAT } from '../../Loaders/map/GAT';
import type { GND } from '../../Loaders/map/GND';
import type { RSW } from '../../Loaders/map/RSW';
import { RsmModel } from '../../Loaders/models/RsmModel';
import { AssetStore } from '../store/AssetStore';
import { BatchLoader } from './BatchLoader';
import { describeAnimatedModel } from './describeAnimatedModel';
import { type DrawRun, mergeStaticModels, type PlacedModel } from './mergeStaticModels';
import { RequestPool } from './RequestPool';

const PARALLEL_LOADS = 6;
const TEXTURE_FOLDER = 'data\\texture\\';
const MODEL_FOLDER = 'data\\model\\';
/**
 * The texture folder with the Korean word for "water", in its code page with one character for each byte, as in the
 * archives.
 */
const WATER_FOLDER = `${TEXTURE_FOLDER}\u00bf\u00f6\u00c5\u00cd/`;
const WATER_FRAMES = 32;
/** Since this version, the ground file holds the water. */
const GROUND_WITH_WATER = 1.8;
/**
 * The progress for one model, compared with a texture. A model takes longer, since it must also be placed and compiled.
 */
const MODEL_WEIGHT = 3;

type Placements = RSW['models'];
type Ground = ReturnType<GND['compile']>;

const aliasOf = (name: string): string =>
    Object.hasOwn(AssetStore.filesAlias, name) ? AssetStore.filesAlias[name] : name;

const modelNames = (placements: Placements): string[] => [
    ...new Set(placements.map((placement) => MODEL_FOLDER + placement.filename)),
];

const waterNames = (type: number): string[] =>
    Array.from({ length: WATER_FRAMES }, (_, i) => `${WATER_FOLDER}water${type}${String(i).padStart(2, '0')}.jpg`);

/** Loads one map and sends each part to the page as soon as it is ready. */
export class MapFileLoader {
    onprogress: (percent: number) => void = () => {};
    /** Takes a part of the map. Returns false when the rest isn't wanted any more. */
    ondata: <Type extends keyof MapEvents>(type: Type, payload: MapEvents[Type]) => boolean = () => true;
    onload: (success: boolean, error?: string) => void = () => {};

    progress = 0;
    /** The number of textures and models to load, and below it the number of those that are finished. */
    fileCount = 0;
    offset = 0;
    readonly requests = new RequestPool(PARALLEL_LOADS);
    /**
     * Parts that have loaded but not been sent. Their images must be freed here; those of sent parts belong to the
     * page.
     */
    private readonly unsent = new Set<unknown>();

    setProgress(value: number): void {
        const percent = Math.min(100, Math.trunc(value));
        if (percent === this.progress) return;
        this.progress = percent;
        this.onprogress(percent);
    }

    /** Loads the map and calls `onload` at the end. Rejects when a file is too damaged to make a map. */
    async load(worldName: string): Promise<void> {
        try {
            await this.loadPieces(worldName);
        } finally {
            this.requests.close();
            for (const content of this.unsent) releaseImage(content);
        }
    }

    private async loadPieces(worldName: string): Promise<void> {
        const world = (await this.requests.take(`data\\${aliasOf(worldName)}`)) as RSW | null;
        if (!world) return this.onload(false, `Can't find file "${worldName}" ! `);
        this.setProgress(1);

        const groundName = `data\\${aliasOf(world.files.gnd)}`;
        this.prefetch(groundName, world.models);
        const altitude = (await this.requests.take(`data\\${aliasOf(world.files.gat)}`)) as GAT | null;
        if (!altitude) return this.onload(false, `Can't find file "${world.files.gat}" !`);
        this.setProgress(2);
        if (!this.send('MAP_ALTITUDE', altitude.compile())) return;

        const ground = (await this.requests.take(groundName)) as GND | null;
        if (!ground) return this.onload(false, `Can't find file "${world.files.gnd}" !`);
        this.setProgress(3);
        if (!(await this.loadGround(world, ground))) return;
        const models = await this.loadModels(world.models, ground);
        if (!(await this.compileModels(models))) return;
        this.onload(true);
    }

    private send<Type extends keyof MapEvents>(
        type: Type,
        payload: MapEvents[Type],
        images: readonly LoadedTexture[] = [],
    ): boolean {
        if (!this.ondata(type, payload)) return false;
        for (const image of images) this.unsent.delete(image);
        return true;
    }

    /** Requests the textures and models while the altitudes are still being read. */
    private async prefetch(groundName: string, placements: Placements): Promise<void> {
        const ground = (await this.requests.request(groundName)) as GND | null;
        if (!ground) return;
        for (const name of ground.textures) this.requests.request(TEXTURE_FOLDER + name);
        for (const name of modelNames(placements)) this.requests.request(name);
    }

    private async loadGround(world: RSW, ground: GND): Promise<boolean> {
        const record = world.compile();
        const water: WaterData = (ground.version >= GROUND_WITH_WATER && ground.water) || record.water;
        const compiled = ground.compile(water.level, water.waveHeight);
        const hasWater = compiled.waterVertCount > 0;
        this.fileCount = compiled.textures.length + MODEL_WEIGHT * world.models.length + (hasWater ? WATER_FRAMES : 0);

        const { images, textures } = await this.loadGroundTextures(hasWater ? water.type : undefined, compiled);
        return (
            this.send('MAP_WORLD', { ...record, water: { ...water, images } }, images) &&
            this.send('MAP_GROUND', { ...compiled, textures }, textures)
        );
    }

    /** Loads the textures of the ground, and of the water if the map has any. */
    async loadGroundTextures(
        waterType: number | undefined,
        ground: Ground,
    ): Promise<{ images: LoadedTexture[]; textures: LoadedTexture[] }> {
        const water = waterType === undefined ? [] : waterNames(waterType);
        const names = [...water, ...ground.textures.map((name) => TEXTURE_FOLDER + name)];
        const loaded = (await this.loadBatch(names, () => this.countFile())) as LoadedTexture[];
        return { images: loaded.slice(0, water.length), textures: loaded.slice(water.length) };
    }

    /** Places every model that could be read and leaves the others out. */
    async loadModels(placements: Placements, ground: GND): Promise<PlacedModel[]> {
        const names = modelNames(placements);
        const loaded = await this.loadBatch(names, () => this.countFile());
        const models = new Map<string, PlacedModel>();
        loaded.forEach((model, index) => {
            // A file that isn't a model doesn't give null but content of another kind, so the type is checked.
            if (model instanceof RsmModel) {
                models.set(names[index], Object.assign(model, { filename: names[index] }));
            }
        });
        for (const placement of placements) {
            models.get(MODEL_FOLDER + placement.filename)?.createInstance(placement, ground.width, ground.height);
        }
        return [...models.values()];
    }

    /** Sends the models: first the still ones, merged into one, then each animated one by itself. */
    async compileModels(models: readonly PlacedModel[]): Promise<boolean> {
        const from = this.progress;
        const animated = models.filter((model) => model.hasAnimation());
        const still = models.filter((model) => !model.hasAnimation());
        const { buffer, runs } = mergeStaticModels(still, (done) =>
            this.setProgress(from + ((100 - from) * done) / (2 * still.length)),
        );
        const infos = await this.loadModelTextures(runs);
        const images = infos.map((run) => run.texture);
        return (
            this.send('MAP_MODELS', { buffer, infos }, images) &&
            animated.every((model) => this.send('MAP_ANIMATED_MODEL', describeAnimatedModel(model)))
        );
    }

    async loadModelTextures(runs: readonly DrawRun[]): Promise<ModelRun[]> {
        const from = this.progress;
        const names = [...new Set(runs.map((run) => run.filename))];
        const loaded = (await this.loadBatch(names, (done) =>
            this.setProgress(from + ((100 - from) * (done + 1)) / names.length),
        )) as LoadedTexture[];
        const textures = new Map(names.map((name, index) => [name, loaded[index]]));
        return runs.map((run) => ({ ...run, texture: textures.get(run.filename) ?? null }));
    }

    private countFile(): void {
        this.offset++;
        this.setProgress(3 + (97 * this.offset) / this.fileCount);
    }

    private loadBatch(names: string[], onFile: (done: number) => void): Promise<readonly unknown[]> {
        return new Promise((resolve) => {
            const batch = new BatchLoader(names, this.requests);
            batch.onprogress = onFile;
            batch.onload = (results) => {
                for (const content of results) this.unsent.add(content);
                resolve(results);
            };
            batch.start();
        });
    }
}
