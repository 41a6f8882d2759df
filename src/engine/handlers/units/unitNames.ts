import { hasFeature } from '../../../core/state/features';
import { Session } from '../../../core/state/Session';
import { spans } from '../../../core/state/spans';
import { getTitleString } from '../../../db/lookups/contents';
import { loadClanEmblem, loadGroupEmblem, loadMobEmblem } from '../../../db/lookups/emblems';
import { showTappedName, wasJustTapped } from '../../../entities/control/showTappedName';
import type { Entity } from '../../../entities/Entity';
import { EntityManager } from '../../../entities/EntityManager';
import type { EntityId } from '../../../entities/entityTypes';
import { getPlayer } from '../../../entities/getPlayer';
import { Equipment } from '../../../windows/items/Equipment/Equipment';
import { GuildEngine } from '../social/GuildEngine';

interface NameAnswer {
    readonly AID: number;
    readonly CName: string;
    /** Names of the party, the guild and the position in the guild. */
    readonly PName?: string;
    readonly GName?: string;
    readonly RName?: string;
    readonly TitleID?: number;
    /** Id of the unit's group, not of the unit. */
    readonly GID?: number;
}

/** The clans of units that are not in view yet, by their ids. */
export const pendingClanEmblems = new Map<EntityId, number>();
spans.stay.onEnd(() => pendingClanEmblems.clear());

/**
 * The clan whose emblem was requested last for each unit. The unit may have left the clan before the picture arrives.
 */
const shownClans = new WeakMap<Entity, number>();

export function showClanEmblem(unit: Entity, clanId: number): void {
    shownClans.set(unit, clanId);
    loadClanEmblem(clanId, (image) => {
        if (shownClans.get(unit) !== clanId) return;
        unit.clanId = clanId;
        unit.setEntityGuildEmblem(image);
    });
}

/** Removes a clan's emblem, or that of any clan when none is named. The unit may have joined another one meanwhile. */
export function leaveClan(unit: Entity, clanId = shownClans.get(unit)): void {
    if (shownClans.get(unit) !== clanId || !shownClans.delete(unit)) return;
    unit.clanId = 0;
    showEmblem(unit);
}

/** Shows the guild emblem of a unit. During a siege, other guilds' emblems are always visible. */
export function showGuildEmblem(unit: Entity): void {
    const { GUID } = unit;
    GuildEngine.requestGuildEmblem(GUID, unit.GEmblemVer, (image, sheet) => {
        if (unit.GUID !== GUID) return;
        unit.setEntityGuildEmblem(image, sheet);
        if (Session.mapState.isSiege && GUID !== getPlayer()?.GUID) unit.emblem.display = true;
    });
}

/** Shows a unit's emblem. A guild's emblem has priority over others. */
function showEmblem(unit: Entity, groupId = 0): void {
    const show = (image: CanvasImageSource) => unit.setEntityGuildEmblem(image);
    if (unit.GUID) showGuildEmblem(unit);
    else if (groupId) loadGroupEmblem(groupId, show);
    else if (unit.mobtype) loadMobEmblem(unit.mobtype, show);
    else if (unit.clanId) showClanEmblem(unit, unit.clanId);
    else unit.setEntityGuildEmblem(null);
}

/** Sets a unit's name. A later name doesn't replace the first one, but is shown instead. */
export function onEntityName({ AID, CName, PName = '', GName = '', RName = '', TitleID = 0, GID }: NameAnswer): void {
    const unit = EntityManager.get(AID);
    if (!unit) return;
    const { display } = unit;
    display[display.name ? 'fakename' : 'name'] = CName;
    display.title_name = hasFeature('titles') && TitleID > 0 ? getTitleString(TitleID) : '';
    display.party_name = PName;
    display.guild_name = GName;
    display.guild_rank = RName;
    display.load = display.TYPE.COMPLETE;
    showEmblem(unit, GID);
    display.refresh(unit);
    const isWanted = [EntityManager.getOverEntity(), EntityManager.getFocusEntity()].includes(unit);
    if (isWanted) display.add();
    else if (wasJustTapped(unit)) showTappedName(unit);
}

export function onTitleChange({ result, title_id }: { readonly result: number; readonly title_id: number }): void {
    if (result === 0) Equipment.setTitle(title_id);
}
