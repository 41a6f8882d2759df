import { GROWS } from '../rows/bandRows';
import { CHEST, circle, grain, lay, light, type Shape, show } from './lookParts';

/**
 * The timing of lasting shapes, which are requested once and stay until they are removed. Each period fades in while
 * the last one fades out.
 */
const ENDLESS = { duration: 2000, repeatDelay: -500, fadeIn: true, attachedEntity: false } as const;
/** Distance between a dropped item and its glow, which is placed below the item. */
const DROP_OFFSET = 7.5;

/** Shapes that stay: on a cell, or on a character until a status ends. */
export const lastingShapes = {
    /** A trap, marked clearly enough for its owner to find it again. */
    trap: (e) => [
        lay(e, { picture: 'snare', side: 1.3, red: 1, green: 1, blue: 1 }),
        lay(e, { picture: 'shock', side: 1.9 }),
        grain(e, { ...ENDLESS, size: 34, poszStart: 1, poszEnd: 1.4 }),
    ],
    /** A trap with three charges. */
    mine: (e) => [
        lay(e, { picture: 'snare', side: 1.3, red: 1, green: 1, blue: 1 }),
        lay(e, { picture: 'shock', side: 1.9 }),
        ...[-0.45, 0, 0.45].map((posx) =>
            grain(e, { ...ENDLESS, size: 26, posx, posy: posx === 0 ? 0.4 : -0.2, poszStart: 0.8, poszEnd: 1 }),
        ),
    ],
    /** One cell of an area with its border. */
    field: (e) => [
        lay(e, { picture: 'tile', side: 1, alpha: 0.75 }),
        grain(e, {
            ...ENDLESS,
            duration: 1600,
            repeatDelay: -400,
            size: 28,
            posxRand: 0.35,
            posyRand: 0.35,
            poszStart: 0.3,
            poszEnd: 1.7,
        }),
    ],
    /** One cell of a wall. */
    wall: (e) => [
        lay(e, { picture: 'tile', side: 1, alpha: 0.8 }),
        ...[0, 1].map((i) =>
            grain(e, {
                ...ENDLESS,
                duration: 900,
                repeatDelay: -200,
                delayStart: 350 * i,
                sizeX: 52,
                sizeStartY: 70,
                sizeEndY: 90,
                posx: 0.4 * i - 0.2,
                poszStart: 0.8,
                poszEnd: 1.4,
            }),
        ),
    ],
    /** One cell of a wall that is high and thin. */
    fence: (e) => [
        lay(e, { picture: 'shock', side: 1, alpha: 0.9 }),
        grain(e, {
            ...ENDLESS,
            duration: 700,
            repeatDelay: -175,
            sizeX: 40,
            sizeStartY: 100,
            sizeEndY: 130,
            posz: 1.6,
        }),
    ],
    /** One cell of a trail that somebody has left behind. */
    trail: (e) => [
        lay(e, { picture: 'cracks', side: 1.2 }),
        ...[0, 1, 2].map((i) =>
            grain(e, {
                ...ENDLESS,
                duration: 800,
                repeatDelay: -200,
                delayStart: 250 * i,
                size: 34,
                posxRand: 0.4,
                posyRand: 0.4,
                posz: 0.4,
            }),
        ),
    ],
    /** A small burning or steaming object of a map. */
    fume: (e) => [
        grain(e, {
            ...ENDLESS,
            duplicate: 3,
            timeBetweenDupli: 400,
            duration: 1200,
            repeatDelay: 0,
            sizeStart: 34,
            sizeEnd: 16,
            posxRand: 0.2,
            posyRand: 0.2,
            poszStart: 0.4,
            poszEnd: 1.8,
        }),
    ],
    steam: ({ tint: { red, green, blue } }) => [
        show('puff', {
            ...ENDLESS,
            red,
            green,
            blue,
            repeatDelay: -1400,
            sizeStart: 30,
            sizeEnd: 90,
            poszStart: 0.5,
            poszEnd: 3,
            alphaMax: 0.6,
        }),
    ],
    /** Lights that circle around a character. */
    orbit: (e) => [
        circle(e, 1.8, {
            duplicate: 4,
            duration: 2400,
            repeat: true,
            fadeIn: false,
            fadeOut: false,
            posz: CHEST,
            nbOfRotation: 2,
            size: 38,
        }),
    ],
    /** A chain between two characters. */
    link: (e) => [
        grain(e, {
            fromSrc: true,
            attachedEntity: false,
            zOffset: CHEST,
            duplicate: 4,
            timeBetweenDupli: 250,
            duration: 1000,
            size: 24,
            fadeIn: true,
        }),
    ],
    /** The glow over a dropped item. The effect's position is far below the item. */
    loot: (e) => [
        light(e, 'veil', [0.3, 0.45, 3], {
            duration: 2000,
            repeatDelay: -500,
            posZ: DROP_OFFSET,
            alphaMax: 0.55,
            attachedEntity: false,
        }),
        light(e, 'wave', [0.5, 0.9, 0.4], {
            duration: 1200,
            posZ: DROP_OFFSET,
            animation: GROWS,
            alphaMax: 0.8,
            attachedEntity: false,
        }),
        show('star', {
            ...ENDLESS,
            duration: 1200,
            repeatDelay: 0,
            size: 26,
            posxRand: 0.4,
            posyRand: 0.4,
            poszStart: DROP_OFFSET + 0.3,
            poszEnd: DROP_OFFSET + 2.4,
        }),
    ],
} satisfies Record<string, Shape>;
