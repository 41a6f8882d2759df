/*
 * Checks which packets of an NPC conversation the reward talk keeps for itself, and how it answers
 * them. `play` feeds the steps to a real `DailyRewardTalk` whose links are stubs, and all of these
 * write into one shared list of words. The order of the words in an expected string is therefore
 * the order in which things happened. The first table plays conversations with a Rewards panel to
 * open at the end, the second without one, where the windows and the picture show the talk.
 */
import { expect, test } from 'vitest';
import type { DialogPacket } from '../../../engine/handlers/npcs/NpcHandlers';
import { DailyRewardTalk } from './DailyRewardTalk';

const NAID = 7;
const say = (msg: string, npc = NAID): DialogPacket => ({ kind: 'SAY_DIALOG', NAID: npc, msg });
const picture = (imageName: string): DialogPacket => ({ kind: 'SHOW_IMAGE', imageName, type: 4 });
const title = say('^0000FF [Daily Login Rewards] ^000000');
const menu: DialogPacket = { kind: 'MENU_LIST', NAID, msg: 'Claim:Later' };
const next: DialogPacket = { kind: 'WAIT_DIALOG', NAID };
const close: DialogPacket = { kind: 'CLOSE_DIALOG', NAID };

/**
 * The two words are names of methods of the talk, which `play` calls directly.
 */
type Step = DialogPacket | 'dismiss' | 'reset';

/** Plays a conversation until all timers have run. Returns what the windows, the server and the panel got. */
function play(steps: readonly Step[], hasPanel: boolean): string {
    const seen: string[] = [];
    const timers = new Set<() => void>();
    const talk: DailyRewardTalk = new DailyRewardTalk({
        overlay: { showPicture: () => seen.push('picture'), showCloseButton() {}, clearPicture() {}, clear() {} },
        answer(given) {
            seen.push(given.kind);
            // Reports the answer back, which settles the talk. Without this, the second title in
            // the row `the next one is led too` would join the old, dismissed conversation, and no
            // panel would follow.
            talk.sent(given);
        },
        closeNpcWindows() {},
        after(_delayMs, task) {
            timers.add(task);
            return () => timers.delete(task);
        },
        openPanel: hasPanel ? () => seen.push('panel') : undefined,
    });
    for (const step of steps) {
        if (typeof step === 'string') talk[step]();
        else if (!talk.take(step)) seen.push('window');
    }
    // Runs after the last step, so a `reset` among the steps can still take its timer out of the
    // set, and `panel` can only come last.
    for (const task of timers) task();
    return seen.join(' ');
}

// A `window` stands for a packet that `take` has refused. In `another NPC ends it`, the title is
// taken silently, then the line of NPC 8 resets the talk, so that line and the menu of NPC 7 both
// go to the windows.
test.each<[string, Step[], string]>([
    [
        'its menu is cancelled once',
        [picture('HVL_Daily_07_v02.BMP'), title, say('Hi'), menu, menu],
        'CHOOSE_MENU panel',
    ],
    [
        'every page is turned',
        [title, next, say('More'), next, menu],
        'REQ_NEXT_SCRIPT REQ_NEXT_SCRIPT CHOOSE_MENU panel',
    ],
    ['one without a menu is closed', [title, close], 'CLOSE_DIALOG'],
    ['the next one is led too', [title, close, title, menu], 'CLOSE_DIALOG CHOOSE_MENU panel'],
    ['the same NPC may talk of other things', [title, close, say('Hi'), menu], 'CLOSE_DIALOG window window'],
    ['a map change calls the panel off', [title, menu, 'reset'], 'CHOOSE_MENU'],
    ['the picture may be taken away', [title, menu, picture('')], 'CHOOSE_MENU window panel'],
    ['another NPC ends it', [title, say('Hi', 8), menu], 'window window'],
    ['a longer title is none', [say('[Daily Login Rewards] too'), menu], 'window window'],
    ['other pictures pass', [picture('hvl_daily_7'), picture('hvl_daily_07.png')], 'window window'],
])('a talk about rewards, with the Rewards panel: %s', (_name, steps, seen) => expect(play(steps, true)).toBe(seen));

// Here the title and the menu are left to the windows until the player closes the talk. A second
// `dismiss` adds nothing, and a menu that comes twice after closing is cancelled once.
test.each<[string, Step[], string]>([
    ['the windows lead', [picture('hvl_daily_07'), title, next, menu], 'picture window window window'],
    ['closing answers the waiting menu', [title, menu, 'dismiss', 'dismiss'], 'window window CHOOSE_MENU'],
    ['closing answers what comes later', [title, 'dismiss', menu, menu, close], 'window CHOOSE_MENU CLOSE_DIALOG'],
    ['it may be closed before its title', [picture('hvl_daily_07'), 'dismiss', title, menu], 'picture CHOOSE_MENU'],
])('a talk about rewards, without the Rewards panel: %s', (_name, steps, seen) =>
    expect(play(steps, false)).toBe(seen),
);
