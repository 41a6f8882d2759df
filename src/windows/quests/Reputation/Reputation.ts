/*
 * Shows the player's reputation as pages of entries with lights and a progress bar. A chosen group
 * or a search produces a list of ids, the pager cuts it into pages, and each page is drawn from
 * the current points. A change of points redraws the page without choosing the ids again. The
 * server can ask for one entry to be marked, and this wish waits until a page contains the entry.
 */
import { KeyState } from '../../../core/input/KeyState';
import { spans } from '../../../core/state/spans';
import { getReputeData, getReputeGroup } from '../../../db/lookups/contents';
import { reputation } from '../../../player/quests/reputation';
import { listGroupMembers, listReputes, POINTS_A_LIGHT } from '../../../player/quests/reputeRules';
import { createElement } from '../../../ui/kit/createElement';
import { emptyAfterStay } from '../../../ui/kit/emptyAfterStay';
import { Frame } from '../../../ui/kit/Frame';
import { isEscape } from '../../../ui/kit/keys';
import { Pager } from '../../../ui/kit/Pager';
import { showPicture } from '../../../ui/kit/showPicture';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { UIManager } from '../../../ui/window/UIManager';
import styles from './Reputation.css?raw';
import markup from './Reputation.html?raw';
import phoneStyles from './Reputation.phone.css?raw';

const PAGE_SIZE = 8;
/**
 * The value of the choice for all groups. It is not a number, so code that filters by group has to
 * test for it separately.
 */
const ALL = 'all';

/** Shows a blue light for a number above 0, and a red one for a number below. */
function showLight(light: HTMLElement, sign: number): void {
    // Math.sign gives -1, 0 or 1, and adding 1 turns that into the index: -250 gives red, 0 gives
    // empty and 40 gives blue.
    light.dataset.color = ['red', 'empty', 'blue'][Math.sign(sign) + 1];
    showPicture(light, `reputation/light_${light.dataset.color}.bmp`);
}

function createReputeEntry(id: number, points: number, isMarked: boolean): HTMLElement {
    // Without data for the id the entry has an empty name and no lights.
    const { Name = '', MaxPoint_Positive = 0 } = getReputeData(id) ?? {};
    const [entry, lights, bar] = ['entry', 'lights', 'bar'].map((part) => createElement('div', part));
    // The points towards the next light, regardless of sign. If a light stood for 1000 points,
    // -2500 would give two red lights, a rest of 500 and a bar of 50%. An exact multiple gives an
    // empty bar.
    const rest = Math.abs(points) % POINTS_A_LIGHT;
    entry.dataset.id = String(id);
    entry.classList.toggle('negative', points < 0);
    entry.classList.toggle('marked', isMarked);
    showPicture(entry, `reputation/${isMarked ? 'bg_highlight' : 'bg_info'}.bmp`);
    // The positive maximum sets the number of lights for negative points too. Lights that are not
    // reached get the sign 0 and stay empty.
    for (let step = POINTS_A_LIGHT; step <= MaxPoint_Positive; step += POINTS_A_LIGHT) {
        showLight(lights.appendChild(createElement('span', 'light')), Math.abs(points) >= step ? points : 0);
    }
    bar.appendChild(createElement('div', 'fill')).style.width = `${(rest / POINTS_A_LIGHT) * 100}%`;
    entry.append(
        createElement('div', 'name', Name),
        lights,
        bar,
        createElement('div', 'points', `${rest} / ${POINTS_A_LIGHT}`),
    );
    return entry;
}

/** The window with the player's reputation among towns and peoples. */
class ReputationWindow extends GUIComponent {
    readonly frame = new Frame(this, { defaults: { x: 400, y: 200, show: true } });
    override captureKeyEvents = true;

    private pager: Pager | undefined;
    /** The entries that the last choice of a group or the last search has found. */
    private reputeIds: number[] = [];
    /**
     * The entry that the server wants marked. The mark waits for the page with this entry, and disappears with that
     * page.
     */
    private pendingMark: number | undefined;
    /**
     * The mark on the current page. It is kept apart from the waiting one, so that a redraw after
     * a change of points doesn't lose it.
     */
    private shownMark: number | undefined;

    override render(): string {
        return markup;
    }

    override init(): void {
        this.pager = new Pager({
            pageSize: PAGE_SIZE,
            previous: this.query('.prev'),
            next: this.query('.next'),
            current: this.query('.current'),
            total: this.query('.total'),
            onPage: () => this.showPage(),
        });
        this.groups.addEventListener('change', () => this.showGroup(this.groups.value));
        this.query('.find').addEventListener('click', () => this.search());
        emptyAfterStay(this, '.search');
        reputation.onChange(() => this.followPoints());
        spans.stay.onEnd(() => {
            // Both marks are cleared before the drawing, which would otherwise show the old one
            // again.
            this.pendingMark = this.shownMark = undefined;
            this.drawEntries();
            this.remove();
        });
    }

    override onAppend(): void {
        const choices = Object.entries(getReputeGroup()).map(([id, { Name }]) => new Option(Name, id));
        // Keeps the first option from the markup and replaces the rest, so that appending the
        // window again doesn't double the groups.
        this.groups.replaceChildren(this.groups.options[0], ...choices);
        this.showGroup(ALL);
        this.hide();
    }

    /** Typing into a field must not run the game's shortcuts. */
    override onKeyDown(event: KeyboardEvent): boolean {
        // Escape goes to the frame even while a field has the focus.
        if (isEscape(event) || !this.isEditableFocused()) return this.frame.onKeyDown(event);
        event.stopImmediatePropagation();
        // Enter starts a search just from the search field. In another field the key is merely
        // kept from the game.
        if (event.keyCode === KeyState.ENTER && this.searchField.matches(':focus')) this.search();
        return true;
    }

    toggle(): void {
        this.frame.toggle();
        // Opening starts afresh with all groups and an empty search field. Closing leaves the list
        // alone.
        if (this.isShown) this.showGroup(ALL);
    }

    /** Opens the window. A group of 0 means all groups, and a mark of 0 means none. */
    open(groupId: number, markedId: number): void {
        this.show();
        // Set before the group is shown, because drawing its first page already looks for the
        // mark.
        this.pendingMark = markedId || undefined;
        this.showGroup(groupId ? String(groupId) : ALL);
    }

    /** Updates the points. The listed entries stay the same until the player chooses again. */
    private followPoints(): void {
        this.drawEntries();
        this.showGroupTotal();
    }

    private get groups(): HTMLSelectElement {
        return this.query<HTMLSelectElement>('#repute_groups');
    }

    private get searchField(): HTMLInputElement {
        return this.query<HTMLInputElement>('.search');
    }

    /**
     * Setting the value of the drop-down list from code fires no change event, so this doesn't
     * call itself. The total is read from that value and must follow it.
     */
    private showGroup(group: string): void {
        const members = listGroupMembers(Number(group));
        this.groups.value = group;
        this.searchField.value = '';
        this.showGroupTotal();
        this.list(listReputes(reputation.points, (id) => group === ALL || members.includes(id)));
    }

    /** Searches in all groups, whichever is chosen. */
    private search(): void {
        const text = this.searchField.value.trim().toLowerCase();
        // The chosen group stays selected during a search, and so does its total.
        if (text) this.list(listReputes(reputation.points, (_, { Name }) => String(Name).toLowerCase().includes(text)));
        else this.showGroup(ALL);
    }

    private list(ids: number[]): void {
        // The ids must be in place before the pager is told their number, since its page callback
        // slices them. The 0 returns to the first page.
        this.reputeIds = ids;
        this.pager?.setCount(ids.length, 0);
    }

    private showPage(): void {
        // With 8 entries a page, a wanted entry at index 10 isn't found on the first page and
        // keeps waiting. The second page marks it and uses up the wish, so turning back and forth
        // again shows it unmarked.
        this.shownMark = this.pager?.slice(this.reputeIds).find((id) => id === this.pendingMark);
        if (this.shownMark) this.pendingMark = undefined;
        this.drawEntries();
    }

    private drawEntries(): void {
        const ids = this.pager?.slice(this.reputeIds) ?? [];
        // An entry for which no points are stored counts as 0.
        const entries = ids.map((id) => createReputeEntry(id, reputation.points.get(id) ?? 0, id === this.shownMark));
        this.query('.panel').replaceChildren(...entries);
    }

    private showGroupTotal(): void {
        const members = listGroupMembers(Number(this.groups.value));
        // Members with positive and negative points offset each other: 300 and -500 give "-200 P"
        // and a red light. A group without members shows a plain 0.
        const sum = members.reduce((total, id) => total + (reputation.points.get(id) ?? 0), 0);
        this.query('.group-total').hidden = this.groups.value === ALL;
        this.query('.group-total .value').textContent = members.length > 0 ? `${sum} P` : '0';
        showLight(this.query('.group-total .light'), sum);
    }
}

export const Reputation = UIManager.addComponent(new ReputationWindow('Reputation', styles, { sheet: phoneStyles }));
