/*
 * Checks how an item id or type becomes a weapon type, a pair or a shield, and which attack
 * follows from it. Item ids and types share one number space, so the cases mix both. One test adds
 * entries to the shared `ItemTable`, under ids inside the range of two-handed rods.
 */
import { expect, test } from 'vitest';
import { ItemTable } from '../../tables/items/ItemTable';
import { WeaponType } from '../../tables/items/WeaponType';
import { JOBID } from '../../tables/jobs/JOBID';
import { getAttackSlice, getPCAttackMotion, getWeaponAction, isDualWeapon } from './attackMotions';
import { getWeaponType, getWeaponViewID, isShield, mountWeapon } from './weaponTypes';

const { KATAR, NONE, SHORTSWORD, SWORD, SHORTSWORD_SHORTSWORD, SHORTSWORD_SWORD } = WeaponType;

test.each([
    { weapon: 13_157, type: WeaponType.GUN_GATLING },
    { weapon: 13_150, type: WeaponType.GUN_RIFLE },
    { weapon: 1472, type: WeaponType.TWOHANDROD, why: 'its view corrects its id' },
    { weapon: 501, type: NONE },
    { weapon: -1, type: NONE },
    { weapon: 'sword', type: NONE },
    { weapon: '__proto__', type: NONE },
    { weapon: 16, type: KATAR },
    { weapon: WeaponType.Gladius, type: WeaponType.Gladius },
    { weapon: WeaponType.Gladius, useAlias: true, type: SHORTSWORD },
])('weapon $weapon has the type $type', ({ weapon, useAlias, type }) => {
    // Rows without `useAlias` pass undefined, so the default of false applies.
    expect(getWeaponType(weapon, useAlias)).toBe(type);
});

test('an item without a look is no weapon, whatever range its id lies in', () => {
    // A look of 0 is still a number and wins over the range. Without `ClassNum`, the range from
    // 20000 to 20999 decides.
    ItemTable[20_500] = { ClassNum: 0 };
    ItemTable[20_501] = {};
    expect([getWeaponType(20_500), getWeaponType(20_501)]).toEqual([NONE, WeaponType.TWOHANDROD]);
});

test('two weapons make a pair, and a sword alone counts as two daggers', () => {
    // The types are added: 1 + 2 gives 3, a dagger with a sword. A sword alone gives 2 + 0, the
    // same sum as two daggers.
    expect([mountWeapon(1201, 1101), mountWeapon(SWORD, 0)]).toEqual([SHORTSWORD_SWORD, SHORTSWORD_SHORTSWORD]);
    expect([getWeaponViewID(1201), getWeaponViewID(SHORTSWORD_SWORD)]).toEqual([SHORTSWORD, SHORTSWORD_SWORD]);
});

test.each([
    { id: 1201, isWeapon: undefined, shield: false },
    { id: 2101, isWeapon: undefined, shield: true },
    { id: 3, isWeapon: undefined, shield: true },
    { id: 1201, isWeapon: false, shield: true },
    { id: 2101, isWeapon: true, shield: false },
    { id: 0, isWeapon: false, shield: false },
])('left hand $id, known as a weapon: $isWeapon', ({ id, isWeapon, shield }) => {
    // What the caller knows overrides the ranges of ids, but an id of 0 is no shield even then.
    // The 3 counts as a shield's look, since it is not above 500.
    expect(isShield(id, JOBID.NOVICE, isWeapon)).toBe(shield);
});

test('the attack follows the job, the sex and the weapon', () => {
    expect(getAttackSlice(JOBID.MONK, WeaponType.KNUKLE)).toEqual({ frame: 0, length: 5 });
    expect(getAttackSlice(JOBID.MONK, WeaponType.MACE)).toBeNull();
    expect(getPCAttackMotion(JOBID.ASSASSIN, 0, KATAR, false)).toBe(3);
    expect(getPCAttackMotion(JOBID.THIEF, 0, KATAR, true)).toBe(5.75);
    expect(isDualWeapon(JOBID.KNIGHT, 1, WeaponType.TWOHANDSWORD)).toBe(true);
    expect(isDualWeapon(JOBID.ARCHER, 1, WeaponType.BOW)).toBe(false);
    // With the same job and rod, the result depends on the sex alone.
    expect([0, 1].map((sex) => isDualWeapon(JOBID.WIZARD, sex, WeaponType.ROD))).toEqual([true, false]);
    expect([0, 1].map((sex) => getWeaponAction(1201, JOBID.NOVICE, sex))).toEqual([2, 1]);
});
