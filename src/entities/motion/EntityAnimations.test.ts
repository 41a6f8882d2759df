/*
 * Checks how the callback list times its entries, drops finished ones and copes with being emptied
 * during a run, with the shared renderer tick set by hand.
 */
import { afterEach, expect, test } from 'vitest';
import { Renderer } from '../../renderer/frame/Renderer';
import { EntityAnimations } from './EntityAnimations';

afterEach(() => {
    Renderer.tick = 0;
});

test('a callback runs with the time since it was added until it is done', () => {
    const calls: string[] = [];
    const animations = new EntityAnimations();
    Renderer.tick = 1000;
    // `push` returns the new length, so the comparison yields true and the callback is removed
    // after one run.
    animations.add((elapsed) => calls.push(`once ${elapsed}`) > 0);
    animations.add((elapsed) => void calls.push(`on ${elapsed}`));
    Renderer.tick = 1016;
    animations.process();
    animations.process();
    expect(calls).toEqual(['once 16', 'on 16', 'on 16']);
});

test('a callback may clean its entity', () => {
    const calls: string[] = [];
    const animations = new EntityAnimations();
    animations.add(() => {
        // The new entry takes index 0, where the running one was. Returning true must not remove
        // it, and it first runs in the second `process`.
        animations.free();
        animations.add(() => void calls.push('new'));
        return true;
    });
    animations.add(() => void calls.push('old'));
    animations.process();
    animations.process();
    expect(calls).toEqual(['new']);
});
