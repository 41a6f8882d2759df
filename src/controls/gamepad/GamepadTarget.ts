/*
 * Chooses whom the gamepad's attack aims at, trying monsters before other players and ending at
 * the player's own character. It also passes an entity on to the map's focus. The choice itself
 * keeps no state and moves no focus.
 */
import type { Entity } from '../../entities/Entity';
import { EntityManager } from '../../entities/EntityManager';
import { ObjectTypes } from '../../entities/entityTypes';
import { getPlayer } from '../../entities/getPlayer';
import { ControlsPreferences } from '../../preferences/ControlsPreferences';
import { moveFocus } from '../map/moveFocus';

const LOWEST_HP = 1;

const { TYPE_MOB, TYPE_PC } = ObjectTypes;

/**
 * Null in any other target mode, which lets getEntity go on to the closest entity. A player is
 * looked up only when there is no monster, however low that player's HP is.
 */
function findWeakest(player: Entity): Entity | null {
    if (ControlsPreferences.attackTargetMode !== LOWEST_HP) return null;
    return EntityManager.getLowestHpEntity(player, TYPE_MOB) ?? EntityManager.getLowestHpEntity(player, TYPE_PC);
}

/** Finds the target of the gamepad's attack. */
export const GamepadTarget = {
    /** Prefers a monster to another player. Without either it is the player's own character. */
    getEntity(): Entity | undefined {
        const player = getPlayer();
        if (!player) return undefined;
        return (
            findWeakest(player) ||
            EntityManager.getClosestEntity(player, TYPE_MOB) ||
            EntityManager.getClosestEntity(player, TYPE_PC) ||
            player
        );
    },

    focus: (entity: Entity): void => moveFocus(entity),
};
