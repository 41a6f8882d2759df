/** A request for weather, in the form in which the effect manager starts all effects. */
export interface WeatherRequest {
    readonly Inst: {
        readonly effectID: number | string;
        /** When the weather starts; 0 or undefined means now. */
        readonly startTick?: number | undefined;
        /** When the weather ends; with -1, 0 or undefined it continues until it is stopped. */
        readonly endTick?: number | undefined;
    };
    readonly Init: {
        readonly ownerAID?: number | string | null | undefined;
        readonly position?: ArrayLike<number> | null | undefined;
    };
}

const ENDLESS = -1;

/** A weather that is running on the map. */
export abstract class WeatherInstance {
    readonly effectId: number;
    endTick: number;
    /** The tick up to which particles have been created. */
    lastEmitTick: number;
    /** Whether the weather is ending and creates no more particles. */
    isStopping = false;
    /** Whether the weather is over and can be removed. */
    needCleanUp = false;
    /** Whether things on the map can hide the weather. */
    depthTest = false;

    constructor({ Inst }: WeatherRequest, startTick: number) {
        this.effectId = Number(Inst.effectID);
        this.endTick = Inst.endTick || ENDLESS;
        this.lastEmitTick = startTick;
    }

    abstract render(gl: WebGL2RenderingContext, tick: number): void;
    abstract free(): void;

    /** Whether this weather can also serve a new request. */
    suits(_request: WeatherRequest): boolean {
        return true;
    }

    /** The time until the end in milliseconds. */
    getRemaining(tick: number): number {
        return this.endTick > 0 ? this.endTick - tick : Number.POSITIVE_INFINITY;
    }

    /** Lets the weather fade out. If it is already ending, nothing changes. */
    stop(endTick: number): void {
        if (this.endTick !== ENDLESS) return;
        this.endTick = endTick;
        this.isStopping = true;
    }

    /** Continues a weather that was stopped. */
    resume(startTick: number): void {
        this.isStopping = false;
        if (this.endTick <= 0) return;
        this.endTick = ENDLESS;
        this.lastEmitTick = startTick;
    }

    /**
     * Calls `emit` for each step since the last call. After a long pause, it skips steps whose particles would already
     * be gone.
     */
    protected emitSteps(tick: number, stepMs: number, lifeMs: number, emit: (tick: number) => void): void {
        const steps = Math.floor((tick - this.lastEmitTick) / stepMs);
        const first = Math.max(0, steps - Math.ceil(lifeMs / stepMs));
        if (!this.isStopping) {
            for (let step = first; step < steps; step++) emit(this.lastEmitTick + step * stepMs);
        }
        this.lastEmitTick += steps * stepMs;
    }
}
