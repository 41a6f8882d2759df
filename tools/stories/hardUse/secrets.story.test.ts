/*
 * Plays one phone session with the logs on, then searches what was logged or stored for secrets.
 * Console lines and storage snapshots collect in `written` while the visitor mistypes a password,
 * logs in, enters a PIN, loses the connection and goes through a server restart. The secrets are
 * gathered last, because the token, the codes and the sent PIN only come about during play. Each
 * is turned into forms a log could give it, and no written line may contain one.
 */
import { expect } from 'vitest';
import { DEFAULT_SETTINGS } from '../../practice-server/settings';
import { recovery } from '../../practice-server/subjects/presence/recovery';
import { story } from '../helper/story';

const PASSWORD = 'Tr0ub4dor-and-3';
const WRONG_PASSWORD = 'Tr0ub4dor-or-4';
const PIN = '0739';
/**
 * The page's config and the server's settings both get this pair, so the two sides work with the
 * same PIN keys.
 */
const PIN_KEYS = { multiplier: 13_331, addend: 7_919 };
const REQUEST = { PIN_CHECK: 0x08b8, RESUME: 0x0cf3 };
const ALL_LOGS = { development: true, packetDump: true, debugAI: true, perfProbe: true };

/** Runs on the page: logs every object in full, as a person would see it after opening it in the console. */
function unfoldConsole(): void {
    // As a `JSON.stringify` replacer, this keeps what would otherwise be lost: an `ArrayBuffer`
    // would print as `{}`, and a bigint would throw. Bytes become plain arrays, so 1, 2 and 3
    // print as `[1,2,3]`, which contains the `1,2,3` that `bytes.join()` in `formsOf` yields.
    const unfold = (_: string, value: unknown) => {
        if (value instanceof ArrayBuffer) return [...new Uint8Array(value)];
        if (ArrayBuffer.isView(value)) return [...new Uint8Array(value.buffer)];
        return value instanceof Error ? value.stack : typeof value === 'bigint' ? String(value) : value;
    };
    for (const level of ['log', 'info', 'debug', 'warn', 'error', 'table', 'dir', 'trace'] as const) {
        const print = console[level];
        console[level] = (...items: unknown[]) =>
            print(items.map((item) => (typeof item === 'string' ? item : JSON.stringify(item, unfold))).join(' '));
    }
}

/** The forms in which a secret could be logged: as text, as a packet dump writes bytes, and as program code. */
const formsOf = (bytes: Buffer) => [
    JSON.stringify(bytes.toString('latin1')).slice(1, -1),
    bytes.toString('hex'),
    bytes.toString('hex').toUpperCase().replace(/../g, '$& '),
    bytes.toString('base64').replace(/=+$/, ''),
    bytes.join(),
];

story(
    'no password, PIN, token or recovery secret reaches the console or a storage, with every log on',
    async (stage) => {
        const visitor = await stage.visit({
            screen: 'phone',
            isPhoneApp: true,
            config: { ...ALL_LOGS, pinMultiplier: PIN_KEYS.multiplier, pinAddend: PIN_KEYS.addend },
        });
        const { page } = visitor;
        const rowan = stage.world.player('Rowan');
        const written: string[] = [];
        // `storageState` covers cookies, local storage and IndexedDB but not session storage, so
        // that is read on the page, with the address and the history state.
        const readStorages = async () => {
            written.push(JSON.stringify(await page.context().storageState({ indexedDB: true })));
            written.push(await page.evaluate(() => JSON.stringify([sessionStorage, location.href, history.state])));
        };
        // The page is already open, and an init script only takes effect at the next load. Hence
        // the listener, then the script, then the reload.
        page.on('console', (message) => written.push(message.text()));
        await page.addInitScript(unfoldConsole);
        await page.reload();

        await visitor.pressPlay();
        await visitor.logIn('player', WRONG_PASSWORD);
        await visitor.press('#WinMSG .btn');
        await visitor.logIn('player', PASSWORD);
        for (const digit of PIN) await visitor.press(`#PincodeWindow [data-digit="${digit}"]`);
        await readStorages();
        await visitor.press('#PincodeWindow .ok');
        await page.locator('#PincodeWindow .ok').waitFor({ state: 'hidden' });
        await visitor.enterAs(rowan);

        const { canResume, restart } = stage.world.use(recovery);
        await expect.poll(() => canResume(rowan)).toBe(true);
        rowan.connection?.close();
        await expect.poll(() => stage.server.received(REQUEST.RESUME).length).toBe(1);
        await visitor.untilOnMap();
        // The restart lasts until `comeBack` is called, which leaves time to read the storages
        // while the page shows its recovery notice.
        const comeBack = restart();
        await page.locator('#hvl-recovery').getByText('after server restart').waitFor();
        await readStorages();
        comeBack();
        await page.locator('#hvl-recovery').waitFor({ state: 'detached' });
        await visitor.untilOnMap();
        await readStorages();

        const { authCode, webToken } = rowan.account.login ?? expect.unreachable();
        const sentPin = stage.server.received(REQUEST.PIN_CHECK)[0].skip(4).text(4);
        const resumptions = stage.server.received(REQUEST.RESUME).map((r) => Buffer.from(r.skip(6).bytes()));
        // For the PIN 0739, the needles are `"0739"`, the form `"0739\"` that it has in JSON
        // quoted a second time, and the dump bytes `30 37 33 39`. The auth code is searched for as
        // decimal text and as its four bytes.
        const secrets = [
            ...[PASSWORD, WRONG_PASSWORD, webToken, String(authCode)].flatMap((text) => formsOf(Buffer.from(text))),
            // Four digits may also be part of a longer number, so the PIN is searched for with its quotes.
            ...[PIN, sentPin].flatMap((pin) => [`"${pin}"`, `"${pin}\\"`, formsOf(Buffer.from(pin))[2]]),
            ...[Buffer.from(Uint32Array.of(authCode).buffer), ...resumptions].flatMap(formsOf),
        ];
        // These lines show that the logs were on.
        for (const sign of ['"Passwd":"***', '"PINCODE":"***', '"webAuthToken":"***"', 'Name: AC.ACCEPT_LOGIN3']) {
            expect(
                written.some((line) => line.includes(sign)),
                sign,
            ).toBe(true);
        }
        expect(written.filter((line) => secrets.some((secret) => line.includes(secret)))).toEqual([]);
    },
    { accounts: [{ ...DEFAULT_SETTINGS.accounts[0], password: PASSWORD, pin: PIN }], pinKeys: PIN_KEYS },
);
