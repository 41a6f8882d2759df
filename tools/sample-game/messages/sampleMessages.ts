import { characterScreenMessages } from './characterScreenMessages';
import { chatMessages } from './chatMessages';
import { commonMessages } from './commonMessages';
import { companionMessages } from './companionMessages';
import { craftingMessages } from './craftingMessages';
import { enhancementMessages } from './enhancementMessages';
import { eventMessages } from './eventMessages';
import { guildMessages } from './guildMessages';
import { inventoryMessages } from './inventoryMessages';
import { itemWindowsMessages } from './itemWindowsMessages';
import { loginMessages } from './loginMessages';
import { mailMessages } from './mailMessages';
import { npcMessages } from './npcMessages';
import { questMessages } from './questMessages';
import { shopMessages } from './shopMessages';
import { skillWindowsMessages } from './skillWindowsMessages';
import { socialMessages } from './socialMessages';
import { statusMessages } from './statusMessages';
import { unitMessages } from './unitMessages';
import type { Messages } from './writeMessages';

/** The game's numbered texts, a record for each subject. */
export const sampleMessages: Readonly<Record<string, Messages>> = {
    commonMessages,
    characterScreenMessages,
    itemWindowsMessages,
    inventoryMessages,
    chatMessages,
    socialMessages,
    guildMessages,
    loginMessages,
    statusMessages,
    npcMessages,
    skillWindowsMessages,
    unitMessages,
    questMessages,
    companionMessages,
    shopMessages,
    mailMessages,
    craftingMessages,
    eventMessages,
    enhancementMessages,
};
