import { clock } from '../../core/clock';
import { Client } from '../../core/files/Client';
import { MemoryManager } from '../../core/files/MemoryManager';
import { Session } from '../../core/state/Session';
import { AudioPreferences } from '../../preferences/AudioPreferences';
import { getAudioContext } from './getAudioContext';

const FOLDER = 'data/wav/';
const MAX_PLAYS = 10;
const BETWEEN_STARTS_MS = 100;
/** Cells over which a sound fades to its lowest volume. */
const RANGE = 24;
const LOWEST_VOLUME = 0.1;

interface Play {
    readonly source: AudioBufferSourceNode;
    readonly gain: GainNode;
    /** Relative to the effects volume. */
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

function stopAll(plays: Play[]): void {
    for (const { source, gain } of plays.splice(0)) {
        source.onended = null;
        source.stop();
        gain.disconnect();
    }
}

/** Plays short effects, many at a time, but never so many of one file that a crowded fight drowns in them. */
class SoundPlayer {
    private readonly records = new Map<string, FileRecord>();
    private readonly buffers = new Map<string, Promise<AudioBuffer | undefined>>();
    /** Raised by every stop, of all files and of one: plays asked for before it never start. */
    private stopCount = 0;
    private readonly fileStopCounts = new Map<string, number>();

    get volume(): number {
        return Math.min(AudioPreferences.Sound.volume, 1);
    }

    /** `vol` is relative to the effects volume. */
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

    /** The farther from the player, the lower. */
    playPosition(file: string, position: ArrayLike<number>): void {
        const listener = Session.Entity?.position ?? position;
        const distance = Math.floor(Math.hypot(position[0] - listener[0], position[1] - listener[1]));
        void this.play(file, Math.max(1 - Math.abs(((distance - 1) * 0.99) / RANGE + 0.01), LOWEST_VOLUME));
    }

    /** Stops one file's sounds; without a file all of them, and forgets what was loaded. */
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

    /** Decodes a file once; one that could not be had is tried again the next time. */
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
        // A recording that hurries has more to tell in the same time, and its sounds take as long as ever.
        const haste = Math.max(clock.pace, 1);
        if (record.lastTick > now - BETWEEN_STARTS_MS * haste || record.instances.length >= MAX_PLAYS / haste) return;

        const source = context.createBufferSource();
        const gain = context.createGain();
        source.buffer = buffer;
        gain.gain.value = Math.min(volume, 1);
        source.connect(gain).connect(context.destination);
        const { instances } = record;
        const play = { source, gain, vol };
        source.onended = () => {
            gain.disconnect();
            instances.splice(instances.indexOf(play), 1);
        };
        instances.push(play);
        record.lastTick = now;
        source.start();
    }
}

export const Sound = new SoundPlayer();
