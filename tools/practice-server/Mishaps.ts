import type { World } from './world/World';

/** Tells which answers are meant: those with this packet id, or those whose bytes the function accepts. */
type AnswerMatch = number | ((bytes: Buffer) => boolean);

/** Matches a line that `player.tell` sends, by its beginning. */
export const toldLine =
    (beginning: string): AnswerMatch =>
    (bytes) =>
        bytes.length > 4 && bytes.readUInt16LE() === 0x008e && bytes.toString('latin1', 4).startsWith(beginning);

export type Direction = 'requests' | 'answers';

/** A break of the line that was ordered for a certain byte. */
interface Cut {
    readonly direction: Direction;
    bytesLeft: number;
    hasHappened: boolean;
}

interface Mishap {
    readonly match: AnswerMatch;
    readonly happen: (deliver: () => void) => void;
    times: number;
}

/** Faults that a test has ordered for the next answers of a kind, whichever player they go to. */
export class Mishaps {
    private readonly world: World;
    private readonly ordered: Mishap[] = [];
    private readonly cuts: Cut[] = [];

    constructor(world: World) {
        this.world = world;
    }

    drop(match: AnswerMatch, times = 1): void {
        this.ordered.push({ match, times, happen: () => {} });
    }

    repeat(match: AnswerMatch): void {
        const happen = (deliver: () => void) => {
            deliver();
            deliver();
        };
        this.ordered.push({ match, times: 1, happen });
    }

    delay(match: AnswerMatch, delayMs: number): void {
        this.ordered.push({ match, times: 1, happen: (deliver) => this.world.after(delayMs, deliver) });
    }

    /** Keeps the answers back until the function that it returns is called. */
    hold(match: AnswerMatch): () => void {
        const held: (() => void)[] = [];
        const mishap: Mishap = { match, times: Infinity, happen: (deliver) => held.push(deliver) };
        this.ordered.push(mishap);
        return () => {
            mishap.times = 0;
            for (const deliver of held.splice(0)) deliver();
        };
    }

    /**
     * Breaks the line after this many more bytes in one direction, even inside a packet. A second cut starts to count
     * after the first.
     */
    cutAfter(direction: Direction, bytes: number): Readonly<Cut> {
        const cut = { direction, bytesLeft: bytes, hasHappened: false };
        this.cuts.push(cut);
        return cut;
    }

    /** Called with all bytes on a line. If the line breaks among them, this returns how many still arrive. */
    findBreak(direction: Direction, length: number): number | undefined {
        const [cut] = this.cuts;
        if (cut?.direction !== direction) return undefined;
        if (cut.bytesLeft >= length) {
            cut.bytesLeft -= length;
            return undefined;
        }
        cut.hasHappened = true;
        this.cuts.shift();
        return cut.bytesLeft;
    }

    /** Called with every answer. It is sent to the player, unless a test has ordered a fault for it. */
    pass(answer: Uint8Array, deliver: () => void): void {
        const bytes = Buffer.from(answer.buffer, answer.byteOffset, answer.length);
        const fits = (match: AnswerMatch) =>
            typeof match === 'number' ? bytes.length > 1 && bytes.readUInt16LE() === match : match(bytes);
        const mishap = this.ordered.find(({ match, times }) => times > 0 && fits(match));
        if (!mishap) {
            deliver();
            return;
        }
        mishap.times--;
        mishap.happen(deliver);
    }
}
