/*
 * Shows the player's achievements: a sidebar of categories, an overview or a filtered list, and
 * the details and rewards of the selected entry. Clicks change the current category, filter or
 * selection, and the parts that depend on it are then rebuilt. draw renews the header and the
 * sidebar and goes on to the overview or to renderList, which ends in renderDetail. Changes that
 * arrive while the window is hidden draw nothing, since showing it draws again. A claim goes to
 * the server as a request, and settleClaim ends the wait for its answer.
 */
import { hasFeature } from '../../../core/state/features';
import { spans } from '../../../core/state/spans';
import { getTitleString } from '../../../db/lookups/contents';
import { getItemName } from '../../../db/lookups/items/getItemName';
import { getItemInfo } from '../../../db/lookups/items/itemInfo';
import { getMessage, getSkillName } from '../../../db/lookups/messages';
import { AwaitedAnswer } from '../../../network/AwaitedAnswer';
import { PACKET } from '../../../network/packets/PACKET';
import { sendRequest } from '../../../network/sendRequest';
import {
    AchievementCategories,
    type AchievementFilter,
    ALL_MINORS,
    countCompleted,
    describeAchievement,
    listAchievements,
    OVERVIEW,
} from '../../../player/quests/achievementRules';
import { achievements } from '../../../player/quests/achievements';
import { createElement } from '../../../ui/kit/createElement';
import { Frame } from '../../../ui/kit/Frame';
import { createMarkup } from '../../../ui/kit/gameText';
import { HoverLabel } from '../../../ui/kit/HoverLabel';
import { showPicture } from '../../../ui/kit/showPicture';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { UIManager } from '../../../ui/window/UIManager';
import type { ShortCutCommand } from '../../../ui/window/windowTypes';
import { showItemDetails } from '../../items/ItemInfo/itemDetails';
import styles from './Achievement.css?raw';
import markup from './Achievement.html?raw';
import phoneStyles from './Achievement.phone.css?raw';
import { createGauge, createOverview, createRow, createTab, pictureOf } from './achievementElements';

const FILTERS = ['complete', 'incomplete'] as const;
const REWARD_KINDS = ['title', 'buff', 'item'] as const;
/** The label's place: above the middle of a reward's slot. */
const LABEL_PLACE = { dx: 22, dy: -20 };

class AchievementWindow extends GUIComponent {
    override staysInPage = true;
    readonly frame = new Frame(this, {
        defaults: { x: 100, y: 100 },
    });
    private readonly label = new HoverLabel(this);
    private readonly claim = new AwaitedAnswer(() => this.queryAll('.claim'));

    /**
     * An index into AchievementCategories; currentMinor is one into that category's minors, or
     * ALL_MINORS.
     */
    currentMajor = OVERVIEW;
    currentMinor = ALL_MINORS;
    currentFilter: AchievementFilter = 'complete';
    selectedAchId: number | null = null;

    /** The rewards of the selected achievement. */
    private reward: { readonly title?: number; readonly buff?: number; readonly item?: number } = {};

    override render(): string {
        return markup;
    }

    override init(): void {
        for (const filter of FILTERS) {
            this.query(`[data-filter="${filter}"]`).addEventListener('click', () => {
                // Pressing the active filter again turns filtering off: from 'complete', a click
                // on 'complete' gives 'all', and one on 'incomplete' gives 'incomplete'.
                this.currentFilter = filter === this.currentFilter ? 'all' : filter;
                this.renderList();
            });
        }
        this.query('.claim').addEventListener('click', () => {
            const ach_id = this.selectedAchId;
            if (ach_id !== null) this.claim.ask(() => sendRequest(PACKET.CZ.REQ_ACH_REWARD, { ach_id }));
        });
        this.label.attach(this.query('.rewards'), '.slot', (slot) => this.nameReward(slot.dataset.reward), LABEL_PLACE);
        this.query('[data-reward="item"]').addEventListener('contextmenu', (event) => {
            const item = this.rewardItem;
            // Without an item to show, the event goes on as usual; otherwise the browser's menu
            // stays closed and later listeners don't get the event.
            if (!item) return;
            event.preventDefault();
            event.stopImmediatePropagation();
            showItemDetails(item, { from: this });
        });
        this.hide();
        this.onShown(() => this.updateHeaderAndView());
        achievements.onChange(() => this.updateHeaderAndView());
        spans.stay.onEnd(() => this.forget());
    }

    override onShortCut(command: ShortCutCommand): void {
        if (hasFeature('achievements')) this.frame.onShortCut(command);
    }

    toggle(): void {
        this.frame.toggle();
    }

    settleClaim(): void {
        this.claim.settle();
    }

    updateHeaderAndView(): void {
        if (this.isShown) this.draw();
    }

    /**
     * Returns to the opening state when spans.stay ends. The detail is cleared by hand, because
     * drawing the overview does not reach renderDetail and the old selection and reward would
     * remain. draw is called directly, since updateHeaderAndView does nothing once the window is
     * hidden.
     */
    private forget(): void {
        this.hide();
        this.currentFilter = 'complete';
        this.currentMajor = OVERVIEW;
        this.currentMinor = ALL_MINORS;
        this.renderDetail(null);
        this.draw();
    }

    private draw(): void {
        // Without a summary, the header shows zeros.
        const {
            rank = 0,
            total_points = 0,
            current_rank_points = 0,
            next_rank_points = 0,
        } = achievements.summary ?? {};
        this.query('.rank').textContent = String(rank);
        this.query('.points').textContent = String(total_points);
        this.query('.rank-gauge').replaceChildren(createGauge('', current_rank_points, next_rank_points));
        this.renderSidebar();
        const isOverview = this.currentMajor === OVERVIEW;
        this.query('.overview').hidden = !isOverview;
        for (const part of this.queryAll('.category-gauge, .filters, .list, .detail')) part.hidden = isOverview;
        if (isOverview) this.query('.overview').replaceChildren(...createOverview());
        else this.renderList();
    }

    private choose(major: number, minor: number): void {
        this.currentMajor = major;
        this.currentMinor = minor;
        // Cleared so that renderList picks the first entry of the new category instead of keeping
        // the old selection.
        this.selectedAchId = null;
        this.updateHeaderAndView();
    }

    private renderSidebar(): void {
        // Read before the old box is replaced, so a redraw or a click on a minor category keeps
        // the place. Choosing a major category sets ALL_MINORS and starts at the top.
        const scrolled = this.currentMinor === ALL_MINORS ? 0 : (this.queryAll('.minors')[0]?.scrollTop ?? 0);
        const box = createElement('div', 'minors ui-scroll');
        const tabs = AchievementCategories.flatMap(({ name, minors }, major) => {
            const tab = createTab('tab', name, major === this.currentMajor, () => this.choose(major, ALL_MINORS));
            // Just the chosen category gets the box of minors, placed directly after its tab
            // because flatMap flattens the returned pair into the list.
            if (major !== this.currentMajor || minors.length === 0) return tab;
            for (const [minor, message] of minors.entries()) {
                box.append(createTab('tab_sub', message, minor === this.currentMinor, () => this.choose(major, minor)));
            }
            return [tab, box];
        });
        this.query('.sidebar').replaceChildren(...tabs);
        // Set after the box is in the page, since a detached element cannot hold a scroll
        // position.
        box.scrollTop = scrolled;
    }

    private renderList(): void {
        const views = listAchievements(this.currentMajor, this.currentMinor, this.currentFilter);
        const { name, minors } = AchievementCategories[this.currentMajor];
        const done = countCompleted(views);
        const gauge = createGauge(
            getMessage(minors[this.currentMinor] ?? name),
            done,
            views.length,
            `(${done}/${views.length})`,
        );
        this.query('.category-gauge').replaceChildren(gauge);
        for (const radio of this.queryAll('[data-filter]')) {
            const isOn = radio.dataset.filter === this.currentFilter;
            radio.ariaPressed = String(isOn);
            showPicture(radio, pictureOf(isOn ? 'btn_radio_on' : 'btn_radio_off'));
        }
        const rows = views.map((view) => {
            const row = createRow(view);
            // Redraws the detail alone, so the list keeps its scroll position.
            row.addEventListener('click', () => this.renderDetail(view.id));
            return row;
        });
        this.query('.list').replaceChildren(...rows);
        this.query('.list').scrollTop = 0;
        // A selection outlives a redraw, for example after new data. Without one the first entry
        // is taken, and an empty list gives null, which clears the detail.
        this.renderDetail(this.selectedAchId ?? views[0]?.id ?? null);
    }

    private renderDetail(id: number | null): void {
        this.selectedAchId = id;
        // The dataset holds text, so the id is compared as text; null becomes 'null' and marks no
        // row.
        for (const row of this.queryAll('.list .achievement'))
            row.classList.toggle('active', row.dataset.id === String(id));
        const view = id === null ? undefined : describeAchievement(id);
        const { title, content, resource, reward } = view?.record ?? {};
        // No entry gives the prompt, and an entry with an empty title gives 'Unknown'.
        this.query('.detail .title').textContent = view ? title || 'Unknown' : 'Select an achievement';
        this.query('.description').textContent = content?.details ?? '';
        const goals = Object.values(resource ?? {}).filter((goal) => goal?.text);
        this.query('.goals').replaceChildren(...goals.map(({ text }) => createElement('div', 'goal', text)));
        this.query('.stamp').hidden = !view?.isCompleted;
        this.query('.claim').hidden = !(view?.isCompleted && view.hasOpenReward);

        // An array or a missing reward becomes an empty object, so the kinds below are undefined
        // and their slots are hidden. A reward of { buff: 10 } shows the buff slot alone.
        this.reward = !reward || Array.isArray(reward) ? {} : reward;
        for (const kind of REWARD_KINDS) this.query(`[data-reward="${kind}"]`).hidden = !this.reward[kind];
        const item = this.rewardItem;
        showPicture(this.query('.slot .icon'), item && `item/${getItemInfo(item.ITID).identifiedResourceName}.bmp`);
        // The label may still name a reward of the entry shown before.
        this.label.hide();
    }

    /** The rewarded item; undefined if it has no picture, so that its slot shows only a frame. */
    private get rewardItem(): { ITID: number; IsIdentified: true; count: number } | undefined {
        const { item } = this.reward;
        if (!item || !getItemInfo(item).identifiedResourceName) return undefined;
        return { ITID: item, IsIdentified: true, count: 1 };
    }

    /**
     * Takes a kind other than title and buff as the item, and gives undefined if there is no item
     * to show.
     */
    private nameReward(kind: string | undefined): string | Node | undefined {
        const { title = 0, buff = 0 } = this.reward;
        if (kind === 'title') return getTitleString(title);
        if (kind === 'buff') return getSkillName(buff);
        const item = this.rewardItem;
        return item && createMarkup(getItemName(item));
    }
}

export const Achievement = UIManager.addComponent(new AchievementWindow('Achievement', styles, { sheet: phoneStyles }));
