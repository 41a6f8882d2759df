import { ByteWriter } from '../../../sample-game/writers/ByteWriter';
import type { Connection } from '../../Connection';
import { packet } from '../../PacketWriter';
import type { RequestReader } from '../../RequestReader';
import { noAnswer, subject } from '../../Subject';
import type { Player } from '../../world/Player';
import { POSTURE, VANISH } from '../../world/Unit';

const TO_CHARACTER_SELECT = 1;

/** Entering and leaving the map servers. */
export const session = subject((world) => {
    const isRecent = world.settings.clientDate >= 20_180_307;

    /** Ends the character's stay, and leaves its connection open. */
    function release(player: Player): void {
        if (!player.connection) return;
        world.remove(player, VANISH.EXIT);
        player.connection.player = undefined;
        player.connection = undefined;
        world.left.emit(player);
    }

    /** Connects a character to this connection, and closes those of other characters of the same account. */
    function attach(player: Player, connection: Connection): void {
        for (const other of player.account.characters) {
            if (other === player) continue;
            other.connection?.close();
            release(other);
        }
        const earlier = player.connection;
        if (earlier) earlier.player = undefined;
        // After a move to the other map server, the client closes the old connection itself.
        if (earlier?.role === connection.role) earlier.close();
        world.remove(player);
        player.connection = connection;
        connection.player = player;
        connection.closed.on(() => connection.player && release(connection.player));
    }

    function enter(connection: Connection, r: RequestReader): void {
        const [accountId, characterId, authCode] = [r.u32(), r.u32(), r.u32()];
        const player = world.findLoggedIn(accountId, authCode)?.chosen;
        connection.send(isRecent ? packet(0x0283, 6).u32(accountId) : new ByteWriter().u32(accountId));
        if (player?.characterId !== characterId) {
            connection.send(packet(0x0074, 3).u8(0));
            return;
        }
        const wasOnline = player.isOnline;
        if (player.isDead) player.hp = player.maxHp;
        player.posture = POSTURE.STANDING;
        attach(player, connection);
        const accepted = isRecent ? packet(0x02eb, 13) : packet(0x0073, 11);
        accepted.u32(world.tick).position(player.cell).u8(5).u8(5);
        player.send(isRecent ? accepted.u16(0) : accepted); // the font
        if (!wasOnline) world.entered.emit(player);
    }

    function arrive(player: Player): void {
        world.add(player);
        world.ready.emit(player);
    }

    function returnToSavePoint(player: Player): void {
        player.revive();
        player.warp(player.savePoint);
    }

    function leave(player: Player, answer: ByteWriter): void {
        player.send(answer);
        release(player);
        if (player.isDead) player.warp(player.savePoint);
    }

    function restart(player: Player, type: number): void {
        if (type === TO_CHARACTER_SELECT) leave(player, packet(0x00b3, 3).u8(type));
        else returnToSavePoint(player);
    }

    return {
        attach,
        entries: [
            [isRecent ? 0x0436 : 0x0072, world.isLatest ? 23 : 19, enter],
            [0x0082, 2, (connection) => connection.send(packet(0x0083, 2))], // the client quits after having left
        ],
        requests: [
            [0x007d, 2, arrive],
            [0x0447, 2, noAnswer], // the player may act again
            [0x08c9, 2, noAnswer], // the cash shop's list, asked for after the first map
            [0x0b1c, 2, noAnswer], // tells that the client is still there
            [isRecent ? 0x0360 : 0x007e, 6, (player) => player.send(packet(0x007f, 6).u32(world.tick))],
            [0x00b2, 3, (player, r) => restart(player, r.u8())],
            [0x0082, 2, (player) => leave(player, packet(0x0083, 2))],
            [0x018a, 4, (player) => leave(player, packet(0x018b, 4).u16(0))],
        ],
    };
});
