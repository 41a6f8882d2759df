/*
 * Plays the server's part for the name lookups: `sendNameRequest` is replaced, so a name arrives
 * only when a test calls `onNameReply`. Timers are faked to skip the waiting times. The known and
 * pending names outlive a single test, so each test uses ids of its own.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { spans } from '../../core/state/spans';
import { DBState } from '../state/DBState';
import { awaitOwnerName, getNameByGID, onNameReply } from './characterNames';
import { sendNameRequest } from './nameRequests';

vi.mock('./nameRequests', () => ({ sendNameRequest: vi.fn() }));

beforeEach(() => {
    vi.useFakeTimers();
    vi.mocked(sendNameRequest).mockClear();
});
afterEach(() => void vi.useRealTimers());

test('several callers that ask for one name share a request', async () => {
    const names = Promise.all([getNameByGID(1), getNameByGID(1), getNameByGID(1)]);
    onNameReply({ GID: 1, CName: 'Ada' });
    expect(await names).toEqual(['Ada', 'Ada', 'Ada']);
    // This call comes after the reply and is answered from the stored name, without another
    // request.
    expect(await getNameByGID(1)).toBe('Ada');
    expect(sendNameRequest).toHaveBeenCalledOnce();
});

test('without an answer the name is "Unknown", and the next call asks again', async () => {
    const name = getNameByGID(2);
    // This is the default time limit. When it runs out, the waiting callers get "Unknown" but
    // nothing is stored, which is why the next call asks again.
    vi.advanceTimersByTime(8000);
    expect(await name).toBe('Unknown');
    getNameByGID(2);
    expect(sendNameRequest).toHaveBeenCalledTimes(2);
});

test('a character who is really called "Unknown" causes no waiting', async () => {
    onNameReply({ GID: 3, CName: 'Unknown' });
    expect(await getNameByGID(3)).toBe('Unknown');
    expect(sendNameRequest).not.toHaveBeenCalled();
});

test('names from one world are not used in the next, whether they have come or not', () => {
    onNameReply({ GID: 5, CName: 'Ada' });
    getNameByGID(6);
    spans.account.end();
    for (const id of [5, 6]) getNameByGID(id);
    // The first 6 was asked for before the account's span ended. Afterwards both are requested
    // anew: 5 although its name had arrived, and 6 although its request was still open.
    expect(vi.mocked(sendNameRequest).mock.calls).toEqual([[6], [5], [6]]);
});

test("the name of an item's maker is filled in inside the windows", () => {
    const host = document.createElement('div');
    // The text sits in a shadow root, which `document.querySelectorAll` doesn't enter by itself.
    host.attachShadow({ mode: 'open' }).innerHTML = '<font class="owner-4">Unknown</font>';
    document.body.append(host);
    awaitOwnerName(4);
    onNameReply({ GID: 4, CName: '<b>Eve</b>' });
    // The texts are changed only one second after the reply.
    vi.advanceTimersByTime(1000);
    // The tags in the name must appear as plain characters and not become elements.
    expect(host.shadowRoot?.firstElementChild?.textContent).toBe('<b>Eve</b>');
    // The update function removes itself at the first reply, so none may remain.
    expect(Object.keys(DBState.UpdateOwnerName)).toEqual([]);
    host.remove();
});
