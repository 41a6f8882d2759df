import { mat3, mat4, vec3 } from 'gl-matrix';
import { clock } from '../../core/clock';
import { Emitter } from '../../core/Emitter';
import { KeyState } from '../../core/input/KeyState';
import { MouseState } from '../../core/input/MouseState';
import { ConfigStore } from '../../core/state/ConfigStore';
import { Session } from '../../core/state/Session';
import type { SessionEntity } from '../../core/state/SessionEntity';
import { isIndoor } from '../../db/lookups/maps';
import { CameraPreferences } from '../../preferences/CameraPreferences';
import { TickTimers } from '../frame/TickTimers';
import { mapState } from '../map/mapState';
import { type Quake, shakeCamera } from './cameraQuakes';
import { toInverseMat3, translateZ } from './sceneMath';

const DEGREE = Math.PI / 180;
const DEFAULT_ZOOM = 125;
const SAVE_DELAY_MS = 3000;
const INDOOR_START_ANGLE = -40;
/** Two presses within this time, at nearly the same place, reset the view. */
const DOUBLE_PRESS_MS = 500;
const DOUBLE_PRESS_PIXELS = 10;
/** The rotation in degrees for a drag across the whole window. */
const ROTATION_PER_WINDOW = 720;
const TILT_PER_WINDOW = 300;
/** The camera moves this part of the remaining distance in each millisecond. Zoom and angles change twice as fast. */
const APPROACH_PER_MS = 0.006;

interface CameraTarget {
    /** The target's cell x and y, and its height. */
    readonly position: ArrayLike<number>;
}

type HideableEntity = SessionEntity & { hideEntity?: boolean };

interface ViewState {
    readonly minVAngle: number;
    readonly maxVAngle: number;
    readonly zoomStepMult: number;
    readonly vFov: number;
}

/** The camera's views, in the order of the numbers in `Camera.states`. */
const VIEW_STATES: readonly ViewState[] = [
    { minVAngle: 205, maxVAngle: 270, zoomStepMult: 1, vFov: 15 },
    { minVAngle: 175, maxVAngle: 270, zoomStepMult: 0.3, vFov: 30 },
    { minVAngle: 90, maxVAngle: 270, zoomStepMult: 0.3, vFov: 50 },
];

const goal = vec3.create();
const offset = vec3.create();

const clamp = (value: number, min: number, max: number) => Math.max(min, Math.min(value, max));

/** The camera that shows the map. Angles are in degrees, the vertical one first. */
class GameCamera {
    projection = mat4.create();
    modelView = mat4.create();
    normalMat = mat3.create();
    zoom = CameraPreferences.zoom;
    zoomFinal = CameraPreferences.zoom;
    angle = [0, 0];
    angleFinal = [0, 0];
    /** The point that the camera follows: minus the target's cell x, minus its cell y, and its height. */
    position = vec3.create();
    focus = vec3.create();
    target: CameraTarget | undefined;
    lastTick = 0;
    /** The zoom limits are multiples of `altitudeRange`. */
    MIN_ZOOM = 1;
    MAX_ZOOM = 5;
    MIN_V_ANGLE = 205;
    MAX_V_ANGLE = 270;
    /** The direction from which the camera looks, in steps of 45 degrees from -7 to 7. */
    direction = 0;
    altitudeFrom = 0;
    altitudeTo = -65;
    altitudeRange = 15;
    rotationFrom = -360;
    rotationTo = 360;
    range = 230;
    zoomStep = 15;
    zoomStepMult = 1;
    currentMap = '';
    indoorRotationFrom = -60;
    indoorRotationTo = -25;
    indoorRange = 240;
    MAX_ZOOM_INDOOR = 2.5;
    MIN_ALTITUDE_INDOOR = 220;
    MAX_ALTITUDE_INDOOR = 240;
    enable3RDPerson = false;
    enable1STPerson = false;
    /** The number of the current view in `states`; -1 before the first map. */
    state = -1;
    readonly states = { isometric: 0, third_person: 1, first_person: 2 } as const;
    /** A drag with the pointer: its start in the game's time, and the last position that was used. */
    readonly action = { active: false, tick: 0, x: 0, y: 0 };
    readonly quakes: Quake[] = [];
    /** The lowest zoom that can be reached by touch. */
    readonly CLOSEST_TOUCH_ZOOM = 100;
    private readonly refocused = new Emitter<[vFov: number]>();
    /** Tells the vertical field of view in degrees when another view is chosen. */
    readonly onFieldOfView = this.refocused.on;
    private isSavePending = false;
    /** The character for which the view was last prepared. */
    private viewer: number | undefined;

    /** Prepares the view for a map that was just loaded. If the map is the same, the player's view stays. */
    init(): void {
        this.enable3RDPerson = ConfigStore.get('ThirdPersonCamera', false);
        this.enable1STPerson = ConfigStore.get('FirstPersonCamera', false);
        this.MAX_ZOOM = ConfigStore.get('CameraMaxZoomOut', 5);
        this.lastTick = clock.now();
        this.followTarget(1);
        this.altitudeRange = this.altitudeTo - this.altitudeFrom;
        this.MIN_ZOOM = this.enable1STPerson ? 0 : this.enable3RDPerson ? 0.2 : 1;
        // The map's name is set after this call, so the view can only be restored then.
        queueMicrotask(() => this.restoreView());
    }

    setTarget(entity: CameraTarget): void {
        this.target = entity;
    }

    getLatitude(): number {
        return this.angle[0] - 180;
    }

    /** Moves the camera towards its goals and computes the matrices. */
    update(tick: number): void {
        const share = clamp((tick - this.lastTick) * APPROACH_PER_MS, 0, 1);
        const fastShare = Math.min(share * 2, 1);
        this.lastTick = tick;
        if (this.action.active && this.action.x !== -1 && this.action.y !== -1) this.processMouseAction();
        this.processQuake(tick);

        const isGliding = CameraPreferences.smooth && this.state !== this.states.first_person;
        this.followTarget(isGliding ? share : 1);
        this.zoom += (this.zoomFinal - this.zoom) * fastShare;
        for (let i = 0; i < 2; i++) {
            this.angle[i] += (this.angleFinal[i] - this.angle[i]) * fastShare;
            // The current angle is kept below 360 degrees. Its goal turns by the same number of full circles, or the
            // view would spin back to it.
            const turn = this.angle[i] - (this.angle[i] % 360);
            this.angle[i] -= turn;
            this.angleFinal[i] -= turn;
        }
        this.direction = Math.floor((this.angle[1] + 22.5) / 45) % 8;
        this.updateMatrices();
    }

    /** Zooms by steps of the mouse wheel; +1 moves away from the player. */
    setZoom(steps: number): void {
        if (steps === 0) return;
        this.zoomFinal += steps * this.zoomStep * this.zoomStepMult;
        this.limitZoomFinal();
        this.updateState();
        this.save();
    }

    /** Keeps the zoom's goal within the limits for touch. */
    clampZoomFinal(): void {
        this.limitZoomFinal();
        this.zoomFinal = Math.max(this.zoomFinal, this.CLOSEST_TOUCH_ZOOM);
    }

    /** Starts or ends a drag with the pointer. Two quick presses also reset the view. */
    rotate(isActive: boolean): void {
        const { action } = this;
        action.active = isActive;
        if (!isActive) return;
        const { x, y } = MouseState.screen;
        const now = clock.now();
        const isDoublePress =
            now - action.tick < DOUBLE_PRESS_MS &&
            Math.abs(x - action.x) < DOUBLE_PRESS_PIXELS &&
            Math.abs(y - action.y) < DOUBLE_PRESS_PIXELS;
        if (isDoublePress) this.resetView();
        action.x = x;
        action.y = y;
        action.tick = now;
    }

    /** Uses the pointer's movement since the last call: it rotates, with Shift it tilts, and with Ctrl it zooms. */
    processMouseAction(): void {
        const { action } = this;
        const { x, y, width, height } = MouseState.screen;
        const tilt = ((y - action.y) / height) * TILT_PER_WINDOW;
        if (KeyState.SHIFT) {
            this.tilt(tilt);
        } else if (KeyState.CTRL) {
            this.zoomFinal -= ((y - action.y) * this.zoomStep * this.zoomStepMult) / 10;
            this.limitZoomFinal();
        } else {
            this.turn(((x - action.x) / width) * ROTATION_PER_WINDOW);
            if (this.state === this.states.first_person || this.state === this.states.third_person) {
                this.angleFinal[0] = clamp(this.angleFinal[0] + tilt, this.MIN_V_ANGLE, this.MAX_V_ANGLE);
            }
        }
        action.x = x;
        action.y = y;
        this.updateState();
        this.save();
    }

    /** Chooses the view that fits the goal of the zoom. */
    updateState(): void {
        const state = this.findState();
        const player: HideableEntity | undefined = Session.Entity;
        if (player) player.hideEntity = state === this.states.first_person;
        if (state === this.state) return;
        this.state = state;
        const view = VIEW_STATES[state];
        this.MIN_V_ANGLE = view.minVAngle;
        this.MAX_V_ANGLE = view.maxVAngle;
        this.zoomStepMult = view.zoomStepMult;
        queueMicrotask(() => this.refocused.emit(view.vFov));
    }

    /** Saves the zoom after some seconds, once for all changes in that time. */
    save(): void {
        CameraPreferences[this.isIndoor() ? 'indoorZoom' : 'zoom'] = this.zoomFinal;
        if (this.isSavePending) return;
        this.isSavePending = true;
        TickTimers.setTimeout(() => {
            this.isSavePending = false;
            CameraPreferences.save();
        }, SAVE_DELAY_MS);
    }

    setQuake(startTick: number, duration?: number, side?: number, latitude?: number, zoom?: number): void {
        this.quakes.push({
            startTick,
            duration: duration || 650,
            sideQuake: side || 1,
            latitudeQuake: latitude || 0.2,
            zoomQuake: zoom || 0.24,
            active: true,
        });
    }

    processQuake(tick: number): void {
        shakeCamera(this, tick);
    }

    private isIndoor(): boolean {
        return isIndoor(this.currentMap) === true;
    }

    private restoreView(): void {
        const isSameView = this.viewer === Session.GID && this.currentMap === mapState.currentMap;
        if (!isSameView) this.beginView();
        // The view must fit the new zoom. From far away, the wide field of view of the first person would show the map
        // as a small island.
        this.updateState();
    }

    private beginView(): void {
        this.viewer = Session.GID;
        this.currentMap = mapState.currentMap;
        const isIndoor = this.isIndoor();
        this.angle = [this.range, 0];
        this.angleFinal = [this.range, isIndoor ? INDOOR_START_ANGLE : 0];
        this.zoomFinal = (isIndoor ? CameraPreferences.indoorZoom : CameraPreferences.zoom) || DEFAULT_ZOOM;
        this.clampZoomFinal();
        if (!isIndoor) this.angleFinal[0] = clamp(this.angleFinal[0], this.MIN_V_ANGLE, this.MAX_V_ANGLE);
    }

    private followTarget(share: number): void {
        if (!this.target) return;
        const { position } = this.target;
        vec3.set(goal, -position[0], -position[1], position[2]);
        if (share < 1) vec3.lerp(this.position, this.position, goal, share);
        else vec3.copy(this.position, goal);
    }

    private updateMatrices(): void {
        const { modelView, normalMat, position } = this;
        vec3.set(offset, position[0] - 0.5, position[2] + this.getLift(), position[1] - 0.5);
        mat4.identity(modelView);
        translateZ(modelView, (this.altitudeFrom - this.zoom) / 2);
        mat4.rotateX(modelView, modelView, this.angle[0] * DEGREE);
        mat4.rotateY(modelView, modelView, this.angle[1] * DEGREE);
        mat4.translate(modelView, modelView, offset);
        vec3.negate(this.focus, offset);
        toInverseMat3(modelView, normalMat);
        mat3.transpose(normalMat, normalMat);
    }

    /** How far the camera is raised to the character's eyes; 0 in the usual view. */
    private getLift(): number {
        if (this.state === this.states.first_person) return 2;
        return this.state === this.states.third_person && this.zoomFinal < Math.abs(this.altitudeRange) ? 1.5 : 0;
    }

    private limitZoomFinal(): void {
        const range = Math.abs(this.altitudeRange);
        const top = range * (this.isIndoor() ? this.MAX_ZOOM_INDOOR : this.MAX_ZOOM);
        this.zoomFinal = clamp(this.zoomFinal, range * this.MIN_ZOOM, top);
    }

    private findState(): number {
        const { states } = this;
        if (this.enable1STPerson && this.zoomFinal === 0) return states.first_person;
        if (this.enable3RDPerson && this.zoomFinal < Math.abs(this.altitudeRange)) return states.third_person;
        return states.isometric;
    }

    private resetView(): void {
        const isIndoor = this.isIndoor();
        if (KeyState.SHIFT) this.angleFinal[0] = isIndoor ? this.indoorRange : this.range;
        if (KeyState.CTRL) this.zoomFinal = DEFAULT_ZOOM;
        else this.angleFinal[1] = isIndoor ? this.indoorRotationTo : 0;
    }

    private tilt(degrees: number): void {
        const [min, max] = this.isIndoor()
            ? [this.MIN_ALTITUDE_INDOOR, this.MAX_ALTITUDE_INDOOR]
            : [this.MIN_V_ANGLE, this.MAX_V_ANGLE];
        this.angleFinal[0] = clamp(this.angleFinal[0] + degrees, min, max);
    }

    private turn(degrees: number): void {
        const { angle, angleFinal } = this;
        angleFinal[1] -= degrees;
        // The current angle and its goal turn by a full circle together, so that the view doesn't spin back.
        const wrap = angle[1] > 180 && angleFinal[1] > 180 ? -360 : angle[1] < -180 && angleFinal[1] < -180 ? 360 : 0;
        angle[1] += wrap;
        angleFinal[1] += wrap;
        const [min, max] = this.isIndoor()
            ? [this.indoorRotationFrom, this.indoorRotationTo]
            : [this.rotationFrom, this.rotationTo];
        angleFinal[1] = clamp(angleFinal[1], min, max);
    }
}

export const Camera = new GameCamera();
