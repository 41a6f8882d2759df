/*
 * Checks the paths that the lookups build for bodies, heads, equipment and palettes. The paths
 * hold one character per byte of EUC-KR text, so most are decoded with `inKorean` before they are
 * compared. The client date in `PACKETVER` is shared state and is set again before each test. The
 * last test answers file requests by hand, to control when a search ends.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Client } from '../../../core/files/Client';
import { MemoryManager } from '../../../core/files/MemoryManager';
import { PACKETVER } from '../../../core/state/PACKETVER';
import { WeaponType } from '../../tables/items/WeaponType';
import { JOBID } from '../../tables/jobs/JOBID';
import { getBodyPath, getHeadPath } from './bodyPaths';
import { getCartPath, getPetEquipPath, getShieldPath, getWeaponPath } from './equipmentPaths';
import { forgetMountPalettes, getBodyPalPath, hasMountPalettes } from './palettePaths';

/** Decodes a path into readable Korean. */
const inKorean = (path: string | null) =>
    path && new TextDecoder('euc-kr').decode(Uint8Array.from(path, (character) => character.charCodeAt(0)));

beforeEach(() => {
    vi.spyOn(console, 'log').mockImplementation(() => {});
    // This is the first date with costumes. `restoreAllMocks` does not reset it, so it must be set
    // here after a test has changed it.
    PACKETVER.value = 20_141_023;
});
afterEach(() => vi.restoreAllMocks());

test.each([
    { id: 45, path: null },
    { id: JOBID.NOVICE, path: 'data/sprite/인간족/몸통/여/초보자_여' },
    { id: JOBID.SUPERNOVICE_B, path: 'data/sprite/인간족/몸통/여/초보자_여' },
    { id: 1179, path: 'data/sprite/몬스터/whisper' },
    { id: 1963, path: 'data/sprite/몬스터/새해인형' },
    { id: 3998, path: 'data/sprite/몬스터/scorpion' },
    { id: 722, path: 'data/sprite/npc/guildflag90_1.gr2' },
    { id: 6017, path: 'data/sprite/인간족/몸통/여\\활용병' },
    { id: 6001, path: 'data/sprite/homun/lif' },
    { id: '4012_FALCON', path: 'data/sprite/이팩트/매2' },
    { id: '9999_WUG', path: 'data/sprite/몬스터/워그' },
])('the path to the body of $id', ({ id, path }) => {
    expect(inKorean(getBodyPath(id, 0))).toBe(path);
});

test('a costume job is drawn for client dates after 20141022', () => {
    // A function rather than a value, so that the path is built again after the date has changed.
    const costume = () => inKorean(getBodyPath(JOBID.RANGER, 1, JOBID.RANGER_2ND));
    expect(costume()).toMatch(/^data\/sprite\/인간족\/몸통\/남\/costume_1\/.+_남_1$/);
    PACKETVER.value = 20_141_022;
    expect(costume()).not.toContain('costume');
});

test('a head uses the file of its hair style, or else the number of the style', () => {
    // Styles 0 and 3 lead to the files 2 and 7, while 40 keeps its own number.
    expect(
        [0, 3, 40].map((hair) =>
            inKorean(getHeadPath(hair, JOBID.NOVICE, 0))
                ?.split('/')
                .at(-1),
        ),
    ).toEqual(['2_여', '7_여', '40_여']);
});

test('the paths of weapons, shields, pet accessories and carts', () => {
    expect(inKorean(getWeaponPath(1201, JOBID.ASSASSIN, 1, 1101))).toMatch(/_남_단검_검$/);
    expect(inKorean(getWeaponPath(1201, JOBID.ASSASSIN, 1, 1701))).toMatch(/_남_단검$/);
    expect(getWeaponPath(WeaponType.Gladius, JOBID.THIEF, 1)).toMatch(/_33$/);
    expect(inKorean(getShieldPath(2, JOBID.NOVICE, 1))).toBe('data/sprite/방패/초보자/초보자_남_버클러');
    expect(inKorean(getShieldPath(28_901, JOBID.NOVICE, 1))).toMatch(/_28901_방패$/);
    expect(getShieldPath(2230, JOBID.NOVICE, 1)).toBeNull();
    expect(getPetEquipPath(10_013)).toMatch(/\.act$/);
    expect([getCartPath(20), getCartPath(-3)]).toEqual([getCartPath(13), getCartPath(0)]);
});

test('the palettes of mounted jobs are searched once, and again after the files have changed', () => {
    // Holds the callbacks of requested files, so that nothing is loaded until the test calls them.
    const answers: (() => void)[] = [];
    vi.spyOn(Client, 'loadFile').mockImplementation((_name, onload) => void answers.push(() => onload?.({} as never)));
    const remove = vi.spyOn(MemoryManager, 'remove').mockImplementation(() => {});
    const decided = vi.fn();

    // Undefined means undecided: no file has answered yet.
    expect([hasMountPalettes(decided), hasMountPalettes(decided)]).toEqual([undefined, undefined]);
    forgetMountPalettes();
    // `splice` also empties the list, so `answers[0]` below belongs to the second search.
    for (const answer of answers.splice(0)) answer();
    expect(decided).toHaveBeenCalledTimes(2);
    expect(remove).toHaveBeenCalledWith(undefined, getBodyPalPath(JOBID.PIG_CREATOR, 1, 0));

    // The first search was forgotten before its answers came, so they must not count as a result.
    expect(hasMountPalettes()).toBeUndefined();
    answers[0]();
    expect(hasMountPalettes()).toBe(true);
});
