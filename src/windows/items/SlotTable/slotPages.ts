import { EquipLocations } from '../../../db/tables/items/EquipLocations';

export type SlotPage = 'general' | 'costume';
type Slot = readonly [name: string, location: number];

const L = EquipLocations;

/** The slots of each page, row by row, and the left one before the right one. */
const PAGES: Readonly<Record<SlotPage, readonly Slot[]>> = {
    general: [
        ['head_top', L.HEAD_TOP],
        ['head_mid', L.HEAD_MID],
        ['head_bottom', L.HEAD_BOTTOM],
        ['armor', L.ARMOR],
        ['weapon', L.WEAPON],
        ['shield', L.SHIELD],
        ['garment', L.GARMENT],
        ['shoes', L.SHOES],
        ['accessory1', L.ACCESSORY1],
        ['accessory2', L.ACCESSORY2],
    ],
    costume: [
        ['costume_head_top', L.COSTUME_HEAD_TOP],
        ['costume_head_mid', L.COSTUME_HEAD_MID],
        ['costume_head_bottom', L.COSTUME_HEAD_BOTTOM],
        ['shadow_armor', L.SHADOW_ARMOR],
        ['shadow_weapon', L.SHADOW_WEAPON],
        ['shadow_shield', L.SHADOW_SHIELD],
        ['shadow_garment', L.COSTUME_ROBE],
        ['shadow_shoes', L.SHADOW_SHOES],
        ['shadow_accessory1', L.SHADOW_R_ACCESSORY_SHADOW],
        ['shadow_accessory2', L.SHADOW_L_ACCESSORY_SHADOW],
    ],
};
const SLOTS: readonly Slot[] = [...PAGES.general, ['ammo', L.AMMO], ...PAGES.costume];
const ROWS = 5;

/** The parts of a figure's look that worn items decide, each with its ordinary and its costume location. */
export const WORN_LAYERS = [
    { layer: 'accessory2', general: L.HEAD_TOP, costume: L.COSTUME_HEAD_TOP },
    { layer: 'accessory3', general: L.HEAD_MID, costume: L.COSTUME_HEAD_MID },
    { layer: 'accessory', general: L.HEAD_BOTTOM, costume: L.COSTUME_HEAD_BOTTOM },
    { layer: 'robe', general: L.GARMENT, costume: L.COSTUME_ROBE },
] as const;

/** The CSS classes of the cells for some equipment locations, without a prefix. */
export const listSlotNames = (locations: number): string[] =>
    SLOTS.filter(([, location]) => location & locations).map(([name]) => name);

interface SlotPageOptions {
    readonly id: string;
    readonly background: string;
    /** The text before the class of each cell. */
    readonly prefix?: string;
    /** Markup that lies over the figure. */
    readonly middle?: string;
    /** The classes of the ten cells, where they are not the page's own. */
    readonly cells?: readonly string[];
}

/** A `table.content` of ten cells, `.col1` and `.col3`, around the canvas of a figure. */
export function renderSlotPage(page: SlotPage, options: SlotPageOptions): string {
    const { id, background, prefix = '', middle = '', cells = PAGES[page].map(([name]) => name) } = options;
    const figure = `<td class="col2" rowspan="${ROWS}"><canvas width="55" height="125"></canvas>${middle}</td>`;
    const cell = (at: number, column: string) => `<td class="${column} ${prefix}${cells[at]}"></td>`;
    const rows = Array.from(
        { length: ROWS },
        (_, row) => `<tr>${cell(row * 2, 'col1')}${row === 0 ? figure : ''}${cell(row * 2 + 1, 'col3')}</tr>`,
    );
    return `<table id="${id}" class="content slots" data-background="${background}">${rows.join('')}</table>`;
}
