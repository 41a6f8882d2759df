import type { ReadonlyMat4 } from 'gl-matrix';
import type { Fog } from '../renderer/sprites/SpriteView';
import type { Entity } from './Entity';
import type { EntityId, EntityPosition, ScreenRectangle } from './entityTypes';

export interface ModelInstance {
    readonly path: string;
    /** Null until it has been drawn. */
    readonly screenRect: ScreenRectangle | null;
}

/** The animation of an STR file that an entity carries. */
export interface StrAnimation {
    ownerEntity: unknown;
    ownerDirection: number;
    position: EntityPosition;
    /** Plays again whenever it ends. */
    persistent: boolean;
    /** Pixels. */
    xOffset: number;
    yOffset: number;
    readonly needCleanUp: boolean;
    render(gl: WebGL2RenderingContext, tick: number): void;
}

/** What all STR animations are drawn with. */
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

/** The modules of later subsystems that entities call; each puts itself here. */
export interface EntityLinks {
    openEntityMenu?(entity: Entity): void;
    gr2ModelRenderer?: {
        isSupported(path: string): boolean;
        isMissing(path: string): boolean;
        attach(entity: Entity): ModelInstance;
        detach(instance: ModelInstance): void;
    };
    partyFriends?: { isGroupMember(name: string): boolean; onOpenChat1to1?(name: string): void };
    partyEngine?: { onRequestInvitation(AID: EntityId, name: string): void };
    friendsEngine?: { isFriend(name: string): boolean; addFriend(name: string): void };
    guildEngine?: {
        requestPlayerInvitation(AID: EntityId): void;
        requestAlliance(AID: EntityId): void;
        requestHostility(AID: EntityId): void;
    };
    strAnimationEffect?: StrAnimationClass;
}

export const EntityLinks: EntityLinks = {};
