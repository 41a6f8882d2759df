import type { Entity } from '../../entities/Entity';
import { ObjectTypes } from '../../entities/entityTypes';

const RADIUS_CELLS = 18;

export interface Species {
    /** The job id that these monsters share. */
    readonly id: number;
    readonly name: string;
    readonly lv: number;
    /** The id of the nearest monster of this species. `distance` is the distance to the same monster. */
    gid: Entity['GID'];
    distance: number;
    count: number;
    /** The sprite file of the body; empty if none is known yet. */
    spr: string;
}

/** Groups the living monsters around the player by job and name. The nearest species comes first. */
export function nearbySpecies(entities: Iterable<Entity>, player?: Entity, radius = RADIUS_CELLS): Species[] {
    if (!player) return [];
    const found = new Map<string, Species>();
    for (const entity of entities) {
        const { position, GID: gid } = entity;
        const id = Number(entity.job);
        const distance = Math.hypot(position[0] - player.position[0], position[1] - player.position[1]);
        if (entity.objecttype !== ObjectTypes.TYPE_MOB || entity.isDead() || distance > radius) continue;
        if (!Number.isInteger(id) || id <= 0) continue;
        const name = entity.display.name || `Monster ${id}`;
        const key = `${id}:${name}`;
        const lv = Math.max(entity.level, 0);
        const species = found.get(key) ?? { id, name, lv, gid, distance, count: 0, spr: '' };
        found.set(key, species);
        species.count++;
        species.spr ||= entity.files.body.spr ?? '';
        if (distance < species.distance) Object.assign(species, { gid, distance });
    }
    return [...found.values()].sort((a, b) => a.distance - b.distance || a.id - b.id);
}
