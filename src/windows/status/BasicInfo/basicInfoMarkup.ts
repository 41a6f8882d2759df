/*
 * Builds the HTML of the basic information window from a layout's options. The large view, the
 * small view and the menu are all in the markup at once, and the window later shows or hides parts
 * of it by classes and `hidden`. The class names and ids made here are the contract with
 * `createBasicInfoWindow`, which finds its elements by them, so a name must change in both places.
 * Figures start empty or at 0 and are filled in when the window is shown.
 */
import { character } from '../../../player/status/character';
import { listMeans, type Means } from '../../../player/status/listMeans';
import { MENU_ENTRIES, type MenuKey } from './MENU_ENTRIES';
import type { ButtonPictures, MenuStyle } from './menuStyles';

/** The differences between the layouts of the basic information window, apart from their styles. */
export interface BasicInfoOptions {
    /** The layout's name. It is also the id of its root element and the key of its preferences. */
    readonly name: string;
    readonly title?: string;
    /**
     * Used in large mode, and also in small mode if there is no `miniBackground`.
     */
    readonly background: string;
    /** The picture for the small mode, which then has no menu. */
    readonly miniBackground?: string;
    readonly menu: MenuStyle;
    /** Whether the small mode has a corner that shows and hides the menu. */
    readonly hasViewToggle?: boolean;
    readonly hasApBar?: boolean;
    /** Whether the window begins in small mode; true by default. */
    readonly reduceDefault?: boolean;
    /**
     * Whether a double click on the top bar switches between large and small mode, as its right
     * button does.
     */
    readonly topbarDblClick?: boolean;
    /** The event that triggers the menu's controls; "mousedown" by default. */
    readonly buttonsEvent?: 'mousedown' | 'click';
    /** Whether "info" opens the status window. If false, it opens the equipment. */
    readonly infoOpensWinStats?: boolean;
    /** The width of a gauge's middle piece in pixels for each percent; 1.27 by default. */
    readonly barScale?: number;
}

/**
 * The order matters: `paintBar` pairs these names by position with the three `div` elements of a
 * gauge.
 */
export const GAUGE_PIECES = ['left', 'mid', 'right'] as const;

/**
 * For example, "red" and "mid" give `basic_interface/gzered_mid.bmp`.
 */
export const getGaugePicture = (color: string, piece: string): string => `basic_interface/gze${color}_${piece}.bmp`;

/**
 * Without a hover picture the attribute is left out entirely, so that no picture called
 * "undefined" is named.
 */
const pictures = ([normal, hover, down]: ButtonPictures) =>
    `data-background="${normal}" data-down="${down}" ${hover ? `data-hover="${hover}"` : ''}`;
/**
 * The same class may occur in both views, and `write` fills every element that has it.
 * `value('hp')` gives the class `hp_value`.
 */
const value = (kind: string, text = '') => `<span class="${kind}_value">${text}</span>`;
/**
 * The current value and the maximum, as `hp_value` and `hp_max_value`.
 */
const points = (kind: string) => `${value(kind)} / ${value(`${kind}_max`)}`;

const renderTitleButton = (side: string, picture: string) => `
    <button class="${side} ui-titlebutton" tabindex="-1" aria-label="${picture}" data-no-drag
        data-background="basic_interface/sys_${picture}_off.bmp" data-hover="basic_interface/sys_${picture}_on.bmp">
    </button>`;

/**
 * The three pieces must stay the only `div` children of the bar, in this order, because `paintBar`
 * selects them with `.hp_bar > div`. The text is a `span` and so is not taken for a piece.
 */
const renderGauge = (kind: string) => `
    <div class="gauge-row ${kind}_row">
        <div class="gauge-title">${kind.toUpperCase()}</div>
        <div class="gauge ${kind}_bar">
            <div class="${kind}_bar_left"></div>
            <div class="${kind}_bar_middle"></div>
            <div class="${kind}_bar_right"></div>
            <span class="gauge-text">${points(kind)}</span>
        </div>
        <div class="percent ${kind}_perc"></div>
    </div>`;

/**
 * The outer class is the bare key, which `drawMeans` uses to colour the whole line and to give it
 * a tooltip.
 */
const renderMeans = ({ key, label, max }: Means) => {
    // Only means with a maximum get a total. The test is for undefined, so a maximum of 0 still
    // has its place.
    const limit = max === undefined ? '' : ` / <span class="${key}_total">0</span>`;
    return `<span class="${key}">${label} : ${value(key, '0')}${limit}</span>`;
};

const renderLarge = ({ title = 'Basic Information', hasApBar }: BasicInfoOptions) => `
    <div class="large">
        <div class="title" data-text="238">${title}</div>
        <div class="name">${value('name')}</div>
        <div class="job">${value('job')}</div>
        ${(hasApBar ? ['hp', 'sp', 'ap'] : ['hp', 'sp']).map(renderGauge).join('')}
        <div class="blvl">Base Lv. ${value('blvl')}</div>
        <div class="bexp"><div></div></div>
        <div class="jlvl">Job Lv. ${value('jlvl')}</div>
        <div class="jexp"><div></div></div>
        <div class="extra">
            ${listMeans(character.figures).map(renderMeans).join(' ')}
        </div>
    </div>`;

/**
 * With an AP gauge the text needs four lines, and the experience moves from the second line to the
 * third. This view alone has a `bexp_value`; the large view shows experience as bars.
 */
function renderSmall({ hasApBar, hasViewToggle }: BasicInfoOptions): string {
    const levels = `Lv.${value('blvl')} / ${value('job')} / Lv.${value('jlvl')}`;
    const lines = hasApBar
        ? `<div class="line2">${levels}</div>
           <div class="line3"><span class="column">HP. ${points('hp')}</span>| Exp. ${value('bexp')}</div>
           <div class="line4"><span class="column">SP. ${points('sp')}</span>| AP. ${points('ap')}</div>`
        : `<div class="line2">${levels} / Exp. ${value('bexp')}</div>
           <div class="line3">HP. ${points('hp')} | SP. ${points('sp')}</div>`;
    const toggle = `<button class="toggle_btns view" aria-label="Menu" data-no-drag
        data-preload="basic_interface/viewon.bmp;basic_interface/viewoff.bmp"></button>`;
    return `<div class="small"><div class="line1">${value('name')}</div>${lines}${hasViewToggle ? toggle : ''}</div>`;
}

/**
 * The key becomes the button's id, and a click passes that id to `openMenuTarget`.
 */
function renderEntry({ picturesOf, toolbar, itemLight }: MenuStyle, key: MenuKey): string {
    const { label } = MENU_ENTRIES[key];
    // The mark for a new item starts hidden, and exists only in layouts whose style has pictures
    // for it.
    const light = key === 'item' && itemLight ? `<span class="btn_overlay" hidden ${pictures(itemLight)}></span>` : '';
    return `<button id="${key}" class="event_add_cursor" aria-label="${label}" tabindex="-1" data-no-drag
        ${pictures(picturesOf(key))}>${light}${toolbar ? `<span class="name">${label}</span>` : ''}</button>`;
}

/**
 * The toolbar's names become `btn_open` and `btn_close`. Both carry `toggle_btns`, so either one
 * switches the menu, and `drawMode` shows one of them at a time.
 */
function renderMenu(menu: MenuStyle): string {
    const bars = Object.entries(menu.toolbar ?? {}).map(
        ([action, bar]) => `<button id="btn_${action}" class="btn_${action} bt_menu toggle_btns" aria-label="Menu"
            tabindex="-1" data-no-drag ${pictures(bar)}></button>`,
    );
    const entries = menu.keys.map((key) => renderEntry(menu, key));
    const background = menu.background ? `data-background="${menu.background}"` : '';
    return `${bars.join('')}<div class="buttons" ${background}>${entries.join('')}</div>`;
}

export function renderBasicInfo(options: BasicInfoOptions): string {
    // Two colours with three pieces each make six pictures to preload, so that a gauge can change
    // its colour without waiting for them.
    const gauges = ['red', 'blue'].flatMap((color) => GAUGE_PIECES.map((piece) => getGaugePicture(color, piece)));
    return `
        <div id="${options.name}" class="basic-info large" data-preload="${gauges.join(';')}">
            <div class="topbar">${renderTitleButton('left', 'base')}${renderTitleButton('right', 'mini')}</div>
            ${renderLarge(options)}${renderSmall(options)}${renderMenu(options.menu)}
        </div>`;
}
