import type { vec3 } from 'gl-matrix';

/** The kinds of entities. The map server uses the numbers from 0 up; the negative ones exist only in the client. */
export const ObjectTypes = {
    TYPE_WUG: -7,
    TYPE_FALCON: -6,
    /** An invisible entity that only carries attachments. It is drawn in a pass of its own. */
    TYPE_EFFECT: -5,
    /** The type of an entity whose job has not been set yet. Its first job decides the type. */
    TYPE_UNKNOWN: -4,
    TYPE_UNIT: -3,
    TYPE_TRAP: -2,
    TYPE_WARP: -1,
    TYPE_PC: 0,
    TYPE_DISGUISED: 1,
    TYPE_ITEM: 2,
    TYPE_SKILL: 3,
    TYPE_CHAT: 4,
    TYPE_MOB: 5,
    TYPE_NPC: 6,
    TYPE_PET: 7,
    TYPE_HOM: 8,
    TYPE_MERC: 9,
    TYPE_ELEM: 10,
    TYPE_ITEM2: 11,
    TYPE_NPC2: 12,
    TYPE_NPC_ABR: 13,
    TYPE_NPC_BIONIC: 14,
} as const;

/** Why an entity leaves, as the map server says it. */
export const VanishReasons = {
    OUTOFSIGHT: 0,
    DEAD: 1,
    EXIT: 2,
    TELEPORT: 3,
    TRICKDEAD: 4,
} as const;

/** A number from the server; text for a player's falcon and wolf, such as "150000_FALCON". */
export type EntityId = number | string;

/** A class number; text for a player's falcon and wolf, such as "11_FALCON". */
export type JobId = number | string;

/** Cell x, cell y (both fractional while walking) and height. Changed in place: effects hold the same record. */
export type EntityPosition = vec3;

export interface ScreenRectangle {
    x1: number;
    y1: number;
    x2: number;
    y2: number;
}

/** The number of each action of one entity; -1 where it has none. */
export interface ActionTable {
    IDLE: number;
    /** -2 stands for one of three attack actions. The weapon decides which. */
    ATTACK: number;
    WALK: number;
    SIT: number;
    PICKUP: number;
    READYFIGHT: number;
    FREEZE: number;
    HURT: number;
    DIE: number;
    FREEZE2: number;
    ATTACK1: number;
    ATTACK2: number;
    ATTACK3: number;
    SKILL: number;
    ACTION: number;
    SPECIAL: number;
    PERF1: number;
    PERF2: number;
    PERF3: number;
}

/** The event that ends a pose: the end of a cast, of a leap, or of the status with this id. */
export type PoseCause = 'cast' | 'leap' | number;

/** An action for `setAction` to play. */
export interface ActionRecord {
    /** A value of the entity's `ACTION`; IDLE without one. */
    action?: number;
    /** The frame that the action starts from. */
    frame?: number;
    repeat?: boolean;
    /** False freezes the action on `frame`. True when absent. */
    play?: boolean;
    /** Milliseconds a frame, in place of the file's. */
    speed?: number | false;
    /** Number of frames, in place of the file's. */
    length?: number | false;
    /**
     * The action that follows when this one has played to its end. After a frozen one, it follows when its own delay is
     * over.
     */
    next?: ActionRecord | false;
    /** The delay in milliseconds. A value of 1,000,000,000 or more is the game time at which to begin instead. */
    delay?: number;
    /** What has caused the pose. `EntityPose.end` with the same cause ends it, unless another action has come since. */
    cause?: PoseCause;
}

export interface AnimationState {
    /** Game time in milliseconds at which the action started. */
    tick: number;
    frame: number;
    repeat: boolean;
    play: boolean;
    speed: number | false;
    length: number | false;
    next: ActionRecord | false;
    /** Game time from which `save` is due. */
    delay: number;
    save: ActionRecord | false;
    cause: PoseCause | undefined;
}

/** The drawn files of an entity; they choose frames and offsets. */
export type LayerKind =
    'shadow' | 'cartshadow' | 'cart' | 'robe' | 'body' | 'head' | 'weapon' | 'weapon_trail' | 'shield';

export interface SpriteFileRecord {
    spr: string | null;
    act: string | null;
    pal: string | null;
    /** Scale of every layer of the file. */
    size: number;
    /** The sprite is loaded in true colour, and must come back like that when it has left the cache. */
    toRgba: boolean;
}

export interface EntityViewFiles {
    body: SpriteFileRecord;
    head: SpriteFileRecord;
    weapon: SpriteFileRecord;
    weapon_trail: SpriteFileRecord;
    shield: SpriteFileRecord;
    accessory: SpriteFileRecord;
    accessory2: SpriteFileRecord;
    accessory3: SpriteFileRecord;
    robe: SpriteFileRecord;
    shadow: SpriteFileRecord;
    /** One file for each kind of cart. */
    cart: SpriteFileRecord[];
    cart_shadow: SpriteFileRecord;
}
