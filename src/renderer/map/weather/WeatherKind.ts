import type { ReadonlyMat4 } from 'gl-matrix';
import { spans } from '../../../core/state/spans';
import type { MapFog } from '../mapState';
import type { WeatherInstance, WeatherRequest } from './WeatherInstance';

/** The functions of the renderers that weather uses. */
export interface WeatherStage {
    /** The game tick of the last frame. */
    getTick(): number;
    draw(instance: WeatherInstance, gl: WebGL2RenderingContext, tick: number): void;
}

type WeatherClass<Instance> = new (request: WeatherRequest, startTick: number) => Instance;

/** A kind of weather. It runs once at a time, and ends with its map. */
export class WeatherKind<Instance extends WeatherInstance = WeatherInstance> {
    private readonly create: WeatherClass<Instance>;
    private readonly fadeMs: number;
    private readonly getStage: () => WeatherStage;
    private instance: Instance | undefined;

    /** With a `fadeMs` of 0, the weather ends at once when it is stopped. */
    constructor(create: WeatherClass<Instance>, fadeMs: number, getStage: () => WeatherStage) {
        this.create = create;
        this.fadeMs = fadeMs;
        this.getStage = getStage;
        spans.map.onEnd(() => this.clear());
    }

    isActive(): Instance | undefined {
        return this.instance;
    }

    /** Starts the weather. If it is already running and suits the request, it continues. */
    startOrRestart(request: WeatherRequest): Instance {
        const startTick = request.Inst.startTick || this.getStage().getTick();
        const running = this.instance;
        if (running && !running.needCleanUp && running.suits(request)) {
            running.resume(startTick);
            return running;
        }
        this.clear();
        this.instance = new this.create(request, startTick);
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
        const { instance } = this;
        if (!instance) return;
        this.getStage().draw(instance, gl, tick);
        if (instance.needCleanUp) this.clear();
    }

    stop(_ownerAID?: number | string, tick = this.getStage().getTick()): void {
        if (this.fadeMs > 0) this.instance?.stop(tick + this.fadeMs);
        else this.clear();
    }

    private clear(): void {
        const { instance } = this;
        this.instance = undefined;
        instance?.free();
    }
}
