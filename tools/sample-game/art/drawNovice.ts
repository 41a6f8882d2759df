/*
 * Draws the novice's body and head as two separate sprites. Both walk through NOVICE_MOVES, so
 * their actions come in the same order. A body frame has its anchor where the head belongs, and a
 * head frame has it at its own origin, so that the two can be joined there. Within one call,
 * pictures are kept by direction and pose and used again when the same one is needed.
 */
import type { ActionFrame, ActionLayer } from '../writeAct';
import { createPalette } from './createPalette';
import { drawFigure, type FigureView, seeFrom } from './drawFigure';
import { type HeadLook, modelHead, NOVICE_COLOURS, type NovicePose, poseNovice } from './noviceFigure';
import { NOVICE_MOVES, type NoviceMove } from './noviceMoves';
import { DIRECTIONS, mirrorFrame, SpriteBook, type SpriteFiles } from './SpriteBook';

/** A fallen novice lies across the picture: seen along the body it would be hard to read. */
const LYING_YAW = [-58, -66, -90, -114, -122];
/**
 * Places in NOVICE_MOVES. In these actions the head gets three frames, however many poses the body
 * has.
 */
const SITTING_AND_STANDING = [0, 2];
/** Heads are seen less from above than bodies, so that they don't look down. */
const HEAD_PITCH = 9;

/**
 * LYING_YAW has entries for directions 0 to 4 only, which are the ones that addTurningAction asks
 * for.
 */
const viewOf = (direction: number, { fallen = 0 }: { fallen?: number }): FigureView => ({
    yaw: fallen > 0 ? LYING_YAW[direction] : -45 * direction,
});

export function drawNoviceBody(): SpriteFiles {
    const book = new SpriteBook(createPalette(NOVICE_COLOURS), ['atk']);
    const drawn = new Map<string, ActionFrame>();
    const drawPose = (pose: NovicePose, direction: number): ActionFrame => {
        // The key holds the whole pose, so a property added to the poses tells pictures apart
        // without a change here.
        const key = `${direction} ${JSON.stringify(pose)}`;
        const known = drawn.get(key);
        if (known) return known;
        const view = viewOf(direction, pose);
        const { body, head } = poseNovice(pose);
        const [x, y] = seeFrom(head, view);
        const layers = [book.addPicture(drawFigure(body, view))];
        const frame: ActionFrame = { layers, anchors: [[Math.round(x), Math.round(-y)]] };
        drawn.set(key, frame);
        return frame;
    };
    // A move without a hitFrame stays silent, since no index equals undefined. Sound 0 is 'atk',
    // the only one given to the book.
    for (const { poses, delayMs, hitFrame } of NOVICE_MOVES)
        book.addTurningAction(
            (direction) =>
                poses.map((pose, i) => ({ ...drawPose(pose, direction), sound: i === hitFrame ? 0 : undefined })),
            delayMs,
        );
    return book.finish();
}

export function drawNoviceHead(hair: HeadLook['hair']): SpriteFiles {
    const book = new SpriteBook(createPalette(NOVICE_COLOURS));
    const drawn = new Map<string, ActionLayer>();
    const drawHead = (direction: number, eyes: HeadLook['eyes'], fallen: number): ActionFrame => {
        const key = [direction, eyes, fallen].join();
        const view = { ...viewOf(direction, { fallen }), pitch: fallen > 0 ? undefined : HEAD_PITCH };
        const layer = drawn.get(key) ?? book.addPicture(drawFigure(modelHead({ hair, eyes, fallen }), view));
        drawn.set(key, layer);
        return { layers: [layer], anchors: [[0, 0]] };
    };
    const drawTurned = (direction: number): ActionFrame => {
        // The neighbours of 0 and 4 can be -1 and 5. Adding DIRECTIONS first keeps the remainder
        // from being negative: -1 becomes 7, which is direction 1 mirrored.
        const turned = (direction + DIRECTIONS) % DIRECTIONS;
        return turned <= 4 ? drawHead(turned, 'open', 0) : mirrorFrame(drawHead(DIRECTIONS - turned, 'open', 0));
    };
    const drawMove =
        ({ poses, eyes }: NoviceMove, action: number) =>
        (direction: number) =>
            SITTING_AND_STANDING.includes(action)
                ? [drawTurned(direction), drawTurned(direction + 1), drawTurned(direction - 1)]
                : poses.map(({ fallen = 0 }) => drawHead(direction, eyes, fallen));
    for (const [action, noviceMove] of NOVICE_MOVES.entries())
        book.addTurningAction(drawMove(noviceMove, action), noviceMove.delayMs);
    return book.finish();
}
