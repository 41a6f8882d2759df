/*
 * Makes the companions from existing drawings: three are a thistleback with other quill colours,
 * and the mercenary is the novice's body in another tunic. The tables and scripts in TEXTS go into
 * the same list of files. Numbers and names tie the parts together: 1003 is the sunback in
 * COMPANION_CLASSES and in the pet tables, and its sprite file bears that name too, so a change to
 * one must be made in the others.
 */
import { BODIES, HUMANS } from '../../../src/db/lookups/archiveNames';
import { LUA_FOLDER, MONSTER_SPRITES } from '../archiveFolders';
import { createPalette, type Ramp } from '../art/figures/createPalette';
import { drawNoviceBody } from '../art/figures/drawNovice';
import { QUILL, THISTLEBACK_COLOURS } from '../art/figures/drawThistleback';
import { NOVICE_COLOURS, TUNIC } from '../art/figures/noviceFigure';
import type { SpriteFiles } from '../art/figures/SpriteBook';
import { companionScripts } from '../companionScripts';

type NamedFile = readonly [name: string, bytes: Uint8Array];

/**
 * Five hex colours from dark to light, as in the other ramps.
 */
const GOLD: Ramp = ['5e3d14', 'a06c1f', 'd9a232', 'f0c65a', 'fde59a'];
const EMBER: Ramp = ['4d1620', '8a2630', 'c4433a', 'e87a55', 'f9b98a'];
const MOSS: Ramp = ['17381f', '2a6133', '4a9446', '7cc262', 'bfe794'];

/** Class ids and sprite names, for the table of names. */
export const COMPANION_CLASSES = [
    [1003, 'sunback'],
    [1004, 'emberback'],
    [6001, 'mossling'],
    [6027, 'hired_hand'],
] as const;

/** The thistleback becomes a sunback or an emberback. */
const TEXTS: Readonly<Record<string, string>> = {
    [`${LUA_FOLDER}\\datainfo\\petinfo.lub`]: `
PetEggItemID_PetJobID = { [9001] = 1002, [9002] = 1003, [9003] = 1004 }
PetNameTable = { [1002] = "thistleback", [1003] = "sunback", [1004] = "emberback" }
PetStringTable = { [1002] = "Thistleback", [1003] = "Sunback", [1004] = "Emberback" }
PetIllustNameTable_Eng = { [1002] = "thistleback.bmp", [1003] = "sunback.bmp", [1004] = "emberback.bmp" }
PetAccIDs = {}
PetAccActNameTable = {}`,
    'System\\PetEvolutionCln.lub': `
function main()
    InsertEvolutionRecipeLGU(9001, 9002, 909, 3)
    InsertEvolutionRecipeLGU(9001, 9003, 501, 2)
    InsertPetAutoFeeding(9001)
end`,
    'data\\pettalktable.xml': `<?xml version="1.0"?>
<monster_talk_table>
    <radere>
        <hungry><feeding>At last! I had begun to eat my quills.</feeding></hungry>
        <bit_hungry><feeding>Just in time.</feeding></bit_hungry>
        <noting><feeding>Crunchy!</feeding><hunting>Was that a cousin of mine?</hunting></noting>
        <full><feeding>Only because it is you.</feeding></full>
        <so_full><feeding>One more, and I shall roll.</feeding></so_full>
    </radere>
</monster_talk_table>`,
    ...companionScripts,
};

/** Gives a thistleback quills of another colour. The palette is the last part of the sprite's file. */
function dyeQuills({ spr, act }: SpriteFiles, quills: Ramp): SpriteFiles {
    // Only the ramp at QUILL is replaced, in a copy of the list. The pixels keep their indices, so
    // the sprite must have been drawn with the layout of THISTLEBACK_COLOURS.
    const palette = createPalette(THISTLEBACK_COLOURS.with(QUILL, quills));
    // The same thistleback is dyed three times, so each dye works on a copy and leaves the given
    // bytes alone.
    const dyed = spr.slice();
    // Counts back from the end: with a palette of 1024 bytes, a file of 10000 is overwritten from
    // 8976 on. The length stays the same.
    dyed.set(palette, spr.length - palette.length);
    return { spr: dyed, act };
}

/** The files of two more pets, a homunculus and a mercenary, with their tables and scripts. */
export function companionFiles(thistleback: SpriteFiles): NamedFile[] {
    // The keys lack the ending; each gives a .spr and an .act below. Pets lie with the monsters,
    // the homunculus has a folder of its own, and the mercenary lies with the human bodies.
    const sprites = {
        [`${MONSTER_SPRITES}\\sunback`]: dyeQuills(thistleback, GOLD),
        [`${MONSTER_SPRITES}\\emberback`]: dyeQuills(thistleback, EMBER),
        'data\\sprite\\homun\\mossling': dyeQuills(thistleback, MOSS),
        [`${HUMANS}/${BODIES}/hired_hand`.replaceAll('/', '\\')]: drawNoviceBody(NOVICE_COLOURS.with(TUNIC, EMBER)),
    };
    return [
        ...Object.entries(TEXTS).map(([name, text]): NamedFile => [name, new TextEncoder().encode(text)]),
        ...Object.entries(sprites).flatMap(([name, { spr, act }]): NamedFile[] => [
            [`${name}.spr`, spr],
            [`${name}.act`, act],
        ]),
    ];
}
