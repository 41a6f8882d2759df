import type { ReadonlyMat3, ReadonlyMat4 } from 'gl-matrix';
import { clock } from '../../core/clock';
import { Renderer } from '../../renderer/frame/Renderer';
import { WalkGrid } from '../../renderer/map/grid/WalkGrid';
import { FlatColorTile, type FlatColorTileKind } from '../../renderer/map/ground/FlatColorTile';
import type { MapFog } from '../../renderer/map/mapState';
import { SpriteRenderer } from '../../renderer/sprites/SpriteRenderer';
import type { Entity } from '../Entity';
import { ObjectTypes } from '../entityTypes';
import { getPlayer } from '../getPlayer';
import { REST_POSE } from './Actor';
import { ModelInstance } from './ModelInstance';
import { type ModelLight, ModelPainter } from './ModelPainter';
import { type ActionName, findLightingKind } from './modelCatalogue';
import { paintPortrait } from './paintPortrait';
import { SharedModel } from './SharedModel';

const SPAWN_SPACING_CELLS = 1.2;
const SPAWN_DECORRELATION_MS = 25;
const GOLDEN_ANGLE = Math.PI * (3 - Math.sqrt(5));
const DEBUG_CELL_COLOR = { r: 0, g: 1, b: 1, a: 0.45 };

interface SpawnOptions {
    /** Cell x and y; the height of the ground is written behind them. The player's place when left out. */
    readonly pos?: number[];
    readonly dir?: number;
    readonly action?: ActionName;
    readonly standbyIdx?: number;
}

interface SpawnManyOptions extends SpawnOptions {
    /** The distance between two models, in cells. */
    readonly spacing?: number;
    /** Whether the instances start at different times of their animation, so that they share no pose. */
    readonly decorrelate?: boolean;
}

const models = new Map<string, SharedModel>();
const instances: ModelInstance[] = [];
/** Models that are drawn only in windows, by path. */
const portraits = new Map<string, ModelInstance>();
/** Paths of models that could not be fetched or read. */
const missing = new Set<string>();
/** Whether entities that die, and those that vanish, fade while they are removed. */
const FADE = { death: false, vanish: false };

let context: WebGL2RenderingContext | undefined;
let painter: ModelPainter | undefined;
let frameTick = 0;
let isDebugCellShown = false;
let debugTile: FlatColorTileKind | undefined;

function getModel(path: string): SharedModel {
    let model = models.get(path);
    if (!model) {
        const requested = new SharedModel(path);
        const onFound = () => {
            missing.delete(path);
            if (models.get(path) === requested) models.delete(path);
        };
        model = requested;
        models.set(path, requested);
        requested.load(() => missing.add(path), onFound);
    }
    return model;
}

function addInstance(path: string, pos: number[], dir: number, standbyIdx: number): ModelInstance {
    const model = getModel(path);
    model.refcount++;
    const instance = new ModelInstance(model, pos, dir, standbyIdx);
    instances.push(instance);
    return instance;
}

function preparePainter(gl: WebGL2RenderingContext): ModelPainter {
    painter ??= new ModelPainter(gl);
    return painter;
}

function findOpacity({ effectColor, remove_tick, remove_delay, action, ACTION }: Entity): number {
    const isFading = remove_tick && remove_delay && (action === ACTION.DIE ? FADE.death : FADE.vanish);
    const opacity = effectColor[3] * (isFading ? 1 - (clock.now() - remove_tick) / remove_delay : 1);
    return Math.min(Math.max(opacity, 0), 1);
}

function drawInstances(): void {
    if (!context || !painter) return;
    for (const instance of instances) {
        const { model, entity } = instance;
        if (!model.glReady) continue;
        if (entity) instance.follow(entity, frameTick);
        if (entity && model.hasEmblem) instance.emblem.show(context, entity.emblem.emblem);
        painter.draw(instance, entity ? findOpacity(entity) : 1, frameTick);
    }
}

function drawDebugCells(gl: WebGL2RenderingContext, modelView: ReadonlyMat4, projection: ReadonlyMat4): void {
    if (!debugTile) {
        debugTile = FlatColorTile('gr2_debug_cell', DEBUG_CELL_COLOR);
        debugTile.init(gl);
    }
    const wasBlending = gl.isEnabled(gl.BLEND);
    gl.enable(gl.BLEND);
    debugTile.beforeRender(gl, modelView, projection);
    for (const { model, pos } of instances) {
        if (model.glReady) new debugTile(pos).render(gl, frameTick);
    }
    debugTile.afterRender(gl);
    if (!wasBlending) gl.disable(gl.BLEND);
}

const copyPlayerPosition = () => Array.from(getPlayer()?.position ?? [0, 0, 0]);

/** Draws the few bodies that are 3D models instead of sprites: flags, the emperium, guardians and treasure boxes. */
export const GR2ModelRenderer = {
    FADE,

    /** Marks the cell under every instance. */
    get debugCell(): boolean {
        return isDebugCellShown;
    },

    set debugCell(isShown: unknown) {
        isDebugCellShown = Boolean(isShown);
    },

    isSupported: (path: string): boolean => findLightingKind(path) !== undefined,

    /** Whether the model's file could not be fetched or read. */
    isMissing: (path: string): boolean => missing.has(path),

    /** Prepares the renderer early. Otherwise the first frame with an instance does it. */
    init(gl: WebGL2RenderingContext): void {
        context = gl;
        preparePainter(gl);
    },

    /** Frees all models when the player leaves the map. */
    free(gl: WebGL2RenderingContext): void {
        context = gl;
        GR2ModelRenderer.clear();
        for (const model of models.values()) model.free();
        models.clear();
        portraits.clear();
        debugTile?.free(gl);
        debugTile = undefined;
    },

    /**
     * Forgets the objects of a lost context, which must not be deleted in the next one. Models and instances stay, and
     * their next frame creates new objects.
     */
    contextLost(): void {
        painter = debugTile = undefined;
        for (const model of models.values()) model.forgetContext();
        for (const instance of instances) instance.emblem.forgetContext();
    },

    render(
        gl: WebGL2RenderingContext,
        modelView: ReadonlyMat4,
        projection: ReadonlyMat4,
        _normalMat: ReadonlyMat3,
        fog: Omit<MapFog, 'factor'>,
        light: ModelLight | null,
        tick: number,
    ): void {
        context = gl;
        if (instances.length === 0 || !light) return;
        frameTick = tick;
        const pass = preparePainter(gl);
        for (const model of models.values()) model.uploadIfDecoded(gl, pass.program);
        pass.begin(modelView, projection, fog, light);
        try {
            SpriteRenderer.runWithDepth(true, true, true, drawInstances);
        } finally {
            pass.end();
        }
        for (const model of models.values()) model.poses.endFrame();
        if (isDebugCellShown) drawDebugCells(gl, modelView, projection);
    },

    /** Draws a model standing in a window's canvas, with its ground point at (x, y); blank until its file has come. */
    drawPortrait(path: string, canvas: CanvasRenderingContext2D, x: number, y: number, facing: number): void {
        const gl = Renderer.getContext();
        if (!gl || gl.isContextLost()) return;
        const model = getModel(path);
        const portrait = portraits.get(path) ?? new ModelInstance(model, [-0.5, -0.5, 0], 0, 0);
        portraits.set(path, portrait);
        const pass = preparePainter(gl);
        model.uploadIfDecoded(gl, pass.program);
        if (model.glReady) paintPortrait(gl, pass, portrait, canvas, x, y, facing, Renderer.tick);
    },

    /** Creates the 3D model whose file is named by the entity's `gr2`. The model of an NPC never moves. */
    attach(entity: Entity): ModelInstance {
        if (entity.gr2 === null) throw new Error('GR2ModelRenderer: the entity has no model to attach');
        const standbyIdx = entity.objecttype === ObjectTypes.TYPE_NPC ? REST_POSE : 0;
        const instance = addInstance(entity.gr2, Array.from(entity.position), entity.direction, standbyIdx);
        instance.entity = entity;
        return instance;
    },

    detach(instance: ModelInstance): void {
        const index = instances.indexOf(instance);
        if (index < 0) return;
        instances.splice(index, 1);
        instance.model.refcount--;
        if (context) instance.emblem.show(context, null);
        if (instance.entity?.gr2Model === instance) instance.entity.gr2Model = null;
        instance.entity = null;
    },

    clear(): void {
        for (const instance of [...instances]) GR2ModelRenderer.detach(instance);
        for (const model of models.values()) model.poses.clear();
    },

    /** For development: puts a model on the map without an entity. */
    spawn(path: string, { pos = copyPlayerPosition(), dir, action, standbyIdx = 0 }: SpawnOptions = {}): ModelInstance {
        pos[2] = WalkGrid.getCellHeight(pos[0], pos[1]);
        const instance = addInstance(path, pos, dir ?? getPlayer()?.direction ?? 0, standbyIdx);
        if (action) instance.actor.start(action, 0);
        return instance;
    },

    /** For development: puts many models on the map, spread evenly like the seeds of a sunflower. */
    spawnMany(path: string, count: number, options: SpawnManyOptions = {}): ModelInstance[] {
        const { pos: center = copyPlayerPosition(), spacing = SPAWN_SPACING_CELLS, decorrelate } = options;
        return Array.from({ length: count }, (_, n) => {
            const distance = spacing * Math.sqrt(n + 0.5);
            const angle = n * GOLDEN_ANGLE;
            const pos = [center[0] + distance * Math.cos(angle), center[1] + distance * Math.sin(angle)];
            const instance = GR2ModelRenderer.spawn(path, { ...options, pos });
            if (decorrelate) instance.actor.startT = -SPAWN_DECORRELATION_MS * n;
            return instance;
        });
    },
};
