import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { useHandlers } from '../../../../tools/testing/useHandlers';
import { centerOf, input, setScreen, takeShot } from '../../../../tools/testing/useSampleGame';
import { Client } from '../../../core/files/Client';
import { ConfigStore } from '../../../core/state/ConfigStore';
import { Session } from '../../../core/state/Session';
import { getMessage } from '../../../db/lookups/messages';
import { PACKET } from '../../../network/packets/PACKET';
import { bag } from '../../../player/belongings/bag';
import { Renderer } from '../../../renderer/frame/Renderer';
import type { GUIComponent } from '../../../ui/window/GUIComponent';
import { Enchant } from '../../../windows/crafting/Enchant/Enchant';
import { EnchantGrade } from '../../../windows/crafting/EnchantGrade/EnchantGrade';
import { Refine } from '../../../windows/crafting/Refine/Refine';
import { Inventory } from '../../../windows/items/Inventory/Inventory';
import { UiOpenHandlers } from '../quests/UiOpenHandlers';
import { EnhancementHandlers } from './EnhancementHandlers';

const { CZ, ZC } = PACKET;
const stay = useHandlers([EnhancementHandlers, UiOpenHandlers], { config: { enableRefineUI: true } });

const [KNIFE, OTHER_KNIFE] = [2, 3];
const ORE = { itemId: 6225, chance: 60, zeny: 200 };
const knife = { index: KNIFE, ITID: 1204, type: 5, location: 2, IsIdentified: 1, RefiningLevel: 4 };

const press = (window: GUIComponent, ...selectors: string[]) => {
    for (const selector of selectors) window.query(selector).click();
};
const textOf = (window: GUIComponent, selector: string) => window.query(selector).textContent;
const isVisible = (window: GUIComponent, selector: string) => window.query(selector).checkVisibility();
const isDimmed = () => document.body.classList.contains('enchant-effect-active');
const useTimers = () => vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] });
const offerRefining = (itemIndex: number, blacksmithBlessing = 2) =>
    stay.receive(ZC.REFINING_MATERIAL_LIST, {
        itemIndex,
        blacksmithBlessing,
        MaterialInfo: [ORE, { ...ORE, itemId: 1010 }],
    });

/** Makes every picture fail to load at once. */
const losePictures = () =>
    vi.spyOn(Client, 'loadFile').mockImplementation((_name, _onLoad, onError) => void onError?.('missing'));

/** Asks for a refine of the knife, with timers that the test moves on. */
function startRefining(): void {
    useTimers();
    losePictures();
    stay.receive(ZC.OPEN_REFINING_UI);
    offerRefining(KNIFE);
    press(Refine, '.mat_0', '.refine_enabled');
}

beforeEach(() => {
    Session.zeny = 1000;
    Inventory.append();
    const goods = [6225, 6635, 7620, 7621].map((ITID, i) => ({
        index: 10 + i,
        ITID,
        type: 3,
        count: 5,
        IsIdentified: 1,
    }));
    bag.setItems([{ ...knife }, { ...knife, index: OTHER_KNIFE, enchantgrade: 1 }, ...goods]);
});

afterEach(() => {
    Renderer.stop();
    vi.useRealTimers();
    vi.restoreAllMocks();
    ConfigStore.set('enableRefineUI', true);
});

test('a refine with a blessing, a second refine and the loss of the knife all work without any picture', async () => {
    stay.receive(ZC.OPEN_REFINING_UI);
    Inventory.useItem(knife);
    expect(stay.sent(CZ.REFINING_SELECT_ITEM)).toMatchObject([{ index: KNIFE }]);
    offerRefining(KNIFE);
    press(Refine, '.mat_1', '.refine_enabled', '.mat_0', '.blessing');
    bag.addItem({ index: 11, ITID: 6635, type: 3, count: 2 });
    expect(textOf(Refine, '.blessing')).toBe('7/2');
    await takeShot('refine-picked');

    useTimers();
    losePictures();
    press(Refine, '.refine_enabled');
    stay.receive(ZC.ACK_ITEMREFINING, { result: 0, itemIndex: KNIFE, RefiningLevel: 5 });
    offerRefining(KNIFE);
    Refine.query('.item_to_refine').dispatchEvent(new MouseEvent('dblclick'));
    vi.advanceTimersByTime(2000);
    expect(textOf(Refine, '.item_to_refine_name')).toContain('+5 Carving Knife');
    expect(textOf(Refine, '.refine_cont .chance')).toBe('Chance 60%');
    press(Refine, '.success_refine_cont_enabled');
    expect(isVisible(Refine, '.refine_cont')).toBe(false);
    const request = { index: KNIFE, itemId: 6225, blacksmithBlessing: 2 };
    expect(stay.sent(CZ.REQ_REFINING)).toMatchObject([request, request]);

    stay.receive(ZC.ACK_ITEMREFINING, { result: 1, itemIndex: KNIFE, RefiningLevel: 5 });
    bag.removeItem(KNIFE, 1);
    vi.advanceTimersByTime(2000);
    expect(textOf(Refine, '.item_to_refine_name')).toBe(getMessage(3246));
    expect(isVisible(Refine, '.fail_refine_cont_disabled')).toBe(true);
    expect(stay.texts).toEqual([getMessage(498), getMessage(499)]);
    press(Refine, '.back_button');
    expect([textOf(Refine, '.item_to_refine_name'), isVisible(Refine, '.refine_button')]).toEqual(['', true]);
});

test('an item that got the place of the shattered one can be refined at once', () => {
    startRefining();
    stay.receive(ZC.ACK_ITEMREFINING, { result: 1, itemIndex: KNIFE, RefiningLevel: 4 });
    bag.removeItem(KNIFE, 1);
    vi.advanceTimersByTime(2000);
    bag.addItem({ ...knife, RefiningLevel: 0 });
    offerRefining(KNIFE);
    expect(textOf(Refine, '.item_to_refine_name')).toBe('Carving Knife [2]');
    press(Refine, '.refine_enabled');
    expect(stay.sent(CZ.REQ_REFINING), 'nothing is picked for it yet').toHaveLength(1);
    press(Refine, '.mat_0', '.refine_enabled');
    expect(stay.sent(CZ.REQ_REFINING)).toHaveLength(2);
});

test('the next refine shows how many blessings it takes, and never goes on by itself without them', () => {
    useTimers();
    losePictures();
    stay.receive(ZC.OPEN_REFINING_UI);
    offerRefining(KNIFE, 1);
    press(Refine, '.mat_0', '.blessing', '.refine_enabled');
    const succeed = (nextBlessings: number) => {
        stay.receive(ZC.ACK_ITEMREFINING, { result: 0, itemIndex: KNIFE, RefiningLevel: 5 });
        offerRefining(KNIFE, nextBlessings);
        vi.advanceTimersByTime(2000);
    };
    succeed(4);
    expect(textOf(Refine, '.refine_cont .cost')).toBe('200 + 4');
    // "Refine" appears partly in the place of "Back".
    const { right, top } = Refine.query('.back_button').getBoundingClientRect();
    const pressBeside = (distance: number) => {
        const place = { clientX: right + distance, clientY: top + 20 };
        const target = Refine._host?.shadowRoot?.elementFromPoint(place.clientX, place.clientY);
        target?.dispatchEvent(new MouseEvent('click', { ...place, bubbles: true }));
    };
    pressBeside(-3);
    pressBeside(5);
    expect(stay.sent(CZ.REQ_REFINING), 'a second tap on "Back"').toHaveLength(1);
    pressBeside(40);
    succeed(0);
    expect(textOf(Refine, '.notice')).toBe(getMessage(3242));
    press(Refine, '.back_button');
    expect(isVisible(Refine, '.refine_enabled'), 'the ore was dropped with its blessing').toBe(false);
    expect(stay.sent(CZ.REQ_REFINING)).toMatchObject([{ blacksmithBlessing: 1 }, { blacksmithBlessing: 4 }]);
    press(Refine, '.mat_0', '.refine_enabled');
    expect(stay.sent(CZ.REQ_REFINING)).toHaveLength(3);
});

test('without enough blessings for the picked one, no refine is asked for until the player takes it back', () => {
    stay.receive(ZC.OPEN_REFINING_UI);
    offerRefining(KNIFE);
    press(Refine, '.mat_0', '.blessing');
    bag.removeItem(11, 4);
    press(Refine, '.refine_enabled');
    expect([textOf(Refine, '.notice'), stay.sent(CZ.REQ_REFINING)]).toEqual([getMessage(2969), []]);
    press(Refine, '.blessing', '.refine_enabled');
    expect(stay.sent(CZ.REQ_REFINING)).toMatchObject([{ blacksmithBlessing: 0 }]);
});

test('another item clears the chosen materials, and closing the window during an animation leaves nothing behind', () => {
    useTimers();
    const late: (() => void)[] = [];
    vi.spyOn(Client, 'loadFile').mockImplementation((_name, _onLoad, onError) => void late.push(() => onError?.('')));
    stay.receive(ZC.OPEN_REFINING_UI);
    offerRefining(KNIFE);
    press(Refine, '.mat_0', '.blessing');
    offerRefining(99);
    expect(Refine.queryAll('.selected')).toHaveLength(2);
    offerRefining(OTHER_KNIFE);
    press(Refine, '.refine_enabled', '.mat_0', '.refine_enabled');
    expect(stay.sent(CZ.REQ_REFINING)).toMatchObject([{ index: OTHER_KNIFE, blacksmithBlessing: 0 }]);

    stay.receive(ZC.ACK_ITEMREFINING, { result: 2, itemIndex: OTHER_KNIFE, RefiningLevel: 3 });
    press(Refine, '.cancel');
    vi.advanceTimersByTime(1000);
    const timers = vi.getTimerCount();
    for (const arrive of late.splice(0)) arrive();
    expect(vi.getTimerCount()).toBe(timers);
    expect([stay.sent(CZ.CLOSE_REFINING_UI).length, stay.texts]).toEqual([1, [getMessage(1537)]]);
    stay.receive(ZC.OPEN_REFINING_UI);
    expect(isVisible(Refine, '.refine_button')).toBe(true);
});

test("a cart's item is not taken, and an unknown result changes the item and plays nothing", () => {
    useTimers();
    const loads = losePictures();
    stay.receive(ZC.OPEN_REFINING_UI);
    for (const from of ['CartItems', 'Inventory']) {
        const dataTransfer = new DataTransfer();
        dataTransfer.setData('Text', JSON.stringify({ type: 'item', from, data: knife }));
        Refine.query('.item_to_refine').dispatchEvent(new DragEvent('drop', { bubbles: true, dataTransfer }));
    }
    expect(stay.sent(CZ.REFINING_SELECT_ITEM)).toMatchObject([{ index: KNIFE }]);

    offerRefining(KNIFE);
    press(Refine, '.mat_0', '.refine_enabled');
    stay.receive(ZC.ACK_ITEMREFINING, { result: 9, itemIndex: KNIFE, RefiningLevel: 6 });
    loads.mockClear();
    vi.advanceTimersByTime(5000);
    expect(loads.mock.calls.filter(([name]) => name.includes('bg_refining'))).toEqual([]);
    expect([isVisible(Refine, '.back_button'), stay.texts]).toEqual([false, []]);
    expect(bag.carried.get(KNIFE)?.RefiningLevel).toBe(6);
});

test('a finger takes the item out by dragging it off the window', async () => {
    await setScreen(844, 390);
    stay.receive(ZC.OPEN_REFINING_UI);
    offerRefining(KNIFE);
    await input.touch('touchStart', centerOf(Refine.query('.item_to_refine .icon')));
    await expect.poll(() => window._OBJ_DRAG_).toBeDefined();
    await input.touch('touchMove', { x: 20, y: 20 });
    await input.touch('touchEnd');
    await expect.poll(() => textOf(Refine, '.item_to_refine_name')).toBe('');
});

test('the refined item is the chosen one, and is paid for once', () => {
    useTimers();
    losePictures();
    stay.receive(ZC.OPEN_REFINING_UI);
    offerRefining(KNIFE);
    press(Refine, '.mat_0', '.refine_enabled', '.refine_enabled');
    expect(stay.sent(CZ.REQ_REFINING)).toHaveLength(1);
    stay.receive(ZC.ACK_ITEMREFINING, { result: 0, itemIndex: KNIFE, RefiningLevel: 10 });
    stay.receive(ZC.REFINING_MATERIAL_LIST, { itemIndex: KNIFE, MaterialInfo: [] });
    vi.advanceTimersByTime(2000);
    expect(isVisible(Refine, '.success_refine_cont_enabled')).toBe(false);
    press(Refine, '.back_button');

    offerRefining(KNIFE);
    press(Refine, '.mat_0');
    bag.removeItem(KNIFE, 1);
    bag.addItem({ ...knife, ITID: 1116 });
    press(Refine, '.refine_enabled');
    expect([textOf(Refine, '.item_to_refine_name'), stay.sent(CZ.REQ_REFINING).length]).toEqual(['', 1]);
});

test("an item put in for grading stays when the last one's result arrives, and a silent server cannot keep the window open", () => {
    useTimers();
    const grade = (index: number) =>
        stay.receive(ZC.GRADE_ENCHANT_MATERIAL_LIST, {
            index,
            success_chance: 40,
            blessing_info: { id: 0, amount: 0, max_blessing: 0, bonus: 0 },
            materialList: [{ itemId: 7620, amount: 2, price: 150, downgrade: 0, breakable: 1 }],
        });
    stay.receive(ZC.UI_OPEN, { ui_type: 8 });
    grade(KNIFE);
    stay.receive(ZC.GRADE_ENCHANT_ACK, { index: KNIFE, grade: 2, result: 0 });
    grade(OTHER_KNIFE);
    vi.advanceTimersByTime(5000);
    stay.receive(ZC.GRADE_ENCHANT_ACK, { index: KNIFE, grade: 2, result: 1 });
    vi.advanceTimersByTime(5000);
    expect(isVisible(EnchantGrade, '.enchant_drop_proxy')).toBe(false);
    stay.receive(ZC.GRADE_ENCHANT_ACK, { index: OTHER_KNIFE, grade: 1, result: 1 });
    vi.advanceTimersByTime(1000);
    const stored = bag.removeItem(OTHER_KNIFE, 1);
    vi.advanceTimersByTime(4000);
    if (stored) bag.addItem(stored);
    stay.receive(ZC.GRADE_ENCHANT_ACK, { index: OTHER_KNIFE, grade: 1, result: 1 });
    bag.removeItem(OTHER_KNIFE, 1);
    vi.advanceTimersByTime(5000);
    expect(stay.texts).toEqual([
        'The grade could not be raised.',
        'The grade could not be raised.',
        'The grade could not be raised, and the item has shattered.',
    ]);

    startPerfectEnchant();
    press(Enchant, '.action_button');
    expect(stay.sent(CZ.REQUEST_PERFECT_ENCHANT)).toHaveLength(1);
    vi.advanceTimersByTime(10_000);
    press(Enchant, '.close');
    expect(Enchant.isEnchantOpen()).toBe(false);
    const [{ ITID }] = stay.sent(CZ.REQUEST_PERFECT_ENCHANT);
    stay.receive(ZC.RESPONSE_ENCHANT, { msgId: 3857, ITID });
    expect(bag.carried.get(KNIFE)?.slot?.card4).toBe(ITID);
});

test('without an answer, the next refine is offered anew, because the item may have been refined', () => {
    startRefining();
    vi.advanceTimersByTime(10_000);
    expect(stay.sent(CZ.REFINING_SELECT_ITEM)).toMatchObject([{ index: KNIFE }]);
    bag.change(KNIFE, { RefiningLevel: 5 });
    const MaterialInfo = [{ ...ORE, chance: 40, zeny: 900 }];
    stay.receive(ZC.REFINING_MATERIAL_LIST, { itemIndex: KNIFE, blacksmithBlessing: 2, MaterialInfo });
    expect([textOf(Refine, '.success'), textOf(Refine, '.refine_button .cost')]).toEqual([
        'Chance of success: 40%',
        '900',
    ]);
    expect(textOf(Refine, '.item_to_refine_name')).toContain('+5 ');
});

test('a late result does not change the item that has taken the place of the refined one', () => {
    startRefining();
    offerRefining(OTHER_KNIFE);
    stay.receive(ZC.ACK_ITEMREFINING, { result: 1, itemIndex: KNIFE, RefiningLevel: 4 });
    bag.removeItem(KNIFE, 1);
    vi.advanceTimersByTime(2000);
    expect(textOf(Refine, '.item_to_refine_name')).toContain('Carving Knife');
    expect([isVisible(Refine, '.refine_button'), stay.texts]).toEqual([true, [getMessage(499)]]);
});

test('without the window a result changes the item and writes its line', () => {
    const warn = vi.spyOn(console, 'warn').mockReturnValue();
    stay.receive(ZC.ACK_ITEMREFINING, { result: 0, itemIndex: KNIFE, RefiningLevel: 5 });
    ConfigStore.set('enableRefineUI', false);
    stay.receive(ZC.OPEN_REFINING_UI);
    for (const result of [1, 3]) stay.receive(ZC.ACK_ITEMREFINING, { result, itemIndex: KNIFE, RefiningLevel: 2 });
    expect([Refine.isRefineOpen(), warn.mock.calls.length]).toEqual([false, 1]);
    expect(bag.carried.get(KNIFE)?.RefiningLevel).toBe(2);
    expect(stay.texts).toEqual([getMessage(498), getMessage(499)]);
});

test("a broadcast shows a player's name unchanged, even with markup and placeholders in it", () => {
    const name = '<img src=x>%d$&';
    stay.receive(ZC.BROADCAST_ITEMREFINING_RESULT, { status: 0, charName: name, itemId: 1204, refineLevel: 9 });
    stay.receive(ZC.BROADCAST_ITEMREFINING_RESULT, { status: 2 });
    stay.receive(ZC.GRADE_ENCHANT_BROADCAST_RESULT, { status: 1, char_name: name, itemId: 1204, grade: 3 });
    expect(stay.texts).toEqual([
        `${name} has failed at +9: Carving Knife.`,
        `${name} has reached grade B: Carving Knife!`,
    ]);
});

test('grading asks first, and the question closes when the item goes', async () => {
    const material = { itemId: 7620, amount: 2, price: 150, downgrade: 0, breakable: 1 };
    const blessing_info = { id: 7621, amount: 2, max_blessing: 3, bonus: 5 };
    const offer = (index: number) =>
        stay.receive(ZC.GRADE_ENCHANT_MATERIAL_LIST, {
            index,
            success_chance: 40,
            blessing_info,
            materialList: Array(5).fill(material),
        });
    const findOk = () => document.querySelector('#WinPrompt')?.shadowRoot?.querySelector<HTMLElement>('.btn');
    stay.receive(ZC.UI_OPEN, { ui_type: 8 });
    Inventory.useItem(knife);
    expect(stay.sent(CZ.GRADE_ENCHANT_SELECT_EQUIPMENT)).toMatchObject([{ index: KNIFE }]);
    offer(OTHER_KNIFE);
    press(EnchantGrade, '.material_slot1', '.start_grade');
    expect(findOk()).toBeTruthy();
    offer(KNIFE);
    press(EnchantGrade, '.start_grade');
    expect(findOk()).toBeUndefined();

    press(EnchantGrade, '.material_slot3', '.add_material_btn');
    await takeShot('grade-picked');
    press(EnchantGrade, '.start_grade');
    findOk()?.click();
    const request = { index: KNIFE, material_index: 2, blessing_flag: 1, blessing_amount: 1 };
    expect(stay.sent(CZ.GRADE_ENCHANT_REQ)).toMatchObject([request]);
    useTimers();
    stay.receive(ZC.GRADE_ENCHANT_ACK, { index: KNIFE, grade: 2, result: 0 });
    expect(bag.carried.get(KNIFE)).toMatchObject({ enchantgrade: 2, RefiningLevel: 0 });
    press(EnchantGrade, '.material_slot1', '.material_slot2', '.start_grade');
    expect(findOk(), 'the next grade needs a new offer').toBeUndefined();
    expect(stay.sent(CZ.GRADE_ENCHANT_SELECT_EQUIPMENT)).toMatchObject([{ index: KNIFE }, { index: KNIFE }]);
    vi.advanceTimersByTime(3999);
    expect(textOf(EnchantGrade, '.probability')).toBe('45%');
    vi.advanceTimersByTime(1);
    expect(isVisible(EnchantGrade, '.enchant_drop_proxy')).toBe(true);

    offer(KNIFE);
    stay.receive(ZC.GRADE_ENCHANT_ACK, { index: KNIFE, grade: 2, result: 1 });
    press(EnchantGrade, '.material_slot2');
    offer(KNIFE);
    vi.advanceTimersByTime(4000);
    press(EnchantGrade, '.start_grade');
    expect(findOk(), 'the new offer stays, with the pressed material picked').toBeTruthy();

    findOk()?.click();
    vi.advanceTimersByTime(8000);
    press(EnchantGrade, '.material_slot1');
    expect(stay.sent(CZ.GRADE_ENCHANT_SELECT_EQUIPMENT), 'the server has told no result').toHaveLength(4);
});

function startPerfectEnchant(): void {
    stay.receive(ZC.UI_OPEN_V3, { ui_type: 10, data: 1 });
    press(Enchant, '.item_list .entry', '[data-action="perfect"]', '.enchant_list .entry', '.action_button');
}

test('an unknown enchant group is reported in a box that leaves the player in the game', () => {
    stay.receive(ZC.UI_OPEN_V3, { ui_type: 10, data: 999 });
    const box = document.getElementById('WinMSG')?.shadowRoot;
    expect(box?.querySelector('.text')?.textContent).toBe('Enchant data missing for group 999.');
    box?.querySelector<HTMLElement>('.btn')?.click();
    expect([Session.FreezeUI, Enchant.isEnchantOpen()]).toEqual([false, true]);
});

test('an enchant locks the window, is written into the item, and the dimming lasts through both animations', async () => {
    Enchant.onOpenEnchantUI(1);
    Inventory.useItem({ ...knife, ITID: 1116 });
    expect(textOf(Enchant, '.status')).toBe('Item is not valid for this enchant group.');
    press(Enchant, '.item_list .entry');
    await takeShot('enchant-normal');

    useTimers();
    startPerfectEnchant();
    const [{ ITID, ...target }] = stay.sent(CZ.REQUEST_PERFECT_ENCHANT);
    expect(target).toMatchObject({ enchant_group: 1, index: KNIFE });
    press(Enchant, '.close');
    expect(textOf(Enchant, '.status')).toBe('Request in progress...');
    const { x, y } = centerOf(Enchant.query('.action_button'));
    expect(document.elementFromPoint(x, y)?.id).toBe('EnchantEffectOverlay');

    for (const msgId of [3857, 3858]) stay.receive(ZC.RESPONSE_ENCHANT, { msgId, ITID });
    expect(bag.carried.get(KNIFE)?.slot).toEqual({ card1: 0, card2: 0, card3: 0, card4: ITID });
    expect([Enchant.isEnchantOpen(), stay.texts, stay.sent(CZ.CLOSE_UI_ENCHANT)]).toEqual([
        false,
        [getMessage(3857)],
        [],
    ]);
    vi.advanceTimersByTime(1499);
    expect(isDimmed()).toBe(true);
    vi.advanceTimersByTime(2501);
    expect(isDimmed()).toBe(false);
});

test('a reset is asked for only after a question, and what was chosen for one item stays so after another', () => {
    bag.change(OTHER_KNIFE, { slot: { card1: 0, card2: 0, card3: 4710, card4: 4710 } });
    bag.change(KNIFE, { slot: { card1: 0, card2: 0, card3: 0, card4: 4710 } });
    stay.receive(ZC.UI_OPEN_V3, { ui_type: 10, data: 1 });
    const names = Enchant.queryAll('.item_list .name').map(({ textContent }) => textContent);
    expect(names).toEqual(['(Rune of Wit)', '(Double Rune of Wit)'].map((runes) => expect.stringContaining(runes)));
    const [first, second] = [0, 1].map((at) => () => Enchant.queryAll('.item_list .entry')[at].click());
    const tab = () => textOf(Enchant, '.tabs .selected');
    first();
    const tabs = [tab()];
    for (const choose of [second, first]) {
        choose();
        tabs.push(tab());
    }
    expect(tabs).toEqual(['Normal', 'Reset', 'Normal']);

    const findInQuestion = (selector: string) =>
        document.querySelector('#WinPrompt')?.shadowRoot?.querySelector<HTMLElement>(selector);
    const answer = (button: string) => findInQuestion(`[data-background="${button}"]`)?.click();
    second();
    press(Enchant, '.action_button');
    expect(findInQuestion('.text')?.textContent).toContain('Carving Knife [2] (Double Rune of Wit)?');
    Enchant.query('.item_list .icon').dispatchEvent(new MouseEvent('contextmenu', { bubbles: true }));
    expect(textOf(Enchant, '.item_list .selected'), 'its details are open').toContain('(Rune of Wit)');
    answer('btn_ok.bmp');
    expect(stay.sent(CZ.REQUEST_RESET_ENCHANT), 'the question was about the other item').toEqual([]);
    second();
    press(Enchant, '.action_button');
    // That something else is used up meanwhile is no answer.
    bag.updateItem(10, 4);
    answer('btn_ok.bmp');
    expect(stay.sent(CZ.REQUEST_RESET_ENCHANT)).toMatchObject([{ index: OTHER_KNIFE }]);
});

test('a change of map ends the dimming, and the waiting result does not start the frames again', () => {
    useTimers();
    startPerfectEnchant();
    stay.receive(ZC.RESPONSE_ENCHANT, { msgId: 3858 });
    Renderer.stop();
    expect(isDimmed()).toBe(false);
    vi.advanceTimersByTime(5000);
    expect([Renderer.rendering, bag.carried.get(KNIFE)?.slot]).toEqual([false, undefined]);
});

test('no packet makes a handler throw', () => {
    expect(stay.findThrowingHandlers()).toEqual([]);
});
