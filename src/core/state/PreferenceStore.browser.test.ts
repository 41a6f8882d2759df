/*
 * Checks in the browser's own local storage how records are filled with stored fields, saved,
 * refused and restored after a hold. The storage is emptied before each test, but the store's map
 * of records lasts as long as the module, so a hold also covers records from earlier tests.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { PreferenceStore } from './PreferenceStore';
import { storedFlag } from './StoredValue';

beforeEach(() => localStorage.clear());

test('saved settings replace the defaults, but not those of another version', () => {
    const record = PreferenceStore.get('Window', { x: 0, y: 5 }, 1);
    expect(localStorage.length).toBe(0);
    record.x = 10;
    Object.assign(record, { added: 'kept' });
    record.save();

    // The stored y of 5 wins over the new default 0, while z isn't stored and keeps its default 7.
    expect(PreferenceStore.get('Window', { x: 0, y: 0, z: 7 }, 1)).toMatchObject({ x: 10, y: 5, z: 7, added: 'kept' });
    expect(PreferenceStore.get('Window', { x: 0 }, 1.1)).toMatchObject({ x: 0, _version: 1.1, _key: 'Window' });
    // Asking for version 1.1 wrote nothing, so the record of version 1 is still there.
    expect(JSON.parse(localStorage.getItem('Window') ?? '')).toEqual({ x: 10, y: 5, added: 'kept', _version: 1 });
});

test('damaged settings are replaced by the defaults', () => {
    const warn = vi.spyOn(console, 'warn').mockReturnValue();
    // Only the first text fails to parse. `null` and `3` parse but have no matching version, and
    // the empty text counts as absent.
    for (const text of ['{"x":1', 'null', '3', '']) {
        localStorage.setItem('Window', text);
        expect(PreferenceStore.get('Window', { x: 0 }).x).toBe(0);
    }
    warn.mockRestore();
});

test('settings that the storage refuses do not affect others, and can be saved again', () => {
    const warn = vi.spyOn(console, 'warn').mockReturnValue();
    const record = PreferenceStore.get('Window', { text: 'x'.repeat(20_000_000) });
    expect(record.save()).toBe(false);
    expect(warn).toHaveBeenCalledOnce();
    record.text = 'short';
    expect(record.save()).toBe(true);
    expect(PreferenceStore.get('Window', { text: '' }).text).toBe('short');
});

test('settings are not saved during a hold, and afterwards have their old values; what the app has found stays', () => {
    const old = PreferenceStore.get('Old', { x: 1, list: [1] });
    const flag = storedFlag('Flag');
    flag.set(true);
    const release = PreferenceStore.hold();
    const young = PreferenceStore.get('Young', { x: 5 });
    const found = PreferenceStore.get('Found', { x: 0 }, 0, false);
    old.x = young.x = found.x = 9;
    // Changed in place, so the old list can only come back because the hold keeps records as text.
    old.list.push(2);
    flag.set(false);
    expect([old.save(), young.save(), flag.get()]).toEqual([true, true, false]);
    expect(Object.entries(localStorage)).toEqual([['Flag', '1']]);
    found.save();
    const releaseNext = PreferenceStore.hold();
    // Two holds are open, so this release only lowers the count to 1 and restores nothing.
    release();
    expect([old.x, flag.get()]).toEqual([9, false]);
    releaseNext();
    expect([old.x, old.list, young.x, found.x, flag.get()]).toEqual([1, [1], 5, 9, true]);
    old.save();
    flag.set(false);
    // Young is absent because its save during the hold wrote nothing.
    expect([Object.keys(localStorage).sort(), localStorage.Flag]).toEqual([['Flag', 'Found', 'Old'], '0']);
});
