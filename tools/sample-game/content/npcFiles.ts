/*
 * Gives the NPCs and companions their class names in two Lua tables and draws the sprites of the
 * NPCs. A class name is also the sprite's file name, so meadow_guide appears in both tables and as
 * meadow_guide.spr and .act.
 */
import { LUA_FOLDER } from '../archiveFolders';
import type { Ramp } from '../art/figures/createPalette';
import { drawVillager } from '../art/figures/drawNovice';
import { COMPANION_CLASSES } from './companionFiles';

type NamedFile = readonly [name: string, bytes: Uint8Array];

const BLUE: Ramp = ['1c2c55', '2d4a8a', '4471bd', '6f9be0', 'a8c7f5'];
const GOLD: Ramp = ['5e3d14', 'a06c1f', 'd9a232', 'f0c65a', 'fde59a'];
const PLUM: Ramp = ['3a1f4a', '5e3579', '8452a6', 'a87cc7', 'cfb0e3'];

/** The people of the maps beside the plain villager: class id, sprite, tunic and hair style. */
const NPCS = [
    [105, 'meadow_guide', BLUE, 2],
    [83, 'meadow_dealer', GOLD, 5],
    [112, 'meadow_keeper', PLUM, 4],
] as const;

/**
 * The companions need rows in the tables as well, but their sprites come from companionFiles.
 */
const CLASSES = [...NPCS, ...COMPANION_CLASSES];

export function npcFiles(): NamedFile[] {
    const lua = (name: string, text: string): NamedFile => [
        `${LUA_FOLDER}\\datainfo\\${name}.lub`,
        new TextEncoder().encode(text),
    ];
    // The second table looks up its keys in jobtbl, so npcidentity must be loaded before jobname.
    return [
        lua('npcidentity', `jobtbl = { ${CLASSES.map(([id, name]) => `JT_${name} = ${id}`).join(', ')} }`),
        lua('jobname', `JobNameTable = { ${CLASSES.map(([, name]) => `[jobtbl.JT_${name}] = "${name}"`).join(', ')} }`),
        ...NPCS.flatMap(([, name, tunic, hair]) =>
            Object.entries(drawVillager(tunic, hair)).map(
                ([ending, bytes]): NamedFile => [`data\\sprite\\npc\\${name}.${ending}`, bytes],
            ),
        ),
    ];
}
