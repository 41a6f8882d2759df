import { Client } from '../core/files/Client';
import { Session } from '../core/state/Session';
import type { Entity } from './Entity';
import { EntityManager } from './EntityManager';
import { type EntityId, type JobId, ObjectTypes, type SpriteFileRecord } from './entityTypes';
import { initEntityAction } from './motion/initEntityAction';
import { placeOnGround } from './motion/placeOnGround';
import { findTypeStyle } from './overlays/EntityDisplay';

/** The entity's direction for each of the map server's, which count anticlockwise from north. */
const DIRECTIONS = [4, 3, 2, 1, 0, 7, 6, 5];
const WARP_JOB = 45;
/** If an entity is further than this number of cells from the start of its new walk, it is moved there at once. */
const MAX_OFFSET = 16;
const DEAD = 1;
const SITTING = 2;

/** The types that the player's own entity can have: a player's, or that of a shape it has taken. */
const CHARACTER_TYPES: readonly number[] = [ObjectTypes.TYPE_PC, ObjectTypes.TYPE_DISGUISED, ObjectTypes.TYPE_MOB];

/** The values that `Entity.set` takes from a packet; it ignores all other keys. */
export interface EntityRecord {
    objecttype?: number;
    GID?: EntityId;
    AID?: number;
    sex?: number;
    job?: JobId;
    /** Cell x, cell y and the map server's direction. */
    PosDir?: ArrayLike<number>;
    /** Cells from and to: x, y, x, y. */
    MoveData?: ArrayLike<number>;
    moveStartTime?: number;
    moveEndTime?: number;
    moveServerEndTime?: number;
    /** 0 stands, 1 dead, 2 sits. */
    state?: number;
    action?: number;
    actStartTime?: number;
    /** Milliseconds a cell. */
    speed?: number;
    name?: string;
    position?: ArrayLike<number>;
    direction?: number;
    headDir?: number;
    head?: number;
    headpalette?: number;
    bodypalette?: number;
    weapon?: number;
    shield?: number;
    accessory?: number;
    accessory2?: number;
    accessory3?: number;
    robe?: number;
    Robe?: number;
    costume?: number;
    bodyState?: number;
    healthState?: number;
    effectState?: number;
    virtue?: number;
    level?: number;
    clevel?: number;
    joblevel?: number;
    GUID?: number;
    GEmblemVer?: number;
    clanId?: number;
    honor?: number;
    isPKModeON?: number;
    attack_range?: number;
    attack_speed?: number;
    hasCart?: boolean;
    CartNum?: number;
    money?: number;
    weight?: number;
    max_weight?: number;
    hideShadow?: boolean;
    creatorGID?: EntityId;
}

/** The fields that take a record's value as it is, some through their accessors. */
const COPIED_FIELDS: ReadonlySet<string> = new Set<keyof Entity>([
    'GID',
    'AID',
    'direction',
    'headDir',
    'costume',
    'clevel',
    'joblevel',
    'GUID',
    'GEmblemVer',
    'clanId',
    'honor',
    'isPKModeON',
    'attack_range',
    'attack_speed',
    'amotionTick',
    'isAdmin',
    'hasCart',
    'CartNum',
    'lastSKID',
    'lastSkLvl',
    'targetGID',
    'isOverWeight',
    'money',
    'weight',
    'max_weight',
    'intravision',
    'call_flag',
    'hideShadow',
    'creatorGID',
    'healthState',
    'effectState',
    'virtue',
    'head',
    'headpalette',
    'bodypalette',
    'weapon',
    'shield',
    'accessory',
    'accessory2',
    'accessory3',
    'robe',
]);

export const toEntityDirection = (serverDirection: number): number => DIRECTIONS[(serverDirection + 8) % 8];

function startWalk(
    entity: Entity,
    [fromX, fromY, toX, toY]: ArrayLike<number> & Iterable<number>,
    record: EntityRecord,
) {
    const [x, y] = entity.position;
    const isPlaced = x !== 0 || y !== 0;
    if (!isPlaced || Math.hypot(x - fromX, y - fromY) > MAX_OFFSET) placeOnGround(entity, fromX, fromY);
    const endTime = record.moveServerEndTime || record.moveEndTime;
    entity.walkTo(fromX, fromY, toX, toY, undefined, record.moveStartTime, endTime);
}

function cacheShadow({ spr, act }: SpriteFileRecord): void {
    if (spr) Client.loadFile(spr, undefined, undefined, { to_rgba: true });
    if (act) Client.loadFile(act);
}

function rename(entity: Entity, name: string): void {
    const { display } = entity;
    display.name = name;
    if (!name) display.load = display.TYPE.NONE;
    display.updateWhenShown(findTypeStyle(entity.objecttype));
}

/** Keys that need more than copying a field; `sex` and `job` are applied before all others. */
const APPLY_KEY: {
    readonly [Key in keyof EntityRecord]?: (entity: Entity, value: never, record: EntityRecord) => void;
} = {
    objecttype(entity, type: number, { job }) {
        const objecttype = job === WARP_JOB ? ObjectTypes.TYPE_WARP : type;
        // The player's entity is kept for the next map. If a record with its id made it an item, it could never walk
        // again; as somebody's pet, it could never sit down.
        if (entity === Session.Entity && !CHARACTER_TYPES.includes(objecttype)) return;
        const { animation } = entity;
        entity.objecttype = objecttype;
        initEntityAction(entity);
        if (entity.pose.isStill()) entity.animation = animation;
    },
    PosDir(entity, [x, y, direction]: number[]) {
        entity.direction = toEntityDirection(direction);
        placeOnGround(entity, x, y);
    },
    position(entity, [x, y, height]: number[]) {
        entity.position[0] = x;
        entity.position[1] = y;
        entity.position[2] = height;
    },
    state(entity, state: number) {
        const { SIT, IDLE } = entity.ACTION;
        if (state === DEAD) entity.pose.fall();
        else entity.setAction({ action: state === SITTING ? SIT : IDLE, repeat: true });
    },
    action(entity, action: number) {
        if (action === entity.ACTION.DIE) entity.pose.fall();
        else entity.setAction({ action, repeat: action !== 1 });
    },
    actStartTime(entity, tick: number) {
        entity.animation.tick = tick;
    },
    speed(entity, msPerCell: number) {
        entity.walk.speed = msPerCell;
    },
    moveStartTime(entity, tick: number) {
        entity.walk.serverStartTime = tick;
    },
    name: rename,
    MoveData: startWalk,
    Robe(entity, view: number) {
        entity.robe = view;
    },
    level(entity, level: number) {
        entity.clevel = level;
    },
};

/** Applies the transformations that the server has reported before the entity came into view. */
function takePendingTransformation(entity: Entity, id: EntityId | undefined): void {
    const pending = id ? EntityManager.pendingTransformations.get(id) : undefined;
    if (!id || !pending) return;
    EntityManager.pendingTransformations.delete(id);
    entity.view.expectTransforms(pending);
}

/** Sets the entity's job. During a transformation, the body stays, and the job shows afterwards. */
function applyJob(entity: Entity, job = entity._job): void {
    entity.view.changeJobBeneath(job);
    entity.job = job;
}

/** Fills or updates an entity. The looks depend on sex and job, so those come first; then the keys in their order. */
export function applyEntityRecord(entity: Entity, record: EntityRecord): void {
    const { bodyState = entity.bodyState } = record;
    entity.direction = 4;
    // An entity that thaws must play the action of this record, so its state is set first. An entity that freezes must
    // first be moved to its place, so its state is set last.
    if (entity.pose.isStill()) entity.bodyState = bodyState;
    entity.pose.rise();
    entity.setAction({ action: entity.ACTION.IDLE, repeat: true });
    cacheShadow(entity.files.shadow);
    if (Session.AdminList.some((id) => id === record.GID)) entity.isAdmin = true;
    entity.sex = record.sex ?? entity.sex;
    takePendingTransformation(entity, record.GID);
    applyJob(entity, record.job);

    for (const [key, value] of Object.entries(record)) {
        const apply = APPLY_KEY[key as keyof EntityRecord];
        if (value === undefined) continue;
        if (apply) apply(entity, value as never, record);
        else if (COPIED_FIELDS.has(key)) Reflect.set(entity, key, value);
    }
    entity.bodyState = bodyState;

    const { life } = entity;
    if (life.hp > -1 && life.hp_max > -1) {
        life.update();
        life.display = true;
    }
}
