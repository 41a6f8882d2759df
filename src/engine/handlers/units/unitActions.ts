// Plain attacks, picking up, sitting down and standing up.
import { getPCAttackMotion, isDualWeapon } from '../../../db/lookups/looks/attackMotions';
import { getWeaponType, isBow } from '../../../db/lookups/looks/weaponTypes';
import { JOBID } from '../../../db/tables/jobs/JOBID';
import { EffectIds } from '../../../db/tables/skills/EffectIds';
import { DamageType } from '../../../effects/damage/DamageType';
import type { Entity } from '../../../entities/Entity';
import { EntityManager } from '../../../entities/EntityManager';
import { ObjectTypes } from '../../../entities/entityTypes';
import type { PacketOf } from '../../../network/hookPackets';
import type { PACKET } from '../../../network/packets/PACKET';
import { Renderer } from '../../../renderer/frame/Renderer';
import { addBattleLine } from './addBattleLine';
import {
    ActionTypes,
    type Hit,
    LEFT_HAND_DELAY_MS,
    MOST_HITS,
    MULTI_HIT_INTERVAL,
    pushTo,
    remarkOnHunt,
    scheduleHurt,
    showNumber,
} from './hits';
import { MonsterEffectTable } from './MonsterEffectTable';
import { loop, playOnce } from './poses';
import { showEffect } from './unitEffects';

const DEFAULT_ATTACK_MT = 432;
const DEFAULT_ATTACKED_MT = 288;
const MAX_ATTACK_MT = 2 * DEFAULT_ATTACK_MT;
/** How long a frame of a player's attack is shown at the default speed. */
const ATTACK_FRAME_MS = 24;
/** Extra time for drawing a bow. It doesn't depend on the attack speed. */
const BOW_DRAW_MS = 8 * ATTACK_FRAME_MS;
const ARROW = 'ef_arrow_projectile';
const LUCKY_MARK = { file: 'msg', frame: 3, uid: 'lucky', head: true };

const { NORMAL, ENDURE, CRITICAL, LUCY_DODGE, MULTI_HIT, MULTI_HIT_ENDURE, MULTI_HIT_CRITICAL } = ActionTypes;
const DOUBLE_ATTACKS: ReadonlySet<number> = new Set([MULTI_HIT, MULTI_HIT_ENDURE, MULTI_HIT_CRITICAL]);
const ATTACKS: ReadonlySet<number> = new Set([NORMAL, ENDURE, CRITICAL, LUCY_DODGE, ...DOUBLE_ATTACKS]);
const MONSTERS: ReadonlySet<number> = new Set([
    ObjectTypes.TYPE_MOB,
    ObjectTypes.TYPE_NPC_ABR,
    ObjectTypes.TYPE_NPC_BIONIC,
]);
/** Classes that always strike with both hands. */
const SHADOW_NINJAS: ReadonlySet<unknown> = new Set([JOBID.KAGEROU, JOBID.KAGEROU_B, JOBID.OBORO, JOBID.OBORO_B]);

interface ActionReport extends Required<Hit> {
    readonly GID: number;
    readonly targetGID: number;
}

/** Timing of an attack's animation, adapted to the server's. */
interface Swing {
    /** Milliseconds until the attack lands. */
    readonly attackMT: number;
    readonly animationMs: number;
    readonly frameMs: number | false;
    /** The effect that flies to the target or rises under it. */
    readonly effectId?: string;
}

type ShownNumber = readonly [amount: number, delayMs: number, type?: number];

function planSwing(attacker: Entity, attackMT: number): Swing {
    const job = Number(attacker.job);
    if (attacker.objecttype !== ObjectTypes.TYPE_PC) {
        const effectId = MonsterEffectTable.PROJECTILE[job] ?? MonsterEffectTable.SPAWN[job];
        return { attackMT, animationMs: attackMT, frameMs: false, effectId };
    }
    const { sex, weapon } = attacker;
    const weaponType = getWeaponType(weapon);
    const frames = getPCAttackMotion(job, sex, weapon, isDualWeapon(job, sex, weaponType));
    const frameMs = attackMT / frames;
    const strokeMs = frames * (attackMT / DEFAULT_ATTACK_MT) * ATTACK_FRAME_MS;
    if (!isBow(weaponType)) return { attackMT, animationMs: strokeMs, frameMs };
    const animationMs = strokeMs + BOW_DRAW_MS;
    return { attackMT: attackMT + animationMs, animationMs, frameMs, effectId: ARROW };
}

const findSecondHitMs = (leftDamage: number) => (leftDamage ? MULTI_HIT_INTERVAL / 2 : MULTI_HIT_INTERVAL);

/** Lists the running totals that are shown for a double attack. */
function listTotals({ damage, leftDamage }: ActionReport): ShownNumber[] {
    const { COMBO, COMBO_FINAL } = DamageType;
    const totals: ShownNumber[] = damage > 1 ? [[damage / 2, 0, COMBO]] : [];
    totals.push([damage, findSecondHitMs(leftDamage), leftDamage ? COMBO : COMBO | COMBO_FINAL]);
    if (leftDamage) totals.push([damage + leftDamage, LEFT_HAND_DELAY_MS, COMBO | COMBO_FINAL]);
    return totals;
}

function listHits({ action, damage, leftDamage }: ActionReport): ShownNumber[] {
    const type = action === CRITICAL || action === MULTI_HIT_CRITICAL ? DamageType.CRIT : undefined;
    const hits: ShownNumber[] = [];
    if (!DOUBLE_ATTACKS.has(action)) hits.push([damage, 0, type]);
    else if (damage > 1) hits.push([damage / 2, 0, type], [damage / 2, findSecondHitMs(leftDamage), type]);
    else hits.push([damage, findSecondHitMs(leftDamage), type]);
    if (leftDamage) hits.push([leftDamage, LEFT_HAND_DELAY_MS, type]);
    return hits;
}

function strike(report: ActionReport, attacker: Entity, target: Entity): void {
    const { action, damage, leftDamage, attackMT } = report;
    const startTick = Renderer.tick + attackMT;
    attacker.lookTo(target.position[0], target.position[1]);
    scheduleHurt(report, target);
    const isBlocked = action === NORMAL && !damage && !leftDamage && target.isGuard;
    if (isBlocked) showEffect(target, EffectIds.EF_GUARD, { startTick });
    const woundsMonster = damage > 0 && MONSTERS.has(target.objecttype);
    if (woundsMonster) showEffect(target, EffectIds.EF_HIT1, { startTick });
    if (action === LUCY_DODGE) {
        target.attachments.add({ ...LUCKY_MARK });
        return;
    }
    const totals = woundsMonster && DOUBLE_ATTACKS.has(action) ? listTotals(report) : [];
    // If the attack misses, the word "miss" is shown over the attacker.
    const holder = damage ? target : attacker;
    for (const [amount, delayMs, type] of [...totals, ...listHits(report)]) {
        showNumber(amount, holder, startTick + delayMs, Math.max(attacker.weapon, 0), type);
    }
}

function attack(report: ActionReport, attacker: Entity, target: Entity | null): void {
    const motionMs = [report.attackMT, attacker.attack_speed].find((ms) => ms > 0) ?? DEFAULT_ATTACK_MT;
    attacker.attack_speed = Math.min(motionMs, MAX_ATTACK_MT);
    const { attackMT, animationMs, frameMs, effectId } = planSwing(attacker, attacker.attack_speed);
    const startTick = Renderer.tick + attackMT;
    if (target) {
        const { GID: otherAID, position: otherPosition } = attacker;
        if (effectId) showEffect(target, effectId, { startTick, otherAID, otherPosition });
        const attackedMT = report.attackedMT || DEFAULT_ATTACKED_MT;
        const count = Math.min(report.count, MOST_HITS);
        strike({ ...report, attackMT, attackedMT, count }, attacker, target);
    }
    const { ATTACK, ATTACK3, READYFIGHT } = attacker.ACTION;
    if (report.leftDamage) {
        const action = SHADOW_NINJAS.has(attacker.job) ? ATTACK : ATTACK3;
        attacker.setAction(playOnce(action, loop(READYFIGHT, startTick + animationMs)));
    } else {
        attacker.setAction({ ...playOnce(ATTACK, loop(READYFIGHT, startTick)), speed: frameMs });
    }
    remarkOnHunt(attacker);
}

export function onEntityAction(report: ActionReport): void {
    const unit = EntityManager.get(report.GID);
    if (!unit) return;
    const { action, targetGID, damage } = report;
    const target = EntityManager.get(targetGID);
    const { IDLE, PICKUP, SIT } = unit.ACTION;
    unit.targetGID = targetGID;
    if (ATTACKS.has(action)) attack(report, unit, target);
    else if (action === ActionTypes.SIT_DOWN) unit.setAction(loop(SIT));
    else if (action === ActionTypes.STAND_UP) unit.pose.settle();
    else if (action === ActionTypes.PICKUP_ITEM) {
        // Whoever sits stays seated, also while picking up several things in a row.
        const { next } = unit.animation;
        const isSeated = unit.action === SIT || (next && next.action === SIT);
        unit.setAction(playOnce(PICKUP, loop(isSeated ? SIT : IDLE)));
        if (target) unit.lookTo(target.position[0], target.position[1]);
    }
    if (target && damage > 0) addBattleLine(unit, target, damage);
}

/** Handles an attack that moves its target. The packet has no times, so the usual ones are used. */
export function onActionPosition(packet: PacketOf<typeof PACKET.ZC.NOTIFY_ACT_POSITION>): void {
    const target = EntityManager.get(packet.targetGID);
    if (target) pushTo(target, packet.xPos, packet.yPos);
    onEntityAction({ ...packet, attackMT: 0, attackedMT: 0, leftDamage: 0, count: Math.max(packet.count, 1) });
}
