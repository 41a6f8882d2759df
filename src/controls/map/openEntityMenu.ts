import { Session } from '../../core/state/Session';
import { DBManager } from '../../db/DBManager';
import type { Entity } from '../../entities/Entity';
import { EntityLinks } from '../../entities/EntityLinks';
import { ObjectTypes } from '../../entities/entityTypes';
import { getPlayer } from '../../entities/getPlayer';
import { ContextMenu } from '../../ui/boxes/ContextMenu/ContextMenu';
import type { GUIComponent } from '../../ui/window/GUIComponent';
import { UIManager } from '../../ui/window/UIManager';

type Commands<Name extends string> = GUIComponent & Readonly<Record<Name, () => void>>;
type PetWindow = Commands<'showDetails' | 'reqPetFeed' | 'reqPetAction' | 'reqUnEquipPet' | 'reqBackToEgg'>;
type HomunculusWindow = Commands<'reqHomunFeed' | 'toggleAggressive'>;
type MercenaryWindow = Commands<'toggleAggressive'>;
type EquipmentWindow = GUIComponent & { onCheckPlayerEquipment(AID: Entity['GID']): void };
type TradeWindow = GUIComponent & { reqExchange(AID: Entity['GID'], name: string): void };

const MAY_INVITE = 1;

function openMenu(): void {
    ContextMenu.remove();
    ContextMenu.append();
}

function fillPetMenu(): void {
    const getWindow = () => UIManager.getComponent<PetWindow>('PetInformations');
    ContextMenu.addElement(DBManager.getMessage(596), () => getWindow().showDetails());
    ContextMenu.addElement(DBManager.getMessage(592), () => getWindow().reqPetFeed());
    ContextMenu.addElement(DBManager.getMessage(593), () => getWindow().reqPetAction());
    ContextMenu.addElement(DBManager.getMessage(595), () => getWindow().reqUnEquipPet());
    ContextMenu.addElement(DBManager.getMessage(594), () => getWindow().reqBackToEgg());
}

/** The companion's window keeps "0" under `key` while the companion stands by. */
function getAssistLabel(key: string): string {
    return localStorage.getItem(key) === '0' ? 'Assist' : 'Stand By';
}

function fillHomunculusMenu(): void {
    const getWindow = () => UIManager.getComponent<HomunculusWindow>('HomunInformations');
    ContextMenu.addElement('View Status', () => getWindow().ui?.toggle());
    ContextMenu.addElement('Feed', () => getWindow().reqHomunFeed());
    ContextMenu.addElement(getAssistLabel('HOM_AGGRESSIVE'), () => getWindow().toggleAggressive());
}

function fillMercenaryMenu(): void {
    const getWindow = () => UIManager.getComponent<MercenaryWindow>('MercenaryInformations');
    ContextMenu.addElement('View Status', () => getWindow().ui?.toggle());
    ContextMenu.addElement(getAssistLabel('MER_AGGRESSIVE'), () => getWindow().toggleAggressive());
}

/** `getPlayerMessage` has the other player's name filled in. */
function addGuildEntries({ GID, GUID }: Entity, getPlayerMessage: (id: number) => string): void {
    if (!Session.hasGuild) return;
    const guildEngine = () => EntityLinks.guildEngine;
    if (Session.guildPermission & MAY_INVITE && !GUID) {
        ContextMenu.addElement(getPlayerMessage(382), () => guildEngine()?.requestPlayerInvitation(GID));
    }
    if (Session.isGuildMaster && GUID && GUID !== getPlayer()?.GUID) {
        ContextMenu.nextGroup();
        ContextMenu.addElement(getPlayerMessage(399), () => guildEngine()?.requestAlliance(GID));
        ContextMenu.addElement(getPlayerMessage(403), () => guildEngine()?.requestHostility(GID));
    }
}

function fillPlayerMenu(entity: Entity): void {
    const { GID } = entity;
    const { name } = entity.display;
    const getPlayerMessage = (id: number) => DBManager.getMessage(id).replace('%s', () => name);
    ContextMenu.addElement(getPlayerMessage(1360), () =>
        UIManager.getComponent<EquipmentWindow>('Equipment').onCheckPlayerEquipment(GID),
    );
    ContextMenu.addElement(getPlayerMessage(87), () =>
        UIManager.getComponent<TradeWindow>('Trade').reqExchange(GID, name),
    );
    addGuildEntries(entity, getPlayerMessage);
    ContextMenu.addElement(getPlayerMessage(360), () => EntityLinks.partyFriends?.onOpenChat1to1?.(name));
    if (!EntityLinks.friendsEngine?.isFriend(name)) {
        ContextMenu.nextGroup();
        ContextMenu.addElement(getPlayerMessage(358), () => EntityLinks.friendsEngine?.addFriend(name));
    }
    if (Session.isPartyLeader) {
        ContextMenu.nextGroup();
        ContextMenu.addElement(getPlayerMessage(88), () => EntityLinks.partyEngine?.onRequestInvitation(GID, name));
    }
}

/** What the player can do with another player, or have an own companion do. */
export function openEntityMenu(entity: Entity): void {
    const { objecttype, GID } = entity;
    const menus: Readonly<Record<number, readonly [isOffered: boolean, fill: (entity: Entity) => void]>> = {
        [ObjectTypes.TYPE_PC]: [entity !== getPlayer(), fillPlayerMenu],
        [ObjectTypes.TYPE_PET]: [GID === Session.petId, fillPetMenu],
        [ObjectTypes.TYPE_HOM]: [GID === Session.homunId, fillHomunculusMenu],
        [ObjectTypes.TYPE_MERC]: [GID === Session.mercId, fillMercenaryMenu],
    };
    const [isOffered, fill] = menus[objecttype] ?? [];
    if (!isOffered || !fill) return;
    openMenu();
    fill(entity);
}
