/*
 * Drives the socket with a fake plugin and checks the order of what happens. Plugin calls and the
 * socket's callbacks write to one log, so a test compares the whole sequence. Each test raises
 * events or answers the oldest waiting call, then lets pending promises run.
 */
import { expect, test, vi } from 'vitest';
import type { TcpEvent } from '../../platform/PhonePlugins';
import { createNativeTcpFactory } from './NativeTcpSocket';

/**
 * The timer fires after the queued promise callbacks, so chains of `then` have run by then.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve));

/** A socket over a plugin whose calls wait until the test answers them. */
async function connect() {
    const log: string[] = [];
    const waiting: { resolve(value?: unknown): void; reject(error: Error): void }[] = [];
    const call = (text: string) => {
        log.push(text);
        return new Promise((resolve, reject) => waiting.push({ resolve, reject }));
    };
    let hear: (event: TcpEvent) => void;
    let ownId = '';
    const socket = createNativeTcpFactory({
        addListener: async (_name, listener) => (hear = listener),
        connect: ({ id }) => {
            ownId = id;
            return call('connect');
        },
        write: ({ data }) => call(`write ${data}`),
        // Every close is refused, with the log's new length as error text, so the socket must
        // ignore that failure.
        close: () => Promise.reject(new Error(`${log.push('close')}`)),
    })('host', 6900);
    socket.onComplete = (isOpen) => log.push(`onComplete ${isOpen}`);
    socket.onMessage = (data) => log.push(`onMessage ${new Uint8Array(data as ArrayBuffer)}`);
    socket.onClose = () => log.push('onClose');
    await settle();
    const answer = (isDone = true) => {
        const next = waiting.shift();
        if (isDone) next?.resolve();
        else next?.reject(new Error('refused'));
        return settle();
    };
    const raise = (type: TcpEvent['type'], data?: string, id = ownId) => hear({ id, type, data });
    return { socket, log, answer, raise };
}

test('events that overtake the answer to connect follow it in order', async () => {
    const { log, answer, raise } = await connect();
    raise('data', 'AP8=');
    raise('data', 'AQ==', 'another connection');
    raise('close');
    // The socket is already closed when its early events are replayed up to here, so this data is
    // dropped.
    raise('data', 'Ag==');
    await answer();
    expect(log).toEqual(['connect', 'onComplete true', 'onMessage 0,255', 'close', 'onClose']);
});

test('writes go one after another, and none after one that failed', async () => {
    const { socket, log, answer } = await connect();
    await answer();
    // Each view skips the first byte of its buffer. The 9 must not be sent, so 255 alone becomes
    // `/w==`.
    for (const byte of [255, 1, 2]) socket.send(Uint8Array.of(9, byte).subarray(1));
    await settle();
    expect(log.slice(2)).toEqual(['write /w==']);
    await answer();
    // Refusing the second write closes the socket, so the waiting write of 2 never reaches the
    // plugin.
    await answer(false);
    expect(log.slice(2)).toEqual(['write /w==', 'write AQ==', 'close', 'onClose']);
});

test('a socket that is closed while it connects fails once, and is closed again when it opens', async () => {
    const { socket, log, answer } = await connect();
    socket.close();
    await answer();
    expect(log).toEqual(['connect', 'close', 'onComplete false', 'close']);
});

test('a refused connection fails without a close', async () => {
    vi.spyOn(console, 'warn').mockImplementationOnce(() => {});
    const { log, answer } = await connect();
    await answer(false);
    // The logged close is the plugin call. `onClose` stays silent because the connection never
    // completed.
    expect(log).toEqual(['connect', 'close', 'onComplete false']);
});
