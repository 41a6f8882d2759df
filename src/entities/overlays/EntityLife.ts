import type { ReadonlyMat4 } from 'gl-matrix';
import { getJobClass } from '../../db/lookups/looks/getJobClass';
import { Renderer } from '../../renderer/frame/Renderer';
import type { Entity } from '../Entity';
import { ObjectTypes } from '../entityTypes';
import { OverlayCanvas } from './OverlayCanvas';
import { findScreenPoint, screenPoint } from './screenPoint';

const WIDTH = 60;
const INNER_WIDTH = WIDTH - 2;
const BAR_HEIGHT = 3;
/** Height of each further bar, with the line above it. */
const ROW_HEIGHT = 4;
const FOOT_HEIGHT = -0.5;
/** Below this share of the maximum, the bar takes its warning colours. */
const LOW = 0.25;

const FRAME_COLOR = '#10189c';
const BACKGROUND_COLOR = '#424242';

const isKnown = (value: number, max: number) => value > -1 && max > -1;
const shareOf = (value: number, max: number) => (max > 0 ? Math.min(value / max, 1) : 0);
const widthOf = (share: number) => Math.round(INNER_WIDTH * share);

/** Describes a bar's look, so that it is drawn again only when the look changes. */
function describeBar(value: number, max: number): string {
    const share = shareOf(value, max);
    return isKnown(value, max) ? `${widthOf(share)} ${share < LOW}` : '';
}

function findHpColor(objecttype: number, isLow: boolean): string {
    switch (objecttype) {
        case ObjectTypes.TYPE_MOB:
        case ObjectTypes.TYPE_NPC_ABR:
        case ObjectTypes.TYPE_NPC_BIONIC:
            return isLow ? '#FFFF00' : '#FF00E7';
        case ObjectTypes.TYPE_PET:
            return isLow ? '#FFFF00' : '#FFE7E7';
        default:
            return isLow ? '#FF0000' : '#10ef21';
    }
}

/** The bar with an entity's points; each value is -1 until the server has told it. */
export class EntityLife {
    hp = -1;
    sp = -1;
    ap = -1;
    hunger = -1;
    hp_max = -1;
    sp_max = -1;
    ap_max = -1;
    hunger_max = -1;
    /** A pet's intimacy, which has no bar. */
    intimacy = -1;
    display = false;
    readonly entity: Entity;
    readonly overlay = new OverlayCanvas('entity-life');
    readonly canvas = this.overlay.canvas;
    /**
     * What the canvas shows now, as a text. Many hits change a bar by less than a pixel. Then the text stays the same, and
     * nothing is drawn.
     */
    private drawn = '';
    /** Frame tick of the last hit that is still to be shown. */
    private _deathSyncTick = 0;

    constructor(entity: Entity) {
        this.entity = entity;
    }

    /** Draws the bar again and shows it, once `hp` and `hp_max` are known. */
    update(): void {
        if (!isKnown(this.hp, this.hp_max)) {
            this.remove();
            return;
        }
        this.display = true;
        const { objecttype, _job } = this.entity;
        const bars = [
            describeBar(this.hp, this.hp_max),
            describeBar(this.sp, this.sp_max),
            describeBar(this.ap, this.ap_max),
            describeBar(this.hunger, this.hunger_max),
        ];
        const wanted = `${objecttype} ${_job} ${bars}`;
        if (wanted === this.drawn) return;
        this.drawn = wanted;
        this.drawFrame();
        const hpShare = shareOf(this.hp, this.hp_max);
        this.drawBar(1, hpShare, findHpColor(objecttype, hpShare < LOW));
        if (isKnown(this.sp, this.sp_max)) {
            this.fill(0, 4, WIDTH, 1, FRAME_COLOR);
            this.drawBar(5, shareOf(this.sp, this.sp_max), '#1863de');
        }
        if (isKnown(this.ap, this.ap_max)) {
            this.fill(1, 9, WIDTH, 1, BACKGROUND_COLOR);
            this.drawBar(9, shareOf(this.ap, this.ap_max), '#ffc663');
        }
        if (isKnown(this.hunger, this.hunger_max)) {
            const share = shareOf(this.hunger, this.hunger_max);
            this.fill(1, 9, WIDTH, 1, BACKGROUND_COLOR);
            this.drawBar(9, share, share < LOW ? '#FFFF00' : '#FFE7E7');
        }
    }

    /** Notes a hit that will be shown after this time. */
    awaitHit(delayMs: number): void {
        this._deathSyncTick = Math.max(this._deathSyncTick, Renderer.tick + delayMs);
    }

    /** Returns the milliseconds until the last hit has been shown, or 0. The value can be taken only once. */
    takeHitDelay(): number {
        const delayMs = Math.max(this._deathSyncTick - Renderer.tick, 0);
        this._deathSyncTick = 0;
        return delayMs;
    }

    /** Hides the bar, but keeps its values. */
    remove(): void {
        this.display = false;
        this.drawn = '';
        this.overlay.remove();
    }

    clean(): void {
        this.remove();
    }

    render(clipMatrix: ReadonlyMat4): void {
        findScreenPoint(clipMatrix, FOOT_HEIGHT);
        this.overlay.place(screenPoint.x - WIDTH / 2, screenPoint.y);
    }

    private drawFrame(): void {
        const { canvas, entity } = this;
        let height = BAR_HEIGHT + 2;
        if (isKnown(this.sp, this.sp_max)) height += ROW_HEIGHT;
        const isFourthClass = () => getJobClass(Number(entity._job)) === 'Fourth_Class';
        if (isKnown(this.ap, this.ap_max) && isFourthClass()) height += ROW_HEIGHT;
        if (isKnown(this.hunger, this.hunger_max)) height += ROW_HEIGHT;
        // Setting a canvas's size takes new memory even if the size stays the same, and the frame covers all that was
        // drawn before.
        if (canvas.width !== WIDTH || canvas.height !== height) Object.assign(canvas, { width: WIDTH, height });
        this.overlay.isOnTop = entity.objecttype === ObjectTypes.TYPE_PC;
        this.fill(0, 0, WIDTH, height, FRAME_COLOR);
        this.fill(1, 1, INNER_WIDTH, height - 2, BACKGROUND_COLOR);
    }

    private drawBar(top: number, share: number, color: string): void {
        this.fill(1, top, widthOf(share), BAR_HEIGHT, color);
    }

    private fill(left: number, top: number, width: number, height: number, color: string): void {
        const context = this.overlay.getContext();
        context.fillStyle = color;
        context.fillRect(left, top, width, height);
    }
}
