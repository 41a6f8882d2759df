import { mat4 } from 'gl-matrix';
import type { Entity } from '../Entity';
import type { ScreenRectangle } from '../entityTypes';
import { Actor, REST_POSE } from './Actor';
import { EmblemTexture } from './EmblemTexture';
import type { ActionName } from './modelCatalogue';
import { buildWorldMatrix } from './placeModel';
import type { SharedModel } from './SharedModel';

function actionNameOf({ action, ACTION }: Entity): ActionName {
    switch (action) {
        case ACTION.DIE:
            return 'dead';
        case ACTION.HURT:
            return 'damage';
        case ACTION.ATTACK:
        case ACTION.ATTACK1:
        case ACTION.ATTACK2:
        case ACTION.ATTACK3:
            return 'attack';
        case ACTION.WALK:
            return 'move';
        default:
            return 'stand';
    }
}

/** A model at one place of the map: the body of an entity, or one that a tool has put there. */
export class ModelInstance {
    readonly model: SharedModel;
    readonly path: string;
    readonly actor: Actor;
    readonly emblem = new EmblemTexture();
    entity: Entity | null = null;
    /** Cell x, cell y and height. */
    readonly pos: number[];
    dir: number;
    /** The model's rectangle on the screen, used to pick it; null while it is not drawn. */
    screenRect: ScreenRectangle | null = null;
    /** The object that `screenRect` refers to, kept so that no frame allocates one. */
    readonly ownRect: ScreenRectangle = { x1: 0, y1: 0, x2: 0, y2: 0 };

    private readonly world = mat4.create();
    private worldBuilt = false;
    private lastAction: ActionName | undefined;
    private lastTick = 0;

    constructor(model: SharedModel, pos: number[], dir: number, standbyIdx: number) {
        this.model = model;
        this.path = model.path;
        this.pos = pos;
        this.dir = dir;
        this.actor = new Actor(standbyIdx);
    }

    /** Takes over the entity's place and action. */
    follow(entity: Entity, tick: number): void {
        const { pos } = this;
        const { position, direction, animation } = entity;
        if (pos[0] !== position[0] || pos[1] !== position[1] || pos[2] !== position[2] || this.dir !== direction) {
            for (let i = 0; i < 3; i++) pos[i] = position[i];
            this.dir = direction;
            this.worldBuilt = false;
        }
        if (this.actor.standbyIdx === REST_POSE) return;
        const name = actionNameOf(entity);
        this.model.loadBanks(name);
        if (name === this.lastAction && animation.tick === this.lastTick) return;
        this.actor.start(name, tick);
        this.lastAction = name;
        this.lastTick = animation.tick;
    }

    /** Places the model in the world. The model must be decoded before. */
    getWorldMatrix(): mat4 {
        if (!this.worldBuilt) buildWorldMatrix(this.world, this.model, this.dir, this.pos);
        this.worldBuilt = true;
        return this.world;
    }
}
