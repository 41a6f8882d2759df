import type { Sendable } from '../Connection';
import { type Cell, type PacketWriter, packet } from '../PacketWriter';
import { findWay, MAPS, START_CELL } from './maps';
import type { Player } from './Player';
import type { World } from './World';

export const UNIT_TYPE = { PLAYER: 0, MONSTER: 5, NPC: 6, PET: 7, HOMUNCULUS: 8, MERCENARY: 9 } as const;
export const VANISH = { OUT_OF_SIGHT: 0, DEAD: 1, EXIT: 2, TELEPORT: 3 } as const;
export const POSTURE = { STANDING: 0, DEAD: 1, SITTING: 2 } as const;

const VILLAGER_JOB = 46;
const ATTACK_MOTION_MS = 432;
const HURT_MOTION_MS = 288;

/** The look that others see when the unit comes into their view. */
const PLAIN_LOOK = {
    hair: 1,
    hairColour: 0,
    clothesColour: 0,
    body: 0,
    weapon: 0,
    shield: 0,
    lowerHead: 0,
    upperHead: 0,
    middleHead: 0,
    robe: 0,
    bodyState: 0,
    healthState: 0,
    effectState: 0,
    virtue: 0,
    guildId: 0,
    emblemVersion: 0,
    bossClass: 0,
};
export type Look = typeof PLAIN_LOOK;

type Settable = 'type' | 'job' | 'sex' | 'map' | 'direction' | 'speed' | 'level' | 'hp' | 'maxHp' | 'attack' | 'talk';

export interface UnitSettings extends Partial<Pick<Unit, Settable>> {
    readonly name: string;
    readonly cell?: readonly number[];
    readonly look?: Partial<Look>;
}

/** A unit on a map: a player, a monster, an NPC or a companion. */
export class Unit {
    readonly world: World;
    readonly id: number;
    name = '';
    type: number = UNIT_TYPE.NPC;
    job = VILLAGER_JOB;
    sex = 1;
    map: string = MAPS.meadow;
    cell = START_CELL;
    direction = 0;
    posture: number = POSTURE.STANDING;
    /** The unit's speed in milliseconds a cell. */
    speed = 150;
    level = 1;
    hp = 1;
    maxHp = 1;
    attack = 0;
    /** Number of blows that the unit has struck. */
    blows = 0;
    readonly look = { ...PLAIN_LOOK };
    /** What is shown together with the unit's name. */
    readonly label = { party: '', guild: '', position: '', titleId: 0 };
    /** Runs when a player talks to the unit. */
    talk?: (player: Player, npc: Unit) => void;
    private way: Cell[] = [];
    private nextGoal?: Cell;
    private stepStart = 0;
    private cancelStep?: () => void;

    constructor(world: World, id: number) {
        this.world = world;
        this.id = id;
    }

    get isWalking(): boolean {
        return this.way.length > 0;
    }

    get isDead(): boolean {
        return this.posture === POSTURE.DEAD;
    }

    /** Changes the unit's settings without sending a packet. */
    configure({ look, cell, ...settings }: UnitSettings): this {
        Object.assign(this.look, look);
        if (cell) this.cell = [cell[0], cell[1]];
        this.hp = settings.maxHp ?? this.hp;
        return Object.assign(this, settings);
    }

    /** Sends packets to all players who see the unit, including the unit's own. */
    sendAround(...packets: readonly Sendable[]): void {
        this.world.sendToMap(this.map, ...packets);
    }

    sendToOthers(...packets: readonly Sendable[]): void {
        for (const viewer of this.world.playersOn(this.map)) if (viewer.id !== this.id) viewer.send(...packets);
    }

    /** Shows a line of the unit in a speech bubble and in the chat. */
    say(text: string): void {
        this.sendToOthers(packet(0x008d, -1).u32(this.id).text(`${this.name} : ${text}`));
    }

    /** Walks to a cell. A unit that is walking already finishes its current step first. */
    walkTo(goal: Cell): void {
        if (this.isWalking) this.nextGoal = goal;
        else this.setOut(goal, this.world.tick);
    }

    /** Ends a walk on the last cell reached, and shows that. */
    halt(): void {
        if (!this.isWalking) return;
        this.forgetWay();
        this.sendAround(packet(0x0088, 10).u32(this.id).u16(this.cell[0]).u16(this.cell[1]));
    }

    forgetWay(): void {
        this.cancelStep?.();
        this.way = [];
        this.nextGoal = undefined;
    }

    /** Reduces the unit's life, and kills it at 0. The attacker's code has to show the blow itself. */
    hurt(damage: number, attacker?: Unit): void {
        if (this.isDead) return;
        this.hp = Math.max(0, this.hp - damage);
        this.showLife();
        this.world.hurt.emit(this, attacker);
        if (this.hp > 0) return;
        this.forgetWay();
        this.posture = POSTURE.DEAD;
        if (this.type === UNIT_TYPE.PLAYER) this.sendAround(packet(0x0080, 7).u32(this.id).u8(VANISH.DEAD));
        else this.world.remove(this, VANISH.DEAD);
        this.world.died.emit(this, attacker);
    }

    /**
     * Makes the packet that shows the unit to a player: as one that has just arrived, or as one that was there before.
     */
    describe(isNew = false): PacketWriter {
        const { look, isWalking } = this;
        const w = packet(isWalking ? 0x09fd : isNew ? 0x09fe : 0x09ff, -1);
        w.u8(this.type).u32(this.id).u32(this.secondId).u16(this.speed);
        w.u16(look.bodyState).u16(look.healthState).u32(look.effectState);
        w.u16(this.job).u16(look.hair).u32(look.weapon).u32(look.shield).u16(look.lowerHead);
        if (isWalking) w.u32(this.stepStart);
        w.u16(look.upperHead).u16(look.middleHead).u16(look.hairColour).u16(look.clothesColour);
        w.u16(0).u16(look.robe).u32(look.guildId).u16(look.emblemVersion); // the head looks straight ahead
        w.u16(0).u32(look.virtue).u8(0).u8(this.sex); // no honour, no player killer
        if (isWalking) w.move(this.cell, this.way.at(-1)!);
        else w.position(this.cell, this.direction);
        w.u8(5).u8(5);
        if (!isWalking && !isNew) w.u8(this.posture);
        w.u16(this.level).u16(0); // the font
        // The life is sent only for a wounded monster.
        if (this.type !== UNIT_TYPE.MONSTER || this.hp === this.maxHp) w.i32(-1, -1);
        else if (isWalking) w.i32(this.maxHp, this.hp);
        else w.i32(this.hp, this.maxHp);
        return w.u8(look.bossClass).u16(look.body).text(this.name, 24);
    }

    /** Makes the packet that shows the unit striking, picking something up, sitting down and the like. */
    describeAction(action: number, targetId = 0, damage = 0): PacketWriter {
        const w = packet(0x08c8, 34).u32(this.id).u32(targetId).u32(this.world.tick);
        return w.i32(ATTACK_MOTION_MS, HURT_MOTION_MS, damage).u8(0).u16(1).u8(action).i32(0); // one hit of one hand
    }

    /** The unit's second id: the character id of a player, 0 for all other units. */
    protected get secondId(): number {
        return 0;
    }

    protected showLife(): void {
        this.sendAround(packet(0x0977, 14).u32(this.id).u32(this.hp).u32(this.maxHp));
    }

    protected showWalk(goal: Cell, startsAt: number): void {
        this.sendToOthers(packet(0x0086, 16).u32(this.id).move(this.cell, goal).u32(startsAt));
    }

    private setOut(goal: Cell, startsAt: number): void {
        this.nextGoal = undefined;
        this.way = findWay(this.map, this.cell, goal);
        this.showWalk(this.way.at(-1) ?? this.cell, startsAt);
        this.step(startsAt);
    }

    private step(startsAt: number): void {
        const [next] = this.way;
        if (!next) return;
        const isDiagonal = next[0] !== this.cell[0] && next[1] !== this.cell[1];
        const endsAt = startsAt + Math.round(this.speed * (isDiagonal ? Math.SQRT2 : 1));
        this.stepStart = startsAt;
        this.cancelStep = this.world.after(endsAt - this.world.tick, () => {
            this.cell = this.way.shift()!;
            if (this.nextGoal) this.setOut(this.nextGoal, endsAt);
            else this.step(endsAt);
            this.world.stepped.emit(this);
        });
    }
}
