import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { useHandlers } from '../../../tools/testing/useHandlers';
import { setScreen, takeShot, tap } from '../../../tools/testing/useSampleGame';
import { MobileUI } from '../../controls/touch/MobileUI/MobileUI';
import { Session } from '../../core/state/Session';
import { spans } from '../../core/state/spans';
import { getPlayer } from '../../entities/getPlayer';
import { ChatType } from '../../player/chat/lineKinds';
import { AudioPreferences } from '../../preferences/AudioPreferences';
import { GraphicsPreferences } from '../../preferences/GraphicsPreferences';
import { MapPreferences } from '../../preferences/MapPreferences';
import { Sound } from '../../renderer/audio/Sound';
import { Camera } from '../../renderer/camera/Camera';
import { Announce } from '../../windows/chat/Announce';
import { ChatBox } from '../../windows/chat/ChatBox/ChatBox';
import { ItemObtain } from '../../windows/items/ItemObtain/ItemObtain';
import { MapName } from '../../windows/navigation/MapName/MapName';
import { Escape } from '../../windows/options/Escape/Escape';
import { GraphicsOption } from '../../windows/options/GraphicsOption/GraphicsOption';
import { installSocialButtons } from '../chat/installSocialButtons';
import { toPaneLine } from '../chat/paneLines';
import { Hud } from '../hud/Hud';
import { installOnlineTouchControls } from '../hud/installOnlineTouchControls';
import { installMobilePickupNotifications } from '../notices/installMobilePickupNotifications';
import { installWorldAnnouncementBanner } from '../notices/installWorldAnnouncementBanner';
import { loadHudOpacity } from './hudOpacity';

useHandlers([], { config: { enableMapName: true } });

const texts = (selector: string) => MobileUI.queryAll(selector).map(({ textContent }) => textContent);
const named = (label: string) => MobileUI.query<HTMLInputElement>(`[aria-label="${label}"]`);
const button = (text: string) =>
    MobileUI.queryAll('.touch-dialog button').find(({ textContent }) => textContent === text)!;

function openSettings(section: string): void {
    window.dispatchEvent(new Event('hvl-open-settings'));
    button(section).click();
}

function enter(label: string, value: string): void {
    const control = Object.assign(named(label), { value });
    for (const type of ['input', 'change']) control.dispatchEvent(new Event(type));
}

function pickUp(count: number): void {
    ItemObtain.append();
    ItemObtain.set({ ITID: 501, IsIdentified: true, count });
}

beforeAll(() => {
    installSocialButtons({ openEmotes() {} });
    installOnlineTouchControls();
    installWorldAnnouncementBanner();
    installMobilePickupNotifications();
});

beforeEach(async () => {
    await setScreen(844, 390);
    Object.assign(Session, { Playing: true, GID: 7 });
    MobileUI.append();
});

afterEach(() => {
    vi.restoreAllMocks();
    vi.useRealTimers();
});

test('a preset is kept when the tab changes, dropped by Done, and once applied kept on the next map', () => {
    expect(GraphicsPreferences.fpslimit).toBe(30);
    MapPreferences.effect = false;
    openSettings('Graphics');
    enter('Phone preset', 'modern');
    for (const tab of ['Stick', 'Graphics']) button(tab).click();
    expect([named('Phone preset').value, named('FPS limit').value]).toEqual(['modern', '60']);
    button('Done').click();
    expect([GraphicsPreferences.fpslimit, MapPreferences.effect]).toEqual([30, false]);

    openSettings('Graphics');
    enter('Phone preset', 'modern');
    enter('Render scale (%)', '50');
    button('Apply').click();
    MobileUI.remove();
    MobileUI.append();
    expect(JSON.parse(localStorage.Graphics)).toMatchObject({ fpslimit: 60, quality: 50 });
    expect([GraphicsPreferences.quality, MapPreferences.effect]).toEqual([50, true]);
    expect(localStorage.getItem('hvl-mobile-performance-preset')).toBe('custom');
});

test('a preset is kept at the next Apply, and culling on the next map', () => {
    openSettings('Graphics');
    enter('Phone preset', 'modern');
    button('Apply').click();
    named('Viewport culling').click();
    button('Apply').click();
    MobileUI.remove();
    MobileUI.append();
    openSettings('Graphics');
    expect(named('Phone preset').value).toBe('modern');
    expect([GraphicsPreferences.performanceMode, named('Viewport culling').checked]).toEqual([true, true]);
});

test.each(['', 'x', '24', '100.5'])('a stored opacity of "%s" counts as 100', (text) => {
    localStorage.setItem('hvl-mobile-hud-opacity', text);
    expect(loadHudOpacity()).toBe(100);
});

test("the details chosen in the game's own graphics settings are kept on the next map", () => {
    openSettings('Graphics');
    enter('Phone preset', 'modern');
    button('Apply').click();
    GraphicsOption.append();
    const slider = GraphicsOption.query<HTMLInputElement>('[name=quality]');
    slider.value = '60';
    slider.dispatchEvent(new Event('change'));
    MobileUI.remove();
    MobileUI.append();
    expect(GraphicsPreferences.quality).toBe(60);
    openSettings('Graphics');
    expect([named('Phone preset').value, named('Render scale (%)').value]).toEqual(['custom', '60']);
});

test('when storage is full, opacity and volume are kept until the app is closed', () => {
    vi.spyOn(console, 'warn').mockImplementation(() => {});
    vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
        throw new Error('full');
    });
    openSettings('Basic');
    enter('Sound effects volume (%)', '80');
    for (let i = 0; i < 2; i++) named('Sound effects').click();
    expect([AudioPreferences.Sound, Sound.volume]).toEqual([{ play: true, volume: 0.8 }, 0.8]);
    button('Stick').click();
    enter('HUD opacity (%)', '25');
    const opacities = [Hud.rail, MobileUI.query('.touch-dialog')].map((part) => getComputedStyle(part).opacity);
    expect([loadHudOpacity(), ...opacities]).toEqual([25, '0.25', '1']);
    button('Reset HUD opacity').click();
    expect(named('HUD opacity (%)').value).toBe('100');
});

test('the chosen camera view is applied again on a new map, but not on the same one', async () => {
    const arriveAt = async (currentMap: string) => {
        MobileUI.remove();
        Object.assign(Camera, { currentMap, altitudeRange: -65 });
        MobileUI.append();
        await null;
    };
    await arriveAt('one.gat');
    await tap(named('Camera views'));
    button('Angled').click();
    Camera.zoomFinal = 200;
    await arriveAt('one.gat');
    expect(Camera.zoomFinal).toBe(200);
    Camera.angleFinal = [0, 0];
    await arriveAt('two.gat');
    expect([Camera.zoomFinal, ...Camera.angleFinal]).toEqual([125, 247, 45]);
});

test.each([
    ['^FF0000a &amp; <b>b</b><img src=x onerror=alert(1)>', ChatType.PUBLIC, { kind: '', text: 'a & b' }, true],
    ['Hazel : see <mill> >_<you', ChatType.PUBLIC, { kind: '', text: 'Hazel : see <mill> >_<you' }],
    ['x'.repeat(140), ChatType.PARTY | ChatType.GUILD, { kind: 'p', text: 'x'.repeat(140) }],
    ['x'.repeat(141), ChatType.PRIVATE | ChatType.PARTY, { kind: 'w', text: `${'x'.repeat(139)}…` }],
    ['saved', ChatType.INFO, undefined],
    [
        Array.from({ length: 500 }, (_, i) => `<b a=${i}>`).join('') + '<p>'.repeat(1300),
        ChatType.PUBLIC,
        expect.objectContaining({ kind: '' }),
        true,
    ],
    ['^000000 ', ChatType.PUBLIC, undefined],
])('prepares a chat line for the pane, case %#', (text, type, line, isMarkup = false) => {
    expect(toPaneLine(text, type, isMarkup)).toEqual(line);
});

test('the chat pane shows no lines of the character played before', () => {
    ChatBox.addText('Hazel : between us', ChatType.PRIVATE);
    spans.stay.end();
    expect(texts('.hvl-chat-pane.empty')).toEqual(['Tap to chat']);
    ChatBox.addText('Fern : good morning', ChatType.PUBLIC);
    expect(texts('.hvl-chat-pane:not(.empty)')).toEqual(['Fern : good morning']);
});

test('announcements are shown one after the other, and of picked-up items the four newest cards stay', () => {
    vi.useFakeTimers();
    const banner = document.querySelector<HTMLElement>('.hvl-world-announcement')!;
    for (const text of ['^FF0000one\0', ' ^000000', 'two']) Announce.say(text);
    for (const count of [1, 2, 0, 4, 1000]) pickUp(count);
    expect([banner.textContent.replace(/\s/g, ''), Announce.isShown]).toEqual(['one+1', false]);
    expect(ItemObtain.queryAll('.wo-item-count').map((badge) => badge.textContent)).toEqual([
        '+1,000',
        '+4',
        '+1',
        '+2',
    ]);
    vi.advanceTimersByTime(7000);
    expect([banner.textContent.trim(), ItemObtain.isShown]).toEqual(['two', false]);
    vi.advanceTimersByTime(7000);
    expect(banner.hidden).toBe(true);
});

test('an announcement makes room for the name of a new map, and is shown again after it', () => {
    const banner = document.querySelector<HTMLElement>('.hvl-world-announcement')!;
    Announce.say('Twice the drops');
    MapName.setMap('new_zone01.gat');
    MapName.append();
    expect([MapName.isShown, banner.hidden]).toEqual([true, true]);
    MapName.remove();
    expect([banner.hidden, banner.textContent.trim()]).toEqual([false, 'Twice the drops']);
});

test('a long announcement leaves most of a small phone free', async () => {
    await setScreen(640, 360);
    Announce.say('Bring your wool, your bells and a friend to the fair. '.repeat(3));
    expect(document.querySelector<HTMLElement>('.hvl-world-announcement')!.offsetHeight).toBeLessThan(90);
});

test.each([
    [844, 390],
    [390, 844],
])('the chat pane shows the last three lines, and the dialogs fit, at %i x %i', async (width, height) => {
    await setScreen(width, height);
    for (const type of [2, 4, 8, 16]) ChatBox.addText(`Rowan : line ${type}`, type);
    expect(texts('.hvl-chat-pane .l')).toEqual([4, 8, 16].map((type) => `Rowan : line ${type}`));
    Announce.say('The mill opens its doors at noon.');
    pickUp(3);
    await takeShot(`pane-${width}`);
    for (const open of [() => openSettings('Graphics'), () => named('Messages').click()]) {
        open();
        const panel = MobileUI.query('.touch-dialog-panel');
        await takeShot(`${panel.classList[1]}-${width}`);
        expect([panel.scrollWidth, panel.scrollHeight]).toEqual([panel.clientWidth, panel.clientHeight]);
    }
});

test('the Settings button opens the death menu again for a dead player', () => {
    const player = getPlayer()!;
    Escape.append();
    Escape.showDeathMenu(false);
    Escape.query('.cancel').click();
    player.action = player.ACTION.DIE;
    window.dispatchEvent(new Event('hvl-open-settings'));
    expect([Escape.isShown, Escape.query('.savepoint').hidden, Hud.dialogs.isOpen]).toEqual([true, false, false]);
});
