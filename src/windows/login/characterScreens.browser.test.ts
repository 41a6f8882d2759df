/*
 * Plays the login, character selection and character creation windows in a browser, with typed
 * keys and clicks, and compares what they ask for with what they show. Each group has a function
 * that sets the packet version, lets the window pick its layout, replaces its callbacks with
 * recorders and then appends it. The windows are shared by all the tests, so these functions must
 * assign the callbacks anew each time. What a test leaves mocked, or open as a message box, is
 * cleared after it.
 */
import { afterEach, describe, expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { setScreen, takeShot, useSampleGame } from '../../../tools/testing/useSampleGame';
import { clock } from '../../core/clock';
import type { CharacterInfo } from '../../core/state/CharacterInfo';
import { PACKETVER } from '../../core/state/PACKETVER';
import { getMessage } from '../../db/lookups/messages';
import type { GUIComponent } from '../../ui/window/GUIComponent';
import { CharCreate } from './CharCreate/CharCreate';
import { CharSelect } from './CharSelect/CharSelect';
import { WinLogin } from './WinLogin/WinLogin';

useSampleGame({ sprites: true });

const findBox = (name: string) => document.getElementById(name)?.shadowRoot;
/**
 * With no such box open this does nothing, so it can be called without asking first. In an open
 * box the button with that number must exist.
 */
const pressInBox = (name: string, button: number) => findBox(name)?.querySelectorAll('button')[button].click();
const press = (element: Element) => element.dispatchEvent(new MouseEvent('mousedown', { bubbles: true }));
const textOf = (window: GUIComponent, selector: string) => window.query(selector).textContent;
/**
 * An untouched canvas consists of zero bytes, so one byte that is not zero proves that something
 * was drawn.
 */
const hasFigure = (canvas: HTMLCanvasElement) =>
    canvas.getContext('2d')!.getImageData(0, 0, canvas.width, canvas.height).data.some(Boolean);

afterEach(() => {
    vi.restoreAllMocks();
    pressInBox('WinMSG', 0);
});

describe('logging in', () => {
    function openLogin(date = 20_250_716) {
        PACKETVER.value = date;
        WinLogin.selectUIVersion();
        const requests = vi.fn();
        WinLogin.onConnectionRequest = requests;
        // Escape only calls this callback, so the test itself has to take the window away.
        WinLogin.onExitRequest = () => WinLogin.remove();
        WinLogin.append();
        return requests;
    }

    // The first date is the day before the first dated layout of WinLogin, and the second lies
    // after the last one.
    test.each([20_181_113, 20_250_716])('the id is remembered and the password is not, at %i', async (date) => {
        const requests = openLogin(date);
        await userEvent.keyboard('miller{Tab}flour');
        await takeShot(`login-${date}`, WinLogin);
        await userEvent.keyboard('{Enter}');
        expect(requests.mock.calls).toEqual([['miller', 'flour']]);
        WinLogin.remove();
        // The whole storage is searched, so the password would be found under any key.
        expect(JSON.stringify(localStorage)).not.toContain('flour');

        WinLogin.append();
        // The order is reversed now. With "miller" remembered, typing starts in the password
        // field, so "rye" is the password. Tab then moves to the id and selects it, and "baker"
        // replaces "miller".
        await userEvent.keyboard('rye{Tab}baker{Enter}');
        expect(requests).toHaveBeenLastCalledWith('baker', 'rye');
    });

    test('the id is forgotten only by connecting with the toggle off', async () => {
        openLogin();
        await userEvent.keyboard('miller{Enter}');
        // Turns the toggle off, ends with the given key and reads the id that the window shows
        // when appended again.
        const idAfter = async (key: string) => {
            press(WinLogin.query('.save'));
            await userEvent.keyboard(key);
            WinLogin.append();
            return WinLogin.query<HTMLInputElement>('.user').value;
        };
        // The calls run one after the other. Escape stores nothing, so "miller" returns and the
        // toggle is on again. The second press turns it off once more, and Enter then stores an
        // empty id.
        expect([await idAfter('{Escape}'), await idAfter('{Enter}')]).toEqual(['miller', '']);
    });
});

describe('choosing a character', () => {
    const [DIRECT, GATED, PAGED, BALLS, GRID] = [20_100_101, 20_100_720, 20_120_101, 20_150_513, 20_250_716];
    // The GID is 100 plus the slot, so a request for 101 can be told to mean slot 1. The fields in
    // "more" are spread last and win over every default, the name included.
    const character = (CharNum: number, more: Partial<CharacterInfo> = {}) =>
        ({
            ...{
                GID: 100 + CharNum,
                CharNum,
                name: `Hero ${CharNum}`,
                job: 0,
                head: CharNum + 1,
                headpalette: CharNum % 9,
            },
            ...{ level: 12, exp: 3400, hp: 140, sp: 21, lastMap: 'new_zone01.gat', effectState: 0 },
            ...{ Str: 9, Agi: 8, Vit: 7, Int: 1, Dex: 6, Luk: 2, ...more },
        }) as CharacterInfo;

    // The recorders are in place before the window is appended, and the characters are set before
    // slot 0 is selected. All requests go into one list, so comparing it checks their order too,
    // and that nothing else was asked.
    function openSelect(date: number, charInfo: CharacterInfo[], TotalSlotNum?: number) {
        PACKETVER.value = date;
        CharSelect.selectUIVersion();
        const asked: unknown[][] = [];
        CharSelect.onConnectRequest = ({ GID, sex }) => asked.push(['enter', GID, sex]);
        CharSelect.onCreateRequest = (slot) => asked.push(['create', slot]);
        CharSelect.onDeleteRequest = (GID) => asked.push(['delete', GID]);
        CharSelect.onDeleteReqDelay = (GID) => asked.push(['reserve', GID]);
        CharSelect.onCancelDeleteRequest = (GID) => asked.push(['keep', GID]);
        CharSelect.onExitRequest = () => asked.push(['exit']);
        CharSelect.setUIEnabled(true);
        CharSelect.append();
        CharSelect.setInfo({ TotalSlotNum, PremiumStartSlot: 0, charInfo, sex: 1 });
        CharSelect.selectSlot(0);
        return asked;
    }
    // Names come out in the order of this list, not in that of the screen. A layout may have
    // several buttons of one name, and one visible button is enough.
    const shownButtons = () =>
        ['ok', 'make', 'delete', 'canceldelete', 'finaldelete'].filter((name) =>
            CharSelect.queryAll(`.${name}`).some((button) => button.checkVisibility()),
        );

    test.each([
        [DIRECT, ['ok', 'delete']],
        [GATED, ['ok', 'finaldelete']],
        [PAGED, ['ok', 'delete']],
        [BALLS, ['ok', 'delete']],
        [GRID, ['ok', 'delete']],
    ])('the layout of %i shows the character and enters with it', async (date, buttons) => {
        // The tags in the name must appear as text; read as markup, only "x" would be left. The
        // sex of 99 must not be sent either: the request carries the 1 given to setInfo.
        const first = character(0, { name: '<b>x</b>', sex: 99, accessory: 9001 });
        const asked = openSelect(date, [first, character(1, { DeleteDate: 3725, sex: 0 })]);
        // The figure is drawn some time after the window appears, so the canvas is asked
        // repeatedly.
        await expect.poll(() => hasFigure(CharSelect.query('canvas'))).toBe(true);
        await takeShot(`select-${date}`);
        expect([textOf(CharSelect, '.name'), textOf(CharSelect, '.map')]).toEqual(['<b>x</b>', 'Hearth Meadow']);
        expect(shownButtons()).toEqual(buttons);
        await userEvent.keyboard('{Enter}');
        // The third canvas belongs to slot 2, which is empty, so the double click asks to create a
        // character there.
        await userEvent.dblClick(CharSelect.queryAll('canvas')[2], { position: { x: 10, y: 10 } });
        expect(asked).toEqual([
            ['enter', 100, 1],
            ['create', 2],
        ]);
    });

    // Nine slots would fill three pages of three, but the character in slot 13 needs a fifth page,
    // which makes 15 slots. Left from slot 0 goes round to slot 14, which is empty and so offers
    // only "make".
    test('there are enough pages for every character, and the arrow keys go round', async () => {
        openSelect(PAGED, [character(0), character(13)], 9);
        const page = () => ['.number', '.current', '.count'].map((selector) => textOf(CharSelect, selector));
        await userEvent.keyboard('{ArrowLeft}');
        expect([page(), shownButtons()]).toEqual([['2 / 15', '5', '5'], ['make']]);
        CharSelect.addCharacter(character(14));
        // A second character for slot 14 replaces the first, so the count is 3 and not 4.
        CharSelect.addCharacter(character(14, { name: 'Later' }));
        expect([page()[0], textOf(CharSelect, '.name'), shownButtons()]).toEqual(['3 / 15', 'Later', ['ok', 'delete']]);
        // Without charInfo the earlier characters no longer count. Four slots need two pages,
        // whereas slot 14 would have kept five.
        CharSelect.setInfo({ TotalSlotNum: 4, PremiumStartSlot: 0 });
        expect(page()[2]).toBe('2');
    });

    // Each row gives the date, the server's answer, the slots that are still filled and the
    // message shown, if any. The same answer can mean opposite things: -1 removes the character at
    // the DIRECT date and changes nothing at the GRID date, while 1 removes it only at the latter.
    test.each([
        [DIRECT, -1, [1], undefined],
        [DIRECT, -2, [0, 1], undefined],
        [DIRECT, 1, [0, 1], 301],
        [GRID, 1, [1], undefined],
        [GRID, -1, [0, 1], undefined],
        [GRID, 5, [0, 1], 1822],
        [GRID, 2, [0, 1], 1821],
    ])('at %i the answer %i is about the character asked about', async (date, code, slots, message) => {
        const asked = openSelect(date, [character(0), character(1)]);
        // Enter answers the question that Delete has opened. It must not reach the selection as
        // well, which would add an "enter" request.
        await userEvent.keyboard('{Delete}{Enter}');
        expect(asked).toEqual([['delete', 100]]);
        // The selection moves on before the answer arrives. An answer applied to the selected slot
        // would remove character 1 instead of character 0.
        CharSelect.selectSlot(1);
        CharSelect.deleteAnswer(code);
        expect([...CharSelect.characters.keys()]).toEqual(slots);
        // Without an expected message both sides are undefined, which proves that no box is open.
        expect(findBox('WinMSG')?.querySelector('.text')?.textContent).toBe(message && getMessage(message));
        pressInBox('WinMSG', 0);
        await userEvent.keyboard('{Enter}');
        expect(asked.at(-1)).toEqual(['enter', 101, 1]);
    });

    test('a reserved deletion goes on while the grid is hidden, prevents entering, and can be cancelled', async () => {
        const now = vi.spyOn(clock, 'systemTime').mockReturnValue(1_700_000_000_000);
        const asked = openSelect(GRID, [character(0), character(1)]);
        CharSelect.query('.delete').click();
        CharSelect.selectSlot(1);
        // The answer holds the seconds left, not a date. Of 3730 seconds, 3725 remain after the
        // five that pass while the window is removed, which is 1 hour, 2 minutes and 5 seconds.
        // Slot 1 is selected when it arrives, yet it belongs to slot 0.
        CharSelect.reqdeleteAnswer({ Result: 1, DeleteReservedDate: 3730 });
        CharSelect.selectSlot(0);
        CharSelect.remove();
        now.mockReturnValue(1_700_000_005_000);
        CharSelect.append();
        expect(textOf(CharSelect, '.timedelete.slot0')).toBe('01:02:05');
        expect(shownButtons()).toEqual(['ok', 'canceldelete', 'finaldelete']);
        // Adds nothing to the requests, because a character with a reserved deletion cannot enter.
        await userEvent.keyboard('{Enter}');
        CharSelect.setUIEnabled(false);
        // With the window disabled, only "canceldelete" still gets a request through. The others
        // neither ask for anything nor open a prompt, not even "delete" and "ok" after the
        // reservation has been cancelled.
        for (const name of ['finaldelete', 'canceldelete', 'delete', 'ok', 'cancel'])
            CharSelect.query(`.${name}`).click();
        expect(asked).toEqual([
            ['reserve', 100],
            ['keep', 100],
        ]);
        expect([shownButtons(), findBox('WinPrompt')]).toEqual([['ok', 'delete'], undefined]);
    });

    // The same number is read in two ways. At the PAGED date it is a point in time in seconds:
    // 1_700_000_100 lies 100 seconds ahead of the mocked clock, and 100 is long past. At the BALLS
    // date it is the time left, so 100 still means waiting.
    test.each([
        [PAGED, 1_700_000_100, 'waitdelete', ['ok', 'canceldelete']],
        [PAGED, 100, 'candelete', ['ok', 'canceldelete', 'finaldelete']],
        [BALLS, 100, 'waitdelete', ['ok', 'canceldelete']],
    ])('at %i a deletion date of %i is shown as %s', (date, DeleteDate, state, buttons) => {
        vi.spyOn(clock, 'systemTime').mockReturnValue(1_700_000_000_000);
        openSelect(date, [character(0, { DeleteDate })]);
        // These layouts count the class names from 1, so slot1 belongs to the character in slot 0.
        // The grid's slot0 counts from 0.
        expect([CharSelect.query('.timedelete.slot1').classList.contains(state), shownButtons()]).toEqual([
            true,
            buttons,
        ]);
    });

    test('leaving asks one question, and no key acts while it is open', async () => {
        const asked = openSelect(GRID, [character(0)]);
        await userEvent.keyboard('{Escape}{ArrowRight}');
        // All elements with this id are counted, since looking up the id alone would find one and
        // hide a second prompt.
        expect(document.querySelectorAll('#WinPrompt')).toHaveLength(1);
        pressInBox('WinPrompt', 0);
        expect([asked, CharSelect.characters.size]).toEqual([[['exit']], 0]);
    });

    test.each([
        [390, 844],
        [844, 390],
    ])('the grid can be played at %i x %i', async (width, height) => {
        // The size is set before the window opens, so that it is laid out for this screen from the
        // start.
        await setScreen(width, height);
        const asked = openSelect(GRID, [character(0), character(1), character(2)]);
        await takeShot(`select-${width}`);
        await userEvent.click(CharSelect.query('.ok'));
        expect(asked).toEqual([['enter', 100, 1]]);
    });
});

describe('creating a character', () => {
    // The six stats of a character on which no points were spent.
    const ONES = [1, 1, 1, 1, 1, 1];
    const times = (count: number, selector: string) => Array<string>(count).fill(selector);

    function openCreate(date: number) {
        PACKETVER.value = date;
        CharCreate.selectUIVersion();
        const requests = vi.fn();
        CharCreate.onCharCreationRequest = requests;
        CharCreate.onExitRequest = () => CharCreate.remove();
        CharCreate.setAccountSex(0);
        CharCreate.append();
        return requests;
    }

    // The first layout trades stats in pairs that add up to 10. From 5 and 5, four clicks on Str
    // give 9 and 1, and the fifth changes nothing; one on Dex gives 6 and takes Vit to 4. After
    // the stats come hair style and colour, and from the third row on two more values: 4218 or 0
    // for the doram choice, and the sex. In the last row choosing doram sets style 12 back to 1
    // but keeps colour 3.
    test.each([
        [20_120_228, [...times(5, '.graph .str'), '.graph .dex', '.left', '.up'], [9, 5, 4, 1, 6, 5, 26, 1]],
        [20_120_307, ['.styleright', '.colorleft'], [...ONES, 3, 9]],
        [20_151_001, ['.haircolor .left', '.doram .label', '.hairstyle .left', '.female'], [...ONES, 6, 8, 4218, 0]],
        [20_180_124, ['[for="12_human_male"]', '[for="3_color"]', '.female_button'], [...ONES, 12, 3, 0, 0]],
        [20_180_125, ['[for="12_human_male"]', '[for="3_color"]', '.doram_label'], [...ONES, 1, 3, 4218, 1]],
    ])('the layout of %i hands on what was chosen', async (date, clicks, values) => {
        const requests = openCreate(date);
        // Nothing is clicked first, so the name field must have the focus from the start. The
        // leading space has to be handed on as typed.
        await userEvent.keyboard(' Ann');
        for (const selector of clicks) await userEvent.click(CharCreate.query(selector));
        await expect.poll(() => CharCreate.queryAll<HTMLCanvasElement>('canvas').every(hasFigure)).toBe(true);
        await takeShot(`create-${date}`, CharCreate);
        await userEvent.click(CharCreate.query('.make'));
        expect(requests.mock.calls).toEqual([[' Ann', ...values]]);
    });

    test.each([20_120_228, 20_120_307, 20_151_001, 20_180_124])(
        'the layout of %i takes no letters of a name that the server would not get',
        async (date) => {
            const requests = openCreate(date);
            await userEvent.keyboard('Zoë Éléonore Müßiggänger');
            await userEvent.click(CharCreate.query('.make'));
            // The 18 characters that are kept take 23 bytes in UTF-8, because ë, É, é, ü and ß
            // need two each. All 24 typed characters would take more, so counting characters would
            // let too much through.
            expect(requests.mock.calls[0][0]).toBe('Zoë Éléonore Müßig');
        },
    );

    test('Escape leaves, the next character begins anew, and Enter creates it', async () => {
        const requests = openCreate(20_250_716);
        // Every choice is moved away from its default, so that anything carried over to the next
        // character would show.
        for (const selector of ['.doram_label', '.female_button', '[for="4_doram_female"]', '[for="8_color"]']) {
            await userEvent.click(CharCreate.query(selector));
        }
        await userEvent.keyboard('Ann{Escape}');
        expect(CharCreate.isShown).toBe(false);
        CharCreate.append();
        await userEvent.keyboard('Bo{Enter}');
        expect(requests.mock.calls).toEqual([['Bo', ...ONES, 1, 0, 0, 1]]);
        // The values handed on could be right while the screen still showed the old choices, so
        // the checked inputs are compared too.
        expect(CharCreate.queryAll(':checked').map(({ id }) => id)).toEqual([
            'human_race',
            'male',
            '1_human_male',
            '0_color',
        ]);
    });
});
