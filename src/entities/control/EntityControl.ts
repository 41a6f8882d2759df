import { KeyState } from '../../core/input/KeyState';
import { MouseState } from '../../core/input/MouseState';
import { Session } from '../../core/state/Session';
import { PACKET } from '../../network/packets/PACKET';
import { createRequest, sendRequest } from '../../network/sendRequest';
import { party } from '../../player/company/party';
import { ControlsPreferences } from '../../preferences/ControlsPreferences';
import { Camera } from '../../renderer/camera/Camera';
import { Cursor } from '../../renderer/cursor/Cursor';
import { WalkGrid } from '../../renderer/map/grid/WalkGrid';
import type { Entity } from '../Entity';
import { EntityLinks } from '../EntityLinks';
import { EntityManager } from '../EntityManager';
import { ObjectTypes } from '../entityTypes';
import { getPlayer } from '../getPlayer';
import { findPathTo } from '../motion/findPathTo';
import { MAX_WALK_CELLS } from '../motion/WalkState';
import { enterRoom } from './enterRoom';
import { facePlayerTo, lockOn } from './lockOn';
import { requestAfterWalk } from './requestAfterWalk';
import { sendPickUp } from './sendPickUp';

/** The distance in cells from which an item can be picked up without a walk. */
const PICKUP_RANGE = 2;
/** Frames of the picking cursor. */
const OPEN_HAND = 0;
const CLOSED_HAND = 2;
const TALK_TO = 1;

const LOCKABLE: ReadonlySet<number> = new Set([
    ObjectTypes.TYPE_PC,
    ObjectTypes.TYPE_ELEM,
    ObjectTypes.TYPE_HOM,
    ObjectTypes.TYPE_MOB,
    ObjectTypes.TYPE_UNIT,
    ObjectTypes.TYPE_NPC_ABR,
    ObjectTypes.TYPE_NPC_BIONIC,
]);

const path = new Int16Array(MAX_WALK_CELLS * 2);

const isDialogOpen = () => EntityLinks.isDialogOpen?.() ?? false;

function setCursorUnlessRotating(action: number): void {
    if (!Camera.action.active) Cursor.setType(action);
}

/**
 * Finds the cell from which a warp is entered: the last free cell on the way to it, or the warp's own cell for a player
 * who already stands there.
 */
function findWarpCell(player: Entity, warp: Entity): [x: number, y: number] {
    const cells = findPathTo(warp, player, 1, path);
    for (let cell = cells - 1; cell > 0; cell--) {
        const x = path[cell * 2];
        const y = path[cell * 2 + 1];
        if (WalkGrid.isWalkable(x, y)) return [x, y];
    }
    return [Math.trunc(warp.position[0]), Math.trunc(warp.position[1])];
}

/** Handles the pointer over an entity: cursor, label, clicks and the lock on a target. */
export class EntityControl {
    private readonly entity: Entity;

    constructor(entity: Entity) {
        this.entity = entity;
    }

    onMouseOver(): void {
        const { display, objecttype, GID } = this.entity;
        this.showCursor();
        if (objecttype === ObjectTypes.TYPE_WARP) return;
        if (display.load === display.TYPE.COMPLETE) display.add();
        // The server doesn't know a hunter's animal, so its name can't be requested.
        if (display.load !== display.TYPE.NONE || typeof GID !== 'number') return;
        display.load = display.TYPE.LOADING;
        sendRequest(PACKET.CZ.REQNAME, { AID: GID });
    }

    onMouseOut(): void {
        Cursor.setType(Camera.action.active ? Cursor.ACTION.ROTATE : Cursor.ACTION.DEFAULT);
        if (EntityManager.getFocusEntity() !== this.entity) this.entity.display.remove();
    }

    /** Whether the click was handled, so that the player does not walk. */
    onMouseDown(): boolean {
        switch (this.entity.objecttype) {
            case ObjectTypes.TYPE_ITEM:
                this.pickUp();
                return true;
            case ObjectTypes.TYPE_NPC:
            case ObjectTypes.TYPE_NPC2:
                this.talk();
                return true;
            case ObjectTypes.TYPE_WARP:
                this.walkIntoWarp();
                return true;
            case ObjectTypes.TYPE_PC:
                if (Session.captchaGetIdOnEntityClick) this.suspect();
                else this.onFocus();
                return true;
            default:
                return false;
        }
    }

    onMouseUp(): void {}

    /** Locks on to the entity; whether the click was handled. */
    onFocus(): boolean {
        switch (this.entity.objecttype) {
            case ObjectTypes.TYPE_PC:
            case ObjectTypes.TYPE_ELEM:
            case ObjectTypes.TYPE_HOM:
                if (!this.isTarget()) {
                    setCursorUnlessRotating(Cursor.ACTION.DEFAULT);
                    if (!Session.TouchTargeting && !Session.autoFollow) return false;
                }
                break;
            case ObjectTypes.TYPE_MOB:
            case ObjectTypes.TYPE_UNIT:
            case ObjectTypes.TYPE_NPC_ABR:
            case ObjectTypes.TYPE_NPC_BIONIC:
                break;
            default:
                return false;
        }
        lockOn(this.entity);
        return true;
    }

    onFocusEnd(): void {
        const { objecttype, display, attachments } = this.entity;
        if (LOCKABLE.has(objecttype) && EntityManager.getFocusEntity()) sendRequest(PACKET.CZ.CANCEL_LOCKON);
        display.remove();
        attachments.remove('lockon');
    }

    onRoomEnter(): void {
        enterRoom(this.entity.room);
    }

    onContextMenu(): false {
        EntityLinks.openEntityMenu?.(this.entity);
        return false;
    }

    canAttackEntity(): boolean {
        const { entity } = this;
        const player = getPlayer();
        if (!player || entity === player) return false;
        if (Session.mapState.isPVP) {
            return !party.has(entity.display.name);
        }
        return Session.mapState.isGVG && (entity.GUID === 0 || (player.GUID > 0 && entity.GUID !== player.GUID));
    }

    /**
     * Whether a click attacks the entity: the map's rules allow it, or the player forces it with Shift or `/noshift`.
     */
    private isTarget(): boolean {
        const insists = KeyState.SHIFT || ControlsPreferences.noshift;
        return (insists && this.entity !== getPlayer()) || this.canAttackEntity();
    }

    private showCursor(): void {
        const { DEFAULT, ATTACK, TALK, WARP, PICK } = Cursor.ACTION;
        switch (this.entity.objecttype) {
            case ObjectTypes.TYPE_PET:
                setCursorUnlessRotating(DEFAULT);
                break;
            case ObjectTypes.TYPE_PC:
            case ObjectTypes.TYPE_ELEM:
            case ObjectTypes.TYPE_HOM:
            case ObjectTypes.TYPE_MERC:
                setCursorUnlessRotating(this.isTarget() ? ATTACK : DEFAULT);
                break;
            case ObjectTypes.TYPE_MOB:
            case ObjectTypes.TYPE_UNIT:
            case ObjectTypes.TYPE_NPC_ABR:
            case ObjectTypes.TYPE_NPC_BIONIC:
                Cursor.setType(ATTACK);
                break;
            case ObjectTypes.TYPE_NPC:
            case ObjectTypes.TYPE_NPC2:
                if (!isDialogOpen()) Cursor.setType(TALK, true);
                break;
            case ObjectTypes.TYPE_WARP:
                Cursor.setType(WARP);
                break;
            case ObjectTypes.TYPE_ITEM:
                Cursor.setType(PICK, true, OPEN_HAND);
                break;
        }
    }

    private pickUp(): void {
        const { position, GID } = this.entity;
        const player = getPlayer();
        if (!player) return;
        Cursor.setType(Cursor.ACTION.PICK, true, CLOSED_HAND);
        player.lookTo(position[0], position[1]);
        const request = createRequest(PACKET.CZ.ITEM_PICKUP, { ITAID: Number(GID) });
        if (player.distance(player, this.entity) <= PICKUP_RANGE) {
            sendPickUp(request);
            return;
        }
        const { x, y } = MouseState.world;
        const isOnMap = x >= 0 && y >= 0;
        requestAfterWalk(request, isOnMap ? [x, y] : [Math.trunc(position[0]), Math.trunc(position[1])]);
    }

    private talk(): void {
        if (isDialogOpen()) return;
        sendRequest(PACKET.CZ.CONTACTNPC, { NAID: Number(this.entity.GID), type: TALK_TO });
        facePlayerTo(this.entity);
        Cursor.setType(Cursor.ACTION.DEFAULT);
    }

    private walkIntoWarp(): void {
        const player = getPlayer();
        if (player) sendRequest(PACKET.CZ.REQUEST_MOVE, { dest: findWarpCell(player, this.entity) });
    }

    /** Lets a game master choose this player for a captcha test. */
    private suspect(): void {
        EntityLinks.captchaSelector?.addPlayer(Number(this.entity.GID));
    }
}
