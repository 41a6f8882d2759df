import { expect, test } from 'vitest';
import { JOBID } from './JOBID';
import { JobBodyPaletteTable as palettes } from './JobBodyPaletteTable';
import { JobBodySpriteTable as bodies } from './JobBodySpriteTable';
import { JobEquipSpriteTable as equipment } from './JobEquipSpriteTable';

const { BLACKSMITH, CRUSADER, FROG_NINJA, HUNTER, KNIGHT, KNIGHT2, NOVICE, RANGER } = JOBID;

const cases: [name: keyof typeof JOBID, body?: string, palette?: string, equipment?: string][] = [
    ['NOVICE_B', bodies[NOVICE], bodies[NOVICE], bodies[NOVICE]],
    ['CRUSADER_B', bodies[CRUSADER], bodies[CRUSADER], bodies[CRUSADER]],
    ['RANGER_H', bodies[RANGER], bodies[RANGER], bodies[HUNTER]],
    ['RANGER_2ND', bodies[RANGER], `costume_1/${palettes[RANGER]}`, bodies[HUNTER]],
    ['DRAGON_KNIGHT2', 'dragon_knight_chicken', 'dragon_knight_chicken', bodies[KNIGHT2]],
    ['KNIGHT_H', bodies[JOBID.KNIGHT_H], bodies[JOBID.KNIGHT_H], bodies[KNIGHT]],
    ['MEISTER', 'meister', 'meister', bodies[BLACKSMITH]],
    ['LION_CRUSADER_B', bodies[JOBID.LION_CRUSADER], palettes[CRUSADER], bodies[JOBID.LION_CRUSADER]],
    ['FROG_NINJA_B', bodies[FROG_NINJA], palettes[FROG_NINJA], bodies[FROG_NINJA]],
    ['DRUID', 'druid', undefined, 'druid'],
    ['SUPERNOVICE_B', undefined, undefined, undefined],
];

test.each(cases)('%s uses the sprite names of the right jobs', (name, body, palette, equip) => {
    const job = JOBID[name];
    expect([bodies[job], palettes[job], equipment[job]]).toEqual([body, palette, equip]);
});

test('the baby form of a job does not use the special palette of the job', () => {
    expect(palettes[JOBID.RANGER_B]).not.toBe(palettes[RANGER]);
});
