import type { ReadonlyMat4 } from 'gl-matrix';
import { type MapFog, mapState } from '../mapState';
import type { WeatherInstance, WeatherRequest } from './WeatherInstance';

/** What weather needs of the renderers. */
export interface WeatherStage {
    /** That of the last frame. */
    getTick(): number;
    draw(instance: WeatherInstance, gl: WebGL2RenderingContext, tick: number): void;
}

type WeatherClass<Instance> = new (request: WeatherRequest, startTick: number) => Instance;

/** A kind of weather with its one instance, which belongs to the map that it was started on. */
export class WeatherKind<Instance extends WeatherInstance = WeatherInstance> {
    private readonly create: WeatherClass<Instance>;
    private readonly fadeMs: number;
    private readonly getStage: () => WeatherStage;
    private instance: Instance | undefined;
    private map = '';

    /** Weather that takes no time to fade ends at once when it is stopped. */
    constructor(create: WeatherClass<Instance>, fadeMs: number, getStage: () => WeatherStage) {
        this.create = create;
        this.fadeMs = fadeMs;
        this.getStage = getStage;
    }

    isActive(): Instance | undefined {
        return this.instance;
    }

    /** Keeps the weather that runs, if it suits the request. */
    startOrRestart(request: WeatherRequest): Instance {
        const startTick = request.Inst.startTick || this.getStage().getTick();
        const running = this.find();
        if (running && !running.needCleanUp && running.suits(request)) {
            running.resume(startTick);
            return running;
        }
        this.clear();
        this.instance = new this.create(request, startTick);
        this.map = mapState.currentMap;
        return this.instance;
    }

    /** Draws the weather, and drops it once it is over. */
    renderAll(
        gl: WebGL2RenderingContext,
        _modelView: ReadonlyMat4,
        _projection: ReadonlyMat4,
        _fog: MapFog,
        tick: number,
    ): void {
        const instance = this.find();
        if (!instance) return;
        this.getStage().draw(instance, gl, tick);
        if (instance.needCleanUp) this.clear();
    }

    stop(_ownerAID?: number | string, tick = this.getStage().getTick()): void {
        if (this.fadeMs > 0) this.find()?.stop(tick + this.fadeMs);
        else this.clear();
    }

    /** The instance, unless it belongs to a map that was left: then it is dropped. */
    protected find(): Instance | undefined {
        if (this.map !== mapState.currentMap) this.clear();
        return this.instance;
    }

    private clear(): void {
        const { instance } = this;
        this.instance = undefined;
        instance?.free();
    }
}
