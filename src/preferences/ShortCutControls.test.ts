/*
 * Checks how the key table is restored from storage. It is read once, while the module loads, so
 * each case stubs the storage before importing a fresh copy.
 */
import { afterEach, expect, test, vi } from 'vitest';

const SIT = { init: { key: 45 }, cust: false, component: '_SLASHCOMMAND', cmd: 'sit' };

afterEach(() => {
    vi.unstubAllGlobals();
});

/** Starts with a stored key table and returns the label of each entry's key. */
async function loadLabels(ShortCuts: unknown): Promise<Record<string, string>> {
    vi.resetModules();
    vi.stubGlobal('localStorage', { getItem: () => JSON.stringify({ ShortCuts, _version: 1.2 }) });
    const { ShortCutControls, getBindingLabel, getEffectiveBinding } = await import('./ShortCutControls');
    const entries = Object.entries(ShortCutControls.ShortCuts);
    return Object.fromEntries(entries.map(([name, entry]) => [name, getBindingLabel(getEffectiveBinding(entry))]));
}

// The string yields single characters as entries and the last table one entry without `init`; none
// is sound, so the defaults return.
test.each([[null], ['rubbish'], [7], [{}], [[{}]]])('a stored table of %j gives way to the defaults', async (table) => {
    expect(await loadLabels(table)).toMatchObject({ F1_1: 'F1', Inventory: 'ALT + E' });
});

test('a damaged entry is left out, and all others keep their keys', async () => {
    const Sit = { ...SIT, cust: { key: 81, ctrl: true, alt: true } };
    // Null has no `init`, `Quest` lacks a command, and the `init` of `Guild` is no object.
    const table = { Sit, Bank: null, Quest: { ...SIT, cmd: undefined }, Guild: { ...SIT, init: 3 } };
    expect(await loadLabels(table)).toEqual({ Sit: 'ALT + CTRL + Q' });
});
