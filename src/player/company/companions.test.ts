import { expect, test } from 'vitest';
import { spans } from '../../core/state/spans';
import { homunculus, pet } from './companions';

const [BURR, STRANGER] = [70, 71];
const burr = { szName: 'Burr', bModified: 0, nLevel: 3, nFullness: 40, nRelationship: 700, ITID: 0, job: 1002 };

/** What happens after the pet Burr has arrived, and what is known of it then. */
const cases: { name: string; act: () => void; id: number; told?: string; isGone?: boolean }[] = [
    { name: 'walks out of sight', act: () => pet.leave(true), id: 0, told: 'Burr' },
    { name: 'goes back into its egg', act: () => pet.leave(false), id: 0, told: 'Burr', isGone: true },
    {
        name: 'comes back into view',
        act: () => {
            pet.leave(true);
            pet.meet(STRANGER);
            pet.meet(BURR);
        },
        id: BURR,
        told: 'Burr',
    },
    {
        name: 'comes back after another has taken its place',
        act: () => {
            pet.leave(true);
            pet.arrive(STRANGER);
            pet.meet(BURR);
        },
        id: STRANGER,
        told: 'Burr',
    },
    { name: 'has a character that leaves the game', act: () => spans.account.end(), id: 0, isGone: true },
    {
        name: 'was out of sight when its owner left, and is seen by the next character',
        act: () => {
            pet.leave(true);
            spans.stay.end();
            pet.meet(BURR);
        },
        id: 0,
        isGone: true,
    },
];
test.each(cases)('a pet that $name', ({ act, id, told, isGone = false }) => {
    spans.stay.end();
    pet.arrive(BURR);
    pet.describe(burr);
    let wasGone = false;
    let lastHeard: unknown;
    const stops = [
        pet.onGone(() => {
            wasGone = true;
        }),
        pet.onChange(() => {
            lastHeard = [pet.id, pet.record.name];
        }),
    ];
    act();
    for (const stop of stops) stop();
    expect([lastHeard, wasGone]).toEqual([[id, told], isGone]);
});

test('fields that a packet lacks keep their value, and the hunger before a meal is remembered', () => {
    spans.stay.end();
    pet.describe(burr);
    pet.describe({ ...burr, job: undefined, nFullness: 65 });
    expect(pet.record).toMatchObject({ job: 1002, hungry: 65, oldHungry: 40 });
    homunculus.learn({ hp: 12, maxHP: 15 });
    homunculus.learn({ hp: 0 });
    expect(homunculus.record).toEqual({ hp: 0, maxHP: 15 });
});
