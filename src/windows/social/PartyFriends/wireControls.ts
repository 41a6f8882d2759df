import { hasFeature } from '../../../core/state/features';
import { isOnline, party } from '../../../player/company/party';
import { WhisperBox } from '../../chat/WhisperBox/WhisperBox';
import { Mail } from '../../mail/Mail/Mail';
import { Wodex } from '../../mail/Wodex/Wodex';
import { SkillTargetSelection } from '../../skills/SkillTargetSelection/SkillTargetSelection';
import { PartyHelper } from '../PartyHelper/PartyHelper';
import type { PartyFriendsWindow as List } from './PartyFriends';
import {
    aimAtMember,
    askToDelete,
    askToExpel,
    askToLeave,
    isAiming,
    openWhisper,
    showFriendMenu,
    showMemberMenu,
    takeMenuClick,
} from './partyActions';
import { attachPartyTooltip } from './partyTooltip';
import type { RowList } from './RowList';
import { startMemberDrag } from './startMemberDrag';

const getSelectedName = ({ friendRows, memberRows }: List): string | undefined =>
    friendRows.selected?.Name ?? memberRows.selected?.characterName;

function toggleSetup(list: List): void {
    const hasFriendSetup = list.isRenewed || hasFeature('whisperWindows');
    if (list.frame.record.friend && hasFriendSetup) {
        if (PartyHelper.toggle(PartyHelper.Type.FRIEND_SETUP)) PartyHelper.setFriendOptions(WhisperBox.preferences);
    } else if (PartyHelper.toggle(PartyHelper.Type.SETUP)) {
        PartyHelper.setOptions(party.options, party.isLed);
    }
}

function writeMail(list: List): void {
    const name = getSelectedName(list);
    if (name === undefined) {
        if (!list.isRenewed) Mail.show();
    } else if (list.isRenewed) Wodex.requestOpenWriteWodex(name);
    else Mail.replyNewMailFriends(name);
}

function wireButtons(list: List): void {
    const on = (name: string, action: () => void, ignoresLock = false) => {
        for (const button of list.queryAll(`.navigation .${name}`)) {
            button.addEventListener('click', () => (ignoresLock || !list.isLocked()) && action());
        }
    };
    on('mail', () => writeMail(list));
    on('privatemessage', () => {
        const name = getSelectedName(list);
        if (name !== undefined) openWhisper(list, name);
    });
    on('remove', () => {
        const { friendRows, memberRows } = list;
        if (friendRows.selected) askToDelete(friendRows.selected);
        else if (memberRows.selected) askToExpel(memberRows.selected);
    });
    on('leave', () => askToLeave());
    on('info', () => toggleSetup(list), list.isRenewed);
    on('create', () => PartyHelper.toggle(PartyHelper.Type.CREATE), list.isRenewed);
    on('add', () => PartyHelper.toggle(PartyHelper.Type.INVITE), list.isRenewed);
    on('sort', () => list.frames.sort(), true);
    on('lock', () => list.toggleLock(), true);
}

function wireRows<Entry extends { readonly AID: number }>(
    list: List,
    rows: RowList<Entry>,
    showRowMenu: (list: List, entry: Entry, event: MouseEvent) => void,
): void {
    const content = list.query('.content');
    content.addEventListener('mousedown', ({ target, button }) => {
        const entry = rows.entryAt(target);
        if (!entry || (list.isRenewed && button !== 0)) return;
        rows.select(entry);
        if (list.isRenewed || !isAiming()) return;
        SkillTargetSelection.intersectEntityId(entry.AID);
        SkillTargetSelection.hide();
    });
    content.addEventListener('contextmenu', (event) => {
        const entry = rows.entryAt(event.target);
        if (!entry || !takeMenuClick(list, event)) return;
        rows.select(entry);
        showRowMenu(list, entry, event);
    });
}

function wireRenewedRows(list: List): void {
    list.query('.content').addEventListener('pointerdown', (event) => {
        const member = list.memberRows.entryAt(event.target);
        const row = member && list.memberRows.rowOf(member);
        if (!row || event.button !== 0) return;
        if (isAiming()) {
            aimAtMember(member, event);
        } else if (!list.isLocked() && isOnline(member) && !list.frames.of(member)) {
            startMemberDrag(list, row, event, () => list.frames.pullOut(member));
        }
    });
}

/** Gives the buttons and rows of the party and friend list their actions. */
export function wireControls(list: List): void {
    wireButtons(list);
    wireRows(list, list.friendRows, showFriendMenu);
    wireRows(list, list.memberRows, showMemberMenu);
    if (!list.isRenewed) return;
    wireRenewedRows(list);
    attachPartyTooltip(list.query('.content'));
}
