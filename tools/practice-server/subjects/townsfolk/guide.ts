/*
 * Places two NPCs and scripts what they say. The guide's talk runs from a greeting through a menu
 * to one of three endings, and each `await` holds the script until the player's answer reaches
 * `dialogs`. The gardener on the orchard map has a single line that points back to the guide.
 */
import { subject } from '../../Subject';
import { MAPS } from '../../world/maps';
import { PASSAGES } from '../presence/passages';
import { dialogs, type Talk } from './dialogs';

/** Class ids with sprites of their own in the sample game. */
export const NPC_JOBS = { guide: 105, dealer: 83, keeper: 112 } as const;
/**
 * The link in the guide's farewell is built from this map and cell.
 */
export const APPLE_TREES = { map: MAPS.orchard, cell: [21, 25] } as const;

const HEADING = '^2255aa[Guide]^000000';
const APPLE = 512;
const MOST_APPLES = 5;
const EMOTION = { DELIGHT: 2, IDEA: 5 };

async function showTheWay(talk: Talk): Promise<void> {
    const wanted = await talk.askNumber(HEADING, `How many apples for the road? I can spare ${MOST_APPLES}.`);
    // Keeps the answer between 0 and 5: a wish for 9 gives 5, and -2 gives 0. With 0 no apples are
    // handed over, but the mark and the farewell still follow.
    const count = Math.min(Math.max(wanted, 0), MOST_APPLES);
    if (count > 0) talk.player.give(APPLE, count);
    talk.mark(1, PASSAGES.toOrchard.cell, 0xff00ff);
    talk.emote(EMOTION.IDEA);
    await talk.close(
        `Here you are: ${count} x <ITEM>Apple<INFO>${APPLE}</INFO></ITEM>.`,
        `More grow at <NAVI>the old trees<INFO>${APPLE_TREES.map},${APPLE_TREES.cell},0,101,0</INFO></NAVI>.`,
        'I have marked the passage on your map.',
    );
}

async function chat(talk: Talk): Promise<void> {
    const place = await talk.askText(HEADING, 'Where do you come from?');
    talk.emote(EMOTION.DELIGHT);
    await talk.close(`From ${place}! That is a long way.`);
}

async function welcome(talk: Talk): Promise<void> {
    talk.cutIn('meadow_guide', 2);
    await talk.next(HEADING, `Welcome to ^cc3300Hearth Meadow^000000, ${talk.player.name}.`);
    talk.say(HEADING, 'What can I do for you?');
    const choice = await talk.menu('Just talk', 'Show me the ^228822orchard^000000', 'Nothing');
    // Entries 0 and 1 pick a function. Entry 2 finds none, so `?.` yields undefined and `??` says
    // goodbye. A chosen function returns a promise, which keeps the farewell from being sent as
    // well.
    await ([chat, showTheWay][choice]?.(talk) ?? talk.close('Safe roads!'));
}

/** Two NPCs who show everything that a conversation can contain. */
export const guide = subject((world) => {
    const { script } = world.use(dialogs);
    world.spawn({ name: 'Guide', job: NPC_JOBS.guide, cell: [42, 44], direction: 4, talk: script(welcome) });
    world.spawn({
        name: 'Old Orchard Gardener',
        job: NPC_JOBS.dealer,
        map: MAPS.orchard,
        cell: [20, 26],
        direction: 4,
        talk: script((talk) =>
            talk.close(
                '[Gardener]',
                `Lost? Ask <NAVI>the guide<INFO>${MAPS.meadow},43,44</INFO></NAVI> on the meadow.`,
            ),
        ),
    });
    return {};
});
