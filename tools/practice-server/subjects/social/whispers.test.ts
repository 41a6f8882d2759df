/*
 * Whispers the same text four times and expects the results 1, 0, 2 and 3 in turn: receiver
 * absent, receiver there, sender blocked, everyone blocked. Each step builds on the state that the
 * one before it left.
 */
import { expect, onTestFinished, test } from 'vitest';
import { packet } from '../../PacketWriter';
import { PracticeServer } from '../../PracticeServer';
import { TestClient } from '../../TestClient';

test('a whisper reaches a player who is there and has not blocked its sender', async () => {
    const server = new PracticeServer({ wildlife: false });
    await server.listen();
    onTestFinished(() => server.close());
    const [first] = server.world.players;
    const second = server.world.players.find(({ account }) => account !== first.account)!;
    const sender = await TestClient.play(server, first.name);
    const whisper = async () =>
        (await sender.send(packet(0x0096, -1).text(second.name, 24).text('psst')).next(0x09df)).u8();
    expect(await whisper()).toBe(1);

    const receiver = await TestClient.play(server, second.name);
    expect(await whisper()).toBe(0);
    // Passes over the sender's id. The later `skip(1)` passes the zero byte between name and text.
    const heard = (await receiver.next(0x09de)).skip(4);
    expect([heard.text(24), heard.skip(1).text()]).toEqual([first.name, 'psst']);

    await receiver.send(packet(0x00cf, 27).text(first.name, 24).u8(0)).next(0x00d1);
    expect(await whisper()).toBe(2);
    expect((await receiver.send(packet(0x00d3, 2)).next(0x00d4)).text(24)).toBe(first.name);
    // The block by name still holds, so the 3 below also shows that blocking everyone takes
    // precedence.
    await receiver.send(packet(0x00d0, 3).u8(0)).next(0x00d2);
    expect(await whisper()).toBe(3);
});
