import { expect, test, vi } from 'vitest';
import { Emitter } from './Emitter';

test('a listener that is removed during an event is not called, and a new one waits for the next event', () => {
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

test('an error in a listener is logged, and the others are still called', () => {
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
