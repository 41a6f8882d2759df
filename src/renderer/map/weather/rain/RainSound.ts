import { AudioPreferences } from '../../../../preferences/AudioPreferences';

const NOISE_SECONDS = 2;
const RAIN = { frequency: 400, gain: 0.03 };
const THUNDER = { frequency: 300, gain: 0.8, endGain: 0.01, seconds: 1.5 };

/** Ignores errors of an audio context that was closed because the rain has ended. */
const forget = () => {};

/** The sounds of rain. They are computed here instead of loaded from files. */
export class RainSound {
    private context: AudioContext | undefined;
    private rainNode: AudioBufferSourceNode | undefined;
    private rainGain: GainNode | undefined;

    constructor() {
        try {
            this.context = new AudioContext();
            this.initRainSound(this.context);
        } catch (error) {
            console.warn('RainWeather: Web Audio API is not supported', error);
        }
    }

    /** Plays the sound of a drop that lands. */
    triggerRainDropSound(): void {
        const context = this.getAudibleContext();
        if (!context) return;
        const now = context.currentTime;
        const tone = context.createOscillator();
        const gain = context.createGain();
        tone.frequency.value = 1000 + Math.random() * 200;
        gain.gain.setValueAtTime(0, now);
        gain.gain.linearRampToValueAtTime((0.03 + Math.random() * 0.07) * AudioPreferences.Sound.volume, now + 0.001);
        gain.gain.exponentialRampToValueAtTime(0.001, now + 0.01);
        tone.connect(gain).connect(context.destination);
        tone.onended = () => gain.disconnect();
        tone.start(now);
        tone.stop(now + 0.02);
    }

    triggerThunderSound(): void {
        const context = this.getAudibleContext();
        if (!context) return;
        const { volume } = AudioPreferences.Sound;
        const now = context.currentTime;
        const thunder = this.createNoise(context, THUNDER.frequency, (i, length) => Math.exp(-i / length));
        thunder.gain.gain.setValueAtTime(THUNDER.gain * volume, now);
        thunder.gain.gain.exponentialRampToValueAtTime(THUNDER.endGain * volume, now + THUNDER.seconds);
        thunder.source.onended = () => thunder.gain.disconnect();
        thunder.source.start(now);
    }

    /** Follows the player's sound settings. Must be called while it rains. */
    update(): void {
        const { play, volume } = AudioPreferences.Sound;
        if (this.rainGain) this.rainGain.gain.value = play ? RAIN.gain * volume : 0;
    }

    /** Stops the sound until the next drop lands. */
    suspend(): void {
        this.context?.suspend().catch(forget);
    }

    free(): void {
        this.rainNode?.stop();
        this.context?.close().catch((error) => console.warn('RainWeather: the audio context was not closed', error));
        this.context = this.rainNode = this.rainGain = undefined;
    }

    private initRainSound(context: AudioContext): void {
        const { source, gain } = this.createNoise(context, RAIN.frequency, () => 1);
        this.rainNode = source;
        this.rainGain = gain;
        this.update();
        source.loop = true;
        source.start();
    }

    /** Creates noise through a low-pass filter. `fade` gives the volume of each sample. */
    private createNoise(context: AudioContext, frequency: number, fade: (sample: number, length: number) => number) {
        const length = Math.floor(context.sampleRate * NOISE_SECONDS);
        const buffer = context.createBuffer(1, length, context.sampleRate);
        const samples = buffer.getChannelData(0);
        for (let i = 0; i < length; i++) samples[i] = (Math.random() * 2 - 1) * fade(i, length);
        const source = context.createBufferSource();
        const filter = context.createBiquadFilter();
        const gain = context.createGain();
        source.buffer = buffer;
        filter.type = 'lowpass';
        filter.frequency.value = frequency;
        source.connect(filter).connect(gain).connect(context.destination);
        return { source, gain };
    }

    /** The audio context, woken up if necessary. Undefined while the player's settings make the rain silent. */
    private getAudibleContext(): AudioContext | undefined {
        const { context } = this;
        const { play, volume } = AudioPreferences.Sound;
        if (!context || !play || volume <= 0) return undefined;
        if (context.state === 'running') return context;
        context.resume().catch(forget);
        return undefined;
    }
}
