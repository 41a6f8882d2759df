/*
 * Checks in a real browser that the file index leads to a readable file and that WebGL 2 is
 * available.
 */
import { expect, test } from 'vitest';

test('a page script reads a file of the sample game', async () => {
    const index = await (await fetch('/asset-index.json')).json();
    const text = await (await fetch(`/${index['data/readme.txt']}`)).text();
    expect(text).toContain('sample game');
    expect(document.createElement('canvas').getContext('webgl2')).not.toBeNull();
});
