/*
 * Drives the chat box, its settings, the slash commands and the whisper windows in a real browser,
 * with real key, mouse and touch input for most steps. Nothing reaches a server: requests are
 * caught at NetworkManager.sendPacket and land in sent, chat lines land in talked, and the whisper
 * tests feed the server's packets to the hooked handlers by hand. The components are shared by all
 * tests, so a test that changes bindings, preferences or registered windows has to put them back,
 * mostly through onTestFinished.
 */
import { afterEach, beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { describeRequest } from '../../../tools/testing/packetFixtures';
import { centerOf, input, setScreen, takeShot, useSampleGame } from '../../../tools/testing/useSampleGame';
import { clock } from '../../core/clock';
import { KeyState } from '../../core/input/KeyState';
import { PACKETVER } from '../../core/state/PACKETVER';
import { Session } from '../../core/state/Session';
import { spans } from '../../core/state/spans';
import { getMessage } from '../../db/lookups/messages';
import { WhisperHandlers } from '../../engine/handlers/social/WhisperHandlers';
import { Entity } from '../../entities/Entity';
import type { GameSocket } from '../../network/GameSocket';
import { NetworkManager } from '../../network/NetworkManager';
import { PACKET } from '../../network/packets/PACKET';
import { chatLog } from '../../player/chat/chatLog';
import { ChatFilter, ChatType, isAnswer } from '../../player/chat/lineKinds';
import { typedLine } from '../../player/chat/typedLine';
import { MapPreferences } from '../../preferences/MapPreferences';
import { ShortCutControls } from '../../preferences/ShortCutControls';
import { Sound } from '../../renderer/audio/Sound';
import { Renderer } from '../../renderer/frame/Renderer';
import { TickTimers } from '../../renderer/frame/TickTimers';
import { ContextMenu } from '../../ui/boxes/ContextMenu/ContextMenu';
import { consumeKey } from '../../ui/kit/keys';
import { GUIComponent } from '../../ui/window/GUIComponent';
import { compareHeights } from '../../ui/window/layers';
import { UIManager } from '../../ui/window/UIManager';
import { MouseMode } from '../../ui/window/windowTypes';
import { ItemInfo } from '../items/ItemInfo/ItemInfo';
import { ChatBox } from './ChatBox/ChatBox';
import { ChatBoxPreferences } from './ChatBox/ChatBoxPreferences';
import { ChatBoxSettings } from './ChatBoxSettings/ChatBoxSettings';
import { SlashCommands } from './commands/SlashCommands';
import { KeyShortcuts } from './KeyShortcuts';
import { WhisperBox } from './WhisperBox/WhisperBox';

const { ZC } = PACKET;
/**
 * If this ever reached the page as HTML, it would become an image and run its handler. The tests
 * expect to find it as plain text.
 */
const ATTACK = '<img src=x onerror="window.attacked=1">';
/**
 * The tag has 35 characters, though the player sees only <Knife>. The test of the length limit
 * counts on this.
 */
const LINK = '<ITEM>Knife<INFO>1201</INFO></ITEM>';

useSampleGame();

/**
 * The requests that would have gone to the server, each with its name and its fields, in the order
 * of sending.
 */
let sent: [name: string | undefined, fields: object][];
/**
 * The arguments of each call of ChatBox.onRequestTalk: receiver, text and channel.
 */
let talked: unknown[][];
let player: Entity;

beforeEach(() => {
    sent = [];
    talked = [];
    vi.spyOn(NetworkManager, 'sendPacket').mockImplementation((packet) => {
        sent.push(describeRequest(packet));
    });
    vi.spyOn(Sound, 'play').mockResolvedValue();
    player = new Entity();
    player.set({ objecttype: Entity.TYPE_PC });
    player.display.name = 'Rowan';
    Session.Entity = player;
    ChatBox.onRequestTalk = (...line) => talked.push(line);
    // The chat box is the same object in every test, so the lines of the test before must be
    // cleaned away once it is attached.
    ChatBox.append();
    ChatBoxSettings.append();
    ChatBox.clean();
});

afterEach(() => {
    vi.restoreAllMocks();
    TickTimers.free();
    // A test may end with a modifier still set, as the one for reloaded keys does with ALT. Left
    // alone, it would change the meaning of the next test's keys.
    Object.assign(KeyState, { ALT: false, CTRL: false, SHIFT: false });
});

/**
 * New lines wait in a queue before they enter the page, so they are flushed first. The defaults
 * are worked out at each call and thus follow the active tab.
 */
function linesOf(tab = ChatBox.activeTab, box = ChatBox): string[] {
    box.flushLines();
    return box.queryAll(`[data-content="${tab}"] > div`).map((line) => line.textContent);
}

/**
 * Sends mouse input at the element's centre, not a click event, so an element that is covered by
 * another one does not get it.
 */
async function click(element: Element, button = 'left'): Promise<void> {
    const { x, y } = centerOf(element);
    for (const type of ['mouseMoved', 'mousePressed', 'mouseReleased'] as const) await input.mouse(type, x, y, button);
}

/**
 * Drags with one finger from the element's centre; a negative dy pulls upwards.
 */
async function pull(element: Element, dx: number, dy: number): Promise<void> {
    const { x, y } = centerOf(element);
    await input.touch('touchStart', { x, y });
    await input.touch('touchMove', { x: x + dx, y: y + dy });
    await input.touch('touchEnd');
}

/**
 * The browser inserts nothing for an event that a script has made, so the text arrives only if the
 * field's own paste handler puts it there.
 */
function paste(field: HTMLElement, text: string): void {
    const clipboardData = new DataTransfer();
    clipboardData.setData('text/plain', text);
    field.dispatchEvent(new ClipboardEvent('paste', { clipboardData, cancelable: true }));
}

/** Registers a test window that records the commands of its keys. It replaces the real window of that name. */
function listenAs(name: string): string[] {
    const commands: string[] = [];
    // Remembered so that the end of the test can register the real window again, or delete the
    // name if there was none.
    const real = UIManager.components.get(name);
    UIManager.addComponent(new GUIComponent(name)).onShortCut = ({ cmd }) => commands.push(cmd);
    onTestFinished(() => void (real ? UIManager.addComponent(real) : UIManager.components.delete(name)));
    return commands;
}

/** Builds a new chat box from the stored preferences, as the next start of the app does. */
function rebuild(stored: object = {}): typeof ChatBox {
    const before = { ...ChatBoxPreferences };
    const filters = [...ChatBoxSettings.tabOption];
    // The trip through JSON does what the storage does to the values: an infinite y, for example,
    // comes back as null.
    Object.assign(ChatBoxPreferences, JSON.parse(JSON.stringify({ ...ChatBoxPreferences, ...stored })));
    // The class is taken from the existing box, and its styles from the element that box has in
    // the page. Another name keeps the two apart in the UIManager.
    const box: typeof ChatBox = Reflect.construct(ChatBox.constructor, [
        'NextChatBox',
        ChatBox.query('style[data-component]').textContent,
    ]);
    box.append();
    // The tabs' filters are replaced inside the same array, because other code holds on to it. The
    // savechat command is added again so that it saves the tab of ChatBox and not that of the
    // removed box.
    onTestFinished(() => {
        box.remove();
        Object.assign(ChatBoxPreferences, before);
        ChatBoxSettings.tabOption.splice(0, Number.POSITIVE_INFINITY, ...filters);
        SlashCommands.add('savechat', '', () => ChatBox.saveCurrentTabChat(), ['sc'], false);
    });
    return box;
}

describe('lines', () => {
    // Six hex digits after ^ are a colour and vanish. Five digits or other letters are no colour
    // and stay. The last case hides markup in both the name and the number of an item link.
    test.each([
        ['^FF0000Hello', 'Hello'],
        ['^FF000 ^GGGGGG a < b', '^FF000 ^GGGGGG a < b'],
        [ATTACK, ATTACK],
        [`${ATTACK} ${LINK}`, `${ATTACK} <Knife>`],
        [`<ITEM>${ATTACK}<INFO>"><img></INFO></ITEM>`, `<${ATTACK}>`],
    ])('%s is shown as text', async (text, shown) => {
        ChatBox.addText(text);
        await expect.poll(() => ChatBox.query('.content.active').textContent).toBe(shown);
        // The right text alone would not prove enough, as an image adds nothing to textContent.
        expect(ChatBox.queryAll('.content img')).toEqual([]);
    });

    // Tab 0 lacks the battle filter and tab 1 has it, so 'hit' shows up in tab 1 only. The line
    // without a filter of its own goes to both.
    test('a line goes to the tabs that have its filter, which the settings change at once', async () => {
        ChatBox.addText('hit', ChatType.BLUE, ChatFilter.BATTLE);
        ChatBox.addText('hello', ChatType.PARTY | ChatType.SELF);
        expect([linesOf(0), linesOf(1)]).toEqual([['hello'], ['hit', 'hello']]);
        expect(ChatBox.query('.content div').style.color).toBe('rgb(200, 200, 100)');

        await click(ChatBox.query('.battleopt'));
        // The settings show the filters of the active tab. The first click takes filter 0 from tab
        // 0, so 'unheard' does not get there; in tab 1 the same entry is still on.
        const entry = ChatBoxSettings.query('[data-id="0"]');
        await click(entry);
        ChatBox.addText('unheard');
        expect([linesOf(0), entry.className]).toEqual([['hello'], '']);
        await click(ChatBox.query('[data-tab="1"]'));
        expect(entry.className).toBe('on');
        ChatBox.switchTab(0);
        await click(entry);
        // A filter that is switched on again goes to the end of the tab's list, so its place there
        // means nothing.
        expect(ChatBoxSettings.tabOption[0]?.at(-1)).toBe(0);

        // The pull of 300 pixels ends at 225, which is 8 * 32 - 31: the list grows in steps of 32.
        await pull(ChatBoxSettings.query('.extend'), 0, 300);
        expect(ChatBoxSettings.query('.listoption').offsetHeight).toBe(8 * 32 - 31);
        // Appending leaves the settings hidden, even if they were open before.
        ChatBoxSettings.append();
        expect(ChatBoxSettings.isShown).toBe(false);
    });

    test('a tab keeps 400 lines, and scrolls to new ones only if it was at its end', () => {
        const pane = ChatBox.query('.content.active');
        for (let i = 0; i < 100; i++) ChatBox.addText(`old ${i}`);
        ChatBox.flushLines();
        expect(pane.scrollTop).toBe(pane.scrollHeight - pane.clientHeight);
        // Scrolls away from the end, so that the next line must not move the view.
        pane.scrollTop = 140;
        ChatBox.addText('more');
        ChatBox.flushLines();
        expect(pane.scrollTop).toBe(140);
        // 100 old lines, 'more' and 399 new ones make 500. The tab keeps 400, so exactly the old
        // ones go and 'more' is the first.
        for (let i = 0; i < 399; i++) ChatBox.addText('new');
        expect([linesOf().length, linesOf()[0]]).toEqual([400, 'more']);
    });

    test('a saved history can be fetched until its line has left every tab', async () => {
        ChatBox.addText(ATTACK);
        ChatBox.flushLines();
        // An alias of savechat. Its answer is the second line, after the one that was added above.
        SlashCommands.processCommand('sc');
        expect(linesOf()[1]).toMatch(/^Chat History \[General\] .* \(GMT .*\) can be saved by clicking here\.$/);
        const { href } = ChatBox.query<HTMLAnchorElement>('.content a');
        // These lines go to tab 1 and push its older lines out. Tab 0 does not take them and still
        // has the link, so the address must go on working.
        for (let i = 0; i < 400; i++) ChatBox.addText('hit', 0, ChatFilter.BATTLE);
        ChatBox.flushLines();
        expect(await (await fetch(href)).text()).toMatch(/<title>Chat History.*&lt;img src=x/);
        // Now the line is gone from every tab, and its address has to be given up with it.
        ChatBox.clean();
        await expect(fetch(href)).rejects.toThrow();
    });

    test('a click on an item link shows the item', async () => {
        ChatBox.addText(`Ann : look ${LINK}`);
        ChatBox.flushLines();
        await click(ChatBox.query('.content.active .item-link'));
        // The number comes from the INFO part of the tag.
        expect(ItemInfo.uid).toBe(1201);
    });
});

describe('layout', () => {
    // Six clicks on the add button end at six tabs, and seven on the remove button still leave
    // one. New tabs then get the numbers 6 and 7: numbers are not used again while the box lives.
    test('there are one to six tabs, which are restored without gaps', () => {
        const box = rebuild({ tabs: [] });
        for (let i = 0; i < 6; i++) box.query('.battleopt2').click();
        expect(box.tabCount).toBe(6);
        for (let i = 0; i < 7; i++) box.query('.wndminib').click();
        expect([box.tabCount, box.activeTab, box.addNewTab('B', [3]), box.addNewTab('C')]).toEqual([1, 0, 6, 7]);
        // Leaves B active with its filter [3]. After the rebuild the tabs are numbered 0, 1 and 2,
        // so both the active tab and the filter must have moved from 6 to 1.
        box.switchTab(6);
        box.remove();
        const next = rebuild();
        expect(next.tabs.map((tab) => tab?.name)).toEqual(['General', 'B', 'C']);
        expect([next.activeTab, ChatBoxSettings.tabOption[1]]).toEqual([1, [3]]);
    });

    test('the default place is restored from the storage, and the bar keeps its place at every height', async () => {
        ChatBox.remove();
        // The infinite y turns into null on its way through rebuild, as it would in the storage,
        // and the box must fall back to its place at the bottom.
        const box = rebuild({ y: Number.POSITIVE_INFINITY, magnet_bottom: false, height: 2, fontScale: 5 });
        const { fontSize, lineHeight } = getComputedStyle(box.query('.content'));
        expect([fontSize, lineHeight]).toEqual(['17px', '20px']);
        const heights = [];
        // F10 goes through six heights in steps of 42 pixels, from 0 to 210 and round again. The
        // sixth press is back at 42, where a stored height of 2 starts. The bar must touch the
        // bottom each time, even when no lines are shown.
        for (let i = 0; i < 6; i++) {
            await userEvent.keyboard('{F10}');
            heights.push(box.query('.contentwrapper').offsetHeight);
            expect(box.query('.input').getBoundingClientRect().bottom).toBe(innerHeight);
        }
        expect(heights).toEqual([84, 126, 168, 210, 0, 42]);
        // Pulls the edge 100 pixels up from the height of 42. The box settles on a step, which is
        // stored as 4.
        await pull(box.query('.event_add_cursor'), 0, -100);
        box.remove();
        expect(ChatBoxPreferences).toMatchObject({ height: 4, y: innerHeight });
    });

    test('the key that is bound to the size of the chat goes to the next height', async () => {
        const size = ShortCutControls.ShortCuts.ChatSize!;
        // Registered before the binding changes, so that the default key returns even if an
        // expectation fails.
        onTestFinished(() => {
            size.cust = false;
            KeyShortcuts.reload();
        });
        size.cust = { key: KeyState.F8 };
        // A changed binding counts only after a reload.
        KeyShortcuts.reload();
        const pane = ChatBox.query('.contentwrapper');
        const before = pane.offsetHeight;
        await userEvent.keyboard('{F8}');
        expect(pane.offsetHeight).toBe(before + 42);
        // Five more presses bring back the height that the chat box had at first.
        await userEvent.keyboard('{F8}'.repeat(5));
    });

    // The sizes stand for a desktop and for a phone held upright and sideways. The box gets four
    // more tabs, a line for nearly every chat type, an item link, the settings and a whisper
    // window, so that space is as scarce as it gets here.
    test.each([
        [1024, 700],
        [360, 640],
        [640, 360],
    ])('every control is on a screen of %i x %i', async (width, height) => {
        await setScreen(width, height);
        ChatBox.remove();
        const box = rebuild({ tabs: [], height: 4 });
        for (let i = 0; i < 4; i++) box.addNewTab();
        box.showInputBar(true);
        box.addText(`Rowan : Café? I found ${LINK} by the mill.`, ChatType.PUBLIC | ChatType.SELF);
        for (const [name, type] of Object.entries(ChatType).slice(2)) box.addText(`A line of the kind ${name}`, type);
        box.insertItemLink(LINK);
        box.toggleChatBattleOption();
        WhisperBox.addText('Ann', `Ann : have you seen ${LINK}?`, '#b5deef');
        await takeShot(`chat-${width}`);
        const shown = [box, ChatBoxSettings, WhisperBox.show('Ann')];
        const controls = shown.flatMap((one) => one.queryAll('.tab, .message, button:not([data-id])'));
        // Collects the offending elements instead of counting them, so that a failure names them.
        const outside = controls.filter((control) => {
            const { left, top, right, bottom } = control.getBoundingClientRect();
            return left < 0 || top < 0 || right > width || bottom > height;
        });
        expect(outside).toEqual([]);
    });
});

describe('typing', () => {
    // Asks the page anew at each call, so it never holds on to an old element.
    const field = () => ChatBox.query('.message');

    // The first q finds the bar closed and is a shortcut, while the q of 'qué' is text. F2 runs
    // its command even while the bar is open. Up brings back the sent line, and after the last
    // Enter the e is a shortcut again.
    test('Enter opens the bar, sends, and closes it; only then are letters shortcuts', async () => {
        const commands = listenAs('ShortCut');
        await userEvent.keyboard('q{Enter}qué{F2}{Enter}');
        expect(talked).toEqual([['', 'qué', ChatType.PUBLIC]]);
        await userEvent.keyboard('{Escape}w{Enter}{ArrowUp}');
        expect(field().textContent).toBe('qué');
        await userEvent.keyboard('{ArrowDown}{Enter}e');
        expect(commands).toEqual(['EXECUTE18', 'EXECUTE1', 'EXECUTE20']);
    });

    // The c must neither reach the field nor be lost: it toggles the window. Ctrl+A selects 'ab',
    // which the x then replaces.
    test('Alt with a letter runs its binding and types nothing; Ctrl+A edits', async () => {
        const commands = listenAs('ChatRoomCreate');
        await userEvent.keyboard('{Enter}ab{Alt>}c{/Alt}');
        expect([commands, field().textContent]).toEqual([['TOGGLE'], 'ab']);
        await userEvent.keyboard('{Control>}a{/Control}x');
        expect(field().textContent).toBe('x');
    });

    test('Enter belongs to the dialog that has opened over the chat', async () => {
        await userEvent.keyboard('{Enter}');
        const dialog = UIManager.addComponent(new GUIComponent('Dialog'));
        const onKeyDown = vi.fn((event: KeyboardEvent) => consumeKey(event));
        // The mode and the key handler are set before the dialog is appended. It takes the one
        // Enter, so the chat neither sends nor closes, and 'hello' still lands in its field.
        Object.assign(dialog, { mouseMode: MouseMode.FREEZE, onKeyDown }).append();
        await userEvent.keyboard('{Enter}');
        dialog.remove();
        await userEvent.keyboard('hello');
        expect([onKeyDown.mock.calls.length, field().textContent]).toEqual([1, 'hello']);
    });

    // The tag and a space take 36 characters, so 64 of the 200 pasted ones fit. The y finds the
    // line full, Backspace makes room for the z, and the second y is dropped again. That leaves 63
    // times x and a z.
    test('a line holds 100 characters, and an item link counts as many as its tag has', async () => {
        typedLine.begin({ itemLink: LINK });
        paste(field(), 'x'.repeat(200));
        await userEvent.keyboard('y{Backspace}zy{Enter}');
        expect(talked[0][1]).toBe(`${`${LINK} `.padEnd(99, 'x')}z`);
    });

    // Composed words reach the field on another path than key presses. Fifteen words of 8
    // characters would make 120, so the limit cuts in during the thirteenth.
    test('words that are composed stop at the limit as well', async () => {
        await userEvent.keyboard('{Enter}');
        for (let word = 0; word < 15; word++) {
            await input.compose('teatime ');
        }
        expect(field().textContent).toHaveLength(100);
    });

    // The third entry of the channel menu is the guild. The end of the stay must reset both the
    // channel and the look of the field, or the two would disagree.
    test("the first line of the next character does not go to the last character's guild", () => {
        ChatBox.query('.filter').click();
        ContextMenu.queryAll('.entry')[2].click();
        expect([ChatBox.sendTo, field().classList.contains('guild')]).toEqual([ChatType.GUILD, true]);
        spans.stay.end();
        expect([ChatBox.sendTo, field().classList.contains('guild')]).toEqual([ChatType.PUBLIC, false]);
    });

    test('a press on the field brings the chat in front of the window over it', async () => {
        ChatBox.showInputBar(true);
        const cover = UIManager.addComponent(new GUIComponent('Cover'));
        onTestFinished(() => void UIManager.components.delete(cover.name));
        cover.show();
        // A negative result means that the first element lies above the second.
        const isChatOnTop = () => compareHeights(ChatBox._host!, cover._host!) < 0;
        expect(isChatOnTop()).toBe(false);
        await click(field());
        expect(isChatOnTop()).toBe(true);
    });

    // 90 characters are below the limit but wider than the field. The text must scroll sideways
    // and not wrap, and after one more key the view must be nearer to its end than to its start.
    test('a long text stays in one row, with its end in sight', async () => {
        await userEvent.keyboard('{Enter}');
        paste(field(), 'WWWW '.repeat(18));
        const { scrollHeight, clientHeight, scrollWidth, clientWidth } = field();
        expect(scrollHeight).toBe(clientHeight);
        await userEvent.keyboard('!');
        await expect.poll(() => field().scrollLeft).toBeGreaterThan((scrollWidth - clientWidth) / 2);
    });

    // The line 'first' is sent only to give the history something to recall. The caret starts in
    // the lower row, so the first Up merely moves it to the upper one, and the second leaves the
    // text.
    test('Up walks through a text of two rows before it recalls a line', async () => {
        await userEvent.keyboard('{Enter}first{Enter}');
        const long = 'one\ntwo';
        ChatBox.setTypedText(long);
        await userEvent.keyboard('{ArrowUp}');
        expect(field().textContent).toBe(long);
        await userEvent.keyboard('{ArrowUp}');
        expect(field().textContent).toBe('first');
    });

    // With no partners yet, the list button answers with a message. Once Ann is the receiver, 'hi'
    // goes to her, but '/who' still runs as a command and never reaches talked. After both menus
    // have been used, the next line has no receiver and goes to the guild.
    test('with a name, any text but a command is a whisper, and the menus choose partner and channel', async () => {
        ChatBox.showInputBar(true);
        await click(ChatBox.query('.list'));
        expect(linesOf()).toEqual([getMessage(192)]);
        typedLine.begin({ receiver: 'Ann' });
        await userEvent.keyboard('hi{Enter}/who{Enter}');
        expect([talked.length, sent]).toEqual([1, [['REQ_USER_COUNT', {}]]]);
        for (const [button, entry] of [
            ['.list', 1],
            ['.filter', 2],
        ] as const) {
            await click(ChatBox.query(button));
            await click(ContextMenu.queryAll('.entry')[entry]);
        }
        await userEvent.keyboard('{Enter}all{Enter}');
        expect(talked).toEqual([
            ['Ann', 'hi', ChatType.PUBLIC],
            ['', 'all', ChatType.GUILD],
        ]);
    });

    // The double click makes the name editable with its text selected, so typing replaces it. The
    // heading of the settings has to follow the new name.
    test('a tab is renamed after a double click', async () => {
        const box = rebuild({ tabs: [] });
        ChatBox.remove();
        await userEvent.dblClick(box.query('.tab input'));
        await userEvent.keyboard('Mine');
        expect([box.tabs[0]?.name, ChatBoxSettings.query('.text').textContent]).toEqual([
            'Mine',
            'Mine message log settings',
        ]);
    });
});

describe('commands', () => {
    // Arguments are read in several ways: a name in quotes loses the spaces around it and whatever
    // follows the quotes, a monster's name is the whole rest with its spaces, and a broadcast gets
    // the player's own name in front.
    test.each([
        ['sit', 'REQUEST_ACT', { action: 2 }],
        ['str+ 5', 'STATUS_CHANGE', { statusID: 13, changeAmount: 5 }],
        ['crt+ 255', 'STATUS_CHANGE', { statusID: 224, changeAmount: 255 }],
        ['radere', 'REQ_EMOTION', { type: 107 }],
        ['b hello all', 'BROADCAST', { msg: 'Rowan : hello all' }],
        ['shift " Ann Lee " now', 'SHIFT', { CharacterName: 'Ann Lee' }],
        ['monster Big Ram', 'ITEM_CREATE', { itemName: 'Big Ram' }],
        ['mm mill.gat 3 40', 'MOVETO_MAP', { mapName: 'mill.gat', xPos: 3, yPos: 40 }],
        ['cmt 1 2 3', 'CHANGE_MAPTYPE', { xPos: 1, yPos: 2, type: 3 }],
        ['ex', 'REQ_WHISPER_LIST', {}],
        ['taekwon', 'RANKING', { rankType: 2 }],
    ])('/%s sends %s', (text, name, fields) => {
        SlashCommands.processCommand(text);
        expect(sent).toMatchObject([[name, fields]]);
    });

    // Names are matched with their case. 'constructor' exists on every plain object and must not
    // be found that way. A status amount needs a space before it and must lie in a range that
    // holds 5 and 255, but not 0 or 300.
    test.each(['SIT', 'constructor', '', 'str+5', 'str+ 0', 'str+ 300', 'weather'])('/%s is no command', (text) => {
        SlashCommands.processCommand(text);
        expect([linesOf(), sent]).toEqual([[getMessage(95)], []]);
    });

    // These names are known, so the message for unknown commands would mislead. An empty name in
    // quotes or a map name with a slash counts as missing.
    test.each(['b', 'shift ""', 'mm a/b 1 2', 'cmt 1 2', 'kill x'])(
        '/%s lacks an argument and does nothing',
        (text) => {
            SlashCommands.processCommand(text);
            expect([linesOf(), sent]).toEqual([[], []]);
        },
    );

    test('older clients send the requests in their own formats', () => {
        PACKETVER.value = 20_120_101;
        // Turning on from direction 0 must wrap round to 7, as a direction of -1 does not exist.
        player.direction = 0;
        for (const text of ['bingbing', 'alchemist']) SlashCommands.processCommand(text);
        expect(sent).toMatchObject([
            ['CHANGE_DIRECTION', { dir: 7 }],
            ['RANKING', { rankType: 1 }],
        ]);
    });

    // The effect goes from true to false, and the aura is back at 0 after its two commands. The
    // stored text is read at once, so each command must save without waiting.
    test('commands for settings report the new value and save it', () => {
        Object.assign(MapPreferences, { effect: true, aura: 0 });
        for (const text of ['effect', 'aura', 'aura2']) SlashCommands.processCommand(text);
        expect(linesOf()).toEqual([24, 711, 2996].map((id) => getMessage(id)));
        expect(JSON.parse(localStorage.Map)).toMatchObject({ effect: false, aura: 0 });
    });

    // Six shakes are sent, and the gap between them decides: 200 ms is too fast and 1000 ms too
    // slow. At 500 ms the whole series counts once, not once for each shake.
    test.each([
        [200, 0],
        [500, 1],
        [1000, 0],
    ])('shaking the seated head every %i ms counts %i times', (stepMs, count) => {
        player.action = player.ACTION.SIT;
        for (let i = 0; i < 6; i++) {
            // The time comes from the renderer's tick, which is set by hand here, so the test does
            // not have to wait.
            Renderer.tick = 100_000 + i * stepMs;
            SlashCommands.processCommand('doridori');
        }
        expect(sent.filter(([name]) => name === 'DORIDORI')).toHaveLength(count);
    });

    // Both commands claim the alias x, and 'two' has it until it is removed; then it falls back to
    // 'one'. The callback gets the line as typed, alias included. A command with an empty
    // description is listed with a substitute text.
    test('added commands are listed apart, and an alias belongs to the command that was added last', () => {
        const ran: string[] = [];
        for (const name of ['one', 'two']) SlashCommands.add(name, '', (text) => ran.push(`${name}:${text}`), ['x']);
        SlashCommands.processCommand('x a');
        SlashCommands.remove('two');
        for (const text of ['x', 'help']) SlashCommands.processCommand(text);
        SlashCommands.remove('one');
        expect(ran).toEqual(['two:x a', 'one:x']);
        expect(linesOf()[0]).toMatch(
            /^={23}\nAvailable Commands:\n={23}\n\/alchemist : .*\n\/commands \(cmd, h, help\) : /s,
        );
        expect(linesOf()[1]).toMatch(/Custom Commands:\n=+\n\/one \(x\) : Unknown description\.\n$/);
    });

    test("after a reload the player's keys replace the default ones, and the later of two commands with the same key gets it", () => {
        const sit = ShortCutControls.ShortCuts.Sit!;
        onTestFinished(() => {
            sit.cust = false;
            KeyShortcuts.reload();
        });
        sit.cust = { key: KeyState.N, ctrl: true, alt: true };
        // The new key is set but not loaded, so the default one still works here and sends its
        // request. After the reload it does nothing.
        expect([KeyShortcuts.process(KeyState.INSERT), sent.length]).toEqual([true, 1]);
        KeyShortcuts.reload();
        expect(KeyShortcuts.process(KeyState.INSERT)).toBe(false);
        expect(KeyShortcuts.shortcutToKeyString('_SLASHCOMMAND', 'sit')).toBe('CTRL + ALT + N');
        // A custom entry without a key leaves the command with no key at all; the default does not
        // come back.
        sit.cust = { emotion: 3 };
        KeyShortcuts.reload();
        expect(KeyShortcuts.shortcutToKeyString('_SLASHCOMMAND', 'sit')).toBe('None');
        KeyState.ALT = true;
        expect(KeyShortcuts.match(KeyState[0])?.cmd).toBe('EXECUTE_MACRO_0');
    });
});

describe('whispers', () => {
    // The handlers by the packet structure they are hooked to. Since hookPacket is replaced below,
    // receive can hand them packets as if the server had sent them.
    const handlers = new Map<unknown, (packet: never) => void>();
    const receive = (structure: unknown, packet: object) => handlers.get(structure)?.(packet as never);
    // Undefined when the partner has no open window, which differs from a window without lines.
    const whispered = (name: string) =>
        WhisperBox.instances
            .get(name)
            ?.queryAll('.content > div')
            .map((line) => line.textContent);

    beforeEach(() => {
        // The replacement must be in place before WhisperHandlers.init, which hooks the handlers
        // that the map has to catch.
        vi.spyOn(NetworkManager, 'hookPacket').mockImplementation((structure, handler) =>
            handlers.set(structure, handler),
        );
        WhisperHandlers.init();
        WhisperBox.onRequestTalk = WhisperHandlers.send;
        // Closes the windows that an earlier test has left open.
        WhisperBox.init();
        WhisperBox.preferences.open1to1Stranger = true;
    });

    // The partner's name also tests the lookup, since a plain object would find something under
    // 'constructor'. The |00 at the start of the message is cut off, while |11 further on belongs
    // to the text.
    test('each partner has a window with a history of its own, until Escape closes it', async () => {
        const heard = vi.fn();
        window.addEventListener('hvl-whisper', ({ detail }) => heard(detail), { once: true });
        receive(ZC.WHISPER2, { sender: 'constructor', msg: `|00${ATTACK}|11` });
        expect(heard).toHaveBeenCalledWith({ name: 'constructor', text: `${ATTACK}|11`, dir: 'in' });
        await click(WhisperBox.show('constructor').query('.message'));
        await userEvent.keyboard('yes{Enter}');
        expect(sent).toEqual([['WHISPER', { receiver: 'constructor', msg: 'yes' }]]);
        // The player's own line enters the window with the answer to it, not when it is sent.
        receive(ZC.ACK_WHISPER2, { result: 0 });
        expect(whispered('constructor')).toEqual([`constructor : ${ATTACK}|11`, 'Rowan : yes']);

        const other = WhisperBox.show('Ann');
        other.query('.message').focus();
        // Ann's window has sent nothing, so Up must not bring back the 'yes' from the other
        // window.
        await userEvent.keyboard('{ArrowUp}');
        expect(other.query('.message').textContent).toBe('');
        // The pull would make the window narrower than 150 pixels, so it stops there.
        await pull(other.query('.resizer'), -200, 40);
        expect(other.ui?.width()).toBe(150);
        other.query('.message').focus();
        await userEvent.keyboard('{Escape}');
        expect([...WhisperBox.instances.keys(), UIManager.components.has('WhisperBox:Ann')]).toEqual([
            'constructor',
            false,
        ]);
        // Only the window that a message opened made a sound; the one that the player opened was
        // silent.
        expect(Sound.play).toHaveBeenCalledOnce();
        UIManager.removeComponents();
        expect(WhisperBox.instances.size).toBe(0);
    });

    test('what is sent while the connection is being restored stays in its field', async () => {
        const socket: GameSocket = { connected: true, send() {}, close() {} };
        NetworkManager.setSocketFactory(() => socket);
        NetworkManager.connect('127.0.0.1', 0, () => {});
        socket.onComplete?.(true);
        onTestFinished(() => NetworkManager.close());
        // The socket is lost without a close, so the manager counts the connection as being
        // restored. From here on Enter must leave the text where it is.
        socket.connected = false;
        await userEvent.keyboard('{Enter}hello{Enter}');
        const fields = [ChatBox, WhisperBox.show('Ann')].map((window) => window.query('.message'));
        await userEvent.keyboard('hi{Enter}');
        expect(fields.map(({ textContent }) => textContent)).toEqual(['hello', 'hi']);
        socket.connected = true;
        // The focus is still in Ann's window, so Enter sends its text and Escape closes it. Then
        // the chat box gets the focus and sends its own line.
        await userEvent.keyboard('{Enter}{Escape}');
        fields[0].focus();
        await userEvent.keyboard('{Enter}');
        expect(fields.map(({ textContent }) => textContent)).toEqual(['', '']);
    });

    test('in the chat box, the name is a link to a window', async () => {
        // The name holds markup and a colour code. Both have to survive as text in the line and in
        // the title, and the link must still lead to exactly this name.
        const sender = '"><img> ^ff0000';
        WhisperBox.preferences.open1to1Stranger = false;
        receive(ZC.WHISPER, { sender, msg: ATTACK });
        expect(linesOf()).toEqual([`[ From ${sender} ] : ${ATTACK}`]);
        await click(ChatBox.query('.nickname-link'));
        expect(WhisperBox.instances.get(sender)?.query('.title').textContent).toBe(`With ${sender}`);
    });

    // An answer names no partner, so each one is matched to the oldest whisper that waits. The
    // first is delivered and the second refused. Then the window is closed with 'third' and
    // 'fourth' still waiting: their answers go to the chat box and must not open it again.
    test('late answers belong to the oldest whispers, and leave a closed window closed', () => {
        for (const text of ['first', 'second', 'third']) WhisperBox.onRequestTalk('Ann', text);
        receive(ZC.ACK_WHISPER2, { result: 0 });
        receive(ZC.ACK_WHISPER2, { result: 1 });
        expect(whispered('Ann')).toEqual(['Rowan : first']);
        WhisperBox.onRequestTalk('Ann', 'fourth');
        WhisperBox.clearAll();
        receive(ZC.ACK_WHISPER2, { result: 0 });
        receive(ZC.ACK_WHISPER2, { result: 0 });
        expect(WhisperBox.instances.size).toBe(0);
        expect(linesOf()).toEqual([`(Ann) : ${getMessage(148)} "second"`, '[ To Ann ] : third', '[ To Ann ] : fourth']);
    });

    test('whispers that the player sees elsewhere open no window, and neither do the answers to his', () => {
        const kinds: (number | undefined)[] = [];
        onTestFinished(chatLog.onLine(({ colorType }) => kinds.push(colorType)));
        const partners = vi.spyOn(WhisperHandlers, 'isShownElsewhere').mockImplementation((name) => name === 'Ann');
        receive(ZC.WHISPER2, { sender: 'Ann', msg: 'hi' });
        for (const text of ['first', 'second', 'third']) WhisperBox.onRequestTalk('Ann', text);
        receive(ZC.ACK_WHISPER2, { result: 1 });
        // From here on Ann is no longer shown elsewhere. The refusal of 'second' therefore counts
        // as an answer in the log, but it still opens no window, since that was settled when the
        // whisper was sent.
        partners.mockReturnValue(false);
        receive(ZC.ACK_WHISPER2, { result: 1 });
        receive(ZC.ACK_WHISPER2, { result: 0 });
        expect(WhisperBox.instances.size).toBe(0);
        const refusals = ['first', 'second'].map((text) => `(Ann) : ${getMessage(148)} "${text}"`);
        expect(linesOf()).toEqual(['[ From Ann ] : hi', ...refusals, '[ To Ann ] : third']);
        expect(kinds.map(isAnswer), 'only the refusal that "Messages" no longer shows').toEqual([
            false,
            false,
            true,
            false,
        ]);
    });

    // A window that opens for a message must not steal the keyboard, and its lines are unread.
    // Showing it gives it the focus and counts as reading, and so does a line that arrives while
    // the player is typing there.
    test("only a window that the player opens takes the keyboard, and he has read a partner's lines by using it", async () => {
        const read: string[] = [];
        onTestFinished(WhisperBox.onRead((name) => read.push(name)));
        const isTyping = () => WhisperBox.instances.get('Ann')!.isEditableFocused();
        receive(ZC.WHISPER2, { sender: 'Ann', msg: 'hi' });
        expect([isTyping(), read]).toEqual([false, []]);
        WhisperBox.show('Ann');
        expect([isTyping(), read]).toEqual([true, ['Ann']]);
        receive(ZC.WHISPER2, { sender: 'Ann', msg: 'are you there?' });
        expect(read).toEqual(['Ann', 'Ann']);
        WhisperBox.clearAll();
        receive(ZC.WHISPER2, { sender: 'Ann', msg: 'hello?' });
        const opened = WhisperBox.instances.get('Ann')!;
        // It has opened by itself, so it takes no press at first.
        await expect.poll(() => opened._host?.inert).toBe(false);
        await click(opened.query('.content'));
        expect(read).toEqual(['Ann', 'Ann', 'Ann']);
    });

    // The first whisper gets no answer, and after 60 seconds it is too old to claim the one for
    // Ann. Bo and Cy have waited 10 seconds, which is still in time, so their answers are matched
    // in the order of sending.
    test('a whisper that is never answered does not take the next answer, but one that waits on a slow line does', () => {
        const now = Date.now();
        const time = vi.spyOn(clock, 'now').mockReturnValue(now);
        WhisperBox.onRequestTalk('#trade', 'cheap wool');
        time.mockReturnValue(now + 60_000);
        WhisperBox.preferences.open1to1Stranger = false;
        WhisperBox.onRequestTalk('Ann', 'hi');
        receive(ZC.ACK_WHISPER2, { result: 0 });
        for (const name of ['Bo', 'Cy']) WhisperBox.onRequestTalk(name, 'hi');
        time.mockReturnValue(now + 70_000);
        for (const result of [1, 0]) receive(ZC.ACK_WHISPER2, { result });
        expect(linesOf()).toEqual(['[ To Ann ] : hi', `(Bo) : ${getMessage(148)} "hi"`, '[ To Cy ] : hi']);
    });

    test('answers are shown with the names that were asked about', () => {
        PACKETVER.value = 20_080_101;
        for (const result of [1, 0]) {
            WhisperBox.onRequestTalk('Ann', 'hi');
            receive(ZC.ACK_WHISPER, { result });
        }
        // No whisper waits for this answer, so it must leave no line.
        receive(ZC.ACK_WHISPER, { result: 0 });
        // The refusal of a text that the player has not typed is shown without quoting it.
        WhisperHandlers.send('Ann', 'a greeting that the player has not typed', true);
        receive(ZC.ACK_WHISPER, { result: 1 });
        for (const text of ['ex Ann', 'in Bo Li ']) SlashCommands.processCommand(text);
        // The two answers belong to the two commands in turn. The one for Ann leaves no line,
        // while the one for Bo Li is shown with his name, without the space that was typed after
        // it.
        for (const type of [0, 1]) receive(ZC.SETTING_WHISPER_PC, { type, result: 0 });
        receive(ZC.SETTING_WHISPER_STATE, { type: 1, result: 0 });
        receive(ZC.WHISPER_LIST, { wisperList: [{ name: 'Ann' }] });
        const [absent, allowed, allAllowed, heading] = [148, 196, 60, 63].map((id) => getMessage(id));
        expect(linesOf()).toEqual([
            `(Ann) : ${absent} "hi"`,
            '[ To Ann ] : hi',
            `(Ann) : ${absent}`,
            `Bo Li ${allowed.trim()}`,
            allAllowed,
            heading,
            'Ann',
        ]);
    });
});
