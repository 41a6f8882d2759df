import { EffectIds as Ids } from '../../../db/tables/skills/EffectIds';
import { ADDITIVE } from '../../drawing/blendModes';
import type { CylinderPart, EffectRows } from '../../EffectPart';
import { flash, haloWindow, withHalo, yellowDip } from '../behaviours/flashes';

export type Tint = Pick<CylinderPart, 'red' | 'green' | 'blue'>;
type Shape = readonly [bottomSize: number, topSize: number, height: number];

/** The values of a band's `animation`. */
export const RISES = 1;
const OPENS = 2;
export const SHRINKS = 3;
export const GROWS = 4;
export const PULSES = 5;

/** Light that follows its owner and fades in and out. */
export const band = (
    textureName: string,
    [bottomSize, topSize, height]: Shape,
    more?: Partial<CylinderPart>,
): CylinderPart => ({
    type: 'CYLINDER',
    textureName,
    bottomSize,
    topSize,
    height,
    attachedEntity: true,
    blendMode: ADDITIVE,
    fade: true,
    ...more,
});

/** Casting circles have no duration: they last as long as the cast. */
export const castingCone = (textureName: string, tint?: Tint) =>
    band(textureName, [1, 4, 3], { ...tint, animation: OPENS, rotate: true, alphaMax: 0.7 });

export const castingCircle = (textureName: string, tint?: Tint) => [
    band(textureName, [1, 1, 30], { ...tint, animation: RISES, rotate: true, alphaMax: 0.25 }),
    band(textureName, [1, 1.3, 1], { ...tint, animation: RISES, rotate: true, alphaMax: 0.7 }),
    castingCone(textureName, tint),
];

const FACING_CAMERA = { angleX: -90, fixedPerspective: true, posZ: 1.5, animation: OPENS, duration: 400 };
const RAY = { ...FACING_CAMERA, totalCircleSides: 30, circleSides: 1, angleZRandom: 360, timeBetweenDupli: 0 };

const rays = () => [
    band('alpha_center', [0.01, 3, 0], { ...RAY, duplicate: 10, alphaMax: 0.6, zIndex: 1.1 }),
    band('alpha_center', [0.01, 5, 0], { ...RAY, duplicate: 6, alphaMax: 0.6, zIndex: 1.2 }),
];

const CROSS = {
    attachedEntity: false,
    duplicate: 3,
    timeBetweenDupli: 500,
    duration: 1000,
    animation: RISES,
    alphaMax: 0.1,
};
// biome-ignore format: the middle, the arms and the cells between them
const CROSS_CELLS = [
    [0, 0],
    ...[1, 2, 3, 4].flatMap((far) => [[far, 0], [-far, 0], [0, far], [0, -far]]),
    [1, 1], [1, -1], [-1, 1], [-1, -1],
];
// biome-ignore format: x, y and the turn
const CROSS_ARCS = [[3.5, 3.5, -180], [3.5, -3.5, 90], [-3.5, -3.5, 0], [-3.5, 3.5, -90]];

const grandCross = () => [
    ...CROSS_CELLS.map(([posX, posY]) =>
        band('ring_red', [0.7, 0.7, 5], { ...CROSS, posX, posY, totalCircleSides: 4, circleSides: 4, angleY: 45 }),
    ),
    ...CROSS_ARCS.map(([posX, posY, angleY]) =>
        band('ring_red', [3, 3, 5], { ...CROSS, posX, posY, totalCircleSides: 20, circleSides: 5, angleY }),
    ),
];

const GUARD = {
    totalCircleSides: 8,
    circleSides: 5,
    repeatTextureX: 5,
    angleY: 112.5,
    rotateWithSource: true,
    duration: 600,
    alphaMax: 0.6,
};

/** Effects of bands: circles, columns and rays. */
export const bandRows: EffectRows = {
    [Ids.EF_BEGINSPELL2]: castingCircle('ring_blue', { red: 0.5, green: 0.5, blue: 1 }),
    [Ids.EF_MAGNUMBREAK]: [
        band(
            '\xb4\xeb\xc6\xf8\xb9\xdf', // 대폭발
            [4, 6, 1.5],
            { animation: GROWS, duration: 400, alphaMax: 0.8 },
        ),
    ],
    [Ids.EF_GRANDCROSS]: [...grandCross(), { wav: 'effect/cru_grand cross' }],
    [Ids.EF_READYPORTAL2]: [
        band('ring_blue', [1.5, 2, 0.5], {
            wav: 'effect/ef_readyportal',
            duration: 500,
            repeat: true,
            repeatDelay: -300,
            renderBeforeEntities: true,
            animation: GROWS,
            alphaMax: 0.6,
        }),
    ],
    [Ids.EF_GUARD]: [
        band('guardk', [1, 1.5, 0.7], { ...GUARD, posZ: 0.3 }),
        band('guardk', [1.5, 1.5, 1.14], { ...GUARD, posZ: 1 }),
        band('guardk', [1.5, 1, 0.7], { ...GUARD, posZ: 2.14 }),
    ],

    [Ids.EF_BASH]: [band('alpha_down', [0.1, 2, 0], { ...FACING_CAMERA, alphaMax: 0.6, zIndex: 1 }), ...rays()],
    [Ids.EF_BASH3D]: [{ ...flash(haloWindow(150, 450, 500, [1, 0.78, 0.78, 1])), wav: 'effect/bash3d' }, ...rays()],
    [Ids.EF_BASH3D2]: [
        {
            ...flash(haloWindow(50, 350, 400, [1, 0.39, 0.39, 1])),
            wav: 'effect/mon_\xc6\xf8\xb1\xe2', // 폭기
        },
        ...rays(),
    ],
    [Ids.EF_BASH3D3]: [
        {
            ...flash(withHalo(yellowDip())),
            wav: 'effect/\xc7\xec\xb5\xe5 \xc5\xa9\xb7\xaf\xbd\xac', // 헤드 크러쉬
        },
        ...rays(),
    ],
    [Ids.EF_BASH3D4]: [
        {
            ...flash(haloWindow(150, 500, 600)),
            wav: 'effect/\xba\xf1\xc6\xae \xc1\xb6\xc0\xce\xc6\xae', // 비트 조인트
        },
        ...rays(),
    ],
    [Ids.EF_BASH3D5]: rays(),
    [Ids.EF_BASH3D6]: [{ ...flash(haloWindow(150, 450, 500, [0.5, 0.5, 1, 1])), wav: 'effect/bash3d' }, ...rays()],
};
