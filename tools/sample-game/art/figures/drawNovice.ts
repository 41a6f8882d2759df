/*
 * Draws the novice in parts, and villagers in one piece. Bodies and the things worn on the neck
 * become separate sprites that follow the same NOVICE_MOVES and meet at their anchors. Heads and
 * headgear share drawOnNeck and differ only in the model they pass in. A villager needs no
 * anchors, because the head is already placed as a second layer over the standing body.
 */
import type { ActionFrame, ActionLayer } from '../../writers/writeAct';
import { createPalette, type Ramp } from './createPalette';
import { type Ball, drawFigure, type FigureView, seeFrom, turnX } from './drawFigure';
import { NOVICE_COLOURS, type NovicePose, poseNovice, TUNIC } from './noviceFigure';
import { type Eyes, findHairStyle, type HairStyle, headColours, modelHead, modelStrawHat } from './noviceHead';
import { NOVICE_MOVES, type NoviceMove } from './noviceMoves';
import { DIRECTIONS, mirrorFrame, SpriteBook, type SpriteFiles } from './SpriteBook';

/** A fallen novice lies across the picture: seen along the body it would be hard to read. */
const LYING_YAW = [-58, -66, -90, -114, -122];
const SITTING_AND_STANDING = [0, 2];
/** Heads are seen less from above than bodies, so that they don't look down. */
const HEAD_PITCH = 9;

/**
 * A standing figure turns by 45 degrees per direction: direction 2 gives yaw -90, which makes it
 * look to the left.
 */
const viewOf = (direction: number, { fallen = 0 }: { fallen?: number }): FigureView => ({
    yaw: fallen > 0 ? LYING_YAW[direction] : -45 * direction,
});

/**
 * The ramps must stand in the order of the colour numbers that poseNovice gives its balls.
 */
export function drawNoviceBody(colours: readonly Ramp[] = NOVICE_COLOURS): SpriteFiles {
    const book = new SpriteBook(createPalette(colours), ['atk']);
    const drawn = new Map<string, ActionFrame>();
    const drawPose = (pose: NovicePose, direction: number): ActionFrame => {
        const key = `${direction} ${JSON.stringify(pose)}`;
        const known = drawn.get(key);
        if (known) return known;
        const view = viewOf(direction, pose);
        const { body, head } = poseNovice(pose);
        const [x, y] = seeFrom(head, view);
        const layers = [book.addPicture(drawFigure(body, view))];
        // The head's place is negated in y, because y grows upward in the model and downward in
        // the picture.
        const frame: ActionFrame = { layers, anchors: [[Math.round(x), Math.round(-y)]] };
        drawn.set(key, frame);
        return frame;
    };
    for (const { poses, delayMs, hitFrame } of NOVICE_MOVES)
        book.addTurningAction(
            (direction) =>
                poses.map((pose, i) => ({ ...drawPose(pose, direction), sound: i === hitFrame ? 0 : undefined })),
            delayMs,
        );
    return book.finish();
}

/** Draws a head, or headgear, in every movement of the body. */
function drawOnNeck(model: (eyes: Eyes) => Ball[]): SpriteFiles {
    // All models share this palette, so heads and headgear have to take their colour numbers from
    // headColours.
    const book = new SpriteBook(createPalette(headColours(0)));
    const drawn = new Map<string, ActionLayer>();
    const drawHead = (direction: number, eyes: Eyes, fallen: number): ActionFrame => {
        const key = [direction, eyes, fallen].join();
        // An undefined pitch makes seeFrom use its default of 20, so a fallen head is seen at the
        // same angle as its body.
        const view = { ...viewOf(direction, { fallen }), pitch: fallen > 0 ? undefined : HEAD_PITCH };
        // Tips the model backward around the neck before the view turns it: at 90 the top of the
        // head points away from where the face looked.
        const tip = (ball: Ball): Ball => ({ ...ball, at: turnX(ball.at, -fallen) });
        // The model is built and drawn only when the key is new.
        const layer = drawn.get(key) ?? book.addPicture(drawFigure(model(eyes).map(tip), view));
        drawn.set(key, layer);
        return { layers: [layer], anchors: [[0, 0]] };
    };
    const drawTurned = (direction: number): ActionFrame => {
        const turned = (direction + DIRECTIONS) % DIRECTIONS;
        return turned <= 4 ? drawHead(turned, 'open', 0) : mirrorFrame(drawHead(DIRECTIONS - turned, 'open', 0));
    };
    // Sitting and standing show open eyes, turned ahead and to both neighbouring directions. Other
    // movements have one head frame per body pose, so that the two keep step.
    const drawMove =
        ({ poses, eyes = 'open' }: NoviceMove, action: number) =>
        (direction: number) =>
            SITTING_AND_STANDING.includes(action)
                ? [drawTurned(direction), drawTurned(direction + 1), drawTurned(direction - 1)]
                : poses.map(({ fallen = 0 }) => drawHead(direction, eyes, fallen));
    for (const [action, noviceMove] of NOVICE_MOVES.entries())
        book.addTurningAction(drawMove(noviceMove, action), noviceMove.delayMs);
    return book.finish();
}

export const drawNoviceHead = (hair: HairStyle): SpriteFiles => drawOnNeck((eyes) => modelHead(hair, eyes));

export function drawStrawHat(): SpriteFiles {
    // One list of balls serves all frames, because drawOnNeck copies each ball before tipping it.
    const hat = modelStrawHat();
    return drawOnNeck(() => hat);
}

const FLOUR: Ramp = ['6b5a48', 'b8a687', 'dccdab', 'f1e6c8', 'fffaea'];

/** Draws an NPC who only stands, in one picture with the head. Without a hair style, the NPC wears a hat. */
export function drawVillager(tunic = FLOUR, hair?: number): SpriteFiles {
    // Body and head share one sprite and therefore one palette. with returns a changed copy, so
    // the ramps from headColours aren't altered.
    const book = new SpriteBook(createPalette(headColours(0).with(TUNIC, tunic)));
    const { body, head } = poseNovice(NOVICE_MOVES[0].poses[0]);
    // Without a hair number the villager has style 1 under the hat.
    const onNeck = [...modelHead(findHairStyle(hair ?? 1, 1), 'open'), ...(hair ? [] : modelStrawHat())];
    book.addTurningAction((direction) => {
        const view = viewOf(direction, {});
        const [x, y] = seeFrom(head, view);
        const top = book.addPicture(drawFigure(onNeck, { ...view, pitch: HEAD_PITCH }));
        // The head was drawn around its own origin and is moved here to the body's neck. Whole
        // pixels keep the two layers on one grid.
        const raised = { ...top, x: top.x + Math.round(x), y: top.y - Math.round(y) };
        return [{ layers: [book.addPicture(drawFigure(body, view)), raised] }];
    });
    return book.finish();
}
