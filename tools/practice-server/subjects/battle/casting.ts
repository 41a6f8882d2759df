/*
 * Turns a player's request for a skill into a timed cast and then into damage or healing. A
 * request is checked in `begin`, waits in `casts` for its cast time, and is checked again in
 * `finish` before it costs anything and takes effect. Being hurt, walking or leaving the map
 * removes the waiting cast. Cooldowns are kept apart from the casts, for each player and skill.
 */
import { type Cell, packet } from '../../PacketWriter';
import { subject } from '../../Subject';
import { distance } from '../../world/maps';
import type { Player } from '../../world/Player';
import { POSTURE, UNIT_TYPE, type Unit } from '../../world/Unit';
import { AIM, findSkill, learning, type Skill, type Use } from './learning';

const REFUSAL = { OTHER: 0, NO_SP: 1, TOO_SOON: 4 } as const;
const ACTION = { ONE_HIT: 6, MANY_HITS: 8 } as const;
const AREA_RADIUS = 2;
const MOTION_MS = [400, 300];

/**
 * One request, carried unchanged from `begin` to `takeEffect`. Its cell is the one handed over at
 * the start, and the range is measured to it both times.
 */
interface Cast {
    readonly caster: Player;
    readonly skill: Skill;
    readonly use: Use;
    readonly level: number;
    /** The target of a cast: a unit, or else a cell. */
    readonly target?: Unit;
    readonly cell: Cell;
}

function strikeWith({ caster, skill, use, level }: Cast, target: Unit): void {
    const damage = use.power * level;
    // A skill with a cast time shows one hit for each level. Fire Bolt at level 3 shows 3 hits for
    // 12 × 3 = 36 damage in total; Bash at level 3 shows a single hit of 42. Either way the damage
    // is dealt in one piece.
    const hits = use.castMs > 0 ? level : 1;
    const w = packet(0x01de, 33).u16(skill.id).u32(caster.id).u32(target.id).u32(caster.world.tick);
    w.i32(...MOTION_MS, damage).u16(level);
    caster.sendAround(w.u16(hits).u8(hits > 1 ? ACTION.MANY_HITS : ACTION.ONE_HIT));
    target.hurt(damage, caster);
}

function takeEffect(cast: Cast): void {
    const { caster, skill, use, level, target, cell } = cast;
    const { world } = caster;
    if (!target) {
        const w = packet(0x0117, 18).u16(skill.id).u32(caster.id).u16(level);
        caster.sendAround(w.u16(cell[0]).u16(cell[1]).u32(world.tick));
        // A skill on the ground harms monsters only; players in the area are passed over.
        for (const unit of world.unitsOn(caster.map)) {
            if (unit.type === UNIT_TYPE.MONSTER && distance(unit.cell, cell) <= AREA_RADIUS) strikeWith(cast, unit);
        }
    } else if (use.aim === AIM.ENEMY) {
        strikeWith(cast, target);
    } else {
        // The full amount is shown even if less is needed: healing 30 at 95 of 100 HP shows 30 and
        // ends at 100.
        const amount = use.power * level;
        caster.sendAround(packet(0x09cb, 17).u16(skill.id).i32(amount).u32(target.id).u32(caster.id).u8(1));
        world.findPlayer(target.id)?.set({ hp: Math.min(target.hp + amount, target.maxHp) });
    }
}

/** Casting skills on oneself, on a target and on the ground. A blow or a step breaks a cast. */
export const casting = subject((world) => {
    const cooldownEnds = new Map<Player, Record<string, number>>();
    // The function that cancels each waiting cast. An entry also means that the unit is casting
    // now.
    const casts = new Map<Unit, () => void>();

    // Runs for units that cast nothing too, such as a monster that is hurt. Only a cast that was
    // really waiting is announced as broken.
    function breakCast(unit: Unit): void {
        casts.get(unit)?.();
        if (casts.delete(unit)) unit.sendAround(packet(0x01b9, 6).u32(unit.id));
    }

    function findRefusal({ caster, skill, use, target, cell }: Cast): number | undefined {
        const isFoe = target?.type === UNIT_TYPE.MONSTER;
        const isThere = !target || (world.units.has(target.id) && target.map === caster.map && !target.isDead);
        // A place takes no target, an enemy has to be a monster, and the other aims take anything
        // but a monster. Healing a monster is therefore refused.
        const fits = use.aim === AIM.PLACE ? !target : target && isFoe === (use.aim === AIM.ENEMY);
        // Two cells more than the range are allowed: the client counts one more, and sees a walker farther on than the
        // server does.
        if (!isThere || !fits || distance(caster.cell, cell) > skill.range + 2) return REFUSAL.OTHER;
        // A skill that was never used counts as ready since tick 0. It is ready again on the very
        // tick at which its cooldown ends.
        if (casts.has(caster) || world.tick < (cooldownEnds.get(caster)?.[skill.key] ?? 0)) return REFUSAL.TOO_SOON;
        return caster.sp < skill.sp ? REFUSAL.NO_SP : undefined;
    }

    /** Whether a cast is refused. The caster is then told why. */
    function isRefused(cast: Cast): boolean {
        const cause = findRefusal(cast);
        if (cause === undefined) return false;
        const failure = packet(0x0110, 14).u16(cast.skill.id);
        cast.caster.send(
            failure
                .i32(Number(cause === REFUSAL.OTHER), 0)
                .u8(0)
                .u8(cause),
        );
        return true;
    }

    // The second check is needed because the target may have died or left during the cast. SP and
    // cooldown are charged only after it, so a broken cast costs nothing.
    function finish(cast: Cast): void {
        const { caster, skill, use } = cast;
        // This has to come before the check, which would otherwise find the caster still casting
        // and refuse with TOO_SOON.
        casts.delete(caster);
        if (isRefused(cast)) return;
        cooldownEnds.set(caster, { ...cooldownEnds.get(caster), [skill.key]: world.tick + use.cooldownMs });
        caster.set({ sp: caster.sp - skill.sp });
        caster.send(packet(0x043d, 8).u16(skill.id).u32(use.cooldownMs));
        takeEffect(cast);
    }

    function begin(caster: Player, wanted: number, skillId: number, cell: Cell | undefined, target?: Unit): void {
        const skill = findSkill(skillId);
        // A player who asks for level 10 but has learned level 3 casts at level 3.
        const level = skill ? Math.min(wanted, world.use(learning).levelOf(caster, skill.key)) : 0;
        // These requests are dropped without an answer: passive or unlearned skills, a target that
        // is gone, and a caster who is not standing.
        if (!skill?.use || level < 1 || !cell || caster.posture !== POSTURE.STANDING) return;
        const cast = { caster, skill, use: skill.use, level, target, cell };
        if (isRefused(cast)) return;
        caster.halt();
        const [x, y] = target ? [0, 0] : cell;
        const w = packet(0x0b1a, 29)
            .u32(caster.id)
            .u32(target?.id ?? 0);
        caster.sendAround(w.u16(x).u16(y).u16(skill.id).u32(0).u32(cast.use.castMs).u8(0).u32(0)); // no element
        // Instant skills take this way too. `finish` must not run before `after` returns, or the
        // entry set here would stay and block later casts.
        casts.set(
            caster,
            world.after(cast.use.castMs, () => finish(cast)),
        );
    }

    // An unknown target leaves the cell undefined, so `begin` drops the request instead of taking
    // it for a cast on the ground.
    function beginOnUnit(caster: Player, level: number, skillId: number, targetId: number): void {
        const target = world.units.get(targetId);
        begin(caster, level, skillId, target?.cell, target);
    }

    world.hurt.on(breakCast);
    world.removed.on(breakCast);

    return {
        requests: [
            [0x0438, 10, (player, r) => beginOnUnit(player, r.u16(), r.u16(), r.u32())],
            [0x0af4, 11, (player, r) => begin(player, r.u16(), r.u16(), [r.u16(), r.u16()])],
            [0x035f, 5, breakCast], // the caster walks away
        ],
    };
});
