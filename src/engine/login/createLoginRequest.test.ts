import { afterEach, expect, test, vi } from 'vitest';
import { ConfigStore } from '../../core/state/ConfigStore';
import { createLoginRequest } from './createLoginRequest';
import { RijndaelHelper } from './RijndaelHelper';

const SERVER = { address: 'host', port: 1, version: '55', langtype: '' };
const KEY = Array.from({ length: 24 }, (_, i) => 200 + i);

const build = (password: string) => new Uint8Array(createLoginRequest(SERVER, 'rowan', password)!.build().buffer);

afterEach(() => {
    ConfigStore.setServer({});
    vi.restoreAllMocks();
});

test.each(['short', '', 'thirty characters of password!'])('the server can decrypt "%s"', (password) => {
    ConfigStore.setServer({ loginMode: 'han', rijndaelKey: KEY });
    const packet = build(password);
    const plain = RijndaelHelper.decrypt(packet.slice(30, 54), KEY, null, 24)!;
    expect([...packet.slice(0, 6), packet[54]]).toEqual([0xb0, 0x02, 55, 0, 0, 0, 0]);
    expect(String.fromCharCode(...plain)).toBe(password.slice(0, 24).padEnd(24, '\0'));
});

test.each([
    [{}, 'Invalid key length:'],
    [{ rijndaelKey: KEY.slice(8) }, 'Invalid key length:'],
    [{ rijndaelKey: KEY, rijndaelChain: [1] }, 'Invalid chain length:'],
])('unusable cipher settings %# give no packet, least of all a plain one', (settings, reason) => {
    const log = vi.spyOn(console, 'error').mockImplementation(() => {});
    ConfigStore.setServer({ loginMode: 'han', ...settings });
    expect(createLoginRequest(SERVER, 'rowan', 'secret')).toBeUndefined();
    expect(log.mock.calls[0][0]).toContain(reason);
});
