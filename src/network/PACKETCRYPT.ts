import { ConfigStore } from '../core/state/ConfigStore';
import { PACKETVER } from '../core/state/PACKETVER';
import { type PacketKeys, PacketKeyTable } from './PacketKeyTable';

const NO_KEYS: PacketKeys = [0, 0, 0];

let keys: PacketKeys = NO_KEYS;
let state = 0;
let isActive = false;

const isKeys = (value: unknown): value is PacketKeys => Array.isArray(value) && value.length === NO_KEYS.length;

/** The configured keys, or the keys of the configured client date. */
function findKeys(configured: unknown): PacketKeys | undefined {
    if (isKeys(configured)) return configured;
    if (Array.isArray(configured)) {
        console.error('[PACKETCRYPT] packetKeys must list three numbers');
        return undefined;
    }
    const wanted = typeof configured === 'number' ? configured : Number(ConfigStore.get('packetver'));
    const date = Number.isNaN(wanted) ? PACKETVER.value : wanted;
    const row = PacketKeyTable.findLast(({ from }) => from <= date);
    if (!row) {
        console.error(
            `[PACKETCRYPT] No keys are known for the client date ${date}, so packet ids go out unmasked. ` +
                "Set packetKeys to your server's three keys.",
        );
    }
    return row?.keys;
}

/** Masks the ids of the requests that go to a map server, with keys that the server shares. */
export const PACKETCRYPT = {
    init(): void {
        isActive = false;
        const configured = ConfigStore.get('packetKeys');
        const found = configured ? findKeys(configured) : undefined;
        if (!found) return;
        keys = found;
        state = keys[0] >>> 0;
        isActive = true;
        console.log('[PACKETCRYPT] Encrypt sent packets using keys');
    },

    /** Masks the id at the start of a packet. Each call uses the next mask. */
    process(packet: DataView): void {
        if (!isActive) return;
        state = (Math.imul(state, keys[1]) + keys[2]) >>> 0;
        const mask = (state >>> 16) & 0x7fff;
        packet.setUint16(0, packet.getUint16(0, true) ^ mask, true);
    },

    reset(): void {
        keys = NO_KEYS;
        state = 0;
        isActive = false;
    },
};
