/*
 * Moves an invisible point over the map and spawns a set of effect parts at each step of its way.
 * The constructor fixes the starting point, the directions as unit vectors, and the limits in
 * distance and time. On each frame `render` works through the steps that have come due, and a step
 * hands its parts to `EffectManager` once per direction. `nextSpawnTick` carries the progress from
 * one frame to the next.
 */
import { MapPreferences } from '../../preferences/MapPreferences';
import { WalkGrid } from '../../renderer/map/grid/WalkGrid';
import { EffectManager } from '../EffectManager';
import type { TrailPart } from '../EffectPart';
import { DEGREE, drawBetween } from '../effectMath';
import type { EffectObject, EffectPosition, PartInstance, SpawnRequest } from '../effectTypes';

const DEFAULT_SPEED = 24;
const DEFAULT_INTERVAL_MS = 17;
const DEFAULT_LIFE_MS = 2500;

type Point = readonly [x: number, y: number];

/** Runs along the ground unseen, to a target or outward, and leaves its parts behind at even steps. */
export class TrailEffect implements EffectObject {
    static readonly ready = true;
    static readonly renderBeforeEntities = true;
    readonly ready = true;
    needCleanUp = false;
    private readonly part: TrailPart;
    private readonly request: SpawnRequest;
    private readonly source: Point;
    private readonly directions: readonly Point[];
    /** Distance that the trail runs, in cells. */
    private readonly limit: number = Number.POSITIVE_INFINITY;
    private readonly startTick: number;
    private readonly endTick: number;
    private nextSpawnTick: number;

    constructor(part: TrailPart, instance: PartInstance, request: SpawnRequest) {
        const { position, otherPosition, startTick, endTick } = instance;
        // With `angles` or `sourceIsOwner` the trail leaves from `position`; otherwise it runs
        // from `otherPosition` towards `position`.
        const source = part.angles || part.sourceIsOwner ? position : otherPosition;
        const target = part.sourceIsOwner ? otherPosition : position;
        this.part = part;
        this.request = request;
        this.source = [source[0], source[1]];
        this.startTick = this.nextSpawnTick = startTick;
        // Without an end tick the trail lives 2500 ms, enough for 60 cells at the default speed of
        // 24 cells per second.
        this.endTick = endTick > 0 ? endTick : startTick + DEFAULT_LIFE_MS;
        // The manager measures the trail's distance from the player at its middle.
        if (part.angles) {
            this.directions = part.angles.map((angle) => [Math.cos(angle * DEGREE), Math.sin(angle * DEGREE)]);
            // A new array replaces the old one, which may be an entity's own position and must not
            // be written to.
            instance.position = [source[0], source[1], source[2]];
        } else {
            const [dx, dy] = [target[0] - source[0], target[1] - source[1]];
            const distance = Math.hypot(dx, dy);
            // If both points coincide, dividing by the distance would give NaN, so a fixed
            // direction is used.
            this.directions = [distance > 0 ? [dx / distance, dy / distance] : [0, -1]];
            if (part.stopAtTarget) this.limit = distance + (part.overshoot ?? 0);
            instance.position = [source[0] + dx / 2, source[1] + dy / 2, source[2]];
        }
    }

    // The trail itself draws nothing; only the parts that it leaves do.
    static beforeRender(): void {}
    static afterRender(): void {}

    isOver(tick: number): boolean {
        return tick >= this.endTick;
    }

    /** A late frame makes up for all steps that were due, each with its own tick. */
    render(_gl: WebGL2RenderingContext, tick: number): void {
        const { speed, interval, startOffset = 0 } = this.part;
        this.needCleanUp = MapPreferences.mineffect || this.isOver(tick);
        while (!this.needCleanUp && this.nextSpawnTick <= tick) {
            // The distance follows from the step's tick, not the frame's, so the spacing doesn't
            // depend on the frame rate. With the defaults, steps are 17 * 24 / 1000 = 0.408 cells
            // apart.
            const distance = startOffset + ((this.nextSpawnTick - this.startTick) * (speed || DEFAULT_SPEED)) / 1000;
            this.needCleanUp = distance > this.limit;
            if (!this.needCleanUp) this.spawnAt(distance, this.nextSpawnTick);
            // Each step advances by at least 1 ms, or a negative interval would keep the loop from
            // ending.
            this.nextSpawnTick += Math.max(interval || DEFAULT_INTERVAL_MS, 1);
        }
    }

    private spawnAt(distance: number, tick: number): void {
        const { spread = 0 } = this.part;
        for (const [dx, dy] of this.directions) {
            const angle = drawBetween(0, 2 * Math.PI);
            const radius = typeof spread === 'number' ? drawBetween(0, spread) : drawBetween(...spread);
            const x = this.source[0] + dx * distance + Math.cos(angle) * radius;
            const y = this.source[1] + dy * distance + Math.sin(angle) * radius;
            // The height is read at the scattered point, so the parts follow the ground.
            this.spawnDefinitions([x, y, WalkGrid.getCellHeight(x, y)], tick);
        }
    }

    private spawnDefinitions(position: EffectPosition, startTick: number): void {
        const { effectId, ownerAID, ownerEntity, otherAID, otherEntity, otherPosition } = this.request;
        // In `placePart` this `position` takes precedence over the owner's, so the parts appear on
        // the trail although they keep their owner.
        const Init = { effectId, ownerAID, ownerEntity, otherAID, otherEntity, otherPosition, position, startTick };
        const Inst = { effectID: effectId, duplicateID: 0, startTick };
        for (const effect of this.part.spawn ?? []) EffectManager.spamEffect({ effect, Inst, Init });
    }
}
