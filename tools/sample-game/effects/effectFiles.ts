/*
 * Generates the animations, sprites, sounds and effect table of the sample game as pairs of a path
 * and its bytes. Tables of rows say what exists, and one function for each kind of picture turns a
 * row into two files: an animation with its texture, or a sprite with its action file. The
 * movement comes from a builder and the colour from the row, so a few builders serve many effects.
 * The effect table names animations and sounds by path, so a renamed row must be renamed there
 * too.
 */
import { serialize } from 'bson';
import { EFFECT_SPRITES } from '../archiveFolders';
import { buildSparkle, SPARKLE_TEXTURE } from '../art/buildSparkle';
import { Canvas, colour } from '../art/Canvas';
import { composeSound, type Sound } from '../art/composeSounds';
import { writeAct } from '../writers/writeAct';
import { writeSpr } from '../writers/writeSpr';
import { BLEND, type EffectFile, writeStr } from '../writers/writeStr';
import { writeTga } from '../writers/writeTga';
import { bubbles, glow, type Light, star, veil } from './lightPainters';

type NamedFile = readonly [name: string, bytes: Uint8Array];

/**
 * Ends with a backslash, so names are appended directly. EFFECT_SPRITES is joined with a backslash
 * of its own instead.
 */
const FOLDER = 'data\\texture\\effect\\';
const SIDE = 32;
/**
 * With the delay of 50 ms set in spriteFiles, one pass takes 8 * 50 = 400 ms.
 */
const SPRITE_FRAMES = 8;

/**
 * The tints stay hexadecimal strings because they are used twice: parsed as a colour and written
 * into the name of the texture.
 */
const GOLD = 'ffd24a';
const ORANGE = 'ff7a1e';
const GREEN = '78ff8c';
const BLUE = '8cbeff';

/** Sparks that fly apart from the chest. */
function buildBurst(): EffectFile {
    // Gives four x values and then four y values. For 30 the corners are (-30, -30), (30, -30),
    // (30, 30) and (-30, 30). A negative half gives the change that shrinks such a square.
    const square = (half: number) => [-half, half, half, -half, -half, -half, half, half] as const;
    // Additive blending: the picture, weighted by its alpha, is added to the scene, so overlapping
    // sparks grow brighter and never darken what is behind them.
    const blend = { sourceBlend: BLEND.SOURCE_ALPHA, targetBlend: BLEND.ONE };
    const start = { frame: 0, position: [320, 280], corners: square(30), ...blend } as const;
    // Nine steps of 0.7 radians make 6.3, almost exactly a full turn, so the sparks are spread
    // nearly evenly. Changing the number of sparks means changing the angle as well.
    const layers = Array.from({ length: 9 }, (_, i) => {
        const speed = [2.4 * Math.cos(i * 0.7), 2.4 * Math.sin(i * 0.7)] as const;
        // Holds changes per frame and not absolute values, and shares frame 0 with the key it
        // modifies. Over 30 frames a spark moves 2.4 * 30 = 72 units, its half side shrinks from
        // 30 to 18, and its alpha drops by 240. The overrides must follow the spread, or the
        // starting values would win.
        const change = { ...start, type: 1, position: speed, corners: square(-0.4), colour: [0, 0, 0, -8] } as const;
        // The texture list is left empty because animationFiles puts the tinted texture into every
        // layer. The last key sets alpha to 0, so nothing is left standing at the end.
        return { textures: [], keys: [start, change, { ...start, frame: 30, colour: [255, 255, 255, 0] as const }] };
    });
    return { lastFrame: 30, layers };
}

/** The name, the movement and the colour of each animation. */
const ANIMATIONS: readonly (readonly [string, () => EffectFile, string])[] = [
    ['angelus', buildSparkle, GOLD],
    ['cure', buildSparkle, GREEN],
    ['safetywall', buildSparkle, BLUE],
    ['stormgust', buildBurst, BLUE],
    ['windhit1', buildBurst, GREEN],
    ['windhit2', buildBurst, GREEN],
    ['windhit3', buildBurst, GREEN],
    ['hearthvale\\gold', buildSparkle, GOLD],
    ['hearthvale\\ember', buildBurst, ORANGE],
    ['grade_enchant\\new_intro\\new_intro', buildSparkle, BLUE],
    ['grade_enchant\\new_success\\new_success', buildBurst, GOLD],
    ['grade_enchant\\new_failed\\new_failed', buildBurst, ORANGE],
    ['ui_enchant\\ui_intro_yellow\\ui_intro_yellow', buildSparkle, GOLD],
    ['ui_enchant\\ui_intro_blue\\ui_intro_blue', buildSparkle, BLUE],
    ['ui_enchant\\ui_intro_green\\ui_intro_green', buildSparkle, GREEN],
    ['ui_enchant\\ui_enchant_success\\ui_enchant_success', buildBurst, GOLD],
    ['ui_enchant\\ui_levelup_success\\ui_levelup_success', buildBurst, BLUE],
    ['ui_enchant\\ui_reset_success\\ui_reset_success', buildBurst, GREEN],
    ['ui_enchant\\ui_fail\\ui_enchant_fail', buildBurst, ORANGE],
    ['ui_enchant\\ui_fail\\ui_levelup_fail', buildBurst, ORANGE],
    ['ui_enchant\\ui_fail\\ui_reset_fail', buildBurst, ORANGE],
];

/** The effect data file, which has priority over the built-in table. Floor effects lie under the characters. */
const EFFECT_DATA = {
    ef_firebolt: { FilePath: 'hearthvale\\ember.str', SoundPath: 'effect\\ef_hit2.wav' },
    // This effect lasts as long as the status with the same name.
    al_angelus_aura: { FilePath: 'hearthvale\\gold.str', IsFloor: 1, IsInfinite: 1 },
};

/**
 * The height falls back to 0 when a row omits it. The last name is written with one escape for
 * each byte of the archive's encoding; typing the Korean letters instead would give a different
 * string.
 */
const SPRITES: readonly (readonly [name: string, Light, tint: string, height?: number])[] = [
    ['sight', glow, ORANGE],
    ['particle1', glow, BLUE],
    ['ef_snow', glow, 'ffffff'],
    ['poisonhit', bubbles, 'b464e6', 24],
    ['\xc3\xe0\xba\xb9', star, GOLD], // 축복
];

/**
 * Shared by the healing sound and the drop sound, so a change is heard in both.
 */
const CHIME: Sound = { seconds: 0.5, pitch: [620, 1240], breath: 0.03, volume: 0.35 };
const BLOW: Sound = { seconds: 0.2, pitch: [320, 80], breath: 0.6 };

/**
 * Keys are paths below data\wav without the extension, which effectFiles adds. The key
 * 'effect\ef_hit2' is also named by the SoundPath of ef_firebolt.
 */
const SOUNDS: Readonly<Record<string, Sound>> = {
    _heal_effect: CHIME,
    _blind: { seconds: 0.4, pitch: [300, 70], breath: 0.2, volume: 0.5 },
    'effect\\ef_hit2': BLOW,
    'effect\\bash3d': BLOW,
    'effect\\ef_readyportal': { seconds: 0.2, pitch: [180, 220], breath: 0.15, volume: 0.2 },
    'effect\\wizard_earthspike': { seconds: 0.5, pitch: [90, 40], breath: 0.7, volume: 0.9 },
    'effect\\wizard_sightrasher': { seconds: 0.4, pitch: [200, 500], breath: 0.85 },
    'effect\\drop_pink': CHIME,
};

function paint(light: Light, tint: string): Canvas {
    const canvas = new Canvas(SIDE, SIDE);
    // State 0 will do, because none of the lights used here depends on the state.
    veil(light, colour(tint))(canvas, 0);
    return canvas;
}

function animationFiles([name, build, tint]: (typeof ANIMATIONS)[number]): NamedFile[] {
    const { layers, ...rest } = build();
    // Animations of different colours can share a folder because the tint is part of the name.
    // Rows with the same folder and tint, such as windhit1 to windhit3, produce the same path more
    // than once, with the same picture each time.
    const texture = `${tint}_${SPARKLE_TEXTURE}`;
    // Without a backslash lastIndexOf gives -1, so the slice is empty and the texture lands
    // directly in FOLDER. For 'hearthvale\gold' the result is 'hearthvale\', which puts the
    // texture beside the animation that names it.
    const folder = name.slice(0, name.lastIndexOf('\\') + 1);
    return [
        [
            `${FOLDER}${name}.str`,
            writeStr({ ...rest, layers: layers.map((layer) => ({ ...layer, textures: [texture] })) }),
        ],
        [FOLDER + folder + texture, writeTga(paint(star, tint))],
    ];
}

/** A sprite with one picture that grows and shrinks, `height` pixels above the feet. */
function spriteFiles([name, light, tint, height = 0]: (typeof SPRITES)[number]): NamedFile[] {
    const frames = Array.from({ length: SPRITE_FRAMES }, (_, i) => {
        // Half a sine wave: the scale is 1 at frame 0, 1.3 at frame 4 and about 1.11 at frame 7,
        // so the return to frame 0 shows no large jump.
        const scale = 1 + 0.3 * Math.sin((i / SPRITE_FRAMES) * Math.PI);
        // Y grows downward, so the height is negated to lift the picture. Frame 0 is the only
        // true-colour picture in the sprite; the pulse comes from the scale alone.
        return { layers: [{ x: 0, y: -height, frame: 0, trueColour: true, scale: [scale, scale] as const }] };
    });
    return [
        [
            `${EFFECT_SPRITES}\\${name}.spr`,
            writeSpr({ indexed: [], trueColour: [paint(light, tint)], palette: new Uint8Array(1024) }),
        ],
        [`${EFFECT_SPRITES}\\${name}.act`, writeAct({ actions: [{ frames, delayMs: 50 }] })],
    ];
}

/** The animations, sprites and sounds of the effects that can be met in the sample game. */
export const effectFiles = (): NamedFile[] => [
    ...ANIMATIONS.flatMap(animationFiles),
    ...SPRITES.flatMap(spriteFiles),
    ...Object.entries(SOUNDS).map(([name, sound]): NamedFile => [`data\\wav\\${name}.wav`, composeSound(sound)]),
    ['data\\contentdata\\effectdata\\ez2streffect.bson', serialize(EFFECT_DATA)],
];
