/*
 * Builds the bare entity that effects and skill units hang on, and picks its object type from the
 * unit type. The entity isn't registered here: attachSprite, for one, passes it to EntityManager
 * itself.
 */
import { vec3 } from 'gl-matrix';
import { SkillUnitType } from '../../db/tables/skills/SkillUnitType';
import { Entity } from '../../entities/Entity';
import { type EntityId, ObjectTypes } from '../../entities/entityTypes';
import type { EffectPosition } from '../effectTypes';

/** Skill units that can be attacked. */
const SOLID_UNITS = new Set<number>([SkillUnitType.UNT_ICEWALL, SkillUnitType.UNT_REVERBERATION]);

/**
 * A trap left out of this set would become TYPE_EFFECT, and attachSprite could then take it for a
 * carrier of its own.
 */
const TRAPS = new Set<number>([
    SkillUnitType.UNT_TRAP,
    SkillUnitType.UNT_BLASTMINE,
    SkillUnitType.UNT_SKIDTRAP,
    SkillUnitType.UNT_ANKLESNARE,
    SkillUnitType.UNT_LANDMINE,
    SkillUnitType.UNT_SHOCKWAVE,
    SkillUnitType.UNT_SANDMAN,
    SkillUnitType.UNT_FLASHER,
    SkillUnitType.UNT_FREEZINGTRAP,
    SkillUnitType.UNT_CLAYMORETRAP,
    SkillUnitType.UNT_TALKIEBOX,
    SkillUnitType.UNT_MAGENTATRAP,
    SkillUnitType.UNT_COBALTTRAP,
    SkillUnitType.UNT_MAIZETRAP,
    SkillUnitType.UNT_VERDURETRAP,
    SkillUnitType.UNT_FIRINGTRAP,
    SkillUnitType.UNT_ICEBOUNDTRAP,
    SkillUnitType.UNT_ELECTRICSHOCKER,
    SkillUnitType.UNT_CLUSTERBOMB,
    SkillUnitType.UNT_ICEMINE,
]);

/**
 * Types in neither set count as plain effects, the kind that findCarrier reuses when it meets the
 * same id again.
 */
function findObjectType(unitType: number): number {
    if (SOLID_UNITS.has(unitType)) return ObjectTypes.TYPE_UNIT;
    return TRAPS.has(unitType) ? ObjectTypes.TYPE_TRAP : ObjectTypes.TYPE_EFFECT;
}

/**
 * Creates an invisible entity that carries an effect at a place on the map. With `unitType`, it is the ground unit of a
 * skill.
 */
export function createCarrier(GID: EntityId, position: EffectPosition, unitType = 0): Entity {
    const carrier = new Entity();
    carrier.GID = GID;
    carrier.objecttype = findObjectType(unitType);
    carrier.hideShadow = true;
    // Copies the numbers, so the carrier stays where it is when the caller's position changes
    // later.
    vec3.set(carrier.position, position[0], position[1], position[2]);
    return carrier;
}
