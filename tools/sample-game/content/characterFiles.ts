/*
 * Collects the sprites and palettes of player characters under their archive paths. For each race
 * and sex it adds one body, then the numbered heads, each with its hair palettes; hats and the
 * stand-by villager follow. Drawings and palettes are made once and shared between entries, so the
 * same byte array can appear under several names and must not be changed in place.
 */
import { BODIES, DORAMS, HEADS, HUMANS, SEX_NAMES } from '../../../src/db/lookups/archiveNames';
import { createPalette } from '../art/figures/createPalette';
import { drawNoviceBody, drawNoviceHead, drawStrawHat, drawVillager } from '../art/figures/drawNovice';
import { NOVICE_COLOURS, SCARF, TUNIC } from '../art/figures/noviceFigure';
import { findHairStyle, HAIR_COLOUR_COUNT, headColours } from '../art/figures/noviceHead';
import type { SpriteFiles } from '../art/figures/SpriteBook';

type NamedFile = readonly [name: string, bytes: Uint8Array];

const HEAD = '\xb8\xd3\xb8\xae';
const ACCESSORIES = 'data/sprite/\xbe\xc7\xbc\xbc\xbb\xe7\xb8\xae';
/** The oldest creation window offers one hair colour more than there are, so its last one repeats the first. */
const LAST_PALETTE = 9;

/**
 * What differs between the races. The second one wears the same figure with the colours of tunic
 * and scarf exchanged; with() copies the list, so NOVICE_COLOURS itself stays as it is.
 */
const RACES = [
    {
        folder: HUMANS,
        body: '\xc3\xca\xba\xb8\xc0\xda',
        colours: NOVICE_COLOURS,
        palettes: `data/palette/${HEAD}`,
        headCount: 29,
    },
    {
        folder: DORAMS,
        body: 'summoner',
        colours: NOVICE_COLOURS.with(TUNIC, NOVICE_COLOURS[SCARF]).with(SCARF, NOVICE_COLOURS[TUNIC]),
        palettes: `data/palette/\xb5\xb5\xb6\xf7\xc1\xb7/${HEAD}`,
        headCount: 6,
    },
];

/** Bodies, heads with their hair colours, and a hat, for both sexes of both races. */
export function characterFiles(): NamedFile[] {
    const files: NamedFile[] = [];
    // Paths are put together with slashes here, but the archive names use backslashes.
    const add = (name: string, bytes: Uint8Array) => files.push([name.replaceAll('/', '\\'), bytes]);
    const addSprite = (name: string, { spr, act }: SpriteFiles) => {
        add(`${name}.spr`, spr);
        add(`${name}.act`, act);
    };
    const hairPalettes = Array.from({ length: HAIR_COLOUR_COUNT }, (_, i) => createPalette(headColours(i)));
    // Keyed by the style's JSON text, because two equal style objects would count as different
    // keys in a Map.
    const drawnHeads = new Map<string, SpriteFiles>();

    for (const { folder, body, colours, palettes, headCount } of RACES) {
        const drawnBody = drawNoviceBody(colours);
        // The position of the name in SEX_NAMES is the number that findHairStyle takes for the
        // sex.
        for (const [sex, sexName] of SEX_NAMES.entries()) {
            addSprite(`${folder}/${BODIES}/${sexName}/${body}_${sexName}`, drawnBody);
            for (let file = 1; file <= headCount; file++) {
                const style = findHairStyle(file, sex, folder === DORAMS);
                const key = JSON.stringify(style);
                if (!drawnHeads.has(key)) drawnHeads.set(key, drawNoviceHead(style));
                addSprite(`${folder}/${HEADS}/${sexName}/${file}_${sexName}`, drawnHeads.get(key)!);
                // Colour 0 gets no file of its own number, as the files count from 1. The
                // remainder keeps the index within the palettes: the file whose number equals
                // HAIR_COLOUR_COUNT gets colour 0.
                for (let i = 1; i <= LAST_PALETTE; i++)
                    add(`${palettes}/${HEAD}${file}_${sexName}_${i}.pal`, hairPalettes[i % HAIR_COLOUR_COUNT]);
            }
        }
    }
    const hat = drawStrawHat();
    for (const sexName of SEX_NAMES) addSprite(`${ACCESSORIES}/${sexName}/${sexName}_straw_hat`, hat);
    addSprite('data/sprite/npc/1_etc_01', drawVillager()); // shown for NPCs without a sprite of their own
    return files;
}
