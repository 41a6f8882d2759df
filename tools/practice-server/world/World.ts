import { Emitter } from '../../../src/core/Emitter';
import type { Sendable } from '../Connection';
import { packet } from '../PacketWriter';
import type { Answers, Subject } from '../Subject';
import { CLIENT_DATES, type PracticeSettings } from '../settings';
import { Account } from './Account';
import { Player } from './Player';
import { Unit, type UnitSettings, VANISH } from './Unit';

const FIRST_ACCOUNT_ID = 2000001;
const FIRST_CHARACTER_ID = 150001;
const FIRST_OBJECT_ID = 110000001;

/** The state that all servers share. Everyone on a map sees everything that happens there. */
export class World {
    readonly settings: PracticeSettings;
    readonly accounts: readonly Account[];
    /** All units on the maps, by id. */
    readonly units = new Map<number, Unit>();

    /** Fires when a player starts or resumes a character. The client does not show the map yet. */
    readonly entered = new Emitter<[player: Player]>();
    /** Fires when a client has loaded a map, the first or any later one, and waits for its lists. */
    readonly ready = new Emitter<[player: Player]>();
    /** Fires when a character is no longer played. */
    readonly left = new Emitter<[player: Player]>();
    /** Fires when a unit has come into a player's sight. */
    readonly seen = new Emitter<[unit: Unit, viewer: Player]>();
    /** Fires when a unit is gone from its map, for whatever reason. */
    readonly removed = new Emitter<[unit: Unit]>();
    readonly stepped = new Emitter<[unit: Unit]>();
    readonly hurt = new Emitter<[unit: Unit, attacker: Unit | undefined]>();
    readonly died = new Emitter<[unit: Unit, killer: Unit | undefined]>();

    private readonly subjects = new Map<Subject, Answers>();
    private readonly timers = new Set<NodeJS.Timeout>();
    private isStopped = false;
    private nextCharacterId = FIRST_CHARACTER_ID;
    private nextObjectId = FIRST_OBJECT_ID;

    constructor(settings: PracticeSettings) {
        this.settings = settings;
        this.accounts = settings.accounts.map((account, i) => new Account(this, FIRST_ACCOUNT_ID + i, account));
    }

    get isLatest(): boolean {
        return this.settings.clientDate === CLIENT_DATES[0];
    }

    /** The servers' clock in milliseconds. */
    get tick(): number {
        return Math.round(performance.now());
    }

    get answers(): Answers[] {
        return [...this.subjects.values()];
    }

    /** The characters of all accounts. */
    get players(): Player[] {
        return this.accounts.flatMap(({ characters }) => characters);
    }

    get playersOnline(): Player[] {
        return this.players.filter(({ isOnline }) => isOnline);
    }

    /** Returns the interface of a subject, and starts the subject at its first use. */
    use<Offer>(subject: Subject<Offer>): Offer {
        if (!this.subjects.has(subject)) this.subjects.set(subject, subject(this));
        return this.subjects.get(subject) as Offer;
    }

    /** A character by its name, played or not; or the one that is played under an account's id. */
    findPlayer(key: string | number): Player | undefined {
        if (typeof key === 'number') return this.playersOnline.find(({ id }) => id === key);
        return this.players.find(({ name }) => name.toLowerCase() === key.toLowerCase());
    }

    /** Finds a character by name. Throws if there is none. */
    player(name: string): Player {
        const player = this.findPlayer(name);
        if (!player) throw new Error(`No character is called ${name}`);
        return player;
    }

    /** Finds a unit by name on any map. Throws if there is none. */
    unit(name: string): Unit {
        const unit = [...this.units.values()].find((known) => known.name === name);
        if (!unit) throw new Error(`No unit is called ${name}`);
        return unit;
    }

    findLoggedIn(id: number, authCode: number): Account | undefined {
        return this.accounts.find((account) => account.id === id && account.login?.authCode === authCode);
    }

    findByWebToken(id: number, token: string): Account | undefined {
        return this.accounts.find((account) => account.id === id && account.login?.webToken === token);
    }

    unitsOn(map: string): Unit[] {
        return [...this.units.values()].filter((unit) => unit.map === map);
    }

    /** The players who see what happens on a map. Older clients are shown nothing. */
    playersOn(map: string): Player[] {
        return this.isLatest ? this.unitsOn(map).filter((unit) => unit instanceof Player) : [];
    }

    sendToMap(map: string, ...packets: readonly Sendable[]): void {
        for (const player of this.playersOn(map)) player.send(...packets);
    }

    sendToAll(...packets: readonly Sendable[]): void {
        for (const player of this.playersOnline) player.send(...packets);
    }

    /** An id for a unit, an item on the ground, a room or the like. */
    takeId(): number {
        return this.nextObjectId++;
    }

    takeCharacterId(): number {
        return this.nextCharacterId++;
    }

    /** Puts a new unit on a map: an NPC on the meadow, unless the settings say otherwise. */
    spawn(settings: UnitSettings): Unit {
        const unit = new Unit(this, this.takeId()).configure(settings);
        this.add(unit);
        return unit;
    }

    add(unit: Unit): void {
        this.units.set(unit.id, unit);
        for (const viewer of this.playersOn(unit.map)) {
            if (viewer !== unit) this.show(unit, viewer, !unit.isDead);
            else for (const other of this.unitsOn(unit.map)) if (other !== unit) this.show(other, viewer, false);
        }
    }

    remove(unit: Unit, reason: number = VANISH.OUT_OF_SIGHT): void {
        if (this.units.get(unit.id) !== unit) return;
        unit.forgetWay();
        this.units.delete(unit.id);
        this.sendToMap(unit.map, packet(0x0080, 7).u32(unit.id).u8(reason));
        this.removed.emit(unit);
    }

    /** Runs a function later. Returns a function that cancels it. All timers end with the server. */
    after(delayMs: number, run: () => void): () => void {
        if (this.isStopped) return () => {};
        const cancel = () => {
            clearTimeout(timer);
            this.timers.delete(timer);
        };
        const fire = () => {
            cancel();
            try {
                run();
            } catch (error) {
                this.reportFault('a timer', error);
            }
        };
        const timer = setTimeout(fire, Math.max(0, delayMs));
        this.timers.add(timer);
        return cancel;
    }

    every(intervalMs: number, run: () => void): () => void {
        const repeat = () => {
            cancel = this.after(intervalMs, repeat);
            run();
        };
        let cancel = this.after(intervalMs, repeat);
        return () => cancel();
    }

    reportFault(source: string, error: unknown): void {
        this.settings.report(`${source} failed: ${error instanceof Error ? error.stack : error}`);
    }

    stop(): void {
        this.isStopped = true;
        for (const timer of this.timers) clearTimeout(timer);
    }

    private show(unit: Unit, viewer: Player, isNew: boolean): void {
        viewer.send(unit.describe(isNew));
        this.seen.emit(unit, viewer);
    }
}
