import { MouseState } from '../core/input/MouseState';
import { Session } from '../core/state/Session';
import { Entity } from '../entities/Entity';
import { EntityManager } from '../entities/EntityManager';
import { type ActionRecord, ObjectTypes } from '../entities/entityTypes';
import { placeOnGround } from '../entities/motion/placeOnGround';
import { Camera } from '../renderer/camera/Camera';
import { WalkGrid } from '../renderer/map/grid/WalkGrid';
import { findStartCell } from './findStartCell';
import { findStickCell } from './findStickCell';
import { Joystick } from './Joystick';
import { stickStep } from './stickStep';

const MS_PER_CELL = 160;
const OPENING_ZOOM = 1.3;
const TURN_DEGREES = 45;

let player: Entity | undefined;
let isSeated = false;
/** The step that the stick requested last, in cells. */
let askedStep: readonly [dx: number, dy: number] = [0, 0];

const rest = ({ ACTION }: Entity): ActionRecord => ({
    action: isSeated ? ACTION.SIT : ACTION.IDLE,
    frame: 0,
    play: true,
    repeat: true,
});

function requestWalk(x: number, y: number): void {
    if (!player || isSeated || document.hidden || !WalkGrid.isWalkable(x, y)) return;
    const [fromX, fromY] = player.position;
    if (Math.round(fromX) === x && Math.round(fromY) === y) return;
    // `walkTo` gets the player's exact position, and not the rounded cell that a server would send. With the cell, it
    // would change the walk's speed to arrive together with the server, and the training field has none.
    player.walkTo(fromX, fromY, x, y);
}

function walkByStick(): void {
    askedStep = Joystick.isPushed() ? stickStep(Joystick.x, Joystick.y, Camera.angle[1]) : [0, 0];
    if (!player || !Joystick.isPushed()) return;
    const cell = findStickCell(player.position, askedStep, WalkGrid.isWalkable);
    if (cell) requestWalk(...cell);
}

/** The player on the training field, with functions for the controls. They do nothing before the player is there. */
export const TrainingField = {
    get player(): Entity | undefined {
        return player;
    },

    /** Puts the player on the map that has just loaded, and the camera behind it. */
    enter(): void {
        player = new Entity({ GID: 1, objecttype: ObjectTypes.TYPE_PC, job: 0, sex: 1, head: 1, name: 'Novice' });
        player.display.load = player.display.TYPE.COMPLETE; // no server tells the name
        Session.Entity = player;
        placeOnGround(player, ...findStartCell());
        player.walk.speed = MS_PER_CELL;
        EntityManager.add(player);
        Camera.setTarget(player);
        Camera.init();
        Camera.zoom = Camera.zoomFinal = OPENING_ZOOM;
    },

    walkToPointer(): void {
        const { x, y } = MouseState.world;
        if (x >= 0) requestWalk(Math.round(x), Math.round(y));
    },

    /** Walks on in the stick's direction; to be called at an interval. */
    walkByStick,

    /** Reacts at once when the stick asks for another direction. */
    followStick(): void {
        const [dx, dy] = stickStep(Joystick.x, Joystick.y, Camera.angle[1]);
        if (dx !== askedStep[0] || dy !== askedStep[1]) walkByStick();
    },

    /** Stops where the player is. */
    cancelMovement(): void {
        Joystick.reset();
        player?.resetRoute();
        player?.setAction(rest(player));
    },

    turnView(): void {
        const { angle, angleFinal } = Camera;
        angleFinal[1] += TURN_DEGREES;
        if (angle[1] <= 180 || angleFinal[1] <= 180) return;
        angle[1] -= 360;
        angleFinal[1] -= 360;
    },

    toggleSeat(): void {
        if (!player) return;
        isSeated = !isSeated;
        TrainingField.cancelMovement();
    },

    attack(): void {
        if (!player || isSeated) return;
        player.resetRoute();
        player.setAction({ action: player.ACTION.ATTACK, frame: 0, play: true, repeat: false, next: rest(player) });
    },
};
