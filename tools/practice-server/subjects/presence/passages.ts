/*
 * Spawns a portal for each entry of `PASSAGES` and moves players who come within a distance of 1.
 * Each `stepped` event is checked against the list, and the first match decides between a warp and
 * a change of server.
 */
import { subject } from '../../Subject';
import { distance, MAPS, type Place } from '../../world/maps';
import { Player } from '../../world/Player';

const PORTAL_JOB = 45;

interface Passage extends Place {
    readonly to: Place;
    readonly changesServer?: boolean;
}

/**
 * Arrivals lie beyond a portal's reach: [24, 33] is four cells from the way back at [24, 37], so a
 * player isn't sent straight back.
 */
export const PASSAGES = {
    toOrchard: { map: MAPS.meadow, cell: [44, 19], to: { map: MAPS.orchard, cell: [24, 33] } },
    toMeadow: { map: MAPS.orchard, cell: [24, 37], to: { map: MAPS.meadow, cell: [44, 23] } },
    toOtherServer: { map: MAPS.orchard, cell: [24, 12], to: { map: MAPS.meadow, cell: [44, 44] }, changesServer: true },
} as const satisfies Record<string, Passage>;

/** Portals, which take a player who steps on or beside them. */
export const passages = subject((world) => {
    const all: readonly Passage[] = Object.values(PASSAGES);
    for (const { map, cell } of all) world.spawn({ name: 'Passage', job: PORTAL_JOB, map, cell });

    world.stepped.on((unit) => {
        const passage = all.find(({ map, cell }) => map === unit.map && distance(cell, unit.cell) <= 1);
        if (!passage || !(unit instanceof Player)) return;
        if (passage.changesServer) unit.moveToOtherServer(passage.to);
        else unit.warp(passage.to);
    });
    return {};
});
