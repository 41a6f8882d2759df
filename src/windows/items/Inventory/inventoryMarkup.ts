/** The options of one layout of the inventory. */
export interface InventoryOptions {
    readonly name: string;
    /** The window's first height: in rows where the player can change it, and otherwise in pixels. */
    readonly defaultHeight: number;
    readonly resizableHeight?: boolean;
    /** Whether the tabs are one picture. */
    readonly tabSprite?: boolean;
    /** Whether there are a fourth tab, and the locks and switches of the footer. */
    readonly favoriteTab?: boolean;
    readonly equipSwitch?: boolean;
    readonly enchantGrade?: boolean;
    readonly inventoryExpansion?: boolean;
    /** Whether used equipment goes to an open refining or enchanting window. */
    readonly refineEnchant?: boolean;
    /** Whether the window takes items from the mouse, and not only from a finger. */
    readonly hostDropPreventDefault?: boolean;
    readonly tabDropPreventDefault?: boolean;
}

const TABS = [
    ['item', 1465, 'Item'],
    ['equip', 2050, 'Gear'],
    ['etc', 1471, 'Etc'],
    ['fav', 2051, 'Fav'],
] as const;

const pictures = (normal: string, hover: string, down: string) =>
    `data-background="inventory/${normal}.bmp" data-hover="inventory/${hover}.bmp" data-down="inventory/${down}.bmp"`;

/** A control of the footer with the caption that shows while the pointer is over it. */
const control = (name: string, message: number, content: string) =>
    `<div class="control ${name}">${content}<span class="name" data-text="${message}"></span></div>`;

const COUNTS = '<span class="ncnt"></span><span class="mcnt"></span>';
const EXPANSION = '<button class="item_expansion" data-sign="+" data-background="inventory/icon_num.bmp"></button>';
const LOCK_ON = pictures('bt_itemdeal_lock_on', 'bt_itemdeal_lock_on_over', 'bt_itemdeal_lock_on_press');
const LOCK_OFF = pictures('bt_itemdeal_lock_off', 'bt_itemdeal_lock_over', 'bt_itemdeal_lock_press');
const SORT = pictures('bt_sort', 'bt_sort_over', 'bt_sort_press');

const SWITCHES = [
    control('droplock', 2843, '<button class="item_drop_lock" data-sign="L"></button>'),
    control('compare', 2842, '<button class="item_compare" data-sign="="></button>'),
    control('deallock_on', 2952, `<button class="deal_lock" data-sign="On" ${LOCK_ON}></button>`),
    control('deallock_off', 2952, `<button class="deal_lock" data-sign="Off" ${LOCK_OFF}></button>`),
    control('sort', 3007, `<button data-sign="Sort" ${SORT}></button>`),
].join('');

const LOCK_OVERLAY = `
    <div class="lockoverlay" hidden></div>
    <div class="lockoverlaymsg" data-background="inventory/popup_itemdeal_lock.bmp" hidden>
        <span data-text="2951"></span>
        <button class="lockoverlayclose" data-sign="×" data-background="inventory/bt_close.bmp"></button>
    </div>`;

function renderTabs({ favoriteTab, tabSprite }: InventoryOptions): string {
    const buttons = TABS.slice(0, favoriteTab ? 4 : 3).map(
        ([name, message, text]) => `<button class="${name}" data-tab="${name}" data-text="${message}">${text}</button>`,
    );
    const look = tabSprite ? 'class="tabs ui-tabs"' : 'class="tabs" data-background="basic_interface/btnbar_mid2.bmp"';
    return `<div ${look}>${buttons.join('')}</div>`;
}

function renderFooter({ favoriteTab, inventoryExpansion }: InventoryOptions): string {
    if (!favoriteTab) return '<span>Num: <span class="ncnt"></span>/<span class="mcnt"></span></span>';
    return control('expand', 3560, (inventoryExpansion ? EXPANSION : '') + COUNTS) + SWITCHES;
}

export const renderInventory = (options: InventoryOptions): string => `
    <div id="${options.name}" class="ui-window ${options.tabSprite ? 'classic' : ''}">
        <ui-titlebar msg="106" buttons="base mini close">Inventory</ui-titlebar>
        <div class="panel">
            <div class="middle">
                ${renderTabs(options)}
                <div class="container">
                    <div class="scroll-host ui-scroll">
                        <div class="content" data-background="basic_interface/itemwin_mid.bmp"></div>
                    </div>
                    ${options.favoriteTab ? LOCK_OVERLAY : ''}
                </div>
            </div>
            <ui-footer>${renderFooter(options)}<ui-grip></ui-grip></ui-footer>
        </div>
    </div>`;
