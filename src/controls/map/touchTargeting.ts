import { Session } from '../../core/state/Session';
import { spans } from '../../core/state/spans';
import { EntityManager } from '../../entities/EntityManager';
import { ObjectTypes } from '../../entities/entityTypes';
import { getPlayer } from '../../entities/getPlayer';
import { moveFocus } from './moveFocus';
import { targetSwitches } from './targetSwitches';

const RETARGET_MS = 500;

let nextRun: ReturnType<typeof setTimeout> | undefined;

/** Turns touch targeting on or off. While it is on, a touch selects a monster or player without attacking. */
export function toggleTouchTargeting(): void {
    if (Session.TouchTargeting && Session.AutoTargeting) toggleAutoTargeting();
    targetSwitches.set({ TouchTargeting: !Session.TouchTargeting });
}

/** Turns automatic targeting on or off. While it is on, the nearest monster is selected again and again. */
export function toggleAutoTargeting(): void {
    targetSwitches.set({ AutoTargeting: !Session.AutoTargeting });
    if (Session.AutoTargeting) focusNearestMonster();
}

function selectNearestMonster(): void {
    const player = getPlayer();
    const focused = EntityManager.getFocusEntity();
    const isChosenByHand = focused?.GID === Session.manualTargetGID && !focused.isDead();
    const monster = !isChosenByHand && player && EntityManager.getClosestEntity(player, ObjectTypes.TYPE_MOB);
    if (monster) moveFocus(monster);
}

/** Selects the nearest monster, unless the player has chosen a living one, and goes on with automatic targeting. */
export function focusNearestMonster(): void {
    clearTimeout(nextRun);
    if (Session.AutoTargeting && Session.Playing) {
        nextRun = setTimeout(spans.stay.bind(focusNearestMonster), RETARGET_MS);
    }
    selectNearestMonster();
}
