import { type Cell, packet } from '../../PacketWriter';
import { subject } from '../../Subject';
import type { Player } from '../../world/Player';
import type { Unit } from '../../world/Unit';

const GROUND_UNIT_MS = 30_000;

interface GroundUnit {
    readonly id: number;
    readonly type: number;
    readonly map: string;
    readonly cell: Cell;
    readonly creator: Unit;
}

function describeGroundUnit({ id, type, cell, creator }: GroundUnit) {
    const w = packet(0x09ca, -1).u32(id, creator.id);
    return w.i16(cell[0], cell[1]).u32(type).u8(0, 1, 1); // no range, visible, level 1
}

const describeSpheres = (unit: Unit, count: number) => packet(0x01d0, 8).u32(unit.id).i16(count);

function describeHats(unit: Unit, isOn: boolean, hatIds: readonly number[]) {
    const w = packet(0x0a3b, -1).u32(unit.id).u8(Number(isOn));
    return w.i16(...hatIds);
}

/** Shows an effect on a unit to everybody on the map. If the effect is weather, a `number` of 0 ends it. */
function show(unit: Unit, effectId: number, number = 1): void {
    unit.sendAround(packet(0x0284, 14).u32(unit.id).i32(effectId, number));
}

/** Creates a chat command that takes one or two whole numbers, such as "@hat 5". */
const withNumbers = (run: (player: Player, ...numbers: number[]) => void) => (player: Player, words: string) => {
    if (/^\d{1,4}( \d{1,4})?$/.test(words.trim())) run(player, ...words.trim().split(' ').map(Number));
    else player.tell('This command wants a number.');
};

/** Shows ground units of skills, spirit spheres, hat effects and plain effects. They have no influence on the game. */
export const effects = subject((world) => {
    const groundUnits = new Set<GroundUnit>();
    const spheres = new Map<Unit, number>();
    const hats = new Map<Unit, Set<number>>();

    /** Lays a ground unit. Returns a function that removes it. */
    function layGroundUnit(creator: Unit, type: number, cell: Cell): () => void {
        const unit = { id: world.takeId(), type, map: creator.map, cell, creator };
        groundUnits.add(unit);
        world.sendToMap(unit.map, describeGroundUnit(unit));
        return () => {
            if (groundUnits.delete(unit)) world.sendToMap(unit.map, packet(0x0120, 6).u32(unit.id));
        };
    }

    function setSpheres(unit: Unit, count: number): void {
        spheres.set(unit, count);
        unit.sendAround(describeSpheres(unit, count));
    }

    function toggleHat(unit: Unit, hatId: number): void {
        const worn = hats.get(unit) ?? new Set();
        hats.set(unit, worn);
        if (!worn.delete(hatId)) worn.add(hatId);
        unit.sendAround(describeHats(unit, worn.has(hatId), [hatId]));
    }

    function showTo(unit: Unit, viewer: Player): void {
        const count = spheres.get(unit);
        const worn = hats.get(unit);
        if (count) viewer.send(describeSpheres(unit, count));
        if (worn?.size) viewer.send(describeHats(unit, true, [...worn]));
    }

    world.seen.on(showTo);
    world.ready.on((player) => {
        showTo(player, player);
        for (const unit of groundUnits) if (unit.map === player.map) player.send(describeGroundUnit(unit));
    });

    return {
        layGroundUnit,
        setSpheres,
        toggleHat,
        show,
        commands: {
            '@ground': withNumbers((player, type) => {
                world.after(GROUND_UNIT_MS, layGroundUnit(player, type, [player.cell[0] + 2, player.cell[1]]));
            }),
            '@spheres': withNumbers(setSpheres),
            '@hat': withNumbers(toggleHat),
            '@effect': withNumbers(show),
        },
    };
});
