import { Sound } from '../../renderer/audio/Sound';
import type { Entity } from '../Entity';
import { ObjectTypes } from '../entityTypes';

/** A frame whose sound has this name plays the sound of the weapon. */
const WEAPON_SOUND = 'atk';
/** The factor that makes one key of an action and a frame. It is larger than the number of frames of any action. */
const FRAMES_PER_ACTION = 65_536;

/** Plays the sounds that the frames of an entity's actions name, each once a loop. */
export class EntitySound {
    readonly entity: Entity;
    /** The sounds of the weapon's swing, one of which is heard. */
    attackFile: readonly string[] | null = null;
    /**
     * The frame at which each sound was last played. The body and the weapon can name different sounds at the same
     * time.
     */
    private readonly lastFrames = new Map<string, number>();
    private loop = -1;

    constructor(entity: Entity) {
        this.entity = entity;
    }

    play(file: string, action: number, frame: number): void {
        const { objecttype, position } = this.entity;
        const key = action * FRAMES_PER_ACTION + frame;
        if (objecttype === ObjectTypes.TYPE_PET || this.lastFrames.get(file) === key) return;
        this.lastFrames.set(file, key);
        const sound = file === WEAPON_SOUND ? this.chooseAttackSound() : file;
        if (sound) Sound.playPosition(sound, position);
    }

    /** Forgets the sounds played last, so that they can play again. */
    free(): void {
        this.lastFrames.clear();
        this.loop = -1;
    }

    /** Lets the sounds play again when the animation starts its next loop. */
    freeOnAnimationEnd(playedFrames: number, frames: number): void {
        const loop = Math.floor(playedFrames / frames);
        if (loop < 1 || loop === this.loop) return;
        this.free();
        this.loop = loop;
    }

    private chooseAttackSound(): string | undefined {
        const files = this.attackFile ?? [];
        return files[Math.floor(Math.random() * files.length)];
    }
}
