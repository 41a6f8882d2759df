// Functions for hits, which plain attacks and skills share.
import { PetMotion } from '../../../db/tables/pets/PetMotion';
import { Damage } from '../../../effects/damage/Damage';
import type { Entity } from '../../../entities/Entity';
import { getPlayer } from '../../../entities/getPlayer';
import { Renderer } from '../../../renderer/frame/Renderer';
import { TickTimers } from '../../../renderer/frame/TickTimers';
import { MapScene } from '../../../scene/MapScene';
import { hasPetBeenQuiet, letPetTalk } from '../player/petTalk';

/** The kinds of actions that the server reports. */
export const ActionTypes = {
    NORMAL: 0,
    PICKUP_ITEM: 1,
    SIT_DOWN: 2,
    STAND_UP: 3,
    ENDURE: 4,
    SPLASH: 5,
    SKILL: 6,
    REPEAT: 7,
    MULTI_HIT: 8,
    MULTI_HIT_ENDURE: 9,
    CRITICAL: 10,
    LUCY_DODGE: 11,
    TOUCH: 12,
    MULTI_HIT_CRITICAL: 13,
} as const;

/** Milliseconds between the hits of one report. */
export const MULTI_HIT_INTERVAL = 200;
/**
 * The largest number of hits that an attack can have. Without this limit, a damaged packet could keep a killed monster
 * standing for hours.
 */
export const MOST_HITS = 50;
export const LEFT_HAND_DELAY_MS = 1.75 * MULTI_HIT_INTERVAL;

const UNFELT: ReadonlySet<number> = new Set([ActionTypes.ENDURE, ActionTypes.MULTI_HIT_ENDURE, ActionTypes.LUCY_DODGE]);
const PUSH_MS_A_CELL = 20;
const REMARK_CHANCE = 0.3;

export interface Hit {
    readonly action: number;
    readonly damage: number;
    readonly leftDamage?: number;
    readonly count: number;
    /** Milliseconds until the first hit lands. `attackedMT` is how long the target reels after each hit. */
    readonly attackMT: number;
    readonly attackedMT: number;
}

/** Renewed at every arrival, also of a warp within the map. */
let stage = {};
MapScene.onEntering(() => {
    stage = {};
});

/** Runs a callback when a hit lands. If the player has been taken elsewhere by then, nothing of the fight follows. */
function whenLanded(callback: () => void, delayMs: number): void {
    const begunOn = stage;
    TickTimers.setTimeout(() => {
        if (begunOn === stage) callback();
    }, delayMs);
}

/** Makes the target flinch at each hit, and delays its death until after the last one. */
export function scheduleHurt({ action, damage, leftDamage = 0, count, attackMT, attackedMT }: Hit, target: Entity) {
    if ((damage <= 0 && leftDamage <= 0) || UNFELT.has(action)) return;
    const hitCount = count || 1;
    const lastHitMs = attackMT + (leftDamage ? LEFT_HAND_DELAY_MS : MULTI_HIT_INTERVAL) * (hitCount - 1);
    target.life.awaitHit(lastHitMs);
    const flinch = () => target.pose.flinch(attackedMT);
    for (let hit = 0; hit < hitCount; hit++) {
        if (damage) whenLanded(flinch, attackMT + MULTI_HIT_INTERVAL * hit);
        if (leftDamage) whenLanded(flinch, attackMT + LEFT_HAND_DELAY_MS * hit);
    }
}

/**
 * Shows the number of a hit when the hit lands. If all numbers of an attack were added at once, the limit for crowded
 * fights would leave out most of them.
 */
export function showNumber(amount: number, holder: Entity, hitTick: number, weapon?: number, type?: number): void {
    whenLanded(() => Damage.add(amount, holder, hitTick, weapon, type), hitTick - Renderer.tick);
}

/** Knocks a unit to the cell that a report names, if it names one. */
export function pushTo(target: Entity, xPos = 0, yPos = 0): void {
    if (xPos || yPos) target.fastMoveTo(xPos, yPos, PUSH_MS_A_CELL, null, true);
}

export function remarkOnHunt(attacker: Entity): void {
    if (attacker === getPlayer() && hasPetBeenQuiet() && Math.random() < REMARK_CHANCE)
        letPetTalk(PetMotion.PM_HUNTING);
}
