import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { useHandlers } from '../../../../tools/testing/useHandlers';
import { centerOf, input, setScreen, takeShot } from '../../../../tools/testing/useSampleGame';
import { Session } from '../../../core/state/Session';
import { spans } from '../../../core/state/spans';
import { Entity } from '../../../entities/Entity';
import { EntityManager } from '../../../entities/EntityManager';
import { PACKET } from '../../../network/packets/PACKET';
import { companyRequests } from '../../../player/company/companyRequests';
import { friends } from '../../../player/company/friends';
import { party } from '../../../player/company/party';
import { ContextMenu } from '../../../ui/boxes/ContextMenu/ContextMenu';
import { UIManager } from '../../../ui/window/UIManager';
import { WhisperBox } from '../../../windows/chat/WhisperBox/WhisperBox';
import { SkillTargetSelection } from '../../../windows/skills/SkillTargetSelection/SkillTargetSelection';
import { PartyFriends } from '../../../windows/social/PartyFriends/PartyFriends';
import { PartyHelper } from '../../../windows/social/PartyHelper/PartyHelper';
import { FriendsEngine } from './FriendsEngine';
import { PartyEngine } from './PartyEngine';
import { WhisperHandlers } from './WhisperHandlers';

const { CZ, ZC } = PACKET;
const stay = useHandlers([PartyEngine, FriendsEngine, WhisperHandlers]);

const HOSTILE = '<img src=x onerror=a()>';
const STORED = 'PartyFriends_Rowan_Detached';

const member = (AID: number, characterName: string, more = {}) => ({
    ...{ AID, GID: AID, characterName, mapName: 'new_zone03.gat', role: 1, state: 0, class_: 0, baseLevel: 12 },
    ...more,
});
const friend = (AID: number, Name: string) => ({ AID, GID: AID + 100, Name });

function joinParty(role = 0, others = [member(7, 'Hazel'), member(8, HOSTILE), member(9, 'Ash', { state: 1 })]): void {
    stay.receive(ZC.GROUP_LIST3, {
        groupName: 'Larks',
        groupInfo: [member(Session.AID, 'Rowan', { role }), ...others],
    });
}

function open(tab: 'friend' | 'party'): void {
    PartyFriends.show();
    PartyFriends.query(`[data-tab="${tab}"]`).click();
}

const rowOf = (AID: number) => PartyFriends.query(`[data-aid="${AID}"]`);
const frameOf = (AID: number) => UIManager.components.get(`PartyMemberExternal_${AID}`);
const placeOf = (AID: number) => [frameOf(AID)?._host?.offsetLeft, frameOf(AID)?._host?.offsetTop];
const shownButtons = () => PartyFriends.queryAll('.navigation > :not([hidden])').map(({ classList }) => classList[1]);
const okOfPrompt = () => document.querySelector('#WinPrompt')?.shadowRoot?.querySelector<HTMLElement>('.btn');

function openMenu(element: HTMLElement): HTMLElement[] {
    ContextMenu.remove();
    element.dispatchEvent(new MouseEvent('contextmenu', { bubbles: true, cancelable: true }));
    return ContextMenu.queryAll('.entry');
}

const pick = (element: HTMLElement, text: string) =>
    openMenu(element)
        .find(({ textContent }) => textContent === text)!
        .click();

beforeEach(() => setScreen(800, 600));

afterEach(() => {
    party.clear();
    friends.setFriends([]);
    Object.assign(PartyFriends.frame.record, { lock: false });
    localStorage.removeItem(STORED);
});

test('a party is founded from the dialog, and a list that came first is not replaced', async () => {
    open('party');
    await userEvent.click(PartyFriends.query('.create'));
    await userEvent.click(PartyHelper.queryAll('.item_share .option')[1]);
    await userEvent.click(PartyHelper.query('.ok'));
    expect(stay.requests).toEqual([]);
    await userEvent.fill(PartyHelper.query('.name'), 'Larks');
    await takeShot('party-create');
    await userEvent.keyboard('{Enter}');
    expect(stay.sent(CZ.MAKE_GROUP2)).toMatchObject([{ groupName: 'Larks', ItemPickupRule: 1, ItemDivisionRule: 0 }]);

    stay.receive(ZC.ACK_MAKE_GROUP);
    expect([PartyFriends.query('.partyname').textContent, Session.isPartyLeader]).toEqual(['(Larks)', true]);
    expect(shownButtons()).toEqual(expect.arrayContaining(['add', 'leave', 'sort']));
    joinParty();
    stay.receive(ZC.ACK_MAKE_GROUP);
    expect(PartyFriends.query('.inner-count').textContent).toBe('4/12');

    stay.receive(ZC.DELETE_MEMBER_FROM_GROUP, { AID: Session.AID, result: 2 });
    expect(Session.hasParty).toBe(true);
    stay.receive(ZC.DELETE_MEMBER_FROM_GROUP, { AID: Session.AID });
    expect([Session.isPartyLeader, PartyFriends.query('.inner-count').textContent]).toEqual([false, '0/12']);
    expect(shownButtons()).toContain('create');
});

test('only the leader invites and sets the rules', () => {
    open('friend');
    const before = shownButtons();
    joinParty(1);
    expect(shownButtons()).toEqual(before);
    companyRequests.party.invite(0, 'Wren');
    stay.receive(ZC.REQ_GROUPINFO_CHANGE_V2, { ItemPickupRule: 1 });
    stay.receive(ZC.GROUPINFO_CHANGE, { expOption: 1 });
    expect([stay.requests.length, stay.texts.length]).toEqual([0, 4]);

    joinParty();
    open('party');
    PartyFriends.query('.info').click();
    PartyHelper.submit();
    expect(stay.requests).toMatchObject([{ expOption: 1, ItemPickupRule: 1, ItemDivisionRule: 0 }]);
});

test('rows show names as text and follow life and death; a skill finds its member', async () => {
    open('party');
    stay.addUnit(7, { objecttype: Entity.TYPE_PC, job: 0 });
    joinParty();
    const pixel = () => [...rowOf(7).querySelector('canvas')!.getContext('2d')!.getImageData(0, 0, 1, 1).data];
    stay.receive(ZC.NOTIFY_HP_TO_GROUPM_R2, { AID: 7, hp: 25, maxhp: 100 });
    expect(pixel()).toEqual([0xef, 0x10, 0x10, 255]);
    stay.receive(ZC.NOTIFY_HP_TO_GROUPM_R2, { AID: 7, hp: 0, maxhp: 100 });
    expect(party.members[1]).toMatchObject({ isDead: true, life: { hp: 0 } });
    stay.receive(ZC.NOTIFY_HP_TO_GROUPM_R2, { AID: 7, hp: 26, maxhp: 100 });
    expect(pixel()).toEqual([0x32, 0xcd, 0x32, 255]);
    expect(rowOf(8).querySelector('.name')?.textContent).toBe(HOSTILE);

    const cast = vi.spyOn(SkillTargetSelection, 'onUseSkillToId');
    SkillTargetSelection.append();
    SkillTargetSelection.set({ SKID: 28, level: 3 }, SkillTargetSelection.TYPE.FRIEND);
    await userEvent.click(rowOf(7));
    expect([cast.mock.calls, SkillTargetSelection.isShown]).toEqual([[[28, 3, 7]], false]);
});

test('a finger scrolls, chooses or pulls out: a swipe does nothing else, and a tap casts', async () => {
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    onTestFinished(() => void vi.useRealTimers());
    open('party');
    stay.addUnit(7, { objecttype: Entity.TYPE_PC, job: 0 });
    joinParty();
    const cast = vi.spyOn(SkillTargetSelection, 'onUseSkillToId').mockReset();
    const aim = () => {
        SkillTargetSelection.append();
        SkillTargetSelection.set({ SKID: 28, level: 3 }, SkillTargetSelection.TYPE.FRIEND);
    };
    const outside = { x: 780, y: 580 };
    const swipe = async (restMs: number) => {
        await input.touch('touchStart', centerOf(rowOf(7)));
        vi.advanceTimersByTime(restMs);
        await input.touch('touchMove', outside);
        await input.touch('touchEnd');
    };
    await swipe(0);
    aim();
    await swipe(0);
    expect([frameOf(7), cast.mock.calls, SkillTargetSelection.isShown]).toEqual([undefined, [], true]);
    await input.tap(centerOf(rowOf(7)));
    await expect.poll(() => [cast.mock.calls, SkillTargetSelection.isShown]).toEqual([[[28, 3, 7]], false]);
    await swipe(300);
    expect(frameOf(7)?.isShown).toBe(true);

    // A finger that rests longer has opened the menu, and can still pull the row out.
    await input.touch('touchStart', centerOf(rowOf(8)));
    vi.advanceTimersByTime(300);
    expect(openMenu(rowOf(8)).length).toBeGreaterThan(0);
    await input.touch('touchMove', outside);
    await input.touch('touchEnd');
    expect([ContextMenu.isShown, frameOf(8)?.isShown]).toEqual([false, true]);
});

test('frames are pulled out, swapped, kept over a change of maps, and stay closed once closed', async () => {
    open('party');
    joinParty();
    const spot = Object.assign(document.createElement('div'), { style: 'position:fixed;inset:500px 0 0 700px' });
    document.body.append(spot);
    onTestFinished(() => spot.remove());
    await userEvent.dragAndDrop(rowOf(7), spot, { force: true });
    pick(rowOf(8), 'Show in a frame');
    expect([placeOf(7), placeOf(8)].flat()).toEqual([0, 100, 0, 148]);
    PartyFriends.resize(20, 9);
    PartyFriends.query('.info').click();
    await takeShot('party-list');

    await userEvent.dragAndDrop(frameOf(7)!._host!, frameOf(8)!._host!, { force: true, steps: 20 });
    await expect.poll(() => [placeOf(7), placeOf(8)].flat()).toEqual([0, 148, 0, 100]);
    UIManager.removeComponents();
    PartyFriends.append();
    expect(placeOf(7)).toEqual([0, 148]);
    // Another map server sends the party again.
    party.clear();
    UIManager.removeComponents();
    PartyFriends.append();
    joinParty();
    expect([placeOf(7), placeOf(8)].flat()).toEqual([0, 148, 0, 100]);

    pick(frameOf(7)!.query('.node'), 'Remove small party window');
    stay.receive(ZC.ADD_MEMBER_TO_GROUP4, member(7, 'Hazel', { baseLevel: 13 }));
    expect(frameOf(7)).toBeUndefined();

    spans.stay.end();
    UIManager.removeComponents();
    expect(JSON.parse(localStorage.getItem(STORED)!)).toEqual({ 8: { x: 0, y: 100 } });
});

test('life and places of the members are forgotten with the party', () => {
    const [hazel, wren] = [7, 8].map((AID) => stay.addUnit(AID, { objecttype: Entity.TYPE_PC, job: 0 }));
    joinParty();
    for (const AID of [7, 8]) {
        stay.receive(ZC.NOTIFY_HP_TO_GROUPM_R2, { AID, hp: 25, maxhp: 100 });
        stay.receive(ZC.NOTIFY_POSITION_TO_GROUPM, { AID, xPos: 5, yPos: 5 });
    }
    const shown = () => [hazel.life.display, wren.life.display, ...party.places.entries.keys()];
    expect(shown()).toEqual([true, true, 7, 8]);
    stay.receive(ZC.DELETE_MEMBER_FROM_GROUP, { AID: 7, characterName: 'Hazel' });
    expect(shown()).toEqual([false, true, 8]);
    stay.receive(ZC.DELETE_MEMBER_FROM_GROUP, { AID: Session.AID, characterName: 'Rowan' });
    expect(shown()).toEqual([false, false]);
    expect(EntityManager.getLife(8)).toBeNull();
});

test('a stored frame is moved into the screen, and closes when its member has left the party', () => {
    localStorage.setItem(STORED, '{"7":{"x":9000,"y":"far"},"8":null}');
    joinParty();
    expect([placeOf(7), frameOf(8)]).toEqual([[650, 0], undefined]);
    joinParty(0, [member(8, 'Wren')]);
    expect([frameOf(7), party.has('Hazel')]).toEqual([undefined, false]);
});

test('a prompt removes the friend that it was opened for, and a locked list opens no menu', async () => {
    open('friend');
    stay.receive(ZC.FRIENDS_LIST, { friendList: [friend(1, 'Ash'), friend(2, 'Hazel'), friend(3, HOSTILE)] });
    stay.receive(ZC.FRIENDS_STATE, { AID: 2, GID: 102 });
    expect(stay.texts).toEqual(['Hazel has come online.']);
    stay.receive(ZC.FRIENDS_STATE, { AID: 3, GID: 999 });
    FriendsEngine.sayHi();
    expect(stay.sent(CZ.WHISPER)).toMatchObject([{ receiver: 'Hazel' }]);
    // The answers name no receiver, so that of the first whisper must not count for the next one.
    WhisperHandlers.send('Wren', 'Are you there?');
    for (const result of [0, 1]) WhisperHandlers.onWhisperAck({ result });
    expect(stay.texts.slice(-2)).toEqual(['[ To Friends ] : (Hi) *^_^*', expect.stringMatching(/^\(Wren\) : /)]);
    PartyFriends.query('.info').click();
    await userEvent.click(PartyHelper.query('.alarm1to1'));
    expect(WhisperBox.preferences.alarm1to1).toBe(false);
    await takeShot('friends');

    pick(PartyFriends.queryAll('.friend > .node')[1], 'Remove');
    stay.receive(ZC.DELETE_FRIENDS, friend(1, ''));
    okOfPrompt()?.click();
    expect(stay.sent(CZ.DELETE_FRIENDS)).toMatchObject([{ AID: 2, GID: 102 }]);
    stay.receive(ZC.ADD_FRIENDS_LIST, friend(3, 'Wren'));
    expect(PartyFriends.queryAll('.friend > .node').map((row) => row.textContent)).toEqual(['Hazel', 'Wren']);
    PartyFriends.toggleLock();
    expect(openMenu(PartyFriends.query('.friend > .node'))).toEqual([]);
});

test('an answer after a lost connection belongs to no whisper from before', () => {
    WhisperHandlers.send('Wren', 'Where are you?');
    stay.resume();
    expect(stay.texts).toEqual([expect.stringMatching(/^\(Wren\) : .*Where are you\?$/)]);
    WhisperHandlers.send('Hazel', 'I am back');
    WhisperHandlers.onWhisperAck({ result: 1 });
    expect(stay.texts.at(-1)).toMatch(/^\(Hazel\) : /);
});

test('the classic list has menus of its own, and while it is locked it opens no dialog', async () => {
    PartyFriends.selectUIVersionDefault();
    onTestFinished(() => PartyFriends.selectUIVersion());
    open('party');
    stay.addUnit(7, { objecttype: Entity.TYPE_PC, job: 0 });
    joinParty();
    stay.receive(ZC.NOTIFY_HP_TO_GROUPM, { AID: 7, hp: 40, maxhp: 64 });
    expect(rowOf(7).querySelector('.hp')?.textContent).toBe('40/64');
    await takeShot('party-classic');
    expect(openMenu(rowOf(Session.AID)).map((entry) => entry.textContent)).toEqual(['Show details', 'Leave the party']);
    pick(rowOf(7), 'Expel');
    okOfPrompt()?.click();
    expect(stay.requests).toMatchObject([{ AID: 7, characterName: 'Hazel' }]);
    PartyFriends.toggleLock();
    PartyFriends.query('.add').click();
    expect(PartyHelper.isShown).toBe(false);
});

test('no packet makes a handler throw', () => {
    expect(stay.findThrowingHandlers()).toEqual([]);
    for (const prompt of document.querySelectorAll('#WinPrompt')) prompt.remove();
});
