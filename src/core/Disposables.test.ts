import { expect, test } from 'vitest';
import { Disposables } from './Disposables';

test('runs all cleanups in reverse order, even when one throws, and only once', () => {
    const owned = new Disposables();
    const freed: string[] = [];
    owned.add(() => freed.push('buffer'));
    owned.add(() => {
        throw new Error('lost context');
    });
    owned.add(() => freed.push('texture'));

    expect(() => owned.dispose()).toThrow('lost context');
    owned.dispose();
    expect(freed).toEqual(['texture', 'buffer']);
});
