import { Session } from '../core/state/Session';
import { character } from '../player/status/character';
import type { Entity } from './Entity';
import {
    type ActionTable,
    type AnimationState,
    type EntityId,
    type EntityPosition,
    ObjectTypes,
    type ScreenRectangle,
} from './entityTypes';
import type { ModelInstance } from './gr2/ModelInstance';

/**
 * What is known of an entity: fields that the packets, the map and the player's actions set directly. State with rules
 * of its own belongs to one of the entity's parts.
 */
export class EntityFields {
    objecttype: number = ObjectTypes.TYPE_UNKNOWN;
    /** The id on the map; -1 once the entity is cleaned. For a player, it is the account's id. */
    GID: EntityId = 0;
    /** The second id in the unit packets. For a player, it is the character's id. */
    AID = 0;
    position: EntityPosition = new Float32Array(3);
    /** The direction that the body faces: 0 is south, then clockwise to 7. */
    direction = 0;
    /** The head against the body: 0 straight, 1 one direction higher, 2 one lower. */
    headDir = 0;
    /** The distance from the camera, and the body's place on the screen, when the entity was last drawn. */
    depth = 0;
    readonly boundingRect: ScreenRectangle = { x1: 0, y1: 0, x2: 0, y2: 0 };
    /** Whether the manager keeps the entity off the screen. */
    culled = false;
    /** Whether the first-person camera hides the entity, because it looks out of its eyes. */
    hideEntity = false;
    hideShadow = false;
    /** Path of a 3D model that stands in for the body, and its instance. */
    gr2: string | null = null;
    gr2Model: ModelInstance | null = null;
    /** Size of the sprites in width and height; 5 is normal. */
    xSize = 5;
    ySize = 5;

    ACTION!: ActionTable;
    animation!: AnimationState;
    action = 0;
    amotionTick = 0;
    attack_range = 0;
    attack_speed = 300;

    clevel = 0;
    joblevel = 0;
    /** The guild's id, and the version of its emblem. */
    GUID = 0;
    GEmblemVer = 0;
    clanId = 0;
    honor = 0;
    isPKModeON = 0;
    isAdmin = false;
    /** Rank of a monster: 1 is a boss, 2 an MVP. */
    mobtype = 0;
    /** For a skill unit: the id of the unit that cast it. */
    creatorGID: EntityId = 0;

    hasCart = false;
    CartNum = 0;
    /** The falcon and the wolf that follow this player. Each is an entity of its own. */
    falcon: Entity | null = null;
    wug: Entity | null = null;

    // Set for the player's own character only.
    lastSKID = 0;
    lastSkLvl = 0;
    targetGID: EntityId = 0;
    isOverWeight = false;
    /** Whether the character sees hidden units. */
    intravision = false;
    call_flag = 0;

    // Set for the character of a replay only.
    str = 0;
    agi = 0;
    vit = 0;
    int = 0;
    dex = 0;
    luk = 0;
    str_bonus = 0;
    agi_bonus = 0;
    vit_bonus = 0;
    int_bonus = 0;
    dex_bonus = 0;
    luk_bonus = 0;
    /** The effect state at the start of the recording. */
    option = 0;
    target: Entity | null = null;

    /**
     * When the removal of the entity began (in game time, 0 before that), and how long the entity stays from then on.
     */
    remove_tick = 0;
    remove_delay = 0;

    /** A hook for the end of each walk. */
    onWalkEnd: () => void = () => {};

    /** The body drawn in place of the job's: a mount or an outfit. */
    costume = 0;
    /** These statuses are 0 while they are off. */
    Camouflage = 0;
    Stealthfield = 0;
    Shadowform = 0;
    RollCounter = 0;
    isHallucinating = false;
    /** The spheres that a warlock has summoned, and whether they are shown. */
    Summon1 = 0;
    Summon2 = 0;
    Summon3 = 0;
    Summon4 = 0;
    Summon5 = 0;
    WarlockSpheres = false;

    // The player's money and weight stand in `character`. Everybody else has none.
    get money(): number {
        return this.isOwn() ? character.figures.zeny : 0;
    }
    set money(zeny: number) {
        if (this.isOwn()) character.update({ zeny });
    }

    get weight(): number {
        return this.isOwn() ? character.figures.weight.value : 0;
    }
    set weight(value: number) {
        if (this.isOwn()) character.update({ weight: { ...character.figures.weight, value } });
    }

    get max_weight(): number {
        return this.isOwn() ? character.figures.weight.max : 0;
    }
    set max_weight(max: number) {
        if (this.isOwn()) character.update({ weight: { ...character.figures.weight, max } });
    }

    private isOwn(): boolean {
        return Session.Entity === this;
    }
}
