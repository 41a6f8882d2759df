/*
 * Plays the practice game without a page, by calling `update` and `action` on a fresh, active
 * field and reading its state.
 */
import { beforeEach, expect, test } from 'vitest';
import { PracticeField } from './PracticeField';

let field: PracticeField;

/**
 * Goes in small steps because `update` cuts longer ones to 0.04 seconds; a single call with 0.84
 * would not outlast a cooldown.
 */
const play = (seconds: number) => {
    for (let left = seconds; left > 0; left -= 0.04) field.update(0.04);
};

beforeEach(() => {
    field = new PracticeField();
    field.state.active = true;
});

test('four bolts clear the target, a fifth hits nothing, the sixth meets it again and a seventh lacks the energy', () => {
    const told = Array.from({ length: 7 }, () => {
        play(0.84);
        return [field.action('fire'), field.state.target.hp];
    });
    // The fourth bolt lands at about 3.4 seconds and the target returns 1.5 seconds later, between
    // the fifth and sixth. Six bolts at 15 leave 10 energy, too little for a seventh.
    expect(told.slice(2)).toEqual([
        ['Fire Bolt!', 25],
        ['Target cleared · returning shortly', 0],
        ['Fire Bolt!', 0],
        ['Fire Bolt!', 75],
        ['Tap Recover to restore energy', 75],
    ]);
    expect(field.state).toMatchObject({ energy: 10, hits: 5, actions: { fire: 6 } });
});

test('an attack out of range counts and cools all the same, and nothing cools while the guide is open', () => {
    // The target is at 11, 8, so this is 4.1 away with a range of 4; x = 7 is just within it.
    Object.assign(field.state.player, { x: 6.9, y: 8 });
    expect([field.action('attack'), field.action('attack')]).toEqual(['Move closer to the practice target', undefined]);
    field.state.active = false;
    play(1);
    field.state.active = true;
    field.state.player.x = 7;
    expect(field.action('attack')).toBeUndefined();
    play(0.4);
    expect([field.action('attack'), field.state.actions.attack]).toEqual(['Hit!', 2]);
});

test('a step is never backwards nor longer than 40 ms, and the edge of the field stops the hero', () => {
    field.stickY = 1;
    field.update(-0.01);
    field.update(5);
    expect(field.now).toBe(0.04);
    play(5);
    const { player, movementDistance } = field.state;
    expect(player).toEqual({ x: 15.5, y: 15.5 });
    // Both axes move equally until y has gone 6.5, from 9 to 15.5; x then covers its last 1 alone.
    expect(movementDistance).toBeCloseTo(6.5 * Math.SQRT2 + 1, 1);
});
