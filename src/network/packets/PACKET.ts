import * as accountServer from './accountServer';
import * as cashShop from './cashShop';
import * as characterServer from './characterServer';
import * as characterStatus from './characterStatus';
import * as chat from './chat';
import * as companions from './companions';
import * as entityActions from './entityActions';
import * as entityMovement from './entityMovement';
import * as gameMaster from './gameMaster';
import * as groundItems from './groundItems';
import * as guild from './guild';
import * as inventory from './inventory';
import * as itemMaking from './itemMaking';
import * as itemRefining from './itemRefining';
import * as mailAndBank from './mailAndBank';
import * as mapConnection from './mapConnection';
import * as npcInteraction from './npcInteraction';
import * as npcShops from './npcShops';
import * as partyAndFriends from './partyAndFriends';
import * as quests from './quests';
import * as rankingAndEvents from './rankingAndEvents';
import * as skills from './skills';
import * as storageAndCart from './storageAndCart';
import * as trade from './trade';
import * as vending from './vending';
import * as wodexMail from './wodexMail';

/**
 * Every packet structure by direction: C the client, A the account server, H the character server, Z the map server,
 * S a server of any kind, the sender first.
 */
export const PACKET = {
    CA: { ...accountServer.CA },
    AC: { ...accountServer.AC },
    CH: { ...characterServer.CH },
    HC: { ...characterServer.HC },
    CS: { ...accountServer.CS },
    SC: { ...accountServer.SC },
    ZH: { ...characterServer.ZH },
    ZC_REPUTE_OPEN: quests.ZC_REPUTE_OPEN,
    AHC: {},
    CAH: {},
    CZ: {
        ...mapConnection.CZ,
        ...entityMovement.CZ,
        ...characterStatus.CZ,
        ...entityActions.CZ,
        ...inventory.CZ,
        ...storageAndCart.CZ,
        ...itemRefining.CZ,
        ...groundItems.CZ,
        ...itemMaking.CZ,
        ...partyAndFriends.CZ,
        ...chat.CZ,
        ...trade.CZ,
        ...companions.CZ,
        ...guild.CZ,
        ...skills.CZ,
        ...quests.CZ,
        ...npcInteraction.CZ,
        ...gameMaster.CZ,
        ...rankingAndEvents.CZ,
        ...npcShops.CZ,
        ...vending.CZ,
        ...mailAndBank.CZ,
        ...wodexMail.CZ,
        ...cashShop.CZ,
    },
    ZC: {
        ...mapConnection.ZC,
        ...entityMovement.ZC,
        ...characterStatus.ZC,
        ...entityActions.ZC,
        ...inventory.ZC,
        ...storageAndCart.ZC,
        ...itemRefining.ZC,
        ...groundItems.ZC,
        ...itemMaking.ZC,
        ...partyAndFriends.ZC,
        ...chat.ZC,
        ...trade.ZC,
        ...companions.ZC,
        ...guild.ZC,
        ...skills.ZC,
        ...quests.ZC,
        ...npcInteraction.ZC,
        ...gameMaster.ZC,
        ...rankingAndEvents.ZC,
        ...npcShops.ZC,
        ...vending.ZC,
        ...mailAndBank.ZC,
        ...wodexMail.ZC,
        ...cashShop.ZC,
    },
};

/** Logs and messages call a structure by its group and name. */
function nameStructures(group: string, structures: object): void {
    for (const [name, structure] of Object.entries(structures)) {
        Object.defineProperty(structure, 'name', { value: `${group}.${name}` });
    }
}

const { ZC_REPUTE_OPEN, ...groups } = PACKET;
nameStructures('PACKET', { ZC_REPUTE_OPEN });
for (const [group, structures] of Object.entries(groups)) nameStructures(group, structures);
