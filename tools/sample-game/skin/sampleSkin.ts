import { effectPictures } from '../effects/effectPictures';
import { characterScreenSkin } from './characterScreenSkin';
import { chatSkin } from './chatSkin';
import { commonSkin } from './commonSkin';
import { companionSkin } from './companionSkin';
import { craftingSkin } from './craftingSkin';
import { enhancementSkin } from './enhancementSkin';
import { eventSkin } from './eventSkin';
import { inventorySkin } from './inventorySkin';
import { itemWindowsSkin } from './itemWindowsSkin';
import { loginSkin } from './loginSkin';
import { mailSkin } from './mailSkin';
import { navigationSkin } from './navigationSkin';
import { optionsSkin } from './optionsSkin';
import { questSkin } from './questSkin';
import { shopSkin } from './shopSkin';
import { skillsSkin } from './skillsSkin';
import type { SkinTable } from './skinFiles';
import { socialSkin } from './socialSkin';
import { statusSkin } from './statusSkin';

/** The pictures of the windows, a table for each subject. */
export const sampleSkin: Readonly<Record<string, SkinTable>> = {
    commonSkin,
    characterScreenSkin,
    itemWindowsSkin,
    inventorySkin,
    chatSkin,
    socialSkin,
    loginSkin,
    effectPictures,
    statusSkin,
    navigationSkin,
    skillsSkin,
    optionsSkin,
    questSkin,
    companionSkin,
    shopSkin,
    mailSkin,
    craftingSkin,
    eventSkin,
    enhancementSkin,
};
