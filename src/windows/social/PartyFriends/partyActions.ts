/*
 * Turns presses and menu choices in the party list and its frames into requests, question boxes
 * and changes to the frames. Each menu is an array of texts with their actions, in which a
 * condition that doesn't hold leaves `false` instead of an entry. `takeMenuClick` comes before a
 * menu and tells whether it may open. Actions that remove someone or change the leader go through
 * `ask` and send their request only after it is confirmed.
 */
import { MouseState } from '../../../core/input/MouseState';
import { hasFeature } from '../../../core/state/features';
import { Session } from '../../../core/state/Session';
import { getMessage } from '../../../db/lookups/messages';
import { typedLine } from '../../../player/chat/typedLine';
import { companyRequests } from '../../../player/company/companyRequests';
import { type Friend, friends } from '../../../player/company/friends';
import { isOnline, type PartyMember, party } from '../../../player/company/party';
import { Camera } from '../../../renderer/camera/Camera';
import { type MenuEntry, showMenu } from '../../../ui/boxes/ContextMenu/showMenu';
import { UIManager } from '../../../ui/window/UIManager';
import { WhisperBox } from '../../chat/WhisperBox/WhisperBox';
import { Wodex } from '../../mail/Wodex/Wodex';
import { SkillTargetSelection } from '../../skills/SkillTargetSelection/SkillTargetSelection';
import type { PartyFriendsWindow as List } from './PartyFriends';
import { whenTapped } from './whenTapped';

// The actions of the buttons and menus of the party list and its frames. A question is always about the entry for which
// it was opened, even if the list has changed since then.

const MENU = {
    expel: 97,
    mail: 98,
    information: 129,
    delete: 351,
    whisper: 360,
    makeLeader: 1532,
    leave: 2055,
    detach: 3101,
    attach: 3102,
} as const;
/**
 * These are message numbers like those in `MENU`. The one for `makeLeader` serves as both the
 * entry and the question.
 */
const QUESTIONS = { delete: 356, leave: 357, expel: 363, makeLeader: 1532 } as const;
const NO_INFORMATION_MESSAGE = 191;

/**
 * The text is looked up when a menu is built, not when the module loads.
 */
const entry = (name: keyof typeof MENU, action: () => void): MenuEntry => [getMessage(MENU[name]), action];

function ask(question: keyof typeof QUESTIONS, onOk: () => void): void {
    UIManager.showPromptBox(getMessage(QUESTIONS[question]), 'ok', 'cancel', onOk);
}

export const isAiming = (): boolean => MouseState.state === MouseState.MOUSE_STATE.USESKILL;

/**
 * Uses the skill that is waiting for a target on the member who was pressed, if the member is online. A finger must tap,
 * since its press may also be the beginning of a swipe.
 */
export function aimAtMember(member: PartyMember, press: PointerEvent): void {
    const aim = () => {
        // The selection ends in either case, so pressing a member who is offline gives up the
        // aiming without using the skill.
        if (isOnline(member)) SkillTargetSelection.intersectEntityId(member.AID);
        SkillTargetSelection.hide();
    };
    if (press.pointerType === 'touch') whenTapped(press, aim);
    else aim();
}

export function openWhisper(list: List, name: string): void {
    // The classic list has whisper windows only with the feature. Otherwise the name is entered as
    // the receiver of the typed line.
    if (list.isRenewed || hasFeature('whisperWindows')) WhisperBox.show(name);
    else typedLine.begin({ receiver: name });
}

export function askToDelete(friend: Friend): void {
    ask('delete', () => {
        // The request takes a position in the list, which may have shifted while the question was
        // open. If the friend stood at 3 and an earlier one has gone, the search now gives 2. If
        // the friend is gone too, it gives -1 and nothing is sent.
        const index = friends.entries.findIndex(({ AID, GID }) => AID === friend.AID && GID === friend.GID);
        if (index >= 0) companyRequests.friends.remove(index);
    });
}

export function askToExpel(member: PartyMember): void {
    ask('expel', () => companyRequests.party.expel(member.AID, member.characterName));
}

export function askToLeave(): void {
    ask('leave', () => companyRequests.party.leave());
}

const createMailEntry = ({ characterName }: PartyMember): MenuEntry =>
    entry('mail', () => Wodex.requestOpenWriteWodex(characterName));

/**
 * The player's own entry offers to leave the party, since whispering to oneself makes no sense.
 */
const createLeaveOrWhisper = (list: List, { AID, characterName }: PartyMember): MenuEntry =>
    AID === Session.AID ? entry('leave', () => askToLeave()) : entry('whisper', () => openWhisper(list, characterName));

/** Handles a right click that opens a menu. False while the list is locked. */
export function takeMenuClick(list: List, event: MouseEvent): boolean {
    // These steps run before the lock is checked, so that a locked list also keeps the browser's
    // own menu closed and stops the turning of the camera.
    event.preventDefault();
    event.stopPropagation();
    Camera.rotate(false);
    return !list.isLocked();
}

/**
 * The player's own character gets no entry for deletion. It is recognised by `GID` here, while the
 * party menus compare `AID`.
 */
export function showFriendMenu(list: List, friend: Friend, event: MouseEvent): void {
    showMenu(event, [
        entry('whisper', () => openWhisper(list, friend.Name)),
        friend.GID !== Session.GID && entry('delete', () => askToDelete(friend)),
    ]);
}

export function showMemberMenu(list: List, member: PartyMember, event: MouseEvent): void {
    // Narrower than `party.isLed`: it is false for the player's own row, so leaders can't expel or
    // promote themselves.
    const isLed = party.isLed && member.AID !== Session.AID;
    // Both entries appear whether or not there is a frame. Pulling out a second time creates
    // nothing, and putting back without a frame hides nothing; either choice then just saves.
    const hasFrameEntries = list.isRenewed && isOnline(member);
    const showInformation = () => UIManager.showMessageBox(getMessage(NO_INFORMATION_MESSAGE), 'ok');
    showMenu(event, [
        list.isRenewed && createMailEntry(member),
        !list.isRenewed && entry('information', showInformation),
        createLeaveOrWhisper(list, member),
        isLed && entry('expel', () => askToExpel(member)),
        isLed && entry('makeLeader', () => ask('makeLeader', () => companyRequests.party.changeLeader(member.AID))),
        hasFrameEntries && entry('detach', () => list.frames.pullOut(member)),
        hasFrameEntries && entry('attach', () => list.frames.putBack(member)),
    ]);
}

/**
 * Unlike the menu of the list, this one doesn't ask whether the member is online, so the frame of
 * an offline member can still be removed.
 */
export function showFrameMenu(list: List, member: PartyMember, event: MouseEvent): void {
    showMenu(event, [
        createMailEntry(member),
        createLeaveOrWhisper(list, member),
        ['Remove small party window', () => list.frames.putBack(member)],
    ]);
}
