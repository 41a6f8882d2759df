import { expect, test } from 'vitest';
import { findSizeFaults, readPacket } from '../../../../tools/testing/packetFixtures';
import { PACKETVER } from '../../../core/state/PACKETVER';
import { i16, i32, skip, str, u8, u32 } from '../layout/fields';
import { ZC } from './quests';

const target = (mobGID: number) =>
    [
        [u32, mobGID],
        [i16, 4],
        [str(24), 'Crab'],
    ] as const;

const mission = (questID: number, count: number) =>
    [
        [u32, questID],
        [u32, 10],
        [u32, 20],
        [i16, count],
    ] as const;

test('missions stand at the end of their packet and have a fixed size', () => {
    const { QuestList } = readPacket(
        ZC.ALL_QUEST_MISSION,
        [i32, 2],
        [skip(2), undefined],
        ...mission(1, 1),
        ...target(1002),
        [skip(60), undefined],
        ...mission(2, 3),
        ...target(1003),
        ...target(1004),
        ...target(1005),
    );
    expect(QuestList.map(({ questID, hunt }) => [questID, ...hunt.map(({ mobGID }) => mobGID)])).toEqual([
        [1, 1002],
        [2, 1003, 1004, 1005],
    ]);
});

test('the size of a listed quest depends on its targets', () => {
    const quest = (questID: number, count: number) =>
        [
            [u32, questID],
            [u8, 1],
            [u32, 10],
            [u32, 20],
            [i16, count],
        ] as const;
    const hunted = (mobGID: number) =>
        [
            [u32, mobGID],
            [i16, 4],
            [i16, 9],
            [str(24), 'Crab'],
        ] as const;
    const { QuestList } = readPacket(
        ZC.ALL_QUEST_LIST_V2,
        [i32, 3],
        ...quest(1, 2),
        ...hunted(1002),
        ...hunted(1003),
        ...quest(2, 0),
        ...quest(3, 1),
        ...hunted(1004),
    );
    expect(QuestList.map(({ questID, hunt }) => [questID, ...hunt.map(({ mobGID }) => mobGID)])).toEqual([
        [1, 1002, 1003],
        [2],
        [3, 1004],
    ]);
});

test('an achievement keeps only the goals that were begun, and an entry without an id is ignored', () => {
    const rank = [
        [i32, 100],
        [i16, 2],
        [i32, 30],
        [i32, 50],
    ] as const;
    const achievement = (id: number) =>
        [
            [i32, id],
            [u8, 0],
            [i32, 5],
            [i32, 0],
            [i32, 7],
            [skip(28), undefined],
            [i32, 0],
            [u8, 0],
        ] as const;
    expect(readPacket(ZC.ACH_UPDATE, ...rank, ...achievement(110000))).toMatchObject({
        rank: 2,
        ach_list: [{ ach_id: 110000, objective: [5, 7] }],
    });
    expect(readPacket(ZC.ACH_UPDATE, ...rank, ...achievement(0))).toMatchObject({ total_points: 100, ach_list: [] });
});

test('structures read as many bytes as their packets have', () => {
    PACKETVER.value = 20_180_620;
    expect(findSizeFaults(ZC)).toEqual([
        'ADD_QUEST: 90 of 107 bytes unread',
        'ADD_QUEST2: 126 of 143 bytes unread',
        'ADD_QUEST3: 138 of 155 bytes unread',
    ]);
});
