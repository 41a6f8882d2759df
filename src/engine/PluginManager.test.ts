/*
 * Checks that plugin paths resolve inside the script folder, with a missing script ending added,
 * and that paths leading out of it throw.
 */
import { expect, test } from 'vitest';
import { getPluginAddress } from './PluginManager';

const PAGE = 'http://localhost:4180/index.html';

test.each([
    ['lantern', 'lantern.js'],
    ['more/lantern.mjs', 'more/lantern.mjs'],
    ['more/../lantern.js', 'lantern.js'],
])('the plugin %s is found in the script folder', (path, file) => {
    expect(getPluginAddress(path, PAGE)).toBe(`http://localhost:4180/assets/${file}`);
});

// In the last path, the first `..` cancels `a`, and the second leaves `assets/`.
test.each(['../config', '..\\config', '%2e%2e/config', '..%2fconfig', 'a/../../_mobile_patches/x'])(
    'the path %s is refused',
    (path) => expect(() => getPluginAddress(path, PAGE)).toThrow('outside the script folder'),
);
