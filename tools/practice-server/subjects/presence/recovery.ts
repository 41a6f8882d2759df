import { randomBytes } from 'node:crypto';
import { Emitter } from '../../../../src/core/Emitter';
import type { Connection } from '../../Connection';
import { packet } from '../../PacketWriter';
import type { RequestReader } from '../../RequestReader';
import { subject } from '../../Subject';
import type { Player } from '../../world/Player';
import { session } from './session';

const PLAIN = 1;
const PLANNED = 2;
type Protocol = typeof PLAIN | typeof PLANNED;

const LIFETIME_SECONDS = { [PLAIN]: 120, [PLANNED]: 180 };
const FLAG = { CREDENTIAL: 1, ELIGIBLE: 2, RESTORED: 8, TICKET: 16 } as const;
const COMMAND = { STOP: 3, QUERY: 8 } as const;
const RESUME_STOPPED = 2;
const SECRET_BYTES = 32;

interface Secret {
    readonly bytes: Buffer;
    readonly endsAt: number;
}

/** Lets a client resume its character after a lost connection or a planned restart. */
export const recovery = subject((world) => {
    const secrets = { [PLAIN]: new Map<Player, Secret>(), [PLANNED]: new Map<Player, Secret>() };
    /**
     * Fires when a player asks the server to stop everything that it does for the character by itself, such as
     * fighting.
     */
    const stopWished = new Emitter<[player: Player]>();
    let isDown = false;

    /**
     * Sends the secret for resuming. It stays the same until the player leaves the game, so that a frame that gets lost
     * does no harm.
     */
    function sendSecret(player: Player, protocol: Protocol, flags: number): void {
        const bytes = secrets[protocol].get(player)?.bytes ?? randomBytes(SECRET_BYTES);
        const seconds = LIFETIME_SECONDS[protocol];
        secrets[protocol].set(player, { bytes, endsAt: world.tick + seconds * 1000 });
        const frame = packet(0x0cf2, -1).text(`HVR${protocol}`, 4).u32(flags).u32(seconds);
        player.send(frame.u32(player.characterId).bytes(bytes));
    }

    function withdraw(player: Player): void {
        secrets[PLAIN].delete(player);
        secrets[PLANNED].delete(player);
    }

    const sendCredential = (player: Player) => sendSecret(player, PLAIN, FLAG.CREDENTIAL | FLAG.ELIGIBLE);

    function query(player: Player, command: number): void {
        if (command === COMMAND.QUERY) sendCredential(player);
        if (command === COMMAND.STOP) stopWished.emit(player);
    }

    function resume(connection: Connection, r: RequestReader): void {
        const [protocol, wish, characterId] = [r.u8() === PLANNED ? PLANNED : PLAIN, r.u8(), r.u32()] as const;
        const player = world.accounts.find(({ chosen }) => chosen?.characterId === characterId)?.chosen;
        const secret = player && secrets[protocol].get(player);
        if (isDown || !player || !secret?.bytes.equals(r.bytes()) || secret.endsAt < world.tick) {
            connection.close();
            return;
        }
        const wasOnline = player.isOnline;
        world.use(session).attach(player, connection);
        sendSecret(player, protocol, FLAG.RESTORED | (protocol === PLAIN ? FLAG.CREDENTIAL | FLAG.ELIGIBLE : 0));
        secrets[PLANNED].delete(player);
        if (!wasOnline) world.entered.emit(player);
        if (wish === RESUME_STOPPED) stopWished.emit(player);
        // The client has missed units that came and left, so it loads the map again.
        player.warp(player.isDead ? player.savePoint : player);
        player.revive();
    }

    /** Refuses every resumption until the function that it returns is called. */
    function goDown(): () => void {
        isDown = true;
        return () => {
            isDown = false;
        };
    }

    /**
     * Acts like a server that restarts: gives each player a ticket to come back with, closes the map connections, and
     * refuses resumptions until the returned function is called.
     */
    function restart(): () => void {
        for (const player of world.playersOnline) {
            sendSecret(player, PLANNED, FLAG.TICKET);
            player.connection?.close();
        }
        return goDown();
    }

    return {
        stopWished,
        sendCredential,
        goDown,
        restart,
        /** Whether the player's client has the secrets that it needs to resume. */
        canResume: (player: Player) => secrets[PLAIN].has(player),
        entries: [[0x0cf3, 40, resume]],
        requests: [
            [0x0cf0, 16, (player, r) => query(player, r.skip(1).u8())],
            [0x00b2, 3, (player) => player.isOnline || withdraw(player)], // the player returns to the character select
            [0x0082, 2, withdraw], // the player quits
            [0x018a, 4, withdraw],
        ],
    };
});
