import { BinaryWriter } from '../core/bytes/BinaryWriter';
import { clock } from '../core/clock';
import { Disposables } from '../core/Disposables';
import { hasFeature } from '../core/state/features';
import { Session } from '../core/state/Session';
import { spans } from '../core/state/spans';
import { CharEngine } from '../engine/characters/CharEngine';
import { MapEngine } from '../engine/map/MapEngine';
import { waitForDatabase } from '../engine/waitForDatabase';
import { NetworkManager } from '../network/NetworkManager';
import { PacketLengthTable } from '../network/PacketLengthTable';
import { MapScene } from '../scene/MapScene';
import type { ReplayStreamRecord } from './format/containers';
import { applySession } from './playback/applySession';
import { handleReplayEvent, REPLAY_EVENT_ID } from './playback/handleReplayEvent';
import { playInitialData } from './playback/playInitialData';
import { type ReplayBuffers, ReplayParser } from './ReplayParser';
import { ReplaySocket } from './ReplaySocket';
import { replayDebugLog } from './replayDebugLog';

const LOOP_BACK = 0x01_00_00_7f;
const PORT = 6900;
const ACCEPT_ENTER = { id: 0x0073, size: 11 };
const STATE_CHANGE = { id: 0x0196, size: 9 };
const LAST_CELL = 1023;
const NO_BYTES = new Uint8Array();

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
 * arrive when. The caller has started the game and set the recording's client date. A recording is a stay of its own,
 * and stops with it: when the game is left, or when another recording starts.
 */
export class ReplayPlayer {
    parser: ReplayParser | undefined;
    /** The newest one: a recorded change of map server makes another. */
    socket: ReplaySocket | undefined;
    playing = false;
    /** Recorded milliseconds a real one. */
    speed = 1;
    /** When, by the wall clock, the stream would have begun at the present speed. */
    startTime = 0;
    durationMs = 0;
    _state: ReplayPlayerState = 'IDLE';

    private buffers: ReplayBuffers | undefined;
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
    /** Of the run under way. */
    private readonly owned = new Disposables();
    private readonly _onTick = () => this.tick();

    async load(file: Blob): Promise<void> {
        this.stop();
        this._setState('LOADING_REPLAY');
        replayDebugLog('[Replay] Loading WRF...');
        this.parser = new ReplayParser(await file.arrayBuffer());
        const buffers = this.parser.parse();
        const { lacksKeystream } = this.parser;
        this.buffers = lacksKeystream ? undefined : buffers;
        this.durationMs = this.buffers?.durationMs ?? 0;
        this._setState('IDLE');
        if (lacksKeystream) throw new Error('The replay is scrambled, and the keystream to read it is missing.');
        if (buffers.packetStreamBuffer.length === 0) {
            throw new Error('The replay contains no recorded packets, the file is truncated or corrupt.');
        }
    }

    /** Plays from the beginning, as soon as the game's tables are there. */
    start(): void {
        if (!this.buffers) {
            console.error('[ReplayPlayer] No replay loaded');
            throw new Error('No replay loaded');
        }
        this.stop();
        this.owned.add(spans.stay.own(() => this.stop()));
        const cancelWait = waitForDatabase(
            () => this.begin(),
            () => console.error('[Replay] Failed loading databases.'),
        );
        this.owned.add(cancelWait);
    }

    pause(): void {
        this.playing = false;
    }

    resume(): void {
        this.playing = true;
        this._syncTimeOrigin();
    }

    setSpeed(factor: number): void {
        if (!Number.isFinite(factor) || factor <= 0) {
            throw new RangeError(`A replay's speed must be a finite positive number, found ${factor}`);
        }
        this.speed = factor;
        this._syncTimeOrigin();
    }

    stop(): void {
        this.playing = this._animate = false;
        cancelAnimationFrame(this.frameRequest);
        this.owned.dispose();
        this.socket = undefined;
        if (this._state !== 'REPLAY_FINISHED') this._setState('IDLE');
    }

    tick(): void {
        // First, so that the loop outlives a tick that throws.
        if (this._animate) this.frameRequest = requestAnimationFrame(this._onTick);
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

    private _setState(state: ReplayPlayerState): void {
        this._state = state;
    }

    /** Without packet lengths a push would be handled later, out of its order with all that is not a packet. */
    private canPush(): boolean {
        return this.playing && Boolean(this.socket?.connected) && !PacketLengthTable.loading;
    }

    private begin(): void {
        // Ends the stay of whoever played before, be it a recording.
        CharEngine.leave();
        NetworkManager.close();
        const createSocket = (host: string, port: number) => {
            this.socket = new ReplaySocket(host, port);
            return this.socket;
        };
        this.owned.add(NetworkManager.setSocketFactory(createSocket));
        this.owned.add(NetworkManager.close);
        this.owned.add(spans.stay.own(() => this.stop()));
        // The recording's client date may be another than that of the last server.
        MapEngine.needsUIVerUpdate = true;
        this._streamChunkIndex = 0;
        this.playing = true;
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
            // So that a map of the same name is loaded anew.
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
        this._logicalTime = (now - this.startTime) * this.speed + this._firstStreamTime;
        for (let record = this._getCurrentStreamChunk(); record; record = this._getCurrentStreamChunk()) {
            if (!this.canPush() || MapScene.isAwaited) {
                // Recorded time stands still until the new map or map server is there: the rest was meant for it.
                this._logicalTime = playedTime;
                this._syncTimeOrigin();
                return;
            }
            if (record.time > this._logicalTime) return;
            playedTime = Math.max(playedTime, record.time);
            this._streamChunkIndex++;
            if (record.packetId === REPLAY_EVENT_ID) this._handleReplayEvent(record.data);
            else this.pushWhole([record.data]);
        }
        replayDebugLog('[Replay] Replay finished');
        this._setState('REPLAY_FINISHED');
        this.stop();
    }

    private _handleReplayEvent(bytes: Uint8Array): void {
        handleReplayEvent(bytes);
    }

    /** Makes the stream go on from where it is, whatever time has passed and whatever the speed was. */
    private _syncTimeOrigin(): void {
        const playedMs = Math.max(this._logicalTime - this._firstStreamTime, 0);
        this.startTime = clock.now() - playedMs / this.speed;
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

    /** Pushes bytes behind which a new packet begins: one that they leave unfinished must not swallow it. */
    private pushWhole(chunks: readonly Uint8Array[]): void {
        for (const chunk of chunks) this._pushPacket(chunk);
        const dropped = NetworkManager.dropUnfinishedPacket();
        if (dropped > 0) console.error('[Replay] Packet injection error:', `a packet ends after ${dropped} bytes`);
    }

    private _pushPacket(bytes: Uint8Array | ArrayBuffer): void {
        // The packets behind one that has failed are handled at the next push, which an empty one brings on at once.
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
