import { expect, test, vi } from 'vitest';
import { ServiceLines } from './ServiceLines';

test('the first consumer that wants a line takes it, and one that fails takes none', () => {
    vi.spyOn(console, 'error').mockImplementation(() => {});
    const seenLast: string[] = [];
    ServiceLines.add(() => {
        throw new Error('broken');
    });
    const removeShop = ServiceLines.add((text) => text.startsWith('Shop|'));
    ServiceLines.add((text) => seenLast.push(text) < 0);
    expect(['Shop|1', 'hello'].map(ServiceLines.offer)).toEqual([true, false]);
    removeShop();
    expect([ServiceLines.offer('Shop|2'), seenLast]).toEqual([false, ['hello', 'Shop|2']]);
});
