/*
 * Drops swaying leaves around the player, in one of two looks that the request's effect id
 * decides. Each frame, render checks the time left, adds at most one leaf, and hands the list to
 * retain with drawLeaf, which moves and draws a leaf or reports it gone. A leaf keeps its own
 * position, speed and sway angles between frames, while the sprite and the current tick are shared
 * by the whole instance.
 */
import { Session } from '../../../core/state/Session';
import { EffectIds } from '../../../db/tables/skills/EffectIds';
import { SpriteRenderer } from '../../sprites/SpriteRenderer';
import { WalkGrid } from '../grid/WalkGrid';
import { type ParticleLife, ParticleSprite } from './ParticleSprite';
import { retain } from './retain';
import { scatter } from './scatter';
import { WeatherInstance, type WeatherRequest } from './WeatherInstance';
import { WeatherKind } from './WeatherKind';
import { weatherStage } from './weatherStage';

const FOLDER = 'data/sprite/\u00c0\u00cc\u00c6\u00d1\u00c6\u00ae/';
/**
 * With a life of 15,000 ms, this keeps no more than about 100 leaves in the air.
 */
const BETWEEN_LEAVES_MS = 150;
const LIFE: ParticleLife = { lifeMs: 15_000, fadeInMs: 500, fadeOutMs: 3000 };
/** No new leaves appear during this time before the end. */
const LAST_EMISSION_MS = 4000;
/**
 * The time from a stop to the end. It is longer than a leaf's life, so leaves that are already in
 * the air can fade out before the instance is dropped.
 */
const STOP_MS = 25_000;
/** The distance from the player within which leaves fall. All lengths here are in cells. */
const SPREAD = 70;
/** A leaf's speed is the distance that it moves in this time. */
const SPEED_UNIT_MS = 25;
const DEGREE = Math.PI / 180;

interface LeafKind {
    readonly sprite: string;
    readonly alpha: number;
    readonly swayX: number;
    readonly swayY: number;
    readonly slowest: number;
    readonly fastest: number;
}

const MAPLE: LeafKind = {
    sprite: `${FOLDER}\u00b4\u00dc\u00c7\u00b3`,
    alpha: 1,
    swayX: 0.12,
    swayY: 0.15,
    slowest: 0.03,
    fastest: 0.09,
};
const CHERRY_BLOSSOM: LeafKind = {
    sprite: `${FOLDER}sakura01`,
    alpha: 0.5,
    swayX: 0.24,
    swayY: 0.3,
    slowest: 0.1,
    fastest: 0.2,
};

/** A leaf's swaying along one axis: the current and the next angle in degrees. */
interface Sway {
    angle: number;
    target: number;
}

interface Leaf {
    readonly spawnTick: number;
    readonly position: [x: number, y: number, z: number];
    readonly size: number;
    readonly speed: number;
    readonly swayX: Sway;
    readonly swayY: Sway;
    lastTick: number;
}

/**
 * The id may be a string, so it is converted before the comparison. Any id other than that of
 * maple leaves gives cherry blossoms.
 */
const isMapleRequest = ({ Inst }: WeatherRequest) => Number(Inst.effectID) === EffectIds.EF_MAPLE;
const createSway = (): Sway => ({ angle: Math.random() * 360, target: Math.random() * 360 });

/** Turns a leaf towards the target angle, and chooses a new target when it is reached. */
function swing(sway: Sway): void {
    if (sway.target > sway.angle) {
        sway.angle = Math.min(sway.angle + 3, 359);
        // The new target lies between 0 and the current angle, so the leaf turns back. An angle
        // that passes 101 and reaches 103 gets a target below 103.
        if (sway.angle > sway.target) sway.target = Math.random() * sway.angle;
    } else {
        sway.angle = Math.max(sway.angle - 2, 0);
        // From an angle of 60, the new target lies between 299 and 359, so the leaf turns back.
        // From 300 it can be as low as 59, and then the angle goes on falling.
        if (sway.angle <= sway.target) sway.target = 359 - Math.random() * sway.angle;
    }
}

class FallingLeaves extends WeatherInstance {
    private readonly isMaple: boolean;
    private readonly kind: LeafKind;
    private readonly leaves: Leaf[] = [];
    private readonly sprite: ParticleSprite;
    private tick = 0;

    constructor(request: WeatherRequest, startTick: number) {
        super(request, startTick);
        this.isMaple = isMapleRequest(request);
        this.kind = this.isMaple ? MAPLE : CHERRY_BLOSSOM;
        this.sprite = new ParticleSprite(this.kind.sprite, LIFE);
    }

    /**
     * The look is fixed in the constructor, so a request for the other one makes WeatherKind free
     * this instance with its leaves and create a new one.
     */
    override suits(request: WeatherRequest): boolean {
        return this.isMaple === isMapleRequest(request);
    }

    render(_gl: WebGL2RenderingContext, tick: number): void {
        if (!Session.Entity || !this.sprite.load()) return;
        const remaining = this.getRemaining(tick);
        if (remaining <= 0) {
            this.needCleanUp = true;
            return;
        }
        this.tick = tick;
        if (remaining > LAST_EMISSION_MS && tick - this.lastEmitTick >= BETWEEN_LEAVES_MS) {
            // The emission time below moves on even while no leaf is created. After a long pause,
            // a single leaf appears rather than a burst.
            if (!this.isStopping) this.spawnLeaf(tick);
            this.lastEmitTick = tick;
        }
        retain(this.leaves, this.drawLeaf);
    }

    free(): void {
        this.leaves.length = 0;
    }

    private spawnLeaf(tick: number): void {
        const player = Session.Entity?.position;
        if (!player) return;
        const { slowest, fastest } = this.kind;
        const [x, y] = scatter(player, SPREAD);
        this.leaves.push({
            spawnTick: tick,
            position: [x, y, WalkGrid.getCellHeight(x, y) + 32 + Math.random() * 10],
            size: 0.5 + Math.random() * 0.3,
            speed: slowest + Math.random() * (fastest - slowest),
            swayX: createSway(),
            swayY: createSway(),
            lastTick: tick,
        });
    }

    /** Moves and draws a leaf. Returns false when it is gone. */
    private readonly drawLeaf = (leaf: Leaf): boolean => {
        const age = this.tick - leaf.spawnTick;
        if (age >= LIFE.lifeMs) return false;
        this.move(leaf);
        SpriteRenderer.position.set(leaf.position);
        this.sprite.draw(age, leaf.size, this.kind.alpha);
        return true;
    };

    private move(leaf: Leaf): void {
        const { position, swayX, swayY, speed } = leaf;
        // The distance follows the elapsed time: a frame of 50 ms is 2 steps, in which a maple
        // leaf with a speed of 0.05 falls 0.1 cells.
        const steps = (this.tick - leaf.lastTick) / SPEED_UNIT_MS;
        leaf.lastTick = this.tick;
        swing(swayX);
        swing(swayY);
        position[0] += this.kind.swayX * Math.sin(swayX.angle * DEGREE) * 0.1 * steps;
        position[1] += this.kind.swayY * Math.sin(swayY.angle * DEGREE) * 0.1 * steps;
        position[2] -= speed * steps;
    }
}

/** Falling maple leaves or cherry blossoms. */
export const LeavesWeather = new WeatherKind(FallingLeaves, STOP_MS, () => weatherStage);
