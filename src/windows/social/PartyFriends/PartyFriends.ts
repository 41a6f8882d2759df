import { Session } from '../../../core/state/Session';
import { spans } from '../../../core/state/spans';
import { UIPreferences } from '../../../preferences/UIPreferences';
import { attachResizeHandle } from '../../../ui/kit/attachResizeHandle';
import { clampTo } from '../../../ui/kit/clampTo';
import { Frame } from '../../../ui/kit/Frame';
import { saveRecord } from '../../../ui/kit/placement';
import { showPicture } from '../../../ui/kit/showPicture';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { UIManager } from '../../../ui/window/UIManager';
import { UIVersionSelector } from '../../../ui/window/UIVersionSelector';
import type { ShortCutCommand } from '../../../ui/window/windowTypes';
import { ChatFilter, ChatType } from '../../chat/lineKinds';
import { addChatMessage } from '../../kit/addChatMessage';
import { MiniMap } from '../../navigation/MiniMap/MiniMap';
import type { Friend } from '../FriendList';
import { PartyHelper } from '../PartyHelper/PartyHelper';
import { DetachedFrames } from './DetachedFrames';
import { createClassicRow, createFriendRow, createMemberRow, drawClassicLife, drawMemberHpBar } from './memberRows';
import rowStyles from './memberRows.css?raw';
import styles from './PartyFriends.css?raw';
import { isLeader, type PartyMember, type PartyOptions, PartyRoster } from './PartyRoster';
import { openWhisper } from './partyActions';
import { partyFriendsMarkup } from './partyFriendsMarkup';
import { hidePartyTooltip } from './partyTooltip';
import { RowList } from './RowList';
import { wireControls } from './wireControls';

const CELL_PX = 20;
const COLUMNS = { offset: -20, step: CELL_PX, min: 12, max: 13 } as const;
const ROWS = { offset: 46, step: CELL_PX, min: 6, max: 12 } as const;
const MAX_MEMBERS = 12;
const LEFT_PARTY_MESSAGE = 84;
const LOGGED_IN = { id: 1041, fallback: '%s has logged in.' } as const;
const LOGGED_OUT = { id: 1042, fallback: '%s has logged out.' } as const;

/** The friend list and the party list, on two tabs. The renewed layout has richer rows, which can be pulled out. */
export class PartyFriendsWindow extends GUIComponent {
    readonly isRenewed: boolean;
    readonly frame = new Frame(this, {
        defaults: { x: 200, y: 200, width: 12, height: 6, show: false, friend: true, lock: false },
        escape: true,
        onToggle: () => PartyHelper.remove(),
    });
    readonly options: PartyOptions = { exp_share: 0, item_share: 0, item_sharing_type: 0 };
    /** In the positions that the friends engine has them in. */
    friends: Friend[] = [];
    readonly friendRows = new RowList<Friend>(
        () => this.query('.content > .friend'),
        (friend) => createFriendRow(friend),
    );
    readonly memberRows = new RowList<PartyMember>(
        () => this.query('.content > .party'),
        (member) => this.createPartyRow(member),
    );

    // The requests, filled by the party and friends engines.
    onRequestPartyCreation: (name: string, itemPickupRule: number, itemDivisionRule: number) => void = () => {};
    onRequestAddingMember: (AID: number, characterName: string) => void = () => {};
    onRequestLeave: () => void = () => {};
    onRequestChangeLeader: (AID: number) => void = () => {};
    onExpelMember: (AID: number, characterName: string) => void = () => {};
    onRequestSettingUpdate: (expOption: number, itemPickupRule: number, itemDivisionRule: number) => void = () => {};
    onRemoveFriend: (index: number) => void = () => {};
    onRequestNewFriend: (name: string) => void = () => {};

    private readonly roster: PartyRoster;
    private detached: DetachedFrames | undefined;

    constructor(name: string, isRenewed: boolean) {
        super(name, rowStyles + styles);
        this.isRenewed = isRenewed;
        this.roster = new PartyRoster(isRenewed);
    }

    get members(): readonly PartyMember[] {
        return this.roster.members;
    }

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
            apply: ({ columns, rows }) => this.resize(columns, rows),
        });
        spans.stay.onEnd(() => this.clean());
    }

    override onAppend(): void {
        this.showControls();
        this.resize(this.frame.record.width, this.frame.record.height);
        if (this.isRenewed) for (const member of this.members) this.frames.restore(member);
    }

    override onRemove(): void {
        this.saveDetachedMembers();
        this.frames.forgetPlaces();
        hidePartyTooltip();
    }

    override onShortCut({ cmd }: ShortCutCommand): void {
        if (cmd !== 'FRIEND' && cmd !== 'PARTY') return;
        if (this.frame.record.friend === (cmd === 'FRIEND')) {
            this.toggle();
            return;
        }
        this.showTab(cmd === 'FRIEND');
        this.frame.show();
    }

    toggle(): void {
        this.frame.toggle();
    }

    isLocked(): boolean {
        return this.frame.record.lock;
    }

    toggleLock(): void {
        this.frame.record.lock = !this.isLocked();
        saveRecord(this.frame.record);
        this.showControls();
    }

    resize(columns: number, rows: number): void {
        const { record } = this.frame;
        record.width = clampTo(columns, COLUMNS);
        record.height = clampTo(rows, ROWS);
        saveRecord(record);
        this.query('.content').style.height = `${record.height * CELL_PX}px`;
        this.ui?.css({ width: record.width * CELL_PX });
    }

    /** Forgets the character's party and friends. */
    clean(): void {
        this.dropParty();
        this.frames.forgetPlaces();
        this.setOptions(0, 0, 0);
        this.setFriends([]);
    }

    onOpenChat1to1(name: string): void {
        openWhisper(this, name);
    }

    setFriends(list: readonly Friend[]): void {
        this.friends = list.map((friend) => ({ ...friend }));
        this.friendRows.clear();
        for (const friend of this.friends) this.friendRows.draw(friend);
        this.showControls();
    }

    updateFriendState(index: number, State: number): void {
        const friend = this.friends[index];
        if (!friend) return;
        friend.State = State;
        this.friendRows.draw(friend);
        const { id, fallback } = State === 0 ? LOGGED_IN : LOGGED_OUT;
        if (UIPreferences.li) addChatMessage(id, ChatType.BLUE, { values: [friend.Name], fallback });
    }

    updateFriend(index: number, { AID, GID, Name, State = 0 }: Friend): void {
        const friend = Object.assign(this.friends[index] ?? {}, { AID, GID, Name, State });
        if (!this.friends[index]) this.friends.push(friend);
        this.friendRows.draw(friend);
        this.showControls();
    }

    removeFriend(index: number): void {
        for (const friend of this.friends.splice(index, 1)) this.friendRows.remove(friend);
        this.showControls();
    }

    /** The renewed list keeps the rows of those who stay, and takes an empty list for no news. */
    setParty(name: string, members: readonly PartyMember[]): void {
        if (!this.isRenewed) this.dropParty();
        this.query('.partyname').textContent = `(${name})`;
        Session.isPartyLeader = false;
        for (const member of members) this.addPartyMember(member);
        const listed = new Set(members.map(({ AID }) => AID));
        this.frames.closeOrphans(listed);
        for (const member of this.members) if (listed.size > 0 && !listed.has(member.AID)) this.dropMember(member);
        this.showControls();
    }

    addPartyMember(record: PartyMember): void {
        if (record.AID === Session.AID) Session.isPartyLeader = isLeader(record);
        const changed = this.roster.merge(record);
        this.showControls();
        if (!changed) return;
        this.renderPartyMember(changed);
        this.frames.of(changed)?.update();
        if (this.isRenewed) this.frames.restore(changed);
    }

    removePartyMember(AID: number, characterName: string): void {
        const member = this.roster.findExactly(AID, characterName);
        if (AID === Session.AID) {
            this.dropParty();
            Session.isPartyLeader = false;
            addChatMessage(LEFT_PARTY_MESSAGE, ChatType.BLUE, { filter: ChatFilter.PARTY_SETUP });
        } else if (member) {
            this.dropMember(member);
        }
        this.showControls();
    }

    /** `canvas` is the bar under the member's figure. */
    updateMemberLife(AID: number, canvas: HTMLCanvasElement | undefined, hp: number, maxhp: number): void {
        const wasDead = Boolean(this.roster.find(AID)?.isDead);
        const member = this.roster.setLife(AID, { hp, hp_max: maxhp, canvas });
        const row = member && this.memberRows.rowOf(member);
        if (!row) return;
        if (!this.isRenewed) drawClassicLife(row, member);
        else if (member.isDead === wasDead) drawMemberHpBar(row, member);
        else this.renderPartyMember(member);
        this.frames.of(member)?.updateMemberLife();
    }

    updateMemberDead(AID: number, isDead: number | boolean): void {
        const member = this.roster.find(AID);
        if (!member || !this.isRenewed) return;
        member.isDead = Boolean(isDead);
        this.renderPartyMember(member);
        this.frames.of(member)?.update();
    }

    renderPartyMember(member: PartyMember): void {
        if (this.members.includes(member)) this.memberRows.draw(member);
    }

    /** An option that is not given stays as it is. */
    setOptions(expOption?: number, itemPickupRule?: number, itemDivisionRule?: number): void {
        const { options } = this;
        options.exp_share = expOption ?? options.exp_share;
        options.item_share = itemPickupRule ?? options.item_share;
        options.item_sharing_type = itemDivisionRule ?? options.item_sharing_type;
    }

    isGroupMember(name: string): boolean {
        return this.members.some(({ characterName }) => characterName === name);
    }

    /** Copies, in the list's order. */
    getPartyMembers() {
        return this.members.map(({ AID, characterName, class_, baseLevel, role, state, isDead, life }) => ({
            ...{ AID, characterName, class_, baseLevel, role, state, isDead },
            hp: life?.hp,
            maxhp: life?.hp_max,
        }));
    }

    saveDetachedMembers(): void {
        if (this.isRenewed) this.frames.save();
    }

    private createPartyRow(member: PartyMember): HTMLElement {
        if (!this.isRenewed) return createClassicRow(member);
        member.color = MiniMap.getMemberColor(member.AID);
        return createMemberRow(member, this.frames.of(member) !== undefined);
    }

    private dropMember(member: PartyMember): void {
        this.roster.remove(member);
        this.memberRows.remove(member);
        this.frames.of(member)?.remove();
    }

    private dropParty(): void {
        for (const member of this.members) this.dropMember(member);
        this.query('.partyname').textContent = '';
    }

    private showTab(isFriendTab: boolean): void {
        const { record } = this.frame;
        if (record.friend === isFriendTab) return;
        record.friend = isFriendTab;
        saveRecord(record);
        this.friendRows.select(undefined);
        this.memberRows.select(undefined);
        this.showControls();
    }

    /** Everything around the rows, from the tab, the lock and the player's standing in the party. */
    private showControls(): void {
        const { friend: isFriendTab, lock } = this.frame.record;
        const { hasParty, isPartyLeader } = Session;
        const shown = {
            '.friend': isFriendTab,
            '.party': !isFriendTab,
            '.create': !isFriendTab && !hasParty,
            '.leave, .sort': !isFriendTab && hasParty,
            '.add': !isFriendTab && hasParty && isPartyLeader,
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
        this.query('.friendcount').textContent = String(this.friends.length);
        if (this.isRenewed) this.query('.inner-count').textContent = `${this.members.length}/${MAX_MEMBERS}`;
    }
}

function createPartyFriendsWindow({ name, renewalParty = false }: { name: string; renewalParty?: boolean }) {
    return UIManager.addComponent(new PartyFriendsWindow(name, renewalParty));
}

export const PartyFriends = UIVersionSelector.getUIController('PartyFriends', {
    default: createPartyFriendsWindow({ name: 'PartyFriendsV0' }),
    common: { 20170524: createPartyFriendsWindow({ name: 'PartyFriendsV1', renewalParty: true }) },
});
