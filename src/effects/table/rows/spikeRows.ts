/*
 * Describes spikes of ice and stone as plain data, built up in layers: a base constant, variants
 * that spread it, and rows that place the variants. A pair in brackets is a range, a single number
 * is fixed. Trail parts do not show spikes themselves but name in spawn the ones to set along
 * their way. Sounds and quakes are separate parts of the same row.
 */
import { EffectIds as Ids } from '../../../db/tables/skills/EffectIds';
import { ALPHA_BLEND } from '../../drawing/blendModes';
import type { EffectRows, QuadHornPart } from '../../EffectPart';
import { quake } from '../behaviours/actions';
import { raiseField } from '../behaviours/objects';

/**
 * Leaves out duration, height and bottomSize, which each user must add. The const assertion keeps
 * the ranges as pairs instead of number arrays of unknown length.
 */
const STONE = {
    type: 'QuadHorn',
    textureFile: 'effect/stone.bmp',
    blendMode: 1,
    offsetZ: -0.1,
    rotateY: [1, 360],
    rotateZ: [-8, 8],
    animation: 3,
    animationSpeed: 120,
    animationOut: true,
} as const;
/**
 * The fields after the spread replace those of STONE, so small stones tilt up to 15 either way
 * instead of 8.
 */
const SMALL_STONE = {
    ...STONE,
    duration: 5000,
    height: [0.2, 0.4],
    bottomSize: [0.15, 0.3],
    rotateZ: [-15, 15],
    animation: 2,
    animationSpeed: 100,
} as const;
/**
 * One large stone with four small ones around it. Their offsets of -0.2 and 1.2 lie equally far
 * from 0.5, the middle of the range from 0.3 to 0.7 on the other axis.
 */
const RINGED_STONE: readonly QuadHornPart[] = [
    { ...STONE, duration: 5000, height: [1.2, 1.6], bottomSize: [0.5, 0.6] },
    { ...SMALL_STONE, offsetX: -0.2, offsetY: [0.3, 0.7] },
    { ...SMALL_STONE, offsetX: 1.2, offsetY: [0.3, 0.7] },
    { ...SMALL_STONE, offsetX: [0.3, 0.7], offsetY: -0.2 },
    { ...SMALL_STONE, offsetX: [0.3, 0.7], offsetY: 1.2 },
];
const WALL_STONE: QuadHornPart = {
    ...STONE,
    duration: 5000,
    height: [0.75, 1.2],
    bottomSize: [0.4, 0.9],
    animationSpeed: 250,
};
/**
 * Height and width are fixed so that the three fangs match. EF_GRIMTOOTHATK also replaces the
 * random turns, and its first two fangs mirror each other.
 */
const FANG = { ...STONE, duration: 1000, height: 2, bottomSize: 0.15 } as const;

/** A spike of an ice wall. It has no duration, so it stands as long as the wall. */
const WALL_ICE: QuadHornPart = {
    type: 'QuadHorn',
    textureFile: 'effect/ice.tga',
    blendMode: ALPHA_BLEND,
    height: [2.3, 3.3],
    bottomSize: [0.3, 0.5],
    offsetX: [0.25, 0.75],
    offsetY: [0.25, 0.75],
    offsetZ: -0.1,
    rotateY: [1, 360],
    animation: 1,
    animationSpeed: 50,
};

/**
 * Of the 670 a spike lives, the last 170 are its fade, which leaves 500 at full strength.
 */
const TRAIL_SPIKE = {
    type: 'QuadHorn',
    blendMode: ALPHA_BLEND,
    duration: 670,
    fadeOut: 170,
    offsetX: 0,
    offsetY: 0,
    rotateX: [-15, 15],
    rotateY: [0, 360],
    animation: 4,
    animationSpeed: 330,
} as const;
const TRAIL_ICE: QuadHornPart = {
    ...TRAIL_SPIKE,
    textureFile: 'effect/ice.tga',
    height: [0.2, 1.8],
    bottomSize: [0.06, 0.22],
    riseDistance: 2,
};
const TRAIL_STONE: QuadHornPart = {
    ...TRAIL_SPIKE,
    textureFile: 'effect/stone.bmp',
    height: [0.6, 1],
    bottomSize: [0.05, 0.1],
    riseDistance: 0.8,
};
/**
 * The user adds interval: 17 for ice sets spikes about three times as densely as 50 for stone.
 */
const TO_TARGET = { type: 'TRAIL', duration: 2500, speed: 24, stopAtTarget: true } as const;

/** Effects of ice and stone that come out of the ground. */
export const spikeRows: EffectRows = {
    [Ids.EF_ICEWALL]: [WALL_ICE, WALL_ICE, WALL_ICE],
    [Ids.EF_EARTHSPIKE]: [...RINGED_STONE, { wav: 'effect/wizard_earthspike' }, quake(0, 200)],
    [Ids.EF_GRIMTOOTHATK]: [
        { ...FANG, offsetX: 0, offsetY: 0.2, rotateX: -15, rotateY: 45, rotateZ: 15 },
        { ...FANG, offsetX: 1, offsetY: 0.2, rotateX: -15, rotateY: 45, rotateZ: -15 },
        { ...FANG, offsetZ: 0, rotateX: 5, rotateY: 0, rotateZ: 0 },
    ],
    [Ids.EF_HEAVENSDRIVE]: [
        raiseField({
            ...STONE,
            duration: 1000,
            height: [0.75, 1.2],
            bottomSize: [0.4, 0.7],
            offsetX: 0.2,
            offsetY: 0.2,
            animationSpeed: 250,
        }),
        { wav: 'effect/wizard_earthspike' },
        quake(0, 200),
    ],
    [Ids.EF_EARTHWALL]: [WALL_STONE, quake(0, 200)],

    [Ids.EF_FROSTDIVER]: [
        { ...TO_TARGET, interval: 17, overshoot: 2, spread: [0.1, 0.3] as const, spawn: [TRAIL_ICE] },
    ],
    [Ids.EF_GRIMTOOTH]: [{ ...TO_TARGET, interval: 50, overshoot: 3, spawn: [TRAIL_STONE] }],
    ef_jackfrost: [
        {
            type: 'TRAIL',
            duration: 1000,
            speed: 24,
            interval: 34,
            spread: [0.1, 0.4],
            startOffset: 1,
            angles: [0, 45, 90, 135, 180, 225, 270, 315],
            spawn: [TRAIL_ICE],
        },
    ],
};
