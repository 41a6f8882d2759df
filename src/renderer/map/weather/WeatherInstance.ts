/** How weather is asked for: the record with which the effect manager starts an effect. */
export interface WeatherRequest {
    readonly Inst: {
        readonly effectID: number | string;
        /** Now, when it is 0 or left out. */
        readonly startTick?: number | undefined;
        /** -1, 0 or none: until it is stopped. */
        readonly endTick?: number | undefined;
    };
    readonly Init: {
        readonly ownerAID?: number | string | null | undefined;
        readonly position?: ArrayLike<number> | null | undefined;
    };
}

const ENDLESS = -1;

/** One run of a kind of weather. */
export abstract class WeatherInstance {
    readonly effectId: number;
    endTick: number;
    /** Up to here, particles have been let out. */
    lastEmitTick: number;
    /** Lets out no more particles. */
    isStopping = false;
    /** It is over. */
    needCleanUp = false;
    /** Things of the map may hide it. */
    depthTest = false;

    constructor({ Inst }: WeatherRequest, startTick: number) {
        this.effectId = Number(Inst.effectID);
        this.endTick = Inst.endTick || ENDLESS;
        this.lastEmitTick = startTick;
    }

    abstract render(gl: WebGL2RenderingContext, tick: number): void;
    abstract free(): void;

    /** Whether it may go on when this is asked for. */
    suits(_request: WeatherRequest): boolean {
        return true;
    }

    /** Milliseconds to its end. */
    getRemaining(tick: number): number {
        return this.endTick > 0 ? this.endTick - tick : Number.POSITIVE_INFINITY;
    }

    /** Fades out; one that is ending already goes on doing so. */
    stop(endTick: number): void {
        if (this.endTick !== ENDLESS) return;
        this.endTick = endTick;
        this.isStopping = true;
    }

    /** Takes back a stop. */
    resume(startTick: number): void {
        this.isStopping = false;
        if (this.endTick <= 0) return;
        this.endTick = ENDLESS;
        this.lastEmitTick = startTick;
    }

    /**
     * Calls `emit` with the tick of each step since the last one that was let out. After a long pause it leaves out
     * the steps whose particles would be gone by now.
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
