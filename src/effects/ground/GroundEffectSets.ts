import { FlatColorTile } from '../../renderer/map/ground/FlatColorTile';
import { EFFECT_TEXTURES } from '../drawing/textureStyles';
import { drawRounded } from '../effectMath';
import { FloatingQuadEffect, type GroundEffectClass } from './GroundQuadEffect';

const FAINT = 0.05;
const SYMBOL_ALPHA = 0.7;
const NOTE_COUNT = 24;

/** The Korean names of the red, the yellow and the blue gemstone, as the archives have them. */
const GEMSTONES = [
    '\xb7\xb9\xb5\xe5\xc1\xaa\xbd\xba\xc5\xe6',
    '\xbf\xbb\xb7\xce\xbf\xec\xc1\xaa\xbd\xba\xc5\xe6',
    '\xba\xed\xb7\xe7\xc1\xaa\xbd\xba\xc5\xe6',
];

/** The effects on each cell of a song or a dance: a tint, and a symbol over it. */
type GroundEffectSet = readonly [tile: GroundEffectClass, symbol: GroundEffectClass];

/** Red, green and blue up to 255, and alpha up to 1. */
type Tint = readonly [red: number, green: number, blue: number, alpha?: number];

const createTile = (name: string, [red, green, blue, a = FAINT]: Tint) =>
    FlatColorTile(name, { r: red / 255, g: green / 255, b: blue / 255, a });

const createSymbol = (name: string, halfSize: number, alpha: number) =>
    FloatingQuadEffect(`${EFFECT_TEXTURES}${name}.bmp`, halfSize, alpha);

const createSet = (name: string, tint: Tint, symbol: string, halfSize = 0.5): GroundEffectSet => [
    createTile(name, tint),
    createSymbol(symbol, halfSize, SYMBOL_ALPHA),
];

const gemstones = GEMSTONES.map((name) => createSymbol(name, 0.5, 1));
const noteDigits = Array.from({ length: NOTE_COUNT }, () => drawRounded(1, 8));
const createNote = (index: number) => createSymbol(`spell_0${noteDigits[index]}`, 0.5, 0.61);
const notes = noteDigits.map((_, index) => createNote(index));
let nextNote = 0;

export const GroundEffectSets = {
    DissonanceEffects: createSet('dissonance', [255, 255, 255], 'lens_w'),
    LullabyEffects: createSet('lullaby', [237, 158, 255], 'zz'),
    MrKimEffects: createSet('mrkim', [252, 199, 199], 'pocket'),
    EtChaosEffects: createSet('etchaos', [128, 255, 194], 'lens_g'),
    DrumEffects: createSet('drum', [237, 101, 252], 'melody_b'),
    NibelungEffects: createSet('nibelung', [28, 236, 255], 'twirl'),
    LokiEffects: createSet('loki', [220, 101, 252], 'safeline'),
    SiegfiedEffects: createSet('siegfried', [72, 59, 255], 'lens_b'),
    WhistleEffects: createSet('whislte', [255, 192, 203], 'melody_b'),
    SinEffects: createSet('sinsun', [255, 204, 216.75, 0.4], 'lens_r'),
    AppleEffects: createSet('apple', [255, 255, 0], 'idun_apple', 1),
    UglyEffects: createSet('ugly', [255, 255, 255], 'lens_w'),
    HummingEffects: createSet('humming', [230, 209, 209], 'melody_a'),
    ForgetEffects: createSet('forget', [28, 255, 115], 'lens_g'),
    FortuneEffects: createSet('fortune', [252, 111, 101], 'heart_2'),
    ServiceEffects: createSet('service', [255, 128, 183], 'safeline'),
    GospelEffects: createSet('gospel', [255, 255, 255], 'cross_old'),
    FogEffects: createSet('fog', [170, 170, 170, 0.6], 'lens_w'),
    GravityEffects: createSet('gravity', [255, 255, 255, 0.2], 'lens_w'),
    EvillandEffects: createSet('gray', [160, 160, 160, 0.2], 'curse', 1),

    /** Shows a gemstone chosen at random. */
    AbyssEffects: (): GroundEffectSet => [createTile('abyss', [255, 255, 255]), gemstones[drawRounded(0, 2)]],

    BragiSpellEffect: createNote,

    /** Returns the musical note for the next cell of the skill Poem of Bragi. The notes take turns. */
    getBragiSpellNote: (): GroundEffectClass => notes[nextNote++ % NOTE_COUNT],
};
