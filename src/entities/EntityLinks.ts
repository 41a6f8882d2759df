import type { ReadonlyMat4 } from 'gl-matrix';
import type { Fog } from '../renderer/sprites/SpriteView';
import type { Entity } from './Entity';
import type { EntityPosition } from './entityTypes';

/** The animation of an STR file that an entity carries. */
export interface StrAnimation {
    ownerEntity: unknown;
    ownerDirection: number;
    position: ArrayLike<number>;
    /** Whether the animation plays again whenever it ends. */
    persistent: boolean;
    /** The offset in pixels. */
    xOffset: number;
    yOffset: number;
    readonly needCleanUp: boolean;
    render(gl: WebGL2RenderingContext, tick: number): void;
}

/** The class that plays STR files. */
export interface StrAnimationClass {
    new (filename: string, position: EntityPosition, startTick: number, texturePath: string): StrAnimation;
    readonly ready: boolean;
    init(gl: WebGL2RenderingContext): void;
    beforeRender(
        gl: WebGL2RenderingContext,
        modelView: ReadonlyMat4,
        projection: ReadonlyMat4,
        fog: Fog,
        tick: number,
    ): void;
    afterRender(gl: WebGL2RenderingContext): void;
}

/** Functions of higher floors that entities call. The launcher fills them in. */
export interface EntityLinks {
    /** Whether an NPC's text box is on the screen. */
    isDialogOpen?(): boolean;
    openEntityMenu?(entity: Entity): void;
    captchaSelector?: { addPlayer(AID: number): void };
    strAnimationEffect?: StrAnimationClass;
}

export const EntityLinks: EntityLinks = {};
