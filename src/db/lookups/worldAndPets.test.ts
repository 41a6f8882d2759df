/*
 * Checks the lookups for maps, messages, navigation and pets. The shared `LoadedTables` are filled
 * once with a few small entries, and the tests only read them. Monster names, skill texts and pet
 * emotions come from the imported tables instead.
 */
import { beforeAll, expect, test, vi } from 'vitest';
import { LoadedTables } from '../state/LoadedTables';
import { findSignboard, getMapName, getMonsterName, isIndoor } from './maps';
import { formatMsgToHtml, getMessage, getSkillDescription } from './messages';
import { searchNavigation } from './navigation';
import { getPetEmotion, getPetFriendlyState, getPetHungryState, getPetTalk, getPetTalkNumber } from './pets';

beforeAll(() => {
    LoadedTables.MapTable['payon.rsw'] = { name: 'Payon' };
    // The keys are x, then y: one board stands at 10, 20 and an empty one at 11, 30.
    LoadedTables.SignboardIndex.payon = { 10: { 20: { description: 'Inn' } as never }, 11: { 30: {} as never } };
    // The names run from Guard 99 down to Guard 40, so the test can see both the sorting and the
    // limit of 50.
    LoadedTables.Navi_Npc = Array.from({ length: 60 }, (_, id) => ['payon', id, 0, 0, `Guard ${99 - id}`, 0, 5, 6]);
    LoadedTables.Navi_Mob = [['pay_fild01', 0, 0, 1001, 'A guarding Scorpion']];
    LoadedTables.PetTalkTable = { radere: { full: { hunting: ['Ça va'] } } };
});

test('maps are found by both file names, and unknown ones have default values', () => {
    expect([getMapName('payon.gat'), getMapName('x.rsw', ''), getMapName('x.rsw')]).toEqual([
        'Payon',
        '',
        'NO MSG 187',
    ]);
    expect([isIndoor(), isIndoor('x.gat'), isIndoor('payon.gat')]).toEqual([-1, false, false]);
    // Every plain object inherits `constructor`, so this name shows that only a table's own
    // entries count.
    expect([getMonsterName(1001), getMonsterName('constructor' as never)]).toEqual(['Scorpion', 'Unknown']);
    expect([getMessage(5), getMessage(5, '')]).toEqual(['NO MSG 5', '']);
    expect(getSkillDescription(7000)).toBe('Falcon+Blitz\nHighest level: 1\nSP cost: 22');
});

test('a signboard is found one cell away, even if a nearer column has none', () => {
    expect([findSignboard('payon', 11, 21)?.description, findSignboard('payon', 12, 20)]).toEqual(['Inn', null]);
    // Column 10 is tried first, but its board is ten cells away, so the search must go on to
    // column 11.
    expect(findSignboard('payon', 10, 30)).toEqual({});
});

test('the navigation finds persons and monsters by any part of their name', () => {
    const matches = searchNavigation('GUARD', 'ALL');
    expect([matches.length, matches[0].type, matches[1].name]).toEqual([50, 'MOB', 'Guard 40']);
    expect([searchNavigation('g', 'ALL'), searchNavigation('guard', 'MOB').length]).toEqual([[], 1]);
});

test('the text after a colour code becomes an element that ends at the next code', () => {
    expect(formatMsgToHtml('a^FF0000b^00ff00c^12')).toBe(
        'a<span style="color:#FF0000">b</span><span style="color:#00ff00">c^12</span>',
    );
});

test('finds the talk, the emotions and the states of pets', () => {
    // A limit itself belongs to the lower state: 10 gives 0 and 11 gives 1. Values above the
    // maximum give 0 as well.
    expect([0, 10, 11, 91, 100, 101].map(getPetHungryState)).toEqual([0, 0, 1, 4, 4, 0]);
    expect([0, 100, 251, 1000, 1001].map(getPetFriendlyState)).toEqual([0, 0, 2, 4, 0]);
    expect(getPetTalkNumber(1002, 1, 3)).toBe(1_002_031);
    vi.spyOn(Math, 'random').mockReturnValueOnce(0.99);
    // Job 4001 lies above the last pet, 3999, and hunger 05 is above the highest state, so both
    // give false.
    expect([getPetTalk(1_002_031), getPetTalk(4_001_031), getPetTalk(1_002_051)]).toEqual(['Ça va', false, false]);
    expect([getPetEmotion(0, 2, 2), getPetEmotion(9, 9, 9)]).toEqual([-1, false]);
});
