import type { Part3D } from '../../EffectPart';
import { ELEMENTS, type Element } from './elements';
import { blaze, CHEST, circle, glow, grain, lay, type Shape, SIGN, scatter, show, stream } from './lookParts';

const fallingArrows = (element: Element): Part3D =>
    blaze(element, 'chevron', {
        ...SIGN,
        duplicate: 3,
        timeBetweenDupli: 140,
        duration: 600,
        sizeX: 60,
        sizeY: 46,
        angle: 180,
        poszStart: 2.8,
        poszEnd: 0.2,
    });

/** Shapes of effects that weaken or hinder a character. */
export const hinderShapes = {
    curse: (e) => [
        lay(e, { picture: 'circle', side: 3, spins: true }, { duration: 1000 }),
        fallingArrows(e),
        grain(e, { ...SIGN, size: 58, poszStart: 3.4, poszEnd: 4, duration: 1000 }),
    ],
    /** Stars around the head. */
    daze: () => [circle(ELEMENTS.star, 0.8, { posz: 3.1, nbOfRotation: 2, size: 30, overlay: true })],
    sleep: () => [
        show('doze', {
            ...SIGN,
            duplicate: 3,
            timeBetweenDupli: 280,
            duration: 900,
            sizeStart: 26,
            sizeEnd: 58,
            posxStart: 0.2,
            posxEnd: 1,
            poszStart: 2.6,
            poszEnd: 4.6,
        }),
    ],
    /** Ties that hold the target in place. */
    bind: (e) => [
        blaze(e, 'cage', { ...SIGN, sizeStart: 190, sizeEnd: 116, sizeSmooth: true, posz: CHEST, duration: 950 }),
        lay(e, { picture: 'circle', side: 2.6, spins: true }, { duration: 950 }),
        grain(e, { ...SIGN, size: 52, posz: 3.8, duration: 950 }),
    ],
    /** What the owner loses: it flows to the other party. */
    drain: (e) => [...stream(e, 7, { fromSrc: true }), glow(e, 130)],
    /** Equipment that is torn off or broken. */
    break: (e) => [
        blaze(e, 'shield', { size: 100, posz: 1.4, duration: 380, overlay: true }),
        blaze(ELEMENTS.fire, 'lightning', {
            sizeX: 70,
            sizeY: 120,
            posz: 1.4,
            duration: 300,
            delayStart: 130,
            overlay: true,
        }),
        scatter(e, { delayStart: 240 }),
    ],
    /** A song that weakens: its notes sink. */
    dirge: (e) => [
        lay(e, { picture: 'shock', side: 4 }, { duration: 1100 }),
        fallingArrows(e),
        ...[0, 1, 2, 3, 4].map((late) =>
            blaze(e, 'note', {
                size: 40,
                rotatePosX: 1.4,
                rotatePosY: 1.4,
                nbOfRotation: 1,
                rotateLate: 0.8 * late,
                poszStart: 3.6,
                poszEnd: 0.3,
                duration: 1100,
                angle: 180,
                fadeIn: true,
            }),
        ),
    ],
    /** Smoke, dust or gas around a target, with bits of its element in it. */
    cloud: (e) => [
        show('puff', {
            red: 0.2 + 0.8 * e.tint.red,
            green: 0.2 + 0.8 * e.tint.green,
            blue: 0.2 + 0.8 * e.tint.blue,
            duplicate: 11,
            reducedDuplicate: 6,
            timeBetweenDupli: 40,
            duration: 1000,
            sizeStart: 60,
            sizeEnd: 130,
            posxRand: 1.7,
            posyRand: 1.7,
            poszStart: 0.4,
            poszEnd: 1.3,
            alphaMax: 0.85,
        }),
        grain(e, {
            ...SIGN,
            duplicate: 8,
            reducedDuplicate: 4,
            timeBetweenDupli: 90,
            duration: 700,
            size: 32,
            posxRand: 1.5,
            posyRand: 1.5,
            poszStart: 0.3,
            poszEnd: 1.9,
        }),
    ],
} satisfies Record<string, Shape>;
