import type { TestClient } from '../../../practice-server/TestClient';
import type { Player } from '../../../practice-server/world/Player';
import type { Stage } from '../../helper/Stage';
import type { Visitor } from '../../helper/Visitor';
import type { Chance } from '../createChance';

const MOST_PRESSES = 3;
const LONGEST_GAP_MS = 120;

/** Another player on the map, without a page. */
interface Guest {
    readonly client: TestClient;
    readonly player: Player;
}

/** Works the windows by events. Real presses would have to wait for frames. */
export class Hand {
    readonly visitor: Visitor;
    readonly world: Stage['world'];
    readonly guest: Guest;

    constructor(visitor: Visitor, world: Stage['world'], guest: Guest) {
        this.visitor = visitor;
        this.world = world;
        this.guest = guest;
    }

    get player() {
        return this.visitor.player;
    }

    async press(...selectors: string[]): Promise<void> {
        for (const selector of selectors) await this.visitor.page.locator(selector).first().dispatchEvent('click');
    }

    /** Presses a button if it is visible. Both happen in one step, because a window may close by itself at any time. */
    async pressIfSeen(selector: string): Promise<void> {
        const buttons = this.visitor.page.locator(selector);
        await buttons.evaluateAll((all: HTMLElement[]) => all.find((button) => button.checkVisibility())?.click());
    }

    fill(selector: string, text: string): Promise<void> {
        return this.visitor.page.locator(selector).fill(text, { force: true });
    }

    /** Puts items into a shop's basket. Except for single items, a box asks for the amount. */
    async choose(row: string, amount?: number): Promise<void> {
        await this.visitor.page.locator(`#NpcStore ${row}`).first().dispatchEvent('dblclick');
        if (amount === undefined) return;
        await this.fill('#inputbox input', String(amount));
        await this.press('#inputbox ui-button');
    }

    async deal(choice: number): Promise<void> {
        const dealer = this.world.unit('Dealer');
        dealer.talk?.(this.player, dealer);
        await this.press(`#WinDeal .btn >> nth=${choice}`);
    }

    /** Presses a button several times, for as long as it is visible. */
    async pressOften(selector: string, chance: Chance): Promise<void> {
        const isDouble = chance.oneIn(2);
        const presses = Array.from({ length: 2 + chance.below(MOST_PRESSES - 1) }, (_, place) => ({
            gapMs: place && chance.below(LONGEST_GAP_MS),
            detail: isDouble ? place + 1 : 1,
        }));
        const button = this.visitor.page.locator(selector).first();
        await button.evaluate(async (element, plan) => {
            for (const { gapMs, detail } of plan) {
                await new Promise((done) => setTimeout(done, gapMs));
                if (!element.checkVisibility()) return;
                element.dispatchEvent(new MouseEvent('click', { bubbles: true, composed: true, detail }));
            }
        }, presses);
    }
}
