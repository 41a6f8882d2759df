import { afterEach, expect, test } from 'vitest';
import { useHandlers } from '../../../../tools/testing/useHandlers';
import { takeShot } from '../../../../tools/testing/useSampleGame';
import { spans } from '../../../core/state/spans';
import { LoadedTables } from '../../../db/state/LoadedTables';
import { PACKET } from '../../../network/packets/PACKET';
import { achievements } from '../../../player/quests/achievements';
import { questLog } from '../../../player/quests/questLog';
import { UIManager } from '../../../ui/window/UIManager';
import { Announce } from '../../../windows/chat/Announce';
import { Equipment } from '../../../windows/items/Equipment/Equipment';
import { ItemInfo } from '../../../windows/items/ItemInfo/ItemInfo';
import { Achievement } from '../../../windows/quests/Achievement/Achievement';
import { CheckAttendance } from '../../../windows/quests/CheckAttendance/CheckAttendance';
import { Quest } from '../../../windows/quests/Quest/Quest';
import { QuestHelper, QuestHelperV1 } from '../../../windows/quests/Quest/QuestHelper';
import { QuestWindow } from '../../../windows/quests/Quest/QuestWindow';
import { Reputation } from '../../../windows/quests/Reputation/Reputation';
import { AchievementHandlers } from './AchievementHandlers';
import { QuestHandlers } from './QuestHandlers';
import { ReputationHandlers } from './ReputationHandlers';
import { UiOpenHandlers } from './UiOpenHandlers';

const { ZC, CZ } = PACKET;
const stay = useHandlers([QuestHandlers, AchievementHandlers, ReputationHandlers, UiOpenHandlers], {
    config: { enableAchievements: true, enableCheckAttendance: true },
});

afterEach(() => {
    questLog.clear();
    Quest.selectUIVersion();
    achievements.clear();
});

const textsOf = (elements: HTMLElement[]) => elements.map(({ textContent }) => textContent);
const listed = (list: string) =>
    Quest.queryAll(`[data-list="${list}"] .quest-item`).map((line) => Number(line.dataset.quest));
const tracked = () => textsOf(QuestWindow.queryAll('.title'));

function quest(questID: number, { active = 1, quest_endTime = 0, mobName = 'Thistleback' } = {}) {
    const hunt = [{ mobGID: 1002, huntCount: 0, maxCount: 2, mobName }];
    return { questID, active, quest_svrTime: 0, quest_endTime, count: 1, hunt };
}

function receiveLog(...QuestList: ReturnType<typeof quest>[]): void {
    Quest.show();
    stay.receive(ZC.ALL_QUEST_LIST_V2, { questCount: QuestList.length, QuestList });
}

test('quests are listed by their state, and the tracker follows four of the active ones', async () => {
    const waiting = quest(7005, { quest_endTime: Date.now() / 1000 + 3600 });
    receiveLog(quest(9), waiting, ...[7004, 7003, 7002, 7001].map((id) => quest(id)), quest(8, { active: 0 }));
    expect(['active', 'inactive', 'cooldown'].map(listed)).toEqual([[9, 7001, 7002, 7003, 7004], [8], [7005]]);
    expect(tracked()).toEqual(['Unknown Quest', 'Thistles Again', 'A First Lesson', 'The Old Orchard']);
    Quest.query('[data-quest="9"] .track').click();
    expect(tracked().at(-1)).toBe('Down for the Pillows');

    Quest.query('[data-quest="7001"] .activate').click();
    expect(stay.sent(CZ.ACTIVE_QUEST)).toMatchObject([{ questID: 7001, active: 0 }]);
    expect(listed('inactive')).toEqual([8]);
    stay.receive(ZC.ACTIVE_QUEST, { questID: 7001, active: 0 });
    expect(listed('inactive')).toEqual([8, 7001]);
    stay.receive(ZC.ADD_QUEST, { questID: 8, active: 0 });
    stay.receive(ZC.DEL_QUEST, { questID: 9 });
    expect(['active', 'inactive'].map(listed)).toEqual([[8, 7002, 7003, 7004], [7001]]);

    Quest.query('[data-quest="7002"]').click();
    await takeShot('quest-renewed');
    QuestHelper.query('.item-link').click();
    expect(ItemInfo.uid).toBe(512);
});

test('the switch of the tracker outlasts a change of map', () => {
    Quest.append();
    for (const isShown of [false, true]) {
        Quest.query('.show-tracker').click();
        Quest.remove();
        QuestWindow.remove();
        Quest.append();
        expect(QuestWindow.isShown).toBe(isShown);
    }
});

test('only a hunt that has moved on is announced, and a name stays text', () => {
    const mobName = '<img src=x>"^FF0000';
    receiveLog(quest(7001, { mobName }));
    Quest.query('[data-quest="7001"]').click();
    const hunt = (questID: number, mobGID: number, huntCount: number) =>
        stay.receive(ZC.UPDATE_MISSION_HUNT, { questCount: 1, hunt: [{ questID, mobGID, maxCount: 2, huntCount }] });
    hunt(7001, 1002, 0);
    hunt(7001, 55, 1);
    hunt(7002, 1002, 1);
    stay.receive(ZC.UPDATE_MISSION_HUNT2, {
        questCount: 1,
        hunt: [{ huntID: 0, mobGID: 1002, maxCount: 0, huntCount: 2 }],
    });
    expect(stay.texts).toEqual([`Mission [Thistles Again], you killed [${mobName}]. (2/2)`]);
    expect(textsOf(QuestWindow.queryAll('.hunt'))).toEqual([`${mobName} ( 2 / 2 )`, ' ( 1 / 2 )']);
    // The open quest helper updates, too, and closes when its quest is deleted.
    expect(QuestHelper.query('.hunt').textContent).toBe('<img src=x>" ( 2 / 2 )');
    stay.receive(ZC.DEL_QUEST, { questID: 7001 });
    expect(QuestHelper.isShown).toBe(false);
});

test('the oldest servers send flags and hunts apart, and the classic list has both', async () => {
    Quest.selectUIVersionDefault();
    Quest.show();
    const QuestList = [7001, 7002].map((questID, active) => ({ questID, active, count: 0 }));
    stay.receive(ZC.ALL_QUEST_LIST, { questCount: 2, QuestList });
    const missions = [7001, 7003].map((id) => ({ ...quest(id), active: undefined }));
    stay.receive(ZC.ALL_QUEST_MISSION, { questCount: 2, QuestList: missions });
    expect(['active', 'inactive', 'all'].map(listed)).toEqual([[7002, 7003], [7001], [7001, 7002, 7003]]);
    Quest.query('[data-quest="7003"]').click();
    Quest.query('.view').click();
    expect(textsOf(QuestHelperV1.queryAll('option, .killed, .limited'))).toEqual(['Thistleback', '0', '2']);
    await takeShot('quest-classic');
});

test('an achievement is announced once, claimed, and unlocks its title', async () => {
    const ach_list = [{ ach_id: 200_101, completed: 1, objective: [], completed_at: 1_709_812_800, reward: 0 }];
    Achievement.toggle();
    stay.receive(ZC.ACH_UPDATE, { ach_list, total_points: 20, current_rank_points: 5, next_rank_points: 20 });
    expect(Announce.isShown).toBe(true);
    Announce.remove();
    stay.receive(ZC.ACH_UPDATE, { ach_list });
    expect(Announce.isShown).toBe(false);
    expect(textsOf(Achievement.queryAll('.overview > :first-child .value, .recent .date'))).toEqual([
        '1/3',
        '2024.3.7',
    ]);
    await takeShot('achievement-overview');

    Achievement.queryAll('.tab')[3].click();
    const rows = () => textsOf(Achievement.queryAll('.list .title'));
    expect(rows()).toEqual(['Weeder', 'First Prickle']);
    Achievement.query('[data-filter="complete"]').click();
    expect(rows()).toEqual(['First Prickle', 'Weeder']);
    await takeShot('achievement-list');
    Achievement.query('.claim').click();
    expect(stay.sent(CZ.REQ_ACH_REWARD)).toMatchObject([{ ach_id: 200_101 }]);
    for (const failed of [1, 0]) {
        stay.receive(ZC.REQ_ACH_REWARD_ACK, { failed, ach_id: 200_101 });
        expect(Achievement.query('.claim').hidden).toBe(!failed);
    }

    Achievement.toggle();
    Equipment.show();
    Equipment.query('.hvl-title-list [value="1001"]').click();
    const apply = () => Equipment.query<HTMLButtonElement>('.hvl-title-detail button');
    expect(apply().disabled).toBe(true);
    stay.receive(ZC.ALL_ACH_LIST, { ach_list: [{ ...ach_list[0], ach_id: 200_001 }] });
    expect(apply().disabled).toBe(false);
    apply().click();
    expect(stay.sent(CZ.REQ_CHANGE_TITLE)).toMatchObject([{ title_id: 1001 }]);
});

test.each([
    { data: 0, stamps: [0, 0], total: 'Click the item to claim day 1 reward', claims: 1 },
    { data: 31, stamps: [2, 1], total: '3 Day attendance success', claims: 0 },
    { data: 200, stamps: [20, 0], total: '20 Day attendance success', claims: 0 },
    { data: 30, stamps: [3, 0], total: 'Click the item to claim day 4 reward', claims: 1 },
])('attendance in the state $data', async ({ data, stamps, total, claims }) => {
    stay.receive(ZC.UI_OPEN, { ui_type: 7, data });
    CheckAttendance.updateUI();
    expect(['.off', '.complete'].map((look) => CheckAttendance.queryAll(look).length)).toEqual(stamps);
    expect(CheckAttendance.query('.total').textContent).toBe(total);
    const days = CheckAttendance.queryAll('.day');
    expect(days).toHaveLength(20);
    for (const day of [...days, ...days]) day.click();
    CheckAttendance.updateUI();
    for (const day of CheckAttendance.queryAll('.day')) day.click();
    expect(stay.sent(CZ.REQ_CHECK_ATTENDANCE)).toHaveLength(claims);
    await takeShot('attendance');
});

test('a claim that was lost with the connection is on offer again', () => {
    const tellState = () => stay.receive(ZC.UI_OPEN, { ui_type: 7, data: 30 });
    const comeBack = () => {
        stay.resume();
        tellState(); // as on every entry
        UIManager.removeComponents({ isWarp: true });
        return [CheckAttendance.isShown, stay.sent(CZ.UI_OPEN).length];
    };
    tellState();
    CheckAttendance.query('.claim').click();
    expect([comeBack(), CheckAttendance.queryAll('.claim').length]).toEqual([[true, 1], 1]);
    CheckAttendance.hide();
    expect(comeBack(), 'when the player has closed the window').toEqual([false, 1]);
});

test('only a player who asks for the attendance event is told that there is none', () => {
    const { AttendanceInfo } = LoadedTables;
    LoadedTables.AttendanceInfo = { Config: {}, Rewards: [] };
    for (let map = 0; map < 2; map++) {
        CheckAttendance.remove();
        CheckAttendance.append();
    }
    expect(stay.texts).toEqual([]);
    stay.receive(ZC.UI_OPEN, { ui_type: 7, data: 0 });
    expect(stay.texts).toEqual(['Currently there is no attendance check event.']);
    LoadedTables.AttendanceInfo = AttendanceInfo;
});

test('reputation is shown in thousands, by group or by name, and is forgotten with the character', async () => {
    const reputeInfo = [
        { type: 1, points: 2500 },
        { type: 3, points: -1200 },
        { type: 99, points: 7 },
    ];
    stay.receive(ZC.REPUTE_INFO, { reputeInfo });
    expect(Reputation.isShown).toBe(false);
    Reputation.toggle();
    const lights = (id: number) => Reputation.queryAll(`[data-id="${id}"] .light`).map(({ dataset }) => dataset.color);
    expect([lights(1), lights(3)]).toEqual([
        ['blue', 'blue', 'empty', 'empty', 'empty'],
        ['red', 'empty', 'empty'],
    ]);
    expect(textsOf(Reputation.queryAll('.points'))).toEqual(['500 / 1000', '0 / 1000', '200 / 1000']);
    await takeShot('reputation');

    Reputation.remove();
    stay.receive(PACKET.ZC_REPUTE_OPEN, { table: 2, type: 3 });
    expect(textsOf(Reputation.queryAll('.group-total .value, .marked .name'))).toEqual(['-1200 P', 'Thistlebacks']);
    Reputation.query<HTMLInputElement>('.search').value = ' MILL ';
    Reputation.query('.find').click();
    expect(textsOf(Reputation.queryAll('.name'))).toEqual(['The Mill']);
    spans.stay.end();
    Reputation.toggle();
    expect(Reputation.query('.points').textContent).toBe('0 / 1000');
});
