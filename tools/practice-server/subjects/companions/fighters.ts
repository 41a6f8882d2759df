/*
 * Gives players two kinds of fighting companions, a homunculus and a hired mercenary, and carries
 * out the client's orders for them. Each kind has its own `Following`, which links an owner to a
 * record with the unit and its extra figures. Orders to walk, attack or return name a unit by id
 * and pass through `steer`, which checks whose it is. Feeding and renaming work on the owner's
 * homunculus directly. A companion leaves on dismissal or death, and a mercenary also when the
 * contract runs out.
 */
import { type PacketWriter, packet } from '../../PacketWriter';
import type { RequestReader } from '../../RequestReader';
import { subject } from '../../Subject';
import { Following, walkToOwner } from '../../world/Following';
import { distance } from '../../world/maps';
import type { Player } from '../../world/Player';
import { UNIT_TYPE, Unit, type UnitSettings } from '../../world/Unit';
import { strike } from '../battle/fighting';
import { describeName } from '../presence/names';

const APPLE = 512;
const FEEDING_SETTING = 3;
const STATE = { OWN: 0, INTIMACY: 1, FULLNESS: 2 } as const;
const COMMAND = { FEED: 1, DISMISS: 2 } as const;
/** Tells the client that the homunculus was renamed. The client allows renaming only for values up to 4. */
const RENAMED = 5;
const REACH = 1;
const BLOW_MS = 900;
const SP = 40;
const CONTRACT_SECONDS = 1800;

const MOSSLING = { name: 'Mossling', type: UNIT_TYPE.HOMUNCULUS, job: 6001, level: 5, maxHp: 150, attack: 14 };
const HIRED_HAND = { name: 'Bram', type: UNIT_TYPE.MERCENARY, job: 6027, level: 10, maxHp: 320, attack: 20 };

interface Homunculus {
    readonly unit: Unit;
    isRenamed: boolean;
    fullness: number;
    intimacy: number;
}

interface Mercenary {
    readonly unit: Unit;
    /** End of the contract in seconds since 1970. */
    readonly contractEnd: number;
}

/** Attack, magic attack, hit, critical, defence, magic defence, flee and the time of a blow. */
const writeStrength = (w: PacketWriter, { attack }: Unit) => w.u16(attack, 8, 32, 4, 12, 6, 25, 500);

/**
 * The value is left at 0 for OWN, which only says which unit is meant.
 */
const describeState = ({ unit }: Homunculus, state: number, value = 0) =>
    packet(0x0230, 12).u8(0, state).u32(unit.id, value);

function describeHomunculus({ unit, isRenamed, fullness, intimacy }: Homunculus) {
    const w = packet(0x0ba4, 85).text(unit.name, 24);
    writeStrength(w.u8(isRenamed ? RENAMED : 0).u16(unit.level, fullness, intimacy), unit);
    return w.u32(unit.hp, unit.maxHp, SP, SP).u64(120).u64(400).u16(0, REACH); // experience, and no skill points
}

function describeMercenary({ unit, contractEnd }: Mercenary) {
    const w = writeStrength(packet(0x029b, 80).u32(unit.id), unit).text(unit.name, 24);
    w.u16(unit.level).u32(unit.hp, unit.maxHp, SP, SP, contractEnd);
    return w.u16(10).u32(1, 12).u16(REACH); // faith, contracts and kills
}

/**
 * Without an apple the figures stay as they are, and only the closing answer is sent, with a 0.
 */
function feed(owner: Player, homunculus: Homunculus): void {
    const isFed = owner.takeById(APPLE);
    if (isFed) {
        // From the starting values, fullness goes 20, 50, 80, 100 and intimacy 210, 410, 610, 810,
        // 1000, so the last step of each is cut at the limit.
        homunculus.fullness = Math.min(homunculus.fullness + 30, 100);
        homunculus.intimacy = Math.min(homunculus.intimacy + 200, 1000);
        owner.send(describeState(homunculus, STATE.FULLNESS, homunculus.fullness));
        owner.send(describeState(homunculus, STATE.INTIMACY, homunculus.intimacy));
    }
    owner.send(packet(0x022f, 7).u8(Number(isFed)).u32(APPLE));
}

function rename(owner: Player, homunculus: Homunculus, name: string): void {
    // A homunculus can be renamed once. An empty name or a second attempt changes nothing, yet the
    // description below is sent anyway, so the client shows the name that holds here.
    if (name && !homunculus.isRenamed) {
        homunculus.unit.name = name;
        homunculus.isRenamed = true;
        owner.sendAround(describeName(homunculus.unit));
    }
    owner.send(describeHomunculus(homunculus));
}

/** "@homunculus" and "@mercenary" give the player a companion. The client's scripts steer it, not the server. */
export const fighters = subject((world) => {
    // The state goes first because it carries the unit's id, which the description of a homunculus
    // lacks.
    const homunculi = new Following<Homunculus>(world, [2, 0], (owner, homunculus) =>
        owner.send(describeState(homunculus, STATE.OWN), describeHomunculus(homunculus)),
    );
    const mercenaries = new Following<Mercenary>(world, [0, -2], (owner, hired) =>
        owner.send(describeMercenary(hired)),
    );
    // Keyed weakly by unit, so entries needn't be removed when a companion goes.
    const lastBlowAt = new WeakMap<Unit, number>();
    const createUnit = (settings: UnitSettings) => new Unit(world, world.takeId()).configure(settings);

    const callHomunculus = (owner: Player) =>
        homunculi.join(owner, { unit: createUnit(MOSSLING), isRenamed: false, fullness: 20, intimacy: 210 });

    function hireMercenary(owner: Player): Mercenary {
        const hired = { unit: createUnit(HIRED_HAND), contractEnd: Math.floor(Date.now() / 1000) + CONTRACT_SECONDS };
        // Compares the record and not just the owner, as another mercenary may have been hired
        // since. If the first is dismissed after 600 seconds and a second hired at 700, the timer
        // at 1800 finds a different record and leaves it alone.
        world.after(CONTRACT_SECONDS * 1000, () => mercenaries.of(owner) === hired && mercenaries.dismiss(owner));
        return mercenaries.join(owner, hired);
    }

    /** Handles a request that begins with the id of one of the player's fighters. */
    const steer = (act: (unit: Unit, r: RequestReader, owner: Player) => void) => (owner: Player, r: RequestReader) => {
        // Reads the id first, so `act` goes on with the rest of the request. Units that are
        // neither of the sender's two companions are ignored, which keeps players from steering
        // those of others.
        const unit = world.units.get(r.u32());
        if (unit && [homunculi, mercenaries].some((kind) => kind.of(owner)?.unit === unit)) act(unit, r, owner);
    };

    // Makes one blow for each request that passes the checks; the others are dropped without an
    // answer.
    function attack(unit: Unit, targetId: number): void {
        const target = world.units.get(targetId);
        if (target?.type !== UNIT_TYPE.MONSTER || target.map !== unit.map) return;
        // One cell more than the reach is allowed, since the client sees a walker farther on than the server does.
        if (distance(unit.cell, target.cell) > REACH + 1) return;
        // A unit that has not struck yet counts as ready because of the -Infinity. After a blow at
        // tick 5000, a request at 5800 is dropped and one at 5900 goes through.
        if (world.tick < (lastBlowAt.get(unit) ?? -Infinity) + BLOW_MS) return;
        // Noted only after all checks, so an attempt out of reach costs no waiting time.
        lastBlowAt.set(unit, world.tick);
        unit.halt();
        strike(unit, target);
    }

    const care = homunculi.ifOwner((owner, homunculus, r: RequestReader) => {
        // The command follows two bytes that aren't used. Numbers other than the two known ones do
        // nothing.
        const command = r.skip(2).u8();
        if (command === COMMAND.FEED) feed(owner, homunculus);
        else if (command === COMMAND.DISMISS) homunculi.dismiss(owner);
    });

    function confirmSetting(player: Player, setting: number, value: number): void {
        // Sends the value back without storing it. Pets register the same request code, so each
        // subject answers only for its own setting.
        if (setting === FEEDING_SETTING) player.send(packet(0x02d9, 10).u32(setting, value));
    }

    world.died.on((unit) => {
        // A unit holds no link to its owner here, so the players are searched for the one it
        // follows.
        for (const owner of world.players) {
            for (const kind of [homunculi, mercenaries]) if (kind.of(owner)?.unit === unit) kind.dismiss(owner);
        }
    });

    // The dismiss command has the same number for both kinds but arrives in separate requests, so
    // each reaches its own `Following`.
    return {
        callHomunculus,
        hireMercenary,
        requests: [
            [0x0232, 9, steer((unit, r) => unit.walkTo(r.position()))],
            [0x0233, 11, steer((unit, r) => attack(unit, r.u32()))],
            [0x0234, 6, steer((unit, _, owner) => walkToOwner(unit, owner))],
            [0x022d, 5, care],
            [0x0231, 26, homunculi.ifOwner((owner, own, r: RequestReader) => rename(owner, own, r.text(24)))],
            [0x029f, 3, (owner, r) => r.u8() === COMMAND.DISMISS && mercenaries.dismiss(owner)],
            [0x02d8, 10, (player, r) => confirmSetting(player, r.u32(), r.u32())],
        ],
        commands: { '@homunculus': callHomunculus, '@mercenary': hireMercenary },
    };
});
