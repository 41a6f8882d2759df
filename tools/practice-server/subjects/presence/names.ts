/*
 * Answers requests for the name of a unit or a character. `settings.clientDate` selects the
 * packets: before 20180307 a unit's name goes out alone, from then on a player's name comes with
 * its label. An id that isn't found gets no answer.
 */
import { packet } from '../../PacketWriter';
import { subject } from '../../Subject';
import { Player } from '../../world/Player';
import type { Unit } from '../../world/Unit';

/** A unit's name with its label. Send it around after the label has changed. */
export function describeName(unit: Unit) {
    const { id, name, label } = unit;
    if (unit.world.settings.clientDate < 20_180_307) return packet(0x0095, 30).u32(id).text(name, 24);
    if (!(unit instanceof Player)) return packet(0x0adf, 58).u32(id).u32(0).text(name, 24).zeros(24);
    const w = packet(0x0a30, 106).u32(id).text(name, 24);
    return w.text(label.party, 24).text(label.guild, 24).text(label.position, 24).u32(label.titleId);
}

export const names = subject((world) => {
    // Fixed when the subject is created, as it also selects the request ids below.
    const isRecent = world.settings.clientDate >= 20_180_307;

    function sendName(player: Player, id: number): void {
        const unit = world.units.get(id);
        if (unit) player.send(describeName(unit));
    }

    function sendCharacterName(player: Player, id: number): void {
        // Searches by character id, unlike `sendName`, whose id is the key in `world.units`.
        const name = world.players.find(({ characterId }) => characterId === id)?.name;
        if (name) player.send((isRecent ? packet(0x0af7, 32).u16(0) : packet(0x0194, 30)).u32(id).text(name, 24));
    }

    return {
        requests: [
            [isRecent ? 0x0368 : 0x0094, 6, (player, r) => sendName(player, r.u32())],
            [isRecent ? 0x0369 : 0x0193, 6, (player, r) => sendCharacterName(player, r.u32())],
        ],
    };
});
