/*
 * Exercises the shared spans by ending them and inspecting the log, the kept state and the
 * signals. All tests use the same span objects, so a state registered with `keep` stays registered
 * for later tests.
 */
import { expect, test, vi } from 'vitest';
import { spans } from './spans';

test('ending a span first ends the spans inside it, runs the newest cleanups first, and stops waiting callbacks', () => {
    const log: string[] = [];
    const say = (text: string) => () => log.push(text);
    spans.account.own(say('login'));
    spans.map.own(say('first unit'));
    spans.map.own(say('second unit'));
    spans.map.own(say('taken back'))();
    spans.stay.own(say('bag'));
    // `account` contains `map` but lies inside `server`, so ending it silences only the first of
    // these callbacks.
    const [late, lasting] = [spans.map.bind(say('late answer')), spans.server.bind(say('server answer'))];
    spans.account.end();
    late();
    lasting();
    // Adds nothing to the log, since each `own` cleanup is dropped at the first end.
    spans.account.end();
    expect(log).toEqual(['second unit', 'first unit', 'bag', 'login', 'server answer']);
});

test('state is reset in place, even after a cleanup that fails, but not when only an inner span ends', () => {
    const logged = vi.spyOn(console, 'error').mockReturnValue();
    const talk = spans.stay.keep(() => ({ lines: [] as string[], channel: 0 }));
    spans.map.own(() => {
        throw new Error('gone already');
    });
    Object.assign(talk, { lines: ['hello'], channel: 2 });
    spans.map.end();
    expect([talk.channel, logged.mock.calls.length]).toEqual([2, 1]);
    spans.stay.end();
    expect(talk).toEqual({ lines: [], channel: 0 });
});

test('after a wait, the signal tells that its span has ended, although the next one has begun', () => {
    // Taken before the end, because the getter returns the next turn's signal afterwards.
    const { signal } = spans.map;
    spans.map.end();
    expect([signal.aborted, spans.map.signal.aborted]).toEqual([true, false]);
});
