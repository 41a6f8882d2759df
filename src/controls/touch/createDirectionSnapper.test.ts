import { expect, test } from 'vitest';
import { createDirectionSnapper } from './createDirectionSnapper';

test('a step is kept until the direction clearly points to the next cell, also where the angle jumps', () => {
    const snapper = createDirectionSnapper();
    const turnTo = (degrees: number) => {
        const angle = (degrees * Math.PI) / 180;
        return snapper.update(Math.cos(angle), Math.sin(angle));
    };
    expect([0, 27, 28, 18, 17].map(turnTo)).toEqual([
        [1, 0],
        [1, 0],
        [1, 1],
        [1, 1],
        [1, 0],
    ]);
    expect([180, -153, -152].map(turnTo)).toEqual([
        [-1, 0],
        [-1, 0],
        [-1, -1],
    ]);
    expect(turnTo(-110)).toEqual([-1, -1]);
    snapper.reset();
    expect(turnTo(-110)).toEqual([0, -1]);
});
