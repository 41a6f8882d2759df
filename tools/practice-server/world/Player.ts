import type { Connection, Sendable } from '../Connection';
import { type Cell, type PacketWriter, packet } from '../PacketWriter';
import type { Account } from './Account';
import { Bag } from './Bag';
import { writeCards, writeOptions } from './itemFields';
import { createItem, type Item, isStackable } from './items';
import { MAPS, type Place, START_CELL } from './maps';
import { POSTURE, UNIT_TYPE, Unit, type UnitSettings, VANISH } from './Unit';
import type { World } from './World';

const short = (id: number) => (value: number) => packet(0x00b0, 8).u16(id).u32(value);
const long = (id: number) => (value: number) => packet(0x00b1, 8).u16(id).u32(value);
const wide = (id: number) => (value: number) => packet(0x0acb, 12).u16(id).u64(value);
const stat = (id: number) => (value: number) => packet(0x0141, 14).u32(id).i32(value, 0);

/** The packet for each of a character's figures. A maximum comes before its value. */
export const FIGURES = {
    speed: short(0),
    maxHp: short(6),
    hp: short(5),
    maxSp: short(8),
    sp: short(7),
    level: short(11),
    jobLevel: short(55),
    maxWeight: short(25),
    weight: short(24),
    statPoints: short(9),
    skillPoints: short(12),
    zeny: long(20),
    nextExp: wide(22),
    exp: wide(1),
    nextJobExp: wide(23),
    jobExp: wide(2),
    str: stat(13),
    agi: stat(14),
    vit: stat(15),
    int: stat(16),
    dex: stat(17),
    luk: stat(18),
    attack: short(41),
} satisfies Record<string, (value: number) => PacketWriter>;
export type Figure = keyof typeof FIGURES;
type Figures = Partial<Record<Exclude<Figure, 'weight'>, number>>;

export interface CharacterSettings extends UnitSettings, Omit<Figures, keyof UnitSettings> {
    readonly slot?: number;
}

const NO_ROOM = 4;

/** A character, even while nobody plays it. As a unit, it has the id of its account. */
export class Player extends Unit {
    readonly account: Account;
    readonly characterId: number;
    readonly slot: number = 0;
    readonly inventory = new Bag(2, 100);
    readonly cart = new Bag(2, 100);
    override type: number = UNIT_TYPE.PLAYER;
    override job = 0;
    override level = 5;
    override hp = 61;
    override maxHp = 64;
    override attack = 12;
    jobLevel = 3;
    sp = 12;
    maxSp = 15;
    exp = 0;
    nextExp = 50;
    jobExp = 0;
    nextJobExp = 40;
    statPoints = 6;
    skillPoints = 6;
    zeny = 500;
    maxWeight = 20000;
    str = 7;
    agi = 6;
    vit = 5;
    int = 4;
    dex = 3;
    luk = 2;
    attackRange = 1;
    savePoint: Place = { map: MAPS.meadow, cell: START_CELL };
    /** When the character can be deleted. It is set while a deletion is requested. */
    deletableAt?: number;
    /** The connection to a map server. */
    connection?: Connection;

    constructor(world: World, account: Account, settings: CharacterSettings) {
        super(world, account.id);
        this.account = account;
        this.characterId = world.takeCharacterId();
        this.configure({ sex: account.settings.sex, ...settings });
    }

    get isOnline(): boolean {
        return this.connection !== undefined;
    }

    /** Whether the character's client has loaded the map. */
    get isOnMap(): boolean {
        return this.world.units.get(this.id) === this;
    }

    get weight(): number {
        return this.inventory.weight;
    }

    /** Sends packets to the client. They are lost if the character is not being played. */
    send(...packets: readonly Sendable[]): void {
        this.connection?.send(...packets);
    }

    /** Writes a line of the server into the player's chat. */
    tell(text: string): void {
        this.send(packet(0x008e, -1).text(text));
    }

    /** Changes figures and tells the client. */
    set(figures: Figures): void {
        Object.assign(this, figures);
        this.sendFigures(...(Object.keys(FIGURES) as Figure[]).filter((name) => name in figures));
    }

    sendFigures(...names: readonly Figure[]): void {
        this.send(...names.map((name) => FIGURES[name](this[name])));
    }

    /** Gives an item to the player as if it was picked up. Returns its entry, or undefined if the inventory is full. */
    give(id: number, count = 1, details: Partial<Item> = {}): Item | undefined {
        const given = createItem(id, count, details);
        const entry = this.inventory.add(given);
        const item = entry ?? given;
        const w = packet(0x0b41, 70).u16(item.index).u16(count).u32(id);
        writeCards(w.u8(Number(item.isIdentified)).u8(Number(item.isDamaged)), item);
        w.u32(item.location)
            .u8(item.type)
            .u8(entry ? 0 : NO_ROOM);
        writeOptions(w.zeros(6), item); // neither rented nor bound
        this.send(w.u8(Number(item.isFavourite)).u16(item.look).u8(item.refine).u8(item.grade));
        this.sendFigures('weight');
        return entry;
    }

    /** Gives this many new items to the player. Each piece of equipment gets its own place. */
    deliver(id: number, count: number): void {
        if (isStackable(createItem(id))) this.give(id, count);
        else for (let piece = 0; piece < count; piece++) this.give(id);
    }

    /** Takes items out of the inventory and returns them, or undefined if there are not enough. */
    take(index: number, count = 1): Item | undefined {
        const taken = this.inventory.remove(index, count);
        if (!taken) return undefined;
        this.send(packet(0x07fa, 8).u16(0).u16(index).u16(count));
        this.sendFigures('weight');
        return taken;
    }

    /** Takes from the first stack of a kind, and tells whether there was enough. */
    takeById(id: number, count = 1): boolean {
        const stack = this.inventory.find(id);
        return stack !== undefined && this.take(stack.index, count) !== undefined;
    }

    warp(place: Place): void {
        this.moveOffMap(place);
        this.send(packet(0x0091, 22).text(`${place.map}.gat`, 16).u16(place.cell[0]).u16(place.cell[1]));
    }

    /** Sends the client to the map server that it is not on. */
    moveToOtherServer(place: Place): void {
        const { connection } = this;
        this.moveOffMap(place);
        if (!connection) return;
        const role = connection.role === 'map' ? 'otherMap' : 'map';
        const w = packet(0x0ac7, 156).text(`${place.map}.gat`, 16).u16(place.cell[0]).u16(place.cell[1]);
        connection.send(connection.writeAddressText(connection.writeAddress(w, role), role));
    }

    revive(): void {
        if (!this.isDead) return;
        this.posture = POSTURE.STANDING;
        this.set({ hp: this.maxHp });
        this.sendAround(packet(0x0148, 8).u32(this.id).u16(0));
    }

    override say(text: string): void {
        super.say(text);
        this.tell(`${this.name} : ${text}`);
    }

    protected override get secondId(): number {
        return this.characterId;
    }

    protected override showLife(): void {
        this.sendFigures('hp');
    }

    protected override showWalk(goal: Cell, startsAt: number): void {
        this.send(packet(0x0087, 12).u32(startsAt).move(this.cell, goal));
        super.showWalk(goal, startsAt);
    }

    private moveOffMap({ map, cell }: Place): void {
        this.world.remove(this, VANISH.TELEPORT);
        this.map = map;
        this.cell = cell;
        if (!this.isDead) this.posture = POSTURE.STANDING;
    }
}
