/*
 * Gathers the pictures and actions of a sprite and writes them as a pair of files. A drawing goes
 * in through addPicture, which returns a layer that names it by its place in the list. Callers
 * build frames from such layers and add them as actions, numbered in the order of adding. finish
 * comes last, because it writes what has been gathered by then.
 */
import type { IndexedPicture } from '../../Picture';
import type { Action, ActionFrame, ActionLayer } from '../../writers/writeAct';
import { writeAct } from '../../writers/writeAct';
import { writeSpr } from '../../writers/writeSpr';
import type { PlacedPicture } from './drawFigure';

export const DIRECTIONS = 8;

export interface SpriteFiles {
    readonly spr: Uint8Array;
    readonly act: Uint8Array;
}

/** The pictures and actions of one sprite while it is drawn. */
export class SpriteBook {
    private readonly pictures: IndexedPicture[] = [];
    private readonly actions: Action[] = [];

    private readonly palette: Uint8Array;
    private readonly sounds: readonly string[];

    constructor(palette: Uint8Array, sounds: readonly string[] = []) {
        this.palette = palette;
        this.sounds = sounds;
    }

    addPicture(picture: PlacedPicture): ActionLayer {
        this.pictures.push(picture);
        return { x: picture.x, y: picture.y, frame: this.pictures.length - 1 };
    }

    addAction(frames: readonly ActionFrame[], delayMs?: number): void {
        this.actions.push({ frames, delayMs });
    }

    /**
     * Adds one movement in the eight directions: 0 looks at the viewer, 2 to the left, 4 away. Those to the right are
     * the ones to the left, mirrored.
     */
    addTurningAction(drawFrames: (direction: number) => readonly ActionFrame[], delayMs?: number): void {
        const drawn = [0, 1, 2, 3, 4].map(drawFrames);
        // 5, 6 and 7 have no entry in drawn and mirror 3, 2 and 1, without new pictures.
        for (let direction = 0; direction < DIRECTIONS; direction++)
            this.addAction(drawn[direction] ?? drawn[DIRECTIONS - direction].map(mirrorFrame), delayMs);
    }

    finish(): SpriteFiles {
        return {
            spr: writeSpr({ indexed: this.pictures, palette: this.palette }),
            act: writeAct({ actions: this.actions, sounds: this.sounds }),
        };
    }
}

/**
 * Places and anchors change sides together with the picture, or the parts of a figure would come
 * apart. The given frame stays as it is, since its layers may be shared with other frames.
 */
export function mirrorFrame(frame: ActionFrame): ActionFrame {
    return {
        ...frame,
        layers: frame.layers.map((layer) => ({ ...layer, x: -layer.x, mirror: !layer.mirror })),
        anchors: frame.anchors?.map(([x, y]) => [-x, y] as const),
    };
}
