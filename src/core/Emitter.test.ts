import { expect, test, vi } from 'vitest';
import { Emitter } from './Emitter';

test('a listener that leaves during a round is not told, and one that joins waits for the next', () => {
    const emitter = new Emitter<[round: number]>();
    const heard: string[] = [];
    const endFirst = emitter.on(() => {
        endFirst();
        endSecond();
        emitter.on((round) => heard.push(`late ${round}`));
    });
    const endSecond = emitter.on((round) => heard.push(`second ${round}`));
    emitter.emit(1);
    emitter.emit(2);
    expect(heard).toEqual(['late 2']);
});

test('a listener that throws is logged, and the others are still told', () => {
    const logged = vi.spyOn(console, 'error').mockImplementation(() => {});
    const emitter = new Emitter();
    const fault = new Error('broken');
    let isTold = false;
    emitter.on(() => {
        throw fault;
    });
    emitter.on(() => {
        isTold = true;
    });
    emitter.emit();
    expect([isTold, logged.mock.calls[0][1]]).toEqual([true, fault]);
    logged.mockRestore();
});
