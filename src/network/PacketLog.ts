/*
 * Prints network traffic to the console with secrets masked, and in full hex when packetDump is
 * set. Sent packets are printed at once, while received ones go into a fixed ring that is emptied
 * in idle time, so the console can show a request before a packet that arrived earlier. Handling a
 * received packet thus costs little more than filling a slot.
 */
import { ConfigStore } from '../core/state/ConfigStore';
import type { PacketEntry } from './PacketRegistry';
import type { Incoming } from './packets/layout/reply';

const CAPACITY = 1024;
const SENT_STYLE = 'color:#007070';
const RECEIVED_STYLE = 'color:#900090';
const MASK = '***';

/** A received packet that waits to be printed. */
interface LogEntry {
    id: number;
    length: number;
    bytes?: Uint8Array;
    packet?: unknown;
    entry?: PacketEntry;
}

/** A request to send. If it contains secrets, it can make a copy without them. */
export interface Sendable {
    build(): { readonly buffer: ArrayBuffer };
    withoutSecrets?(): Sendable;
}

/**
 * Read once at load; a later change of the setting has no effect until the page loads again.
 */
const isDumping = Boolean(ConfigStore.get('packetDump', false));
const ring = Array.from({ length: CAPACITY }, (): LogEntry => ({ id: 0, length: 0 }));
/**
 * Both counters just grow, and their remainder by CAPACITY gives the slot. Entries from printed up
 * to written are waiting, at most 1024 of them.
 */
let written = 0;
let printed = 0;
let isScheduled = false;

const toHex = (bytes: Uint8Array) =>
    Array.from(bytes, (byte) => `${byte.toString(16).padStart(2, '0').toUpperCase()} `).join('');

function printDump(title: string, id: number, name: string, length: number, bytes: Uint8Array): void {
    console.log(title);
    console.log(`Packet ID: 0x${id.toString(16)}`);
    console.log(`Packet Name: ${name}`);
    console.log(`Length: ${length}`);
    console.log(`Content:\n${toHex(bytes)}`);
}

/**
 * Masks a shallow copy, so the packet object that a handler may hold keeps its values.
 */
function maskPacket(packet: unknown, { secrets }: Incoming<unknown>): unknown {
    if (!secrets) return packet;
    const masks = Object.keys(secrets).map((name) => [name, MASK]);
    return { ...(packet as object), ...Object.fromEntries(masks) };
}

/**
 * Offsets count from the start of the packet, id included: the pair [4, 4] zeroes bytes 4 to 7.
 * The copy is also needed because the stream reuses its memory before the entry is printed.
 */
function copyWithoutSecrets(bytes: Uint8Array, secrets: Incoming<unknown>['secrets'] = {}): Uint8Array {
    const copy = bytes.slice();
    for (const [offset, length] of Object.values(secrets)) copy.fill(0, offset, offset + length);
    return copy;
}

function print({ id, length, bytes, packet, entry }: LogEntry): void {
    if (bytes) printDump('[Network] Dump Recv:', id, entry?.name ?? '[UNKNOWN]', length, bytes);
    if (!entry) {
        console.error(
            `[Network] Packet "%c0x${id.toString(16)}%c" not registered, skipping ${length} bytes.`,
            'font-weight:bold',
            '',
        );
        return;
    }
    const remark = entry.callback ? [] : ['(no callback)'];
    console.log(`%c[Network] Recv: ${entry.name}`, RECEIVED_STYLE, maskPacket(packet, entry.Struct), ...remark);
}

/**
 * Without a deadline, as after setTimeout, all waiting entries are printed in one go. With one,
 * the rest is left for another idle period.
 */
function flush(deadline?: IdleDeadline): void {
    while (printed < written && (!deadline || deadline.timeRemaining() > 0)) {
        const logged = ring[printed % CAPACITY];
        printed++;
        print(logged);
        // The slot may not be overwritten for a long time, so its references are dropped to let
        // the packet be freed.
        logged.bytes = undefined;
        logged.packet = undefined;
        logged.entry = undefined;
    }
    // Must precede the call of schedule, which returns at once while the flag is set.
    isScheduled = false;
    if (printed < written) schedule();
}

function schedule(): void {
    if (isScheduled) return;
    isScheduled = true;
    if (typeof requestIdleCallback === 'function') requestIdleCallback(flush);
    else setTimeout(flush, 0);
}

/** Logs sent and received packets without their secrets. Received ones are printed when the page is idle. */
export const PacketLog = {
    sent(packet: Sendable, buffer: ArrayBuffer): void {
        const shown = packet.withoutSecrets?.() ?? packet;
        if (isDumping) {
            // A request without secrets is dumped from the buffer that was built for sending.
            // Otherwise the masked copy is built anew, while id and length still come from the
            // real buffer.
            const bytes = new Uint8Array(shown === packet ? buffer : shown.build().buffer);
            const id = new DataView(buffer).getUint16(0, true);
            printDump('[Network] Dump Send: ', id, packet.constructor.name, buffer.byteLength, bytes);
        }
        console.log('%c[Network] Send:', SENT_STYLE, shown);
    },

    /** Adds a received packet. When the log is full, the oldest packets are dropped. */
    received(
        id: number,
        bytes: Uint8Array,
        start: number,
        length: number,
        entry?: PacketEntry,
        packet?: unknown,
    ): void {
        const logged = ring[written % CAPACITY];
        logged.id = id;
        logged.length = length;
        logged.entry = entry;
        logged.packet = packet;
        logged.bytes = isDumping
            ? copyWithoutSecrets(bytes.subarray(start, start + length), entry?.Struct.secrets)
            : undefined;
        written++;
        // Skips entries that were overwritten: with 1030 written and none printed, printing
        // resumes at entry 6.
        printed = Math.max(printed, written - CAPACITY);
        schedule();
    },
};
