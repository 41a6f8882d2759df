/*
 * Opens one event window after another and takes a picture of each once it has content. The first
 * half needs two players: Hazel uploads a riddle and picks Rowan, who answers it wrongly and then
 * correctly. After that Rowan is alone, and the windows are opened by handmade packets, by changes
 * to the practice world or by calls into the page. Most windows are closed before the next one
 * opens, so that they don't cover each other.
 */
import { expect } from 'vitest';
import { packet } from '../practice-server/PacketWriter';
import { storage } from '../practice-server/subjects/items/storage';
import { Canvas } from '../sample-game/art/Canvas';
import { layers } from '../sample-game/skin/painters/arrange';
import { label } from '../sample-game/skin/painters/label';
import { paper } from '../sample-game/skin/painters/surfaces';
import { writeBmp } from '../sample-game/writers/writeBmp';
import { story } from './helper/story';
import type { Visitor } from './helper/Visitor';

/**
 * The same word is painted into the picture, registered as its solution and typed by the player,
 * so the three can't drift apart.
 */
const ANSWER = 'thistle';

/**
 * The picture is made in memory and returned as a Buffer, which is the form that the file input
 * below accepts without a file on disk.
 */
function paintRiddle(): Buffer {
    const canvas = new Canvas(220, 90);
    layers(paper(), label(ANSWER, { scale: 4 }))(canvas, 0);
    return Buffer.from(writeBmp(canvas));
}

/**
 * The callback runs in the page and can't see this module's variables, so the text travels as an
 * argument. It is given without a slash.
 */
const command = (visitor: Visitor, text: string) =>
    visitor.read(({ SlashCommands }, typed) => SlashCommands.processCommand(typed), text);

/** Waits until the first canvas of a window has something on it. */
const untilDrawn = ({ page }: Visitor, canvas: string) =>
    expect
        .poll(() =>
            page
                .locator(canvas)
                .first()
                .evaluate((shown: HTMLCanvasElement) =>
                    shown.getContext('2d')?.getImageData(0, 0, shown.width, shown.height).data.some(Boolean),
                ),
        )
        .toBe(true);

story('a game master tests a player, who then sees the event windows', async (stage) => {
    // The two screens differ on purpose: Hazel has a wide one without touch, and Rowan a phone.
    const [hazel, rowan] = await Promise.all([
        stage.play('Hazel', { screen: { width: 1000, height: 600, hasTouch: false } }),
        stage.play('Rowan', { screen: 'phone' }),
    ]);
    const { page, player } = rowan;

    await command(hazel, 'macro_register');
    const riddle = { name: 'riddle.bmp', mimeType: 'image/bmp', buffer: paintRiddle() };
    await hazel.page.locator('#CaptchaUpload .file').setInputFiles(riddle);
    await hazel.page.locator('#CaptchaUpload .answer').pressSequentially(ANSWER);
    await hazel.shoot('events-upload');
    await hazel.press('#CaptchaUpload .ok');
    await hazel.press('#WinPrompt .btn >> nth=0');
    await hazel.press('#WinMSG .btn');
    await hazel.press('#CaptchaUpload .close');

    await command(hazel, 'macro_detector');
    await hazel.press('#CaptchaSelector .activate');
    // The button before this switches the selection on, so that this press picks the player. The
    // wait that follows makes sure the player is listed before the choice is confirmed.
    await hazel.pressUnit(player);
    await hazel.page.locator('#CaptchaSelector .player').waitFor();
    await hazel.shoot('events-selector');
    await hazel.press('#CaptchaSelector .ok');
    await hazel.press('#WinPrompt .btn >> nth=0');

    const answer = async (text: string) => {
        await page.locator('#CaptchaAnswer .answer').fill(text);
        await rowan.press('#CaptchaAnswer .ok');
    };
    // A wrong answer keeps the window open and leaves two tries, so the right one can be typed
    // into the same field.
    await answer('nettle');
    // Rowan's window has to work without the game master, who isn't needed from here on.
    await hazel.page.close();
    await page.locator('#CaptchaAnswer .error', { hasText: 'Tries left: 2' }).waitFor();
    await rowan.shoot('events-answer');
    await answer(ANSWER);
    await rowan.press('#WinMSG .btn');
    await page.locator('#CaptchaAnswer').waitFor({ state: 'detached' });

    await command(rowan, 'macro_preview 0');
    await page.locator('#CaptchaPreview img').waitFor();
    // The second argument is the packet's whole length, including two bytes for its number: 2 + 2
    // × 1 + 2 × 4 = 12.
    player.send(packet(0x0a15, 12).u8(1, 1).u32(12, 600));
    // A trial tap waits until the button could be tapped, but doesn't tap it. That proves that
    // nothing covers the timer.
    await page.locator('#PCGoldTimer button', { hasText: '49:' }).tap({ trial: true });
    player.send(packet(0x099b, 8).u16(1).u32(1), packet(0x019a, 14).u32(player.id, 1, 12));
    await untilDrawn(rowan, '#PvPTimer .time');
    await rowan.shoot('events-pvp');
    player.send(packet(0x019a, 14).u32(player.id, 2, 12));
    await rowan.press('#CaptchaPreview .close');

    // The fields add up to the declared length: 2 for the number, 3 × 2, 4, 4 × 2 and 9 × 1 make
    // 29.
    player.send(packet(0x018c, 29).u16(1002, 3, 1).u32(55).u16(2, 3, 5, 2).u8(100, 25, 150, 50, 125, 100, 100, 100, 0));
    await untilDrawn(rowan, '#Sense canvas');
    await rowan.shoot('events-sense');
    await rowan.press('#Sense .ok');

    const wearer = packet(0x0b37, -1).text('Hazel', 24).u16(0, 2).zeros(14).u8(0);
    // This continues the packet begun above, so the order of the calls is the order of the bytes.
    // A length of -1 marks a packet whose size isn't fixed.
    player.send(wearer.u16(2).u32(2208).u8(4).u32(0x100, 0x100).zeros(22).u16(9001).zeros(28).u8(1));
    await untilDrawn(rowan, '#vieweqgeneral canvas');
    await rowan.shoot('events-equipment');
    await rowan.press('#PlayerViewEquipV2 .close');

    stage.world.use(storage).setCart(player, true);
    // The cart is set in the practice world, and the page learns of it later. The window is opened
    // only when the page's own player has the cart.
    await rowan.until(({ getPlayer }) => getPlayer()?.hasCart);
    await rowan.read(({ ChangeCart }) => ChangeCart.onChangeCartSkill());
    await rowan.press('#ChangeCart .close');
    player.send(packet(0x097f, -1).u32(player.id));
    await untilDrawn(rowan, '#CartDecoration canvas');
    await rowan.shoot('events-decoration');
    await rowan.press('#CartDecoration .close');

    await rowan.press('.rouletteIcon');
    await rowan.press('#Roulette .spin');
    // The wait is for the picture of the prize, not just for the result, so that the screenshot
    // doesn't catch an empty place.
    await page.locator('#Roulette .result[data-pictured]').waitFor();
    await rowan.shoot('events-roulette');
    await rowan.press('#Roulette .prize');

    await rowan.read(({ SlotMachine }) => {
        SlotMachine.append();
        // The attempt is answered within the page, always with result 1, so the outcome doesn't
        // depend on chance or on the server.
        SlotMachine.onTry = () => SlotMachine.setResult(1);
    });
    await untilDrawn(rowan, '#SlotMachine canvas');
    await rowan.shoot('events-slot-machine');
    await rowan.press('#SlotMachine canvas');
    await page.locator('#SlotMachine').waitFor({ state: 'detached' });
});
