/*
 * Checks that the names installed on `Session` pass reads and writes on to the modules that keep
 * the values. The tests share one `Session`: the first ends the stay to empty the modules, the
 * second sets an entity and removes it again.
 */
import { expect, test } from 'vitest';
import { Session } from '../core/state/Session';
import { spans } from '../core/state/spans';
import { mercenary, pet } from './company/companions';
import { guild } from './company/guild';
import { nameInSession } from './nameInSession';
import { character } from './status/character';

test("the session's names read and change what the player has, until the character leaves", () => {
    const read = () => [Session.petId, Session.pet.name, Session.mercId, Session.hasGuild, Session.guildName];
    // Read before the accessors are installed, so the last check compares the emptied modules with
    // the session's initial values.
    const nothing = read();
    nameInSession();
    pet.arrive(70);
    pet.learn({ name: 'Burr' });
    guild.setStanding({ right: 1, isMaster: false, name: 'Lanterns' });
    Session.mercId = 71;
    expect([...read(), mercenary.id]).toEqual([70, 'Burr', 71, true, 'Lanterns', 71]);
    spans.stay.end();
    expect(read()).toEqual(nothing);
});

test('without a character on a map there is no money to read or to change', () => {
    nameInSession();
    character.update({ zeny: 500 });
    // Dropped, since no entity is set: the 500 stays.
    Session.zeny = 7;
    expect([Session.zeny, character.figures.zeny]).toEqual([0, 500]);
    Session.Entity = { GID: 1, position: [0, 0, 0] };
    Session.zeny = 7;
    expect([Session.zeny, character.figures.zeny]).toEqual([7, 7]);
    Session.Entity = undefined;
});
