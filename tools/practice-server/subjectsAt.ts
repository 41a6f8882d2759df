import type { Subject } from './Subject';
import { CLIENT_DATES, type ClientDate } from './settings';
import { bank } from './subjects/bank';
import { captchas } from './subjects/captchas';
import { cashShop } from './subjects/cashShop';
import { casting } from './subjects/casting';
import { castle } from './subjects/castle';
import { chatRooms } from './subjects/chatRooms';
import { classicMail } from './subjects/classicMail';
import { crafting } from './subjects/crafting';
import { dealers } from './subjects/dealers';
import { dialogs } from './subjects/dialogs';
import { effects } from './subjects/effects';
import { emblems } from './subjects/emblems';
import { equipment } from './subjects/equipment';
import { fighters } from './subjects/fighters';
import { fighting } from './subjects/fighting';
import { friends } from './subjects/friends';
import { guide } from './subjects/guide';
import { guildAffairs } from './subjects/guildAffairs';
import { guildMembers } from './subjects/guildMembers';
import { guildRelations } from './subjects/guildRelations';
import { guilds } from './subjects/guilds';
import { hotkeys } from './subjects/hotkeys';
import { inventory } from './subjects/inventory';
import { learning } from './subjects/learning';
import { loot } from './subjects/loot';
import { monsters } from './subjects/monsters';
import { names } from './subjects/names';
import { npcs } from './subjects/npcs';
import { parties } from './subjects/parties';
import { passages } from './subjects/passages';
import { pets } from './subjects/pets';
import { playerShops } from './subjects/playerShops';
import { quests } from './subjects/quests';
import { recipes } from './subjects/recipes';
import { recovery } from './subjects/recovery';
import { rewards } from './subjects/rewards';
import { roulette } from './subjects/roulette';
import { autoBattle } from './subjects/services/autoBattle';
import { calendar } from './subjects/services/calendar';
import { hudCommands } from './subjects/services/hudCommands';
import { loginReward } from './subjects/services/loginReward';
import { memberships } from './subjects/services/memberships';
import { shopSite } from './subjects/services/shopSite';
import { voice } from './subjects/services/voice';
import { session } from './subjects/session';
import { smithy } from './subjects/smithy';
import { speech } from './subjects/speech';
import { status } from './subjects/status';
import { storage } from './subjects/storage';
import { trades } from './subjects/trades';
import { walking } from './subjects/walking';
import { whispers } from './subjects/whispers';
import { wodexMail } from './subjects/wodexMail';

const AT_EVERY_DATE: readonly Subject[] = [session, status, walking, names];

const AT_LATEST_DATE: readonly Subject[] = [
    // One a line. Subjects hear the world's events in this order.
    recovery,
    speech,
    whispers,
    parties,
    friends,
    guilds,
    guildMembers,
    guildAffairs,
    guildRelations,
    emblems,
    chatRooms,
    trades,
    inventory,
    equipment,
    storage,
    crafting,
    recipes,
    fighting,
    learning,
    casting,
    hotkeys,
    effects,
    loot,
    monsters,
    castle,
    pets,
    fighters,
    quests,
    rewards,
    captchas,
    roulette,
    passages,
    npcs,
    dialogs,
    guide,
    autoBattle,
    voice,
    loginReward,
    memberships,
    hudCommands,
    calendar,
    shopSite,
    smithy,
    bank,
    cashShop,
    dealers,
    playerShops,
    wodexMail,
    classicMail,
];

export const subjectsAt = (clientDate: ClientDate): readonly Subject[] =>
    clientDate === CLIENT_DATES[0] ? [...AT_EVERY_DATE, ...AT_LATEST_DATE] : AT_EVERY_DATE;
