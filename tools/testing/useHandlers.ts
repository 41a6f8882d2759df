import { afterEach, beforeAll, beforeEach, vi } from 'vitest';
import { clock } from '../../src/core/clock';
import { errorText } from '../../src/core/errorText';
import { PACKETVER } from '../../src/core/state/PACKETVER';
import { createMapState, Session } from '../../src/core/state/Session';
import type { EntityRecord } from '../../src/entities/applyEntityRecord';
import { Entity } from '../../src/entities/Entity';
import { EntityManager } from '../../src/entities/EntityManager';
import type { GameSocket } from '../../src/network/GameSocket';
import { NetworkManager } from '../../src/network/NetworkManager';
import { PacketLengthTable } from '../../src/network/PacketLengthTable';
import { PacketRegistry } from '../../src/network/PacketRegistry';
import { PacketReader } from '../../src/network/packets/layout/PacketReader';
import { type Incoming, sizeAt } from '../../src/network/packets/layout/reply';
import type { Request, RequestStructure } from '../../src/network/packets/layout/request';
import { chatLog } from '../../src/player/chat/chatLog';
import { Renderer } from '../../src/renderer/frame/Renderer';
import { TickTimers } from '../../src/renderer/frame/TickTimers';
import { WalkGrid } from '../../src/renderer/map/grid/WalkGrid';
import { UIVersionSelector } from '../../src/ui/window/UIVersionSelector';
import { type SampleGameOptions, useSampleGame } from './useSampleGame';

const GRID_SIDE = 40;
const PLAYER = { AID: 2_000_001, GID: 150_001, name: 'Rowan', cell: [20, 20] } as const;
/** In packets that are filled with this byte, no table knows the ids, and no count is negative. */
const UNKNOWN_BYTE = 0x6f;
/**
 * The length of test packets that have a variable length. It is longer than the fixed fields of any such packet, so
 * that it holds a few records as well.
 */
const LONG_PACKET_BYTES = 512;

interface HandlerGroup {
    init(): void;
}

const socket: GameSocket = { connected: true, send() {}, close() {} };

/** Reads a packet whose bytes are all the same. Returns undefined if that isn't a valid packet. */
function readFilled<T>(structure: Incoming<T>, byte: number, variableLength: number): T | undefined {
    const size = sizeAt(structure.size ?? -1, PACKETVER.value);
    const bytes = new Uint8Array(size > 0 ? size : variableLength).fill(byte);
    const reader = new PacketReader(bytes);
    reader.open(bytes, 0, bytes.length, size > 0 ? 2 : 4, structure.name);
    try {
        return reader.read(structure);
    } catch {
        return undefined;
    }
}

/** The shortest packet of a structure: numbers 0, texts and lists empty. */
function readZeros<T>(structure: Incoming<T>): T | undefined {
    for (let length = 4; length <= LONG_PACKET_BYTES; length++) {
        const packet = readFilled(structure, 0, length);
        if (packet) return packet;
    }
    return undefined;
}

/** A stay on a map as the handlers see it, with the test in the server's place. */
class TestStay {
    /** The player "Rowan", on cell (20, 20) of a flat map of 40 x 40 cells. Each test gets a new one. */
    player!: Entity;
    /** All requests of this test, the oldest first. */
    requests: object[] = [];
    /** All lines that the chat box got in this test. */
    lines: { text: string; type: number }[] = [];

    get texts(): string[] {
        return this.lines.map(({ text }) => text);
    }

    /** Hands a packet to its handler; the fields that are not given are zero or empty. */
    receive<T>(structure: Incoming<T>, fields: Partial<NoInfer<T>> = {}): void {
        const handler = PacketRegistry[structure.id ?? -1]?.callback;
        if (!handler) throw new Error(`Nobody handles ${structure.name}`);
        handler({ ...readZeros(structure), ...fields });
    }

    /** Lets bytes arrive on the connection, where they are cut and read as any server's. */
    async receiveBytes(bytes: ArrayLike<number>): Promise<void> {
        await PacketLengthTable.loading;
        socket.onMessage?.(Uint8Array.from(bytes));
    }

    /** Restores the connection, as after a short loss. */
    resume(): void {
        socket.onResume?.();
    }

    /** The requests of one structure. */
    sent<V>(Structure: RequestStructure<V>): Request<V>[] {
        return this.requests.filter((request): request is Request<V> => request instanceof Structure);
    }

    /** Puts a unit beside the player: a monster, unless the record says otherwise. */
    addUnit(GID: number, record: EntityRecord = {}): Entity {
        const [x, y] = PLAYER.cell;
        const unit = { objecttype: Entity.TYPE_MOB, GID, job: 1002, speed: 150, PosDir: [x + 2, y, 0] };
        return EntityManager.add(new Entity({ ...unit, ...record }));
    }

    /** Moves the game tick on and runs the tick timers that fall due. */
    pass(ms: number): void {
        Renderer.tick += ms;
        Session.serverTick += ms;
        TickTimers.process(Renderer.tick);
    }

    /**
     * Calls the handler of every hooked packet with zeros and with unknown ids, and returns the ones that have thrown
     * an error. `prepare` runs before each, with the unit id in the packet's fields.
     */
    findThrowingHandlers(prepare?: (unitId: number) => void): string[] {
        const muted = (['error', 'warn'] as const).map((level) => vi.spyOn(console, level).mockReturnValue());
        const faults = PacketRegistry.flatMap((entry) => {
            if (!entry?.callback) return [];
            const packets = [readZeros(entry.Struct), readFilled(entry.Struct, UNKNOWN_BYTE, LONG_PACKET_BYTES)];
            return packets.flatMap((packet, isUnknown) => {
                prepare?.(isUnknown ? UNKNOWN_BYTE * 0x01_01_01_01 : 0);
                try {
                    if (packet) entry.callback?.(packet);
                    return [];
                } catch (error) {
                    return `${entry.name}: ${errorText(error)}`;
                }
            });
        });
        for (const spy of muted) spy.mockRestore();
        return faults;
    }
}

function placePlayer(stay: TestStay): void {
    const cells = new Float32Array(GRID_SIDE * GRID_SIDE * 5).map((_, i) => (i % 5 === 4 ? WalkGrid.TYPE.WALKABLE : 0));
    WalkGrid.init({ width: GRID_SIDE, height: GRID_SIDE, cells });
    const { AID, GID, name, cell } = PLAYER;
    Object.assign(Session, { AID, GID, Playing: true, mapState: createMapState(), pet: {}, moveAction: undefined });
    stay.player = stay.addUnit(AID, { objecttype: Entity.TYPE_PC, job: 0, sex: 1, head: 1, PosDir: [...cell, 0] });
    stay.player.display.name = name;
    Session.Entity = stay.player;
}

/**
 * For the top of a browser test of handler groups: `const stay = useHandlers([MapMainHandlers])`. It brings the sample
 * game, chooses the windows' layouts, starts the groups once, and gives each test a new player and an empty map.
 */
export function useHandlers(groups: readonly HandlerGroup[], options: SampleGameOptions = {}): TestStay {
    const stay = new TestStay();
    useSampleGame({ sprites: true, ...options });

    beforeAll(() => {
        // Sets the configured client date again, because only a change loads the packet lengths.
        PACKETVER.value = Number(PACKETVER.value);
        NetworkManager.setSocketFactory(() => socket);
        NetworkManager.connect('127.0.0.1', 0, () => {});
        socket.onComplete?.(true);
        UIVersionSelector.selectAllDefaults();
        UIVersionSelector.selectAll();
        for (const group of groups) group.init();
        return chatLog.onLine(({ text, colorType: type = 0 }) => stay.lines.push({ text, type }));
    });

    beforeEach(() => {
        // Frames are stopped, so that the test itself moves the game tick.
        Renderer.stop();
        Renderer.tick = Math.floor(clock.now());
        TickTimers.process(Renderer.tick);
        stay.requests = [];
        stay.lines = [];
        // The request is built as well, so that one which could not be sent fails here too.
        const sending = vi.spyOn(NetworkManager, 'sendPacket').mockImplementation((request) => {
            request.build();
            stay.requests.push(request);
        });
        placePlayer(stay);
        return () => sending.mockRestore();
    });

    afterEach(() => {
        TickTimers.free();
        EntityManager.free();
        EntityManager.clearLifeCache();
        Session.Entity = undefined;
    });
    return stay;
}
