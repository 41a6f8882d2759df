import { clock } from '../../core/clock';
import { Client } from '../../core/files/Client';
import { MemoryManager } from '../../core/files/MemoryManager';
import { Session } from '../../core/state/Session';
import { AudioPreferences } from '../../preferences/AudioPreferences';
import { getAudioContext } from './getAudioContext';

const FOLDER = 'data/wav/';
const MAX_PLAYS = 10;
const BETWEEN_STARTS_MS = 100;
/** The distance in cells at which a sound has its lowest volume. */
const RANGE = 24;
const LOWEST_VOLUME = 0.1;

interface Play {
    readonly source: AudioBufferSourceNode;
    readonly gain: GainNode;
    /** The volume, relative to the player's setting for effects. */
    readonly vol: number;
}

interface FileRecord {
    readonly instances: Play[];
    lastTick: number;
}

function loadAddress(file: string): Promise<string | undefined> {
    return new Promise((resolve) => {
        Client.loadFile<string>(FOLDER + file, resolve, () => resolve(undefined));
    });
}

async function decode(context: AudioContext, file: string): Promise<AudioBuffer | undefined> {
    try {
        const address = await loadAddress(file);
        if (!address) return undefined;
        const response = await fetch(address);
        return await context.decodeAudioData(await response.arrayBuffer());
    } catch (error) {
        console.warn('Failed to load sound:', file, error);
        return undefined;
    }
}

/** Volume controls of sounds that have ended. The next sounds use them, because creating one takes long. */
const idleGains: GainNode[] = [];

function takeGain(context: AudioContext): GainNode {
    const idle = idleGains.pop();
    if (idle) return idle;
    const gain = context.createGain();
    gain.connect(context.destination);
    return gain;
}

function stopAll(plays: Play[]): void {
    for (const { source, gain } of plays.splice(0)) {
        source.onended = null;
        source.stop();
        gain.disconnect();
    }
}

/**
 * Plays short effects, many at the same time. The number for each file is limited, so that a crowded fight doesn't get
 * too loud.
 */
class SoundPlayer {
    private readonly records = new Map<string, FileRecord>();
    private readonly buffers = new Map<string, Promise<AudioBuffer | undefined>>();
    /** The number of stops so far. If it changes while a sound is loading, the sound doesn't start. */
    private stopCount = 0;
    private readonly fileStopCounts = new Map<string, number>();

    get volume(): number {
        return Math.min(AudioPreferences.Sound.volume, 1);
    }

    /** Plays a sound. `vol` is relative to the player's volume for effects. */
    async play(file: string, vol = 1): Promise<void> {
        const relative = Number.isFinite(vol) && vol > 0 ? vol : 1;
        if (relative * this.volume <= 0 || !AudioPreferences.Sound.play) return;
        const context = getAudioContext();
        if (!context) return;
        const { stopCount } = this;
        const fileStopCount = this.fileStopCounts.get(file);
        const buffer = await this.load(context, file);
        const isStopped = stopCount !== this.stopCount || fileStopCount !== this.fileStopCounts.get(file);
        if (buffer && !isStopped && context.state === 'running') this.start(context, file, buffer, relative);
    }

    /** Plays a sound at a place on the map: the farther from the player, the quieter. */
    playPosition(file: string, position: ArrayLike<number>): void {
        const listener = Session.Entity?.position ?? position;
        const distance = Math.floor(Math.hypot(position[0] - listener[0], position[1] - listener[1]));
        void this.play(file, Math.max(1 - Math.abs(((distance - 1) * 0.99) / RANGE + 0.01), LOWEST_VOLUME));
    }

    /** Stops all sounds of one file. Without a file, stops all sounds and drops the loaded files. */
    stop(file?: string): void {
        if (file) {
            this.fileStopCounts.set(file, (this.fileStopCounts.get(file) ?? 0) + 1);
            stopAll(this.records.get(file)?.instances ?? []);
            this.records.delete(file);
            return;
        }
        this.stopCount++;
        for (const { instances } of this.records.values()) stopAll(instances);
        this.records.clear();
        this.buffers.clear();
        for (const name of MemoryManager.search(/\.wav$/i)) MemoryManager.remove(undefined, name);
    }

    setVolume(volume: number): void {
        AudioPreferences.Sound.volume = Math.min(volume, 1);
        AudioPreferences.save();
        for (const { instances } of this.records.values()) {
            for (const { gain, vol } of instances) gain.gain.value = Math.min(vol * this.volume, 1);
        }
    }

    /** Loads and decodes a file once. After a failure, the next call tries again. */
    private load(context: AudioContext, file: string): Promise<AudioBuffer | undefined> {
        const known = this.buffers.get(file);
        if (known) return known;
        const loading = decode(context, file).then((buffer) => {
            if (!buffer && this.buffers.get(file) === loading) this.buffers.delete(file);
            return buffer;
        });
        this.buffers.set(file, loading);
        return loading;
    }

    private start(context: AudioContext, file: string, buffer: AudioBuffer, vol: number): void {
        const volume = vol * this.volume;
        if (volume <= 0 || !AudioPreferences.Sound.play) return;
        let record = this.records.get(file);
        if (!record) {
            record = { instances: [], lastTick: Number.NEGATIVE_INFINITY };
            this.records.set(file, record);
        }
        const now = clock.frameTime();
        // While a recording is played faster, its sounds keep their length. So fewer of them may start.
        const haste = Math.max(clock.pace, 1);
        if (record.lastTick > now - BETWEEN_STARTS_MS * haste || record.instances.length >= MAX_PLAYS / haste) return;

        const source = context.createBufferSource();
        const gain = takeGain(context);
        source.buffer = buffer;
        gain.gain.value = Math.min(volume, 1);
        source.connect(gain);
        const { instances } = record;
        const play = { source, gain, vol };
        source.onended = () => {
            source.disconnect();
            idleGains.push(gain);
            instances.splice(instances.indexOf(play), 1);
        };
        instances.push(play);
        record.lastTick = now;
        source.start();
    }
}

export const Sound = new SoundPlayer();
