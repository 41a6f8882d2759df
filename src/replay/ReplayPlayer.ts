import { BinaryWriter } from '../core/bytes/BinaryWriter';
import { clock } from '../core/clock';
import { Disposables } from '../core/Disposables';
import { errorText } from '../core/errorText';
import { hasFeature } from '../core/state/features';
import { PACKETVER } from '../core/state/PACKETVER';
import { PreferenceStore } from '../core/state/PreferenceStore';
import { Session } from '../core/state/Session';
import { spans } from '../core/state/spans';
import { leaveAccount } from '../engine/leaveAccount';
import { MapEngine } from '../engine/map/MapEngine';
import { waitForDatabase } from '../engine/waitForDatabase';
import { NetworkManager } from '../network/NetworkManager';
import { PacketLengthTable } from '../network/PacketLengthTable';
import { receivedTexts } from '../network/packets/layout/packetTexts';
import { MapScene } from '../scene/MapScene';
import type { ReplayStreamRecord } from './format/containers';
import { findRecordedCharset } from './format/findRecordedCharset';
import { applySession } from './playback/applySession';
import { fitsClientDate } from './playback/fitsClientDate';
import { handleReplayEvent, REPLAY_EVENT_ID } from './playback/handleReplayEvent';
import { playInitialData } from './playback/playInitialData';
import { type ReplayBuffers, ReplayParser } from './ReplayParser';
import { ReplaySocket } from './ReplaySocket';
import { replayDebugLog } from './replayDebugLog';

const LOOP_BACK = 0x01_00_00_7f;
const PORT = 6900;
const ACCEPT_ENTER = { id: 0x0073, size: 11 };
const STATE_CHANGE = { id: 0x0196, size: 9 };
/**
 * The ids of the packets with which the server lets a player leave. In the last two, the byte after the id tells
 * whether it does or refuses.
 */
const ACCEPT_QUIT = 0x0083;
const RESTART_ACK = 0x00b3;
const DISCONNECT_ACK = 0x018b;
const LAST_CELL = 1023;
const NO_BYTES = new Uint8Array();

/** Whether the recorded player leaves the game with this packet. */
const isFarewell = ({ packetId, data }: ReplayStreamRecord): boolean =>
    packetId === ACCEPT_QUIT ||
    (packetId === RESTART_ACK && data[2] > 0) ||
    (packetId === DISCONNECT_ACK && data[2] === 0);

type ReplayPlayerState =
    | 'IDLE'
    | 'LOADING_REPLAY'
    | 'APPLYING_SESSION'
    | 'LOADING_MAP'
    | 'PLAYING_INITIAL_DATA'
    | 'INITIAL_DATA_COMPLETE'
    | 'PLAYING_PACKET_STREAM'
    | 'REPLAY_FINISHED';

/**
 * Plays a recording through the game's own handlers: it takes the map server's place, and decides only which bytes
 * arrive when, and how fast the game's time goes. The caller has started the game and set the recording's client date.
 * Playback stops when the player leaves the game, or when another recording starts. Afterwards the player's settings
 * are as they were before.
 */
export class ReplayPlayer {
    parser: ReplayParser | undefined;
    /** The newest socket. A recorded change of map server creates another one. */
    socket: ReplaySocket | undefined;
    playing = false;
    /** Playback speed; 1 is normal. */
    speed = 1;
    /** Game time at which playback would have begun if there had been no pauses. */
    startTime = 0;
    durationMs = 0;
    _state: ReplayPlayerState = 'IDLE';
    /** Runs when playback begins. The function that it returns runs when playback ends. */
    onBegun: () => () => void = () => () => {};
    /** Runs after the last packet was played, and tells whether others should have followed in the file. */
    onFinished: (isCutShort: boolean) => void = () => {};
    /** Runs when the recording can't begin or continue. The reason is a text for the player. */
    onFailed: (reason: string) => void = () => {};

    private buffers: ReplayBuffers | undefined;
    /** Milliseconds from the first packet to the last. */
    private wholeMs = 0;
    private _streamChunkIndex = 0;
    private _firstStreamTime = 0;
    /** The recorded time that the last tick has reached. */
    private _logicalTime = 0;
    private _animate = false;
    private _acceptEnterSent = false;
    private _mapLoadStarted = false;
    private _mapName = '';
    private _startX = 0;
    private _startY = 0;
    private _startDir = 0;
    private frameRequest = 0;
    /** What must be released at the end of the current playback. */
    private readonly owned = new Disposables();
    private readonly _onTick = () => this.tick();

    /** How much of the recording has been played, and its whole length, in milliseconds. */
    get progress(): { readonly playedMs: number; readonly wholeMs: number } {
        const { wholeMs } = this;
        return { playedMs: Math.min(this.playedMs, wholeMs), wholeMs };
    }

    async load(file: Blob): Promise<void> {
        this.stop();
        this._setState('LOADING_REPLAY');
        replayDebugLog('[Replay] Loading WRF...');
        this.parser = new ReplayParser(await file.arrayBuffer());
        const buffers = this.parser.parse();
        const { lacksKeystream } = this.parser;
        this.buffers = lacksKeystream ? undefined : buffers;
        this.durationMs = this.buffers?.durationMs ?? 0;
        const { packetStreamBuffer: stream } = buffers;
        this.wholeMs = stream.reduce((end, { time }) => Math.max(end, time), 0) - (stream[0]?.time ?? 0);
        this._setState('IDLE');
        if (lacksKeystream) throw new Error('The replay is scrambled, and the app lacks the key to read it.');
        if (stream.length === 0) {
            throw new Error('The replay contains no recorded packets, the file is truncated or corrupt.');
        }
        await PacketLengthTable.loading;
        if (!fitsClientDate(buffers)) {
            this.buffers = undefined;
            throw new Error(`The replay was not recorded with the client of this server (${PACKETVER.value}).`);
        }
    }

    /** Plays from the beginning, as soon as the game's tables have loaded. */
    start(): void {
        if (!this.buffers) {
            console.error('[ReplayPlayer] No replay loaded');
            throw new Error('No replay loaded');
        }
        this.stop();
        this.owned.add(spans.stay.own(() => this.stop()));
        const cancelWait = waitForDatabase(
            () => {
                try {
                    this.begin();
                } catch (error) {
                    console.error('[Replay] The game cannot start:', error);
                    this.fail(errorText(error));
                }
            },
            () => {
                console.error('[Replay] Failed loading databases.');
                this.fail('The tables of the game could not be loaded.');
            },
        );
        this.owned.add(cancelWait);
    }

    pause(): void {
        this.playing = false;
        this.setPace();
    }

    resume(): void {
        this.playing = true;
        this.setPace();
        this._syncTimeOrigin();
    }

    setSpeed(factor: number): void {
        if (!Number.isFinite(factor) || factor <= 0) {
            throw new RangeError(`A replay's speed must be a finite positive number, found ${factor}`);
        }
        this.speed = factor;
        this.setPace();
    }

    stop(): void {
        this.playing = this._animate = false;
        cancelAnimationFrame(this.frameRequest);
        this.owned.dispose();
        this.socket = undefined;
        if (this._state !== 'REPLAY_FINISHED') this._setState('IDLE');
    }

    tick(): void {
        // The next frame is requested first, so that the loop continues even if this tick throws an error.
        if (this._animate) this.frameRequest = requestAnimationFrame(this._onTick);
        this.setPace();
        if (!this.canPush()) {
            this._syncTimeOrigin();
            return;
        }
        if (this._state === 'LOADING_MAP') this.watchMapLoad();
        else if (this._state === 'PLAYING_INITIAL_DATA') this._tickInitialData();
        else if (this._state === 'INITIAL_DATA_COMPLETE') this.startStream();
        else if (this._state === 'PLAYING_PACKET_STREAM') this._tickPacketStream(clock.now());
    }

    _getCurrentStreamChunk(): ReplayStreamRecord | undefined {
        return this.buffers?.packetStreamBuffer.at(this._streamChunkIndex);
    }

    private get playedMs(): number {
        return Math.max(this._logicalTime - this._firstStreamTime, 0);
    }

    private _setState(state: ReplayPlayerState): void {
        this._state = state;
    }

    /**
     * Sets how fast the game's time runs: at the playback speed, or not at all during a pause. While the player waits
     * for a map, it runs at its normal speed.
     */
    private setPace(): void {
        if (!this._animate) return;
        const isStreaming = this._state === 'PLAYING_PACKET_STREAM' && !MapScene.isAwaited;
        clock.pace = isStreaming ? (this.playing ? this.speed : 0) : 1;
    }

    private fail(reason: string): void {
        this.stop();
        this.onFailed(reason);
    }

    private onMapMissing(): true {
        const map = MapScene.currentMap.replace(/\.\w+$/, '');
        this.fail(`The map "${map}" is missing from the game files, or damaged.`);
        return true;
    }

    /**
     * Whether packets can be handled at once. While the table of packet lengths loads, they would be handled late and
     * out of order.
     */
    private canPush(): boolean {
        return this.playing && Boolean(this.socket?.connected) && !PacketLengthTable.loading;
    }

    private begin(): void {
        // Ends the game or the recording that was played before.
        leaveAccount();
        NetworkManager.close();
        const createSocket = (host: string, port: number) => {
            this.socket = new ReplaySocket(host, port);
            return this.socket;
        };
        this.owned.add(NetworkManager.setSocketFactory(createSocket));
        this.owned.add(NetworkManager.close);
        receivedTexts.findCharset = findRecordedCharset;
        this.owned.add(() => {
            receivedTexts.findCharset = undefined;
        });
        this.owned.add(spans.stay.own(() => this.stop()));
        const giveBack = PreferenceStore.hold();
        // The old settings come back once the windows have left the page, which happens next: a window that leaves
        // still writes its place into the settings.
        this.owned.add(() => queueMicrotask(giveBack));
        this.owned.add(() => {
            clock.pace = 1;
        });
        this.playing = true;
        this.owned.add(this.onBegun());
        const { onError } = MapScene;
        MapScene.onError = () => this.onMapMissing();
        this.owned.add(() => {
            MapScene.onError = onError;
        });
        // The windows' layouts are chosen again, because the recording's client date may differ from the last server's.
        MapEngine.needsUIVerUpdate = true;
        this._streamChunkIndex = this._logicalTime = this._firstStreamTime = 0;
        this._applySession();
    }

    private _applySession(): void {
        this._setState('APPLYING_SESSION');
        const { mapName, x, y, direction } = applySession(this.buffers?.sessionBuffer ?? {});
        this._mapName = mapName;
        this._startX = x;
        this._startY = y;
        this._startDir = direction;
        this._loadMap();
    }

    private _loadMap(): void {
        this._setState('LOADING_MAP');
        this._acceptEnterSent = this._mapLoadStarted = false;
        MapEngine.init(LOOP_BACK, PORT, this._mapName);
        this._animate = true;
        this.tick();
    }

    private watchMapLoad(): void {
        if (!this._acceptEnterSent) {
            // Clears the name of the last map. Otherwise, a map with the same name would not be loaded again.
            MapScene.currentMap = '';
            this._sendAcceptEnter();
            this._acceptEnterSent = true;
        }
        if (MapScene.loading) this._mapLoadStarted = true;
        else if (this._mapLoadStarted) this._setState('PLAYING_INITIAL_DATA');
    }

    private _tickInitialData(): void {
        if (this.buffers) {
            playInitialData(this.buffers, {
                pushPackets: (chunks) => this.pushWhole(chunks),
                showStatus: (id) => this._sendStateChange(id),
            });
        }
        this._setState('INITIAL_DATA_COMPLETE');
    }

    private startStream(): void {
        this._setState('PLAYING_PACKET_STREAM');
        this.startTime = clock.now();
        this._logicalTime = this._firstStreamTime = this._getCurrentStreamChunk()?.time ?? 0;
    }

    private _tickPacketStream(now: number): void {
        let playedTime = this._logicalTime;
        this._logicalTime = now - this.startTime + this._firstStreamTime;
        for (let record = this._getCurrentStreamChunk(); record; record = this._getCurrentStreamChunk()) {
            if (!this.canPush() || MapScene.isAwaited) {
                // The recording waits for the new map or map server, because the packets that follow belong to it.
                this._logicalTime = playedTime;
                this._syncTimeOrigin();
                return;
            }
            if (record.time > this._logicalTime) return;
            playedTime = Math.max(playedTime, record.time);
            this._streamChunkIndex++;
            // The game must not get the packet with which the player left. It would show another screen than the end of
            // a recording.
            if (isFarewell(record)) break;
            if (record.packetId === REPLAY_EVENT_ID) this._handleReplayEvent(record.data);
            else this.pushWhole([record.data]);
        }
        replayDebugLog('[Replay] Replay finished');
        this._setState('REPLAY_FINISHED');
        this.stop();
        this.onFinished(this.parser?.isCutShort ?? false);
    }

    private _handleReplayEvent(bytes: Uint8Array): void {
        handleReplayEvent(bytes);
    }

    /** Moves `startTime` on by the length of a pause, so that the recording continues where it stopped. */
    private _syncTimeOrigin(): void {
        this.startTime = clock.now() - this.playedMs;
    }

    private _sendAcceptEnter(): void {
        if (!hasFeature('accountIdPacket')) this._pushPacket(new BinaryWriter(4).writeULong(Session.AID).buffer);
        const [x, y] = [this._startX, this._startY].map((cell) => Math.min(cell, LAST_CELL));
        const place = (x << 14) | (y << 4) | (this._startDir & 0x0f);
        const packet = new BinaryWriter(ACCEPT_ENTER.size).writeUShort(ACCEPT_ENTER.id).writeULong(clock.now() >>> 0);
        for (const shift of [16, 8, 0]) packet.writeUByte((place >> shift) & 0xff);
        this._pushPacket(packet.buffer);
    }

    private _sendStateChange(index: number, on = true): void {
        const packet = new BinaryWriter(STATE_CHANGE.size).writeUShort(STATE_CHANGE.id).writeUShort(index);
        this._pushPacket(packet.writeULong(Session.AID).writeUByte(on ? 1 : 0).buffer);
    }

    /**
     * Passes whole packets to the game. If the last one is incomplete, its beginning is dropped, because the next
     * packet would otherwise be taken for its rest.
     */
    private pushWhole(chunks: readonly Uint8Array[]): void {
        for (const chunk of chunks) this._pushPacket(chunk);
        const dropped = NetworkManager.dropUnfinishedPacket();
        if (dropped > 0) console.error('[Replay] Packet injection error:', `a packet ends after ${dropped} bytes`);
    }

    private _pushPacket(bytes: Uint8Array | ArrayBuffer): void {
        // If a handler throws an error, the packets after it wait for the next push. So an empty push follows at once.
        for (let next = bytes; ; next = NO_BYTES) {
            try {
                this.socket?.push(next);
                return;
            } catch (error) {
                console.error('[Replay] Packet injection error:', error);
            }
        }
    }
}
