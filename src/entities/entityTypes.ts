import type { vec3 } from 'gl-matrix';

/** The kinds of entities. The map server uses the numbers from 0 up; the negative ones exist only in the client. */
export const ObjectTypes = {
    TYPE_WUG: -7,
    TYPE_FALCON: -6,
    /** An invisible entity that carries an effect at a place on the map. These are drawn in a pass of their own. */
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
    /** False shows only the picture `frame`, without any motion. True when absent. */
    play?: boolean;
    /** How many milliseconds each frame is shown, instead of the time that the sprite's file gives. */
    speed?: number | false;
    /** How many frames are played, instead of all that the sprite's file has for the action. */
    length?: number | false;
    /**
     * The action that follows when this one has played to its end. With `play: false` this one has no end, and the next
     * one begins after its own `delay`.
     */
    next?: ActionRecord | false;
    /** Milliseconds until the action begins. From 1,000,000,000 on, it is the game time at which the action begins. */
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
    /** Game time in milliseconds after which the action in `save` begins. */
    delay: number;
    /** An action that is waiting to be played. */
    save: ActionRecord | false;
    cause: PoseCause | undefined;
}

/** What a sprite file of an entity shows. This decides which frame is drawn, and how far it is shifted. */
export type LayerKind =
    'shadow' | 'cartshadow' | 'cart' | 'robe' | 'body' | 'head' | 'weapon' | 'weapon_trail' | 'shield';

export interface SpriteFileRecord {
    spr: string | null;
    act: string | null;
    pal: string | null;
    /** Scale of every layer of the file. */
    size: number;
    /** Whether the sprite is loaded in true colour, also when it has left the cache and is loaded again. */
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
