import { beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import { centerOf, setScreen, takeShot, tap, useSampleGame } from '../../../tools/testing/useSampleGame';
import type { CharacterInfo } from '../../core/state/CharacterInfo';
import { CharCreatev4 } from '../../windows/login/CharCreate/CharCreate';
import { CharSelectV4 } from '../../windows/login/CharSelect/CharSelect';
import { installMobileCharacterSelect } from './installMobileCharacterSelect';
import { installModernCharacterCreate } from './installModernCharacterCreate';

useSampleGame({ sprites: true });

const SCREENS = [
    [844, 390],
    [667, 375],
    [390, 844],
    [1280, 720],
] as const;
const FIGURES = { level: 12, joblevel: 7, hp: 240, maxhp: 310, sp: 20, maxsp: 31, exp: 1234, Str: 9, Agi: 8, Vit: 7 };
const character = (CharNum: number, name: string, more = {}) =>
    ({ GID: 100 + CharNum, CharNum, name, job: 0, head: 1, sex: 1, ...FIGURES, ...more }) as CharacterInfo;
const rows = () => CharSelectV4.queryAll('.wo-character-row:not([hidden])');
const primary = () => CharSelectV4.query<HTMLButtonElement>('.wo-character-primary');
const hasPaint = (canvas: HTMLCanvasElement) =>
    canvas.getContext('2d')!.getImageData(0, 0, canvas.width, canvas.height).data.some(Boolean);

function listUnreachable(controls: readonly HTMLElement[]): string[] {
    const isHit = (control: HTMLElement) => {
        const { x, y } = centerOf(control);
        return control.contains((control.getRootNode() as ShadowRoot).elementFromPoint(x, y));
    };
    return controls.filter((control) => control.checkVisibility() && !isHit(control)).map(({ className }) => className);
}

function showLobby(): void {
    const charInfo = [character(0, 'Rowan'), character(1, '<b>Ash</b>', { DeleteDate: 99 }), character(3, ' ')];
    CharSelectV4.append();
    CharSelectV4.setInfo({ TotalSlotNum: 9, PremiumStartSlot: 3, charInfo });
    CharSelectV4.selectSlot(0);
}

beforeAll(() => {
    for (let i = 0; i < 2; i++) installMobileCharacterSelect();
    installModernCharacterCreate();
});

test("the lobby enters the game, creates a character and cancels a deletion by the game's window", async () => {
    await setScreen(844, 390);
    const asked: unknown[] = [];
    CharSelectV4.onConnectRequest = ({ name }) => asked.push(name);
    CharSelectV4.onCreateRequest = CharSelectV4.onCancelDeleteRequest = (id) => asked.push(id);
    showLobby();
    const names = rows().map((row) => row.querySelector('strong')?.textContent);
    expect(names).toEqual(['Rowan', '<b>Ash</b>', ...Array(10).fill('Create')]);
    await tap(primary());
    await tap(rows()[2]);
    await expect.poll(() => primary().textContent).toBe('+  Create Character');
    await tap(primary());
    await tap(rows()[1]);
    await expect.poll(() => primary().disabled).toBe(true);
    expect(CharSelectV4.query('.wo-deletion-wait').textContent).toMatch(/^Can be deleted in 00:01:\d\d$/);
    await takeShot('lobby-deletion');
    const cancel = CharSelectV4.query('[data-native="canceldelete"]');
    // For a moment after the lobby has opened, it takes no press.
    await expect.poll(() => listUnreachable([cancel])).toEqual([]);
    await tap(cancel);
    await expect.poll(() => asked).toEqual(['Rowan', 2, 101]);
    expect(primary().disabled).toBe(false);
});

test('on an upright phone, a long name leaves the level in sight, and stands in full in the details', async () => {
    await setScreen(360, 640);
    const name = 'WWWWWWWWWWWWWWWWWWWWWWWW';
    CharSelectV4.append();
    CharSelectV4.setInfo({ TotalSlotNum: 9, PremiumStartSlot: 3, charInfo: [character(0, name)] });
    CharSelectV4.selectSlot(0);
    await takeShot('lobby-long-name');
    const [row] = rows();
    const [level, card] = [row.querySelector('small')!, row].map((part) => part.getBoundingClientRect());
    expect(level.bottom).toBeLessThanOrEqual(card.bottom);
    const full = CharSelectV4.query('.wo-character-summary strong');
    expect([full.textContent, full.scrollHeight]).toEqual([name, full.clientHeight]);
});

test('the arrows stop at the first and last slot, and nothing works while the window is disabled', () => {
    const press = (key: string) => CharSelectV4.onKeyDown(new KeyboardEvent('keydown', { key }));
    showLobby();
    press('ArrowUp');
    expect(CharSelectV4.selectedSlot).toBe(0);
    for (let i = 0; i < 20; i++) press('ArrowRight');
    CharSelectV4.setUIEnabled(false);
    press('ArrowLeft');
    expect([CharSelectV4.selectedSlot, CharSelectV4.queryAll('.wo-character-select button:enabled')]).toEqual([11, []]);
    CharSelectV4.setUIEnabled(true);
    CharSelectV4.setInfo({ TotalSlotNum: 3, PremiumStartSlot: 0 });
    expect(rows().map((row) => row.ariaSelected)).toEqual(['false', 'false', 'true']);
});

test('until the characters have come, the lobby offers no slot, and only leads back', async () => {
    const listOffers = () => {
        const buttons = CharSelectV4.queryAll('.wo-character-select button:enabled');
        return buttons.filter((button) => button.checkVisibility()).map(({ ariaLabel }) => ariaLabel);
    };
    await setScreen(360, 640);
    CharSelectV4.append();
    CharSelectV4.setInfo({ TotalSlotNum: 9, PremiumStartSlot: 0 });
    CharSelectV4.setLoading(true);
    expect(listOffers()).toEqual(['Back']);
    expect(CharSelectV4.query('.wo-character-summary').textContent).toBe('Loading characters…');
    await takeShot('lobby-loading');
    CharSelectV4.setLoading(false);
    expect(listOffers()).toHaveLength(11);
});

test('the form creates a human with the chosen looks', async () => {
    await setScreen(844, 390);
    let made: unknown[] = [];
    CharCreatev4.onCharCreationRequest = (name, ...values) => (made = [name, ...values.slice(6)]);
    CharCreatev4.append();
    CharCreatev4.query('#doram_race').click();
    CharCreatev4.query<HTMLInputElement>('#char_name').value = 'Fern';
    await tap(CharCreatev4.query('.female_button'));
    await expect.poll(() => CharCreatev4.query('#human_female').hidden).toBe(false);
    await tap(CharCreatev4.query('#human_female [aria-label="Hairstyle 3"]'));
    await tap(CharCreatev4.query('[aria-label="Hair color 2"]'));
    await expect.poll(() => CharCreatev4.query<HTMLInputElement>('[id="2_color"]').checked).toBe(true);
    CharCreatev4.query('.make').dispatchEvent(new KeyboardEvent('keydown', { key: ' ' }));
    expect(made).toEqual(['Fern', 3, 2, 0, 0]);
});

test('a second press on "Create Character" does not delete the new character', async () => {
    await setScreen(844, 390);
    vi.useFakeTimers();
    onTestFinished(() => void vi.useRealTimers());
    showLobby();
    const after = (ms: number) => {
        vi.advanceTimersByTime(ms);
        return listUnreachable(CharSelectV4.queryAll('[data-native="delete"]')).length;
    };
    expect([after(200), after(600)]).toEqual([1, 0]);
});

test.each(SCREENS)('every control of both screens can be reached at %i x %i', async (width, height) => {
    await setScreen(width, height);
    showLobby();
    await expect.poll(() => hasPaint(CharSelectV4.query('.wo-character-thumb canvas')), { timeout: 20_000 }).toBe(true);
    await takeShot(`lobby-${width}`);
    await expect.poll(() => listUnreachable(CharSelectV4.queryAll('.wo-character-select button'))).toEqual([]);
    CharSelectV4.remove();
    CharCreatev4.append();
    await takeShot(`create-${width}`);
    const controls = '.btn, .gender label, .rot_left, .rot_right, #char_name, .wo-hair-next, .style1, .cstyle00';
    expect(listUnreachable(CharCreatev4.queryAll(controls))).toEqual([]);
});
