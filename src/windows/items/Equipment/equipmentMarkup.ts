/*
 * Produces the HTML of the equipment window for a given set of options. `renderEquipment` joins
 * the title bar, tabs, pages and footer, and leaves out what a layout lacks. The ids and classes
 * written here are what the window's code later looks up, so both sides must change together.
 * Attributes such as `data-background` and `data-text` carry picture paths and message numbers for
 * code elsewhere to apply.
 */
import { renderSlotPage } from '../SlotTable/slotPages';

/** The options of one layout of the equipment window. */
export interface EquipmentOptions {
    /**
     * Also becomes the id of the window's root element, so it must differ between layouts.
     */
    readonly name: string;
    /** Whether there are tabs, with a figure dressed for each. Otherwise, one page shows the player as on the map. */
    readonly entityRender?: boolean;
    /**
     * Handed to the slot table as `showsGrade`; the markup here doesn't depend on it.
     */
    readonly enchantGrade?: boolean;
    /**
     * Selects the footer with the buttons for switching and for taking everything off, instead of
     * the one with the status button.
     */
    readonly switchEquip?: boolean;
    readonly titles?: boolean;
    /**
     * Adds the costume box to the switch footer, so it has no effect on the markup without
     * `switchEquip`.
     */
    readonly costumeConfig?: boolean;
    readonly damageSkin?: boolean;
    /** Whether the status window hangs below at first; true unless given. */
    readonly statsDefault?: boolean;
}

/**
 * Each entry holds the id of a page, a message number and an English text. The order matters,
 * because `renderTabs` cuts the list from its end.
 */
const TABS = [
    ['general', 3158, 'General'],
    ['costume', 3159, 'Costume'],
    ['title', 3160, 'Title'],
    ['damageskin', 3990, 'Damage Font'],
] as const;

/**
 * Each entry holds a message number, the name of a motion and the caption of a look. The position
 * in the list is the number that is saved, so reordering would change the meaning of saved
 * choices.
 */
const DAMAGE_COLUMNS = [
    [3994, 'Default', 'Default'],
    [3993, 'Left', 'Color'],
    [3992, 'Top', 'Han'],
    [3991, 'Right', 'Hidden'],
] as const;

/**
 * Builds a picture button whose sign serves as its label, tooltip and `data-sign`. The hover
 * picture is left out if none is given.
 */
const button = (name: string, sign: string, picture: string, hover?: string) =>
    `<button class="${name}" aria-label="${sign}" title="${sign}" data-sign="${sign}"
        data-background="basic_interface/${picture}.bmp"
        ${hover ? `data-hover="basic_interface/${hover}.bmp"` : ''}></button>`;

const OVER_THE_FIGURE = `<div class="ammo"></div>
    ${button('cartitems', 'Cart', 'btn_items_off', 'btn_items_on')}${button('removeOption', 'Off', 'btn_off')}`;
const SHOW_EQUIP = '<button class="show_equip"></button><span data-text="1362">Show Equip</span>';
const SHOW_COSTUME = '<button class="show_costume"></button><span data-text="4103">Show Costume</span>';
const SPACER = '<span class="ui-spacer"></span>';

const STATUS_FOOTER = `
    <div class="footer" id="equipment_footer"><div class="controls">
        <button class="view_status" data-sign="▾"></button><span data-text="105">Status</span>${SPACER}${SHOW_EQUIP}
    </div></div>`;

const renderSwitchFooter = ({ costumeConfig }: EquipmentOptions) => `
    <div class="footer" id="equipment_footer" data-background="basic_interface/equipwin_bg2.bmp"><div class="controls">
        ${SHOW_EQUIP}${costumeConfig ? SHOW_COSTUME : ''}${SPACER}
        ${button('switch_equip', 'Switch', 'btn_e_change_a', 'btn_e_change_b')}
        ${button('remove_equip', 'All off', 'btn_e_off_a', 'btn_e_off_b')}
    </div></div>`;

/**
 * Builds one column for each entry, with a motion box above a look button. The position goes into
 * the sample's file name, from `icon_damage00.bmp` to `icon_damage03.bmp`.
 */
function renderDamagePage(): string {
    const columns = DAMAGE_COLUMNS.map(
        ([message, motion, caption], n) => `
            <div class="column">
                <div class="motion">
                    <button class="motion-check" data-motion="${n}"></button><span data-text="${message}">${motion}</span>
                </div>
                <button class="skin-option" data-skin="${n}" data-background="showdamage/btn_damage.bmp"
                    data-hover="showdamage/btn_damage_press.bmp" data-down="showdamage/btn_damage_pick.bmp"
                    data-active="showdamage/btn_damage_pick.bmp">
                    <span class="sample" data-background="showdamage/icon_damage0${n}.bmp"></span>${caption}
                </button>
            </div>`,
    );
    return `<div id="damageskin" class="content" data-background="showdamage/bg_damage.bmp">
        <div class="columns">${columns.join('')}</div></div>`;
}

function renderTabs({ damageSkin }: EquipmentOptions): string {
    // The damage tab is the fourth and last, so taking 3 entries drops just that one and its
    // missing page gets no link.
    const links = TABS.slice(0, damageSkin ? 4 : 3).map(
        ([id, message, text]) =>
            `<div><a class="tab" href="#${id}" tabindex="-1" data-text="${message}">${text}</a></div>`,
    );
    return `<div id="tabs">${links.join('')}</div>`;
}

/**
 * The title page is written even without titles, because its tab is there too; it then stays
 * empty.
 */
const renderLaterPages = ({ titles, damageSkin }: EquipmentOptions) => `
    ${renderSlotPage('costume', { id: 'costume', background: 'basic_interface/equipwin_special.bmp' })}
    <div id="title" class="content">${titles ? '<div id="title_list" class="title-list ui-scroll"></div>' : ''}</div>
    ${damageSkin ? renderDamagePage() : ''}`;

export function renderEquipment(options: EquipmentOptions): string {
    // The default is repeated here, so the markup has tabs even if the caller leaves the option
    // out.
    const { name, entityRender = true, switchEquip } = options;
    const general = { id: 'general', background: 'basic_interface/equipwin_bg.bmp', middle: OVER_THE_FIGURE };
    return `
        <div id="${name}" class="ui-window" data-preload="basic_interface/item_invert.bmp">
            <ui-titlebar msg="104" buttons="base mini close">Equipment</ui-titlebar>
            <div class="panel">
                ${entityRender ? renderTabs(options) : ''}
                ${renderSlotPage('general', general)}
                ${entityRender ? renderLaterPages(options) : ''}
                ${switchEquip ? renderSwitchFooter(options) : STATUS_FOOTER}
            </div>
        </div>`;
}
