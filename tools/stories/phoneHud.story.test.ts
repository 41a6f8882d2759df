/*
 * Plays a new character on a phone by touch alone and checks the controls that lie over the scene.
 * First the layout is measured on many screen sizes, then the slots, settings, inventory, messages
 * and fight buttons are used in turn. The item counts run through the whole story, so the helpers
 * depend on their order. At the end the page is turned, reloaded and entered again, and the slots
 * and the moved attack button must be as they were left.
 */
import type { Page } from 'playwright';
import { expect } from 'vitest';
import { packet } from '../practice-server/PacketWriter';
import { learning } from '../practice-server/subjects/battle/learning';
import { loot } from '../practice-server/subjects/battle/loot';
import { monsters } from '../practice-server/subjects/battle/monsters';
import type { Stage } from './helper/Stage';
import { story } from './helper/story';
import { findOverlaps, findUnreachable } from './helper/surveyPage';
import type { Visitor } from './helper/Visitor';

const SIDEWAYS = { width: 844, height: 390 };
const UPRIGHT = { width: 390, height: 844 };
const SMALL = [
    { width: 667, height: 375 },
    { width: 640, height: 360 },
    { width: 360, height: 640 },
];
const LARGE = [
    { width: 926, height: 421 },
    { width: 932, height: 430 },
    { width: 960, height: 480 },
    { width: 1000, height: 500 },
];
/** The parts of the screen that a notch and the home indicator take. */
const NOTCH = { left: 47, right: 47, bottom: 21 };
/**
 * The plain sideways screen stands last, so the survey leaves the page in the size, and without
 * the notch, that the later steps need.
 */
const SCREENS: { width: number; height: number; insets?: typeof NOTCH }[] = [
    { width: 1280, height: 720 },
    ...SMALL,
    { width: 740, height: 360 },
    ...LARGE,
    UPRIGHT,
    { ...SIDEWAYS, insets: NOTCH },
    SIDEWAYS,
];
const SKILL = '.touch-skills[data-slot="0"]';
const ITEM = '.touch-items[data-slot="0"]';
const PIECES = `.touch-skills, #touch-items, #joystickContainer, #hvl-bottom-controls, .hvl-chat-pane, .hvl-party-sidebar,
    .hvl-pet-controls > button, .hvl-combat-shortcuts, .hvl-progression-actions, .hvl-target-card, #touch-inventory-button,
    #hvl-menu-toggle, .wo-status-main, #btn_open, .info_container, .wo-map-title, body > #QuestWindow, .rouletteIcon,
    body > #CashShopIcon, body > #lvlup_base, body > #lvlup_job`;
const ADDED_SLOTS = 4;
/** On a phone held sideways, a tap this close to the character must still reach the ground. */
const FREE_PX = 49;
const [DRAUGHT, DOWN, KNIFE, FIRST_AID] = [501, 909, 1201, 142];

/** The distance from the character's feet, which stand in the middle of the screen, to the nearest control. */
const findNearest = (page: Page) =>
    page.locator('#MobileUI :is(button, #joystickBase):visible').evaluateAll((controls) =>
        Math.min(
            ...controls.map((control) => {
                const { x, y, width, height } = control.getBoundingClientRect();
                // Measured from the middle of the screen to the middle of the control, on each
                // axis.
                const [dx, dy] = [Math.abs(x + width / 2 - innerWidth / 2), Math.abs(y + height / 2 - innerHeight / 2)];
                // For a round control half its width is taken off the straight distance: 60 px
                // wide and 80 across, 60 down gives 100 - 30 = 70. For a square one of that size
                // the gaps are 50 and 30, which gives about 58. A negative result means that the
                // middle of the screen lies inside a round control.
                return getComputedStyle(control).borderRadius === '50%'
                    ? Math.hypot(dx, dy) - width / 2
                    : Math.hypot(Math.max(dx - width / 2, 0), Math.max(dy - height / 2, 0));
            }),
        ),
    );

/**
 * The exact name matters, as "Close" would otherwise also match "Close inventory".
 */
const choose = (visitor: Visitor, name: string) =>
    visitor.press(visitor.page.getByRole('button', { name, exact: true }));

/**
 * Logs in to Rowan's account and makes Sorrel in its first empty place. The row of Rowan is
 * awaited first, so that the list is filled before an empty row is chosen.
 */
async function createAndEnter(stage: Stage): Promise<Visitor> {
    const visitor = await stage.visit({ screen: { ...SIDEWAYS, hasTouch: true } });
    const { page } = visitor;
    const { user, password } = stage.world.player('Rowan').account.settings;
    await visitor.pressPlay();
    await visitor.logIn(user, password);
    await page.locator('.wo-character-row', { hasText: 'Rowan' }).waitFor();
    await visitor.press(page.locator('.wo-character-row.is-empty').first());
    await visitor.press('.wo-character-primary');
    await page.locator('#char_name').fill('Sorrel');
    await visitor.press('#charcreate_v4 .make');
    await page.locator('.wo-character-row', { hasText: 'Sorrel' }).waitFor();
    // The server can look up Sorrel only after the creation, which the new row in the list
    // confirms.
    await visitor.enterByLobby(stage.world.player('Sorrel'));
    return visitor;
}

async function fillSlots(visitor: Visitor): Promise<void> {
    const { page, player } = visitor;
    const draughts = player.inventory.countOf(DRAUGHT);
    // Switches to the other set of skill slots. The reload at the end must bring back this set,
    // shown as 2.
    await visitor.press('#touch-skill-set');
    await visitor.press(SKILL);
    // This skill must be refused with the message below, and the list must stay open for the
    // second choice.
    await visitor.press('tr.skill[data-index="1"]');
    await page.getByText('Choose a learned active skill').waitFor();
    await visitor.press(`tr.skill[data-index="${FIRST_AID}"]`);

    // A swipe from slot 4 to slot 0 turns the page of the item slots, so what follows fills a slot
    // on page 2 of 3.
    const finger = await visitor.hold('.touch-items[data-slot="4"]');
    await finger.moveTo(ITEM);
    await finger.release();
    await page.getByText('Items 2 / 3').waitFor();
    await visitor.press(ITEM);
    await visitor.press(`.touch-item-choice[data-item-id="${DRAUGHT}"]`);
    // The first press on the empty slot opened the choice. Now that the slot is filled, the same
    // press uses one draught.
    await visitor.press(ITEM);
    await expect.poll(() => player.inventory.countOf(DRAUGHT)).toBe(draughts - 1);
}

async function changeSettings(visitor: Visitor): Promise<void> {
    const { page } = visitor;
    await visitor.press('.hud-quick-controls [aria-label="Settings"]');
    await visitor.press(page.getByRole('tab', { name: 'Graphics' }));
    await page.getByRole('combobox', { name: 'Phone preset' }).selectOption('older');
    // Keeps the frame rate low, because the scene is drawn in software.
    await page.getByRole('combobox', { name: 'FPS limit' }).selectOption('15');
    await choose(visitor, 'Apply');
    // The choices take effect with Apply, so the renderer and the stored scale are looked at after
    // it.
    await visitor.until(({ Renderer }) => Renderer.frameLimit === 15);
    expect(await page.evaluate(() => localStorage.getItem('hvl-mobile-render-scale'))).toBe('75');

    await visitor.press(page.getByRole('tab', { name: 'Stick' }));
    await choose(visitor, 'Edit positions and sizes');
    await choose(visitor, 'Move attack');
    // The story later expects the middle of the button at x = 520, the point where this drag ends.
    await visitor.drag('#attackButton', { x: 520, y: 230 });
    await choose(visitor, 'Done');
}

async function equipAndDrop(visitor: Visitor): Promise<void> {
    const { page, player } = visitor;
    await visitor.press('#hvl-menu-toggle');
    await choose(visitor, 'Backpack');
    await visitor.press('[data-hvl-inventory] [data-tab="equip"]');
    // Relies on the knife being the last item under this tab. The check on the worn item below
    // would show a wrong pick.
    await visitor.press(page.locator('[data-hvl-inventory] .content .item').last());
    await choose(visitor, 'Use / Equip');
    await visitor.until(({ bag }, id) => bag.worn.findOn(2)?.ITID === id, KNIFE);
    await choose(visitor, 'Close inventory');

    await visitor.press('#touch-inventory-button');
    // The stack is found by its amount, so it must still hold all 7 pieces that the story gave.
    await visitor.press('.touch-item-choice:has-text("×7")');
    await page.getByLabel('Drop quantity').fill('3');
    await choose(visitor, 'Review drop');
    await choose(visitor, 'Drop 3');
    // 7 - 3 = 4 stay in the bag. The other 3 lie on the ground and are picked up again near the
    // end of the story.
    await expect.poll(() => player.inventory.countOf(DOWN)).toBe(4);
}

async function answerWhisper(stage: Stage, visitor: Visitor): Promise<void> {
    const { page, player } = visitor;
    // Both the sender's name and the message contain markup. The page has to treat them as plain
    // text and send its answer to exactly this name.
    player.send(packet(0x09de, -1).u32(1).text('<b>Hazel', 24).u8(0).text('<img src=x onerror=a()>Tea?'));
    await page.locator('#mobile-messages-toggle .hvl-badge', { hasText: '1' }).waitFor();
    await visitor.press('#mobile-messages-toggle');
    await visitor.press('.hvl-msg-person');
    await page.locator('.hvl-msg-input').fill('Gladly');
    await visitor.press('.hvl-msg-form button');
    await expect
        .poll(() => stage.server.received(0x0096).map((r) => [r.text(24), r.text()]))
        .toEqual([['<b>Hazel', 'Gladly']]);
    await choose(visitor, 'Close');
}

async function surveyScreens(visitor: Visitor): Promise<void> {
    const { page } = visitor;
    // The survey runs with four more skill slots than usual, so that the layout is tested when it
    // is crowded. They are taken away again at the end.
    await visitor.read(({ TouchSlots, addSkillSlot }, count) => {
        for (let i = 0; i < count; i++) addSkillSlot(TouchSlots.model, 'skills');
        TouchSlots.save();
    }, ADDED_SLOTS);
    const browser = await page.context().newCDPSession(page);
    // The oldest web view can't pretend to have a notch.
    const canHaveNotch = Number.parseInt(page.context().browser()!.version(), 10) > 109;
    for (const { insets, ...screen } of SCREENS.filter((one) => canHaveNotch || !one.insets)) {
        const size = `${screen.width}x${screen.height}${insets ? '-notch' : ''}`;
        // Sent for every screen, because an empty set of insets is what clears the notch of the
        // screen before.
        if (canHaveNotch) await browser.send('Emulation.setSafeAreaInsetsOverride', { insets: insets ?? {} });
        await page.setViewportSize(screen);
        await expect.poll(() => findOverlaps(page, PIECES), { message: size }).toEqual([]);
        await expect.poll(() => findUnreachable(page, 'body'), { message: size }).toEqual([]);
        // Applies to wide screens up to 500 px high: 1000x500 is measured, while 1280x720 and the
        // upright sizes are not.
        if (screen.width > screen.height && screen.height <= 500) {
            await expect.poll(() => findNearest(page), { message: size }).toBeGreaterThanOrEqual(FREE_PX);
        }
        await visitor.shoot(`hud-${size}`);
    }
    await visitor.read(({ TouchSlots, removeTouchSlot }, count) => {
        for (let i = 0; i < count; i++) removeTouchSlot(TouchSlots.model, 'skills', 9);
        TouchSlots.save();
    }, ADDED_SLOTS);
}

story('a new character is played with two thumbs, and finds its HUD as it left it', async (stage) => {
    const sorrel = await createAndEnter(stage);
    const { page, player } = sorrel;
    // A copy of the starting cell, to compare with after the controls have been used.
    const start = [...player.cell];
    stage.world.use(learning).teach(player, 'NV_FIRSTAID', 1);
    await surveyScreens(sorrel);
    player.give(DRAUGHT, 5);
    player.give(KNIFE, 1);
    player.give(DOWN, 7);

    await fillSlots(sorrel);
    await changeSettings(sorrel);
    const place = await page.locator('#attackButton').boundingBox();
    // Zero decimal places allow a difference of less than half a pixel.
    expect(place!.x + place!.width / 2).toBeCloseTo(520, 0);
    await equipAndDrop(sorrel);
    await answerWhisper(stage, sorrel);
    // The character has not moved, so none of the presses on the controls fell through to the
    // ground and made it walk.
    expect([...player.cell]).toEqual(start);

    const monster = stage.world.use(monsters).spawn({ cell: [start[0] + 1, start[1]], maxHp: 1, drops: [DOWN] });
    await sorrel.until(({ EntityManager }, id) => Boolean(EntityManager.get(id)), monster.id);
    await sorrel.press('#attackButton');
    const { lying } = stage.world.use(loot);
    // One entry is the pile of 3 that was dropped before, the other is the single piece from the
    // monster.
    await expect.poll(() => lying.size).toBe(2);
    const finger = await sorrel.hold('#pickupButton');
    // One long press gathers both: 4 in the bag + 3 dropped + 1 from the monster = 8.
    await expect.poll(() => player.inventory.countOf(DOWN)).toBe(8);
    await finger.release();

    // Turns the phone upright and back, so that the layout for the sideways screen has to survive
    // the change as well as the reload.
    await page.setViewportSize(UPRIGHT);
    await page.locator('.touch-floating').waitFor({ state: 'detached' });
    await page.setViewportSize(SIDEWAYS);
    await page.reload();
    await sorrel.play();
    // The slot must hold the skill and also be ready for use, which the missing "unavailable"
    // class shows.
    await page.locator(`${SKILL}[data-id="${FIRST_AID}"]:not(.unavailable)`).waitFor();
    await page.locator(`${ITEM}[data-id="${DRAUGHT}"]:not(.unavailable)`).waitFor();
    expect(await page.locator('#touch-skill-set, .hvl-item-page').allTextContents()).toEqual([
        '2',
        'Items 2 / 3 · Swipe',
    ]);
    // Compares the whole box, so the size and both coordinates must have been kept, not just the x
    // checked earlier.
    expect(await page.locator('#attackButton').boundingBox()).toEqual(place);
});
