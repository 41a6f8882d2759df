/*
 * Builds the markup of the storage window and of its sub-windows as plain strings. The position of
 * a tab in `STORAGE_TABS` numbers its button, its filter button and its strip picture, so all
 * three follow that one list. The windows later find their parts by the ids and classes written
 * here.
 */
import { STORAGE_TABS } from './storageTabs';

/** The parts that only some layouts of the storage window have. */
export interface StorageFeatures {
    readonly hasFilters?: boolean;
    readonly hasSearch?: boolean;
    readonly hasOrderBy?: boolean;
}

/**
 * Tab numbers start at 0 and the pictures at 1: tab 0 has `tab_itm_ex_01.bmp`, and tab 6 has
 * `tab_itm_ex_07.bmp`.
 */
export const getStripPicture = (tab: number): string => `basic_interface/tab_itm_ex_0${tab + 1}.bmp`;

const LIST = '<div class="content ui-scroll" data-background="basic_interface/itemwin_mid.bmp"></div>';

/**
 * The values are the words that `sortEntries` compares. `BASE` stands first and is thus selected
 * at the start, like the window's initial `order`.
 */
const ORDER_BY = `
    <select class="storage-order-by" aria-label="Order">
        <option value="BASE">Base</option>
        <option value="UPGRADE">Upgrade</option>
        <option value="DOWNGRADE">Downgrade</option>
    </select>`;

const SEARCH = `
    <input id="storage-search-input" type="text" aria-label="Search" enterkeyhint="search" autocomplete="off">
    <ui-button class="search-button" bg="bt_search_normal.bmp" hover="bt_search_over.bmp" down="bt_search_press.bmp">
    </ui-button>`;

function renderFilters(): string {
    return STORAGE_TABS.map(({ filterClass, title, word }, tab) => {
        // Picture 2 is the button at rest, and picture 1 serves both while it is pressed and while
        // its sub-window is open.
        const [off, on] = [2, 1].map((state) => `basic_interface/${word}-${state}.bmp`);
        return `<button class="${filterClass}" data-tab-id="${tab}" data-title="${title}"
            data-background="${off}" data-down="${on}" data-active="${on}">${title}</button>`;
    }).join('');
}

export function renderStorage({ hasFilters, hasSearch, hasOrderBy }: StorageFeatures): string {
    const tabs = STORAGE_TABS.map(({ tabClass, title }) => `<button class="${tabClass}">${title}</button>`);
    const strips = STORAGE_TABS.map((_, tab) => getStripPicture(tab));
    // Filters or the choice of order, but not search, give the footer a second line and the
    // picture `btnbar_mid3` in place of `btnbar_mid2`. This stays a string because `choices &&
    // ...` is printed into the markup, where a boolean would appear as the word "false".
    const choices = (hasFilters ? renderFilters() : '') + (hasOrderBy ? ORDER_BY : '');
    return `
        <div id="Storage" class="ui-window">
            <ui-titlebar msg="169" buttons="">Storage</ui-titlebar>
            <div class="panel">
                <div class="tabs ui-tabs" data-preload="${strips.join(';')}">${tabs.join('')}</div>
                ${LIST}
            </div>
            <ui-footer bg="basic_interface/btnbar_mid${choices ? 3 : 2}.bmp">
                ${choices && `<div class="line filters">${choices}</div>`}
                <div class="line">
                    ${choices && '<span class="icon-count" data-background="inventory/icon_num.bmp"></span>'}
                    <span><span class="current">0</span>/<span class="limit">0</span></span>
                    ${hasSearch ? SEARCH : '<span class="ui-spacer"></span>'}
                    <ui-button class="close" picture="btn_close" data-close>close</ui-button>
                </div>
                <ui-grip></ui-grip>
            </ui-footer>
        </div>`;
}

/**
 * The name becomes the element's id, so it must differ for each open sub-window, as in
 * `StorageFilter_2`.
 */
export const renderStorageFilter = (name: string): string => `
    <div id="${name}" class="ui-window">
        <ui-titlebar buttons="close">Item Filter</ui-titlebar>
        ${LIST}
        <ui-footer><ui-grip></ui-grip></ui-footer>
    </div>`;
