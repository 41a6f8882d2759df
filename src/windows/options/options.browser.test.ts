/*
 * Drives the option windows in a real browser and compares what they store with what is in use.
 * The helpers press Escape, find controls by name and change values through change events, as a
 * player's input would. The tests then read the preference records, the visible buttons or the
 * calls to a spy. Some follow one window over several steps, so the order of the lines within a
 * test matters.
 */
import { expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { setScreen, takeShot, useSampleGame } from '../../../tools/testing/useSampleGame';
import { BrowserContext } from '../../core/BrowserContext';
import { MemoryManager } from '../../core/files/MemoryManager';
import { ConfigStore } from '../../core/state/ConfigStore';
import { AudioPreferences } from '../../preferences/AudioPreferences';
import { GraphicsPreferences } from '../../preferences/GraphicsPreferences';
import { Sound } from '../../renderer/audio/Sound';
import type { GUIComponent } from '../../ui/window/GUIComponent';
import { Equipment } from '../items/Equipment/Equipment';
import { Escape } from './Escape/Escape';
import { FPS } from './FPS/FPS';
import { GraphicsOption } from './GraphicsOption/GraphicsOption';
import { dropSprites } from './graphicsActions';
import { SoundOption } from './SoundOption/SoundOption';

useSampleGame({ sprites: true });

const pressEscape = () => window.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape' }));
/**
 * Lists the visible menu buttons by their second class, which is therefore the name that the
 * expected lists use.
 */
const offered = () =>
    Escape.queryAll('ui-button')
        .filter((button) => button.checkVisibility())
        .map(({ classList }) => classList[1]);
const controlOf = (owner: GUIComponent, name: string) => owner.query<HTMLInputElement>(`[name="${name}"]`);

/**
 * Setting a value from a script fires no event, so the change event that the controls listen for
 * is sent by hand.
 */
function choose(owner: GUIComponent, name: string, value: string): void {
    Object.assign(controlOf(owner, name), { value }).dispatchEvent(new Event('change'));
}

test('the menu keeps the buttons for a dead character until it is reset', () => {
    Escape.append();
    expect(offered()).toEqual([]);
    Escape.showDeathMenu(false);
    Escape.query('.cancel').click();
    pressEscape();
    // Cancelling and opening again with Escape must not bring back the normal buttons.
    expect(offered()).toEqual(['savepoint', 'charselect', 'exit', 'cancel']);
    Escape.showDeathMenu(true);
    expect(offered()[0]).toBe('resurection');
    Escape.resetMenu();
    pressEscape();
    expect(offered()).toEqual(['charselect', 'graphics', 'sound', 'hotkey', 'exit', 'cancel']);
});

test('muted effects keep their volume', async () => {
    Escape.show();
    Escape.query('.sound').click();
    choose(SoundOption, 'Sound.volume', '80');
    controlOf(SoundOption, 'Sound.play').click();
    // The slider's 80 is stored as 0.8, and switching the effects off must leave that number
    // alone.
    expect(AudioPreferences.Sound).toEqual({ play: false, volume: 0.8 });
    controlOf(SoundOption, 'Sound.play').click();
    expect([AudioPreferences.Sound.play, Sound.volume]).toEqual([true, 0.8]);
    await takeShot('escape-sound');
    Escape.query('.sound').click();
    expect([SoundOption.isShown, Escape.isShown]).toEqual([false, true]);
});

test('graphics options are stored as numbers, texts and switches, and a reset does not change the render scale in use', async () => {
    await setScreen(640, 360);
    GraphicsOption.append();
    // Sent as text, as an element holds them; the record must get the numbers 50, 30 and -0.3,
    // while 'alpha' stays text.
    const choices = { quality: '50', fpslimit: '30', occluderFade: 'alpha', vibrance: '-0.3' };
    for (const [name, value] of Object.entries(choices)) choose(GraphicsOption, name, value);
    controlOf(GraphicsOption, 'bloom').click();
    controlOf(GraphicsOption, 'fps').click();
    expect(GraphicsPreferences).toMatchObject({
        quality: 50,
        fpslimit: 30,
        occluderFade: 'alpha',
        vibrance: -0.3,
        bloom: true,
    });
    await takeShot('graphics-basic');
    GraphicsOption.query('[data-tab="advanced"]').click();
    await takeShot('graphics-advanced');
    expect(GraphicsOption.query('.close').getBoundingClientRect().right).toBeLessThanOrEqual(640);
    GraphicsOption.query('.reset').click();
    expect(GraphicsPreferences).toMatchObject(GraphicsPreferences.defaults);
    // The record is back at its defaults, but ConfigStore still holds the 50 chosen above, because
    // resetGraphics does not call applyQuality.
    expect([controlOf(GraphicsOption, 'bloom').checked, ConfigStore.get('quality')]).toEqual([false, 50]);
    FPS.remove();
    FPS.append();
    expect(FPS.isShown).toBe(true);
});

test('the page of damage numbers follows a reset', () => {
    Equipment.selectUIVersion();
    Equipment.prepare();
    // A function, so that the marks are read afresh after the click and after the reset.
    const marked = () => Equipment.queryAll('.skin-option').map(({ classList }) => classList.contains('active'));
    Equipment.queryAll('.skin-option')[1].click();
    expect(marked().indexOf(true)).toBe(1);
    GraphicsOption.append();
    GraphicsOption.query('.reset').click();
    expect(marked().indexOf(true)).toBe(0);
});

test('new filtering drops the loaded sprites, and sprites that are still loading arrive', () => {
    const onLoad = vi.fn();
    // Asked for but not yet set, so this sprite is still loading when dropSprites runs; its
    // callback must fire once all the same.
    MemoryManager.get('coming.spr', onLoad);
    MemoryManager.set('here.spr', { frames: [] });
    dropSprites();
    MemoryManager.set('coming.spr', { frames: [] });
    expect([onLoad.mock.calls.length, MemoryManager.exist('here.spr')]).toEqual([1, false]);
});

test('choosing a resolution ends the full screen, and resizes only a pop-up window', async () => {
    // Replaced so that the test page keeps its size and the calls can be counted.
    const resize = vi.spyOn(window, 'resizeTo').mockReturnValue();
    GraphicsOption.append();
    // The browser allows full screen only after a real press.
    await userEvent.click(GraphicsOption.query('[data-tab="basic"]'));
    choose(GraphicsOption, 'screensize', 'full');
    await expect.poll(BrowserContext.isFullScreen, { timeout: 20_000 }).toBe(true);
    choose(GraphicsOption, 'screensize', '800x600');
    await expect.poll(BrowserContext.isFullScreen, { timeout: 20_000 }).toBe(false);
    const popUp = vi.spyOn(BrowserContext.Is, 'POPUP', 'get').mockReturnValue(true);
    choose(GraphicsOption, 'screensize', '650x480');
    // One call in all: 800x600 was chosen before POPUP was true, so it ended the full screen
    // without resizing.
    expect(resize.mock.calls).toEqual([[650, 480]]);
    for (const spy of [resize, popUp]) spy.mockRestore();
});
