import { expect, test } from 'vitest';
import { LoadedTables } from '../../db/state/LoadedTables';
import { type Chanter, SuperNoviceChant } from './SuperNoviceChant';

const CHANT = ['Angel?', 'I am Rowan the novice', 'Help!'];

test.each<[string, number, string[], Partial<Chanter>, number[]]>([
    ['any fourth line completes it', 7, [...CHANT, 'well', 'well'], {}, [3]],
    ['the first line begins it anew', 7, [...CHANT, ...CHANT, 'well'], {}, [6]],
    ['a wrong line breaks it off', 7, [CHANT[0], 'oops', CHANT[1], CHANT[2], 'well'], {}, []],
    ['too few lines before it', 6, [...CHANT, 'well'], {}, []],
    ['not at a round tenth', 7, [...CHANT, 'well'], { experience: 301 }, []],
    ['at the last level', 7, [...CHANT, 'well'], { nextExperience: 0 }, []],
    ['another job', 7, [...CHANT, 'well'], { isSuperNovice: false }, []],
])('%s', (_, linesBefore, lines, changes, completing) => {
    Object.assign(LoadedTables.MsgStringTable, { 790: 'Angel?', 791: 'I am', 792: 'the novice', 793: 'Help!' });
    const chanter = { name: 'Rowan', isSuperNovice: true, experience: 300, nextExperience: 1000, ...changes };
    const chant = new SuperNoviceChant();
    for (let i = 0; i < linesBefore; i++) chant.hear('hello', true, chanter);
    expect(lines.flatMap((line, i) => (chant.hear(line, true, chanter) ? i : []))).toEqual(completing);
});
