/*
 * Fills a lookup table from effect ids to lists of part descriptions, and draws nothing itself.
 * The lists are built once, on import, so later lookups of an id find the same objects. Constants
 * hold what several parts share and are spread first, so a field written after them wins. Small
 * factories produce parts that differ in a few values, and map or flatMap turns lists of angles,
 * directions or numbers into whole rows. A row may mix kinds of part, such as a cylinder with
 * sparks, or pictures with a part that is only a sound.
 */
import { EffectIds as Ids } from '../../../db/tables/skills/EffectIds';
import { ADDITIVE } from '../../drawing/blendModes';
import type { EffectRows, NumberRange, Part2D, Part3D } from '../../EffectPart';

/**
 * The const assertion keeps type as the literal '3D'. Widened to string, it would no longer fit
 * Part3D once spread.
 */
const SPARK = { type: '3D', file: 'effect/pok3.tga', blendMode: ADDITIVE, fadeOut: true } as const;
/**
 * Leaves no gap between the copies of a part that sets duplicate: the four sparks of EF_HIT1 and
 * the ten links of ORBIT.
 */
const TOGETHER = { timeBetweenDupli: 0 };

// biome-ignore format: around the circle
const STREAK_ANGLES: readonly NumberRange[] = [
    [0, 35], [50, 85], [100, 135], [150, 185], [200, 235], [255, 290], [300, 335], [340, 360],
];

/**
 * Runs as the callback of STREAK_ANGLES.map, so index is the position in that list. Only index 0
 * carries the sound, or one hit would ask for it eight times. Even positions use lens1 and odd
 * ones lens2: index 3 gives lens2 with an angle from 150 to 185.
 */
const createStreak = (angleRand: NumberRange, index: number): Part2D => ({
    type: '2D',
    file: index % 2 === 0 ? 'effect/lens1.tga' : 'effect/lens2.tga',
    wav: index === 0 ? 'effect/ef_hit2' : undefined,
    duration: 250,
    durationRand: [200, 350],
    angleRand,
    circlePattern: true,
    circleInnerSize: 2.2,
    circleOuterSizeRand: [5, 6],
    sizeRandStartX: [25, 40],
    sizeRandEndX: [1, 1],
    sizeRandStartY: [10, 10],
    sizeRandEndY: [250, 300],
    overlay: true,
    zIndex: 1,
    fadeOut: true,
});

/**
 * EF_HIT6 goes from 90 to 0 and from 180 to 90, so both streaks turn by the same amount and stay
 * 90 apart while they lengthen from 10 to 150.
 */
const turningStreak = (angle: number, toAngle: number): Part2D => ({
    type: '2D',
    file: 'effect/lens2.tga',
    duration: 400,
    posz: 1,
    sizeX: 10,
    sizeStartY: 10,
    sizeEndY: 150,
    rotate: true,
    angle,
    toAngle,
    overlay: true,
    fadeOut: true,
});

/**
 * Both groups of EF_EXIT spread their sparks over the same span: six sparks have five gaps of 80,
 * three have two gaps of 200, and both make 400.
 */
const risingSparks = (duplicate: number, timeBetweenDupli: number, duration: number): Part3D => ({
    ...SPARK,
    attachedEntity: true,
    duplicate,
    timeBetweenDupli,
    duration,
    size: 25,
    posxRand: 1,
    posyRand: 1,
    poszEndRand: 1,
    poszEndRandMiddle: 5,
    fadeIn: true,
});

/**
 * Has no size or duration, so each user adds them through ORBIT or flight and its own fields.
 */
const FIRE_BALL = { type: '3D', spriteName: 'sight', playSprite: true } as const;
/**
 * Goes with FIRE_BALL. A row spreads the same motion into both, so that the shadow keeps up with
 * its ball, and gives posz to the ball alone.
 */
const SHADOW = { type: '3D', shadowTexture: true, alphaMax: 0.5 } as const;

/** A chain that grows towards its head. */
const ORBIT = {
    ...TOGETHER,
    attachedEntity: true,
    duplicate: 10,
    duration: 12_200,
    rotatePosX: 3,
    rotatePosY: 3,
    nbOfRotation: 10,
    rotationClockwise: true,
    rotateLate: 0.9,
    rotateLateDelta: -0.1,
};

// biome-ignore format: around the circle
const OUTWARD = [[0, 8], [5.66, 5.66], [8, 0], [5.66, -5.66], [0, -8], [-5.66, -5.66], [-8, 0], [-5.66, 5.66]];

/**
 * Takes one x and y pair of OUTWARD. The diagonal 5.66 is about 8 / √2, so all eight directions
 * reach equally far. flatMap joins the pairs of parts into one flat list of 16, to which the row
 * adds its sound.
 */
function sendFireBalls([posxEnd, posyEnd]: readonly number[]): Part3D[] {
    // Shared by shadow and ball. A change of count, timing or end point made in only one of them
    // would pull the two apart.
    const flight = { duplicate: 4, timeBetweenDupli: 100, duration: 800, posxEnd, posyEnd, fadeOut: true };
    // Over four copies, three steps of -0.25 leave the last ball 0.75 fainter than the first.
    return [
        { ...SHADOW, ...flight, size: 60 },
        { ...FIRE_BALL, ...flight, size: 150, posz: 2, alphaMaxDelta: -0.25 },
    ];
}

/**
 * The argument is an element of the list in EF_GUMGANG, and the file numbers start at 1: index 2
 * gives super3.bmp with a delay of 800.
 */
const crackle = (index: number): Part3D => ({
    type: '3D',
    file: `effect/super${index + 1}.bmp`,
    attachedEntity: true,
    duration: 2000,
    delayLate: 400 * index,
    size: 100,
    posz: 2,
    alphaMax: 0.4,
    blendMode: ADDITIVE,
    fadeIn: true,
    fadeOut: true,
});

/**
 * The duration of 500 equals the delayStart of the second part in ef_c_marker2, so the marker
 * shrinks from 100 just as it has grown to 100. Change both numbers together.
 */
const MARKER = { type: '2D', file: 'effect/RL_C_MAKER/ome.bmp', attachedEntity: true, posz: 5, duration: 500 } as const;

/** Effects of pictures that face the camera. */
export const billboardRows: EffectRows = {
    [Ids.EF_HIT1]: [
        {
            ...SPARK,
            ...TOGETHER,
            duplicate: 4,
            duration: 300,
            sparkling: true,
            sparkNumber: 2,
            size: 30,
            poszStart: 1,
            posxEndRand: 2,
            posyEndRand: 2,
            poszEndRand: 2,
        },
    ],
    [Ids.EF_HIT2]: STREAK_ANGLES.map(createStreak),
    [Ids.EF_HIT6]: [turningStreak(90, 0), turningStreak(180, 90)],
    [Ids.EF_EXIT]: [
        {
            type: 'CYLINDER',
            textureName: 'alpha_down',
            wav: '_heal_effect',
            attachedEntity: true,
            duration: 2000,
            bottomSize: 1,
            topSize: 1,
            height: 8,
            animation: 1,
            alphaMax: 0.3,
            blendMode: ADDITIVE,
            fade: true,
        },
        risingSparks(6, 80, 1000),
        risingSparks(3, 200, 900),
    ],
    [Ids.EF_SOULSTRIKE]: [
        {
            type: '3D',
            absoluteSpriteName: 'data/sprite/\xc0\xcc\xc6\xd1\xc6\xae/particle1', // 이팩트
            playSprite: true,
            duplicate: 5,
            timeBetweenDupli: 20,
            duration: 250,
            toSrc: true,
            zOffsetStart: 3,
            rotateToTarget: true,
            sizeStart: 100,
            sizeEnd: 500,
            arc: 4,
            retreat: 3,
            soulStrikePattern: true,
        },
    ],
    [Ids.EF_SIGHT]: [
        { ...SHADOW, ...ORBIT, size: 30, sizeDelta: 10 },
        { ...FIRE_BALL, ...ORBIT, posz: 4, size: 60, sizeDelta: 20, alphaMax: 123 / 255, alphaMaxDelta: 3 / 255 },
    ],
    [Ids.EF_FIRESPLASHHIT]: [
        {
            type: '2D',
            file: 'effect/firering.tga',
            duration: 500,
            posz: 1,
            sizeStart: 10,
            sizeEnd: 300,
            rotate: true,
            toAngle: -360,
            blendMode: ADDITIVE,
            overlay: true,
            fadeOut: true,
        },
    ],
    [Ids.EF_SIGHTRASHER]: [...OUTWARD.flatMap(sendFireBalls), { wav: 'effect/wizard_sightrasher' }],
    [Ids.EF_GUMGANG]: [0, 1, 2, 3, 4].map(crackle),
    [Ids.EF_RG_COIN]: [
        {
            type: '2D',
            file: 'effect/coin_a.bmp',
            attachedEntity: true,
            duplicate: 30,
            timeBetweenDupli: 50,
            duration: 1500,
            size: 20,
            posz: 2,
            posxEndRand: 10,
            posyEndRand: 10,
            rotateToTarget: true,
            alphaMax: 0.8,
            blendMode: ADDITIVE,
            fadeOut: true,
        },
    ],
    [Ids.EF_FIRSTAID]: [
        {
            type: '2D',
            file: 'effect/pikapika2.bmp',
            attachedEntity: true,
            duration: 1000,
            posz: 2,
            size: 100,
            alphaMax: 0.8,
            blendMode: ADDITIVE,
            overlay: true,
            fadeOut: true,
        },
    ],
    ef_c_marker2: [
        { ...MARKER, sizeStart: 50, sizeEnd: 100 },
        { ...MARKER, sizeStart: 100, sizeEnd: 50, delayStart: 500, fadeOut: true },
    ],
};
