/*
 * Plays trade, chat room, party and friends with two clients against a running practice server.
 * Each test starts with `meet`, then sends raw packets and waits for the expected packet numbers.
 * Waiting also sets the pace, since a later step often needs what an earlier reply brought.
 * Inventories and life are checked on the server's own players.
 */
import { expect, onTestFinished, test } from 'vitest';
import { packet } from '../../PacketWriter';
import { PracticeServer } from '../../PracticeServer';
import { TestClient } from '../../TestClient';

async function meet() {
    const server = new PracticeServer({ wildlife: false });
    await server.listen();
    // Registered before the clients join, so the server is closed even if joining fails.
    onTestFinished(() => server.close());
    const join = async (name: string) => ({
        client: await TestClient.play(server, name),
        player: server.world.player(name),
    });
    return [await join('Rowan'), await join('Hazel')] as const;
}

test('a cancelled trade gives everything back, a concluded one exchanges it', async () => {
    const [rowan, hazel] = await meet();
    const { index } = rowan.player.give(909, 5)!;
    // Gives Rowan's wool and zeny first, then Hazel's, read anew at each call.
    const owned = () => [rowan, hazel].flatMap(({ player }) => [player.inventory.countOf(909), player.zeny]);
    const [wool, zeny, otherWool, otherZeny] = owned();
    // Puts 2 of the wool and 120 zeny up for trade and stops before either side confirms, so both
    // outcomes below can start from it.
    async function offer() {
        rowan.client.send(packet(0x00e4, 6).u32(hazel.player.id));
        await hazel.client.next(0x01f4);
        await hazel.client.send(packet(0x00e6, 3).u8(3)).next(0x01f5);
        await rowan.client.send(packet(0x00e8, 8).i16(index).i32(2)).next(0x00ea);
        // Index 0 offers zeny and not an item; the final check shows 120 zeny changing hands.
        await hazel.client.send(packet(0x00e8, 8).i16(0).i32(120)).next(0x00ea);
        expect((await hazel.client.next(0x0b42)).u32()).toBe(909);
    }
    await offer();
    await hazel.client.send(packet(0x00ed, 2)).next(0x00ee);
    // Cancelling must leave the four counts as they were before the offer.
    expect(owned()).toEqual([wool, zeny, otherWool, otherZeny]);

    await offer();
    for (const { client } of [rowan, hazel]) client.send(packet(0x00eb, 2));
    // Each client waits for two of these packets, one for each side's confirmation.
    for (const { client } of [rowan, rowan, hazel, hazel]) await client.next(0x00ec);
    for (const { client } of [rowan, hazel]) client.send(packet(0x00ef, 2));
    expect((await rowan.client.next(0x00f0)).u8()).toBe(0);
    // Both sides are compared, so that goods neither vanish nor double: Rowan has 2 wool less and
    // 120 zeny more, Hazel the reverse.
    expect(owned()).toEqual([wool - 2, zeny + 120, otherWool + 2, otherZeny - 120]);
});

test('a private room wants its password, and keeps what is said in it', async () => {
    const [rowan, hazel] = await meet();
    rowan.client.send(packet(0x00d5, -1).i16(4).u8(0).text('kettle', 8).text('Tea'));
    const roomId = (await hazel.client.next(0x00d7)).skip(4).u32();
    // Only the speaker's own echo is awaited here, as nobody else is in the room yet.
    await rowan.client.send(packet(0x00f3, -1).text('Rowan : alone')).next(0x008e);
    const knock = (password: string) => hazel.client.send(packet(0x00d9, 14).u32(roomId).text(password, 8));
    // The wrong password comes first and must be refused with 1 before the right one opens the
    // room.
    expect((await knock('pot').next(0x00da)).u8()).toBe(1);
    await knock('kettle').next(0x00db);
    rowan.client.send(packet(0x00f3, -1).text('Rowan : welcome'));
    expect((await hazel.client.next(0x008d)).skip(4).text()).toBe('Rowan : welcome');
    rowan.client.send(packet(0x00e3, 2));
    await hazel.client.next(0x00e1);
    // The first of the two packets is passed over, and the second must name Hazel.
    expect((await hazel.client.next(0x00e1)).skip(4).text()).toBe('Hazel');
});

test('members of a party see each other’s life, and friends see each other go', async () => {
    const [rowan, hazel] = await meet();
    rowan.client.send(packet(0x00f9, 26).text('Larks', 24)).send(packet(0x02c4, 26).text('Hazel', 24));
    const partyId = (await hazel.client.next(0x02c6)).u32();
    // The answer must repeat the party id from the invitation, or the server ignores it. Joining
    // then brings the first life report without waiting for a change.
    const life = await hazel.client.send(packet(0x02c7, 7).u32(partyId).u8(1)).next(0x080e);
    expect([life.u32(), life.i32()]).toEqual([rowan.player.id, rowan.player.hp]);

    rowan.client.send(packet(0x0202, 26).text('Hazel', 24));
    const asker = await hazel.client.next(0x0207);
    // The first 8 bytes of the request, the asker's id and character id, go back unchanged,
    // followed by 1 for yes.
    await hazel.client.send(packet(0x0208, 14).bytes(asker.bytes(8)).i32(1)).next(0x0209);
    await rowan.client.send(packet(0x00b2, 3).u8(1)).next(0x00b3);
    rowan.player.connection?.cut();
    // Skips the two ids to reach the flag, where 1 means that the friend is offline.
    expect((await hazel.client.next(0x0206)).skip(8).u8()).toBe(1);
});
