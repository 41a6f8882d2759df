/*
 * Strips the speaker's name from a line of public chat and passes the rest to a command in
 * `world.answers`, to the player's chat room or, failing both, to `player.say`. Emotions and the
 * count of players online are answered directly.
 */
import { packet } from '../../PacketWriter';
import { subject } from '../../Subject';
import type { Player } from '../../world/Player';
import { chatRooms } from './chatRooms';

/** Public chat, the subjects' commands in it, and emotions. */
export const speech = subject((world) => {
    function speak(player: Player, line: string): void {
        const speaker = `${player.name} : `;
        if (!line.startsWith(speaker)) throw new Error(`${player.name} speaks under another name`);
        const text = line.slice(speaker.length);
        const [word] = text.split(' ', 1);
        // `Object.hasOwn` keeps a word such as "toString" from matching an inherited property.
        // Without a match, `commands` is undefined and the line counts as chat.
        const { commands } = world.answers.find(({ commands }) => commands && Object.hasOwn(commands, word)) ?? {};
        if (commands) commands[word](player, text.slice(word.length).trim());
        else if (!world.use(chatRooms).sayInRoom(player, line)) player.say(text);
    }

    return {
        requests: [
            [0x00f3, -1, (player, r) => speak(player, r.text())],
            [0x00bf, 3, (player, r) => player.sendAround(packet(0x00c0, 7).u32(player.id).u8(r.u8()))],
            [0x00c1, 2, (player) => player.send(packet(0x00c2, 6).u32(world.playersOnline.length))],
        ],
    };
});
