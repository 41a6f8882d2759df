import { Renderer } from '../Renderer';
import { SpriteRenderer } from '../SpriteRenderer';
import { mapState } from './mapState';
import type { WeatherInstance, WeatherRequest } from './WeatherInstance';

/** Where a kind of weather keeps its one instance, with the map that this was started on. */
export interface WeatherSlot<Instance extends WeatherInstance> {
    instance?: Instance | undefined;
    map?: string;
}

export function clearSlot<Instance extends WeatherInstance>(slot: WeatherSlot<Instance>): void {
    const { instance } = slot;
    slot.instance = undefined;
    instance?.free();
}

/** The instance, unless it belongs to a map that was left: then it is dropped. */
export function findWeather<Instance extends WeatherInstance>(slot: WeatherSlot<Instance>): Instance | undefined {
    if (slot.instance && slot.map !== mapState.currentMap) clearSlot(slot);
    return slot.instance;
}

/** Keeps the weather that runs, or starts it anew when there is none or `isKept` refuses it. */
export function startWeather<Instance extends WeatherInstance>(
    slot: WeatherSlot<Instance>,
    request: WeatherRequest,
    create: (request: WeatherRequest, startTick: number) => Instance,
    isKept: (running: Instance) => boolean = () => true,
): Instance {
    const startTick = request.Inst.startTick || Renderer.tick;
    const running = findWeather(slot);
    if (running && !running.needCleanUp && isKept(running)) {
        running.resume(startTick);
        return running;
    }
    clearSlot(slot);
    const instance = create(request, startTick);
    slot.instance = instance;
    slot.map = mapState.currentMap;
    return instance;
}

/** Every particle starts from the same plain sprite. */
export function resetSprite(): void {
    const { image, offset, color } = SpriteRenderer;
    SpriteRenderer.shadow = 1;
    SpriteRenderer.angle = SpriteRenderer.depth = SpriteRenderer.zIndex = 0;
    SpriteRenderer.palette = null;
    image.palette = image.spr = image.frame = null;
    offset.fill(0);
    color.fill(1);
}

const drawn: { instance?: WeatherInstance; gl?: WebGL2RenderingContext; tick: number } = { tick: 0 };
const drawInstance = () => {
    if (drawn.instance && drawn.gl) drawn.instance.render(drawn.gl, drawn.tick);
};

/** Draws the weather of a slot, over everything unless `depthTest` is set, and drops it once it is over. */
export function renderWeather<Instance extends WeatherInstance>(
    slot: WeatherSlot<Instance>,
    gl: WebGL2RenderingContext,
    tick: number,
    depthTest = false,
): void {
    const instance = findWeather(slot);
    if (!instance) return;
    resetSprite();
    drawn.instance = instance;
    drawn.gl = gl;
    drawn.tick = tick;
    SpriteRenderer.runWithDepth(depthTest, false, true, drawInstance);
    if (instance.needCleanUp) clearSlot(slot);
}
