import * as characterStatus from './character/characterStatus';
import * as companions from './character/companions';
import * as quests from './character/quests';
import * as skills from './character/skills';
import * as cashShop from './commerce/cashShop';
import * as mailAndBank from './commerce/mailAndBank';
import * as npcShops from './commerce/npcShops';
import * as trade from './commerce/trade';
import * as vending from './commerce/vending';
import * as wodexMail from './commerce/wodexMail';
import * as accountServer from './connection/accountServer';
import * as characterServer from './connection/characterServer';
import * as gameMaster from './connection/gameMaster';
import * as mapConnection from './connection/mapConnection';
import * as inventory from './items/inventory';
import * as itemMaking from './items/itemMaking';
import * as itemRefining from './items/itemRefining';
import * as storageAndCart from './items/storageAndCart';
import * as laterNames from './laterNames';
import * as chat from './social/chat';
import * as guild from './social/guild';
import * as partyAndFriends from './social/partyAndFriends';
import * as entityActions from './world/entityActions';
import * as entityMovement from './world/entityMovement';
import * as groundItems from './world/groundItems';
import * as npcInteraction from './world/npcInteraction';
import * as rankingAndEvents from './world/rankingAndEvents';

/**
 * All packet structures, grouped by sender and receiver: C is the client, A the account server, H the character server,
 * Z the map server, and S any server.
 */
export const PACKET = {
    CA: { ...accountServer.CA },
    AC: { ...accountServer.AC },
    CH: { ...characterServer.CH, ...laterNames.CH },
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
        ...laterNames.CZ,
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

/**
 * Names the structures by group and name, for logs and messages. If a structure has several names, the first one
 * counts.
 */
function nameStructures(group: string, structures: object): void {
    for (const [name, structure] of Object.entries(structures).reverse()) {
        Object.defineProperty(structure, 'name', { value: `${group}.${name}` });
    }
}

const { ZC_REPUTE_OPEN, ...groups } = PACKET;
nameStructures('PACKET', { ZC_REPUTE_OPEN });
for (const [group, structures] of Object.entries(groups)) nameStructures(group, structures);
