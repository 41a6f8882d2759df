import { expect, test } from 'vitest';
import { keysWithoutParts } from '../rows/keysWithoutParts';
import { chooseLook } from './chooseLook';

const keys = new Set(keysWithoutParts);

test.each([
    // A word that tells only a shape may contain the element.
    ['ef_firebreath', 'fire beam'],
    ['ef_em_el_flamearmor', 'fire guard'],
    ['ef_sj_fallingstar', 'star bolt'],
    ['ef_ig_shield_shooting', 'shield throw'],
    // A longer word hides the shorter one in it: there is no ice in a voice, and no "ok" in "hyun_rok".
    ['ef_wm_unlimited_humming_voice', 'sound song'],
    ['ef_sh_hyun_rok_cannon', 'plant beam'],
    // The cast and the hit have the element of the look that was chosen for their skill, with or without its job.
    ['ef_so_diamonddust_cast', 'ice cast'],
    ['ef_wh_solidtrap_hit', 'earth burst'],
    ['ef_sr_howlingoflion_hit', 'sound burst'],
])('the look of %s is "%s"', (key, name) => {
    const look = chooseLook(key, keys);
    expect(`${look?.element} ${look?.shape}`).toBe(name);
});
