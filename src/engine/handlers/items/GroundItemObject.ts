import { fillPlaceholders } from '../../../core/text/formatText';
import { getItemInfo, getItemPath } from '../../../db/lookups/items/itemInfo';
import { getMessage } from '../../../db/lookups/messages';
import { EffectManager } from '../../../effects/EffectManager';
import { Entity } from '../../../entities/Entity';
import { EntityManager } from '../../../entities/EntityManager';
import { WalkGrid } from '../../../renderer/map/grid/WalkGrid';

const NAME_MESSAGE = 183;
const SHADOW_SIZE = 0.25;
const FALL_MS_PER_UNIT = 40;

/** The items that lie on the map. */
export const GroundItemObject = {
    /** Puts an item at a place, from where it falls to the ground. An id that is there already is replaced. */
    add(
        id: number,
        itemId: number,
        isIdentified: boolean | number,
        count: number,
        x: number,
        y: number,
        z: number,
        dropEffectMode = 0,
        showsDropEffect: boolean | number = false,
    ): void {
        GroundItemObject.remove(id);
        const entity = new Entity();
        const { position, display, files } = entity;
        entity.GID = id;
        entity.objecttype = Entity.TYPE_ITEM;
        [position[0], position[1], position[2]] = [x, y, z];

        const info = getItemInfo(itemId);
        const name = isIdentified ? info.identifiedDisplayName : info.unidentifiedDisplayName;
        display.load = display.TYPE.COMPLETE;
        display.name = fillPlaceholders(getMessage(NAME_MESSAGE), name, count);
        display.update(display.STYLE.ITEM);

        const path = getItemPath(itemId, isIdentified);
        files.body.spr = `${path}.spr`;
        files.body.act = `${path}.act`;
        files.shadow.size = SHADOW_SIZE;

        entity.animations.add((elapsedMs) => {
            const ground = WalkGrid.getCellHeight(position[0], position[1]);
            const height = z - elapsedMs / FALL_MS_PER_UNIT;
            position[2] = Math.max(ground, height);
            return height <= ground;
        });
        EntityManager.add(entity);
        if (showsDropEffect) entity.dropEffect.load(EffectManager, dropEffectMode);
    },

    remove(id: number): void {
        EntityManager.get(id)?.dropEffect.remove(EffectManager);
        EntityManager.remove(id);
    },
};
