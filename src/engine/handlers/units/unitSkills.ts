// Skills as they show on units: casts, skills that land, and what skills leave on the ground.
import { Session } from '../../../core/state/Session';
import { getSkillName } from '../../../db/lookups/messages';
import { EffectIds } from '../../../db/tables/skills/EffectIds';
import { SKID } from '../../../db/tables/skills/SKID';
import { EntityCylinderEffect } from '../../../effects/bands/EntityCylinderEffect';
import { Damage } from '../../../effects/damage/Damage';
import { DamageType } from '../../../effects/damage/DamageType';
import { EffectManager } from '../../../effects/EffectManager';
import { LockOnEffect } from '../../../effects/ground/LockOnEffect';
import { MagicTargetEffect } from '../../../effects/ground/MagicTargetEffect';
import { SkillEffectTable } from '../../../effects/table/SkillEffectTable';
import type { Entity } from '../../../entities/Entity';
import { EntityManager } from '../../../entities/EntityManager';
import { ObjectTypes } from '../../../entities/entityTypes';
import { getPlayer } from '../../../entities/getPlayer';
import type { PacketOf } from '../../../network/hookPackets';
import type { PACKET } from '../../../network/packets/PACKET';
import { chatLog } from '../../../player/chat/chatLog';
import { ChatFilter, ChatType } from '../../../player/chat/lineKinds';
import { Sound } from '../../../renderer/audio/Sound';
import { Renderer } from '../../../renderer/frame/Renderer';
import { WalkGrid } from '../../../renderer/map/grid/WalkGrid';
import { ActionTypes, MOST_HITS, MULTI_HIT_INTERVAL, pushTo, remarkOnHunt, scheduleHurt, showNumber } from './hits';
import { loop, playOnce } from './poses';
import { takeSkillPose } from './SkillActionTable';
import { removeEffects, showEffect } from './unitEffects';

type Replies = typeof PACKET.ZC;
type Cast = PacketOf<Replies['USESKILL_ACK']>;
type SkillUse = PacketOf<Replies['USE_SKILL']>;
/**
 * The landing cell is optional, so one handler serves packets with and without it. It is passed on
 * to pushTo as it came.
 */
type SkillHit = PacketOf<Replies['NOTIFY_SKILL']> & { readonly xPos?: number; readonly yPos?: number };

/** Skills whose names the caster doesn't shout. */
const SilentSkills: ReadonlySet<number> = new Set([
    SKID.TF_HIDING,
    SKID.AS_CLOAKING,
    SKID.ST_CHASEWALK,
    SKID.GC_CLOAKINGEXCEED,
    SKID.RA_CAMOUFLAGE,
    SKID.NC_STEALTHFIELD,
    SKID.SC_SHADOWFORM,
    SKID.SC_INVISIBILITY,
    SKID.KO_YAMIKUMO,
    SKID.BA_FROSTJOKE,
    SKID.DC_SCREAM,
    SKID.LG_OVERBRAND_BRANDISH,
    SKID.LG_OVERBRAND_PLUSATK,
    SKID.WM_REVERBERATION_MELEE,
    SKID.WM_REVERBERATION_MAGIC,
    SKID.WL_TETRAVORTEX_FIRE,
    SKID.WL_TETRAVORTEX_WATER,
    SKID.WL_TETRAVORTEX_WIND,
    SKID.WL_TETRAVORTEX_GROUND,
    SKID.WL_SUMMON_ATK_FIRE,
    SKID.WL_SUMMON_ATK_WIND,
    SKID.WL_SUMMON_ATK_WATER,
    SKID.WL_SUMMON_ATK_GROUND,
]);
/**
 * In showHits, these skills use the COMBO_B style instead of COMBO. They also mark the number of
 * each hit when no running total is shown, for example for a single hit or for a player as target.
 */
const KickComboSkills: ReadonlySet<number> = new Set([
    SKID.TK_STORMKICK,
    SKID.TK_DOWNKICK,
    SKID.TK_TURNKICK,
    SKID.TK_COUNTER,
    SKID.TK_JUMPKICK,
    SKID.SR_RAMPAGEBLASTER,
]);
const HEALS: ReadonlySet<number> = new Set([SKID.AL_HEAL, SKID.AB_HIGHNESSHEAL, SKID.AB_CHEAL]);
/**
 * Units of other types cast without a line above them, whatever the skill.
 */
const SHOUTERS: ReadonlySet<number> = new Set([
    ObjectTypes.TYPE_PC,
    ObjectTypes.TYPE_DISGUISED,
    ObjectTypes.TYPE_PET,
    ObjectTypes.TYPE_HOM,
    ObjectTypes.TYPE_MERC,
    ObjectTypes.TYPE_ELEM,
]);
/** The circle around a caster, by the element of the cast. */
const CAST_AURAS = [
    EffectIds.EF_BEGINSPELL,
    EffectIds.EF_BEGINSPELL2,
    EffectIds.EF_BEGINSPELL5,
    EffectIds.EF_BEGINSPELL3,
    EffectIds.EF_BEGINSPELL4,
    EffectIds.EF_BEGINSPELL7,
    EffectIds.EF_BEGINSPELL6,
    EffectIds.EF_DARKCASTING,
    EffectIds.EF_BEGINSPELL6,
    EffectIds.EF_DARKCASTING,
];
/**
 * The set drops the auras that the list above repeats. The ground mark belongs here too, because
 * aim attaches it to the caster and not to a target.
 */
const CAST_EFFECTS = new Set([...CAST_AURAS, EffectIds.EF_GROUNDSAMPLE]);
/** Skills that a hunter's animal performs. */
const ANIMAL_SKILLS: Readonly<Record<number, 'falcon' | 'wug' | undefined>> = {
    [SKID.HT_BLITZBEAT]: 'falcon',
    [SKID.SN_FALCONASSAULT]: 'falcon',
    [SKID.RA_WUGSTRIKE]: 'wug',
    [SKID.RA_WUGBITE]: 'wug',
};
const ANIMAL_MS_A_CELL = 35;
const COUNTER_STANCE_MS = 1000;
/**
 * How long the casting pose is held after the cast, because the skill may arrive late. If no target is left, it never
 * arrives.
 */
const LATE_SKILL_MS = 500;
/**
 * Upper limit for the motion time from the packet. The hit and its effects are scheduled by that
 * time, so a huge value would put them off almost indefinitely.
 */
const MAX_SKILL_MOTION_MS = 9999;
const HEAL_SOUND = '_heal_effect.wav';

/**
 * Does nothing for units that don't shout and for silent skills. A skill without a known name is
 * still announced, with the fallback text. Without a colour, the choice is left to the dialog.
 */
function shout(caster: Entity, skillId: number, color?: string): void {
    if (!SHOUTERS.has(caster.objecttype) || SilentSkills.has(skillId)) return;
    caster.dialog.set(`${getSkillName(skillId) || 'Unknown Skill'} !!`, color);
}

/** Sends an animal to its prey. A falcon flies past it; a wolf stops beside it. */
function sendAnimal(animal: Entity, x: number, y: number): void {
    const isFalcon = animal.objecttype === ObjectTypes.TYPE_FALCON;
    animal.walk.speed = ANIMAL_MS_A_CELL;
    // The walk starts from where the animal is now, not from its owner, so a second order in
    // mid-flight continues from there.
    animal.walkToNonWalkableGround(animal.position[0], animal.position[1], x, y, isFalcon ? 0 : 1, isFalcon, true);
}

/** Turns the caster to its target, which is marked for as long as the cast takes. */
function aim(caster: Entity, { targetID, xPos, yPos, SKID: skillId, delayTime: duration }: Cast): void {
    const target = EntityManager.get(targetID);
    // A missing target and a cast on oneself both go on to the ground branch. There, a 0 in either
    // coordinate means that the cast has no position, and the caster keeps its direction.
    if (target && target !== caster) {
        caster.lookTo(target.position[0], target.position[1]);
        // The caster's id goes along as the cause, since removeCastSigns finds the marks of a cast
        // by it. A cast without duration turns the caster but leaves no mark.
        if (duration) showEffect(target, EffectIds.EF_LOCKON, { duration, otherAID: caster.GID });
    } else if (xPos && yPos) {
        caster.lookTo(xPos, yPos);
        const position = [xPos, yPos, WalkGrid.getCellHeight(xPos, yPos)];
        if (duration)
            showEffect(caster, EffectIds.EF_GROUNDSAMPLE, { skillId, position, duration, otherAID: caster.GID });
    }
}

/**
 * Starts everything that announces a cast: bar, pose, shout, effects, mark and aura. Instant casts
 * also come through here with a duration of 0, so the parts that need time check for it. A caster
 * out of sight is ignored altogether.
 */
export function onSkillCast(cast: Cast): void {
    const { AID, SKID: skillId, delayTime: duration } = cast;
    const caster = EntityManager.get(AID);
    if (!caster) return;
    const { hideCastBar, hideCastAura } = SkillEffectTable[skillId] ?? {};
    if (duration && !hideCastBar) caster.cast.set(duration);
    if (caster.objecttype === ObjectTypes.TYPE_PC) {
        const { SKILL, READYFIGHT } = caster.ACTION;
        // The ready pose runs until the cast and the grace time are over. With a cast of 1000 ms
        // that starts at tick 20000, it ends at 21500.
        const end = loop(READYFIGHT, Renderer.tick + duration + LATE_SKILL_MS);
        // The pose is held under the key 'cast', by which onCastCancel ends it. An instant cast
        // holds nothing: it plays the skill motion once and goes on to the ready pose.
        if (duration) caster.pose.hold('cast', 'SKILL', { play: false, next: end });
        else caster.setAction(playOnce(SKILL, loop(READYFIGHT)));
    }
    const player = getPlayer();
    if (player) player.lastSKID = skillId;
    if (skillId === SKID.KN_AUTOCOUNTER) {
        // The stance gets a bar of its own, whatever duration the packet gave. The session flag is
        // set just for the player's own character, and onCastCancel reads and clears it when the
        // stance ends.
        caster.cast.set(COUNTER_STANCE_MS);
        if (caster === player) Session.underAutoCounter = true;
    }
    if (skillId === SKID.HT_DETECTING && caster.falcon) sendAnimal(caster.falcon, cast.xPos, cast.yPos);
    shout(caster, skillId, 'white');
    EffectManager.spamSkillCast(skillId, AID, null, cast.targetID);
    aim(caster, cast);
    // The element is the index into the list: property 3 gives EF_BEGINSPELL3. A number beyond the
    // list, such as 12, falls back to the first aura.
    if (duration && !hideCastAura) showEffect(caster, CAST_AURAS[cast.property] ?? CAST_AURAS[0], { duration });
}

/** Takes away what announces a unit's cast: the circles around it, and its marks on its targets. */
export function removeCastSigns(AID: number): void {
    // Nobody records which aura a cast has shown, so all the possible ones are removed.
    for (const effectId of CAST_EFFECTS) removeEffects(AID, effectId);
    // A mark belongs to its target. Those on the caster himself warn of the casts of others, which go on.
    EffectManager.removeCausedBy(LockOnEffect, AID);
}

/**
 * Undoes what onSkillCast began, for any unit in sight. An id of 0 counts as no unit. What follows
 * the signs concerns only the player's own auto counter.
 */
export function onCastCancel({ AID }: PacketOf<Replies['DISPEL']>): void {
    const caster = AID ? EntityManager.get(AID) : null;
    if (!caster) return;
    caster.cast.clean();
    caster.pose.end('cast');
    removeCastSigns(AID);
    for (const kind of [MagicTargetEffect, EntityCylinderEffect]) EffectManager.remove(kind, AID);
    if (caster !== getPlayer() || !Session.underAutoCounter) return;
    // A character that has died gets no closing effect, but the flag is cleared all the same.
    // Otherwise, the next cancelled cast would count as the end of a stance.
    if (caster.life.hp > 0) showEffect(caster, EffectIds.EF_AUTOCOUNTER);
    Session.underAutoCounter = false;
}

/** Shows the result of a heal or a theft. In these packets, the field for the level holds the amount. */
function showOutcome({ SKID: skillId, level }: SkillUse, target: Entity): void {
    if (HEALS.has(skillId)) {
        Damage.add(level, target, Renderer.tick, undefined, DamageType.HEAL);
        Sound.playPosition(HEAL_SOUND, target.position);
    } else if (skillId === SKID.RG_STEALCOIN) {
        chatLog.add(`You got ${level} zeny.`, ChatType.BLUE, ChatFilter.ITEM);
    } else if (skillId === SKID.GC_ROLLINGCUTTER && target.RollCounter > 0) {
        // The counter comes from the ROLLINGCUTTER status. The sum relies on consecutive effect
        // ids: a counter of 1 gives EF_ROLLING1, and 3 gives the id two further on. A counter of 0
        // would give the id before the first, hence the check.
        showEffect(target, EffectIds.EF_ROLLING1 + target.RollCounter - 1);
    } else if (skillId === SKID.TK_SEVENWIND && level) {
        // Counts from the first id in the same way, so level 0 must be left out here too.
        showEffect(target, EffectIds.EF_BEGINASURA1 + level - 1);
    }
}

/** Handles a skill without damage. */
export function onSkillUse(use: SkillUse): void {
    const { SKID: skillId, srcAID, targetAID } = use;
    const source = EntityManager.get(srcAID);
    const target = EntityManager.get(targetAID);
    // Either unit may be out of sight. A source alone still shouts and moves, and a target alone
    // still shows the outcome and the effects.
    if (source) {
        shout(source, skillId, 'white');
        takeSkillPose(source, skillId, Renderer.tick);
    }
    if (!target) return;
    if (source !== target) source?.lookTo(target.position[0], target.position[1]);
    showOutcome(use, target);
    EffectManager.spamSkill(skillId, targetAID, null, null, srcAID);
    // The success effect comes on top of the ordinary one, which plays whatever the result.
    if (use.result === 1) EffectManager.spamSkillSuccess(skillId, targetAID, null, srcAID);
}

function launch({ SKID: skillId, attackMT, level }: SkillHit, attacker: Entity, target: Entity | null): void {
    attacker.attack_speed = attackMT;
    // The tick lies two motions ahead: with an attackMT of 400, it is 800 ms from now.
    attacker.amotionTick = Renderer.tick + 2 * attackMT;
    // A negative level keeps the attacker silent, while level 0 still shouts.
    if (level >= 0) shout(attacker, skillId);
    if (takeSkillPose(attacker, skillId, Renderer.tick, attackMT)) remarkOnHunt(attacker);
    const kind = ANIMAL_SKILLS[skillId];
    // Both steps may come up empty: the skill may not be an animal's, or the attacker may have no
    // such animal with it.
    const animal = kind && attacker[kind];
    if (animal && target) sendAnimal(animal, target.position[0], target.position[1]);
}

/**
 * Shows the effects and numbers of each hit. The packet holds the damage of all hits together, so
 * each number is an equal share. For 90 damage in 3 hits, the numbers are 30, 30, 30 and the
 * totals 30, 60, 90. With a count of 0, the loop doesn't run, so nothing is divided by 0.
 */
function showHits({ SKID: skillId, AID, damage, count, attackMT }: SkillHit, target: Entity): void {
    const isKick = KickComboSkills.has(skillId);
    // Players as targets get single numbers without a running total.
    const hasTotal = count > 1 && target.objecttype !== ObjectTypes.TYPE_PC;
    for (let hit = 0; hit < count; hit++) {
        const startTick = Renderer.tick + MULTI_HIT_INTERVAL * hit;
        // Each hit lands one motion after its own start. The third hit thus lands two intervals
        // and one attackMT from now.
        const hitTick = startTick + attackMT;
        EffectManager.spamSkillBeforeHit(skillId, target.GID, startTick, AID, hitTick);
        EffectManager.spamSkillHit(skillId, target.GID, hitTick, AID);
        const combo =
            (isKick ? DamageType.COMBO_B : DamageType.COMBO) | (hit === count - 1 ? DamageType.COMBO_FINAL : 0);
        // The combo style goes either on the totals or, for kicks without a total, on the hit
        // itself. Other hits get the default style.
        showNumber(damage / count, target, hitTick, undefined, isKick && !hasTotal ? combo : undefined);
        // The damage is multiplied before it is divided. Otherwise, rounding could make the last total smaller than the
        // damage.
        if (hasTotal) showNumber((damage * (hit + 1)) / count, target, hitTick, undefined, combo);
    }
}

/** Handles a skill with damage. */
export function onSkillNotify(packet: SkillHit): void {
    const { SKID: skillId, AID, targetID, action } = packet;
    // Keeps the motion between 1 and 9999 ms: 0 becomes 1, and 20000 becomes 9999.
    const attackMT = Math.min(Math.max(packet.attackMT, 1), MAX_SKILL_MOTION_MS);
    // The helpers below must get this copy and not the packet, so that they all work with the
    // limited motion and hit count.
    const hit = { ...packet, attackMT, count: Math.min(packet.count, MOST_HITS) };
    const attacker = EntityManager.get(AID);
    const target = EntityManager.get(targetID);
    if (attacker) launch(hit, attacker, target);
    if (!target) return;
    // Zero damage shows neither a number nor a flinch. The same goes for a plain skill action on
    // oneself, whatever damage it carries.
    if (hit.damage && !(attacker === target && action === ActionTypes.SKILL)) {
        scheduleHurt(hit, target);
        showHits(hit, target);
    }
    // This stands outside the damage check, so a skill that does no damage can still push its
    // target.
    pushTo(target, hit.xPos, hit.yPos);
    // For splash, the hits above are all that is shown. The release and the main effect play only
    // for the other actions.
    if (!attacker || action === ActionTypes.SPLASH) return;
    EffectManager.spamSkillRelease(skillId, targetID, Renderer.tick, AID);
    // Starts with the landing of the first hit in showHits, while the release effect above starts
    // at once.
    EffectManager.spamSkill(skillId, targetID, null, Renderer.tick + attackMT, AID);
}

export function onSkillUnitEntry({ job, xPos, yPos, AID, creatorAID }: PacketOf<Replies['SKILL_ENTRY']>): void {
    // The effect is filed under the id of the ground unit itself, by which onSkillUnitDisappear
    // removes it. The creator is just passed along.
    EffectManager.spamSkillZone(job, xPos, yPos, AID, creatorAID);
}

export function onSkillUnitDisappear({ AID }: PacketOf<Replies['SKILL_DISAPPEAR']>): void {
    removeEffects(AID);
    // The unit must be fetched before its id is removed, because afterwards the lookup can't find
    // it. Effects go by id alone, so they are removed even if there is no such unit.
    const unit = EntityManager.get(AID);
    EntityManager.removeGID(AID);
    unit?.remove();
}
