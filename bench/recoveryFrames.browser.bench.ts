import { RecoveryFrames } from '../src/launcher/recovery/RecoveryFrames';
import { recoveryPacketLengths } from '../src/launcher/recovery/recoveryPacketLengths';
import { RECOVERY_CREDENTIAL } from '../src/launcher/recovery/recoveryPackets';
import { PacketLengthTable } from '../src/network/PacketLengthTable';
import { PacketStream } from '../src/network/PacketStream';

// Measures how long it takes to remove the secrets, with which a lost connection can resume, from the bytes of a map
// connection. The yardstick is the time in which the network manager splits the same bytes into packets.

const PACKET_COUNT = 300_000;
const ROUNDS = 21;
const CHUNK_BYTES = 16_384;
const CHAT_BYTES = 24;
const PACKETS_PER_CREDENTIAL = 1000;
/** Packets for walks, vanishing, parameters, blows, names and chat, as often as a crowded map has them. */
const IDS = [0x0087, 0x0086, 0x0086, 0x0086, 0x0080, 0x00b0, 0x00b0, 0x08c8, 0x08c8, 0x0095, 0x008d];

function recordChunks(): Uint8Array[] {
    const lengths = recoveryPacketLengths();
    const stream = new Uint8Array(PACKET_COUNT * 32);
    const view = new DataView(stream.buffer);
    let end = 0;
    for (let i = 0; i < PACKET_COUNT; i++) {
        const id = i % PACKETS_PER_CREDENTIAL === 0 ? RECOVERY_CREDENTIAL : IDS[(i * 7) % IDS.length];
        const length = lengths[id] < 0 ? CHAT_BYTES : lengths[id];
        view.setUint16(end, id, true);
        view.setUint16(end + 2, length, true);
        end += length;
    }
    const count = Math.ceil(end / CHUNK_BYTES);
    return Array.from({ length: count }, (_, i) => stream.slice(i * CHUNK_BYTES, Math.min(end, (i + 1) * CHUNK_BYTES)));
}

const chunks = recordChunks();
const lengths = recoveryPacketLengths();
PacketLengthTable.getPacketLength = (id) => lengths[id] || false;

let packets = 0;
let credentials = 0;

function measure(splitter: { feed(chunk: Uint8Array): unknown }): number {
    const start = performance.now();
    for (const chunk of chunks) splitter.feed(chunk);
    return performance.now() - start;
}

const rounds = Array.from({ length: ROUNDS }, () => ({
    network: measure(new PacketStream(() => packets++)),
    recovery: measure(new RecoveryFrames(() => credentials++)),
}));
if (packets !== ROUNDS * PACKET_COUNT || credentials * PACKETS_PER_CREDENTIAL !== packets) {
    throw new Error(`${packets} packets and ${credentials} credentials were found`);
}
const median = (kind: 'network' | 'recovery') => rounds.map((round) => round[kind]).sort((a, b) => a - b)[ROUNDS >> 1];
console.log(`recovery frames: ${(median('recovery') / median('network')).toFixed(2)} times the splitting (at most 2)`);
console.log(`${median('network').toFixed(1)} ms network manager, ${median('recovery').toFixed(1)} ms recovery frames`);
