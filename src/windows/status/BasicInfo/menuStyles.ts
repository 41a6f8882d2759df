/*
 * Describes the menus of the layouts: which entries each has, in which order, and which pictures
 * they use. The markup goes through `keys` and asks `picturesOf` for each one. Where a picture's
 * name differs from the key, a table of names supplies it; otherwise the key itself is used.
 */
import type { MenuKey } from './MENU_ENTRIES';

/**
 * The order is fixed, as the markup takes the pictures by position. Hover may be undefined, but
 * must keep its place.
 */
export type ButtonPictures = readonly [normal: string, hover: string | undefined, down: string];

/** The look of the menu in one generation of the interface. */
export interface MenuStyle {
    /**
     * The order on the screen. An entry listed here still stays hidden if `isEntryOffered` refuses
     * it.
     */
    readonly keys: readonly MenuKey[];
    picturesOf(key: MenuKey): ButtonPictures;
    /** The bar that opens and closes the menu. If there is one, the menu's entries also have labels. */
    readonly toolbar?: { readonly open: ButtonPictures; readonly close: ButtonPictures };
    readonly background?: string;
    /**
     * The pictures of the mark for a new item, laid over the `item` entry.
     */
    readonly itemLight?: ButtonPictures;
}

/** The names of pictures that are not named by the key of their entry. */
type PictureNames = Partial<Record<MenuKey, string>>;

const SIDE_NAMES: PictureNames = { info: 'status', item: 'items', party: 'friend', chat: 'dialog' };
const ICON_NAMES: PictureNames = { info: 'status', replay: 'rec', achievment: 'achievement' };
/**
 * Takes over the names of the icon menu, so a change there also reaches the grid.
 */
const GRID_NAMES: PictureNames = { ...ICON_NAMES, tipbox: 'tip', shortcut: 'keyboard', agency: 'adventureragency' };

const numbered = (stem: string): ButtonPictures => [`${stem}1.bmp`, `${stem}2.bmp`, `${stem}3.bmp`];
const named = (stem: string): ButtonPictures => [`${stem}_normal.bmp`, `${stem}_over.bmp`, `${stem}_press.bmp`];
/**
 * For styles with no hover picture: `bt_item` gives `bt_item.bmp` and `bt_item_press.bmp`.
 */
const pressable = (stem: string): ButtonPictures => [`${stem}.bmp`, undefined, `${stem}_press.bmp`];

export const SIDE_MENU: MenuStyle = {
    keys: ['option', 'info', 'equip', 'item', 'map', 'skill', 'party', 'chat'],
    // Hover and press share a picture: `info` gives `btn_status_off.bmp` and twice
    // `btn_status_on.bmp`.
    picturesOf(key) {
        const stem = `basic_interface/btn_${SIDE_NAMES[key] ?? key}`;
        return [`${stem}_off.bmp`, `${stem}_on.bmp`, `${stem}_on.bmp`];
    },
};

export const STRIP_MENU: MenuStyle = {
    keys: ['info', 'skill', 'item', 'map', 'party', 'guild', 'quest', 'option'],
    picturesOf: (key) => numbered(`basic_interface/${key}`),
};

/**
 * Shared by the icon menu and the grid menu, so a change to this order affects both.
 */
const LATER_KEYS: readonly MenuKey[] = [
    ...(['party', 'guild', 'battle', 'quest', 'map', 'navigation'] as const),
    ...(['option', 'bank', 'replay', 'mail', 'achievment'] as const),
];

export const ICON_MENU: MenuStyle = {
    keys: ['info', 'equip', 'skill', 'item', ...LATER_KEYS],
    picturesOf(key) {
        const stem = `wo_menu_icon/${ICON_NAMES[key] ?? key}`;
        // `info` keeps its first picture when pressed; the other entries change from `_1` to `_2`.
        return [`${stem}_1.bmp`, undefined, `${stem}_${key === 'info' ? 1 : 2}.bmp`];
    },
    toolbar: { open: numbered('wo_menu_icon/btn_show'), close: numbered('wo_menu_icon/btn_hide') },
};

/**
 * The longest menu. `BasicInfoV4` takes this style without `repute`, and `BasicInfoV5` takes it
 * whole.
 */
export const GRID_MENU: MenuStyle = {
    keys: ['info', 'equip', 'item', 'skill', ...LATER_KEYS, 'tipbox', 'shortcut', 'attendance', 'agency', 'repute'],
    picturesOf: (key) => pressable(`menu_icon/bt_${GRID_NAMES[key] ?? key}`),
    toolbar: { open: named('menu_icon/bt_menu'), close: named('menu_icon/bt_menu_close') },
    background: 'menu_icon/bg_menu.tga',
    itemLight: pressable('menu_icon/bt_item_new'),
};
