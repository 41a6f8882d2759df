// Looks of our own for effects that play cannot do without. Most are made of the game's band textures.
import { EffectIds as Ids } from '../../../db/tables/skills/EffectIds';
import { ALPHA_BLEND } from '../../drawing/blendModes';
import type { EffectRows } from '../../EffectPart';
import { buildLook } from '../looks/buildLook';
import type { Look } from '../looks/chooseLook';
import { strikeOther } from '../looks/lookParts';
import { band, castingCircle, castingCone, GROWS, PULSES, RISES } from './bandRows';

const GREEN = { red: 0.25, green: 1, blue: 0.5 };
const BROWN = { red: 0.9, green: 0.6, blue: 0.3 };
const BLUE = { red: 0.3, green: 0.45, blue: 1 };
const PINK = { red: 1, green: 0.25, blue: 0.8 };

/** A unit's request has no duration. Each period fades in while the last fades out, so that the light is steady. */
const LASTING = { duration: 2000, repeatDelay: -500 };

const hitCone = (topSize: number) =>
    band('lens2', [0.3, topSize, 3], {
        duration: 250,
        posZ: 1,
        angleX: -90,
        rotateWithCamera: true,
        animation: GROWS,
        repeatTextureX: 8,
        alphaMax: 0.8,
    });

/** A column of light in which a character appears or leaves. */
const lightColumn = (duration: number, height: number) => [
    band('ring_blue', [0.7, 0.7, height], { ...BLUE, duration, animation: PULSES, rotate: true, alphaMax: 0.5 }),
    band('ring_blue', [0.9, 1.1, height / 3], { ...BLUE, duration, animation: PULSES, rotate: true, alphaMax: 0.3 }),
    band('ring_white', [1, 1.8, 0.8], { duration, rotate: true, alphaMax: 0.25 }),
];

const ENDLESS = { ...LASTING, repeat: true };

/** The ring of a passage between maps, which is requested once and stays as long as its unit. */
const warpRing = () => [
    band('ring_blue', [1.5, 2.2, 1.6], { ...ENDLESS, ...BLUE, rotate: true, alphaMax: 0.7 }),
    band('ring_blue', [0.9, 1.1, 2.6], { ...ENDLESS, ...BLUE, rotate: true, alphaMax: 0.4 }),
    band('alpha_down', [1.5, 0.3, 0], { ...ENDLESS, ...BLUE, posZ: 0.1, renderBeforeEntities: true, alphaMax: 0.6 }),
];

/** The bands of a safety wall that stay after its animation has played. */
export const safetyWallBands = () =>
    [0.6, 0.65, 0.7].map((radius, i) =>
        band('ring_purple', [radius, radius, 5 - i], {
            ...PINK,
            duration: 50_000,
            fade: false,
            animation: RISES,
            rotate: true,
            angleY: 120 * i,
            alphaMax: 0.18,
        }),
    );

/** For an attack of which the game shows only the cast: a circle around the caster, and a missile for the target. */
const castMissile = ({ element, shape }: Look) => [
    ...buildLook({ element, shape: 'cast' }),
    strikeOther(buildLook({ element, shape })),
];

export const ownLooks: EffectRows = {
    ef_nc_armscannon_cast: castMissile({ element: 'fire', shape: 'ball' }),
    ef_ig_radiant_spear_cast: castMissile({ element: 'holy', shape: 'thrust' }),
    ef_em_elemental_buster_cast: castMissile({ element: 'star', shape: 'beam' }),
    ef_shc_dancing_knife_cast: castMissile({ element: 'knife', shape: 'swarm' }),

    [Ids.EF_BEGINSPELL]: [castingCone('ring_yellow')],
    [Ids.EF_BEGINSPELL3]: castingCircle('ring_red', { red: 1, green: 0.6, blue: 0.4 }),
    [Ids.EF_BEGINSPELL4]: castingCircle('ring_white', GREEN),
    [Ids.EF_BEGINSPELL5]: castingCircle('ring_yellow', BROWN),
    [Ids.EF_BEGINSPELL6]: [castingCone('ring_white')],
    [Ids.EF_BEGINSPELL7]: castingCircle('ring_purple'),
    // Dark adds no light, so it is laid over the scene.
    [Ids.EF_DARKCASTING]: [{ ...castingCone('ring_black'), blendMode: ALPHA_BLEND }],

    [Ids.EF_HIT3]: [hitCone(1.5)],
    [Ids.EF_HIT4]: [hitCone(2.5)],

    [Ids.EF_ENTRY]: lightColumn(1000, 8),
    [Ids.EF_ENTRY2]: lightColumn(1500, 12),
    [Ids.EF_TELEPORTATION]: lightColumn(1000, 20),
    [Ids.EF_TELEPORTATION2]: lightColumn(1500, 25),
    [Ids.EF_WARP]: [
        band('ring_yellow', [4, 5, 0.5], {
            duplicate: 4,
            timeBetweenDupli: 300,
            duration: 1000,
            animation: GROWS,
            alphaMax: 0.7,
        }),
    ],
    [Ids.EF_READYPORTAL]: [band('ring_blue', [0.6, 0.9, 2], { ...LASTING, ...BLUE, rotate: true, alphaMax: 0.6 })],
    [Ids.EF_PORTAL2]: [
        band('ring_blue', [0.6, 0.6, 12], { ...LASTING, ...BLUE, rotate: true, alphaMax: 0.6 }),
        band('ring_blue', [0.8, 1.5, 1], { ...LASTING, ...BLUE, rotate: true, alphaMax: 0.6 }),
    ],
    [Ids.EF_WARPZONE]: warpRing(),
    [Ids.EF_WARPZONE2]: warpRing(),
};
