import { expect, test, vi } from 'vitest';
import { EffectIds as Ids } from '../../db/tables/skills/EffectIds';
import type { StrPart } from '../EffectPart';
import { EffectTable, isStandIn, replaceStandIns, setFoundEffect } from './EffectTable';
import { listEffectQuestions } from './listEffectQuestions';

const animation = (file: string): readonly StrPart[] => [{ type: 'STR', file }];

const { key, row: written } = vi.hoisted(() => ({ key: 'ef_firebolt', row: [{ type: 'STR', file: 'operator' }] }));
vi.mock('./rows/fileRows', async (load) => {
    const { fileRows } = await load<typeof import('./rows/fileRows')>();
    return { fileRows: { ...fileRows, [key]: written } };
});

test("an operator's row is not searched for, and only the effect data file replaces it", () => {
    replaceStandIns([[key, animation('archive')]]);
    expect([EffectTable[key], isStandIn(key)]).toEqual([written, false]);
    const questions = listEffectQuestions().filter((question) => question.key === key);
    expect(questions.map(({ isWanted }) => isWanted)).toEqual([false]);
    setFoundEffect(key, animation('data file'));
    expect(EffectTable[key]).toEqual(animation('data file'));
});

test('an animation of the archives takes the place of our own look, and of nothing else', () => {
    const row = EffectTable[Ids.EF_ICEWALL];
    setFoundEffect(Ids.EF_FIREBALL, animation('data file'));
    replaceStandIns(
        [Ids.EF_ICEWALL, Ids.EF_FIREBALL, Ids.EF_FIREPILLAR, Ids.EF_METEORSTORM, Ids.EF_WARPZONE, 'stranger'].map(
            (key) => [key, animation('archive')] as const,
        ),
    );
    expect(EffectTable[Ids.EF_ICEWALL]).toBe(row);
    expect(EffectTable[Ids.EF_FIREBALL]).toEqual(animation('data file'));
    expect(EffectTable[Ids.EF_FIREPILLAR]).toEqual(animation('archive'));
    expect(EffectTable.stranger).toBeUndefined();
    // The meteor's own entry shakes the camera, and the new one must do so too. The ring of a passage between maps must
    // still repeat.
    expect(EffectTable[Ids.EF_METEORSTORM]).toMatchObject([{ file: 'archive' }, { type: 'FUNC' }]);
    expect(EffectTable[Ids.EF_WARPZONE]).toMatchObject([{ file: 'archive', repeat: true }]);

    setFoundEffect(Ids.EF_FIREPILLAR, animation('data file'));
    expect(EffectTable[Ids.EF_FIREPILLAR]).toEqual(animation('data file'));
});

test('a sound that was found in the archives is added to our own look, and removed when it is no longer found', () => {
    const look = EffectTable[Ids.EF_STEAL];
    replaceStandIns([[Ids.EF_STEAL, [{ wav: 'effect/steal' }]]]);
    expect(EffectTable[Ids.EF_STEAL]).toEqual([...(look ?? []), { wav: 'effect/steal' }]);
    replaceStandIns([]);
    expect(EffectTable[Ids.EF_STEAL]).toBe(look);
});
