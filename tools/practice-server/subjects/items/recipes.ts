/*
 * Handles three tools that turn items into others. Using a tool opens its window through
 * `OPENERS`; the window's own request then names the tool id and the inventory indexes. `reform`,
 * `synthesise` and `upgrade` compare the tool with their constant, pay through `useUp`, give the
 * result and answer with 0 for success or 1 for failure.
 */
import { packet } from '../../PacketWriter';
import type { RequestReader } from '../../RequestReader';
import { subject } from '../../Subject';
import type { Player } from '../../world/Player';

const WHETSTONE = 23_101;
const BERRY_PRESS = 23_102;
const POLISHING_KIT = 23_103;
/** The packet that opens a tool's window. */
const OPENERS: Readonly<Record<number, number>> = {
    [WHETSTONE]: 0x0b8f,
    [BERRY_PRESS]: 0x0a4e,
    [POLISHING_KIT]: 0x0ab4,
};
const [BERRY_DRAUGHT, APPLE, THISTLE_DOWN, BREAD_KNIFE, CARVING_KNIFE] = [501, 512, 909, 1201, 1204];

type Share = readonly [index: number | undefined, count: number];

/** Uses up the tool and all these items, or nothing if one of them is missing. */
function useUp(player: Player, toolId: number, shares: readonly Share[]): boolean {
    // The tool is one more share, so it is checked with the others before anything is taken.
    const all: Share[] = [[player.inventory.find(toolId)?.index, 1], ...shares];
    // The -1 makes an absent item fail even for a count of 0.
    if (all.some(([index = 0, count]) => (player.inventory.at(index)?.count ?? -1) < count)) return false;
    for (const [index = 0, count] of all) player.take(index, count);
    return true;
}

function openWindow(player: Player, index: number): void {
    const id = player.inventory.at(index)?.id ?? 0;
    // Other items get no answer here; the inventory subject lists request 0x0439 too.
    if (id in OPENERS) player.send(packet(OPENERS[id], 6).u32(id));
}

function reform(player: Player, toolId: number, index: number): void {
    const { inventory } = player;
    const knife = inventory.at(index);
    const shares: Share[] = [
        [index, 1],
        [inventory.find(THISTLE_DOWN)?.index, 2],
        [inventory.find(APPLE)?.index, 1],
    ];
    // `useUp` stands last so that a wrong tool or knife costs nothing.
    const isPaid = toolId === WHETSTONE && knife?.id === BREAD_KNIFE && useUp(player, toolId, shares);
    // `knife` was looked up before payment, so its values are still at hand: a bread knife of
    // refine 4 becomes a carving knife of refine 5 with the same grade and options.
    const result =
        isPaid &&
        player.give(CARVING_KNIFE, 1, { refine: knife.refine + 1, grade: knife.grade, options: knife.options });
    player.send(
        packet(0x0b92, 5)
            .u16(result ? result.index : index)
            .u8(Number(!result)),
    );
}

function synthesise(player: Player, r: RequestReader): void {
    const toolId = r.u32();
    const isPaid =
        toolId === BERRY_PRESS &&
        useUp(
            player,
            toolId,
            r.list((): Share => [r.u16(), r.u16()]),
        );
    if (isPaid) player.give(BERRY_DRAUGHT, 3);
    player.send(packet(0x0a50, 4).u16(Number(!isPaid)));
}

function upgrade(player: Player, toolId: number, index: number): void {
    const item = player.inventory.at(index);
    const isPaid = toolId === POLISHING_KIT && item && useUp(player, toolId, [[index, 1]]);
    // The item is taken and given again rather than changed in place; the spread passes on its
    // other fields.
    if (isPaid) player.give(item.id, 1, { ...item, refine: item.refine + 1 });
    player.send(packet(0x0ab7, 4).u16(Number(!isPaid)));
}

/** The sample game's reform, synthesis and upgrade, each begun by using its tool. */
export const recipes = subject(() => ({
    requests: [
        [0x0439, 8, (player, r) => openWindow(player, r.u16())],
        [0x0b91, 8, (player, r) => reform(player, r.u32(), r.u16())],
        [0x0a4f, -1, synthesise],
        [0x0ab6, 8, (player, r) => upgrade(player, r.u32(), r.u16())],
        // The client reports when it closes one of the three windows. The server has nothing to do then.
        [0x0b90, 2, () => {}],
        [0x0a70, 2, () => {}],
        [0x0ab5, 2, () => {}],
    ],
}));
