/*
 * Tests the VIP purchase against a small simulated server, together with the real shop controller.
 * Commands and shop packets change the server at once, while the answers travel through fake
 * timers and can be late, lost or repeated. The server writes each transfer, charge and use into a
 * ledger, and the tests compare it with the final phase and message. So they show both what the
 * player is told and whether tokens were moved or spent more than once.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { MobileShopController } from '../MobileShopController';
import { createVipPurchase, VIP_PASS_ITEM_ID, type VipPhase } from './createVipPurchase';

const PRICE = 100;
const LATENCY_MS = 50;
/**
 * Longer than the latest arrival, 40 seconds, so that repeated answers have come in before a test
 * looks at the result.
 */
const LONG_MS = 120_000;

/** The server's answers during one purchase, in their order. */
const ANSWERS = [
    'offer status',
    'opening',
    'balances',
    'last status',
    'transfer',
    'delivery',
    'result',
    'activation',
] as const;
type Answer = (typeof ANSWERS)[number];
/** The delays after which an answer arrives; an answer can come twice or never. */
const ARRIVALS = { dropped: [], late: [20_000], doubled: [LATENCY_MS, LATENCY_MS], echoed: [LATENCY_MS, 40_000] };

/** Sets up the purchase with the real shop and a server whose answers can be late, lost or repeated. */
function setUp({ carried = 20, wallet = 200, arrivals = {} as Partial<Record<Answer, number[]>> } = {}) {
    // `result` is the shop's code for a purchase, where 0 means success. `queries` counts the VIP
    // questions, since their order tells them apart.
    const server = { carried, wallet, price: PRICE, isVip: false, result: 0, ledger: [] as string[], queries: 0 };
    const client = { identity: 'login:1' as string | undefined, isBlocked: false, said: [] as string[] };
    const pass = { ITID: VIP_PASS_ITEM_ID, count: 0 };
    const answer = (name: Answer, arrive: () => void) => {
        // One timer per delay: an empty list loses the answer, and two entries deliver it twice.
        // Answers without an entry take 50 ms.
        for (const delayMs of arrivals[name] ?? [LATENCY_MS]) setTimeout(arrive, delayMs);
    };
    // The line goes to the purchase first and reaches the shop only if the purchase doesn't
    // consume it. The fields are fixed when the command is heard, so a late answer carries old
    // values.
    const tell = (name: Answer, ...fields: unknown[]) =>
        answer(name, () => purchase.consume(fields.join('|')) || channel.consume(fields.join('|')));

    function hear(text: string): boolean {
        const [, word, first, second] = text.split(' ');
        client.said.push(text);
        if (word === 'vip') {
            // The first question belongs to the offer, the second to the check right before
            // payment, and all later ones to the activation.
            const name = (['offer status', 'last status'] as const)[server.queries++] ?? 'activation';
            tell(name, 'HVLVIP|status', first, Number(server.isVip), 0);
        }
        if (word === 'status') tell('balances', 'HVLShop|status', first, 1, server.wallet, server.carried);
        if (word === 'withdraw') {
            // The tokens move now, and only the answer can get lost. A dropped "transfer" thus
            // leaves a real transfer that the client knows nothing of.
            server.wallet -= Number(first);
            server.carried += Number(first);
            server.ledger.push(`transfer ${first}`);
            tell('transfer', 'HVLShop|withdraw', second, 1, server.wallet, server.carried);
        }
        return true;
    }

    function send(kind: string): void {
        const { result, price } = server;
        if (kind === 'buy' && result === 0) {
            server.carried -= price;
            server.ledger.push('charge');
            // Counts the pass only while VIP is inactive. A repeated delivery after 40 seconds
            // therefore doesn't bring back a pass that has been used.
            answer('delivery', () => Object.assign(pass, { count: Number(!server.isVip) }));
        }
        // Read after the charge, so the result reports the remaining tokens.
        const cashPoints = server.carried;
        if (kind === 'buy') answer('result', () => channel.packet('result', { result, cashPoints }));
        if (kind !== 'open') return;
        answer('opening', () => {
            channel.packet('open', { cashPoints });
            channel.packet('list', { tabNum: 0, items: [{ itemId: VIP_PASS_ITEM_ID, price }] });
        });
    }

    function useItem(): void {
        server.ledger.push('use');
        server.isVip = true;
        pass.count--;
    }

    const identity = () => client.identity;
    const channel = MobileShopController({ send, command: hear, identity });
    const command = (text: string) => !client.isBlocked && hear(text);
    const purchase = createVipPurchase({ channel, command, identity, inventory: { list: [pass], useItem } });
    // Both presses happen before any time passes, so the second meets a purchase that has no
    // answer yet. A ledger with single entries proves that it had no effect.
    const tapTwice = (button: 'check' | 'confirm' | 'activate', waitMs = 1000) => {
        purchase[button]();
        purchase[button]();
        vi.advanceTimersByTime(waitMs);
    };
    return { server, client, pass, purchase, tapTwice };
}

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/**
 * The default player carries 20 of the 100 tokens, so 80 must be transferred.
 */
const [NOTHING, MOVED] = [[], ['transfer 80']];
const [PAID, USED] = [
    [...MOVED, 'charge'],
    [...MOVED, 'charge', 'use'],
];
/**
 * The message is only a part of the expected text.
 */
type Outcome = readonly [VipPhase, message: string, ledger: readonly string[]];
const DONE: Outcome = ['complete', 'VIP activated', USED];
const NO_OFFER: Outcome = ['error', 'did not return the current VIP offer. Nothing was charged', NOTHING];
const NO_STATUS: Outcome = ['error', 'not confirmed. Nothing was charged', NOTHING];
/**
 * The charge has gone through, so this isn't an error: the purchase stays in the phase in which
 * the pass can still be activated.
 */
const NOT_DELIVERED: Outcome = ['activation', 'Wait for inventory delivery', PAID];

/** How a purchase ends when an answer is lost or late. In all other cases it ends in `DONE`. */
const OUTCOMES: Record<Answer, Partial<Record<string, Outcome>>> = {
    'offer status': { dropped: NO_OFFER, late: NO_OFFER },
    opening: { dropped: NO_OFFER, late: NO_OFFER },
    balances: { dropped: NO_OFFER, late: NO_OFFER },
    'last status': { dropped: NO_STATUS, late: NO_STATUS },
    transfer: { dropped: ['paying', 'do not repeat the purchase', MOVED] },
    delivery: { dropped: NOT_DELIVERED, late: NOT_DELIVERED },
    result: { dropped: ['paying', 'do not repeat the purchase', PAID] },
    activation: { dropped: ['activation', 'activation is not confirmed yet', USED] },
};

describe.each(ANSWERS)('the answer "%s"', (name) => {
    test.each(Object.entries(ARRIVALS))('%s', (mishap, times) => {
        const { server, purchase, tapTwice } = setUp({ arrivals: { [name]: times } });
        const [phase, message, ledger] = OUTCOMES[name][mishap] ?? DONE;
        tapTwice('check');
        tapTwice('confirm', LONG_MS);
        expect(purchase.snapshot()).toMatchObject({ phase, message: expect.stringContaining(message) });
        // After any outcome but an error, more presses must not add to the ledger. After an error
        // they are left out, as a new purchase may begin.
        if (phase !== 'error') for (const button of ['check', 'confirm'] as const) tapTwice(button);
        expect(server.ledger).toEqual(ledger);
    });
});

// The steps follow the latency of 50 ms. The status arrives at 50 and starts the transfer, whose
// answer at 100 starts the charge, and the delivery comes at 150. A change at 60 ms thus finds
// only the transfer, and at 200 ms the pass is paid for but not used.
test.each([
    [10, NOTHING],
    [60, MOVED],
    [110, PAID],
    [200, PAID],
])('a change of character %i ms after the confirmation ends the purchase', (delayMs, ledger) => {
    const { server, client, purchase, tapTwice } = setUp();
    tapTwice('check');
    tapTwice('confirm', delayMs);
    client.identity = 'login:2';
    vi.advanceTimersByTime(LONG_MS);
    expect([purchase.snapshot(), server.ledger]).toEqual([{ phase: 'idle', message: '' }, ledger]);
    // The new character starts afresh and gets an offer of its own.
    tapTwice('check');
    expect(purchase.snapshot().phase).toBe('confirm');
});

test.each([
    { name: 'to an earlier question', isBlocked: false },
    { name: 'to an earlier question, when the new one was refused', isBlocked: true },
])('an answer $name starts no payment', ({ isBlocked }) => {
    const { server, client, purchase, tapTwice } = setUp({ arrivals: { 'last status': [] } });
    tapTwice('check');
    // The first command was the question about the offer, and its last word is the number that the
    // answer repeats.
    const revision = client.said[0].split(' ').at(-1);
    client.isBlocked = isBlocked;
    tapTwice('confirm');
    // The line is consumed although it is outdated, but it must not count as the answer to the
    // check before payment.
    expect(purchase.consume(`HVLVIP|status|${revision}|0|0`)).toBe(true);
    vi.advanceTimersByTime(11_000);
    expect([purchase.snapshot().phase, server.ledger]).toEqual(['error', []]);
});

test.each([
    ['enough is carried', { carried: 100 }, {}, 'VIP activated', ['charge', 'use']],
    ['too little is owned', { wallet: 79 }, {}, 'Need 100; carried 20, wallet 79.', NOTHING],
    ['VIP was activated meanwhile', {}, { isVip: true }, 'already active. Nothing was charged.', NOTHING],
    ['the shop refuses', {}, { result: 5 }, 'Make room in your inventory.', MOVED],
])('when %s', (_, tokens, change, message, ledger) => {
    const { server, purchase, tapTwice } = setUp(tokens);
    tapTwice('check');
    // The server changes between the offer and the confirmation, which the purchase can notice
    // only by asking again.
    Object.assign(server, change);
    tapTwice('confirm', LONG_MS);
    expect([purchase.snapshot().message, server.ledger]).toEqual([expect.stringContaining(message), ledger]);
});

test('a pass that is delivered late is activated by hand', () => {
    // After five seconds the purchase no longer waits for the pass, so its arrival alone doesn't
    // activate it.
    const { server, purchase, tapTwice } = setUp({ arrivals: { delivery: [5000] } });
    tapTwice('check');
    tapTwice('confirm', LONG_MS);
    tapTwice('activate');
    expect([purchase.snapshot().phase, server.ledger]).toEqual(['complete', USED]);
});

test('a game dialog interrupts the activation, which the player can then repeat by hand', () => {
    const { server, client, pass, purchase, tapTwice } = setUp();
    tapTwice('check');
    // At 200 ms the pass has been delivered but not used, which leaves time to block the next
    // step.
    tapTwice('confirm', 200);
    client.isBlocked = true;
    vi.advanceTimersByTime(200);
    expect(purchase.snapshot().phase).toBe('activation');
    client.isBlocked = false;
    tapTwice('activate');
    expect([purchase.snapshot().phase, server.ledger, pass.count]).toEqual(['complete', USED, 0]);
    // Once VIP is active, the state of the pass is requested again.
    expect(client.said.at(-1)).toBe('@hvl_bp state');
});

test('a server that never activates the pass is asked eight times', () => {
    const { server, purchase, tapTwice } = setUp();
    // The empty setter is needed because `useItem` assigns `isVip`, and in a module an assignment
    // to a property with only a getter throws.
    Object.defineProperty(server, 'isVip', { get: () => false, set() {} });
    tapTwice('check');
    tapTwice('confirm', 10_000);
    // Two of the questions belong to the offer and the check before payment. The ledger shows that
    // asking repeatedly doesn't use the item again.
    expect([purchase.snapshot().phase, server.queries - 2, server.ledger]).toEqual(['activation', 8, USED]);
});
