import { getMapName } from '../../../db/lookups/maps';
import { getMessage } from '../../../db/lookups/messages';
import type { PacketOf } from '../../../network/hookPackets';
import { PACKET } from '../../../network/packets/PACKET';
import { sendRequest } from '../../../network/sendRequest';
import { NpcMenu } from '../../../windows/npcs/NpcMenu';

const TITLE_MESSAGE = 213;

/** Lets the player choose where a warp portal leads. */
export function offerWarpPlaces({ SKID, mapName }: PacketOf<typeof PACKET.ZC.WARPLIST>): void {
    const maps = mapName.filter(Boolean);
    // A colon in a name would split it into two rows.
    const names = maps.map((map) => getMapName(map, map).replaceAll(':', '-'));
    NpcMenu.show();
    NpcMenu.setTitle(getMessage(TITLE_MESSAGE));
    NpcMenu.setMenu([...names, 'Cancel'].join(':'), SKID);
    NpcMenu.onSelectMenu = (_, choice) => {
        NpcMenu.hide();
        NpcMenu.setTitle('');
        sendRequest(PACKET.CZ.SELECT_WARPPOINT, { SKID, mapName: maps[choice - 1] ?? 'cancel' });
    };
}
