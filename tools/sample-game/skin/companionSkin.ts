/*
 * Pairs the pet and homunculus window pictures with painters, and draws the pets' portraits from
 * one shared layout that differs by tint. One portrait takes its path from the client's own pet
 * table, so it follows that table's entry.
 */
import { PetIllustTable } from '../../../src/db/tables/pets/PetIllustTable';
import { at, layers } from './painters/arrange';
import { button } from './painters/controls';
import { icon } from './painters/icons';
import type { Tint } from './painters/Painter';
import { panel, paper } from './painters/surfaces';
import type { SkinTable } from './skinFiles';

/**
 * Measured for 90 by 124 pixels: the flower covers rows 14 to 41 and the squirrel starts at row
 * 42, so they don't overlap.
 */
const portrait = (tint: Tint) =>
    layers(paper(), at(13, 42, 64, 64, icon('squirrel', tint)), at(48, 14, 28, 28, icon('flower', 'pink')));

export const companionSkin: SkinTable = [
    ['basic_interface/homuninfo_bg.bmp', 280, 190, panel()],
    ['btn_rewrite{,_a,_b}.bmp', 42, 20, button('Name')],
    ['btn_skill{,_a,_b}.bmp', 42, 20, button('Skills')],
    ['btn_feed{,_a,_b}.bmp', 42, 20, button('Feed')],
    // This picture is also shown for every pet that is missing in the built-in table.
    [`data/texture/${PetIllustTable[1002]}`, 90, 124, portrait('blue')],
    ['data/texture/userinterface/illust/thistleback.bmp', 90, 124, portrait('blue')],
    ['data/texture/userinterface/illust/sunback.bmp', 90, 124, portrait('gold')],
    ['data/texture/userinterface/illust/emberback.bmp', 90, 124, portrait('red')],
];
