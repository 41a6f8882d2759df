import { subject } from '../../Subject';
import type { Player } from '../../world/Player';

/** Calls the `talk` of a unit when a player speaks to it. */
export const npcs = subject((world) => {
    world.spawn({
        name: 'Miller',
        cell: [50, 51],
        direction: 4,
        talk: (_, miller) => miller.say('The path to the south leads to the orchard.'),
    });

    function address(player: Player, id: number): void {
        const npc = world.units.get(id);
        if (npc?.map === player.map) npc.talk?.(player, npc);
    }

    return { requests: [[0x0090, 7, (player, r) => address(player, r.u32())]] };
});
