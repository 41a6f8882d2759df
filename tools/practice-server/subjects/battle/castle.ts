/*
 * Sets up a treasure box or a guild flag beside a player, by chat command or by a call from other
 * code. The box is a monster that can be broken for its loot, the flag a plain unit with the
 * player's guild emblem.
 */
import { subject } from '../../Subject';
import type { Player } from '../../world/Player';
import { monsters } from './monsters';

const SOUTH = 4;
const TREASURE_BOX = { name: 'Treasure Box', job: 1324, maxHp: 30, attack: 0, drops: [505] };
const GUILD_FLAG = { name: 'Guild Flag', job: 722 };

/** The furnishings of a castle, which are 3D models and not sprites. */
export const castle = subject((world) => {
    // For a player on [45, 44] the box stands on [47, 44] and the flag on [43, 44].
    const beside = ({ map, cell: [x, y] }: Player, cells: number) => ({ map, cell: [x + cells, y], direction: SOUTH });
    const placeBox = (player: Player) => world.use(monsters).spawn({ ...TREASURE_BOX, ...beside(player, 2) });

    function raiseFlag(player: Player) {
        const { guildId, emblemVersion } = player.look;
        return world.spawn({ ...GUILD_FLAG, ...beside(player, -2), look: { guildId, emblemVersion } });
    }

    return { commands: { '@treasure': placeBox, '@flag': raiseFlag }, placeBox, raiseFlag };
});
