import { after } from '../../core/after';
import { Client } from '../../core/files/Client';
import { MemoryManager } from '../../core/files/MemoryManager';
import { listen } from '../../core/listen';
import { AudioPreferences } from '../../preferences/AudioPreferences';

const FOLDER = 'BGM/';
const DEFAULT_EXTENSION = 'mp3';
const RETRY_MS = 5_000;
/** After this many failures in a row, the map stays without music. */
const MAX_FAILURES = 10;

const clampVolume = (volume: number): number => Math.min(Math.max(volume, 0), 1);

/** Plays one track at a time in a loop. A stopped track later continues where it ended. */
class MusicPlayer {
    filename: string | undefined;
    /**
     * The file extension for tracks that the browser loads from a web address. Tracks in memory are played as they are.
     */
    extension = DEFAULT_EXTENSION;
    isInit = false;
    /** The last stopped track, and its position in seconds. */
    cache: { filename: string | undefined; currentTime: number } = { filename: undefined, currentTime: 0 };

    private element: HTMLAudioElement | undefined;
    /** The track in the audio element. While a new track loads, this is still the old one. */
    private loadedTrack: string | undefined;
    private lastRequest = 0;
    private failureCount = 0;

    get volume(): number {
        return AudioPreferences.BGM.volume;
    }

    get audio(): HTMLAudioElement {
        if (!this.element) {
            this.element = new Audio();
            listen(this.element, 'timeupdate', () => this.keepFile());
            listen(this.element, 'playing', () => {
                this.failureCount = 0;
            });
            listen(this.element, 'error', () => this.askAgain());
        }
        return this.element;
    }

    init(): void {
        if (this.isInit) return;
        this.isInit = true;
        const { audio } = this;
        if (typeof audio.loop === 'boolean') {
            audio.loop = true;
            return;
        }
        listen(audio, 'ended', () => {
            audio.currentTime = 0;
            if (this.cache.filename === this.filename) this.cache.currentTime = 0;
            this.start();
        });
    }

    /** Chooses the first of these file extensions that the browser can play. */
    setAvailableExtensions(extensions: readonly string[] = []): void {
        const wanted = extensions.length > 0 ? extensions : [DEFAULT_EXTENSION];
        const playable = wanted.find((extension) => this.audio.canPlayType(`audio/${extension}`).replace(/no/i, ''));
        if (playable === undefined) return;
        this.extension = playable;
        this.init();
    }

    play(name: string | undefined): void {
        // The map table names tracks with their folder, which is removed here.
        const track = name && /bgm/i.test(name) ? name.match(/\w+\.mp3/i)?.[0] : name;
        if (!track || (track === this.filename && !this.audio.paused && !this.audio.error)) return;
        this.rememberPosition();
        this.filename = track;
        const request = ++this.lastRequest;
        if (!AudioPreferences.BGM.play) return;
        Client.loadFile<string>(FOLDER + track, (address) => {
            if (request === this.lastRequest) this.load(address);
        });
    }

    /** Starts the current track from its loaded file. */
    load(address: string): void {
        if (!AudioPreferences.BGM.play) return;
        const { audio, cache } = this;
        const isPlain = !/^(blob|data):/.test(address);
        audio.src = isPlain ? address.replace(/mp3$/i, this.extension) : address;
        audio.volume = clampVolume(this.volume);
        audio.currentTime = cache.filename === this.filename ? cache.currentTime : 0;
        this.loadedTrack = this.filename;
        this.start();
    }

    stop(): void {
        this.lastRequest++;
        this.rememberPosition();
        this.audio.pause();
    }

    setVolume(volume: number): void {
        AudioPreferences.BGM.volume = volume;
        AudioPreferences.save();
        this.audio.volume = clampVolume(volume);
    }

    private rememberPosition(): void {
        const { filename, loadedTrack, audio } = this;
        if (!filename || (filename !== loadedTrack && filename === this.cache.filename)) return;
        this.cache = { filename, currentTime: filename === loadedTrack ? audio.currentTime : 0 };
    }

    /** Loads the track again after the connection failed, which can happen at its start or later. */
    private askAgain(): void {
        const { src } = this.audio;
        const isWanted = this.loadedTrack === this.filename && !/^(blob|data):/.test(src);
        if (!isWanted || ++this.failureCount >= MAX_FAILURES) return;
        this.rememberPosition();
        const request = this.lastRequest;
        after(RETRY_MS, () => {
            if (request === this.lastRequest) this.load(src);
        });
    }

    private start(): void {
        this.audio.play().catch((error: Error) => {
            // An `AbortError` only means that a newer track has replaced this one.
            if (error.name !== 'AbortError') console.warn('Failed to play:', error);
        });
    }

    /** Keeps the file in the memory cache: the audio element still reads from its address. */
    private keepFile(): void {
        const file = FOLDER + this.loadedTrack;
        if (MemoryManager.exist(file)) MemoryManager.get(file);
    }
}

export const BGM = new MusicPlayer();
