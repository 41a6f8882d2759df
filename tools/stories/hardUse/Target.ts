import { packet } from '../../practice-server/PacketWriter';
import type { Visitor } from '../helper/Visitor';
import type { Kind } from './forgePacket';

/**
 * The packet that is sent after others to learn when the client has handled them. The game has no handler for it, so
 * the run adds one.
 */
const MARK = 0x0187;

/** Messages that the client correctly logs about made-up values. Thrown errors are never among them. */
export const DUE_COMPLAINTS = [
    /^NO MSG|^missing picture|^Failed to load resource.*\/emblem\/download/,
    /^Attempted to read beyond packet bounds|^CHARACTER_INFO size error/,
    /^\[PACKET[._]ZC[._]\w+\] (- Unknown invType|- Error!|not implemented|Unknown Config Type)/,
    /^Main::onParameterChange\(\) - Unsupported type|^Unimplemented JobId|^Unknown mob type/,
    /^Failed to open roulette|^Roulette spin failed|^\[Roulette\]/,
    /^\[MacroDetectorHandlers\] The captcha picture is damaged/,
];

declare global {
    var lastMark: number | undefined;
}

/** A client on the map that is fed packets past the server's rules. */
export class Target {
    readonly visitor: Visitor;
    private marks = 0;

    constructor(visitor: Visitor) {
        this.visitor = visitor;
    }

    /**
     * Returns the kinds of packets that have a handler now. From then on, an error in a handler is reported together
     * with its packet. Otherwise the first error would end the connection, and a run could find only one.
     */
    watchHandlers(): Promise<Kind[]> {
        return this.visitor.read(({ PacketRegistry, PacketLengthTable, recoveryPacketLengths }, markId) => {
            console.log = () => {}; // a line for every packet would take most of the run's time
            const kinds = PacketRegistry.flatMap((entry, id) => {
                if (!entry?.callback) return [];
                const { name, callback } = entry;
                entry.callback = (fields) => {
                    try {
                        callback(fields);
                    } catch (error) {
                        reportStoryFault(`${(error as Error).stack}\n${name} ${JSON.stringify(fields).slice(0, 500)}`);
                    }
                };
                const length = PacketLengthTable.getPacketLength(id) || 0;
                const isFramed = !name.startsWith('ZC.') || length === recoveryPacketLengths()[id];
                return { id, name, length: isFramed ? length : 0 };
            });
            PacketRegistry[markId]!.callback = (mark) => {
                globalThis.lookAround?.(); // reads the texts before the next packet can replace them
                globalThis.lastMark = (mark as { AID: number }).AID;
            };
            return kinds;
        }, MARK);
    }

    /** Sends packets, and waits until the client has handled them. */
    async feed(packets: readonly Uint8Array[]): Promise<void> {
        await this.visitor.until((_, mark) => globalThis.lastMark === mark, this.send(packets));
    }

    /** Sends packets and returns a number. `lastMark` gets this number when the client has handled them all. */
    send(packets: readonly Uint8Array[]): number {
        this.visitor.player.send(Buffer.concat(packets), packet(MARK, 6).u32(++this.marks));
        return this.marks;
    }

    async untilDrawn(): Promise<void> {
        const tick = await this.visitor.read(({ Renderer }) => Renderer.tick);
        await this.visitor.until(({ Renderer }, seen) => Renderer.tick > seen, tick);
    }
}
