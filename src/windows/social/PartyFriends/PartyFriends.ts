/*
 * Keeps the rows, the detached frames and the saved record of one window in step with the
 * `friends` and `party` models. Changes arrive through `onChange`; `followFriends` and
 * `followParty` sort them by kind and pass them on to a `RowList` or to `DetachedFrames`. The tab,
 * the lock and the size live in `frame.record`, which is saved after a change and read again by
 * `showControls`. A classic and a renewed window are both built as the module loads, and both
 * follow the models once they are initialised. Only the renewed one restores frames.
 */
import badge from 'lucide-static/icons/ellipsis.svg?raw';
import { spans } from '../../../core/state/spans';
import { type Friend, type FriendChange, friends } from '../../../player/company/friends';
import { type PartyChange, type PartyMember, party } from '../../../player/company/party';
import { attachResizeHandle } from '../../../ui/kit/attachResizeHandle';
import { clampTo } from '../../../ui/kit/clampTo';
import { Frame } from '../../../ui/kit/Frame';
import { saveRecord } from '../../../ui/kit/placement';
import { showPicture } from '../../../ui/kit/showPicture';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { UIManager } from '../../../ui/window/UIManager';
import { UIVersionSelector } from '../../../ui/window/UIVersionSelector';
import type { ShortCutCommand } from '../../../ui/window/windowTypes';
import { MiniMap } from '../../navigation/MiniMap/MiniMap';
import { PartyHelper } from '../PartyHelper/PartyHelper';
import { DetachedFrames } from './DetachedFrames';
import { createClassicRow, createFriendRow, createMemberRow, drawClassicLife, drawMemberHpBar } from './memberRows';
import rowStyles from './memberRows.css?raw';
import styles from './PartyFriends.css?raw';
import phoneStyles from './PartyFriends.phone.css?raw';
import { openWhisper } from './partyActions';
import { partyFriendsMarkup } from './partyFriendsMarkup';
import { hidePartyTooltip } from './partyTooltip';
import { RowList } from './RowList';
import { wireControls } from './wireControls';

const CELL_PX = 20;
/**
 * The limits count cells, and `step` is the size of a cell in pixels. So the width runs from 240
 * to 260 pixels, and the height of the rows from 120 to 240.
 */
const COLUMNS = { step: CELL_PX, min: 12, max: 13 } as const;
const ROWS = { step: CELL_PX, min: 6, max: 12 } as const;
/**
 * Used only for the text of the counter, such as `3/12`. It doesn't limit how many rows are drawn.
 */
const MAX_MEMBERS = 12;

/**
 * The window with the player's friends and party, on two tabs. The rows of the renewed layout show more, and can be
 * pulled out.
 */
export class PartyFriendsWindow extends GUIComponent {
    override holdsTargets = true;
    readonly isRenewed: boolean;
    /**
     * The default width and height are cells, unlike x and y: 12 by 6 gives 240 by 120 pixels of
     * rows.
     */
    readonly frame = new Frame(this, {
        defaults: { x: 200, y: 200, width: 12, height: 6, show: false, friend: true, lock: false },
        escape: true,
    });
    /**
     * The container is given as a function because this list is created along with the window. It
     * looks for the element only when it adds a new row.
     */
    readonly friendRows = new RowList<Friend>(
        () => this.query('.content > .friend'),
        (friend) => createFriendRow(friend),
    );
    readonly memberRows = new RowList<PartyMember>(
        () => this.query('.content > .party'),
        (member) => this.createPartyRow(member),
    );

    private detached: DetachedFrames | undefined;

    constructor(name: string, isRenewed: boolean) {
        super(name, rowStyles + styles, { form: 'panel', badge, isNavy: true, sheet: phoneStyles });
        this.isRenewed = isRenewed;
    }

    /**
     * Created at first use and then kept, so that all callers share one map of frames and one copy
     * of the stored places. The classic window gets an instance too, since `followParty` asks for
     * it in both layouts.
     */
    get frames(): DetachedFrames {
        this.detached ??= new DetachedFrames(this);
        return this.detached;
    }

    override render(): string {
        return partyFriendsMarkup(this.isRenewed);
    }

    override init(): void {
        PartyHelper.prepare();
        wireControls(this);
        for (const tab of this.queryAll('.switchtab')) {
            tab.addEventListener('click', () => this.showTab(tab.dataset.tab === 'friend'));
        }
        attachResizeHandle(this, '.resize', {
            columns: COLUMNS,
            rows: ROWS,
            getSize: () => ({ columns: this.frame.record.width, rows: this.frame.record.height }),
            apply: ({ columns, rows }) => this.resize(columns, rows),
        });
        friends.onChange((change) => this.followFriends(change));
        party.onChange((change) => this.followParty(change));
        // The models may already hold entries, so the window now replays their state as if it had
        // just changed. A change of the kind `party` draws no members, which is why their rows are
        // drawn separately.
        this.followFriends({ kind: 'listed' });
        this.followParty({ kind: 'party' });
        for (const member of party.members) this.memberRows.draw(member);
        // Places are stored under the character's name, so a copy that was read for one character
        // must not serve the next.
        spans.stay.onEnd(() => this.frames.forgetPlaces());
        this.onHidden(() => {
            PartyHelper.hide();
            hidePartyTooltip();
        });
    }

    override onAppend(): void {
        this.showControls();
        // Applies the recorded size to the elements, which don't have it yet when the window is
        // new.
        this.resize(this.frame.record.width, this.frame.record.height);
        // A member who already has a frame is passed over by `detachMember`, so appending again
        // doesn't double or move frames.
        if (this.isRenewed) for (const member of party.members) this.frames.restore(member);
    }

    override onRemove(): void {
        // Without a list of members there are no frames, and saving would delete their stored places.
        if (party.members.length > 0) this.saveDetachedMembers();
        // This has to follow the save, because `save` sets the copy again. In the other order the
        // next restore would use that copy and not read the storage.
        this.frames.forgetPlaces();
    }

    override onShortCut({ cmd }: ShortCutCommand): void {
        if (cmd !== 'FRIEND' && cmd !== 'PARTY') return;
        // A shortcut for the tab that is already chosen opens or closes the window. For the other
        // tab it switches and makes sure that the window is visible: with the friends open, the
        // party shortcut changes the tab, and a second press closes the window.
        if (this.frame.record.friend === (cmd === 'FRIEND')) {
            this.toggle();
            return;
        }
        this.showTab(cmd === 'FRIEND');
        this.show();
    }

    /** Shows the frames of members who were pulled out of the list. They stay on the map while the list is hidden. */
    bringFrames(): void {
        if (this.isRenewed && this.frames.areStored) this.append();
    }

    toggle(): void {
        this.frame.toggle();
    }

    isLocked(): boolean {
        return this.frame.record.lock;
    }

    /**
     * The lock reaches beyond this window: frames read it at each press to refuse dragging, and
     * `takeMenuClick` reads it to hold back the menus.
     */
    toggleLock(): void {
        this.frame.record.lock = !this.isLocked();
        saveRecord(this.frame.record);
        this.showControls();
    }

    /**
     * Takes cells, not pixels. The height goes to the rows alone and the width to the whole
     * window, so 13 by 8 makes the window 260 pixels wide and its rows 160 high.
     */
    resize(columns: number, rows: number): void {
        const { record } = this.frame;
        record.width = clampTo(columns, COLUMNS);
        record.height = clampTo(rows, ROWS);
        saveRecord(record);
        this.query('.content').style.height = `${record.height * CELL_PX}px`;
        this.ui?.css({ width: record.width * CELL_PX });
    }

    onOpenChat1to1(name: string): void {
        openWhisper(this, name);
    }

    renderPartyMember(member: PartyMember): void {
        // A frame that closes asks for its member's row to be drawn again. If the member has left,
        // that row is already removed, and drawing it would add it to the end of the list once
        // more.
        if (party.members.includes(member)) this.memberRows.draw(member);
    }

    /**
     * Both layouts would write to the same storage key. Saving from the classic window, which
     * restores no frames, could replace the stored places with an empty set.
     */
    saveDetachedMembers(): void {
        if (this.isRenewed) this.frames.save();
    }

    private followFriends(change: FriendChange): void {
        const rows = this.friendRows;
        if (change.kind === 'friend') rows.draw(change.friend);
        else if (change.kind === 'gone') rows.remove(change.friend);
        else {
            // Clearing also drops the selection, because `RowList` forgets a selected record when
            // it removes its row.
            rows.clear();
            for (const friend of friends.entries) rows.draw(friend);
        }
        this.showControls();
    }

    private followParty(change: PartyChange): void {
        if (change.kind === 'party') {
            // Without a name the text stays empty and shows no bare parentheses.
            this.query('.partyname').textContent = party.name && `(${party.name})`;
            this.frames.closeOrphans();
        } else if (change.kind === 'gone') {
            this.memberRows.remove(change.member);
            // Hiding doesn't save, so the stored place survives until the next save, and a member
            // who returns before then gets the frame back there.
            this.frames.of(change.member)?.hide();
        } else if (change.kind === 'life') {
            // Only the hit points are drawn again. None of the controls depends on them, hence the
            // early return.
            this.showLife(change.member);
            return;
        } else {
            this.memberRows.draw(change.member);
            this.frames.of(change.member)?.update();
            // Both layouts follow the party once they are built, but only the active one may show frames.
            if (this.isRenewed && PartyFriends.getUI() === this) this.frames.restore(change.member);
        }
        this.showControls();
    }

    private showLife(member: PartyMember): void {
        const row = this.memberRows.rowOf(member);
        if (row && this.isRenewed) drawMemberHpBar(row, member);
        else if (row) drawClassicLife(row, member);
        this.frames.of(member)?.updateMemberLife();
    }

    private createPartyRow(member: PartyMember): HTMLElement {
        if (!this.isRenewed) return createClassicRow(member);
        // Both marks are read at the moment of drawing. That is why `DetachedFrames` has the row
        // drawn again whenever a frame opens or closes.
        return createMemberRow(member, {
            color: MiniMap.getMemberColor(member.AID),
            isDetached: this.frames.of(member) !== undefined,
        });
    }

    private showTab(isFriendTab: boolean): void {
        const { record } = this.frame;
        if (record.friend === isFriendTab) return;
        record.friend = isFriendTab;
        saveRecord(record);
        // Neither tab keeps a selection, so that no entry stays selected out of view.
        this.friendRows.select(undefined);
        this.memberRows.select(undefined);
        this.showControls();
    }

    /** Shows the controls around the rows. They depend on the tab, the lock and the player's role in the party. */
    private showControls(): void {
        const { friend: isFriendTab, lock } = this.frame.record;
        const { exists: hasParty, isLed } = party;
        // An element should match only one of these selectors, since a later one overwrites the
        // result of an earlier one. For a member who doesn't lead the party, the party tab shows
        // `.leave` and `.sort` but hides `.create` and `.add`.
        const shown = {
            '.friend': isFriendTab,
            '.party': !isFriendTab,
            '.create': !isFriendTab && !hasParty,
            '.leave, .sort': !isFriendTab && hasParty,
            '.add': !isFriendTab && isLed,
            '.lock.on': lock,
            '.lock.off': !lock,
        };
        for (const [selector, isShown] of Object.entries(shown)) {
            for (const element of this.queryAll(selector)) element.hidden = !isShown;
        }
        for (const tab of this.queryAll('.switchtab')) {
            const isActive = (tab.dataset.tab === 'friend') === isFriendTab;
            if (tab.ariaSelected === String(isActive)) continue;
            tab.ariaSelected = String(isActive);
            showPicture(tab.firstElementChild as HTMLElement, `radiobtn_${isActive ? 'on' : 'off'}.bmp`);
        }
        this.query('.friendcount').textContent = String(friends.entries.length);
        if (this.isRenewed) this.query('.inner-count').textContent = `${party.members.length}/${MAX_MEMBERS}`;
    }
}

function createPartyFriendsWindow({ name, renewalParty = false }: { name: string; renewalParty?: boolean }) {
    return UIManager.addComponent(new PartyFriendsWindow(name, renewalParty));
}

/**
 * `getUI()` gives the window that is in use. `followParty` compares itself with it before it
 * restores a frame.
 */
export const PartyFriends = UIVersionSelector.getUIController('PartyFriends', {
    default: createPartyFriendsWindow({ name: 'PartyFriendsV0' }),
    common: { 20_170_524: createPartyFriendsWindow({ name: 'PartyFriendsV1', renewalParty: true }) },
});
