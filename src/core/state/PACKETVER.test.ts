/*
 * Covers how the client date is taken from the configuration, how a new date reaches the packet
 * lengths and request layouts, and which configuration value wins. `PACKETVER` and `ConfigStore`
 * are imported afresh with a given global `WOConfig`, so a date set in one test doesn't reach the
 * next.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { DatedRequest } from './PACKETVER';

async function loadWith(config: typeof globalThis.WOConfig) {
    // `ConfigStore` reads the global values once, when it is first imported. Without the reset a
    // later call would get the cached module with the earlier configuration.
    vi.resetModules();
    globalThis.WOConfig = config;
    return { ...(await import('./PACKETVER')), ...(await import('./ConfigStore')) };
}

beforeEach(() => {
    vi.spyOn(console, 'log').mockReturnValue();
});
afterEach(() => {
    vi.restoreAllMocks();
    globalThis.WOConfig = undefined;
});

test('the client date is always a number', async () => {
    const dates: [typeof globalThis.WOConfig, number][] = [
        [undefined, 0],
        [{ packetver: 20_180_620, servers: [{ packetver: '20200401' }] }, 20_200_401],
        [{ packetver: 20_180_620, servers: [{}] }, 20_180_620],
        [{ packetver: 'executable', servers: [] }, 0],
    ];
    for (const [config, date] of dates) expect((await loadWith(config)).PACKETVER.value).toBe(date);
});

test('a new date loads its packet lengths once, even if they are registered later', async () => {
    const { PACKETVER } = await loadWith({ packetver: 20_180_620 });
    const loaded: number[] = [];
    PACKETVER.value = 20_151_104;
    // Registering passes on the date set before. Setting 20151104 again adds no second entry,
    // while 20180620 does.
    PACKETVER.register({ initLengths: (date) => loaded.push(date) });
    PACKETVER.value = 20_151_104;
    PACKETVER.value = 20_180_620;
    expect(loaded).toEqual([20_151_104, 20_180_620]);
    expect(PACKETVER.value).toBe(20_180_620);
});

test('a request uses the newest layout for the current client date', async () => {
    const { PACKETVER } = await loadWith({ packetver: 20_180_620 });
    class Enter implements DatedRequest {
        declare getPacketVersion: NonNullable<DatedRequest['getPacketVersion']>;
    }
    PACKETVER.addSupport(20_040_705, [[Enter, 0x72, 22, 5]]);
    // Two layouts for one class under one date: the later entry wins, so 20040713 gives 0x73,
    // while the day before still gives 0x72 with 22 and 5.
    PACKETVER.addSupport(20_040_713, [
        [Enter, 0x72, 39, 12],
        [Enter, 0x73, 40, 13],
    ]);
    const layoutAt = (date: number) => {
        PACKETVER.value = date;
        return new Enter().getPacketVersion();
    };
    expect(new Enter().getPacketVersion()).toEqual([20_040_705, 0x72, 22, 5]);
    expect(layoutAt(20_040_712)).toEqual([20_040_705, 0x72, 22, 5]);
    expect(layoutAt(20_040_713)).toEqual([20_040_713, 0x73, 40, 13]);
});

test('the values of a server entry win over the global ones', async () => {
    const { ConfigStore } = await loadWith({ renewal: true, packetver: 1, socketProxy: undefined });
    const entry: Record<string, unknown> = { renewal: false };
    ConfigStore.setServer(entry);
    // Set after `setServer`, yet found, because the store keeps the entry itself. The empty text
    // and `false` count as values, while `toString` gives the fallback, as inherited names are
    // ignored.
    entry.socketProxy = '';
    expect(['renewal', 'packetver', 'socketProxy', 'toString'].map((key) => ConfigStore.get(key, 'none'))).toEqual([
        false,
        1,
        '',
        'none',
    ]);
});
