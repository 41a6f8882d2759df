/*
 * Runs the event windows in a real browser, with the packet handlers hooked up as in play. A test
 * feeds server packets in through `stay.receive`, works the windows by clicks or direct calls,
 * then compares what they show with what `stay` has recorded as sent. Pictures and canvases are
 * ready only some time later, so those checks poll. Countdowns run on a stopped clock that the
 * test moves on by hand, which must be in place before the packet that starts them.
 */
import { unzlibSync, zlibSync } from 'fflate';
import { afterEach, expect, test, vi } from 'vitest';
import { useHandlers } from '../../../../tools/testing/useHandlers';
import { takeShot } from '../../../../tools/testing/useSampleGame';
import { Session } from '../../../core/state/Session';
import { EquipLocations } from '../../../db/tables/items/EquipLocations';
import { JobNameTable } from '../../../db/tables/jobs/JobNameTable';
import { MapFlag } from '../../../db/tables/world/MapProperty';
import { PACKET } from '../../../network/packets/PACKET';
import type { GUIComponent } from '../../../ui/window/GUIComponent';
import { CaptchaAnswer } from '../../../windows/events/captcha/CaptchaAnswer';
import { CaptchaPreview } from '../../../windows/events/captcha/CaptchaPreview';
import { CaptchaSelector } from '../../../windows/events/captcha/CaptchaSelector';
import { CaptchaUpload } from '../../../windows/events/captcha/CaptchaUpload';
import { CartDecoration } from '../../../windows/events/carts/CartDecoration';
import { ChangeCart } from '../../../windows/events/carts/ChangeCart';
import { PCGoldTimer } from '../../../windows/events/PCGoldTimer/PCGoldTimer';
import { PlayerViewEquip } from '../../../windows/events/PlayerViewEquip';
import { PvPCount } from '../../../windows/events/pvp/PvPCount';
import { PvPTimer } from '../../../windows/events/pvp/PvPTimer';
import { Roulette } from '../../../windows/events/Roulette/Roulette';
import { RouletteIcon } from '../../../windows/events/Roulette/RouletteIcon';
import { Sense } from '../../../windows/events/Sense/Sense';
import { ItemHandlers } from '../items/ItemHandlers';
import { MapPropertyHandlers } from '../player/MapPropertyHandlers';
import { SkillHandlers } from '../skills/SkillHandlers';
import { GoldPcCafeHandlers } from './GoldPcCafeHandlers';
import { MacroDetectorHandlers } from './MacroDetectorHandlers';
import { RouletteHandlers } from './RouletteHandlers';

const { CZ, ZC } = PACKET;
const stay = useHandlers([
    MapPropertyHandlers,
    ItemHandlers,
    SkillHandlers,
    RouletteHandlers,
    GoldPcCafeHandlers,
    MacroDetectorHandlers,
]);

/**
 * Markup as a player's name. Windows must show it as plain text: parsed as HTML it would become an
 * image element, and the text content that the tests compare would be empty.
 */
const HOSTILE = '<img src=x onerror=alert(1)>';

type Queried = Pick<GUIComponent, 'queryAll'>;
const texts = (window: Queried, selector: string) => window.queryAll(selector).map((part) => part.textContent);
/**
 * Random bytes hardly compress, so the packed size stays close to the length asked for. The
 * browser gives at most 65,536 of them in one call.
 */
const noise = (length: number) => crypto.getRandomValues(new Uint8Array(length));
const findBox = (id: string) => document.getElementById(id)?.shadowRoot;
/**
 * Does nothing when the box isn't there, so a missing box shows up only in the checks that follow.
 */
const pressOk = (id: string) => findBox(id)?.querySelector<HTMLElement>('.btn')?.click();
/**
 * Only the date, timeouts and intervals are faked. Promises and fetches go on as usual, so a test
 * can still await them.
 */
const stopClock = () =>
    vi.useFakeTimers({ toFake: ['Date', 'setTimeout', 'clearTimeout', 'setInterval', 'clearInterval'] });
/**
 * An untouched or cleared canvas holds only zeros, so a single byte other than 0 means that
 * something is painted.
 */
const isDrawn = (canvas: HTMLCanvasElement) =>
    canvas.getContext('2d')?.getImageData(0, 0, canvas.width, canvas.height).data.some(Boolean);

afterEach(() => void vi.useRealTimers());

/**
 * A file input takes only a FileList, which a script can get from a DataTransfer. Setting it fires
 * no event, so the change is announced by hand.
 */
function chooseFile(...parts: Uint8Array<ArrayBuffer>[]): void {
    const transfer = new DataTransfer();
    transfer.items.add(new File(parts, 'riddle.bmp'));
    const picker = CaptchaUpload.query<HTMLInputElement>('.file');
    picker.files = transfer.files;
    picker.dispatchEvent(new Event('change'));
}

test("a captcha's picture is sent in parts, and nothing is sent once the window is closed", async () => {
    const picture = noise(2100);
    CaptchaUpload.append();
    chooseFile(noise(10));
    await expect.poll(() => CaptchaUpload.imageData).toBeDefined();
    // Two files are chosen in a row, without waiting for the first. The later one must win, which
    // the comparison with the unpacked parts proves at the end.
    chooseFile(noise(60_000));
    chooseFile(picture);
    // A new choice drops the earlier picture at once, so that it can't be sent while the new one
    // is still being read.
    expect(CaptchaUpload.imageData).toBeUndefined();
    await expect.poll(() => CaptchaUpload.imageData).toBeDefined();
    CaptchaUpload.query<HTMLInputElement>('.answer').value = 'abcdefghijklmnopqrst';
    CaptchaUpload.query('.ok').click();
    pressOk('WinPrompt');
    stay.receive(ZC.ACK_UPLOAD_MACRO_DETECTOR, { captchaKey: 'k\0ey' });

    const parts = stay.sent(CZ.UPLOAD_MACRO_DETECTOR_CAPTCHA).map(({ imageData }) => Array.from(imageData));
    const whole = Uint8Array.from(parts.flat());
    // Twenty letters were typed, but the answer is cut to sixteen. The announced size is that of
    // the packed picture, not of the file.
    expect(stay.requests[0]).toMatchObject({ answer: 'abcdefghijklmnop', imageSize: whole.length });
    // The 2100 random bytes pack to slightly more than that, which makes two full parts of 1024
    // and a short rest.
    expect(parts.map(({ length }) => length)).toEqual([1024, 1024, whole.length - 2048]);
    expect(unzlibSync(whole)).toEqual(picture);

    CaptchaUpload.remove();
    stay.receive(ZC.ACK_UPLOAD_MACRO_DETECTOR);
    // One announcement and three parts. The second go-ahead, which came after the window was
    // removed, has added nothing.
    expect(stay.requests).toHaveLength(4);
});

test('a picture that is too large to announce is refused', async () => {
    CaptchaUpload.append();
    // Two pieces, because one call can't give 80,000 random bytes. They don't pack below 65,535,
    // the largest size that the message allows.
    chooseFile(noise(40_000), noise(40_000));
    await expect.poll(() => findBox('WinMSG')?.querySelector('.text')?.textContent).toContain('65535');
    pressOk('WinMSG');
    expect(CaptchaUpload.imageData).toBeUndefined();
});

test('stray, cut and damaged captchas do not spoil the next one', async () => {
    const logged = vi.spyOn(console, 'error').mockReturnValue();
    const picture = noise(1500);
    const packed = zlibSync(picture);
    const sendPart = (imageData: Uint8Array<ArrayBuffer>) =>
        stay.receive(ZC.APPLY_MACRO_DETECTOR_CAPTCHA, { imageData });
    // A part that nothing has announced is dropped without a message.
    sendPart(packed);
    stay.receive(ZC.APPLY_MACRO_DETECTOR, { imageSize: 20 });
    // Twenty bytes complete the announced size, but they can't be unpacked. This is the one error
    // that gets logged.
    sendPart(new Uint8Array(20));
    // Far fewer than 5000 bytes follow, so this download stays unfinished until the next
    // announcement replaces it.
    stay.receive(ZC.APPLY_MACRO_DETECTOR, { imageSize: 5000 });
    sendPart(packed);
    expect(CaptchaAnswer.isShown).toBe(false);
    expect(logged).toHaveBeenCalledOnce();
    logged.mockRestore();

    stopClock();
    stay.receive(ZC.APPLY_MACRO_DETECTOR, { imageSize: packed.length });
    sendPart(packed.subarray(0, 1024));
    // A preview that is refused must not announce anything: both kinds of captcha share one
    // download, and a new buffer of 9 bytes would throw away the first 1024 that have come.
    stay.receive(ZC.ACK_PREVIEW_MACRO_DETECTOR, { captchaFlag: 1, imageSize: 9 });
    // The three bytes too many are cut off, since a part is copied only as far as the announced
    // size.
    sendPart(Uint8Array.of(...packed.subarray(1024), 1, 2, 3));
    // Corrects the 3 tries and 60 seconds that the complete picture has just set. The 45,000 ms
    // become 45 seconds, and one second later 44 are left.
    stay.receive(ZC.REQ_ANSWER_MACRO_DETECTOR, { retryCount: 2, timeout: 45_000 });
    vi.advanceTimersByTime(1000);
    expect(texts(CaptchaAnswer, '.tries, .time')).toEqual(['Tries: 2', '00:44']);
    // Moves the date without firing any timer. The countdown must follow the date rather than
    // count its ticks: 45 less 1, 20 and 1 leaves 23.
    vi.setSystemTime(Date.now() + 20_000); // the phone has slept
    vi.advanceTimersByTime(1000);
    expect(texts(CaptchaAnswer, '.time')).toEqual(['00:23']);
    expect(CaptchaPreview.isShown).toBe(false);
    const shown = await fetch(CaptchaAnswer.query<HTMLImageElement>('img').src);
    expect(new Uint8Array(await shown.arrayBuffer())).toEqual(picture);

    // An empty answer isn't sent.
    CaptchaAnswer.query('.ok').click();
    expect(stay.requests).toEqual([]);
    const field = CaptchaAnswer.query<HTMLInputElement>('.answer');
    field.value = 'wool';
    // Status 2 means a right answer: the window closes, its field is emptied for the next captcha,
    // and a message box waits for its OK.
    stay.receive(ZC.CLOSE_MACRO_DETECTOR, { status: 2 });
    pressOk('WinMSG');
    expect([CaptchaAnswer.isShown, field.value]).toEqual([false, '']);
});

test('of twelve players in range nine are listed, and all get the captcha', async () => {
    // The numbers run from 100 to 111. Only 100 gets a unit with a name, so the others are listed
    // as unknown.
    const others = Array.from({ length: 12 }, (_, index) => 100 + index);
    stay.addUnit(100).display.name = HOSTILE;
    CaptchaSelector.append();
    CaptchaSelector.query('[value="range"]').click();
    CaptchaSelector.query<HTMLInputElement>('.range').value = '15';
    CaptchaSelector.query('.activate').click();
    CaptchaSelector.requestPlayersIds(3, 4);
    // The range of 15 that was typed is lowered to 9.
    expect(stay.requests).toMatchObject([{ xPos: 3, yPos: 4, RadiusRange: 9 }]);

    stay.receive(ZC.ACK_PLAYER_AID_IN_RANGE, { AID: [Session.AID, ...others] });
    // Player 105 is in the list already and must not be added twice.
    CaptchaSelector.addPlayer(105);
    // Nine rows for twelve players, and none for the player's own number, which came first in the
    // packet.
    expect(texts(CaptchaSelector, '.player a')).toEqual([HOSTILE, ...Array(8).fill('Unknown')]);
    // The second row is player 101. The click on a name after it must not change who gets the
    // captcha.
    CaptchaSelector.queryAll('.remove')[1].click();
    CaptchaSelector.queryAll('.player a')[2].click();
    await takeShot('events-selector', CaptchaSelector);
    CaptchaSelector.query('.ok').click();
    pressOk('WinPrompt');
    // Eleven requests, one for each player left, including those beyond the nine rows.
    expect(stay.sent(CZ.REQ_APPLY_MACRO_DETECTOR).map(({ AID }) => AID)).toEqual(others.filter((AID) => AID !== 101));

    expect(Session.captchaGetIdOnFloorClick).toBe(true);
    CaptchaSelector.remove();
    // Removing the window also ends the picking by a click on the floor, and sets its range back
    // to 1.
    expect(Session).toMatchObject({ captchaGetIdOnFloorClick: false, captchaGetIdOnFloorRange: 1 });
});

test('carts are offered by level, decorations by the server', async () => {
    const offered = (window: Queried) =>
        window.queryAll('.cart:not([hidden])').map(({ dataset }) => Number(dataset.type));
    ChangeCart.append();
    // Without a cart the skill opens nothing.
    ChangeCart.onChangeCartSkill();
    expect(ChangeCart.isShown).toBe(false);
    Object.assign(stay.player, { hasCart: true, clevel: 40 });
    ChangeCart.onChangeCartSkill();
    expect([stay.texts, offered(ChangeCart)]).toEqual([['Change Cart!!'], [1]]);
    // The open window follows the level: one cart at level 40, eight at 131. Type 9 is picked
    // after level 132.
    ChangeCart.onLevelUp(131);
    expect(offered(ChangeCart)).toHaveLength(8);
    ChangeCart.onLevelUp(132);
    await expect.poll(() => ChangeCart.queryAll<HTMLCanvasElement>('canvas').every(isDrawn)).toBe(true);
    await takeShot('events-carts', ChangeCart);
    ChangeCart.query('[data-type="9"]').click();

    // An empty list stands for all three decorations. A list with entries narrows them down, and
    // its type 3 is left out because it isn't a decoration.
    stay.receive(ZC.SELECTCART, { identity: 6, typeList: [] });
    expect(offered(CartDecoration)).toEqual([10, 11, 12]);
    stay.receive(ZC.SELECTCART, { identity: 7, typeList: [3, 11] });
    expect(offered(CartDecoration)).toEqual([11]);
    CartDecoration.query('[data-type="11"]').click();
    expect(stay.requests).toMatchObject([{ num: 9 }, { identity: 7, type: 11 }]);
    expect([ChangeCart.isShown, CartDecoration.isShown]).toEqual([false, false]);
});

test('the timer is shown while the player holds the first place, with its banner once on each map', async () => {
    const rank = (ranking: number, total: number) => stay.receive(ZC.NOTIFY_RANKING, { ranking, total });
    const banner = PvPTimer.query<HTMLCanvasElement>('.banner');
    stay.receive(ZC.MAPPROPERTY_R2, { flag: MapFlag.PVP });
    // A first place among nobody doesn't count.
    rank(1, 0);
    expect(PvPTimer.isShown).toBe(false);
    rank(1, 5);
    // The banner stays only for a while, so it is looked for at short intervals. Later it must
    // vanish by itself.
    await expect.poll(() => isDrawn(banner), { interval: 20 }).toBe(true);
    await expect.poll(() => isDrawn(PvPCount.query('canvas')) && isDrawn(PvPTimer.query('.time'))).toBe(true);
    await expect.poll(() => isDrawn(banner), { timeout: 20_000 }).toBe(false);
    rank(2, 5);
    expect(PvPTimer.isShown).toBe(false);
    // Regaining the first place brings back the timer, but not the banner, which this map has
    // already had.
    rank(1, 5);
    expect([PvPTimer.isShown, isDrawn(banner)]).toEqual([true, false]);
    // The same map property sent again must not hide a running timer.
    stay.receive(ZC.MAPPROPERTY_R2, { flag: MapFlag.PVP });
    expect(PvPTimer.isShown).toBe(true);

    // Removing the window stands for leaving the map. On the next one the banner is due again.
    PvPTimer.remove();
    stay.receive(ZC.MAPPROPERTY_R2, { flag: MapFlag.PVP });
    rank(1, 5);
    expect(isDrawn(banner)).toBe(true);
});

test('the roulette opens with the answer, and cannot be spun while it turns', async () => {
    const items = [501, 505, 512, 909].map((itemId, position) => ({ row: 0, position, itemId, count: 1 }));
    RouletteIcon.query('.rouletteIcon').click();
    // The list of prizes may come before the answer to the opening, and doesn't show the window by
    // itself.
    stay.receive(ZC.ACK_ROULETTE_INFO, { items });
    expect(Roulette.isShown).toBe(false);
    stay.receive(ZC.ACK_OPEN_ROULETTE);

    stopClock();
    stay.receive(ZC.ACK_GENERATE_ROULETTE, { idx: 1, remainSilver: 4 });
    // A second spin while the wheel turns must send nothing. The list of requests at the end has
    // room for only one spin, the later click.
    Roulette.onSpin();
    // 1710 degrees are five full turns less a quarter, and a quarter is the share of one prize out
    // of four.
    expect(Roulette.query('.ring').style.transform).toBe('rotate(1710deg)');
    expect(texts(Roulette, '.points')).toEqual(['0 gold, 4 silver, 0 bronze']);
    vi.advanceTimersByTime(3000);
    // The turn is over, and the rest waits in real time.
    vi.useRealTimers();
    await expect.poll(() => Roulette.query('.result').style.backgroundImage).toContain('url');
    expect(Roulette.query('.result').style.backgroundImage).toBe(
        Roulette.query('[data-index="1"]').style.backgroundImage,
    );
    Roulette.query('.spin').click();
    RouletteIcon.query('.rouletteIcon').click();
    const asked = [CZ.REQ_OPEN_ROULETTE, CZ.REQ_GENERATE_ROULETTE, CZ.REQ_CLOSE_ROULETTE];
    // The icon asks to open at first and to close once the window is shown, with the one allowed
    // spin between.
    expect(stay.requests).toEqual(asked.map((Request) => expect.any(Request)));
});

test('the cafe timer goes on over a change of map, and stays at its end once there are 300 points', () => {
    const readAfter = (ms: number) => {
        vi.advanceTimersByTime(ms);
        return texts(PCGoldTimer, 'span').join(' ');
    };
    // A change of map removes the windows and appends them again.
    const changeMap = () => {
        PCGoldTimer.remove();
        PCGoldTimer.append();
    };
    stopClock();
    // 600 of an hour's 3600 seconds are played, which leaves 50:00, and 49:59 after the first
    // second.
    stay.receive(ZC.GOLDPCCAFE_POINT, { isActive: 1, point: 12, playedTime: 600 });
    expect(readAfter(1000)).toBe('49:59 12');
    changeMap();
    expect(readAfter(60_000)).toBe('48:59 12');
    // Fifty minutes are more than the 48:59 left, so the countdown must stop at zero instead of
    // going below it.
    expect(readAfter(3_000_000)).toBe('00:00 12');
    stay.receive(ZC.GOLDPCCAFE_POINT, { point: 300 });
    // Repeated, because each return of the window could start a countdown again although the
    // points are full.
    for (let change = 0; change < 3; change++) {
        expect(readAfter(1000)).toBe('----:---- 300');
        changeMap();
    }
    stay.receive(ZC.GOLDPCCAFE_POINT, { isActive: 1, point: 5, playedTime: 600 });
    expect(readAfter(1000)).toBe('49:59 5');
    PCGoldTimer.remove();
    // A removed window must leave no interval running.
    expect(vi.getTimerCount()).toBe(0);
});

test("another player's equipment is replaced by the next reply", () => {
    const { HEAD_TOP, WEAPON, SHIELD, COSTUME_ROBE } = EquipLocations;
    // The second class of a cell names its place.
    const cells = () => PlayerViewEquip.queryAll('td:has(.item)').map(({ classList }) => classList[1]);
    stay.receive(ZC.EQUIPWIN_MICROSCOPE_V7, { characterName: HOSTILE });
    PlayerViewEquip.setEquipmentData([
        { index: 2, ITID: 1116, type: 5, location: WEAPON | SHIELD },
        { index: 3, ITID: 2208, type: 4, location: HEAD_TOP, WearState: COSTUME_ROBE, wItemSpriteNumber: 7 },
    ]);
    expect(texts(PlayerViewEquip, '.titlebar .text')).toEqual([`What ${HOSTILE} wears`]);
    // The second item could go on the head, but its WearState puts it in the garment's place. What
    // is worn decides, so only that place gives the sprite number 7.
    expect(cells()).toEqual(['weapon', 'shield', 'shadow_garment']);
    expect([HEAD_TOP, COSTUME_ROBE].map((location) => PlayerViewEquip.checkEquipLoc(location))).toEqual([0, 7]);
    stay.receive(ZC.EQUIPWIN_MICROSCOPE_V7, { characterName: 'Hazel' });
    // A reply without items must empty the cells of the player seen before.
    expect(cells()).toEqual([]);
});

/**
 * At 100 a property is listed neither as good nor as bad. Water and fire are left for each test to
 * set.
 */
const even = { earth: 100, wind: 100, poison: 100, saint: 100, dark: 100, mental: 100, undead: 100 };

/** A class that our list of monsters has no name for. */
const UNNAMED = 3300;

test('a sensed monster shows its name, and what hurts it', () => {
    stay.receive(ZC.MONSTER_INFO, {
        job: 1002,
        size: 7,
        raceType: 3,
        propertyTable: { ...even, water: 50, fire: 150 },
    });
    // Below 100 a property counts as bad against the monster, above 100 as good.
    expect([texts(Sense, '.bad'), texts(Sense, '.good')]).toEqual([['Water: 50'], ['Fire: 150']]);
    // A size without a name is shown as its number, here 7.
    expect(texts(Sense, '.value').slice(1, 4)).toEqual(['7', '0', 'Plant']);
    // The name is taken from a unit of the same class that is in view.
    stay.addUnit(101, { job: UNNAMED }).display.name = 'Moss Golem';
    stay.receive(ZC.MONSTER_INFO, {
        job: UNNAMED,
        size: 1,
        raceType: 0,
        propertyTable: { ...even, water: 100, fire: 100 },
    });
    expect(texts(Sense, '.value')[0]?.trim()).toBe('Moss Golem');
    Sense.query('.ok').click();
    expect(Sense.isShown).toBe(false);
});

test.each([
    ['a guardian', 1285],
    ['a treasure box', 1324],
    ['an emperium whose file is missing', 1288],
])('a sensed unit with a 3D model is drawn: %s', async (name, job) => {
    // Gives the guardian's class a model file, which the `.gr2` ending marks.
    JobNameTable[1285] = 'Kguardian90_7.gr2';
    const propertyTable = { ...even, water: 100, fire: 100 };
    stay.receive(ZC.MONSTER_INFO, { job, size: 1, raceType: 0, propertyTable });
    const canvas = Sense.query<HTMLCanvasElement>('canvas');
    // The missing file must still leave something on the canvas, not an empty picture.
    await expect.poll(() => isDrawn(canvas)).toBe(true);
    // The last word of the case's name tells the shots apart: guardian, box and missing.
    await takeShot(`sense-${name.split(' ').at(-1)}`, Sense);
    Sense.remove();
});
