/*
 * Gives a player a pet that walks along, from catching a monster and hatching the egg to feeding,
 * renaming and evolving. A pet is either an egg in the inventory or a summoned unit: `hatch` takes
 * the egg and calls `summon`, and the return command dismisses the unit and gives the egg back.
 * `following` links each owner to the pet's record, which handlers wrapped in `forPet` receive. An
 * egg keeps only its kind, so the name, fullness and intimacy start anew with each summoning.
 */
import { packet } from '../../PacketWriter';
import type { RequestReader } from '../../RequestReader';
import { subject } from '../../Subject';
import { Following, walkToOwner } from '../../world/Following';
import { ITEM_TYPE } from '../../world/items';
import { Player } from '../../world/Player';
import { UNIT_TYPE, Unit, VANISH } from '../../world/Unit';
import { describeName } from '../presence/names';

const APPLE = 512;
const THISTLEBACK_EGG = 9001;
const FEEDING_SETTING = 2;
const STATE = { OWN: 0, INTIMACY: 1, FULLNESS: 2, ACCESSORY: 3, PERFORMANCE: 4 } as const;
const EVOLUTION = { WRONG_KIND: 2, NO_MATERIALS: 3, NOT_CLOSE: 5, DONE: 6 } as const;
/**
 * The upper end of intimacy, and what `evolve` demands.
 */
const DEVOTED = 1000;

/** The kinds of pets by their eggs. A kind with a cost is one that a thistleback can evolve into. */
const KINDS: Readonly<Record<number, { name: string; job: number; cost?: readonly [id: number, count: number] }>> = {
    9001: { name: 'Thistleback', job: 1002 },
    9002: { name: 'Sunback', job: 1003, cost: [909, 3] },
    9003: { name: 'Emberback', job: 1004, cost: [501, 2] },
};

interface Pet {
    readonly unit: Unit;
    readonly egg: number;
    isRenamed: boolean;
    fullness: number;
    intimacy: number;
}

const describeState = ({ unit }: Pet, state: number, value = 0) => packet(0x01a4, 11).u8(state).u32(unit.id).u32(value);

function describePet({ unit, egg, isRenamed, fullness, intimacy }: Pet) {
    const w = packet(0x01a2, 37).text(unit.name, 24).u8(Number(isRenamed));
    // The egg must be a key of `KINDS`, here as in `summon`; `hatch` and `evolve` make sure of it
    // beforehand.
    return w.u16(unit.level, fullness, intimacy, 0, KINDS[egg].job); // no accessory
}

/** Feeds a pet. One apple is enough for full intimacy. */
function feed(owner: Player, pet: Pet): void {
    const isFed = owner.takeById(APPLE);
    if (isFed) {
        // Fullness rises by 30 up to 100, so a new pet goes from 40 to 70 and 100.
        Object.assign(pet, { fullness: Math.min(pet.fullness + 30, 100), intimacy: DEVOTED });
        owner.send(describeState(pet, STATE.FULLNESS, pet.fullness), describeState(pet, STATE.INTIMACY, pet.intimacy));
    }
    owner.send(packet(0x01a3, 7).u8(Number(isFed)).u32(APPLE));
}

function rename(owner: Player, pet: Pet, name: string): void {
    // Works once for each summoned pet; an empty name is ignored.
    if (name && !pet.isRenamed) {
        pet.unit.name = name;
        pet.isRenamed = true;
        // Goes to the others only, since the owner gets the whole description below in any case.
        pet.unit.sendToOthers(describeName(pet.unit));
    }
    owner.send(describePet(pet));
}

function offerEggs(player: Player): void {
    const eggs = player.inventory.items.filter(({ type }) => type === ITEM_TYPE.PET_EGG);
    // The client gets inventory indexes, and `hatch` expects one of them back.
    if (eggs.length === 0) player.tell('You have no egg. Say @tame and choose a thistleback.');
    else player.send(packet(0x01a6, -1).list(eggs, (w, { index }) => w.u16(index)));
}

/** "@tame" catches a thistleback, which never fails, and "@hatch" hatches an egg. Pets eat apples. */
export const pets = subject((world) => {
    const following = new Following<Pet>(world, [-2, -2], (owner, pet) =>
        owner.send(describeState(pet, STATE.OWN), describePet(pet)),
    );

    // Builds a new pet and takes no egg or material, so whoever calls it has to do that first.
    function summon(owner: Player, egg = THISTLEBACK_EGG): Pet {
        const { name, job } = KINDS[egg];
        const unit = new Unit(world, world.takeId()).configure({ name, job, type: UNIT_TYPE.PET, level: 3 });
        return following.join(owner, { unit, egg, isRenamed: false, fullness: 40, intimacy: 250 });
    }

    function capture(player: Player, id: number): void {
        const monster = world.units.get(id);
        // The id comes from the client, so it must belong to a monster on the player's own map.
        // Distance plays no part.
        const isCaught = monster?.type === UNIT_TYPE.MONSTER && monster.map === player.map;
        player.send(packet(0x01a0, 3).u8(Number(isCaught)));
        if (!isCaught) return;
        world.remove(monster, VANISH.EXIT);
        // The egg is a thistleback's, whichever monster was caught.
        player.give(THISTLEBACK_EGG);
    }

    function hatch(player: Player, index: number): void {
        const egg = player.inventory.at(index);
        // An owner with a pet is turned away before the egg is touched. `take` stands last in the
        // chain below, so an item that is no known egg isn't used up.
        if (following.of(player)) player.tell('One pet at a time.');
        else if (egg && KINDS[egg.id] && player.take(index)) summon(player, egg.id);
    }

    function obey(owner: Player, pet: Pet, command: number): void {
        const returnToEgg = () => {
            following.dismiss(owner);
            owner.give(pet.egg);
        };
        // The position in this list is the command's number, from 0 for the description to 4 for
        // the accessory, so the order must not change.
        const byCommand = [
            () => owner.send(describePet(pet)),
            () => feed(owner, pet),
            () => owner.sendAround(describeState(pet, STATE.PERFORMANCE, 1)),
            returnToEgg,
            () => owner.sendAround(describeState(pet, STATE.ACCESSORY)),
        ];
        // A number beyond the list finds no entry and is ignored.
        byCommand[command]?.();
    }

    function evolve(owner: Player, pet: Pet, egg: number): number {
        const cost = KINDS[egg]?.cost;
        // Refuses unknown eggs, the thistleback's own, which has no cost, and pets that have
        // evolved already.
        if (!cost || pet.egg !== THISTLEBACK_EGG) return EVOLUTION.WRONG_KIND;
        if (pet.intimacy < DEVOTED) return EVOLUTION.NOT_CLOSE;
        // Comes after the other checks because it takes the materials: a pet that isn't close
        // enough costs its owner nothing. Egg 9002, for example, takes 3 of item 909.
        if (!owner.takeById(...cost)) return EVOLUTION.NO_MATERIALS;
        // The evolved pet is a new record. It has its kind's name, may be renamed again and starts
        // at an intimacy of 250.
        summon(owner, egg);
        return EVOLUTION.DONE;
    }

    function confirmSetting(player: Player, setting: number, value: number): void {
        // Answers for the pets' setting alone, as the fighters subject registers this request code
        // too.
        if (setting === FEEDING_SETTING) player.send(packet(0x02d9, 10).u32(setting, value));
    }

    const follow = following.ifOwner((owner, { unit }) => walkToOwner(unit, owner));
    // Steps of all kinds of units arrive here, but only a player's step makes a pet follow.
    world.stepped.on((unit) => unit instanceof Player && follow(unit));

    // Adds nothing at run time; it gives the handlers in the list below their parameter types.
    const forPet = (answer: (owner: Player, pet: Pet, r: RequestReader) => void) => following.ifOwner(answer);
    // The outcome of an evolution goes to the owner alone, while a performance is shown to those
    // around as well.
    return {
        summon,
        following,
        requests: [
            [0x019f, 6, (player, r) => capture(player, r.u32())],
            [0x01a7, 4, (player, r) => hatch(player, r.u16())],
            [0x01a1, 3, forPet((owner, pet, r) => obey(owner, pet, r.u8()))],
            [0x01a5, 26, forPet((owner, pet, r) => rename(owner, pet, r.text(24)))],
            [0x01a9, 6, forPet((owner, { unit }, r) => owner.sendAround(packet(0x01aa, 10).u32(unit.id, r.u32())))],
            [0x09fb, -1, forPet((owner, pet, r) => owner.send(packet(0x09fc, 6).u32(evolve(owner, pet, r.u32()))))],
            [0x02d8, 10, (player, r) => confirmSetting(player, r.u32(), r.u32())],
        ],
        commands: { '@tame': (player) => player.send(packet(0x019e, 2)), '@hatch': offerEggs },
    };
});
