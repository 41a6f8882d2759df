import type { PacketReader } from '../layout/PacketReader';
import { record } from '../layout/record';

/** A skill as the server lists it, without its name. */
export const readSkill = (r: PacketReader) => ({
    SKID: r.u16(),
    type: r.i32(),
    level: r.i16(),
    spcost: r.i16(),
    attackRange: r.i16(),
    upgradable: r.u8(),
});

/** A skill of the player, the guild or a companion. */
export const SKILL = record((r) => ({
    SKID: r.u16(),
    type: r.i32(),
    level: r.i16(),
    spcost: r.i16(),
    attackRange: r.i16(),
    skillName: r.bin(24),
    upgradable: r.u8(),
}));

/** The new level of a skill that is listed already. */
export const readSkillUpdate = (r: PacketReader) => ({
    SKID: r.u16(),
    level: r.i16(),
    spcost: r.i16(),
    attackRange: r.i16(),
    upgradable: r.u8(),
});
