/*
 * Describes the textures of the built-in effects as rows of name, width, height and painter. Most
 * painters combine a light, which gives the brightness at each place, with a wrapper that decides
 * how this brightness is stored: as alpha, as colour on black, or as pixels that are either opaque
 * or clear. The wrapper has to suit the way the game draws the picture, so it matters more than
 * the motif. Icons and mottled surfaces do without a light. The folder is put before all names in
 * one last step.
 */
import { colour } from '../art/Canvas';
import { byState } from '../skin/painters/arrange';
import { glyph, icon } from '../skin/painters/icons';
import type { SkinTable } from '../skin/skinFiles';
import {
    cutOut,
    fallingWater,
    flames,
    fromBelow,
    glow,
    halo,
    hoop,
    lattice,
    magicCircle,
    middleBand,
    mottled,
    onBlack,
    reticle,
    shield,
    star,
    streak,
    veil,
    web,
} from './lightPainters';

// The tints are pale, because several shaders drop pixels with any channel below a half.
const RED = colour('ff9684');
/**
 * The lowest channel is 8c, or 140 of 255, just above a half. The painters only mix a tint towards
 * white, so cutOut cannot push a channel below that limit.
 */
const YELLOW = colour('ffe68c');
const GREEN = colour('96ffa0');
const BLUE = colour('8cbeff');
const PURPLE = colour('d296ff');

/** The Korean names of "great explosion" and of the red, yellow and blue gemstones, as the archives have them. */
const EXPLOSION = '\xb4\xeb\xc6\xf8\xb9\xdf';
/**
 * Each escape stands for one byte of the name, so the string has one character for each byte.
 * Typing the Korean letters would give other characters and thus another file name.
 */
const RED_GEM = '\xb7\xb9\xb5\xe5\xc1\xaa\xbd\xba\xc5\xe6';
const YELLOW_GEM = '\xbf\xbb\xb7\xce\xbf\xec\xc1\xaa\xbd\xba\xc5\xe6';
const BLUE_GEM = '\xba\xed\xb7\xe7\xc1\xaa\xbd\xba\xc5\xe6';

/**
 * Each shape comes twice in a row, first blue and then pink, which makes 4 * 2 = 8 painters for
 * the eight spell pictures. The order counts: the third painter is the blue bell. Adding a shape
 * here calls for two more names in that row.
 */
const NOTES = (['list-music', 'bell', 'audio-lines', 'audio-waveform'] as const).flatMap((shape) => [
    icon(shape, 'blue'),
    icon(shape, 'pink'),
]);

/**
 * Braces let one row stand for several files. Where the painter ignores the state, as flames does,
 * those files look alike; fallingWater and the notes use it to differ. A wrapper called without a
 * tint paints in white.
 */
const PICTURES: SkinTable = [
    // Bands
    ['ring_red.tga', 64, 32, veil(flames, RED)],
    ['ring_yellow.tga', 64, 32, veil(flames, YELLOW)],
    ['ring_blue.tga', 64, 32, veil(flames, BLUE)],
    ['ring_{purple,jadu}.tga', 64, 32, veil(flames, PURPLE)],
    ['ring_white.tga', 64, 32, veil(flames)],
    ['ring_black.tga', 64, 32, veil(flames, colour('301840'))],
    ['alpha{_down,1}.tga', 8, 32, veil(fromBelow)],
    ['alpha_center.tga', 8, 32, veil(middleBand)],
    ['guardk.tga', 32, 32, veil(shield, YELLOW)],
    [`${EXPLOSION}.tga`, 64, 32, veil(flames, colour('ff8c32'))],

    // Pictures that face the camera
    ['lens1.tga', 16, 64, veil(streak, YELLOW)],
    ['lens2.tga', 16, 64, veil(streak)],
    ['pok3.tga', 32, 32, veil(star)],
    ['firering.tga', 64, 64, veil(hoop, colour('ff8c32'))],
    ['whitelight.tga', 32, 32, veil(glow)],
    ['{thunder_center,freeze_a_small}.bmp', 32, 32, onBlack(glow)],
    ['pikapika2.bmp', 64, 64, onBlack(halo, BLUE)],
    ['super{1,2,3,4,5}.bmp', 64, 64, onBlack(star, YELLOW)],
    ['coin_a.bmp', 32, 32, icon('circle-dot', 'gold')],
    ['RL_C_MAKER/ome.bmp', 64, 64, glyph('crosshair', 'red')],

    // Spikes and water
    ['ice.tga', 32, 32, mottled(colour('78b4f0'), colour('f0faff'), 215)],
    ['stone.bmp', 32, 32, mottled(colour('5a4c40'), colour('b4a48c'))],
    ['waterfall1{1,2,3}.tga', 64, 32, veil(fallingWater, colour('b4e1ff'))],
    ['waterfall3{1,2,3}.tga', 64, 32, veil(fallingWater, colour('46648c'))],

    // Pictures on the ground
    ['lockon128.tga', 128, 128, veil(reticle)],
    ['magic_target.tga', 128, 128, veil(magicCircle, BLUE)],
    ['spiderweb.tga', 128, 128, cutOut(web)],
    ['aaa copy.bmp', 64, 64, cutOut(lattice, YELLOW)],
    ['lens_w.bmp', 32, 32, cutOut(star)],
    ['lens_r.bmp', 32, 32, cutOut(star, RED)],
    ['lens_g.bmp', 32, 32, cutOut(star, GREEN)],
    ['lens_b.bmp', 32, 32, cutOut(star, BLUE)],
    ['zz.bmp', 32, 32, icon('moon', 'purple')],
    ['pocket.bmp', 32, 32, icon('coins', 'gold')],
    ['melody_a.bmp', 32, 32, icon('guitar', 'pink')],
    ['melody_b.bmp', 32, 32, icon('drum', 'teal')],
    ['twirl.bmp', 32, 32, icon('shell', 'blue')],
    ['safeline.bmp', 32, 32, icon('sparkles', 'pink')],
    ['idun_apple.bmp', 32, 32, icon('apple', 'red')],
    ['heart_2.bmp', 32, 32, icon('heart', 'pink')],
    ['cross_old.bmp', 32, 32, icon('cross', 'gold')],
    ['curse.bmp', 32, 32, icon('skull', 'purple')],
    ['spell_0{1,2,3,4,5,6,7,8}.bmp', 32, 32, byState(...NOTES)],
    [`${RED_GEM}.bmp`, 32, 32, icon('gem', 'red')],
    [`${YELLOW_GEM}.bmp`, 32, 32, icon('gem', 'gold')],
    [`${BLUE_GEM}.bmp`, 32, 32, icon('gem', 'blue')],
];

/**
 * Only the name changes; size and painter are passed on as they are. 'ice.tga' becomes
 * 'data/texture/effect/ice.tga', with forward slashes, unlike the paths in effectFiles.
 */
export const effectPictures: SkinTable = PICTURES.map(([name, ...rest]) => [`data/texture/effect/${name}`, ...rest]);
