/*
 * Checks which quests the log tracks and what its listeners hear. The table's cases each start
 * from the same five quests and make one change; the later tests cover the end of a waiting time
 * and the change of characters. All of them share the one `questLog`, so state left by one test
 * could reach the next.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { spans } from '../../core/state/spans';
import { createQuestEntry } from './createQuestEntry';
import { questLog } from './questLog';

const SECONDS = Date.now() / 1000;
/**
 * The hunt's own id is 0, so `getHuntKey` falls back to the monster's id and files the hunt under
 * 1002, the default key of `hunt` below.
 */
const quest = (questID: number, { active = 1, quest_endTime = 0, huntCount = 0 } = {}) => {
    const hunt = [{ huntID: 0, mobGID: 1002, huntCount, maxCount: 2, mobName: 'Thistleback' }];
    return createQuestEntry({ questID, quest_endTime, hunt }, active);
};
const hunt = (huntCount: number, questId = 1, key = 1002) => questLog.updateMissionHunt({ huntCount }, questId, key);

/**
 * At most four quests are tracked, lowest ids first, so quest 5 appears only when another one
 * drops out. In `heard`, the hunt's own news comes before the log's general change.
 */
const cases: { name: string; act: () => void; tracked: number[]; heard: string }[] = [
    { name: 'a quest is added', act: () => questLog.addQuest(quest(0)), tracked: [0, 1, 2, 3], heard: 'added' },
    {
        name: 'the server sends a known quest again',
        act: () => questLog.addQuest(quest(1)),
        tracked: [1, 2, 3, 4],
        heard: 'listed',
    },
    { name: 'a quest is over', act: () => questLog.removeQuest(2), tracked: [1, 3, 4, 5], heard: 'listed' },
    { name: 'an unknown quest is over', act: () => questLog.removeQuest(99), tracked: [1, 2, 3, 4], heard: '' },
    {
        name: 'a quest becomes inactive',
        act: () => questLog.toggleQuestActive(1, 0),
        tracked: [2, 3, 4, 5],
        heard: 'listed',
    },
    {
        name: 'a quest has to wait before it can be done again',
        act: () => questLog.addQuest(quest(1, { quest_endTime: SECONDS + 3600 })),
        tracked: [2, 3, 4, 5],
        heard: 'listed',
    },
    {
        name: 'a quest is removed from the tracker',
        // Only the id counts here, so a newly built quest 3 will do.
        act: () => questLog.toggleTracked(quest(3)),
        tracked: [1, 2, 4, 5],
        heard: 'tracked',
    },
    { name: 'a hunted monster is counted', act: () => hunt(1), tracked: [1, 2, 3, 4], heard: '1:1/2 hunted' },
    { name: 'the server sends a hunt again, without a change', act: () => hunt(0), tracked: [1, 2, 3, 4], heard: '' },
    { name: 'a monster of an unknown hunt is counted', act: () => hunt(1, 1, 7), tracked: [1, 2, 3, 4], heard: '' },
    { name: 'the character leaves', act: () => spans.account.end(), tracked: [], heard: 'listed' },
];
test.each(cases)('the log when $name', ({ act, tracked, heard }) => {
    // `setQuestList` alone would keep the ids removed from the tracker by an earlier case.
    questLog.clear();
    questLog.setQuestList([5, 4, 3, 2, 1].map((id) => quest(id)));
    const news: string[] = [];
    // Subscribed after the setup, so that only the news of `act` is recorded.
    const stops = [
        questLog.onHunt((id, { huntCount, maxCount }) => news.push(`${id}:${huntCount}/${maxCount}`)),
        questLog.onChange(({ kind }) => news.push(kind)),
    ];
    act();
    for (const stop of stops) stop();
    expect([questLog.listTracked().map(({ questID }) => questID), news.join(' ')]).toEqual([tracked, heard]);
});

test('listeners are called when the waiting time of a quest is over, also after the phone has slept', () => {
    vi.useFakeTimers();
    onTestFinished(() => void vi.useRealTimers());
    const [dayMs, now] = [86_400_000, Date.now()];
    questLog.setQuestList([quest(1, { quest_endTime: (now + 30 * dayMs) / 1000 })]);
    const tracked: number[] = [];
    onTestFinished(questLog.onChange(() => tracked.push(questLog.listTracked().length)));
    // Moves the clock without firing the timer, as sleep does. The log still has its 60 s wait to
    // run, now 120 s before the end.
    vi.setSystemTime(now + 30 * dayMs - 120_000);
    // The timer fires after 60 s, finds 60 s left and waits again, so nothing is heard by 119 s.
    vi.advanceTimersByTime(119_000);
    expect(tracked).toEqual([]);
    vi.advanceTimersByTime(1000);
    // At 120 s the end is reached exactly, which no longer counts as waiting: the listener already
    // finds the quest tracked, and no timer is left.
    expect([tracked, vi.getTimerCount()]).toEqual([[1], 0]);
});

test('quests that one character has removed from the tracker are tracked for the next one', () => {
    questLog.setQuestList([quest(1)]);
    questLog.toggleTracked(quest(1));
    // Ending the stay clears the log along with its removed ids, which a new quest list would not
    // do.
    spans.stay.end();
    questLog.setQuestList([quest(1)]);
    expect(questLog.listTracked()).toHaveLength(1);
});
