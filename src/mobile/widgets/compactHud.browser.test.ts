import { afterEach, beforeAll, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { useHandlers } from '../../../tools/testing/useHandlers';
import { centerOf, input, setScreen, takeShot, tap } from '../../../tools/testing/useSampleGame';
import { MobileUI } from '../../controls/touch/MobileUI/MobileUI';
import { listen } from '../../core/listen';
import { Session } from '../../core/state/Session';
import { PartyEngine } from '../../engine/handlers/social/PartyEngine';
import { ObjectTypes } from '../../entities/entityTypes';
import { onServerTime } from '../../network/keepAlive';
import { PACKET } from '../../network/packets/PACKET';
import { clan } from '../../player/company/clan';
import { pet } from '../../player/company/companions';
import { party } from '../../player/company/party';
import type { QuestEntry } from '../../player/quests/questLog';
import { character } from '../../player/status/character';
import { createButton, createElement } from '../../ui/kit/createElement';
import { overlap } from '../../ui/window/findPlaceBeside';
import { pressBack } from '../../ui/window/keyRouting';
import { compareHeights, openWithMap } from '../../ui/window/layers';
import { WindowLinks } from '../../ui/window/WindowLinks';
import { Announce } from '../../windows/chat/Announce';
import { ChatBox } from '../../windows/chat/ChatBox/ChatBox';
import { Emoticons } from '../../windows/chat/Emoticons/Emoticons';
import { PvPCount } from '../../windows/events/pvp/PvPCount';
import { ItemObtain } from '../../windows/items/ItemObtain/ItemObtain';
import { MiniMap, MiniMapV2 } from '../../windows/navigation/MiniMap/MiniMap';
import { Navigation } from '../../windows/navigation/Navigation/Navigation';
import { NpcBox } from '../../windows/npcs/NpcBox';
import { Quest } from '../../windows/quests/Quest/Quest';
import { QuestHelper } from '../../windows/quests/Quest/QuestHelper';
import { QuestWindow } from '../../windows/quests/Quest/QuestWindow';
import { Clan } from '../../windows/social/Clan/Clan';
import { PartyFriends } from '../../windows/social/PartyFriends/PartyFriends';
import { BasicInfo, BasicInfoV4, BasicInfoV5 } from '../../windows/status/BasicInfo/BasicInfo';
import { StatusIcons } from '../../windows/status/StatusIcons/StatusIcons';
import { WinStats } from '../../windows/status/WinStats/WinStats';
import { installTouchEmotionList } from '../chat/installTouchEmotionList';
import { closeMobileChat } from '../chat/mobileChat';
import { Hud } from '../hud/Hud';
import { HudServices } from '../hud/HudServices';
import { installOnlineTouchControls } from '../hud/installOnlineTouchControls';
import { installModernMobileMenu } from '../menus/installModernMobileMenu';
import { installMobilePickupNotifications } from '../notices/installMobilePickupNotifications';
import { installWorldAnnouncementBanner } from '../notices/installWorldAnnouncementBanner';
import { restyleWindowRoot } from '../restyle/restyleWindowRoot';
import { enableSwipeScroll } from '../restyle/swipeScroll';
import { installMobileHudShell } from '../shell/installMobileHudShell';
import { addSkillSlot, BASE_SKILL_SLOTS, removeTouchSlot } from '../slots/TouchSlotModel';
import { TouchSlots } from '../slots/TouchSlots';

const { CZ } = PACKET;
const ADDED_SLOTS = 6;
const stay = useHandlers([PartyEngine]);
const serviceCalls: string[] = [];

const find = (selector: string) => MobileUI.query(selector);
const named = (label: string) => find(`button[aria-label="${label}"]`);
const toast = () => find('.touch-toast').textContent;
const barText = () => document.querySelector('#hvl-bottom-experience:not([hidden])')?.textContent;
const isShown = (element: Element) => element.checkVisibility({ visibilityProperty: true });
const pickUps = () => stay.requests.filter((request) => 'ITAID' in request).map(({ ITAID }) => ITAID);

function joinParty(...names: string[]): void {
    const members = names.map((characterName, i) => ({ AID: Session.AID + i, characterName, role: i && 1 }));
    party.setParty(
        'Gleaners',
        members.map((member) => ({ ...member, mapName: 'x.gat', state: 0 })),
    );
}

beforeAll(() => {
    const entry = (label: string, icon: string) => ({ label, icon, action: () => serviceCalls.push(label) });
    HudServices.menuEntries.push(entry('Semi-Auto', 'semi'), entry('VIP', 'vip'));
    for (const label of ['Rewards', 'Item Shop', 'Guide', 'Cards']) HudServices.menuEntries.push(entry(label, 'gift'));
    HudServices.combatShortcuts.push(entry('Semi-Auto', 'semi'));
    HudServices.progressionActions.push(entry('Power Up', 'power'), entry('Stamina', 'stamina'));
    HudServices.onMenuOpen.push(() => serviceCalls.push('opened'));
    const note = (call: string) => () => void serviceCalls.push(call);
    HudServices.voice = {
        isOn: () => false,
        openParty: note('open'),
        toggleParty: note('mic'),
        leaveParty: note('left'),
    };
    document.body.classList.add('online-game');
    WindowLinks.phoneLayer = { restyleWindowRoot, applyTouchScroll: enableSwipeScroll };
    installMobileHudShell(() => '', { openEmotes: installTouchEmotionList });
    installOnlineTouchControls();
    installModernMobileMenu();
    installWorldAnnouncementBanner();
    installMobilePickupNotifications();
});

beforeEach(async () => {
    await setScreen(844, 390);
    serviceCalls.length = 0;
    BasicInfo.selectUIVersionWithJob('Base_Class');
    for (const shown of [MiniMap, ChatBox, BasicInfo, StatusIcons, PartyFriends, MobileUI]) shown.append();
});

afterEach(() => {
    closeMobileChat();
    party.clear();
    Object.assign(Session, { FreezeUI: false, petId: 0 });
    vi.restoreAllMocks();
});

test('the status card and the experience bar show the current numbers, also in the layout for fourth classes', async () => {
    character.update({ name: '<b>Rowan</b>' });
    character.update({ blvl: 99 });
    character.update({ bexp: { value: 5, max: 0 } });
    character.update({ jexp: { value: 3, max: 8 } });
    character.update({ zeny: 1_234_567, ap: { value: 3, max: 200 } });
    await expect.poll(barText).toBe('BASE MAXBASE LV 99JOB LV 1JOB 37.5%');
    expect(BasicInfoV4.query('.wo-status').textContent).toMatch(/^<b>Rowan<\/b>.*EXP MAXJOB 37.5%.*Z 1.2m$/s);
    expect(BasicInfoV4.query('.wo-status').textContent).not.toContain('AP');
    expect(MiniMapV2.query('.wo-map-title').textContent).toBe('Map');

    BasicInfo.remove();
    await expect.poll(barText).toBeUndefined();
    BasicInfo.selectUIVersionWithJob('Fourth_Class');
    BasicInfo.append();
    character.update({ blvl: 200 });
    await expect.poll(barText).toContain('BASE LV 200');
    expect(document.querySelectorAll('#hvl-bottom-experience')).toHaveLength(1);
    expect(BasicInfoV5.query('.wo-identity').textContent).toBe('<b>Rowan</b>AP 3 / 200');
    await tap(BasicInfoV5.query('#btn_open'));
    // This server has no bank.
    const listOffered = () =>
        BasicInfoV5.queryAll('.wo-menu-card')
            .filter(isShown)
            .map(({ textContent }) => textContent)
            .filter((label) => ['Status', 'Bank', 'Reputation'].includes(label));
    await expect.poll(listOffered).toEqual(['Status', 'Reputation']);
});

test('on a small phone held sideways, the status card has room for seven digits', async () => {
    await setScreen(640, 360);
    character.update({ hp: { value: 9_876_543, max: 9_999_999 } });
    const figures = BasicInfoV4.query('.wo-hp span');
    await expect.poll(() => figures.textContent).toContain('9,876,543');
    expect(figures.scrollWidth).toBeLessThanOrEqual(figures.clientWidth);
});

test.each([
    [844, 390],
    [640, 360],
    [390, 844],
    [360, 640],
])("the mini map's buttons are as large as a thumb at %i x %i", async (width, height) => {
    await setScreen(width, height);
    const root = MiniMapV2._host!.shadowRoot!;
    const small = MiniMapV2.queryAll('.info_container button')
        .filter(isShown)
        .filter((button) => {
            const { x, y } = centerOf(button);
            const corners = [-15, 15].flatMap((dx) => [-15, 15].map((dy) => [x + dx, y + dy] as const));
            return corners.some(([left, top]) => root.elementFromPoint(left, top) !== button);
        });
    expect(small).toEqual([]);
});

test('the menu sheet opens windows, remembers its view, and does nothing while the interface is frozen', async () => {
    const sheet = BasicInfo.query('.wo-modern-menu');
    WinStats.append();
    WinStats.hide();
    BasicInfo.toggleButtons();
    expect(isShown(find('#hvl-menu-toggle'))).toBe(false);
    BasicInfo.query('button[data-view="list"]').click();
    expect(localStorage.getItem('hearthvale.mobile.menu-layout')).toBe('list');

    Session.FreezeUI = true;
    BasicInfo.query('[data-action="info"]').click();
    expect([isShown(sheet), WinStats.isShown]).toEqual([true, false]);
    Session.FreezeUI = false;
    await tap(BasicInfo.query('[data-action="info"]'));
    await expect.poll(() => [isShown(sheet), WinStats.isShown]).toEqual([false, true]);

    BasicInfo.toggleButtons();
    await userEvent.keyboard('{Escape}');
    expect([isShown(sheet), WinStats.isShown]).toEqual([false, true]);

    BasicInfo.toggleButtons();
    BasicInfo.remove();
    expect(isShown(find('#hvl-menu-toggle'))).toBe(true);
});

test('the game menu also lists the services in its order, and closes after a choice', async () => {
    await tap(find('#hvl-menu-toggle'));
    const labels = MobileUI.queryAll('#hvl-main-menu button').map(({ ariaLabel }) => ariaLabel);
    expect([...labels.slice(0, 2), ...labels.slice(-4)].join()).toBe('VIP,Skills,Settings,Semi-Auto,Support+,Pet');
    expect(isShown(find('#attackButton'))).toBe(false);
    await tap(named('VIP'));
    expect(serviceCalls).toEqual(['opened', 'VIP']);
    expect([isShown(find('#hvl-main-menu')), isShown(find('#attackButton'))]).toEqual([false, true]);
});

test('on a small phone, each label of the game menu has room in its column', async () => {
    await setScreen(640, 360);
    await tap(find('#hvl-menu-toggle'));
    const entries = MobileUI.queryAll('#hvl-main-menu > button').filter(isShown);
    const tooWide = entries.filter((entry) => {
        const content = document.createRange();
        content.selectNodeContents(entry);
        return content.getBoundingClientRect().width > entry.offsetWidth + 1;
    });
    expect(tooWide.map(({ ariaLabel }) => ariaLabel)).toEqual([]);
});

test.each([
    ['all entries of the game menu', '#hvl-main-menu > button', 956, 440],
    ['five members of a party', '.hvl-party-member', 1000, 500],
])('on a large phone held sideways, %s are in sight', async (_, selector, width, height) => {
    await setScreen(width, height);
    joinParty('Rowan', 'Hazel', 'Wren', 'Alder', 'Sorrel');
    HudServices.openGameMenu?.();
    const listHidden = () =>
        MobileUI.queryAll(selector).filter((part) => {
            const { x, y } = centerOf(part);
            return isShown(part) && !part.contains(MobileUI.getRoot()!.elementFromPoint(x, y));
        });
    await expect.poll(() => MobileUI.queryAll(selector).length).toBeGreaterThan(4);
    await expect.poll(listHidden).toEqual([]);
});

test('the second press of a double press on "Menu" chooses nothing from the sheet that has opened there', async () => {
    await tap(BasicInfoV4.query('#btn_open'));
    BasicInfoV4.query('.wo-menu-card').dispatchEvent(new MouseEvent('click', { detail: 2 }));
    expect(isShown(BasicInfoV4.query('.wo-modern-menu'))).toBe(true);
});

test('the second tap of a double tap on an entry of the game menu presses nothing in what has opened there', async () => {
    // However slow the machine is, the second tap comes in time.
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    onTestFinished(() => void vi.useRealTimers());
    await tap(find('#hvl-menu-toggle'));
    const place = centerOf(named('VIP'));
    await input.tap(place);
    const onClick = vi.fn();
    const opened = createButton('Buy', onClick);
    Object.assign(opened.style, { position: 'fixed', inset: '0', zIndex: '99' });
    document.body.append(opened);
    onTestFinished(() => opened.remove());
    await input.tap(place);
    expect(onClick).not.toHaveBeenCalled();
    vi.runAllTimers();
    await input.tap(place);
    expect(onClick).toHaveBeenCalledOnce();
});

test('after a choice in the menu sheet by mouse, Enter does not open the sheet again', async () => {
    await userEvent.click(BasicInfoV4.query('#btn_open'));
    await userEvent.click(BasicInfoV4.query('.wo-menu-card'));
    expect(BasicInfoV4.getRoot()?.activeElement).toBeNull();
});

test('only members of a clan find its window in the game menu', async () => {
    const facts = { clanId: 1, name: 'Oak', master: 'Alder', territory: 'grove.gat', allyList: [], antagonistList: [] };
    for (const isMember of [false, true]) {
        if (isMember) clan.setFacts(facts);
        await tap(find('#hvl-menu-toggle'));
        expect(isShown(named('Clan'))).toBe(isMember);
        if (!isMember) await tap(find('#hvl-menu-toggle'));
    }
    await tap(named('Clan'));
    await expect.poll(() => Clan.isShown).toBe(true);
    clan.leave();
});

test('the chat opens by its button, sends by Enter and by Send, and never sends an empty line', async () => {
    const said: string[] = [];
    ChatBox.onRequestTalk = (_, text) => void said.push(text);
    const field = ChatBox.query('.input-chatbox');
    expect(isShown(ChatBox.query('#chatbox'))).toBe(false);
    await tap(find('#mobile-chat-toggle'));
    expect(ChatBox.getRoot()?.activeElement).toBe(field);
    for (const line of ['one', '  ']) {
        field.textContent = line;
        const init = { inputType: 'insertParagraph', bubbles: true, composed: true, cancelable: true };
        const lineBreak = new InputEvent('beforeinput', init);
        expect(field.dispatchEvent(lineBreak)).toBe(false);
    }

    // The map changes, and a keyboard takes half of the screen. The chat must still stand above it.
    ChatBox.remove();
    ChatBox.append();
    await setScreen(844, 200);
    await expect.poll(() => ChatBox._host?.getBoundingClientRect().bottom).toBeCloseTo(188, 0);
    field.textContent = 'two';
    await tap(ChatBox.query('.hvl-chat-send'));
    await expect.poll(() => said).toEqual(['one', 'two']);
    await tap(ChatBox.query('.hvl-chat-close'));
    await expect.poll(() => find('#mobile-chat-toggle').ariaLabel).toBe('Show chat');
});

test.each([
    ['a whisper that another window begins', () => ChatBox.startWhisper('Hazel')],
    ['Enter', () => window.dispatchEvent(new KeyboardEvent('keydown', { keyCode: 13 }))],
])('%s opens the chat to type in, and Escape closes it', (_, begin) => {
    closeMobileChat();
    begin();
    expect(isShown(ChatBox.query('#chatbox'))).toBe(true);
    expect(ChatBox.getRoot()?.activeElement).toBe(ChatBox.query('.input-chatbox'));
    expect([pressBack(), pressBack()]).toEqual([true, false]);
    expect(isShown(ChatBox.query('#chatbox'))).toBe(false);
    ChatBox.clean();
});

test('Enter in the empty field closes the chat, because the next keys are shortcuts', async () => {
    await userEvent.keyboard('{Enter}hi{Enter}');
    expect(isShown(ChatBox.query('#chatbox'))).toBe(true);
    await userEvent.keyboard('{Enter}');
    expect(isShown(ChatBox.query('#chatbox'))).toBe(false);
});

test('a double tap sends an emotion and types nothing, unless a dialog has frozen the interface', async () => {
    vi.spyOn(Event.prototype, 'timeStamp', 'get').mockReturnValue(0);
    await tap(find('#mobile-emote-toggle'));
    await expect.poll(() => Emoticons.queryAll('canvas').length).toBeGreaterThan(1);
    const [first, second] = Emoticons.queryAll('canvas');
    for (const icon of [second, first, first]) await tap(icon);
    expect(stay.sent(CZ.REQ_EMOTION).map(({ type }) => type)).toEqual([0]);
    expect(ChatBox.query('.input-chatbox').textContent).toBe('');

    Session.FreezeUI = true;
    for (const icon of [second, second]) await tap(icon);
    expect(stay.sent(CZ.REQ_EMOTION)).toHaveLength(1);
    expect(Emoticons.query('.mobile-emotes-hint').textContent).toMatch(/^Close any other dialog/);
});

test('a tap on Loot picks up one item, and a hold gives up on items that cannot be picked up', async () => {
    const item = stay.addUnit(77, { objecttype: ObjectTypes.TYPE_ITEM });
    item.position[0] = 27;
    await tap(find('#pickupButton'));
    expect([toast(), pickUps()]).toEqual(['No loot nearby.', []]);
    item.position[0] = 21;
    find('#pickupButton').click();
    expect(pickUps()).toEqual([77]);

    await input.touch('touchStart', centerOf(find('#pickupButton')));
    await expect.poll(toast, { timeout: 15_000 }).toMatch(/^Cannot collect this item/);
    await input.touch('touchEnd');
    expect(pickUps()).toHaveLength(1 + 5);
});

test('a held Loot waits for the answer before it tries an item again', async () => {
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval'] });
    onTestFinished(() => void vi.useRealTimers());
    const answerPings = () => {
        for (let count = 0; count < 9; count++) onServerTime({ time: 1 });
    };
    answerPings();
    stay.addUnit(77, { objecttype: ObjectTypes.TYPE_ITEM, PosDir: [21, 20, 0] });
    await input.touch('touchStart', centerOf(find('#pickupButton')));
    vi.advanceTimersByTime(5000);
    const tries = [pickUps().length];
    answerPings();
    vi.advanceTimersByTime(700);
    await input.touch('touchEnd');
    expect([...tries, pickUps().length]).toEqual([1, 2]);
});

test("the sidebar creates a party, shows names as plain text, and ends the party's voice chat with the party", async () => {
    await tap(named('Create Party'));
    await expect.poll(() => MobileUI.queryAll('.hvl-panel-footer button')).toHaveLength(1);
    const [field, submit] = [
        MobileUI.query<HTMLInputElement>('.hvl-party-field input'),
        find('.hvl-panel-footer button'),
    ];
    for (const name of ['  ', ' Gleaners ']) {
        field.value = name;
        submit.click();
    }
    expect(stay.sent(CZ.MAKE_GROUP2).map(({ groupName }) => groupName)).toEqual(['Gleaners']);

    const names = () => MobileUI.queryAll('.hvl-party-member b').map(({ textContent }) => textContent);
    joinParty('Rowan', '<img src=x>');
    expect(names()).toEqual(['Rowan', '<img src=x>']);
    expect(named('Invite player').hidden).toBe(false);
    party.addPartyMember({ ...party.members[0], role: 1 });
    party.updateMemberLife(Session.AID, { hp: 7, hp_max: 9 });
    const { value, max } = MobileUI.query<HTMLMeterElement>('.hvl-party-member meter');
    expect([value, max]).toEqual([7, 9]);
    expect([named('Invite player').hidden, find('meter').getAttribute('value')]).toEqual([true, '7']);
    // The next map server sends the party again.
    party.clear();
    expect([serviceCalls, names()]).toEqual([[], []]);
    joinParty('Rowan');
    party.removePartyMember(Session.AID, 'Rowan');
    expect(serviceCalls).toEqual(['left']);
});

test('the pet dialog shows what is known about the pet', async () => {
    const summary = () => {
        find('#hvl-pet-shortcut').click();
        return find('.hvl-pet-summary').textContent;
    };
    expect(summary()).toMatch(/^No pet is currently active/);
    stay.addUnit(88).display.name = 'Burr';
    pet.arrive(88);
    pet.learn({ clevel: 3, friendly: 0 });
    expect(summary()).toBe('Burr\nLevel 3\nHunger: — / 100\nIntimacy: 0');
    pet.setHunger(60);
    expect(find('.hvl-pet-summary').textContent).toContain('Hunger: 60 / 100');
    pet.leave(true);
    expect(summary()).toMatch(/^Burr|^Your pet/);
    // The pet's picture must not fill the whole dialog.
    await expect.poll(() => MobileUI.queryAll('.hvl-panel-footer button')[0]?.offsetHeight).toBe(44);
});

test('a pet action does nothing when another pet is out by then', () => {
    const press = (label: string) =>
        [...Hud.root.querySelectorAll('button')]
            .find(({ ariaLabel, textContent }) => ariaLabel === label || textContent === label)!
            .click();
    for (const laterId of [89, 88]) {
        pet.arrive(88);
        press('Expand pet settings');
        press('Auto Feed');
        pet.arrive(laterId);
        press('Enable Auto Feed');
    }
    expect(stay.sent(CZ.CONFIG)).toMatchObject([{ Config: 2, Value: 1 }]);
});

test('with everything told at once and a full party, nothing lies on anything else, also after a turn', async () => {
    joinParty(...Array.from({ length: 12 }, (_, i) => `Member ${i}`));
    pet.arrive(88);
    for (const window of [PvPCount, QuestWindow, ItemObtain]) window.append();
    PvPCount.setData({ ranking: 3, total: 10 });
    const hunt_list = { 1: { mobName: 'Thistleback', huntCount: 1, maxCount: 5 } };
    const quest = { title: 'Thistles Again', summary: 'Clear the path', hunt_list } as unknown as QuestEntry;
    QuestWindow.setQuestList([quest, quest]);
    const icons = Array.from({ length: 26 }, () => createElement('div', 'state', createElement('canvas')));
    StatusIcons.query('#StatusIcons').replaceChildren(...icons);
    for (let i = 0; i < ADDED_SLOTS; i++) addSkillSlot(TouchSlots.model, 'skills');
    TouchSlots.save();
    onTestFinished(() => {
        for (let i = 0; i < ADDED_SLOTS; i++) removeTouchSlot(TouchSlots.model, 'skills', BASE_SKILL_SLOTS);
        for (const window of [PvPCount, QuestWindow, ItemObtain]) window.remove();
        for (const icon of icons) icon.remove();
    });

    const listTold = () => [
        document.querySelector('.hvl-world-announcement')!,
        find('.touch-toast'),
        ...[PvPCount, ItemObtain, QuestWindow].map(({ _host }) => _host!),
    ];
    const listDock = () => [
        ...['#joystickContainer', '#touch-inventory-button', '.hvl-party-sidebar', '.hvl-pet-controls'].map(find),
        ...(innerHeight > innerWidth ? MobileUI.queryAll('.touch-skills.touch-floating') : []),
        StatusIcons._host!,
    ];
    const findCovered = (parts: readonly Element[]) => {
        const boxes = parts.map((part) => ({ name: part.id || part.className, box: part.getBoundingClientRect() }));
        return boxes.flatMap((one, i) =>
            boxes.slice(i + 1).flatMap((other) => (overlap(one.box, other.box) ? `${one.name} and ${other.name}` : [])),
        );
    };
    for (const [width, height] of [
        [844, 390],
        [390, 844],
        [640, 360],
        [360, 640],
    ]) {
        await setScreen(width, height);
        Announce.say('The forest king has risen in the orchard beyond the mill');
        for (let i = 0; i < 4; i++) ItemObtain.set({ ITID: 501, count: 1 });
        Hud.message('Party name unavailable. Use letters, numbers and spaces, or choose another name.');
        const size = `${width} x ${height}`;
        expect(
            listTold().filter((part) => !isShown(part)),
            size,
        ).toEqual([]);
        await expect
            .poll(() => [...findCovered(listTold()), ...findCovered(listDock())], { message: size })
            .toEqual([]);
        await takeShot(`told-${width}x${height}`);
    }
});

test('with a target, navigation is small, and a tap on it opens the whole window and keeps the target', async () => {
    const view = () => [Navigation.isShown, Navigation.query('canvas').offsetWidth > 200, Navigation.guide.target?.x];
    Navigation.show();
    expect(view()).toEqual([true, true, undefined]);
    Navigation.setNaviInfo('new_zone01,30,20', 'Miller');
    expect(view()).toEqual([true, false, 30]);
    await tap(Navigation.query('canvas'));
    await expect.poll(view).toEqual([true, true, 30]);
    // However slow the machine is, the second of two quick taps comes in time.
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    onTestFinished(() => void vi.useRealTimers());
    const place = centerOf(Navigation.query('.close'));
    await input.tap(place);
    await expect.poll(view).toEqual([true, false, 30]);
    const onPress = vi.fn();
    onTestFinished(listen(window, 'pointerdown', onPress));
    await input.tap(place);
    expect(onPress).not.toHaveBeenCalled();
    vi.runAllTimers();
    vi.useRealTimers();
    await tap(Navigation.query('.close'));
    await expect.poll(() => Navigation.isShown).toBe(false);
    // The menu's entry always leads to the whole window with its search.
    for (const isOpen of [true, false, true]) {
        Navigation.toggle();
        expect(view()).toEqual([isOpen, isOpen, 30]);
    }
    Navigation.setNaviInfo('new_zone01,30,21', 'Miller');
    Navigation.toggle();
    expect(view()).toEqual([true, true, 30]);
});

test.each([
    [390, 844],
    [360, 640],
])("at %i x %i the small map of navigation leaves an NPC's words and buttons free", async (width, height) => {
    await setScreen(width, height);
    NpcBox.show();
    Navigation.show();
    Navigation.setNaviInfo('new_zone01,30,20', 'Miller');
    const [words, map] = [NpcBox, Navigation].map(({ _host }) => _host!.getBoundingClientRect());
    expect([map.height > 0, overlap(words, map)]).toEqual([true, false]);
});

test('the small map of navigation lies beneath later windows, and closes with a target on the last map', () => {
    const isOnTop = () => compareHeights(Navigation._host!, WinStats.getUI()!._host!) < 0;
    for (let i = 0; i < 3; i++) for (const window of [WinStats, Navigation]) window.show();
    Navigation.setNaviInfo('new_zone01,30,20', 'Miller');
    for (const window of [WinStats.getUI()!, Navigation]) window.remove();
    openWithMap(() => Navigation.append());
    WinStats.show();
    expect(isOnTop()).toBe(false);
    Navigation.show();
    expect(isOnTop()).toBe(true);
    Navigation.guide.clear();
    expect(Navigation.isShown).toBe(false);
});

test.each([
    [390, 844],
    [844, 390],
])("at %i x %i the quest list doesn't move when a quest's details open and close", async (width, height) => {
    await setScreen(width, height);
    vi.spyOn(window, 'matchMedia').mockReturnValue({ matches: true } as MediaQueryList); // a touch screen
    Quest.selectSpecificUIVersion(20_180_307);
    Quest.show();
    const place = () => Quest.getUI()!._host!.getBoundingClientRect().toJSON();
    const first = place();
    QuestHelper.show();
    expect([place(), overlap(first, QuestHelper._host!.getBoundingClientRect())]).toEqual([first, false]);
    QuestHelper.hide();
    expect(place()).toEqual(first);
});

test.each([
    [844, 390],
    [667, 375],
    [390, 844],
    [1280, 720],
])('at %i x %i a touch on each control hits that control', async (width, height) => {
    await setScreen(width, height);
    joinParty(...Array.from({ length: 12 }, (_, i) => `Member ${i}`));
    MobileUI.remove();
    MobileUI.append();
    const findCovered = () =>
        [MobileUI, BasicInfoV4, MiniMapV2].flatMap((owner) =>
            owner.queryAll('button, #joystickBase').flatMap((control) => {
                if (!isShown(control) || control.closest('.hvl-party-roster')) return [];
                const { x, y } = centerOf(control);
                return control.contains(owner.getRoot()?.elementFromPoint(x, y) ?? null)
                    ? []
                    : (control.ariaLabel ?? control.id);
            }),
        );
    await expect.poll(findCovered, { timeout: 5000 }).toEqual([]);
    await takeShot(`hud-${width}x${height}`);
});
