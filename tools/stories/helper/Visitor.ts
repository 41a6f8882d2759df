import { fileURLToPath } from 'node:url';
import type { JSHandle, Locator, Page } from 'playwright';
import type { Cell } from '../../practice-server/PacketWriter';
import type { Player } from '../../practice-server/world/Player';
import type { Game, Point } from './probe';

const SHOTS = process.env.STORY_SHOTS ?? fileURLToPath(new URL('../shots', import.meta.url));
/** Time after which a step counts as hanging. No step needs this long. */
export const PATIENCE_MS = Number(process.env.STORY_PATIENCE_MS ?? 60_000);
const POLL_MS = 50;
const DRAG_STEPS = 6;
/** The pause after a tap. If another one followed sooner in the same place, the two would be a double tap. */
const TAP_PAUSE_MS = 400;
/** The time for which a target is held: longer than any press that the game takes for a tap. */
const LONG_PRESS_MS = 700;

/** An element, by a selector that also reaches into windows, or a point of the page. */
type Target = string | Locator | Point;

/** Runs on the page, as text: it can use nothing from outside itself but its second argument. */
type GameReader<Result, Argument> = (game: Game, argument: Argument) => Result;

/** A person in front of a screen, with a mouse or with fingers. */
export class Visitor {
    readonly page: Page;
    readonly hasTouch: boolean;
    private chosen?: Player;
    private tappedAt = Number.NEGATIVE_INFINITY;

    constructor(page: Page, hasTouch: boolean) {
        this.page = page;
        this.hasTouch = hasTouch;
    }

    /** The server's side of the character that is played. */
    get player(): Player {
        if (!this.chosen) throw new Error('No character has been chosen');
        return this.chosen;
    }

    /** Goes from the start page to the login window. */
    async pressPlay(): Promise<void> {
        await this.press('#play');
        await this.page.locator('input.user').waitFor();
        await this.page.addScriptTag({ url: '/probe.js', type: 'module' });
    }

    async logIn(user: string, password: string): Promise<void> {
        await this.page.locator('input.user').fill(user);
        await this.page.locator('input.pass').fill(password);
        await this.press('.login .connect');
    }

    /** Goes from the character select onto the map, in any layout of the select. */
    async enterAs(player: Player): Promise<void> {
        this.chosen = player;
        await this.page.locator('.char_canvas .name', { hasText: player.name }).waitFor({ state: 'attached' });
        const card = this.page.locator(`canvas#slot${player.slot}`);
        await card.dispatchEvent('mousedown');
        await card.dispatchEvent('dblclick');
        await this.untilOnMap();
    }

    /** Enters the game by the phone's lobby, as a finger does it. */
    async enterByLobby(player: Player): Promise<void> {
        this.chosen = player;
        await this.press(this.page.locator('.wo-character-row', { hasText: player.name }));
        await this.press('.wo-character-primary');
        await this.untilOnMap();
    }

    /** Goes the whole way from the start page onto the map, also after `page.reload()`. */
    async play(player = this.player): Promise<void> {
        await this.pressPlay();
        await this.logIn(player.account.settings.user, player.account.settings.password);
        await this.enterAs(player);
    }

    /** Waits until the character is on its map, or on the given one, and the map reacts to presses. */
    async untilOnMap(map?: string): Promise<void> {
        const { player, hasTouch } = this;
        await this.untilServer(() => player.isOnMap && player.map === (map ?? player.map));
        const visitor = { id: player.id, hasTouch };
        await this.until(({ MapScene, MobileUI, MouseState, Session, findUnitPoint }, { id, hasTouch }) => {
            // A mouse always points at a place on the map, but a finger only while it is down. So for fingers, this
            // waits for the phone's controls, which appear when the map can be pressed.
            const takesPresses = hasTouch ? MobileUI.isShown && !Session.FreezeUI : MouseState.intersect;
            return !MapScene.isAwaited && takesPresses && findUnitPoint(id);
        }, visitor);
    }

    async read<Result, Argument = undefined>(read: GameReader<Result, Argument>, argument?: Argument): Promise<Result> {
        return (await this.page.evaluate(`(${read})(storyGame, ${JSON.stringify(argument)})`)) as Result;
    }

    /** Waits until the reader returns a value that counts as true, and returns it. */
    async until<Result, Argument = undefined>(read: GameReader<Result, Argument>, argument?: Argument) {
        const condition = `(${read})(storyGame, ${JSON.stringify(argument)})`;
        const found: JSHandle = await this.page
            .waitForFunction(condition, undefined, { polling: POLL_MS })
            .catch((cause) => Promise.reject(new Error(`Waited in vain for ${condition}`, { cause })));
        return (await found.jsonValue()) as Exclude<Result, false | null | undefined>;
    }

    /** The cell on which the client shows a unit, or the player. */
    cellOf(id = this.player.id): Promise<number[] | undefined> {
        return this.read(({ EntityManager }, GID) => {
            const position = EntityManager.get(GID)?.position;
            return position && [Math.round(position[0]), Math.round(position[1])];
        }, id);
    }

    /** Presses a target with a click or a tap. */
    async press(target: Target): Promise<void> {
        if (typeof target === 'string') await this.press(this.page.locator(target));
        else if (this.hasTouch) await this.tap(target);
        else if ('click' in target) await target.click();
        else await this.page.mouse.click(target.x, target.y);
    }

    async pressCell(cell: Cell): Promise<void> {
        await this.pressOnMap(({ findCellPoint }, [x, y]) => findCellPoint(x, y), cell);
    }

    /** Presses a unit, or an item on the ground. */
    async pressUnit({ id }: { readonly id: number }): Promise<void> {
        await this.pressOnMap(({ findUnitPoint }, GID) => findUnitPoint(GID), id);
    }

    /** Presses a cell that is in view, and waits until both sides have the character there. */
    async walkTo(cell: Cell): Promise<void> {
        await this.pressCell(cell);
        await this.untilServer(() => String(this.player.cell) === String(cell));
        await this.until(
            ({ getPlayer }, [x, y]) => getPlayer()?.position[0] === x && getPlayer()?.position[1] === y,
            cell,
        );
    }

    /** Types a line into the chat, and sends it. */
    async say(line: string): Promise<void> {
        await this.read(({ openMobileChat }) => openMobileChat(true));
        await this.page.keyboard.insertText(line);
        await this.page.keyboard.press('Enter');
        await this.read(({ closeMobileChat }) => closeMobileChat());
    }

    /** Puts the mouse button or a finger down, until `release`. */
    async hold(target: Target) {
        const { mouse } = this.page;
        const fingers = this.hasTouch ? await this.page.context().newCDPSession(this.page) : undefined;
        let at = await this.findPoint(target);
        if (fingers) await fingers.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [at] });
        else await mouse.move(at.x, at.y).then(() => mouse.down());
        return {
            moveTo: async (goal: Target) => {
                const [from, to] = [at, await this.findPoint(goal)];
                for (let step = 1; step <= DRAG_STEPS; step++) {
                    const share = step / DRAG_STEPS;
                    at = { x: from.x + (to.x - from.x) * share, y: from.y + (to.y - from.y) * share };
                    if (fingers)
                        await fingers.send('Input.dispatchTouchEvent', { type: 'touchMove', touchPoints: [at] });
                    else await mouse.move(at.x, at.y);
                }
            },
            release: async () => {
                if (fingers) await fingers.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
                else await mouse.up();
            },
        };
    }

    /** Drags from one place to another. A finger has to rest on the thing first. */
    async drag(from: Target, to: Target): Promise<void> {
        const held = await this.hold(from);
        // Waits with the page's own timer, so that the game's timers have run before, even on a slow machine.
        if (this.hasTouch) await this.page.evaluate((ms) => new Promise((done) => setTimeout(done, ms)), LONG_PRESS_MS);
        await held.moveTo(to);
        await held.release();
    }

    /** Loses the GL context and restores it, as a phone does with an app in the background. */
    async loseContext(): Promise<void> {
        await this.read(async ({ GraphicsDevice: { gl } }) => {
            const loser = gl?.getExtension('WEBGL_lose_context');
            const happens = (event: string) =>
                new Promise((done) => gl?.canvas.addEventListener(event, done, { once: true }));
            loser?.loseContext();
            await happens('webglcontextlost');
            await new Promise((done) => setTimeout(done));
            loser?.restoreContext();
            await happens('webglcontextrestored');
        });
    }

    /** Leaves a screenshot, and tells where. */
    async shoot(name: string): Promise<string> {
        const path = `${SHOTS}/${name.replace(/[^\w-]+/g, '-')}.png`;
        await this.page.evaluate(() => globalThis.paintScene?.());
        await this.page.screenshot({ path });
        return path;
    }

    private async tap(target: Locator | Point): Promise<void> {
        await this.page.waitForTimeout(Math.max(this.tappedAt + TAP_PAUSE_MS - performance.now(), 0));
        if ('click' in target) await target.tap();
        else await this.page.touchscreen.tap(target.x, target.y);
        this.tappedAt = performance.now();
    }

    private async findPoint(target: Target): Promise<Point> {
        if (typeof target === 'string') return this.findPoint(this.page.locator(target));
        if (!('click' in target)) return target;
        await target.scrollIntoViewIfNeeded();
        const { x, y, width, height } = (await target.boundingBox())!;
        return { x: x + width / 2, y: y + height / 2 };
    }

    /**
     * Presses a point of the map. The camera glides after the player, so the point is only taken once it stays where it
     * is.
     */
    private async pressOnMap<Argument>(find: GameReader<Point | undefined, Argument>, argument: Argument) {
        await this.until(({ isAnybodyFalling }) => !isAnybodyFalling());
        let point = await this.until(find, argument);
        for (let earlier: Point | undefined; !earlier || Math.hypot(point.x - earlier.x, point.y - earlier.y) > 1; ) {
            await this.until(
                ({ Renderer }, seen) => Renderer.tick > seen,
                await this.read(({ Renderer }) => Renderer.tick),
            );
            [earlier, point] = [point, await this.until(find, argument)];
        }
        const { width, height } = this.page.viewportSize()!;
        if (point.x < 0 || point.y < 0 || point.x >= width || point.y >= height) {
            throw new Error(`${JSON.stringify(argument)} is out of view`);
        }
        await this.press(point);
    }

    private async untilServer(condition: () => boolean): Promise<void> {
        const endsAt = performance.now() + PATIENCE_MS;
        while (!condition()) {
            if (performance.now() > endsAt) throw new Error(`The server waited in vain for ${condition}`);
            await this.page.waitForTimeout(POLL_MS);
        }
    }
}
