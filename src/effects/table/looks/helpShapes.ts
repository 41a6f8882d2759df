import type { OwnPicture } from '../../drawing/ownPictures';
import type { Part3D } from '../../EffectPart';
import { GROWS, RISES, SHRINKS } from '../rows/bandRows';
import { ELEMENTS, type Element } from './elements';
import {
    blaze,
    CHEST,
    circle,
    FLIGHT,
    FLIGHT_MS,
    glow,
    grain,
    lay,
    light,
    rise,
    type Shape,
    SIGN,
    scatter,
    show,
    stream,
} from './lookParts';

/** Height above the head, in cells. */
const OVERHEAD = 3.6;

/** The tool of a smith, or the bottle or bowl of a brewer or cook. */
function work(element: Element, strokes: number): Part3D {
    const tools = new Map<Element, OwnPicture>([
        [ELEMENTS.glass, 'bottle'],
        [ELEMENTS.plant, 'meal'],
    ]);
    return show(tools.get(element) ?? 'hammer', {
        ...SIGN,
        duplicate: strokes,
        timeBetweenDupli: 220,
        duration: 210,
        size: 62,
        posx: 0.4,
        posz: 3.4,
        angle: 60,
        rotate: true,
        toAngle: -20,
    });
}

const risingArrows = (element: Element, duplicate: number): Part3D =>
    blaze(element, 'chevron', {
        ...SIGN,
        duplicate,
        timeBetweenDupli: 130,
        duration: 600,
        sizeX: 66,
        sizeY: 52,
        poszStart: 0.2,
        poszEnd: 3.6,
    });

/** Shapes of effects that help or change a character, or the scene. */
export const helpShapes = {
    heal: (e) => [
        light(e, 'veil', [0.9, 0.9, 4.5], { duration: 950, animation: RISES, alphaMax: 0.45 }),
        blaze(e, 'plus', {
            ...SIGN,
            duplicate: 7,
            reducedDuplicate: 4,
            timeBetweenDupli: 80,
            duration: 750,
            size: 32,
            posxRand: 0.9,
            posyRand: 0.9,
            poszStart: 0.4,
            poszEnd: 3.4,
        }),
    ],
    /** Light that comes down on a character. */
    bless: (e) => [
        light(e, 'veil', [1, 1, 7], { duration: 1200, alphaMax: 0.4 }),
        blaze(e, 'halo', {
            ...SIGN,
            sizeX: 96,
            sizeY: 74,
            poszStart: 5.4,
            poszEnd: OVERHEAD,
            poszSmooth: true,
            duration: 1200,
        }),
        rise(e, { timeBetweenDupli: 110, size: 30, poszStart: 4.2, poszEndRandMiddle: 0.7 }),
    ],
    /** Power that rises around a character. */
    boost: (e) => [
        lay(e, { picture: 'shock', side: 3, grows: true }, { duration: 600 }),
        light(e, 'wave', [1, 1.2, 1.6], { duration: 850, animation: RISES, rotate: true, alphaMax: 0.7 }),
        risingArrows(e, 4),
        rise(e, { duplicate: 4, reducedDuplicate: 2, size: 30, timeBetweenDupli: 130 }),
    ],
    guard: (e) => [
        blaze(e, 'shield', { ...SIGN, sizeStart: 170, sizeEnd: 112, sizeSmooth: true, posz: 1.4, duration: 850 }),
        grain(e, { ...SIGN, size: 44, posz: 3.4, duration: 850 }),
        light(e, 'wave', [1.3, 1.3, 1.5], { duration: 850, rotate: true, alphaMax: 0.4 }),
    ],
    /** Bits of the element that rise in a ring around a character. */
    wreath: (e) => [
        light(e, 'veil', [1.2, 1.2, 4], { duration: 1200, alphaMax: 0.4 }),
        circle(e, 1.3, { duplicate: 6, reducedDuplicate: 4, size: 38, poszStart: 0.3, poszEnd: 3.2 }),
        { ...risingArrows(e, 2), timeBetweenDupli: 500 },
    ],
    /** A large sign of the element that shines over the head. */
    glory: (e) => [
        blaze(e, 'impact', {
            ...SIGN,
            sizeStart: 60,
            sizeEnd: 150,
            sizeSmooth: true,
            posz: 4.4,
            rotate: true,
            toAngle: 60,
            duration: 1200,
            alphaMax: 0.8,
        }),
        grain(e, { ...SIGN, sizeStart: 40, sizeEnd: 76, sizeSmooth: true, posz: 4.4, duration: 1200 }),
        light(e, 'veil', [0.9, 0.9, 5], { duration: 1200, alphaMax: 0.45 }),
    ],
    /** A paper charm whose power surrounds a character. */
    charm: (e) => [
        show('card', { ...SIGN, sizeX: 46, sizeY: 62, poszStart: 4.6, poszEnd: 4, poszSmooth: true, duration: 1200 }),
        light(e, 'wave', [1, 1.2, 1.6], { duration: 1100, animation: RISES, rotate: true, alphaMax: 0.7 }),
        circle(e, 1.2, { duplicate: 5, reducedDuplicate: 3, size: 40, poszStart: 0.5, poszEnd: 2.6 }),
        { ...risingArrows(e, 2), timeBetweenDupli: 500 },
    ],
    /** All elements together around a character. */
    medley: (e) => [
        light(e, 'veil', [1.2, 1.2, 4], { duration: 1200, alphaMax: 0.4 }),
        ...[ELEMENTS.fire, ELEMENTS.water, ELEMENTS.wind, ELEMENTS.earth, ELEMENTS.thunder].map((element, i) =>
            circle(element, 1.4, { duplicate: 1, size: 44, posz: 1.8, rotateLate: 0.8 * i }),
        ),
        { ...risingArrows(e, 2), timeBetweenDupli: 500 },
    ],
    song: (e) => [
        lay(e, { picture: 'shock', side: 5, grows: true }, { duration: 1100 }),
        ...[0, 1, 2, 3, 4].map((late) =>
            blaze(e, 'note', {
                size: 42,
                rotatePosX: 1.5,
                rotatePosY: 1.5,
                nbOfRotation: 1,
                rotateLate: 0.8 * late,
                poszStart: 0.6,
                poszEnd: 3.4,
                duration: 1200,
                fadeIn: true,
            }),
        ),
    ],
    /** A success: a new level, a new rank or a finished hard task. */
    triumph: (e) => [
        light(e, 'veil', [1.1, 1.1, 9], { duration: 1700, animation: RISES, alphaMax: 0.3 }),
        light(e, 'wave', [3, 3.5, 0.8], { duration: 900, animation: GROWS, alphaMax: 0.8 }),
        // Behind the back: in front of it, the wings would hide the character.
        show('wings', {
            renderBeforeEntities: true,
            sizeStartX: 90,
            sizeEndX: 210,
            sizeStartY: 70,
            sizeEndY: 130,
            sizeSmooth: true,
            posz: 1.9,
            duration: 1700,
            fadeIn: true,
        }),
        rise(ELEMENTS.star, {
            duplicate: 10,
            reducedDuplicate: 5,
            timeBetweenDupli: 80,
            size: 38,
            posxRand: 1.5,
            posyRand: 1.5,
            poszEndRandMiddle: 4.4,
        }),
    ],
    award: (e) => [
        light(e, 'veil', [1.3, 1.3, 9], { duration: 2200, alphaMax: 0.6 }),
        lay(e, { picture: 'circle', side: 5, spins: true }, { duration: 2200 }),
        show('crown', {
            ...SIGN,
            sizeStart: 30,
            sizeEnd: 104,
            sizeSmooth: true,
            poszStart: 6,
            poszEnd: 4.4,
            poszSmooth: true,
            duration: 2200,
        }),
        scatter(ELEMENTS.star, {
            duplicate: 12,
            reducedDuplicate: 6,
            timeBetweenDupli: 90,
            poszStart: 4.2,
            poszEndRandMiddle: 4.2,
            duration: 700,
        }),
    ],
    /** A drink that is thrown to a friend. */
    potion: (e) => [
        show('bottle', { ...FLIGHT, size: 56, rotate: true, toAngle: 720, arc: 1.4 }),
        light(e, 'wave', [0.9, 1.1, 1.6], { duration: 900, animation: RISES, alphaMax: 0.7 }),
        blaze(e, 'plus', {
            ...SIGN,
            duplicate: 6,
            reducedDuplicate: 4,
            timeBetweenDupli: 80,
            duration: 700,
            size: 30,
            posxRand: 0.9,
            posyRand: 0.9,
            poszStart: 0.4,
            poszEnd: 3.2,
        }),
    ],
    /** A bottle over the head, with the drink inside. */
    drink: (e) => [
        show('bottle', {
            ...SIGN,
            size: 50,
            poszStart: OVERHEAD,
            poszEnd: 3.2,
            angle: 0,
            rotate: true,
            toAngle: -110,
            duration: 650,
        }),
        blaze(e, 'plus', {
            ...SIGN,
            duplicate: 3,
            timeBetweenDupli: 110,
            duration: 600,
            size: 22,
            posxRand: 0.8,
            posyRand: 0.8,
            poszStart: 0.5,
            poszEnd: 2.8,
            delayStart: 250,
        }),
        light(e, 'wave', [0.8, 0.95, 1.5], { duration: 700, animation: RISES, alphaMax: 0.6, delayStart: 200 }),
    ],
    eat: (e) => [
        show('meal', { ...SIGN, size: 60, poszStart: 3.3, poszEnd: OVERHEAD, duration: 900 }),
        rise(e, { duplicate: 4, size: 22, delayStart: 250 }),
    ],
    coins: () => [
        grain(ELEMENTS.gold, {
            duplicate: 10,
            reducedDuplicate: 5,
            timeBetweenDupli: 45,
            duration: 700,
            size: 32,
            poszStart: 1.5,
            posxEndRand: 1.8,
            posyEndRand: 1.8,
            arc: 2.2,
        }),
    ],
    /** A craft that succeeds. */
    make: (e) => [
        work(e, 5),
        scatter(ELEMENTS.star, {
            duplicate: 10,
            reducedDuplicate: 5,
            delayStart: 600,
            poszStart: 2.8,
            poszEndRandMiddle: 3.2,
            sizeStart: 40,
        }),
        light(e, 'veil', [1, 1, 6], { duration: 900, animation: RISES, alphaMax: 0.5, delayStart: 550 }),
    ],
    /** A craft that fails. */
    fail: (e) => [
        work(e, 2),
        show('puff', {
            duplicate: 6,
            timeBetweenDupli: 40,
            duration: 800,
            sizeStart: 40,
            sizeEnd: 120,
            red: 0.25,
            green: 0.22,
            blue: 0.25,
            posxRand: 0.6,
            posyRand: 0.6,
            poszStart: 2.4,
            poszEnd: 4,
            delayStart: 400,
            overlay: true,
        }),
        grain(e, {
            duplicate: 5,
            timeBetweenDupli: 0,
            duration: 700,
            size: 30,
            poszStart: 2.8,
            poszEnd: 0.2,
            posxEndRand: 1.6,
            posyEndRand: 1.6,
            arc: 1.4,
            delayStart: 420,
        }),
    ],

    /** What the owner takes from the other party: it flows in, and fills the owner with light. */
    absorb: (e) => [
        ...stream(e, 4, { toSrc: true }),
        light(e, 'wave', [2.1, 2.1, 1.1], { duration: 700, delayStart: 250, animation: SHRINKS, alphaMax: 0.8 }),
        glow(e, 120, { duration: 600, delayStart: 400, alphaMax: 0.6 }),
    ],

    summon: (e) => [
        lay(e, { picture: 'circle', side: 3.6, spins: true }, { duration: 1100 }),
        light(e, 'veil', [1.1, 1.1, 5], { duration: 1000, animation: RISES, alphaMax: 0.45 }),
        rise(e, { size: 44, duplicate: 8 }),
        { ...risingArrows(e, 2), timeBetweenDupli: 500 },
    ],
    /** A puff of smoke and stars, as when a conjurer disappears. */
    vanish: (e) => [
        show('puff', {
            red: 0.65 + 0.35 * e.tint.red,
            green: 0.65 + 0.35 * e.tint.green,
            blue: 0.65 + 0.35 * e.tint.blue,
            duplicate: 8,
            reducedDuplicate: 4,
            timeBetweenDupli: 45,
            duration: 700,
            sizeStart: 40,
            sizeEnd: 120,
            posxRand: 0.8,
            posyRand: 0.8,
            poszStart: 0.5,
            poszEnd: 2.2,
            overlay: true,
        }),
        rise(ELEMENTS.star, { ...SIGN, duplicate: 5, timeBetweenDupli: 60, duration: 600, size: 32, zIndex: 12 }),
    ],
    /** Rings that search the ground for hidden units. */
    search: (e) => [
        lay(e, { picture: 'shock', side: 8, grows: true }, { duration: 900 }),
        lay(e, { picture: 'shock', side: 8, grows: true }, { duration: 900, delayStart: 250 }),
        circle(e, 1.8, { duplicate: 3, posz: CHEST, nbOfRotation: 2, size: 34 }),
    ],
    /** A circle around the caster while the spell is on its way. */
    cast: (e) => [
        lay(e, { picture: 'circle', side: 3.2, spins: true }, { duration: 700, delayStart: -FLIGHT_MS }),
        light(e, 'wave', [1, 1.1, 1.2], {
            duration: 600,
            animation: RISES,
            rotate: true,
            alphaMax: 0.7,
            delayStart: -FLIGHT_MS,
        }),
    ],
    /** Shows only the sign of the element. */
    sign: (e) => [
        grain(e, { ...SIGN, sizeStart: 30, sizeEnd: 66, sizeSmooth: true, posz: OVERHEAD, duration: 900 }),
        glow(e, 130, { duration: 600 }),
    ],
} satisfies Record<string, Shape>;
