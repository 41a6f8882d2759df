import { bitsOf } from './attackShapes';
import { ELEMENTS, type Element } from './elements';
import { AIMED, blaze, CHEST, FLIGHT_MS, lay, type Shape, scatter, show } from './lookParts';

const hit = (element: Element, size: number, more?: Parameters<typeof blaze>[2]) =>
    blaze(element, 'impact', {
        sizeStart: size / 4,
        sizeEnd: size,
        posz: CHEST,
        duration: 160,
        overlay: true,
        ...more,
    });

const bullet = (element: Element, more?: Parameters<typeof blaze>[2]) =>
    blaze(element, 'streak', { ...AIMED, duration: 120, delayStart: -120, sizeX: 12, sizeY: 80, ...more });

/** One row of teeth, which closes on the middle of the body. */
const teeth = (element: Element, angle: number, poszStart: number, poszEnd: number) =>
    blaze(element, 'claws', { sizeX: 130, sizeY: 62, angle, poszStart, poszEnd, duration: 300, overlay: true });

const smoke = show('puff', { posz: CHEST, sizeStart: 20, sizeEnd: 70, duration: 350, alphaMax: 0.3, delayStart: 200 });

/** More blows and shots, so that the skills of one job can be told apart by their form and rhythm. */
export const weaponShapes = {
    /** Many quick cuts. */
    flurry: (e) => [
        ...[-30, 140, 60, -110, 10, 180].map((angle, i) =>
            blaze(e, 'slash', {
                sizeStart: 60,
                sizeEnd: 135,
                sizeSmooth: true,
                posz: CHEST,
                angle,
                duration: 200,
                delayStart: 75 * i,
                overlay: true,
            }),
        ),
        scatter(bitsOf(e), { duplicate: 4, delayStart: 300 }),
    ],
    /** A wide swing that ends in one blow. */
    kick: (e) => [
        blaze(e, 'slash', {
            size: 165,
            posz: CHEST,
            angle: -150,
            rotate: true,
            toAngle: 60,
            duration: 280,
            delayStart: -100,
            overlay: true,
        }),
        hit(e, 110, { delayStart: 80, duration: 240 }),
        scatter(bitsOf(e), { duplicate: 3, delayStart: 80 }),
    ],
    bite: (e) => [
        teeth(e, 180, 3, 1.7),
        teeth(e, 0, -0.4, 0.8),
        scatter(ELEMENTS.blood, { duplicate: 4, delayStart: 180 }),
    ],

    /** One heavy bullet. */
    shot: (e) => [
        bullet(e, { sizeX: 26, sizeY: 190 }),
        hit(e, 120, { duration: 300 }),
        scatter(bitsOf(e), { duplicate: 5, delayStart: 40, sizeStart: 44 }),
        smoke,
    ],
    /** A ring closes in on the target before the bullet comes. */
    snipe: (e) => [
        blaze(ELEMENTS.blood, 'shock', {
            sizeStart: 190,
            sizeEnd: 46,
            posz: CHEST,
            duration: FLIGHT_MS + 100,
            delayStart: -FLIGHT_MS,
            overlay: true,
        }),
        blaze(ELEMENTS.blood, 'plus', {
            size: 30,
            posz: CHEST,
            duration: FLIGHT_MS + 200,
            delayStart: -FLIGHT_MS,
            overlay: true,
        }),
        bullet(e, { sizeX: 18, sizeY: 150 }),
        hit(e, 90, { duration: 240 }),
    ],
    /** A long burst of fire. */
    hail: (e) => [
        bullet(e, {
            duplicate: 12,
            reducedDuplicate: 6,
            timeBetweenDupli: 40,
            posxEndRand: 0.5,
            posyEndRand: 0.5,
            poszEndRand: 0.9,
        }),
        hit(e, 48, {
            duplicate: 12,
            reducedDuplicate: 6,
            timeBetweenDupli: 40,
            posxRand: 0.7,
            posyRand: 0.7,
            poszStartRand: 0.9,
            poszStartRandMiddle: CHEST,
            poszEnd: CHEST,
            duration: 110,
        }),
    ],
    /** A charge of shot that spreads out. */
    spread: (e) => [
        bullet(e, {
            duplicate: 8,
            reducedDuplicate: 4,
            timeBetweenDupli: 0,
            posxEndRand: 1.7,
            posyEndRand: 1.7,
            poszEndRand: 0.8,
        }),
        hit(e, 60, { duplicate: 7, reducedDuplicate: 4, timeBetweenDupli: 0, posxRand: 1.6, posyRand: 1.6 }),
        smoke,
    ],
    /** Shots that strike everywhere around the target. */
    crossfire: (e) => [
        lay(e, { picture: 'shock', side: 5, grows: true }, { duration: 600 }),
        hit(e, 72, {
            duplicate: 12,
            reducedDuplicate: 6,
            timeBetweenDupli: 45,
            posxRand: 2.2,
            posyRand: 2.2,
            posz: 0.5,
            duration: 140,
        }),
        scatter(bitsOf(e), { duplicate: 4, delayStart: 200 }),
    ],
} satisfies Record<string, Shape>;
