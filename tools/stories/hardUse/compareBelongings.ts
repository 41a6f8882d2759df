import { expect, vi } from 'vitest';
import { ObjectTypes } from '../../../src/entities/entityTypes';
import { loot } from '../../practice-server/subjects/battle/loot';
import { ITEM_TYPE, type Item } from '../../practice-server/world/items';
import { PATIENCE_MS, type Visitor } from '../helper/Visitor';

const OFTEN = { interval: 10, timeout: PATIENCE_MS };

/** Checks that server and client list the same items, with the same index, kind and count, and the same worn ones. */
export async function compareBelongings(visitor: Visitor, title: string): Promise<void> {
    const { player } = visitor;
    const { lying } = player.world.use(loot);
    const list = (items: readonly Item[]) => items.map(({ index, id, count }) => `${index}:${id}x${count}`).sort();
    const readServer = () => ({
        // Arrows stay in the inventory while they are worn.
        carried: list(player.inventory.items.filter(({ worn, type }) => !worn || type === ITEM_TYPE.AMMO)),
        worn: list(player.inventory.items.filter(({ worn }) => worn)),
        cart: list(player.cart.items),
        stored: list(player.account.storage.items),
        lying: [...lying.keys()].sort(),
        zeny: player.zeny,
        isFrozen: false,
    });
    const readClient = () =>
        visitor.read(
            ({ bag, cart, storage, EntityManager, Session }, size) => {
                const describe = (entries: typeof bag.carried.entries) =>
                    entries.map(({ index, ITID, count }) => `${index}:${ITID}x${count ?? 1}`).sort();
                const onGround: number[] = [];
                EntityManager.forEach((entity) => {
                    if (entity.objecttype === size.itemType && !entity.remove_tick) onGround.push(Number(entity.GID));
                });
                return {
                    carried: describe(bag.carried.entries),
                    worn: describe(Array.from({ length: size.indexes }, (_, i) => bag.worn.get(i) ?? []).flat()),
                    cart: describe(cart.items.entries),
                    stored: describe(storage.entries),
                    lying: onGround.sort(),
                    zeny: Session.zeny,
                    isFrozen: Session.FreezeUI,
                };
            },
            { indexes: player.inventory.capacity + 2, itemType: ObjectTypes.TYPE_ITEM },
        );
    // A request may still be on its way, so the check is repeated for a while.
    await vi.waitFor(async () => expect(await readClient(), title).toEqual(readServer()), OFTEN);
}
