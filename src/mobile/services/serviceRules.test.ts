/*
 * Checks the rules of the server's services without a server: which chat lines are replies, when
 * commands are sent, and how the numbers are read. The helpers at the top build lines in the
 * server's format, and `createSender` stands in for the connection and the character. Most of the
 * tests feed lines or settings to a fresh object and compare what it says, shows or sends. Timers,
 * globals and settings are shared by the tests, so each change to them is undone afterwards.
 */
import { afterEach, describe, expect, onTestFinished, test, vi } from 'vitest';
import { ConfigStore } from '../../core/state/ConfigStore';
import { createHandshake } from './createHandshake';
import type { ShopState } from './MobileShopController';
import { BattlePass } from './pass/BattlePass';
import { describeProgress, describeReward } from './pass/passState';
import { ReplyRouter } from './ReplyRouter';
import { ServiceSettings } from './ServiceSettings';
import { loadCatalogue } from './shop/loadCatalogue';
import { canChoose, reviewOrder } from './shop/shopRules';
import { StaminaTracker } from './stamina/StaminaTracker';

const stamina = (remaining: number, total = 6000, percent = 50) =>
    `Card stamina: ${remaining}/${total} kills remaining. Auto-Battle rewards: ${percent}%.`;
/**
 * Fills the line up to 15 numbers with zeros, so a test names just the first ones it cares about.
 */
const passLine = (...numbers: number[]) =>
    ['HVLBP|202612', ...numbers, ...Array(15 - numbers.length).fill(0)].join('|');
/**
 * Each row starts with its page number, which lets a test see from which page a row came.
 */
const rewardPage = (page: number, rows = 10) => `HVLBPRewards|${page}|${Array(rows).fill(`${page},2,3,4`).join(';')}`;

function createSender() {
    const sender = {
        said: [] as string[],
        isBlocked: false,
        playing: 'login:1' as string | undefined,
        // Reads `sender` itself and not `this`, so a copy made with a spread still follows later
        // changes to `isBlocked`. A blocked command isn't recorded and gives false; otherwise
        // `push` returns the new length, which is above 0.
        command: (text: string) => !sender.isBlocked && sender.said.push(text) > 0,
        identity: () => sender.playing,
    };
    return sender;
}

/**
 * Removes the value when the test ends, whether it passed or failed, so that the next test doesn't
 * read it.
 */
function configure(key: string, value: unknown): void {
    ConfigStore.set(key, value);
    onTestFinished(() => ConfigStore.set(key, undefined));
}

afterEach(() => {
    vi.useRealTimers();
    vi.unstubAllGlobals();
});

describe('the router', () => {
    test.each([
        'HVLRewards|20261226|0|3|1|40',
        '[Stamina] OFF - 5,000 left',
        'HVLStaminaMode|1',
        stamina(12_000, 12_000, 100),
        passLine(1),
        rewardPage(5),
        'HVLBPNotice|2',
        'HVLVIP|status|3|1|0',
        'HVLShop|withdraw|3|1|20|30',
        'HVLShopStock|3|501|1|5',
        'HVLAutoSkills|2|5:3:1,19:1:0',
        'HVLAutoSkills|end',
    ])('takes %s, but not if it is cut short, longer or written by a player', (line) => {
        const lines = [line, line.slice(0, -1), `${line}|1`, `${line} `, `${line}\n`, `Ash : ${line}`];
        // A line that ends in two digits is still complete when the last one is cut off: `|40`
        // becomes `|4`, a valid number. The router can't notice that, so such a line is expected
        // to be taken.
        const isCutWhole = /\d\d$/.test(line);
        expect(lines.map(ReplyRouter.consume)).toEqual([true, isCutWhole, false, false, false, false]);
    });

    // Most of these lie just outside what is accepted: a mode of 2, one kill more than the total,
    // 101 percent, a date of seven digits, a sixth page, or a page of nine rows. The `[Redeem]`
    // line is recognised, but `Rewards.consume` returns false for it.
    test.each([
        'HVLStaminaMode|2',
        stamina(12_001, 12_000),
        stamina(1, 6000, 101),
        stamina(1, 7000),
        'HVLRewards|2026122|0|3|1|40',
        rewardPage(6),
        rewardPage(1, 9),
        '[Redeem] Done.',
        'Auto-Battle stopped.',
    ])('leaves %s in the chat', (line) => expect(ReplyRouter.consume(line)).toBe(false));
});

test("the handshake needs the operator's word, and runs for each character and every minute", () => {
    const sender = createSender();
    const setting = { word: undefined as string | undefined, now: 0 };
    const tick = createHandshake({ ...sender, buildWord: () => setting.word, now: () => setting.now });
    // Applies the change to both objects, ticks once, and empties the list of commands, so each
    // count covers one tick.
    const countAfter = (change: object) => {
        for (const target of [sender, setting]) Object.assign(target, change);
        tick();
        return sender.said.splice(0).length;
    };
    const changes = [
        {},
        { word: 'practice1', isBlocked: true },
        { isBlocked: false },
        { now: 60_000 },
        { now: 60_001 },
    ];
    // Nothing is sent without a word or while blocked. The first free tick sends two commands. At
    // exactly 60,000 ms nothing is due yet; one more millisecond brings a single command.
    expect(changes.map(countAfter)).toEqual([0, 0, 2, 0, 1]);
    // The clock stands still here, so what sends a command is the change of character. Coming back
    // as `login:1` after having none counts as a change too; the second tick as `login:2` doesn't.
    expect([undefined, 'login:1', 'login:2', 'login:2'].map((playing) => countAfter({ playing }))).toEqual([
        0, 1, 1, 0,
    ]);
});

describe('stamina', () => {
    // The first count just sets the starting point. A later, lower one gives a notice, unless
    // stamina is off, the total has changed from 6000 to 12,000, or a `[Stamina] ON` line came
    // between.
    test.each([
        [[stamina(5000), stamina(4999)], ['[Stamina] 4,999 kills remaining.']],
        [[stamina(1), stamina(0)], ['[Stamina] 0 kills remaining. Monster cards stop dropping until the daily reset.']],
        [[stamina(9), 'HVLStaminaMode|1', stamina(8)], ['[Stamina] 8 kills remaining.']],
        [[stamina(9), '[Stamina] ON - 9 left', stamina(8)], []],
        [['HVLStaminaMode|0', stamina(5000), stamina(4999)], []],
        [[stamina(5000), stamina(4999, 12_000)], []],
    ])('the chat notices after %j', (lines, expected) => {
        const notices: string[] = [];
        const tracker = new StaminaTracker({ ...createSender(), onMessage: (text) => notices.push(text) });
        for (const line of lines) tracker.consume(line);
        expect(notices).toEqual(expected);
    });

    test('a switch of stamina is sent once, checked if unanswered, and forgotten with its character', () => {
        vi.useFakeTimers();
        const sender = createSender();
        const tracker = new StaminaTracker({ ...sender, onMessage() {} });
        tracker.toggle();
        // Ignored, because the first switch is still waiting for its answer.
        tracker.toggle();
        vi.advanceTimersByTime(2500);
        tracker.consume('HVLStaminaMode|0');
        tracker.toggle();
        sender.playing = 'login:2';
        tracker.checkIdentity();
        // The switch to `on` was never answered, but its character is gone, so no second question
        // is sent. `isOn` is back at its initial value.
        vi.advanceTimersByTime(2500);
        expect([sender.said, tracker.isOn]).toEqual([['@stamina off', '@cardstamina', '@stamina on'], true]);
    });
});

describe('the pass', () => {
    function receive(...lines: string[]) {
        const sender = createSender();
        const pass = new BattlePass(sender);
        pass.open();
        for (const line of lines) pass.consume(line);
        return { pass, sender, state: pass.state! };
    }

    test('claimed levels are read from their bits, and VIP rewards count only for a VIP', () => {
        // The fifth number is the premium flag. The twelfth is 2 to the power of 24, whose bit 24
        // marks free level 25; the thirteenth continues with level 26 at bit 0. The fourteenth
        // marks VIP level 1.
        const withPremium = (premium: number) =>
            receive(passLine(27, 0, 1, 0, premium, 0, 0, 0, 0, 0, 0, 2 ** 24, 1, 1));
        const [regular, vip] = [withPremium(0), withPremium(1)];
        const free = [1, 25, 26, 27, 28].map((level) => describeReward(regular.state, level, 'free').text);
        expect(free).toEqual(['Ready', 'CLAIMED', 'CLAIMED', 'Ready', 'Locked']);
        expect([regular, vip].map(({ state }) => describeReward(state, 2, 'vip').text)).toEqual([
            'VIP required',
            'Ready',
        ]);
        // Of 27 reached levels, 25 and 26 are claimed on the free side, which leaves 25. A VIP
        // adds 27 - 1 = 26 more, which makes 51.
        expect([regular.pass.readyCount, vip.pass.readyCount]).toEqual([25, 51]);
    });

    // With a step of 100, an experience of 340 leaves 40 towards the next level. A step of 0 gives
    // a total of 1, so the bar has no zero to divide by. A level of 9999 is held at 50, which also
    // limits the rewards that are ready.
    test.each([
        [[3, 340, 100], { value: 40, total: 100, text: '40 / 100 EXP' }, 3],
        [[3, 340, 0], { value: 0, total: 1, text: '0 / 0 EXP' }, 3],
        [[9999, 340, 100], { value: 100, total: 100, text: 'Max level' }, 50],
    ])('the progress of a pass with level, experience and step %j', (numbers, progress, ready) => {
        const { pass, state } = receive(passLine(...numbers));
        expect([describeProgress(state), pass.readyCount]).toEqual([progress, ready]);
    });

    // A field that the setting doesn't name, here `exp`, counts as 0.
    test("the numbers are read in the operator's order", () => {
        configure('passStateFields', ['max', 'days', 'level']);
        expect(receive(passLine(30, 12, 7)).state).toMatchObject({ max: 30, days: 12, level: 7, exp: 0 });
    });

    test('rewards appear after all five pages in any order, and a claim is sent once', () => {
        // Five page lines, but page 4 comes twice and page 1 is absent, so the rewards must stay
        // hidden until it arrives.
        const { pass, sender } = receive(passLine(2), ...[5, 4, 4, 3, 2].map((page) => rewardPage(page)));
        expect(pass.rows).toBeUndefined();
        pass.consume(rewardPage(1));
        // The rows follow the page numbers and not the order of arrival: index 0 is from page 1,
        // 10 from page 2, and 49 from page 5.
        expect([0, 10, 49].map((index) => pass.rows?.[index][0])).toEqual([1, 2, 5]);
        sender.isBlocked = true;
        // A claim that couldn't be sent must leave no trace, so that the player can try again.
        pass.claim();
        expect([pass.notice, pass.canClaim]).toEqual(['', true]);
        sender.isBlocked = false;
        pass.claim();
        pass.claim();
        expect(sender.said).toEqual(['@hvl_bp state', '@hvl_bp claim']);
        sender.playing = 'login:2';
        // Opening the pass as another character drops the state of the previous one.
        pass.open();
        expect(pass.state).toBeUndefined();
    });
});

describe('the item shop', () => {
    const items = [{ itemId: 1, price: 40, tab: 0 }];
    const shop: ShopState = { ready: true, items, carried: 100, wallet: 500, stock: {}, busy: false, message: '' };

    // With 100 carried and 500 in the wallet, five items at 40 cost 200: 100 are missing, and the
    // wallet can cover them. Sixteen cost 640, and the missing 540 are more than it holds. An
    // unknown carried amount counts as 0. An order also fails if the price has changed since it
    // was made, 41 against 40.
    test.each<[number, Partial<ShopState>, object]>([
        [2, {}, { most: 750, total: 80, shortfall: 0, canConfirm: true, canTransfer: false }],
        [5, {}, { shortfall: 100, canConfirm: false, canTransfer: true }],
        [16, {}, { shortfall: 540, canTransfer: false }],
        [1, { carried: null }, { shortfall: 40, canConfirm: false }],
        [1.5, {}, { total: undefined, canConfirm: false, canTransfer: false }],
        [751, { carried: 50_000 }, { canConfirm: false }],
        [5, { stock: { 1: { remaining: 4, limit: 5 } } }, { most: 4, canTransfer: false }],
        [1, { items: [{ ...items[0], price: 41 }] }, { canConfirm: false }],
        [1, { busy: true }, { canConfirm: false }],
    ])('an order of %d with %j', (quantity, change, expected) => {
        expect(reviewOrder({ ...shop, ...change }, { itemId: 1, price: 40, quantity })).toMatchObject(expected);
    });

    // An unknown stock counts as not available, and so does one with nothing remaining.
    test('the limited item can be chosen only once its stock is known', () => {
        const stocks: ShopState['stock'][] = [
            {},
            { 62130: { remaining: 1, limit: 5 } },
            { 62130: { remaining: 0, limit: 5 } },
        ];
        expect(stocks.map((stock) => canChoose({ ...shop, stock }, 62130))).toEqual([false, true, false]);
    });

    // The reader must survive any JSON or none. A broken entry is left out alone, while a usable
    // product with an unreadable limit is kept without that limit.
    test.each([
        ['<html>', []],
        ['null', []],
        ['{"products":{"length":1}}', []],
        [
            '{"products":[null,7,{"item_id":1,"name":{}},{"item_id":2,"name":"Tea","max_per_account":"x"}]}',
            [[2, { name: 'Tea' }]],
        ],
    ])('reads the catalogue %s', async (body, products) => {
        vi.stubGlobal('fetch', async () => new Response(body));
        expect([...(await loadCatalogue('https://shop.test'))]).toEqual(products);
    });

    test('a catalogue that never arrives counts as empty', async () => {
        vi.useFakeTimers();
        // This request settles solely through its abort signal, so the test would hang if the
        // loader didn't give up by itself within 15 seconds.
        vi.stubGlobal(
            'fetch',
            (_: string, { signal }: RequestInit) =>
                new Promise((_done, fail) => signal?.addEventListener('abort', fail)),
        );
        const loading = loadCatalogue('https://shop.test');
        await vi.advanceTimersByTimeAsync(15_000);
        expect((await loading).size).toBe(0);
    });

    // A valid origin loses its final slash and keeps its port. A wildcard, a path, a user name,
    // another scheme, a missing host or a value that isn't text gives undefined.
    test.each([
        ['https://shop.test:8443/', 'https://shop.test:8443'],
        ...['*', 'https://shop.test/path', 'https://me@shop.test', 'javascript:1', 'http://:', 5].map((value) => [
            value,
            undefined,
        ]),
    ])('reads the origin %s', (value, origin) => {
        configure('webOrigin', value);
        expect(ServiceSettings.webOrigin).toBe(origin);
    });
});
