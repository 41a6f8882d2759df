import { Emitter } from '../core/Emitter';
import { listMapImages } from '../core/files/listMapImages';
import { releaseImage } from '../core/files/releaseImage';
import { Thread } from '../core/files/Thread';
import type {
    AltitudeData,
    AnimatedModelData,
    GroundData,
    MapEffect,
    MapEvents,
    MapSound,
    StaticModelsData,
    Vector3,
    WaterData,
    WorldData,
} from '../core/files/ThreadMessages';
import { MouseState } from '../core/input/MouseState';
import { spans } from '../core/state/spans';
import { Damage } from '../effects/damage/Damage';
import { prepareDrawing } from '../effects/drawing/prepareDrawing';
import { EffectManager } from '../effects/EffectManager';
import { EntityManager } from '../entities/EntityManager';
import { GR2ModelRenderer } from '../entities/gr2/GR2ModelRenderer';
import { BGM } from '../renderer/audio/BGM';
import { Sound } from '../renderer/audio/Sound';
import { Cursor } from '../renderer/cursor/Cursor';
import { Renderer } from '../renderer/frame/Renderer';
import { createMapLight } from '../renderer/map/createMapLight';
import { WalkGrid } from '../renderer/map/grid/WalkGrid';
import { CellHighlight } from '../renderer/map/ground/CellHighlight';
import { GroundRenderer } from '../renderer/map/ground/GroundRenderer';
import { WaterRenderer } from '../renderer/map/ground/WaterRenderer';
import { mapState } from '../renderer/map/mapState';
import { AnimatedModelRenderer } from '../renderer/map/models/AnimatedModelRenderer';
import { MapModelRenderer } from '../renderer/map/models/MapModelRenderer';
import { OccluderFade } from '../renderer/map/models/OccluderFade';
import { SkyRenderer } from '../renderer/map/weather/clouds/SkyRenderer';
import { RainWeather } from '../renderer/map/weather/rain/RainWeather';
import { WeatherEffects } from '../renderer/map/weather/WeatherEffects';
import { PostProcess } from '../renderer/postprocess/PostProcess';
import { PerfProbe } from '../renderer/probes/PerfProbe';
import { LoadingScreen } from '../renderer/screens/LoadingScreen';
import { SpriteRenderer } from '../renderer/sprites/SpriteRenderer';
import { shownFreezeWindows } from '../ui/window/shownFreezeWindows';
import { UIManager } from '../ui/window/UIManager';
import { AmbientSounds } from './AmbientSounds';
import { applyMapRecord } from './applyMapRecord';
import { MapEffectEmitters } from './MapEffectEmitters';
import { registerPostProcessChain } from './registerPostProcessChain';
import { renderMapFrame } from './renderMapFrame';
import { SignboardManager } from './SignboardManager';

const SOUND_RANGE_SCALE = 0.2;
/** Seconds between two starts of a sound, for old map files that don't tell them. */
const DEFAULT_SOUND_CYCLE = 7;

/** Removes the prefix that marks a copy of a map made for one party or event. */
const withoutInstancePrefix = (name: string) => name.replace(/^\w{3}(?=\d@)/, '').replace(/^\w{3}#/, '');
const withoutExtension = (name: string) => name.replace(/\.[^.]*$/, '');
const toWorldFile = (name: string) => name.replace(/\.gat$/i, '.rsw');
const isSameMap = (a: string, b: string) => withoutExtension(a) === withoutExtension(b);

function getContext(): WebGL2RenderingContext {
    const gl = Renderer.getContext();
    if (!gl) throw new Error('MapScene::setMap() - The renderer has not started yet');
    return gl;
}

/**
 * Compiles the shaders while the worker reads the map. Later, they would have to wait until the GPU has loaded the map.
 */
function prepareShaders(gl: WebGL2RenderingContext): void {
    if (gl.isContextLost()) return;
    GroundRenderer.prepare(gl);
    AnimatedModelRenderer.prepare(gl);
    SpriteRenderer.init(gl);
}

/** The map that the player is on: loads it through the file worker, and draws it in every frame. */
class MapSceneController {
    water: WaterData | null = null;
    sounds: MapSound[] | null = null;
    effects: MapEffect[] | null = null;
    /** Whether a map is loading. Stays true after a failure, until the next load or a cancel. */
    loading = false;
    /** Called when the map can be shown. Set by the code that changes the map. */
    onLoad: () => void = () => {};
    /** Called when the loading screen covers the page, before the map is loaded. The map follows when `goOn` is called. */
    prepareLoad: (goOn: () => void) => void = (goOn) => goOn();
    /** Called when a map can't be loaded; true keeps the error box away. */
    onError: (message: string) => boolean = () => false;
    /** Number of the current load or entry. Callbacks of an older one do nothing. */
    _loadId = 0;
    /** The number of the request for the map at the file worker: null before it is sent, 0 while no map is loading. */
    _loadRequest: number | null = 0;
    /** Whether the map has loaded while the loading screen still covers it. */
    private isFading = false;
    /** Whether the player moves within the map and has not been placed at the new position yet. */
    private isReturning = false;
    /** A map that was requested while another one was loading. */
    private pendingMap: string | undefined;
    /** World file of the map that was loaded last. */
    private worldFile = '';
    private followsContext = false;
    private readonly entering = new Emitter();
    /** Fires when a map is about to be shown, even if it is the same one again; runs before `onLoad`. */
    readonly onEntering = this.entering.on;
    private readonly uncovered = new Emitter();
    /** Tells that the loading screen is about to fade, while the page is still black. The map then takes presses. */
    readonly onUncovered = this.uncovered.on;

    readonly onRender = (tick: number, gl: WebGL2RenderingContext): void => renderMapFrame(tick, gl);

    /** The name that `setMap` was given last; an empty one makes the next call load its map in any case. */
    get currentMap(): string {
        return mapState.currentMap;
    }
    set currentMap(name: string) {
        mapState.currentMap = name;
    }

    /** Whether a map was requested on which the player doesn't stand yet. */
    get isAwaited(): boolean {
        return this.loading || this.isReturning || this.pendingMap !== undefined;
    }

    get light() {
        return mapState.light;
    }

    get diffuse() {
        return mapState.diffuse;
    }

    get fog() {
        return mapState.fog;
    }

    /** Shows a map. If another one is loading, the last requested map follows it. */
    setMap(name: string): void {
        const map = withoutInstancePrefix(name);
        if (this.loading || this.isFading) {
            this.pendingMap = map;
            return;
        }
        this._loadId++;
        Sound.stop();
        Renderer.stop();
        const isWarp = isSameMap(map, mapState.currentMap);
        UIManager.removeComponents({ isWarp });
        Cursor.setType(Cursor.ACTION.DEFAULT);
        if (isWarp) this.enterAgain();
        else this.load(map);
    }

    /**
     * Forgets the running load and the requested maps. The scene stays as it is, but takes no more input. Called
     * whenever the player leaves a map.
     */
    cancelLoad(): void {
        MouseState.intersect = false;
        this._loadId++;
        this._loadRequest = 0;
        this.loading = this.isFading = this.isReturning = false;
        this.pendingMap = undefined;
    }

    free(): void {
        const gl = Renderer.getContext();
        if (!gl) return;
        // Ignore the answers to a restoration of the old scene.
        if (!this.loading) this._loadRequest = 0;
        EntityManager.free();
        EntityManager.clearLifeCache();
        this.freeScenery(gl);
        AmbientSounds.free();
        MapEffectEmitters.free();
        GR2ModelRenderer.free(gl);
        Damage.free();
        EffectManager.free(gl);
        SignboardManager.free();
        RainWeather.suspendSound();
        Sound.stop();
        BGM.stop();
        PostProcess.clean(gl);
        MouseState.intersect = false;
        Cursor.setType(Cursor.ACTION.DEFAULT);
        mapState.light = null;
        this.sounds = this.effects = null;
    }

    /** Frees the scenery, whose GL objects were lost with the context. */
    onContextLost(): void {
        // An interrupted load has to start again.
        if (this._loadRequest) this._loadRequest = null;
        this.freeScenery(getContext());
        EffectManager.contextLost(getContext());
        GR2ModelRenderer.contextLost();
    }

    /** Continues an interrupted load, or loads the scenery of the current map again. */
    onContextRestored(): void {
        if (this.loading) {
            if (this._loadRequest === null) this.requestMap();
        } else if (mapState.light) {
            this.restoreScenery();
        }
    }

    onProgress(percent: number): void {
        LoadingScreen.setPercent(percent);
    }

    onAltitudeData(altitude: AltitudeData): void {
        WalkGrid.init(altitude);
        CellHighlight.init(getContext());
    }

    onWorldData({ light, water, sound, effect }: WorldData): void {
        mapState.light = createMapLight(light);
        mapState.diffuse = [...light.diffuse];
        this.water = water;
        this.sounds = sound;
        this.effects = effect;
    }

    onGroundData(ground: GroundData): void {
        const gl = getContext();
        GroundRenderer.init(gl, ground);
        if (this.water) {
            const surface = { mesh: ground.waterMesh, vertCount: ground.waterVertCount };
            WaterRenderer.init(gl, Object.assign(this.water, surface));
        }
        this.placeSounds(ground);
        this.placeEffects(ground);
    }

    onModelsData(models: StaticModelsData): void {
        MapModelRenderer.init(getContext(), models);
    }

    onAnimatedModelData(model: AnimatedModelData): void {
        AnimatedModelRenderer.add(getContext(), model);
    }

    onLoadComplete(isLoaded: boolean, message: string): void {
        const next = this.pendingMap;
        this.pendingMap = undefined;
        // The player has already left this map for the next one, so it isn't shown and `onLoad` isn't called.
        if (next !== undefined && !isSameMap(next, mapState.currentMap)) {
            this.loading = false;
            this.setMap(next);
        } else if (isLoaded) {
            this.show();
        } else {
            this.report(message);
        }
    }

    private followContext(): void {
        if (this.followsContext) return;
        this.followsContext = true;
        Renderer.afterContextLost(() => this.onContextLost());
        Renderer.afterContextRestored(() => this.onContextRestored());
    }

    private load(map: string): void {
        this.followContext();
        spans.map.end();
        this.loading = true;
        BGM.stop();
        if (PerfProbe.enabled) PerfProbe.mapStart(map);
        mapState.currentMap = map;
        this.worldFile = toWorldFile(map);
        this.requestMap();
    }

    /** Requests the map once the loading screen covers the old one, or at once if no map is shown. */
    private requestMap(): void {
        const loadId = ++this._loadId;
        this._loadRequest = null;
        this.hookMapEvents();
        // A map can't be loaded without a graphics context. The next context requests it again.
        const isOutdated = () => loadId !== this._loadId || Renderer.contextLost;
        const ask = () => {
            if (isOutdated()) return;
            this.free();
            Renderer.remove();
            this.prepareLoad(() => {
                if (isOutdated()) return;
                this.sendRequest((isLoaded, message) => this.onLoadComplete(isLoaded, message));
            });
        };
        const hasScene = Renderer.canvas.isConnected;
        LoadingScreen.setLoading(hasScene ? ask : undefined);
        if (!hasScene) ask();
    }

    /** Loads the scenery of the map again while the game goes on. */
    private restoreScenery(): void {
        const gl = getContext();
        SkyRenderer.init(gl, this.worldFile);
        CellHighlight.init(gl);
        EffectManager.contextRestored(gl);
        prepareDrawing(gl);
        this.hookMapEvents();
        this.hook('MAP_PROGRESS', () => {});
        // The file's cells and light are ignored: the game may have changed them since, and they weren't lost.
        this.hook('MAP_ALTITUDE', () => {});
        this.hook('MAP_WORLD', ({ water }) => {
            this.water = water;
        });
        this.sendRequest((isLoaded, message) => {
            if (!isLoaded) this.report(message);
        });
    }

    private sendRequest(onEnd: (isLoaded: boolean, message: string) => void): void {
        const request = Thread.send('LOAD_MAP', this.worldFile, (isLoaded, message) => {
            if (this.isExpected(request)) onEnd(Boolean(isLoaded), message ?? '');
        });
        this._loadRequest = request;
        prepareShaders(getContext());
    }

    private report(message: string): void {
        this._loadRequest = 0;
        if (this.onError(message)) return;
        UIManager.showErrorBox(message);
    }

    /** Frees the scenery that came from the file worker. */
    private freeScenery(gl: WebGL2RenderingContext): void {
        for (const part of [CellHighlight, GroundRenderer, WaterRenderer, MapModelRenderer, AnimatedModelRenderer]) {
            part.free(gl);
        }
        OccluderFade.free(gl);
        // Water images that an interrupted load has not passed on to the renderer.
        for (const image of this.water?.images ?? []) releaseImage(image);
        this.water = null;
    }

    private hookMapEvents(): void {
        this.hook('MAP_PROGRESS', (percent) => this.onProgress(percent));
        this.hook('MAP_ALTITUDE', (altitude) => this.onAltitudeData(altitude));
        this.hook('MAP_WORLD', (world) => this.onWorldData(world));
        this.hook('MAP_GROUND', (ground) => this.onGroundData(ground));
        this.hook('MAP_MODELS', (models) => this.onModelsData(models));
        this.hook('MAP_ANIMATED_MODEL', (model) => this.onAnimatedModelData(model));
    }

    private hook<Type extends keyof MapEvents>(type: Type, handler: (data: MapEvents[Type]) => void): void {
        Thread.hook(type, (data, request) => {
            if (this.isExpected(request)) handler(data as MapEvents[Type]);
            else listMapImages(type, data as MapEvents[Type]).forEach(releaseImage);
        });
    }

    /**
     * Whether a piece of the map from the file worker is still wanted. While the context is lost, none is, even before
     * the page is told of the loss.
     */
    private isExpected(request: number | undefined): boolean {
        return request === this._loadRequest && !getContext().isContextLost();
    }

    /** Prepares a move within the map: the server sends all units again. */
    private enterAgain(): void {
        const gl = getContext();
        const loadId = this._loadId;
        EntityManager.free();
        Damage.free();
        EffectManager.free(gl);
        MapEffectEmitters.restart();
        SignboardManager.free();
        this.entering.emit();
        MouseState.intersect = false;
        this.isReturning = true;
        LoadingScreen.remove(() => {
            if (loadId !== this._loadId) return;
            this.isReturning = false;
            this.onLoad();
            SkyRenderer.setUpCloudData();
            Renderer.render(this.onRender);
            this.uncover();
        });
    }

    private show(): void {
        const gl = getContext();
        const { _loadId: loadId, worldFile } = this;
        applyMapRecord(worldFile);
        Renderer.init();
        SpriteRenderer.init(gl);
        SkyRenderer.init(gl, worldFile);
        EffectManager.init(gl);
        WeatherEffects.init(gl, worldFile);
        registerPostProcessChain(gl);
        this.entering.emit();

        this.loading = false;
        this.isFading = true;
        this.onLoad();
        SkyRenderer.setUpCloudData();
        WeatherEffects.startMapflagEffect(worldFile);
        if (PerfProbe.enabled) PerfProbe.mapReady();
        Renderer.show();
        Renderer.render(this.onRender);
        LoadingScreen.remove(() => {
            if (loadId === this._loadId) this.endFade();
        });
    }

    private endFade(): void {
        this.isFading = false;
        const next = this.pendingMap;
        this.pendingMap = undefined;
        if (next === undefined) this.uncover();
        else this.setMap(next);
    }

    private uncover(): void {
        // The map gets the pointer before the listeners run, because one of them may open a window that takes it away
        // again.
        MouseState.intersect = shownFreezeWindows.size === 0;
        this.uncovered.emit();
        const gl = getContext();
        // Reading the pictures of the floating numbers takes as long as several frames, so it is done while the page is
        // black.
        Damage.init(gl);
        prepareDrawing(gl);
    }

    private placeSounds({ width, height }: GroundData): void {
        for (const { file, pos, range, cycle } of this.sounds ?? []) {
            AmbientSounds.add({
                file,
                pos: [pos[0] + width, pos[2] + height, -pos[1]],
                range: range * SOUND_RANGE_SCALE,
                cycle: cycle || DEFAULT_SOUND_CYCLE,
                tick: 0,
            });
        }
        this.sounds = [];
    }

    private placeEffects({ width, height }: GroundData): void {
        for (const { name, id, pos } of this.effects ?? []) {
            const place: Vector3 = [pos[0] + width - 0.5, pos[2] + height - 0.5, -pos[1] + 1];
            MapEffectEmitters.add({ name, id, pos: place });
        }
        this.effects = [];
    }
}

export const MapScene = new MapSceneController();

spans.map.onEnd(() => MapScene.cancelLoad());
