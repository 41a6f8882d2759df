/*
 * Draws one frame of the map and works out what the pointer is over. The camera is updated first,
 * then the scenery and the moving things are drawn with its matrices, and the entity under the
 * pointer is looked up last. Both drawing steps do nothing while `mapState.light` is unset. The
 * pointed cell is passed on through `MouseState.world`, which `lookUnderPointer` can also refresh
 * between frames.
 */
import type { ReadonlyMat4 } from 'gl-matrix';
import { MemoryManager } from '../core/files/MemoryManager';
import { MouseState } from '../core/input/MouseState';
import { hasFeature } from '../core/state/features';
import { Session } from '../core/state/Session';
import { Damage } from '../effects/damage/Damage';
import { EffectManager } from '../effects/EffectManager';
import { EntityManager } from '../entities/EntityManager';
import { GR2ModelRenderer } from '../entities/gr2/GR2ModelRenderer';
import { MapPreferences } from '../preferences/MapPreferences';
import { Camera } from '../renderer/camera/Camera';
import { Cursor } from '../renderer/cursor/Cursor';
import { WalkGrid } from '../renderer/map/grid/WalkGrid';
import { CellHighlight } from '../renderer/map/ground/CellHighlight';
import { GroundRenderer } from '../renderer/map/ground/GroundRenderer';
import { WaterRenderer } from '../renderer/map/ground/WaterRenderer';
import { mapState } from '../renderer/map/mapState';
import { AnimatedModelRenderer } from '../renderer/map/models/AnimatedModelRenderer';
import { MapModelRenderer } from '../renderer/map/models/MapModelRenderer';
import { OccluderFade } from '../renderer/map/models/OccluderFade';
import { SkyRenderer } from '../renderer/map/weather/clouds/SkyRenderer';
import { WeatherEffects } from '../renderer/map/weather/WeatherEffects';
import { PostProcess } from '../renderer/postprocess/PostProcess';
import { AmbientSounds } from './AmbientSounds';
import { MapEffectEmitters } from './MapEffectEmitters';
import { SignboardManager } from './SignboardManager';

/**
 * Reused for every lookup and filled in by `WalkGrid.intersect`. Its values count only after that
 * call has returned true.
 */
const pointedCell = [0, 0];

/**
 * Swaps only between the default and the no-walk cursor, so any other cursor that is showing stays
 * as it is.
 */
function showWalkability(isWalkable: boolean): void {
    if (!hasFeature('noWalkCursor')) return;
    const { DEFAULT, NOWALK } = Cursor.ACTION;
    const shown = Cursor.getActualType();
    if (shown === NOWALK && isWalkable) Cursor.setType(DEFAULT, false);
    else if (shown === DEFAULT && !isWalkable) Cursor.setType(NOWALK, false);
}

/** Puts the cell under the pointer into `MouseState.world`; false when there is none. */
function findPointedCell(modelView: ReadonlyMat4, projection: ReadonlyMat4): boolean {
    const { world, screen } = MouseState;
    // Reset before the early return, so that a cell from an earlier lookup doesn't linger when the
    // pointer is off the map. A reader sees -1 in all three fields then.
    world.x = world.y = world.z = -1;
    // There is no pointer until a mouse has moved, and none after a finger has left the map.
    if (screen.x < 0 || !MouseState.intersect || !WalkGrid.intersect(modelView, projection, pointedCell)) return false;
    world.x = pointedCell[0];
    world.y = pointedCell[1];
    world.z = WalkGrid.getCellHeight(world.x, world.y);
    return true;
}

/** Looks under the pointer in the picture that is on the screen, for a press that cannot wait for the next frame. */
export function lookUnderPointer(): void {
    if (!mapState.light || !MouseState.intersect) return;
    // The result is ignored on purpose: the entity lookup goes ahead even where there is no cell.
    // The camera's matrices are still those of the last frame drawn.
    findPointedCell(Camera.modelView, Camera.projection);
    EntityManager.setOverEntity(EntityManager.intersect());
}

/** Finds the cell under the pointer and marks it. */
function pointAtCell(gl: WebGL2RenderingContext, modelView: ReadonlyMat4, projection: ReadonlyMat4): void {
    // Without a cell nothing is marked and the cursor keeps its current type.
    if (!findPointedCell(modelView, projection)) return;
    const { fog } = mapState;
    const { x, y } = MouseState.world;
    const isWalkable = WalkGrid.isWalkable(x, y);
    if (isWalkable) {
        // While this is set, the cells in range around the pointed one are marked too, but only if
        // the pointed cell itself is walkable.
        if (Session.captchaGetIdOnFloorClick) {
            for (const cell of WalkGrid.getCellsInSquareRange(x, y, Session.captchaGetIdOnFloorRange)) {
                CellHighlight.render(gl, modelView, projection, fog, cell.x, cell.y);
            }
        }
        CellHighlight.render(gl, modelView, projection, fog, x, y);
    }
    showWalkability(isWalkable);
}

/** Draws the fixed parts of the map, from the ground to the models. */
function drawScenery(gl: WebGL2RenderingContext, tick: number, player: ArrayLike<number> | undefined): void {
    const { modelView, projection, normalMat } = Camera;
    const { fog, light } = mapState;
    if (!light) return;
    GroundRenderer.render(gl, modelView, projection, normalMat, fog, light);
    if (player) MapEffectEmitters.spam(player, tick);
    // Comes after the ground and before the models, so the mark is drawn onto ground that is
    // already in the picture. It also fills `MouseState.world` for the rest of the frame.
    pointAtCell(gl, modelView, projection);
    SkyRenderer.render(gl, modelView, projection, fog, tick);
    // Has to precede the two model renderers below, whose faded parts follow in `drawLife`.
    OccluderFade.beginFrame(gl, modelView, tick);
    MapModelRenderer.render(gl, modelView, projection, normalMat, fog, light);
    AnimatedModelRenderer.render(gl, modelView, projection, normalMat, fog, light, tick);
    EntityManager.cull();
    GR2ModelRenderer.render(gl, modelView, projection, normalMat, fog, light, tick);
}

/** Draws effects, entities and weather, with the water and the transparent models between them. */
function drawLife(gl: WebGL2RenderingContext, tick: number): void {
    const { modelView, projection, normalMat } = Camera;
    const { fog, light } = mapState;
    if (!light) return;
    // Weather and effects are each drawn twice, told apart by the last argument: this early pass
    // comes before the water and the faded models, the other one after them. Entities are split in
    // the same way. Moving a call across the water changes what blends over what.
    WeatherEffects.render(gl, modelView, projection, fog, tick, true);
    EffectManager.render(gl, modelView, projection, fog, tick, true);
    EntityManager.render(gl, modelView, projection, fog, false);
    WaterRenderer.render(gl, modelView, projection, fog, light, tick);
    MapModelRenderer.renderFaded(gl, modelView, projection, normalMat, fog, light);
    AnimatedModelRenderer.renderFaded(gl, modelView, projection, normalMat, fog, light);
    EffectManager.render(gl, modelView, projection, fog, tick, false);
    EntityManager.render(gl, modelView, projection, fog, true);
    Damage.render(gl, modelView, projection, fog, tick);
    SignboardManager.render(gl, modelView, projection);
    WeatherEffects.render(gl, modelView, projection, fog, tick);
}

/** Draws the whole map, and finds the cell and the entity under the pointer. */
export function renderMapFrame(tick: number, gl: WebGL2RenderingContext): void {
    // Undefined while the session has no entity. The map is still drawn then, but map effects and
    // ambient sounds are skipped.
    const player = Session.Entity?.position;
    PostProcess.prepare(gl);
    // Copied on each frame, so a changed preference shows in the next one.
    mapState.fog.use = MapPreferences.fog;
    // Must run before the drawing below, which reads the matrices from `Camera`.
    Camera.update(tick);
    drawScenery(gl, tick, player);
    drawLife(gl, tick);
    if (player) AmbientSounds.render(player, tick);
    if (MouseState.intersect) EntityManager.setOverEntity(EntityManager.intersect());
    MemoryManager.clean(gl, tick);
    // Closes what `prepare` opened; everything meant to go through the passes has to be drawn
    // between the two.
    PostProcess.render(gl);
}
