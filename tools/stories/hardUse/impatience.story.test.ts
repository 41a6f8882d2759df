import { expect } from 'vitest';
import { cashShop } from '../../practice-server/subjects/commerce/cashShop';
import { classicMail } from '../../practice-server/subjects/commerce/classicMail';
import { wodexMail } from '../../practice-server/subjects/commerce/wodexMail';
import { smithy } from '../../practice-server/subjects/items/smithy';
import { TestClient } from '../../practice-server/TestClient';
import type { Stage } from '../helper/Stage';
import { story } from '../helper/story';
import { compareBelongings } from './compareBelongings';
import { type Chance, createChance } from './createChance';
import { companyDeeds } from './deeds/companyDeeds';
import { craftingDeeds } from './deeds/craftingDeeds';
import { type Deed, type Deeds, FIRST_BOX_BUTTON } from './deeds/Deed';
import { companionDeeds, eventDeeds } from './deeds/eventDeeds';
import { Hand } from './deeds/Hand';
import { mailDeeds } from './deeds/mailDeeds';
import { shopDeeds } from './deeds/shopDeeds';
import { FAST_MOTION } from './pageTime';
import { IS_LONG, runSize, SEED } from './runSize';

declare global {
    /** Errors that the chat box has shown during a deed. */
    var complaints: string[];
    /** All lines that the chat box has shown. */
    var chatLines: string[];
}

const PURSE = 100_000;
const LATEST_MS = IS_LONG ? 4000 : 400;
/** Time after which a window stops waiting for an answer. */
const SILENCE_MS = 9000;
const ROUNDS = runSize(1, 6);

/** How many times the client gets the answer to a request. */
const TOLD_FATES = ['once', 'twice'] as const;
const FATES = [...TOLD_FATES, 'never'] as const;

const DEEDS: Deeds = {
    ...shopDeeds,
    ...craftingDeeds,
    ...companionDeeds,
    ...mailDeeds,
    ...companyDeeds,
    ...eventDeeds,
};

async function tryPatience({ server }: Stage, hand: Hand, deed: Deed, fate: string, chance: Chance): Promise<void> {
    const { player, visitor } = hand;
    const [request, answer] = deed.ids;
    const countRequests = () => server.received(request, player).length;
    // A window whose answer never came is still open. It is closed here, because its lists are old until the server
    // opens it again.
    if (deed.close) await hand.pressIfSeen(deed.close);
    await visitor.page.evaluate('complaints = []; chatLines = []');
    await deed.prepare(hand);
    const sentBefore = countRequests();

    const answers: Buffer[] = [];
    if (fate === 'never' && answer) server.mishaps.drop(answer);
    const release = server.mishaps.hold((bytes) => {
        if (bytes.length > 1 && bytes.readUInt16LE() === answer) answers.push(Buffer.from(bytes));
        return true;
    });
    try {
        for (const button of deed.buttons) await hand.pressOften(button, chance);
        // The game may ask a second time. The player confirms every question.
        while (await visitor.page.locator('#WinPrompt').count()) await hand.press(FIRST_BOX_BUTTON);
        await expect.poll(countRequests).toBeGreaterThan(sentBefore);
        await visitor.page.waitForTimeout(chance.below(LATEST_MS));
    } finally {
        release();
    }
    // If the server also tells other players, the first of its answers is for this one.
    if (fate === 'twice') player.send(...answers.slice(0, 1));

    // When this line appears, everything sent before it has arrived.
    const mark = `Request ${request}, number ${countRequests()}`;
    player.tell(mark);
    await visitor.until((_, line) => chatLines.some((text) => text.includes(line)), mark);

    // The window shows these values only after the answer. If none comes, they are right when the window opens again.
    if (fate !== 'never') await deed.check?.(hand);
    await hand.pressIfSeen('#WinMSG .btn');
    expect(await visitor.page.locator('#WinMSG').count(), 'told more than once').toBe(0);
    if (deed.close) await hand.pressIfSeen(deed.close);
    expect(countRequests() - sentBefore).toBe(1);
    await compareBelongings(visitor, 'belongings');
    const listComplaints = () => visitor.page.evaluate(() => complaints);
    // The message must have arrived by now. If it came later, it would count for the next deed.
    if (deed.dueComplaint) await expect.poll(listComplaints).toContainEqual(expect.stringMatching(deed.dueComplaint));
    expect((await listComplaints()).filter((line) => !deed.dueComplaint?.test(line))).toEqual([]);
}

story(`whoever presses twice pays once, seed ${SEED}`, async (stage) => {
    const chance = createChance(SEED);
    // A new guild has no emblem yet, so the request for it fails.
    stage.tolerate(/404.*emblem\/download/);
    const rowan = await stage.play('Rowan', FAST_MOTION);
    const client = await TestClient.play(stage.server, 'Hazel');
    const hand = new Hand(rowan, stage.world, { client, player: stage.world.player('Hazel') });
    const { player } = rowan;
    await rowan.read(({ ChatBox, chatLog }) => {
        globalThis.chatLines = [];
        globalThis.complaints = [];
        chatLog.onLine(({ text, colorType = 0 }) => {
            chatLines.push(text);
            if (colorType & ChatBox.TYPE.ERROR) complaints.push(text);
        });
    });

    const failures: string[] = [];
    for (let round = 0; round < ROUNDS; round++) {
        let wasSilent = false;
        for (const { index, count, worn } of [...player.inventory.items]) if (!worn) player.take(index, count);
        stage.world.use(smithy).supply(player);
        player.set({ zeny: PURSE });
        Object.assign(stage.world.use(cashShop).pointsOf(player), { cash: 1000 });
        for (const [name, deed] of Object.entries(DEEDS)) {
            const fate = chance.pick(deed.needsAnswer ? TOLD_FATES : FATES);
            wasSilent ||= fate === 'never';
            await tryPatience(stage, hand, deed, fate, chance).catch((error) => {
                failures.push(`${name}, answered ${fate}: ${error.message}`);
                if (IS_LONG) console.log(`Round ${round + 1}: ${failures.at(-1)}`);
            });
        }
        if (wasSilent && round < ROUNDS - 1) await rowan.page.waitForTimeout(SILENCE_MS);
    }
    expect(failures).toEqual([]);
    for (const { lettersOf } of [stage.world.use(wodexMail), stage.world.use(classicMail)])
        expect(lettersOf(player)).toEqual([]);
});
