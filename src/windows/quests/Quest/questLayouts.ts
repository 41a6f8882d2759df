// The looks of the two layouts of the quest list.
import { shorten } from '../../../core/text/formatText';
import { isCoolingDown, type QuestEntry, questLog } from '../../../player/quests/questLog';
import { applyDataAttributes } from '../../../ui/elements/applyDataAttributes';
import { createElement } from '../../../ui/kit/createElement';
import { showPicture } from '../../../ui/kit/showPicture';

/**
 * The limit for titles in both layouts and for summaries in the renewed one.
 */
const LONGEST_TEXT = 30;

/**
 * What the list window needs to know about a layout. Names returned by listsOf must also occur in
 * tabs, because a list element is created for each tab and looked up by that name.
 */
export interface QuestLayout {
    readonly tabs: readonly string[];
    /** The selector of the element whose picture shows the tabs. */
    readonly strip: string;
    /**
     * Tabs count from 0, while the names of the pictures count from 1.
     */
    stripPicture(tab: number): string;
    render(tabs: string, lists: string): string;
    /** The lists in which a quest has a line. */
    listsOf(quest: QuestEntry): string[];
    /**
     * The line must carry the quest's id in data-quest, by which the window finds it again. Its
     * buttons are recognised by the classes "activate" and "track".
     */
    createLine(quest: QuestEntry, list: string): HTMLElement;
}

function createPlainLine({ questID, title }: QuestEntry, iconName: string): HTMLElement {
    const line = createElement('div', 'quest-item');
    line.dataset.quest = String(questID);
    showPicture(line.appendChild(createElement('div', 'icon')), iconName);
    line.append(createElement('div', 'title', shorten(title, LONGEST_TEXT)));
    return line;
}

function createLineButton(className: string, label: string, picture: string): HTMLElement {
    const button = createElement('button', { className, label });
    showPicture(button, `renew_questui/${picture}.bmp`);
    return button;
}

/**
 * Any value other than 1 is inactive.
 */
const stateOf = ({ active }: QuestEntry) => (active === 1 ? 'active' : 'inactive');

export const RENEWED_LAYOUT: QuestLayout = {
    tabs: ['active', 'feature', 'inactive', 'cooldown'],
    strip: '.ui-window',
    // Tab 0 gives bg_quest1.bmp and tab 3 gives bg_quest4.bmp.
    stripPicture: (tab) => `renew_questui/bg_quest${tab + 1}.bmp`,
    render: (tabs, lists) => `<div id="Quest" class="ui-window renewed">
        <div class="titlebar">Quest Information</div>
        <div class="panel">${tabs}${lists}</div>
        <div class="bottom">
            <span class="show-tracker"><span class="box"></span> Show Quest</span>
            <ui-button class="ui-textbutton" bg="basic_interface/btn_close.bmp" data-close>Close</ui-button>
        </div>
    </div>`,
    // The cooldown is tested first and wins over the active state, so a quest has one line in this
    // layout.
    listsOf: (quest) => [isCoolingDown(quest) ? 'cooldown' : stateOf(quest)],
    createLine(quest, list) {
        const line = createPlainLine(quest, `renew_questui/${quest.icon}`);
        line.dataset.background = 'renew_questui/bg_questlist.bmp';
        line.dataset.hover = 'renew_questui/bg_questlist_check.bmp';
        // Has to come after the two assignments above, since it works from the data attributes of
        // the line.
        applyDataAttributes(line);
        line.append(createElement('div', 'summary', shorten(quest.summary, LONGEST_TEXT)));
        // Inactive quests get one button, active ones two, and those cooling down none. Activate
        // and Deactivate share the class "activate", because the request flips whatever state the
        // quest has.
        if (list === 'inactive') line.append(createLineButton('activate', 'Activate', 'bt_lock'));
        if (list !== 'active') return line;
        line.append(
            createLineButton('track', 'Track', questLog.isTracked(quest) ? 'bt_check_on' : 'bt_check_off'),
            createLineButton('activate', 'Deactivate', 'bt_lock_open'),
        );
        return line;
    },
};

export const CLASSIC_LAYOUT: QuestLayout = {
    tabs: ['active', 'inactive', 'all'],
    strip: '.ui-tabs',
    stripPicture: (tab) => `basic_interface/tab_que_0${tab + 1}.bmp`,
    render: (tabs, lists) => `<div id="QuestV1" class="ui-window classic">
        <ui-titlebar msg="1317">Quest</ui-titlebar>
        <div class="panel">${tabs}${lists}</div>
        <ui-footer>
            <span class="ui-spacer"></span>
            <ui-button class="view" picture="btn_view">View</ui-button>
            <ui-button picture="btn_close" data-close>Close</ui-button>
        </ui-footer>
    </div>`,
    // Each quest has two lines here, one by its state and one under "all", so an update has to
    // replace both.
    listsOf: (quest) => [stateOf(quest), 'all'],
    // An icon such as ico_a.bmp is replaced by SG_FEEL.bmp. Other icons are taken from the item
    // pictures under their own name.
    createLine: (quest) => createPlainLine(quest, `item/${quest.icon.startsWith('ico_') ? 'SG_FEEL.bmp' : quest.icon}`),
};
