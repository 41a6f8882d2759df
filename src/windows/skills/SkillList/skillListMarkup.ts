/**
 * Builds the markup of both skill windows from shared pieces. The window classes look their
 * elements up by the class names used here, so a name can only be changed in both places together.
 */
const TAB_LABELS = ['1st', '2nd', '3rd', '4th', 'Etc'];
const TABLE = '<table class="skills"></table>';

const footer = (buttons = '') => `
    <ui-footer>
        <span>Skill Points: <span class="skpoints_count">0</span></span>
        <span class="ui-spacer"></span>
        ${buttons}
        <ui-grip></ui-grip>
    </ui-footer>`;

/**
 * Buttons and panes come from the same labels in the same order, so one index selects the matching
 * button and pane. The list and the tree both use this, which lets `SkillTabs` keep them on the
 * same tab.
 */
const tabbed = (area: string, label: string, content: string) => `
    <div class="${area}">
        <div class="tabs">${TAB_LABELS.map((text) => `<button class="${label}">${text}</button>`).join('')}</div>
        ${TAB_LABELS.map(() => `<div class="tab-content ui-scroll">${content}</div>`).join('')}
    </div>`;

export const PLAIN_LIST_MARKUP = `
<div class="SkillList ui-window">
    <ui-titlebar>Skill List</ui-titlebar>
    <div class="content ui-scroll">${TABLE}</div>
    ${footer()}
</div>`;

/**
 * The tree's panes start empty because `SkillGrid` fills them with rows of cells.
 */
export const SKILL_TREE_MARKUP = `
<div id="SkillListV2" class="border ui-window">
    <ui-titlebar msg="283" buttons="base mini close">Skill Tree
        <label data-no-drag><input type="checkbox" class="view_skill_info"><span>view skill info</span></label>
    </ui-titlebar>
    ${tabbed('content', 'tab-label-mini', TABLE)}
    ${tabbed('contentbig', 'tab-label', '')}
    ${footer(`
        <ui-button class="apply" picture="btn_apply">Apply</ui-button>
        <ui-button class="reset" picture="btn_reset">Reset</ui-button>`)}
</div>`;
