import { expect, test } from 'vitest';
import type { FoundEffect } from '../../core/files/nameSearch';
import { createNames } from '../../worker/names/collectNames';
import { matchEffects } from '../../worker/names/matchEffects';
import type { EffectPart, NumberRange } from '../EffectPart';
import { listEffectQuestions } from './listEffectQuestions';
import { fileRows } from './rows/fileRows';

const rows = Object.entries(fileRows).map(([key, parts]) => ({ key, parts }));
const parts = rows.flatMap((row) => row.parts);

/** The files behind a name with "%d". */
const listFiles = (name: string, [first, last]: NumberRange = [1, 1]) =>
    Array.from({ length: last - first + 1 }, (_, i) => name.replace('%d', String(first + i)));

const files = createNames();
for (const part of parts) {
    const { rand, wav } = part;
    const animations = part.type === 'STR' ? [part.file, part.min ?? [], part.fallback ?? []].flat() : [];
    for (const file of animations.flatMap((name) => listFiles(name, rand))) files.animation.add(file);
    if (part.type === 'SPR') files.sprite.add(part.file);
    if (wav) for (const file of listFiles(wav, rand)) files.sound.add(file);
}

const listShown = (row: readonly EffectPart[]) =>
    row.flatMap((part) => (part.type === 'STR' || part.type === 'SPR' ? part.file : (!part.type && part.wav) || []));
const listFound = ({ animations = [], sprite, sound }: FoundEffect) =>
    [...animations.map(({ file }) => file), sprite, sound].filter((name) => name !== undefined);

test('the search by names finds the files that are already known, and no wrong ones', async () => {
    const effects = listEffectQuestions();
    const results: { key: string; found: string[]; known: string[] }[] = [];
    for (const { key, parts: row } of rows) {
        const questions = effects.map((effect) => ({ ...effect, isWanted: effect.key === key }));
        const [found] = await matchEffects(files, questions);
        if (found) results.push({ key, found: listFound(found), known: listShown(row) });
    }
    expect(results.filter(({ found, known }) => found.join() !== known.join())).toEqual([]);
    expect(results.length).toBeGreaterThan(12);
});

test.each([
    ['everyday words', ['love/hearts', 'stop/sign', 'birth/cake', 'comet/tail', 'hunter/hut', 'wind/mill'], {}],
    ['the word again inside', ['comet/comet_1', 'comet/comet_2', 'comet/tail'], { wl_comet: ['comet/comet_%d'] }],
    ['a series', ['firehit1', 'firehit2', 'firehit3'], { firehit: ['firehit%d'] }],
    ['numbered effects', ['potion1', 'potion2'], { potion1: ['potion1'], potion2: ['potion2'] }],
    [
        'numbered moments',
        ['ag_all_bloom/all_bloom_atk', 'ag_all_bloom/all_bloom_atk2'],
        { ag_all_bloom_atk: ['ag_all_bloom/all_bloom_atk'], ag_all_bloom_atk2: ['ag_all_bloom/all_bloom_atk2'] },
    ],
])('folders and files named with %s belong to the right effects', async (_, animations, expected) => {
    const effects = listEffectQuestions();
    const found = await matchEffects({ ...createNames(), animation: new Set(animations) }, effects);
    const nameOf = new Map(effects.map(({ key, name }) => [key, name]));
    expect(Object.fromEntries(found.map((each) => [nameOf.get(each.key), listFound(each)]))).toEqual(expected);
});
