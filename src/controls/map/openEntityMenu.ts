import { getMessage } from '../../db/lookups/messages';
import type { Entity } from '../../entities/Entity';
import { ObjectTypes } from '../../entities/entityTypes';
import { getPlayer } from '../../entities/getPlayer';
import { homunculus, mercenary, pet } from '../../player/company/companions';
import { companyRequests } from '../../player/company/companyRequests';
import { friends } from '../../player/company/friends';
import { guild } from '../../player/company/guild';
import { party } from '../../player/company/party';
import { ContextMenu } from '../../ui/boxes/ContextMenu/ContextMenu';
import { homunculusRequests, petRequests } from '../../windows/companions/companionRequests';
import { type Fighter, fighters } from '../../windows/companions/Fighter';
import { HomunInformations } from '../../windows/companions/HomunInformations';
import { MercenaryInformations } from '../../windows/companions/MercenaryInformations';
import { PetInformations } from '../../windows/companions/PetInformations/PetInformations';
import { Equipment } from '../../windows/items/Equipment/Equipment';
import { PartyFriends } from '../../windows/social/PartyFriends/PartyFriends';
import { Trade } from '../../windows/social/Trade/Trade';

function openMenu(): void {
    ContextMenu.hide();
    ContextMenu.show();
}

function fillPetMenu(): void {
    ContextMenu.addElement(getMessage(596), () => PetInformations.showDetails());
    ContextMenu.addElement(getMessage(592), petRequests.feed);
    ContextMenu.addElement(getMessage(593), petRequests.perform);
    ContextMenu.addElement(getMessage(595), petRequests.unequip);
    ContextMenu.addElement(getMessage(594), petRequests.sendBack);
}

function addAssistEntry(fighter: Fighter): void {
    ContextMenu.addElement(fighter.isAggressive ? 'Stand By' : 'Assist', () => fighter.toggleAggressive());
}

function fillHomunculusMenu(): void {
    ContextMenu.addElement('View Status', () => HomunInformations.frame.toggle());
    ContextMenu.addElement('Feed', homunculusRequests.feed);
    addAssistEntry(fighters.homunculus);
}

function fillMercenaryMenu(): void {
    ContextMenu.addElement('View Status', () => MercenaryInformations.frame.toggle());
    addAssistEntry(fighters.mercenary);
}

/** Adds what concerns guilds to another player's menu. `getPlayerMessage` puts that player's name into a message. */
function addGuildEntries({ GID, GUID, display }: Entity, getPlayerMessage: (id: number) => string): void {
    if (!guild.exists) return;
    if (guild.mayInvite && !GUID) {
        ContextMenu.addElement(getPlayerMessage(382), () => companyRequests.guild.invite(Number(GID), display.name));
    }
    if (guild.isLed && GUID && GUID !== getPlayer()?.GUID) {
        ContextMenu.nextGroup();
        ContextMenu.addElement(getPlayerMessage(399), () => companyRequests.guild.ally(Number(GID)));
        ContextMenu.addElement(getPlayerMessage(403), () => companyRequests.guild.oppose(Number(GID)));
    }
}

function fillPlayerMenu(entity: Entity): void {
    const { GID, display } = entity;
    // On a slow line the name may come only while the menu is open, so the actions read it when they run.
    const getPlayerMessage = (id: number) => getMessage(id).replace('%s', () => display.name);
    ContextMenu.addElement(getPlayerMessage(1360), () => Equipment.onCheckPlayerEquipment(Number(GID)));
    ContextMenu.addElement(getPlayerMessage(87), () => Trade.reqExchange(Number(GID), display.name));
    addGuildEntries(entity, getPlayerMessage);
    ContextMenu.addElement(getPlayerMessage(360), () => PartyFriends.onOpenChat1to1(display.name));
    if (!friends.has(display.name)) {
        ContextMenu.nextGroup();
        ContextMenu.addElement(getPlayerMessage(358), () => companyRequests.friends.add(display.name));
    }
    if (party.isLed) {
        ContextMenu.nextGroup();
        ContextMenu.addElement(getPlayerMessage(88), () => companyRequests.party.invite(Number(GID), display.name));
    }
}

/** Finds the function that fills an entity's menu. Only other players and the player's own companions have one. */
function findFiller(entity: Entity): ((entity: Entity) => void) | undefined {
    const { objecttype, GID } = entity;
    const menus: Readonly<Record<number, readonly [isOffered: boolean, fill: (entity: Entity) => void]>> = {
        [ObjectTypes.TYPE_PC]: [entity !== getPlayer(), fillPlayerMenu],
        [ObjectTypes.TYPE_PET]: [GID === pet.id, fillPetMenu],
        [ObjectTypes.TYPE_HOM]: [GID === homunculus.id, fillHomunculusMenu],
        [ObjectTypes.TYPE_MERC]: [GID === mercenary.id, fillMercenaryMenu],
    };
    const [isOffered, fill] = menus[objecttype] ?? [];
    return isOffered ? fill : undefined;
}

export const hasEntityMenu = (entity: Entity): boolean => findFiller(entity) !== undefined;

export function openEntityMenu(entity: Entity): void {
    const fill = findFiller(entity);
    if (!fill) return;
    openMenu();
    fill(entity);
}
