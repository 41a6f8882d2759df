/*
 * Runs a practice server in the test process and plays against it with real packets, mostly
 * through a test client, while also reading and changing the server's world directly. Each test
 * calls `start`, which fills the two variables shared by the whole suite, so these tests cannot
 * run concurrently. Most checks send a request, wait for the answer with a given packet number and
 * read a field at a fixed offset. After each test the server is closed, and a single reported
 * fault fails it.
 */
import { afterEach, expect, test } from 'vitest';
import { type Cell, packet } from './PacketWriter';
import { PracticeServer } from './PracticeServer';
import { subject } from './Subject';
import { DEFAULT_SETTINGS, type PracticeSettings } from './settings';
import { strike } from './subjects/battle/fighting';
import { monsters } from './subjects/battle/monsters';
import { PASSAGES } from './subjects/presence/passages';
import { recovery } from './subjects/presence/recovery';
import { TestClient } from './TestClient';
import { isFree, MAPS } from './world/maps';

let server: PracticeServer;
let faults: string[];

async function start(settings: Partial<PracticeSettings> = {}) {
    faults = [];
    // The given settings come last, so a test can override even `wildlife` and `report`.
    server = new PracticeServer({ wildlife: false, report: (line) => faults.push(line), ...settings });
    const socketProxy = await server.listen();
    return { socketProxy, world: server.world, rowan: server.world.player('Rowan') };
}

afterEach(async () => {
    // Closing comes before the check, so that faults reported while the server shuts down count
    // too.
    await server.close();
    expect(faults).toEqual([]);
});

const walk = (cell: Cell) => packet(0x035f, 5).position(cell);
const act = (targetId: number, action: number) => packet(0x0437, 7).u32(targetId).u8(action);

test('characters are made and deleted', async () => {
    const { world } = await start();
    const client = await TestClient.logIn(server, 'player');
    expect((await client.next(0x0b72)).remaining).toBe(2 * 175);
    // The 36 bytes are 2 for the packet number, 24 for the name, 1 for the slot, two numbers of 2
    // and 5 zeros. Hair colour comes before hair, as the check of Björk's look shows.
    const make = (name: string, slot: number) => packet(0x0a39, 36).text(name, 24).u8(slot).u16(3).u16(7).zeros(5);
    for (const [name, slot, refusal] of [
        ['hazel', 2, 0],
        ['Birch', 1, 3],
        ['  B ', 2, 255],
    ] as const) {
        // Slot 2 is still free here, since Björk takes it below, so the codes 0 and 255 are about
        // the name and not about the slot.
        expect((await client.send(make(name, slot)).next(0x006e)).u8()).toBe(refusal);
    }
    const id = (await client.send(make('Björk', 2)).next(0x0b6f)).u32();
    expect(world.player('Björk')).toMatchObject({ slot: 2, sex: 0, look: { hair: 7, hairColour: 3 } });

    const remove = async (birthDate: string) =>
        (await client.send(packet(0x0829, 12).u32(id).text(birthDate, 6)).next(0x082a)).skip(4).i32();
    // The right date is not enough: without a request for deletion (0x0827) before it, the answer
    // is 4.
    expect(await remove('000101')).toBe(4);
    await client.send(packet(0x0827, 6).u32(id)).next(0x0828);
    // The two calls run in this order. The wrong date has to come first, because the right one
    // deletes the character.
    expect([await remove('991231'), await remove('000101')]).toEqual([5, 1]);
    expect(world.findPlayer('Björk')).toBeUndefined();
});

test('a PIN shuts the character select, and is sent through the keypad of its seed', async () => {
    // With these keys, the keypad is turned by one place: each digit is sent as the next one.
    await start({
        accounts: [{ ...DEFAULT_SETTINGS.accounts[0], pin: '0189' }],
        pinKeys: { multiplier: 0, addend: 0 },
    });
    const client = await TestClient.logIn(server, 'player');
    const state = async () => (await client.next(0x08b9)).skip(8).u16();
    // The digits go out as given, so a test has to turn them itself: the PIN 0189 is sent as 1290,
    // with 9 wrapping round to 0.
    const check = (pin: string) => client.send(packet(0x08b8, 10).u32(0).text(pin, 4));
    expect(await state()).toBe(1);
    check('0189');
    expect(await state()).toBe(8);
    // Choosing a character is answered with 0x02ca while the PIN is open, and with 0x0ac5 once it
    // was right.
    await client.send(packet(0x0066, 3).u8(0)).next(0x02ca);
    check('1290');
    expect(await state()).toBe(0);
    await client.send(packet(0x0066, 3).u8(0)).next(0x0ac5);
});

test('two players see each other come, walk, sit, speak and leave', async () => {
    const { rowan } = await start();
    // Hazel enters first, since she has to be there to see Rowan come.
    const hazel = await TestClient.play(server, 'Hazel');
    const client = await TestClient.play(server, 'Rowan');
    expect((await hazel.next(0x09fe)).skip(1).u32()).toBe(rowan.id);
    client.send(walk([46, 44]));
    expect((await hazel.next(0x0086)).u32()).toBe(rowan.id);
    // Hazel hears of the walk when it begins, so the arrival has to be awaited before Rowan sits
    // down.
    await expect.poll(() => rowan.cell).toEqual([46, 44]);
    client.send(act(0, 2));
    expect((await hazel.next(0x08c8)).skip(27).u8()).toBe(2);
    client.send(packet(0x00f3, -1).text('Rowan : Grüß dich'));
    expect((await hazel.next(0x008d)).skip(4).text()).toBe('Rowan : Grüß dich');
    await client.send(packet(0x00b2, 3).u8(1)).next(0x00b3);
    expect((await hazel.next(0x0080)).u32()).toBe(rowan.id);
});

test('a monster fights back, dies, and leaves loot and a level', async () => {
    const { world, rowan } = await start();
    const client = await TestClient.play(server, 'Rowan');
    // Too far for a blow, so the attack is answered with 0x0139, which carries both cells and the
    // attack range.
    const far = world.use(monsters).spawn({ cell: [50, 44] });
    await client.send(act(far.id, 7)).next(0x0139);
    const near = world.use(monsters).spawn({ cell: [46, 44], drops: [501], exp: 60 });
    // Action 7 goes on striking by itself, so this one request lasts until the monster is dead and
    // its loot appears.
    const lootId = (await client.send(act(near.id, 7)).next(0x0add)).u32();
    expect(rowan).toMatchObject({ level: 6, exp: 10 });
    // The monster started on [46, 44], so it has moved a cell during the fight.
    expect(near.cell).toEqual([45, 44]);
    const pickUp = async () => (await client.send(packet(0x0362, 6).u32(lootId)).next(0x0b41)).skip(31).u8();
    // The second try must fail, as the loot is already taken; the count below shows that it was
    // not given twice.
    expect([await pickUp(), await pickUp()]).toEqual([0, 1]);
    expect(rowan.inventory.countOf(501)).toBe(1);
});

test('now and then a blow is critical, and hurts more', async () => {
    const { world, rowan } = await start();
    const client = await TestClient.play(server, 'Rowan');
    const target = world.spawn({ name: 'Straw man', cell: [46, 44], hp: 100, maxHp: 100 });
    const blows: number[][] = [];
    for (let blow = 0; blow < 5; blow++) {
        const hpBefore = target.hp;
        strike(rowan, target, 10);
        // The damage stands at offset 20 and the kind of action at offset 27, the same byte that
        // tells of sitting in the test of two players.
        const told = (await client.next(0x08c8)).skip(20);
        blows.push([told.i32(), told.skip(3).u8(), hpBefore - target.hp]);
    }
    // Five blows take 4 × 10 + 20 = 60 of the 100 HP, so the target outlives them and no HP
    // difference is cut short.
    expect(blows).toEqual([...Array(4).fill([10, 0, 10]), [20, 10, 20]]);
});

test('a player takes both passages, dies, and returns to the save point', async () => {
    const { world, rowan } = await start();
    // Setting the cell on the server spares the walk across the map to the passage.
    rowan.cell = [44, 21];
    const first = await TestClient.play(server, 'Rowan');
    expect((await first.send(walk(PASSAGES.toOrchard.cell)).next(0x0091)).text(16)).toBe(`${MAPS.orchard}.gat`);
    rowan.cell = [24, 14];
    // The client first reports with 0x007d that it has arrived on the new map, and only then walks
    // on.
    const moved = await first.send(packet(0x007d, 2)).send(walk(PASSAGES.toOtherServer.cell)).next(0x0ac7);
    const client = await TestClient.enter(server, 'Rowan', moved.skip(24).u16());
    expect(rowan).toMatchObject({ map: MAPS.meadow, connection: { role: 'otherMap' } });

    // One point of damage in Rowan's name makes the monster turn on him, and its attack of 999
    // kills him.
    world
        .use(monsters)
        .spawn({ cell: [45, 44], attack: 999 })
        .hurt(1, rowan);
    expect((await client.next(0x0080)).skip(4).u8()).toBe(1);
    // The same request with 1 instead of 0 leaves the game for the character select.
    await client.send(packet(0x00b2, 3).u8(0)).next(0x0091);
    expect(rowan).toMatchObject({ hp: rowan.maxHp, isDead: false });
});

test('everybody and every passage stands on free ground', async () => {
    const { world } = await start({ wildlife: true });
    // Only the far ends of the passages are checked, where a player arrives.
    const places = [...world.units.values(), ...world.players, ...Object.values(PASSAGES).map(({ to }) => to)];
    // Comparing the cells instead of a count makes a failure name the places that are blocked.
    expect(places.filter(({ map, cell }) => !isFree(map, cell)).map(({ cell }) => cell)).toEqual([]);
});

test.each([
    { name: 'a lost connection', mode: 1, restored: 11 },
    { name: 'a planned restart', mode: 2, restored: 8 },
])('after $name only the right secret resumes the character', async ({ mode, restored }) => {
    const { world, rowan } = await start();
    const lost = await TestClient.play(server, 'Rowan');
    // With mode 1 the client asks for the secret; with mode 2 the server hands it out when it
    // announces a restart, and the second call carries on with what `restart` returned.
    if (mode === 1) lost.send(packet(0x0cf0, 16).u8(1).u8(8).text('HVR2', 11).u8(1));
    else world.use(recovery).restart()();
    // The secret is the rest of the packet after 16 bytes. It fills the last 32 of the 40 bytes
    // sent by `resume`.
    const secret = (await lost.next(0x0cf2)).skip(16).bytes();
    rowan.connection?.cut();
    // The server has to notice the loss before anyone tries to resume.
    await expect.poll(() => rowan.isOnline).toBe(false);

    const resume = async (shown: Uint8Array) =>
        (await TestClient.open(server.tcpPorts.map)).send(
            packet(0x0cf3, 40).u8(mode).u8(1).u32(rowan.characterId).bytes(shown),
        );
    // This attempt comes first to show that a refused one does not use up the real secret.
    const stranger = await resume(new Uint8Array(32));
    await expect.poll(() => stranger.isClosed).toBe(true);
    const client = await resume(secret);
    expect((await client.next(0x0cf2)).skip(4).u32()).toBe(restored);
    await client.next(0x0091);
});

test('a test holds, drops, repeats and replaces answers, and reaches web addresses', async () => {
    const { world, rowan, socketProxy } = await start();
    const client = await TestClient.play(server, 'Rowan');
    const release = server.mishaps.hold((bytes) => bytes.includes('held'));
    server.mishaps.drop(0x008e);
    server.mishaps.repeat(0x008e);
    server.answer(0x00c1, 2, (player) => player.tell('stand-in'));
    for (const line of ['held', 'dropped', 'twice']) rowan.tell(line);
    release();
    client.send(packet(0x00c1, 2));
    // "held" waits for its release, "dropped" uses up the drop, and "twice" meets the repeat. The
    // release comes before the request 0x00c1, so its answer is last.
    for (const line of ['twice', 'twice', 'held', 'stand-in']) expect((await client.next(0x008e)).text()).toBe(line);
    // A request is recorded even when the test has replaced its answer.
    expect(server.received(0x00c1, rowan)).toHaveLength(1);

    world.use(subject(() => ({ paths: { '/echo/': async (request) => new Response(await request.text()) } })));
    // The WebSocket address serves HTTP as well. The path goes beyond "/echo/", so a subject's
    // path matches as a prefix.
    const answer = await fetch(`${socketProxy.replace('ws', 'http')}/echo/a?b`, { method: 'POST', body: 'wool' });
    expect(await answer.text()).toBe('wool');
});
