import { expect, test } from 'vitest';
import { PACKETVER } from '../../core/state/PACKETVER';
import { GuildRoster } from './GuildRoster';

const LOOK = { CharName: '', Job: 0, Level: 1, MemberExp: 0, Memo: '', Sex: 1, HeadType: 1, HeadPalette: 0 };

function createRoster(): GuildRoster {
    const roster = new GuildRoster();
    const members = [0, 2].map((GPositionID, id) => ({ ...LOOK, AID: id, GID: id, CurrentState: 1, GPositionID }));
    roster.setMembers(members, false);
    roster.setPositions([{ positionID: 0, right: 256 + 1 + 4096, ranking: 7, payRate: 10, posName: 'Chief' }], true);
    return roster;
}

test('the position of the guild master cannot be changed, and several pending choices are dropped together', () => {
    const roster = createRoster();
    const choose = (id: number, positionID: number) => Boolean(roster.setGrade({ AID: id, GID: id, positionID }, true));
    expect([choose(1, 0), choose(0, 1), choose(1, 2), choose(9, 1)]).toEqual([false, false, false, false]);
    expect([choose(1, 1), choose(1, 3)]).toEqual([true, true]);
    roster.revertPendingGrades();
    expect([roster.members[1].GPositionID, roster.hasPendingGrades]).toEqual([2, false]);
});

test.each([
    { date: 20_140_205, tax: '10', tickedRights: 257, sent: [] },
    { date: 20_140_205, tax: '-5', tickedRights: 16, sent: [{ payRate: 0, right: 4096 + 16, ranking: 7 }] },
    { date: 20_140_204, tax: 'ab', tickedRights: 0, sent: [{ payRate: 0, right: 4096 + 256 }] },
])('a position with tax "$tax" and boxes $tickedRights at $date', ({ date, sent, ...entry }) => {
    PACKETVER.value = date;
    expect(createRoster().takePositionChanges([{ positionID: 0, title: 'Chief', ...entry }])).toMatchObject(sent);
});

test('a tax that the server has limited is reported once, even if an older list arrives first, and the title stays', () => {
    const roster = createRoster();
    roster.takePositionChanges([{ positionID: 0, title: 'Chief', tax: '75', tickedRights: 0 }]);
    const told = [10, 50, 50].map((payRate) =>
        roster.setPositions([{ positionID: 0, right: 0, ranking: 7, payRate }], true),
    );
    expect(told).toEqual([[], [50], []]);
    expect(roster.positions).toMatchObject([{ posName: 'Chief' }]);
});

test('a member who logs out keeps the looks', () => {
    const roster = createRoster();
    expect(roster.setStatus({ AID: 1, GID: 1, status: 0, sex: 0, head: 0, headPalette: 0 })).toMatchObject({
        CurrentState: 0,
        Sex: 1,
        HeadType: 1,
    });
});
