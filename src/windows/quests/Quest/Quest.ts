/*
 * Draws the window that lists the player's quests in tabs, in a classic and a renewed layout that
 * share one class. The layout object supplies the markup, the tab names and the lines, while the
 * class wires clicks and keeps the lists in step with the quest log. Changes arrive through
 * questLog.onChange and end in new or replaced lines. Clicks go the other way, to the server, to
 * the log or to the details pane that belongs to the same layout. The tabs must exist before the
 * first drawing, because lines are not added without them.
 */
import { spans } from '../../../core/state/spans';
import { PACKET } from '../../../network/packets/PACKET';
import { sendRequest } from '../../../network/sendRequest';
import { type QuestChange, type QuestEntry, questLog } from '../../../player/quests/questLog';
import { Frame } from '../../../ui/kit/Frame';
import { Tabs } from '../../../ui/kit/Tabs';
import { TickBox } from '../../../ui/kit/TickBox';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { UIManager } from '../../../ui/window/UIManager';
import { UIVersionSelector } from '../../../ui/window/UIVersionSelector';
import styles from './Quest.css?raw';
import phoneStyles from './Quest.phone.css?raw';
import { QuestHelper, QuestHelperV1, type QuestHelperWindow } from './QuestHelper';
import { QuestWindow } from './QuestWindow';
import { CLASSIC_LAYOUT, type QuestLayout, RENEWED_LAYOUT } from './questLayouts';

/** The distance from the left edge of the list to that of the window with a quest's details, in pixels. */
const PANE_OFFSET = 382;

/** Asks the server to switch a quest on or off. Its line stays in its place until the answer comes. */
function requestSwitch({ questID, active }: QuestEntry): void {
    // Any value of active other than 1 counts as off, so 1 asks for 0 and everything else asks for
    // 1. The entry itself is left unchanged here.
    sendRequest(PACKET.CZ.ACTIVE_QUEST, { questID, active: active === 1 ? 0 : 1 });
}

class QuestListWindow extends GUIComponent {
    /**
     * Besides the position, the record carries showwindow, which is the player's choice for the
     * tracker and not the state of this list.
     */
    readonly frame = new Frame(this, { defaults: { x: 200, y: 200, show: false, showwindow: true }, escape: true });

    private readonly renewLayout: boolean;
    private tabs: Tabs | undefined;
    /**
     * The index of the tab shown last. It tells a real change of tab from a repeated choice of the
     * same one, which must not empty the details.
     */
    private shownTab = 0;
    /** The quest that the View button of the classic layout opens. */
    private selected: QuestEntry | undefined;

    constructor(name: string, renewLayout: boolean) {
        super(name, styles, { sheet: phoneStyles });
        this.renewLayout = renewLayout;
    }

    /**
     * Buttons and lists come from the same array in the same order, so the button at index 1
     * belongs to the list at index 1. The data-list names are what the line methods search for
     * later.
     */
    override render(): string {
        const { tabs, render } = this.layout;
        const buttons = tabs.map((tab) => `<button data-tab="${tab}">${tab}</button>`);
        const lists = tabs.map((tab) => `<div class="quest-list ui-scroll" data-list="${tab}"></div>`);
        return render(`<div class="ui-tabs">${buttons.join('')}</div>`, lists.join(''));
    }

    override init(): void {
        this.tabs = new Tabs(this.queryAll('.ui-tabs button'), {
            panes: this.queryAll('.quest-list'),
            strip: { element: this.query(this.layout.strip), picture: this.layout.stripPicture },
            onSelect: (tab) => {
                if (tab !== this.shownTab) this.pane.clearQuestDesc();
                this.shownTab = tab;
            },
        });
        // The tracker's tick box and the View button each exist in just one of the two layouts, so
        // the wiring has to branch.
        if (this.renewLayout) this.wireTrackerSwitch();
        else this.query('.view').addEventListener('click', () => this.selected && this.open(this.selected));
        // Draws what the log already holds, since the listener below reports later changes. It has
        // to follow the creation of the tabs, or addQuestToUI would return without adding a line.
        this.redraw();
        questLog.onChange((change) => this.follow(change));
        spans.stay.onEnd(() => this.close());
    }

    override initOnPhone(): void {
        if (matchMedia('(pointer: coarse)').matches) {
            // Its place leaves room for a quest's details, so that it needn't move when they open and close.
            this.placeRule = {
                // Upright screens centre the list: a width of 400 and a window of 300 give a left
                // of 50. Wide screens put it at the left edge.
                at: ({ width, height }, own) => ({ left: height > width ? (width - own.width) / 2 : 0, top: 0 }),
            };
        }
        // Each layout has its own pane, so each list sets the rule on its own partner.
        this.pane.placeRule = { partner: () => this, sides: ['right', 'left', 'below'] };
    }

    /**
     * The renewed list restores the tracker here. The classic one drops the selection and returns
     * to its first tab.
     */
    override onAppend(): void {
        if (this.renewLayout) {
            this.showTracker();
            return;
        }
        this.select();
        this.showFirstTab();
    }

    toggle(): void {
        this.frame.toggle();
    }

    /** Shows the tracker on the map, whether the list is open or not. */
    showTracker(): void {
        // The classic layout has no switch for the tracker and must leave it as it is.
        if (!this.renewLayout) return;
        if (this.frame.record.showwindow) QuestWindow.show();
        else QuestWindow.hide();
    }

    private close(): void {
        this.showFirstTab();
        // A pane that was not loaded yet has no fields to empty, so it is skipped.
        if (this.pane.__loaded) this.pane.clean();
        this.hide();
    }

    private get layout(): QuestLayout {
        return this.renewLayout ? RENEWED_LAYOUT : CLASSIC_LAYOUT;
    }

    private get pane(): QuestHelperWindow {
        return this.renewLayout ? QuestHelper : QuestHelperV1;
    }

    /**
     * The index is reset before the tabs are, so that a report of tab 0 from them counts as no
     * change and doesn't touch the details pane.
     */
    private showFirstTab(): void {
        this.shownTab = 0;
        if (this.tabs) this.tabs.selected = 0;
    }

    /**
     * Updates the list after a change. A new quest is added at the end. The list doesn't show how many monsters were
     * hunted.
     */
    private follow(change: QuestChange): void {
        // Changes of other kinds are ignored.
        if (change.kind === 'listed') this.redraw();
        else if (change.kind === 'added') this.addQuestToUI(change.quest);
        else if (change.kind === 'tracked') this.replaceLines(change.quest);
    }

    private redraw(): void {
        // The old lines are thrown away, and the highlight goes with them, so the selection has to
        // go too.
        this.selected = undefined;
        for (const list of this.queryAll('.quest-list')) list.replaceChildren();
        for (const quest of questLog.list()) this.addQuestToUI(quest);
    }

    /**
     * Swaps the line in place, so that the order of the list is kept. Lists without a line for
     * this quest are skipped.
     */
    private replaceLines(quest: QuestEntry): void {
        for (const list of this.layout.tabs) {
            const [line] = this.queryAll(`[data-list="${list}"] [data-quest="${quest.questID}"]`);
            line?.replaceWith(this.createLine(quest, list));
        }
    }

    private addQuestToUI(quest: QuestEntry): void {
        if (!this.tabs) return;
        for (const list of this.layout.listsOf(quest)) {
            this.query(`[data-list="${list}"]`).append(this.createLine(quest, list));
        }
    }

    private createLine(quest: QuestEntry, list: string): HTMLElement {
        const line = this.layout.createLine(quest, list);
        // One listener serves the line and its buttons. In the renewed layout the class of the
        // clicked element decides, and a click elsewhere on the line opens the details. In the
        // classic layout a click just selects.
        line.addEventListener('click', ({ target }) => {
            const { classList } = target as Element;
            if (!this.renewLayout) this.select(quest, line);
            else if (classList.contains('activate')) requestSwitch(quest);
            else if (classList.contains('track')) questLog.toggleTracked(quest);
            else this.open(quest);
        });
        // A right click switches a quest in the classic lists "active" and "inactive". The renewed
        // layout has buttons for this, and lines under "all" don't react to it.
        if (this.renewLayout || list === 'all') return line;
        line.addEventListener('contextmenu', (event) => {
            event.preventDefault();
            requestSwitch(quest);
        });
        return line;
    }

    /**
     * Without arguments no line matches, so the call clears both the selection and the highlight.
     */
    private select(quest?: QuestEntry, line?: HTMLElement): void {
        this.selected = quest;
        for (const other of this.queryAll('.quest-item')) other.classList.toggle('selected', other === line);
    }

    private open(quest: QuestEntry): void {
        const { pane, frame } = this;
        // The record is saved before its x and y are read below. A list at x 200 puts the pane at
        // 582, on the same height.
        frame.save();
        pane.setQuestInfo(quest);
        pane.ui?.css({ left: frame.record.x + PANE_OFFSET, top: frame.record.y });
        pane.show();
    }

    private wireTrackerSwitch(): void {
        new TickBox(this.query('.show-tracker .box'), {
            checked: this.frame.record.showwindow,
            label: this.query('.show-tracker'),
            pictures: ['renew_questui/checkbox_off.bmp', 'renew_questui/checkbox_on.bmp'],
            // The record must change first, because showTracker reads the choice from it.
            onChange: (isOn) => {
                this.frame.record.showwindow = isOn;
                this.frame.save();
                this.showTracker();
            },
        });
    }
}

/**
 * Both windows are created and registered when the module loads, whichever of them the selector
 * picks.
 */
const createQuestWindow = (name: string, renewLayout: boolean) =>
    UIManager.addComponent(new QuestListWindow(name, renewLayout));

/** The player's quests, sorted into tabs by their state. */
export const Quest = UIVersionSelector.getUIController('Quest', {
    default: createQuestWindow('QuestV1', false),
    common: { 20_180_307: createQuestWindow('Quest', true) },
});
