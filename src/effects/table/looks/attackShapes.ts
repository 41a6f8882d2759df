import { ALPHA_BLEND } from '../../drawing/blendModes';
import type { Part3D, QuadHornPart } from '../../EffectPart';
import { GROWS, PULSES } from '../rows/bandRows';
import { ELEMENTS, type Element } from './elements';
import {
    AIMED,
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
    scatter,
    show,
} from './lookParts';

const SPARKS = ELEMENTS.star;
/** The particles of an element. Steel has none that could fly off, so it uses sparks. */
export const bitsOf = (element: Element) => (element === ELEMENTS.steel ? SPARKS : element);

const SPIKE = {
    type: 'QuadHorn',
    duration: 900,
    fadeOut: 250,
    offsetZ: -0.1,
    rotateY: [1, 360],
    rotateZ: [-16, 16],
    animation: 4,
    animationSpeed: 140,
    riseDistance: 2,
    blendMode: ALPHA_BLEND,
} as const;
/** Places of the spikes in a ring. */
const SPIKE_PLACES = [
    [0.5, 0.5, 1.5],
    [-0.2, 0.4, 0.9],
    [1.2, 0.5, 1],
    [0.5, -0.2, 0.8],
    [0.6, 1.2, 1],
] as const;

const SKY = 8;
const LIGHTNING_HEIGHT = 330;

/** Something that falls on the target, or within `reach` cells of it. Lightning strikes at once instead. */
function fall(element: Element, reach: number, more: Partial<Part3D>): Part3D {
    const place = { posxRand: reach, posyRand: reach, ...more };
    if (element === ELEMENTS.thunder) {
        return blaze(element, 'lightning', {
            duration: 170,
            sizeX: 150,
            sizeY: LIGHTNING_HEIGHT,
            posz: 4.4,
            overlay: reach === 0,
            ...place,
        });
    }
    return grain(element, {
        duration: 240,
        sizeX: 48,
        sizeY: 78,
        poszStart: SKY,
        poszEnd: 0.7,
        fadeOut: false,
        ...place,
    });
}

const spin = (element: Element) => grain(element, { ...FLIGHT, size: 62, rotate: true, toAngle: 720, arc: 0.8 });

/** Blows on the target. Without them, a storm would look like the power that surrounds a friend. */
const beat = (element: Element) =>
    blaze(bitsOf(element), 'impact', {
        duplicate: 3,
        timeBetweenDupli: 260,
        sizeStart: 20,
        sizeEnd: 90,
        posz: CHEST,
        duration: 240,
        overlay: true,
    });

/** Shapes of attacks, shown on the target. */
export const attackShapes = {
    slash: (e) => [
        blaze(e, 'slash', {
            sizeStart: 70,
            sizeEnd: 140,
            sizeSmooth: true,
            posz: CHEST,
            angle: -30,
            duration: 260,
            overlay: true,
        }),
        blaze(e, 'slash', {
            sizeStart: 60,
            sizeEnd: 120,
            sizeSmooth: true,
            posz: CHEST,
            angle: 140,
            duration: 260,
            delayStart: 110,
            overlay: true,
        }),
        scatter(bitsOf(e), { duplicate: 4 }),
    ],
    claws: (e) => [
        blaze(e, 'claws', { sizeStart: 70, sizeEnd: 140, sizeSmooth: true, posz: CHEST, duration: 380, overlay: true }),
        scatter(bitsOf(e), { duplicate: 3 }),
    ],
    /** Two beams of light, upright and level. */
    cross: (e) => [
        blaze(e, 'streak', { sizeX: 70, sizeStartY: 60, sizeEndY: 290, posz: 1.8, duration: 420, overlay: true }),
        blaze(e, 'streak', {
            sizeX: 60,
            sizeStartY: 50,
            sizeEndY: 190,
            posz: 2.2,
            angle: 90,
            duration: 420,
            overlay: true,
        }),
        glow(e, 180, { duration: 420 }),
        scatter(e),
    ],
    thrust: (e) => [
        blaze(e, 'streak', {
            ...AIMED,
            duplicate: 3,
            timeBetweenDupli: 80,
            duration: 170,
            delayStart: -170,
            sizeX: 34,
            sizeY: 150,
        }),
        blaze(e, 'impact', {
            duplicate: 3,
            timeBetweenDupli: 80,
            sizeStart: 20,
            sizeEnd: 70,
            posz: CHEST,
            duration: 180,
            overlay: true,
        }),
        scatter(bitsOf(e), { duplicate: 3 }),
    ],
    fist: (e) => [
        ...[
            [-0.3, 1, 110],
            [0.4, 1.9, 90],
            [0.1, 0.8, 120],
        ].map(([posx, posz, sizeEnd], i) =>
            blaze(e, 'impact', {
                sizeStart: 30,
                sizeEnd,
                sizeSmooth: true,
                posx,
                posz,
                duration: 260,
                delayStart: 90 * i,
                angle: 25 * i,
                overlay: true,
            }),
        ),
        scatter(bitsOf(e), { duplicate: 3 }),
    ],
    /** One heavy blow that shakes the ground. */
    smash: (e) => [
        blaze(e, 'impact', {
            sizeStart: 40,
            sizeEnd: 140,
            sizeSmooth: true,
            posz: CHEST,
            duration: 350,
            overlay: true,
        }),
        blaze(e, 'shock', { sizeStart: 30, sizeEnd: 165, sizeSmooth: true, posz: CHEST, duration: 400 }),
        lay(e, { picture: 'cracks', side: 3.4 }, { duration: 900 }),
        scatter(bitsOf(e)),
    ],
    burst: (e) => [
        blaze(e, 'impact', { sizeStart: 24, sizeEnd: 84, sizeSmooth: true, posz: CHEST, duration: 200, overlay: true }),
        scatter(bitsOf(e), { duplicate: 4 }),
    ],

    arrow: (e) => [
        ...(e === ELEMENTS.steel
            ? []
            : [
                  grain(e, {
                      ...FLIGHT,
                      duplicate: 4,
                      timeBetweenDupli: 28,
                      delayStart: 30 - FLIGHT_MS,
                      sizeStart: 34,
                      sizeEnd: 22,
                  }),
              ]),
        show('arrow', { ...AIMED, sizeX: 44, sizeY: 92 }),
        scatter(bitsOf(e), { duplicate: 3, sizeStart: 24 }),
    ],
    /** A volley of arrows from above. */
    volley: (e) => [
        show('arrow', {
            duplicate: 10,
            reducedDuplicate: 5,
            timeBetweenDupli: 55,
            duration: 200,
            sizeX: 34,
            sizeY: 76,
            angle: 180,
            posxRand: 1.7,
            posyRand: 1.7,
            poszStart: SKY,
            poszEnd: 0.8,
            fadeOut: false,
            delayStart: -200,
        }),
        scatter(bitsOf(e), { duplicate: 4, timeBetweenDupli: 120 }),
    ],
    shots: (e) => [
        blaze(e, 'streak', {
            ...AIMED,
            duplicate: 4,
            timeBetweenDupli: 70,
            duration: 120,
            delayStart: -120,
            sizeX: 12,
            sizeY: 80,
            posxEndRand: 0.4,
            poszEndRand: 0.5,
        }),
        blaze(bitsOf(e), 'impact', {
            duplicate: 4,
            timeBetweenDupli: 70,
            posxRand: 0.5,
            poszStartRand: 0.5,
            poszStartRandMiddle: CHEST,
            poszEnd: CHEST,
            sizeStart: 20,
            sizeEnd: 80,
            duration: 170,
            overlay: true,
        }),
        scatter(bitsOf(e), { duplicate: 4, delayStart: 120 }),
        show('puff', { posz: CHEST, sizeStart: 20, sizeEnd: 60, duration: 300, alphaMax: 0.3, delayStart: 250 }),
    ],
    /** A thing that spins through the air. Its skill has an effect of its own for the hit. */
    toss: (e) => [spin(e)],
    /** A thing that spins through the air and strikes. */
    throw: (e) => [
        spin(e),
        blaze(SPARKS, 'impact', { sizeStart: 20, sizeEnd: 90, posz: CHEST, duration: 200, overlay: true }),
        scatter(bitsOf(e), { duplicate: 3, sizeStart: 24 }),
    ],
    /** A missile that flies from the caster and bursts. */
    ball: (e) => [
        glow(e, 120, { ...FLIGHT, alphaMax: 0.8 }),
        grain(e, { ...FLIGHT, duplicate: 3, timeBetweenDupli: 40, sizeStart: 60, sizeEnd: 74, sizeDelta: -18 }),
        glow(e, 190, { duration: 350 }),
        scatter(e, { duplicate: 8, reducedDuplicate: 4 }),
    ],
    /** Several missiles that come one after the other, each on its own way. */
    swarm: (e) => [
        ...[-1, 0.4, 1.2, -0.3, 0.8].map((side, i) =>
            grain(e, {
                ...FLIGHT,
                delayStart: 60 * i - FLIGHT_MS,
                sizeStart: 30,
                sizeEnd: 52,
                arc: 1 + 0.6 * (i % 3),
                xOffset: 0.25 * side,
            }),
        ),
        glow(e, 120, { duplicate: 3, timeBetweenDupli: 90, duration: 220 }),
        scatter(e, { duplicate: 4, delayStart: 150 }),
    ],
    /** A beam without gaps. */
    beam: (e) => [
        blaze(e, 'ray', {
            ...AIMED,
            duplicate: 8,
            reducedDuplicate: 5,
            timeBetweenDupli: 32,
            duration: 200,
            delayStart: -200,
            sizeX: 70,
            sizeY: 64,
        }),
        grain(e, {
            ...FLIGHT,
            duplicate: 4,
            reducedDuplicate: 2,
            timeBetweenDupli: 60,
            duration: 200,
            delayStart: -180,
            size: 36,
        }),
        blaze(e, 'impact', { sizeStart: 50, sizeEnd: 130, posz: CHEST, duration: 420, overlay: true }),
        scatter(e),
    ],

    bolt: (e) => [
        fall(e, 0, {
            duplicate: 4,
            reducedDuplicate: 3,
            timeBetweenDupli: 100,
            delayStart: e === ELEMENTS.thunder ? 0 : -240,
            angle: 0,
            posxRand: 0.4,
            posyRand: 0.4,
        }),
        glow(e, 170, { duplicate: 3, timeBetweenDupli: 110, duration: 220 }),
        lay(e, { picture: 'shock', side: 3, grows: true }, { duration: 450 }),
        scatter(e, { duplicate: 4, delayStart: 60 }),
    ],
    /** Many missiles that fall over a wide area. */
    storm: (e) => [
        lay(e, { picture: 'circle', side: 6, spins: true, alpha: 0.6 }, { duration: 1500 }),
        fall(e, 2.4, { duplicate: 13, reducedDuplicate: 7, timeBetweenDupli: 90, delayStart: -150 }),
        scatter(e, {
            duplicate: 6,
            reducedDuplicate: 3,
            timeBetweenDupli: 200,
            poszStart: 0.4,
            poszEndRandMiddle: 0.6,
            posxEndRand: 2.6,
            posyEndRand: 2.6,
        }),
    ],
    /** A pillar of the element that stands on the target and reaches to the sky. */
    pillar: (e) => [
        lay(e, { picture: 'circle', side: 3, spins: true }, { duration: 900 }),
        light(e, 'wave', [0.8, 0.9, 6], { duration: 900, animation: PULSES, rotate: true, alphaMax: 0.75 }),
        rise(e, {
            duplicate: 9,
            reducedDuplicate: 5,
            timeBetweenDupli: 55,
            sizeStart: 60,
            sizeEnd: 30,
            duration: 520,
            poszEndRandMiddle: 5.4,
        }),
    ],
    tornado: (e) => [
        light(e, 'wave', [0.4, 1.9, 4.4], { duration: 1000, rotate: true, alphaMax: 0.6 }),
        light(e, 'wave', [0.25, 1.2, 3.2], { duration: 1000, rotate: true, alphaMax: 0.6, angleY: 120 }),
        circle(e, 1.5, {
            duplicate: 7,
            reducedDuplicate: 4,
            duration: 1000,
            size: 40,
            nbOfRotation: 3,
            poszStart: 0.3,
            poszEnd: 3.8,
        }),
        beat(e),
    ],
    spikes: (e) => [
        ...SPIKE_PLACES.map(
            ([offsetX, offsetY, height]): QuadHornPart => ({
                ...SPIKE,
                textureFile: e === ELEMENTS.ice ? 'effect/ice.tga' : 'effect/stone.bmp',
                height,
                bottomSize: 0.2 + height / 6,
                offsetX,
                offsetY,
            }),
        ),
        lay(e, { picture: 'cracks', side: 3 }, { duration: 1100 }),
        scatter(e),
    ],
    quake: (e) => [
        lay(e, { picture: 'cracks', side: 6 }, { duration: 1100 }),
        lay(e, { picture: 'shock', side: 6.5, grows: true }, { duration: 600 }),
        scatter(e, {
            duplicate: 10,
            reducedDuplicate: 5,
            sizeStart: 44,
            sizeEnd: 30,
            poszStart: 0.2,
            poszEndRandMiddle: 0.2,
            poszEndRand: 0.1,
            arc: 2.6,
            posxEndRand: 2.8,
            posyEndRand: 2.8,
            duration: 650,
        }),
    ],
    /** A wave that spreads along the ground. */
    nova: (e) => [
        lay(e, { picture: 'shock', side: 7.5, grows: true }, { duration: 550 }),
        light(e, 'wave', [3.4, 3.9, 1.1], { duration: 550, animation: GROWS, alphaMax: 0.85 }),
        scatter(e, {
            duplicate: 12,
            reducedDuplicate: 6,
            duration: 600,
            sizeStart: 46,
            sizeEnd: 40,
            posxEndRand: 3.4,
            posyEndRand: 3.4,
            poszStart: 0.6,
            poszEndRandMiddle: 0.7,
            poszEndRand: 0.2,
        }),
        glow(e, 200, { alphaMax: 0.35 }),
    ],
} satisfies Record<string, Shape>;

export type AttackShape = keyof typeof attackShapes;
