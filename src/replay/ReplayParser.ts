/*
 * Turns the bytes of a recorded session into the buffers from which it can be restored and played.
 * `parse` runs the steps in the order in which they depend on each other: the header yields the
 * date, the date yields the keys, and with the keys the containers listed in the descriptor table
 * are descrambled and split into records. The records land in `containers`, the shared state that
 * the `build` methods then read through views. Nothing empties that list, so a second `parse` on
 * the same instance would add every container again.
 */
import { BinaryReader } from '../core/bytes/BinaryReader';
import { ContainerView, readText, viewOf } from './format/ContainerView';
import {
    findName,
    isStreamRecord,
    ReplayContainerType as Kind,
    REPLAY_DESCRIPTOR_COUNT,
    REPLAY_DESCRIPTOR_SIZE,
    REPLAY_HEADER_SIZE,
    type RecordedAt,
    type ReplayContainer,
    type ReplayHeader,
    type ReplayRecord,
    type ReplayStreamRecord,
} from './format/containers';
import { dumpContainers, dumpHex } from './format/dumpContainers';
import { ReplayElementId } from './format/ReplayElementId';
import { REPLAY_KEYSTREAM, type ReplayKeys, type ReplayKeystream, ZERO_KEYSTREAM } from './keystream';
import { readSessionRecord, readStatusRecord } from './records/characterRecords';
import { readCompanions } from './records/companionRecords';
import { readItemLists } from './records/itemRecords';
import { readActorNames, readHotkeys, readNavigation, readOpenWindows, readStatusIds } from './records/screenRecords';
import { readEntryQueue, readGroupAndFriends, readMemorialDungeon, readQuestList } from './records/socialRecords';
import { replayDebugLog } from './replayDebugLog';

const SUPPORTED_VERSION = 5;
const TABLE_END = REPLAY_HEADER_SIZE + REPLAY_DESCRIPTOR_COUNT * REPLAY_DESCRIPTOR_SIZE;
/**
 * A 16-bit id and a 32-bit length.
 */
const RECORD_HEAD_BYTES = 6;
/**
 * A 32-bit id, a 32-bit time and a 16-bit length, which therefore sits at byte 8.
 */
const STREAM_HEAD_BYTES = 10;

/** Packets that rebuild the scene at which the recording began. */
interface ReplayInitialGroup {
    readonly type: number;
    readonly typeName: string;
    readonly chunks: readonly Uint8Array[];
}

/**
 * Taken from what `buildBuffers` returns, so a buffer added there belongs to this type at once.
 */
export type ReplayBuffers = Readonly<ReturnType<ReplayParser['buildBuffers']>>;

/**
 * Reads a replay file. An instance reads only one. Only a file that ends within its header is an error; a damaged file
 * is read as far as possible.
 */
export class ReplayParser {
    readonly fp: BinaryReader;
    readonly size: number;
    /**
     * Holds one entry per descriptor in table order, also for empty and skipped containers, whose
     * `data` stays empty.
     */
    readonly containers: ReplayContainer[] = [];
    header: ReplayHeader | undefined;
    /**
     * Set by `readHeader` from the recording date. `descramble` reads it, so the header has to
     * come before any container.
     */
    keys: ReplayKeys = [0, 0];
    /** Whether the rest of the packet stream is missing, because the file is cut short. */
    isCutShort = false;
    private readonly keystream: ReplayKeystream;

    constructor(bytes: ArrayBuffer, keystream = REPLAY_KEYSTREAM) {
        this.fp = new BinaryReader(bytes);
        this.size = bytes.byteLength;
        this.keystream = keystream;
    }

    /**
     * Whether the file seems to be scrambled and there is no keystream to descramble it. Its packets can't be read
     * then.
     */
    get lacksKeystream(): boolean {
        // The packet stream is left out because its plain headers give records even if the
        // payloads stay scrambled. Elsewhere the lengths are scrambled too, so the reading breaks
        // off.
        const filled = this.containers.filter(
            (container) =>
                container.type !== Kind.PacketStream && container.declaredLength > 0 && this.isInBounds(container),
        );
        // `every` is true for an empty list, hence the check that at least one container was
        // filled.
        return this.keystream === ZERO_KEYSTREAM && filled.length > 0 && filled.every(({ data }) => data.length === 0);
    }

    parse(): ReplayBuffers {
        const header = this.readHeader();
        replayDebugLog('[ReplayParser] Header parsed:', header);
        // With another version `containers` stays empty, and the buffers are still built, from no
        // records.
        if (header.version === SUPPORTED_VERSION) this.readContainersV5();
        else console.warn(`[ReplayParser] Unsupported version: ${header.version}`);
        return this.buildBuffers();
    }

    readHeader(): ReplayHeader {
        const { fp, size } = this;
        if (size < REPLAY_HEADER_SIZE) {
            throw new Error(`Replay file is truncated: ${size} bytes, expected at least ${REPLAY_HEADER_SIZE}`);
        }
        fp.seek(0);
        // The properties are evaluated from top to bottom, so their order is the byte order in the
        // file and must not change. `dateUnused` lies between the day and the hour; taking it out
        // by name leaves just the date and time in `recordedAt`.
        const { rawPrefix, version, sig, dateUnused, ...recordedAt } = {
            rawPrefix: fp.readBinaryString(100),
            version: fp.readUByte(),
            sig: fp.readBinaryString(3),
            year: fp.readShort(),
            month: fp.readUByte(),
            day: fp.readUByte(),
            dateUnused: fp.readUByte(),
            hour: fp.readUByte(),
            minute: fp.readUByte(),
            second: fp.readUByte(),
        };
        this.header = { rawPrefix, version, sig, recordedAt, dateUnused, date: recordedAt };
        this.keys = this.deriveKeys(recordedAt);
        return this.header;
    }

    readContainersV5(): void {
        const { fp, size } = this;
        if (size < TABLE_END) {
            throw new Error(`Replay descriptor table is truncated: ${size} bytes, expected at least ${TABLE_END}`);
        }
        for (let entry = 0; entry < REPLAY_DESCRIPTOR_COUNT; entry++) {
            fp.seek(REPLAY_HEADER_SIZE + entry * REPLAY_DESCRIPTOR_SIZE);
            const type = fp.readUShort();
            const declaredLength = fp.readLong();
            const offset = fp.readLong();
            const rest = size - offset;
            // If the file is cut short, the packets that it still has are played.
            const isCut = type === Kind.PacketStream && rest > 0 && declaredLength > rest;
            // A length of 0 with a real offset means up to the end of the file. In a file of 1000
            // bytes, offset 900 with length 0 gives 100 bytes, and so does a packet stream there
            // that declares 300. Another container that declares 300 keeps its 300 and is skipped
            // as out of bounds.
            const reachesEnd = offset > 0 && (declaredLength === 0 || isCut);
            const realLength = reachesEnd ? rest : declaredLength;
            const container = { type, declaredLength, offset, realLength, data: [] };
            // Listed before it is read: `readContainer` fills the `data` of this same object.
            this.containers.push(container);
            if (offset !== 0 || declaredLength !== 0) this.readContainer(container);
        }
    }

    /** Reads the packet stream. Each payload is scrambled on its own, while the headers are plain. */
    parsePacketStream(container: ReplayContainer, span: Uint8Array): void {
        const view = viewOf(span);
        let at = 0;
        // Even a record of length 0 moves on by its head of 10 bytes, so the loop ends on every
        // input.
        while (at + STREAM_HEAD_BYTES <= span.length) {
            const length = view.getUint16(at + 8, true);
            const start = at + STREAM_HEAD_BYTES;
            if (start + length > span.length) break;
            // `slice` copies the payload, because descrambling writes in place and the span shares
            // the file's buffer.
            const data = this.descramble(span.slice(start, start + length), length);
            // `packetId` comes from the descrambled bytes, low byte first: 0x87, 0x00 gives
            // 0x0087.
            const record: ReplayStreamRecord = {
                id: view.getInt32(at, true),
                time: view.getInt32(at + 4, true),
                length,
                data,
                packetId: length < 2 ? 0 : data[0] | (data[1] << 8),
            };
            container.data.push(record);
            at = start + length;
        }
        // Bytes left over mean that a record broke off. In a span of 25 bytes, a first record of
        // 10 + 5 ends at 15; a second that announces 3 would need 28, so `at` stays at 15. The
        // declared length catches a cut that falls exactly between two records.
        this.isCutShort = at < span.length || container.declaredLength > span.length;
    }

    /** Reads a container other than the packet stream. It is scrambled as a whole, headers included. */
    parseGenericContainer(container: ReplayContainer, span: Uint8Array, declaredLength: number): void {
        // With a declared length of 0 this gives no bytes and so no records, although the span
        // reaches to the end of the file.
        const bytes = this.decryptChunk(span.subarray(0, declaredLength), declaredLength);
        const view = viewOf(bytes);
        for (let at = 0; at + RECORD_HEAD_BYTES <= bytes.length; ) {
            const length = view.getInt32(at + 2, true);
            const start = at + RECORD_HEAD_BYTES;
            // The records read so far are kept. Without the test for a negative length, -6 would
            // cancel out the head and leave `at` in the same place forever.
            if (length < 0 || start + length > bytes.length) return;
            container.data.push({ id: view.getInt16(at, true), length, data: bytes.subarray(start, start + length) });
            at = start + length;
        }
    }

    deriveKeys(recordedAt: RecordedAt): ReplayKeys {
        return this.keystream.deriveKeys(recordedAt);
    }

    /** A copy in which the whole words of the first `length` bytes are descrambled. */
    decryptChunk(bytes: Uint8Array, length: number): Uint8Array {
        return this.descramble(bytes.slice(), length);
    }

    buildBuffers() {
        const sessionBuffer = this.buildSessionBuffer();
        const itemsBuffer = this.buildItemsBuffer();
        const companionsBuffer = this.buildCompanionsBuffer();
        const { pet, homunculus: homun, mercenary, elemental } = companionsBuffer;
        const records = {
            statusBuffer: this.buildStatusBuffer(),
            efstListBuffer: this.buildEfstListBuffer(),
            hotkeysBuffer: this.buildHotkeysBuffer(),
            questsBuffer: this.buildQuestsBuffer(),
            groupAndFriendsBuffer: this.buildGroupAndFriendsBuffer(),
            memorialDungeonBuffer: this.buildMemorialDungeonBuffer(),
            entryQueueBuffer: this.buildEntryQueueBuffer(),
            navigationBuffer: this.buildNavigationBuffer(),
            actorNamesBuffer: this.buildActorNamesBuffer(),
            openWindowsBuffer: this.buildOpenWindowsBuffer(),
            windowDragAllBuffer: this.buildWindowDragAllBuffer(),
            initialBuffer: this.listInitialGroups(),
        };
        const packetStreamBuffer = this.view(Kind.PacketStream).records.filter(isStreamRecord);
        replayDebugLog(`[Replay] Packet stream loaded: ${packetStreamBuffer.length} chunks`);
        // With no duration in the session record and a last packet at 2000, the result is 2000.
        const durationMs = Math.max(sessionBuffer.durationMs ?? 0, packetStreamBuffer.at(-1)?.time ?? 0);
        // Missing companions are dropped, so that `Object.assign` doesn't write empty fields into
        // the session.
        const companions = Object.entries({ pet, homun, mercenary, elemental }).filter(([, record]) => record);
        const { isOnQuest } = records.questsBuffer;
        // Changes the session record in place. Later sources win, so the computed `durationMs`
        // replaces the recorded one.
        Object.assign(sessionBuffer, records.statusBuffer, Object.fromEntries(companions), { isOnQuest, durationMs });
        return {
            header: this.header,
            sessionBuffer,
            itemsBuffer,
            companionsBuffer,
            petBuffer: pet,
            homunBuffer: homun,
            mercenaryBuffer: mercenary,
            elementalBuffer: elemental,
            ...records,
            packetStreamBuffer,
            durationMs,
        };
    }

    buildSessionBuffer() {
        return readSessionRecord(this.view(Kind.ReplayData), this.view(Kind.Session));
    }

    buildStatusBuffer() {
        return readStatusRecord(this.view(Kind.Status));
    }

    buildItemsBuffer() {
        return readItemLists(this.view(Kind.Items));
    }

    buildCompanionsBuffer() {
        return readCompanions(this.view(Kind.Companions));
    }

    buildPetBuffer() {
        return this.buildCompanionsBuffer().pet;
    }

    buildEfstListBuffer() {
        return readStatusIds(this.view(Kind.EfstList));
    }

    buildHotkeysBuffer() {
        return readHotkeys(this.view(Kind.Hotkeys));
    }

    buildQuestsBuffer() {
        return readQuestList(this.view(Kind.Quests), this.view(Kind.QuestFlag));
    }

    buildGroupAndFriendsBuffer() {
        return readGroupAndFriends(this.view(Kind.GroupAndFriends));
    }

    buildMemorialDungeonBuffer() {
        return readMemorialDungeon(this.view(Kind.MemorialDungeon));
    }

    buildEntryQueueBuffer() {
        return readEntryQueue(this.view(Kind.EntryQueue));
    }

    buildNavigationBuffer() {
        return readNavigation(this.view(Kind.Navigation));
    }

    buildActorNamesBuffer() {
        return readActorNames(this.view(Kind.ActorNames));
    }

    buildOpenWindowsBuffer() {
        return readOpenWindows(this.view(Kind.OpenWindows));
    }

    buildWindowDragAllBuffer(): boolean {
        return Boolean(this.view(Kind.WindowDragAll).read(ReplayElementId.IsDragAll, 'byte'));
    }

    /**
     * Hands out the record's own bytes, not a copy.
     */
    toNetworkPacket({ data }: ReplayRecord): Uint8Array {
        return data;
    }

    readString(bytes: Uint8Array): string {
        return readText(bytes);
    }

    dumpContainers(): void {
        dumpContainers(this.containers);
    }

    dumpHex(bytes: Uint8Array): void {
        dumpHex(bytes);
    }

    private view(kind: number): ContainerView {
        return new ContainerView(this.containers, kind);
    }

    /**
     * The container may end exactly where the file does: in 1000 bytes, offset 900 fits with
     * length 100 but not with 101. `readContainer` relies on this, since creating a `Uint8Array`
     * beyond its buffer throws.
     */
    private isInBounds({ offset, realLength }: ReplayContainer): boolean {
        return offset >= 0 && realLength > 0 && offset + realLength <= this.size;
    }

    private readContainer(container: ReplayContainer): void {
        const { type, declaredLength, offset, realLength } = container;
        if (!this.isInBounds(container)) {
            const kind = findName(Kind, type) ?? type;
            console.warn(`[ReplayParser] Skipping out of bounds container ${kind} at ${offset} (${realLength} bytes)`);
            return;
        }
        const span = new Uint8Array(this.fp.buffer, offset, realLength);
        if (type === Kind.PacketStream) this.parsePacketStream(container, span);
        else this.parseGenericContainer(container, span, declaredLength);
    }

    /**
     * Descrambles the bytes in place, one by one. For short arrays, creating a view of words takes longer than the work
     * itself.
     */
    private descramble(bytes: Uint8Array, length: number): Uint8Array {
        const { keystream, keys } = this;
        // Up to 3 bytes at the end stay as they are: of 10 bytes, words 0 and 1 cover the first 8.
        // The word count starts at 0 on each call, so every packet payload has to be passed on its
        // own.
        for (let at = 0; at + 4 <= length; at += 4) {
            const word = keystream.wordAt(keys, at >> 2);
            // A byte array keeps only the low 8 bits of a stored value, so the word needs no
            // masking.
            bytes[at] ^= word;
            bytes[at + 1] ^= word >> 8;
            bytes[at + 2] ^= word >> 16;
            bytes[at + 3] ^= word >> 24;
        }
        return bytes;
    }

    private listInitialGroups(): ReplayInitialGroup[] {
        return this.containers.flatMap(({ type, data: records }) => {
            // Relies on the numbers of the kinds: those from the first to the last named here,
            // both included, form the initial groups.
            if (type < Kind.InitialPackets || type > Kind.SkillGroundUnits) return [];
            const chunks = records.map(({ data }) => data).filter(({ length }) => length > 0);
            if (chunks.length === 0) return [];
            const typeName = findName(Kind, type) ?? '';
            replayDebugLog(`[Replay] Loaded ${typeName} (${type}): ${chunks.length} packets`);
            return { type, typeName, chunks };
        });
    }
}
