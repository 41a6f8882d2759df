/*
 * Checks the address for monster 1002 under several settings: a missing value, another scheme and
 * a bare host name give undefined, while a path and query already in the setting are kept.
 */
import { expect, test } from 'vitest';
import { ConfigStore } from '../../../core/state/ConfigStore';
import { findMonsterPage } from './findMonsterPage';

test.each([
    [undefined, undefined],
    ['javascript:alert(1)', undefined],
    ['db.example', undefined],
    ['https://db.example', 'https://db.example/mob_db.php?small=1&mob_id=1002'],
    ['http://db.example/game/mob_db.php?lang=en', 'http://db.example/game/mob_db.php?lang=en&small=1&mob_id=1002'],
])('the page about a monster with the setting %s', (setting, page) => {
    ConfigStore.set('monsterDatabaseUrl', setting);
    expect(findMonsterPage(1002)).toBe(page);
});
