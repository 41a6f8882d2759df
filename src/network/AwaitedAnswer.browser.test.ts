import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Session } from '../core/state/Session';
import { spans } from '../core/state/spans';
import { AwaitedAnswer } from './AwaitedAnswer';
import type { GameSocket } from './GameSocket';
import { onServerTime } from './keepAlive';
import { NetworkManager } from './NetworkManager';

const socket: GameSocket = { connected: true, send() {}, close() {} };
NetworkManager.setSocketFactory(() => socket);
NetworkManager.connect('127.0.0.1', 0, () => {});

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const ends = [
    { name: 'its answer', end: (wait: AwaitedAnswer) => expect(wait.settle()).toBe(true), isSilent: false },
    { name: 'silence', end: () => void vi.advanceTimersByTime(10_000), isSilent: true, isStillDue: true },
    { name: "the character's stay", end: () => spans.account.end(), isSilent: true },
    { name: 'a connection that was lost and goes on', end: () => socket.onResume?.(), isSilent: true },
];

test.each(ends)('a request is sent only once until $name ends the wait, and the button shows the wait', (row) => {
    const { end, isSilent, isStillDue = false } = row;
    const button = document.createElement('button');
    const [send, onSilence] = [vi.fn(), vi.fn()];
    const wait = new AwaitedAnswer(() => [button], onSilence);
    expect([wait.ask(send), wait.ask(send), button.ariaBusy]).toEqual([true, false, 'true']);
    end(wait);
    expect([button.ariaBusy, onSilence.mock.calls.length]).toEqual([null, Number(isSilent)]);
    expect([wait.settle(), wait.settle()]).toEqual([isStillDue, false]);
    wait.ask(send);
    vi.advanceTimersByTime(7000);
    expect([send.mock.calls.length, wait.isWaiting]).toEqual([2, true]);
});

test('on a line that has stalled, the wait lasts until the server has received the request', () => {
    Session.Playing = true;
    onServerTime({ time: 0 });
    const early = new AwaitedAnswer();
    early.ask(() => {});
    vi.advanceTimersByTime(10_000);
    const late = new AwaitedAnswer();
    late.ask(() => {});
    vi.advanceTimersByTime(60_000);
    const answerPing = () => {
        onServerTime({ time: 0 });
        return [early.isWaiting, late.isWaiting];
    };
    expect([[early.isWaiting, late.isWaiting], answerPing(), answerPing()]).toEqual([
        [true, true],
        [false, true],
        [false, false],
    ]);
    spans.server.end();
});

test('after an error while sending, there is no wait', () => {
    const wait = new AwaitedAnswer();
    const fail = () => {
        throw new Error('no connection');
    };
    expect(() => wait.ask(fail)).toThrow('no connection');
    expect(wait.isWaiting).toBe(false);
});
