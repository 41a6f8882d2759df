/*
 * Has the server describe a unit and reads the bytes with the client's own packet classes, so that
 * a field whose place or width differs between the two sides fails the test. The three cases cover
 * a standing, a new and a walking unit.
 */
import { expect, test } from 'vitest';
import { PACKETVER } from '../../src/core/state/PACKETVER';
import { PacketReader } from '../../src/network/packets/layout/PacketReader';
import { PACKET } from '../../src/network/packets/PACKET';
import { DEFAULT_SETTINGS } from './settings';
import { UNIT_TYPE } from './world/Unit';
import { World } from './world/World';

const { ZC } = PACKET;

test.each([
    { name: 'standing', Entry: ZC.NOTIFY_STANDENTRY11, place: { PosDir: [44, 44, 3] } },
    { name: 'new', Entry: ZC.NOTIFY_NEWENTRY11, place: { PosDir: [44, 44, 3] } },
    { name: 'walking', Entry: ZC.NOTIFY_MOVEENTRY11, place: { MoveData: [44, 44, 46, 45, 8, 8] } },
])('the client reads a $name unit as the server means it', ({ name, Entry, place }) => {
    // Sets the client to the same date as the world below, before anything is read.
    PACKETVER.value = DEFAULT_SETTINGS.clientDate;
    const world = new World(DEFAULT_SETTINGS);
    const look = { shield: 2, upperHead: 9001, robe: 5, guildId: 6, bossClass: 1 };
    const unit = world.spawn({ name: 'Thörn', type: UNIT_TYPE.MONSTER, direction: 3, level: 7, hp: 8, maxHp: 9, look });
    // The walk starts at 44, 44, where a unit spawned without a cell stands.
    if (name === 'walking') unit.walkTo([46, 45]);
    const bytes = unit.describe(name === 'new').finish();
    world.stop();
    const reader = new PacketReader(bytes);
    // Skips the packet's id and length, which precede the fields.
    reader.seek(4);
    expect(Entry.read(reader)).toMatchObject({
        ...{ GID: unit.id, name: 'Thörn', clevel: 7, hp: 8, maxhp: 9, ...place },
        ...{ shield: 2, accessory2: 9001, Robe: 5, GUID: 6, isBoss: 1 },
    });
});
