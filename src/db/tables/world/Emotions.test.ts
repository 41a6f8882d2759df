import { expect, test } from 'vitest';
import { Emotions } from './Emotions';

test('an emotion is found by its word, type, frame and position in the list', () => {
    const { commands, names, indexes, order } = Emotions;
    expect([commands.swt, indexes[4], names[5]]).toEqual([4, 5, 'swt']);
    expect([commands.grat, indexes[46], names[45]]).toEqual([46, 45, 'grat']);
    expect([commands.x, commands.X]).toEqual([25, 25]);
    expect([indexes[13], names[14], indexes[34]]).toEqual([14, undefined, 1000]);
    expect([order.length, order[64], new Set(order).size]).toEqual([65, 107, 65]);
    expect(Object.keys(order)).toHaveLength(65);
});

test('a typed word that is no emotion is not found', () => {
    expect(Emotions.commands.constructor).toBeUndefined();
});
