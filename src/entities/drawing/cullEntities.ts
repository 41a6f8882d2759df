import { party } from '../../player/company/party';
import type { Entity } from '../Entity';
import { entitySet, squaredDistance } from '../entitySet';
import { ObjectTypes } from '../entityTypes';
import { getPlayer } from '../getPlayer';
import { graphicsSettings } from './graphicsSettings';
import { isDrawn } from './isDrawn';

/** Number of other players drawn in the phone's performance mode. */
const MAX_PLAYERS = 9;

/** The nearest other players of this frame, by distance and then by GID. */
const nearest: Entity[] = [];

const isPlayer = ({ objecttype }: Entity) =>
    objecttype === ObjectTypes.TYPE_PC || objecttype === ObjectTypes.TYPE_DISGUISED;

/** Whether the player has chosen not to see this other player. */
function isUnwanted(entity: Entity): boolean {
    const { mobilePlayerVisibility } = graphicsSettings;
    if (mobilePlayerVisibility === 'self') return true;
    if (mobilePlayerVisibility !== 'party') return false;
    return !party.has(entity.display.name);
}

function isNearer(a: Entity, b: Entity, player: Entity): boolean {
    const difference = squaredDistance(a, player) - squaredDistance(b, player);
    return difference < 0 || (difference === 0 && Number(a.GID) < Number(b.GID));
}

function keepIfNear(entity: Entity, player: Entity): void {
    let place = nearest.length;
    while (place > 0 && isNearer(entity, nearest[place - 1], player)) place--;
    if (place >= MAX_PLAYERS) return;
    if (nearest.length === MAX_PLAYERS) nearest.pop();
    nearest.splice(place, 0, entity);
}

/**
 * Hides an entity together with its name and bars. The player's own name and bars stay in view while the character
 * hides.
 */
function setCulled(entity: Entity, isCulled: boolean): void {
    entity.culled = isCulled;
    entity.drawing.hideOverlays(isCulled || (entity !== getPlayer() && !isDrawn(entity)));
}

/** A hunter's animal is seen with its owner or not at all. */
const isAnimal = ({ objecttype }: Entity) =>
    objecttype === ObjectTypes.TYPE_FALCON || objecttype === ObjectTypes.TYPE_WUG;

/**
 * Hides entities out of view, players whom the player doesn't want to see and, in the phone's performance mode, all but
 * the nearest players.
 */
export function cullEntities(): void {
    const { list } = entitySet;
    const player = getPlayer();
    const center = graphicsSettings.performanceMode ? player : undefined;
    const maxDistance = graphicsSettings.viewArea ** 2;
    const isCrowdThinned = graphicsSettings.mobilePerformanceMode === true;
    const isOutOfView = (entity: Entity) => center !== undefined && squaredDistance(entity, center) > maxDistance;
    const isHiddenPlayer = (entity: Entity) => !entity.remove_tick && isUnwanted(entity);

    nearest.length = 0;
    for (const entity of list) {
        // Walks advance only when an entity is drawn, so a culled one is moved here. Otherwise it would reappear far
        // behind.
        if (entity.culled && entity.walk.total > 0) entity.walkProcess();
        if (!player || !isCrowdThinned || entity === player || !isPlayer(entity) || entity.remove_tick) continue;
        if (!isUnwanted(entity) && !isOutOfView(entity)) keepIfNear(entity, player);
    }
    for (const entity of list) {
        if (isAnimal(entity)) continue;
        const isOtherPlayer = entity !== player && isPlayer(entity);
        const isLeftOut = isOtherPlayer && (isHiddenPlayer(entity) || (isCrowdThinned && !nearest.includes(entity)));
        setCulled(entity, isLeftOut || isOutOfView(entity));
        const { falcon, wug } = entity;
        if (falcon) setCulled(falcon, !isDrawn(entity) || isOutOfView(falcon));
        if (wug) setCulled(wug, !isDrawn(entity) || isOutOfView(wug));
    }
}
