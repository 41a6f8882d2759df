import { Sound } from '../renderer/audio/Sound';

/** A place on the map that sounds again and again. */
interface AmbientSound {
    readonly file: string;
    /** Cell x, cell y and height. */
    readonly pos: ArrayLike<number>;
    /** Distance in cells up to which the sound is heard. */
    readonly range: number;
    /** Seconds from one start to the next. */
    readonly cycle: number;
    /** The sound is due once this tick has passed. */
    tick: number;
}

const sounds: AmbientSound[] = [];

/** The sounds that belong to places of the current map. */
export const AmbientSounds = {
    add(sound: AmbientSound): void {
        sounds.push(sound);
    },

    free(): void {
        sounds.length = 0;
    },

    /** Starts all sounds near the player that are due. */
    render(player: ArrayLike<number>, tick: number): void {
        for (const sound of sounds) {
            if (sound.tick >= tick) continue;
            const distance = Math.floor(Math.hypot(sound.pos[0] - player[0], sound.pos[1] - player[1]));
            if (distance > sound.range) continue;
            Sound.playPosition(sound.file, sound.pos);
            sound.tick = tick + sound.cycle * 1000;
        }
    },
};
