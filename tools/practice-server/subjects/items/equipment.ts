/*
 * Changes what a player wears by setting the `worn` bits of inventory items, and keeps a second
 * set as membership in `registered`. Requests name items by inventory index. A request to wear
 * goes through `putOn` to `wear`, which first frees the needed places with `takeOff`; both end in
 * `showLook`, which updates `player.look` and informs the others. `swapSets` puts on the second
 * set and registers what it displaced, so an item is not worn and registered at once.
 */
import { packet } from '../../PacketWriter';
import { subject } from '../../Subject';
import { writeSingle } from '../../world/itemLists';
import { ITEM_TYPE, type Item } from '../../world/items';
import type { Player } from '../../world/Player';

/** The places where worn items are visible: bit, field in `look`, and number in the packet for a changed look. */
const SHOWN_PLACES = [
    [0x2, 'weapon', 2],
    [0x20, 'shield', 2],
    [0x1, 'lowerHead', 3],
    [0x100, 'upperHead', 4],
    [0x200, 'middleHead', 5],
    [0x4, 'robe', 12],
] as const;
const HANDS = 2;
const RESULT = { DONE: 0, REFUSED: 1 } as const;
/** The settings "show equipment" and "hide costume". */
const SETTINGS = [0, 5];

const canWear = (item: Item | undefined): item is Item =>
    item !== undefined && item.location !== 0 && item.type !== ITEM_TYPE.CARD && item.isIdentified && !item.isDamaged;

/** Shows a changed look to the other players. The wearer's own client learns it from the answer. */
function showLook(player: Player, places: number, view: number): void {
    const { look } = player;
    for (const [bit, field, kind] of SHOWN_PLACES) {
        if (!(places & bit)) continue;
        // A weapon bit empties the shield field. An item with places 0x22 thus gives weapon = view
        // and shield = 0, while 0x20 alone sets the shield to view.
        look[field] = field === 'shield' && places & 0x2 ? 0 : view;
        // Both hands share kind 2, and that packet carries weapon and shield together, so changing
        // one must repeat the other.
        const [first, second] = kind === HANDS ? [look.weapon, look.shield] : [view, 0];
        player.sendToOthers(packet(0x01d7, 15).u32(player.id).u8(kind).u32(first).u32(second));
    }
}

/**
 * For an empty index or an item that isn't worn, `places` is 0: the answer is a refusal and
 * `showLook` finds no bit to send.
 */
function takeOff(player: Player, index: number): void {
    const item = player.inventory.at(index);
    const places = item?.worn ?? 0;
    if (item) item.worn = 0;
    player.send(
        packet(0x099a, 9)
            .u16(index)
            .u32(places)
            .u8(places ? RESULT.DONE : RESULT.REFUSED),
    );
    showLook(player, places, 0);
}

function wear(player: Player, item: Item): void {
    // Everything that shares a place with the item goes first: location 0x22 takes off both a 0x2
    // and a 0x20 item. An item that is already worn overlaps itself and is taken off too.
    for (const other of player.inventory.items) if (other.worn & item.location) takeOff(player, other.index);
    item.worn = item.location;
    if (item.type === ITEM_TYPE.AMMO) player.send(packet(0x013c, 4).u16(item.index));
    else player.send(packet(0x0999, 11).u16(item.index).u32(item.worn).u16(item.look).u8(RESULT.DONE));
    showLook(player, item.worn, item.look);
}

const describeSwitch = (id: number, { index, location }: Item) =>
    packet(id, 10).u16(index).u32(location).u16(RESULT.DONE);

/** Shows a player what another one wears. */
function showWorn(viewer: Player, wearer: Player | undefined): void {
    if (!wearer) return;
    const { name, job, look, sex, inventory } = wearer;
    const w = packet(0x0b37, -1).text(name, 24).u16(job, look.hair, look.lowerHead, look.upperHead, look.middleHead);
    w.u16(look.robe, look.hairColour, look.clothesColour, look.body).u8(sex);
    const worn = inventory.items.filter((item) => item.worn && item.type !== ITEM_TYPE.AMMO);
    viewer.send(w.list(worn, writeSingle));
}

/** Putting equipment on and taking it off, showing it to others, and the second set. */
export const equipment = subject((world) => {
    const registered = new WeakSet<Item>();
    const listSecondSet = ({ inventory }: Player) => inventory.items.filter((item) => registered.has(item));

    function unregister(player: Player, item: Item | undefined): void {
        // `delete` is true just for a member, so calling this for an unregistered item sends
        // nothing.
        if (item && registered.delete(item)) player.send(describeSwitch(0x0a9a, item));
    }

    function register(player: Player, item: Item | undefined): void {
        if (!canWear(item) || item.worn) return;
        for (const other of listSecondSet(player)) if (other.location & item.location) unregister(player, other);
        registered.add(item);
        player.send(describeSwitch(0x0a98, item));
    }

    function putOn(player: Player, index: number): void {
        const item = player.inventory.at(index);
        if (!canWear(item)) {
            player.send(packet(0x0999, 11).u16(index).zeros(6).u8(RESULT.REFUSED));
            return;
        }
        unregister(player, item);
        wear(player, item);
    }

    function swapSets(player: Player): void {
        // The list is a copy made by `filter`. Registering a displaced 0x22 item can drop a shield
        // from the second set, yet the loop still reaches the shield and puts it on.
        for (const item of listSecondSet(player)) {
            // Must be collected before `putOn`, which clears `worn` on these items. `register`
            // comes after it because it ignores worn items.
            const displaced = player.inventory.items.filter(({ worn }) => worn & item.location);
            putOn(player, item.index);
            for (const other of displaced) register(player, other);
        }
        player.send(packet(0x0a9d, 4).u16(RESULT.DONE));
    }

    function confirmSetting(player: Player, setting: number, value: number): void {
        if (SETTINGS.includes(setting)) player.send(packet(0x02d9, 10).u32(setting).u32(value));
    }

    world.ready.on((player) => {
        const arrows = player.inventory.items.find(({ type, worn }) => type === ITEM_TYPE.AMMO && worn);
        if (arrows) player.send(packet(0x013c, 4).u16(arrows.index));
        player.send(packet(0x0a9b, -1).list(listSecondSet(player), (w, item) => w.u16(item.index).u32(item.location)));
    });

    return {
        /** Takes an item out of the second set. Must be called before the item leaves the inventory. */
        unregister,
        requests: [
            [0x0998, 8, (player, r) => putOn(player, r.u16())],
            [0x00ab, 4, (player, r) => takeOff(player, r.u16())],
            [0x0a97, 8, (player, r) => register(player, player.inventory.at(r.u16()))],
            [0x0a99, 4, (player, r) => unregister(player, player.inventory.at(r.u16()))],
            [0x0a9c, 2, swapSets],
            [0x02d8, 10, (player, r) => confirmSetting(player, r.u32(), r.u32())],
            [0x02d6, 6, (player, r) => showWorn(player, world.findPlayer(r.u32()))],
        ],
    };
});
