import { beforeEach, describe, expect, test } from 'vitest';
import { PACKETVER } from '../../core/state/PACKETVER';
import { Session } from '../../core/state/Session';
import { spans } from '../../core/state/spans';
import { friends } from './friends';
import type { GuildMember } from './GuildRoster';
import { guild } from './guild';
import { type PartyChange, type PartyMember, party } from './party';

const OWN = 5;
const [RENEWED, CLASSIC] = [20_170_524, 20_170_523];
const hazel: PartyMember = { AID: 7, characterName: 'Hazel', mapName: 'a.gat', role: 1, state: 0, baseLevel: 9 };
const rowan: PartyMember = { ...hazel, AID: OWN, characterName: 'Rowan', role: 0 };
const wren: PartyMember = { ...hazel, AID: 8, characterName: 'Wren', state: 1 };

const nameOf = (change: PartyChange) =>
    change.kind === 'party' ? change.kind : `${change.kind} ${change.member.characterName}`;

function listen(act: () => void): string[] {
    const heard: string[] = [];
    const stop = party.onChange((change) => heard.push(nameOf(change)));
    act();
    stop();
    return heard;
}

beforeEach(() => {
    spans.account.end();
    Session.AID = OWN;
    PACKETVER.value = RENEWED;
});

describe('a party of Rowan, who leads it, Hazel and Wren, who is offline', () => {
    const life = { hp: 1, hp_max: 2 };
    const cases: { name: string; date?: number; act: () => void; told: string[]; left: string }[] = [
        {
            name: 'nobody is told of a record that changes only hit points',
            act: () => party.addPartyMember({ ...hazel, life }),
            told: [],
            left: 'Rowan Hazel Wren',
        },
        {
            name: 'Hazel becomes the leader',
            act: () =>
                [
                    { ...rowan, role: 1 },
                    { ...hazel, role: 0 },
                ].map((member) => party.addPartyMember(member)),
            told: ['member Rowan', 'member Hazel'],
            left: 'Rowan Hazel Wren, led by another',
        },
        {
            name: 'Hazel returns with another account',
            act: () => party.addPartyMember({ ...hazel, AID: 9 }),
            told: ['member Hazel'],
            left: 'Rowan Hazel Wren',
        },
        {
            name: 'on older clients, Hazel with another account is another member',
            date: CLASSIC,
            act: () => party.addPartyMember({ ...hazel, AID: 9 }),
            told: ['member Hazel'],
            left: 'Rowan Hazel Wren Hazel',
        },
        {
            name: 'Hazel dies',
            act: () => [1, 0, 0].map((hp) => party.updateMemberLife(7, { hp, hp_max: 2 })),
            told: ['life Hazel', 'member Hazel', 'life Hazel'],
            left: 'Rowan Hazel Wren',
        },
        {
            name: 'a new list lacks Hazel',
            act: () => party.setParty('Larks', [rowan, wren]),
            told: ['party', 'gone Hazel'],
            left: 'Rowan Wren',
        },
        {
            name: 'an empty list removes nobody',
            act: () => party.setParty('Larks', []),
            told: ['party'],
            left: 'Rowan Hazel Wren',
        },
        {
            name: 'the player leaves',
            act: () => party.removePartyMember(OWN, 'Rowan'),
            told: ['gone Rowan', 'gone Hazel', 'gone Wren', 'party'],
            left: 'nobody',
        },
    ];
    test.each(cases)('$name', ({ date = RENEWED, act, told, left }) => {
        PACKETVER.value = date;
        party.setParty('Larks', [rowan, hazel, wren]);
        const heard = listen(act);
        const names = party.members.map(({ characterName }) => characterName).join(' ');
        const lead = party.exists && !party.isLed ? ', led by another' : '';
        expect([heard, (names || 'nobody') + lead]).toEqual([told, left]);
    });
});

test.each([
    { name: 'she goes to another map', act: () => party.addPartyMember({ ...hazel, mapName: 'b.gat' }) },
    { name: 'she leaves the game', act: () => party.setParty('Larks', [rowan, { ...hazel, state: 1 }]) },
    { name: 'the player goes to another map', act: () => party.addPartyMember({ ...rowan, mapName: 'b.gat' }) },
])("a member's hit points are unknown once $name, and the player's own stay known", ({ act }) => {
    party.setParty('Larks', [rowan, hazel]);
    for (const AID of [OWN, 7]) party.updateMemberLife(AID, { hp: AID === OWN ? 2 : 0, hp_max: 2 });
    expect(listen(act)).toContain('member Hazel');
    expect(party.members.map(({ life, isDead }) => [life?.hp, isDead])).toEqual([
        [2, false],
        [undefined, false],
    ]);
});

test('on older clients, a member has no hit points until she is online', () => {
    PACKETVER.value = CLASSIC;
    party.setParty('Larks', [wren]);
    expect(listen(() => party.updateMemberLife(8, { hp: 1, hp_max: 2 }))).toEqual([]);
    party.addPartyMember({ ...wren, state: 0 });
    expect(listen(() => party.updateMemberLife(8, { hp: 1, hp_max: 2 }))).toEqual(['life Wren']);
});

test('a member has a place on the map until she leaves the map or the party', () => {
    const guildMember = { AID: 7, GID: 70, CharName: 'Hazel', MemberExp: 0 } as GuildMember;
    const placed = () => [party, guild].map(({ places }) => [...places.entries.keys()].join());
    const place = () => {
        for (const { places } of [party, guild]) for (const AID of [7, 8]) places.set(AID, 3, 4);
    };
    party.setParty('Larks', [rowan, hazel, wren]);
    place();
    party.places.set(8, -1, -1);
    guild.setMembers([guildMember], false);
    expect(placed()).toEqual(['7', '7']);
    party.removePartyMember(7, 'Hazel');
    guild.leave();
    expect(placed()).toEqual(['', '']);
    place();
    spans.map.end();
    expect(placed()).toEqual(['', '']);
});

test('a friend is one character of an account, and is listed once', () => {
    const told: string[] = [];
    const stop = friends.onChange((change) => told.push(change.kind === 'listed' ? 'listed' : change.friend.Name));
    friends.setFriends([{ AID: 1, GID: 10, Name: 'Ash' }]);
    friends.updateFriend({ AID: 1, GID: 11, Name: 'Elm' });
    friends.updateFriend({ AID: 1, GID: 10, Name: 'Ash' });
    friends.updateFriendState({ AID: 1, GID: 12 }, 0);
    friends.removeFriend({ AID: 1, GID: 11 });
    stop();
    expect(told).toEqual(['listed', 'Elm', 'Ash', 'Elm']);
    expect(friends.entries).toEqual([{ AID: 1, GID: 10, Name: 'Ash', State: 0 }]);
});

test('the next character starts without the friends, party and guild of the last one', () => {
    party.setParty('Larks', [rowan]);
    party.setOptions(1, 1, 1);
    friends.setFriends([{ AID: 1, GID: 10, Name: 'Ash' }]);
    guild.setStanding({ right: 17, isMaster: true, name: 'Vale' });
    guild.setNotice('Supper', 'At the mill');
    guild.addRelation({ GDID: 6, relation: 0, guildName: 'Fell' });
    expect([party.isLed, guild.mayInvite, guild.mayExpel]).toEqual([true, true, true]);
    spans.stay.end();
    expect([party.isLed, guild.mayInvite, guild.mayExpel]).toEqual([false, false, false]);
    expect([party.name, party.options.exp_share, party.members, friends.entries]).toEqual(['', 0, [], []]);
    expect([guild.told.notice.body, guild.told.relations]).toEqual(['', []]);
});
