/*
 * Drives the recovery code through fake raw sockets on a faked clock, so minutes of silence,
 * waiting and sleep pass at once. `credential` and `restart` build what the server sends, and
 * `request` builds what the client must send on a new connection. `connect` opens one recovering
 * socket and records its raw sockets, states, received bytes and closes. A test then loses the
 * first raw socket with `lose`, moves the clock to the next attempt with `reopen`, and compares
 * those records. `RecoveryFrames`, which takes the credentials out of the byte stream, is tested
 * by itself first.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import type { GameSocket } from '../../network/GameSocket';
import { createRecoveryFactory } from './createRecoveryFactory';
import { RecoveryFrames } from './RecoveryFrames';
import type { RecoveryState } from './RecoverySocket';

const CHARACTER = 150_001;
const TIME = [0x7f, 0, 1, 2, 3, 4];
/**
 * The third and fourth bytes hold the frame's own length, 9, so a cut after five bytes leaves a
 * frame whose end is known but has not arrived.
 */
const CHAT = [0x8d, 0, 9, 0, 1, 2, 3, 4, 0];
const WALK = Uint8Array.of(0x5f, 0x03, 1, 2, 3);

/**
 * Bytes 0 to 19 are the header. Bytes 20 to 51 repeat one number as the secret, so a request shows
 * by that number which credential it used. A lifetime of 0 stands for the one that fits the
 * protocol, 180 seconds for '2' and 120 otherwise, while a character of 0 is written as it is.
 */
function credential(flags: number, { protocol = '1', secret = 7, character = CHARACTER, lifetime = 0 } = {}): number[] {
    const bytes = new Uint8Array(52).fill(secret, 20);
    const view = new DataView(bytes.buffer);
    bytes.set([0xf2, 0x0c, 52, 0, ...new TextEncoder().encode(`HVR${protocol}`)]);
    view.setUint32(8, flags, true);
    view.setUint32(12, lifetime || (protocol === '2' ? 180 : 120), true);
    view.setUint32(16, character, true);
    return [...bytes];
}

const restart = (flags: number, options = {}) => credential(flags, { protocol: '2', secret: 9, ...options });

describe('RecoveryFrames', () => {
    test('however the stream is cut, the credentials come out of it and the rest stays in order', () => {
        const stream = [...TIME, ...credential(3), ...CHAT, ...credential(1), ...credential(5), ...TIME];
        // Size 1 cuts within every header, and the last size gives the whole stream in one chunk,
        // with two credentials back to back.
        for (let size = 1; size <= stream.length; size++) {
            const taken: number[][] = [];
            const passed: number[] = [];
            const frames = new RecoveryFrames((frame) => taken.push([...frame]));
            for (let at = 0; at < stream.length; at += size) {
                passed.push(...frames.feed(Uint8Array.from(stream.slice(at, at + size))));
            }
            expect(passed).toEqual([...TIME, ...CHAT, ...TIME]);
            expect(taken).toEqual([credential(3), credential(1), credential(5)]);
        }
    });

    test('a chunk of more than a mebibyte is refused', () => {
        expect(() => new RecoveryFrames(() => {}).feed(new Uint8Array(1_048_577))).toThrow('buffer exceeded');
    });
});

class RawSocket implements GameSocket {
    connected = false;
    isClosed = false;
    readonly sent: number[][] = [];
    onComplete: GameSocket['onComplete'];
    onMessage: GameSocket['onMessage'];
    onClose: GameSocket['onClose'];

    send(data: ArrayBuffer | Uint8Array): void {
        this.sent.push([...new Uint8Array(data as ArrayBuffer)]);
    }

    /** Calls `onClose` at once, as the phone's sockets do. */
    close(): void {
        this.isClosed = true;
        this.onClose?.();
    }

    say(...packets: number[][]): void {
        this.onMessage?.(Uint8Array.from(packets.flat()).buffer);
    }
}

function connect({ isZone = true, isPlaying = true } = {}) {
    const raws: RawSocket[] = [];
    const states: RecoveryState[] = [];
    const heard: number[] = [];
    const closes: (string | undefined)[] = [];
    const createRaw = () => raws[raws.push(new RawSocket()) - 1];
    const controller = createRecoveryFactory(createRaw, { isPlaying: () => isPlaying, onState: (s) => states.push(s) });
    const socket = controller.create('host', 5121);
    socket.isZone = isZone;
    socket.onMessage = (data) => heard.push(...new Uint8Array(data as ArrayBuffer));
    socket.onClose = (reason) => closes.push(reason);
    raws[0].onComplete?.(true);
    /** Lets time pass until the next attempt, and opens its socket. */
    const reopen = () => {
        // A close must end the loop too, since no attempt follows it and the loop would never
        // stop. The last raw socket is then an old one.
        for (const count = raws.length; raws.length === count && closes.length === 0; ) vi.advanceTimersByTime(500);
        raws.at(-1)?.onComplete?.(true);
        return raws.at(-1)!;
    };
    // The packets come first, because a loss can be recovered only with a credential received
    // before it. Calling `onClose` directly leaves `isClosed` alone, so that flag shows only
    // closes made by the code under test.
    const lose = (...packets: number[][]) => {
        raws[0].say(...packets);
        raws[0].onClose?.();
    };
    return { controller, socket, raws, states, heard, closes, reopen, lose, stage: () => states.at(-1)?.stage };
}

/**
 * The bytes f1 49 02 00 are `CHARACTER` in little-endian order: 150001 is 0x000249f1.
 */
const request = (mode: number, stop: number, secret: number) => [
    ...[0xf3, 0x0c, mode, stop, 0xf1, 0x49, 0x02, 0],
    ...Array(32).fill(secret),
];

describe('RecoverySocket', () => {
    beforeEach(() => {
        vi.useFakeTimers();
        vi.spyOn(console, 'error').mockImplementation(() => {});
    });
    afterEach(() => {
        vi.useRealTimers();
        vi.restoreAllMocks();
    });

    test('a lost connection resumes, and nothing pressed or half received meanwhile is carried over', () => {
        const { socket, heard, closes, reopen, lose, stage } = connect();
        // The chat frame stops after five of its nine bytes. If those were kept, the frame would
        // take the first four bytes of the next connection's credential as its end.
        lose(credential(3), TIME, CHAT.slice(0, 5));
        socket.send(WALK);
        const raw = reopen();
        socket.send(WALK);
        expect([stage(), socket.connected]).toEqual(['retrying', false]);
        raw.say(credential(11), TIME);
        socket.send(WALK);
        expect(raw.sent).toEqual([request(1, 1, 7), [...WALK]]);
        expect([stage(), socket.connected, heard, closes]).toEqual(['restored', true, [...TIME, ...TIME], []]);
        vi.advanceTimersByTime(10_000);
        expect(raw.isClosed).toBe(false);
    });

    // Flags 3 and 5 let other tests resume, so bit 1 is needed together with bit 2 or bit 4. Flags
    // 1 lack both of the latter, and flags 6 have both but lack bit 1.
    test.each([
        { name: 'no eligibility bit', frame: credential(1) },
        { name: 'no credential bit', frame: credential(6) },
        { name: 'an empty secret', frame: credential(3, { secret: 0 }) },
        { name: 'no character in the game', frame: credential(3), isPlaying: false },
        { name: 'no map connection', frame: credential(3), isZone: false },
    ])('a loss with $name is final', ({ frame, ...options }) => {
        const { states, closes, lose } = connect(options);
        lose(frame);
        expect([states.map(({ stage }) => stage), closes.length, vi.getTimerCount()]).toEqual([['disconnected'], 1, 0]);
    });

    // A good credential comes before each of these frames, so a loss could be recovered, and yet
    // bad data must end the connection. `with(4, 0)` overwrites the first letter of the tag, 16 is
    // above the greatest flags of a plain credential, 15, and 180 is the lifetime of the other
    // protocol.
    test.each([
        ['Unsupported network frame 0x008a', [0x8a, 0]],
        ['Invalid network frame 0x008d', [0x8d, 0, 1, 0]],
        ['Invalid recovery reply', credential(3).with(4, 0)],
        ['Invalid recovery protocol', credential(3, { protocol: '3' })],
        ['Invalid recovery metadata', credential(16)],
        ['Invalid recovery metadata', credential(3, { lifetime: 180 })],
        ['Invalid restart recovery metadata', restart(16, { character: 0 })],
        ['Restart credential belongs to another character', restart(16, { character: 5 })],
        ['Empty restart credential', restart(16, { secret: 0 })],
    ])('"%s" ends the connection', (reason, frame) => {
        const { raws, closes } = connect();
        raws[0].say(credential(3), frame);
        expect([closes, raws[0].isClosed]).toEqual([[reason], true]);
    });

    test('a packet handler that throws ends the connection', () => {
        const { socket, raws, closes } = connect();
        socket.onMessage = () => {
            throw new Error('broken');
        };
        raws[0].say(credential(3), TIME);
        expect(closes).toEqual(['broken']);
    });

    test('attempts come after 1, 1, 2, 3, 4, 5, 5 seconds, and end after two minutes', () => {
        const { raws, closes, reopen, lose } = connect();
        lose(credential(5));
        const start = Date.now();
        // Every attempt opens and is closed unanswered. The times are the sums of the waits: 1, 1
        // + 1 = 2, 2 + 2 = 4, 4 + 3 = 7, and so on up to 21.
        const times = Array.from({ length: 7 }, () => {
            reopen().onClose?.();
            return (Date.now() - start) / 1000;
        });
        expect(times).toEqual([1, 2, 4, 7, 11, 16, 21]);
        // 21 + 98 = 119 seconds is still within the two minutes, and 6 more seconds make 125.
        vi.advanceTimersByTime(98_000);
        expect(closes).toEqual([]);
        vi.advanceTimersByTime(6000);
        expect([closes.length, vi.getTimerCount(), raws.slice(1).every((raw) => raw.isClosed)]).toEqual([1, 0, true]);
    });

    test('the poll asks for credentials, and takes twelve seconds of silence for a loss', () => {
        const { raws, states, stage } = connect();
        raws[0].say(credential(3));
        // One query every two seconds makes six in this time. The loss shows only in the two
        // seconds after that.
        vi.advanceTimersByTime(12_000);
        expect(raws[0].sent).toEqual(Array(6).fill([0xf0, 0x0c, 1, 8, 72, 86, 82, 50, 0, 0, 0, 0, 0, 0, 0, 1]));
        expect(states).toEqual([]);
        vi.advanceTimersByTime(2000);
        expect([stage(), raws[0].isClosed]).toEqual(['retrying', true]);
    });

    test.each([
        { server: 'whose answer was waiting keeps its connection', answer: credential(3), expected: undefined },
        { server: 'that has gone meanwhile is soon given up', answer: [], expected: 'retrying' },
    ])('after a pause of the page, a server $server', ({ answer, expected }) => {
        const { raws, stage } = connect();
        raws[0].say(credential(3));
        vi.advanceTimersByTime(2000);
        // Moves the date without running any timer, as when the phone halts the page. The long gap
        // alone must not count as silence of the server, which has had no chance to be heard.
        vi.setSystemTime(Date.now() + 60_000);
        vi.advanceTimersByTime(2000);
        raws[0].say(answer);
        vi.advanceTimersByTime(4000);
        expect(stage()).toBe(expected);
    });

    test('after an hour asleep, the first server that closes the connection unanswered ends the recovery', () => {
        const { raws, closes, reopen, lose, stage } = connect();
        raws[0].say(credential(3));
        vi.advanceTimersByTime(2000);
        // An hour is far beyond the credential's 120 seconds. An attempt that never connects still
        // doesn't end the recovery, but one that connects and is closed without an answer does.
        vi.setSystemTime(Date.now() + 3_600_000);
        lose(credential(3)); // an answer that has waited in the phone
        vi.advanceTimersByTime(1000);
        raws[1].onComplete?.(false); // the phone has no network yet
        expect(stage()).toBe('retrying');
        reopen().onClose?.();
        expect([stage(), closes.length, raws.length]).toEqual(['disconnected', 1, 3]);
    });

    test('the stop button makes one fresh attempt, also while the next one is waited for', () => {
        const { controller, raws, lose } = connect();
        lose(credential(3));
        controller.stopAutomation();
        // The usual first wait of one second also ends within this time, so a timer left over from
        // it would show as a second new raw socket.
        vi.advanceTimersByTime(1500);
        raws[1].onComplete?.(true);
        expect(raws.slice(1).map(({ sent }) => sent)).toEqual([[request(1, 2, 7)]]);
    });

    // Capitals and extra spaces still count as the wish to stop, which puts 2 in the request,
    // while "on" leaves it at 1. The third packet has the id of the query, 0x0cf0, but 3 where the
    // poll sends 8.
    test.each([
        [[0xf3, 0, 20, 0, ...new TextEncoder().encode('Ro : @AB   OFF')], 2],
        [[0xf3, 0, 20, 0, ...new TextEncoder().encode('Ro : @ab on')], 1],
        [[0xf0, 0x0c, 1, 3], 2],
    ])('packet %# of a recovery is dropped, but its wish to stop is kept', (packet, stop) => {
        const { socket, reopen, lose } = connect();
        lose(credential(3));
        socket.send(Uint8Array.from(packet));
        expect(reopen().sent).toEqual([request(1, stop, 7)]);
    });

    test.each([
        ['refused', credential(8), 'Recovery authorization refused'],
        ['withdrawn', credential(0), undefined],
    ])('a recovery whose credential is %s ends', (_name, answer, reason) => {
        const { raws, closes, reopen, lose } = connect();
        lose(credential(3));
        reopen().say(answer);
        vi.advanceTimersByTime(10_000);
        expect([closes, raws.length]).toEqual([[reason], 2]);
    });

    test('a planned restart uses the ticket, hides refusals, and is not taken for dead when it is over', () => {
        const { raws, states, heard, reopen, stage } = connect();
        raws[0].say(credential(1), restart(16));
        // A restart credential lasts 180 seconds, so 60 seconds later the 120 expected below are
        // left. Without it, twelve seconds of this silence would already be a loss.
        vi.advanceTimersByTime(60_000);
        raws[0].say(credential(3));
        raws[0].onClose?.();
        expect(states[0]).toMatchObject({ planned: true, secondsLeft: 120, attempt: 0 });
        // On a running connection a restart credential for another character is an error that ends
        // it. During a planned restart the attempts go on, and the refusal packet must not reach
        // `heard`.
        reopen().say([0x81, 0, 1], restart(8, { character: 5 }));
        vi.advanceTimersByTime(20_000);
        const raw = reopen();
        // Mode 2 and secret 9 show that the restart credential is used, although a plain one with
        // secret 7 came after it.
        expect([raw.sent, heard]).toEqual([[request(2, 1, 9)], []]);
        raw.say(restart(8), TIME);
        vi.advanceTimersByTime(4000);
        expect([stage(), heard]).toEqual(['restored', TIME]);
    });

    test.each([[[0x8a, 0x01, 0, 0]], [[0xb2, 0, 1]]])(
        'a player who leaves gets the answer of the server, and then the end of the connection',
        (packet) => {
            const { socket, raws, heard, closes, lose } = connect();
            socket.send(Uint8Array.from(packet));
            // This credential would allow a recovery, so the single close and the lack of timers
            // show that the packet sent before it decides.
            lose(credential(3), TIME);
            expect([raws[0].sent, heard, closes.length, vi.getTimerCount()]).toEqual([[packet], TIME, 1, 0]);
        },
    );

    test.each([
        [
            [0x8a, 0x01, 0, 0],
            [0x8b, 0x01, 1, 0],
        ],
        [
            [0xb2, 0, 1],
            [0xb3, 0, 0],
        ],
    ])('a player whose wish to leave was refused resumes after the next loss', (packet, refusal) => {
        const { socket, lose, stage } = connect();
        socket.send(Uint8Array.from(packet));
        // The refusal must arrive before the loss, because it is what makes the connection
        // recoverable again.
        lose(refusal, credential(3));
        expect(stage()).toBe('retrying');
    });

    test.each([
        ['close', 'closed', 0],
        ['cancelRecovery', 'disconnected', 1],
    ] as const)('%s ends a recovery as "%s"', (operation, lastStage, closeCount) => {
        const { socket, closes, reopen, lose, stage } = connect();
        lose(credential(3));
        const raw = reopen();
        socket[operation]();
        // This answer would restore the connection if the ended recovery still listened to its raw
        // socket.
        raw.say(credential(11));
        expect([stage(), closes.length, raw.isClosed, vi.getTimerCount()]).toEqual([lastStage, closeCount, true, 0]);
    });

    test('a socket that cannot be made is a failed connection', async () => {
        vi.spyOn(console, 'warn').mockImplementation(() => {});
        const socket = createRecoveryFactory(() => {
            throw new Error('no proxy');
        }).create('host', 1);
        // `onComplete` is set after `create` has returned, so the failure must be reported later
        // than that. A report through `setTimeout` would never come, because nothing moves the
        // faked clock here.
        expect(await new Promise((resolve) => Object.assign(socket, { onComplete: resolve }))).toBe(false);
    });
});
