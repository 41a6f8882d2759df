import { packet } from '../../PacketWriter';
import type { RequestReader } from '../../RequestReader';
import { subject, type WebAnswer } from '../../Subject';
import type { Account } from '../../world/Account';
import type { Player } from '../../world/Player';

const SLOT_COUNT = 38;
const EMPTY = { isSkill: 0, id: 0, count: 0 };
const NOTHING_STORED = JSON.stringify({ Type: 1, data: {} });

/** The hotkey bar of each character, and the keys that an account has assigned to it. */
export const hotkeys = subject((world) => {
    const bars = new Map<Player, (typeof EMPTY)[]>();
    /** Key settings of each account, by the name of the world, as the client has sent them. */
    const keys = new Map<Account, Map<string, string>>();

    function barOf(player: Player) {
        const bar = bars.get(player) ?? Array.from({ length: SLOT_COUNT }, () => EMPTY);
        bars.set(player, bar);
        return bar;
    }

    function change(player: Player, r: RequestReader): void {
        const [tab, index] = [r.u16(), r.u16()];
        if (tab === 0 && index < SLOT_COUNT) barOf(player)[index] = { isSkill: r.u8(), id: r.u32(), count: r.u16() };
    }

    /** Wraps an answer so that it is only given to requests with the token of the account's login. */
    const forAccount =
        (answer: (stored: Map<string, string>, worldName: string, form: FormData) => string): WebAnswer =>
        async (request) => {
            const form = await request.formData().catch(() => undefined);
            if (!form) return new Response('A form is expected.', { status: 400 });
            const account = world.findByWebToken(Number(form.get('AID')), String(form.get('AuthToken')));
            if (!account) return new Response('Not logged in.', { status: 403 });
            const stored = keys.get(account) ?? new Map<string, string>();
            keys.set(account, stored);
            const headers = { 'content-type': 'application/json' };
            return new Response(answer(stored, String(form.get('WorldName')), form), { headers });
        };

    world.ready.on((player) => {
        const w = packet(0x0b20, 271).u8(0).u16(0); // not rotated, the first tab
        player.send(w.list(barOf(player), (_, { isSkill, id, count }) => w.u8(isSkill).u32(id).u16(count)));
    });

    return {
        barOf,
        keys,
        requests: [[0x0b21, 13, change]],
        paths: {
            '/userconfig/load': forAccount((stored, worldName) => stored.get(worldName) ?? NOTHING_STORED),
            '/userconfig/save': forAccount((stored, worldName, form) => {
                stored.set(worldName, String(form.get('data')));
                return JSON.stringify({ Type: 1 });
            }),
        },
    };
});
