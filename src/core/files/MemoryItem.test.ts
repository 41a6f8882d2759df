import { expect, test, vi } from 'vitest';
import { MemoryItem } from './MemoryItem';

const ENDINGS = [
    { name: 'data', end: (item: MemoryItem) => item.onload('bytes'), heard: ['load bytes'] },
    { name: 'an error', end: (item: MemoryItem) => item.onerror('gone'), heard: ['error gone'] },
    { name: 'neither', end: (item: MemoryItem) => item.onerror(undefined), heard: ['error '] },
];

for (const { name, end, heard } of ENDINGS) {
    test(`a file that ends with ${name} calls early and late listeners alike`, () => {
        const early: string[] = [];
        const item = new MemoryItem(
            (data) => early.push(`load ${data}`),
            (error) => early.push(`error ${error}`),
        );
        end(item);
        const late: string[] = [];
        item.addEventListener('load', (data) => late.push(`load ${data}`));
        item.addEventListener('error', (error) => late.push(`error ${error}`));
        expect([early, late]).toEqual([heard, heard]);
    });
}

test('an error in one listener does not stop the others from getting the file', () => {
    const report = vi.spyOn(console, 'error').mockImplementation(() => {});
    const heard: unknown[] = [];
    const item = new MemoryItem(() => {
        throw new Error('broken window');
    });
    item.addEventListener('load', (data) => heard.push(data));
    item.onload('bytes');
    expect(heard).toEqual(['bytes']);
    expect(report).toHaveBeenCalledOnce();
    report.mockRestore();
});

test('listeners for other events are refused by name', () => {
    expect(() => new MemoryItem().addEventListener('progress' as 'load', () => {})).toThrow('Invalid event "progress"');
});
