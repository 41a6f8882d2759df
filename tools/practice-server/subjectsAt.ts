/*
 * Decides which subjects the practice server offers to a client of a given date. Two fixed lists
 * hold them: a small base for all dates, and a long one that is added for the first entry of
 * `CLIENT_DATES`. The base comes first in the joined result, so its subjects also come first
 * wherever order counts. A subject that stands in neither list is in no result.
 */
import type { Subject } from './Subject';
import { CLIENT_DATES, type ClientDate } from './settings';
import { casting } from './subjects/battle/casting';
import { castle } from './subjects/battle/castle';
import { effects } from './subjects/battle/effects';
import { fighting } from './subjects/battle/fighting';
import { learning } from './subjects/battle/learning';
import { loot } from './subjects/battle/loot';
import { monsters } from './subjects/battle/monsters';
import { bank } from './subjects/commerce/bank';
import { cashShop } from './subjects/commerce/cashShop';
import { classicMail } from './subjects/commerce/classicMail';
import { dealers } from './subjects/commerce/dealers';
import { playerShops } from './subjects/commerce/playerShops';
import { trades } from './subjects/commerce/trades';
import { wodexMail } from './subjects/commerce/wodexMail';
import { fighters } from './subjects/companions/fighters';
import { pets } from './subjects/companions/pets';
import { crafting } from './subjects/items/crafting';
import { equipment } from './subjects/items/equipment';
import { inventory } from './subjects/items/inventory';
import { recipes } from './subjects/items/recipes';
import { smithy } from './subjects/items/smithy';
import { storage } from './subjects/items/storage';
import { hotkeys } from './subjects/presence/hotkeys';
import { names } from './subjects/presence/names';
import { passages } from './subjects/presence/passages';
import { recovery } from './subjects/presence/recovery';
import { session } from './subjects/presence/session';
import { status } from './subjects/presence/status';
import { walking } from './subjects/presence/walking';
import { autoBattle } from './subjects/services/autoBattle';
import { calendar } from './subjects/services/calendar';
import { hudCommands } from './subjects/services/hudCommands';
import { loginReward } from './subjects/services/loginReward';
import { memberships } from './subjects/services/memberships';
import { shopSite } from './subjects/services/shopSite';
import { voice } from './subjects/services/voice';
import { chatRooms } from './subjects/social/chatRooms';
import { emblems } from './subjects/social/emblems';
import { friends } from './subjects/social/friends';
import { guildAffairs } from './subjects/social/guildAffairs';
import { guildMembers } from './subjects/social/guildMembers';
import { guildRelations } from './subjects/social/guildRelations';
import { guilds } from './subjects/social/guilds';
import { parties } from './subjects/social/parties';
import { speech } from './subjects/social/speech';
import { whispers } from './subjects/social/whispers';
import { captchas } from './subjects/townsfolk/captchas';
import { dialogs } from './subjects/townsfolk/dialogs';
import { guide } from './subjects/townsfolk/guide';
import { npcs } from './subjects/townsfolk/npcs';
import { quests } from './subjects/townsfolk/quests';
import { rewards } from './subjects/townsfolk/rewards';
import { roulette } from './subjects/townsfolk/roulette';

/**
 * For any date but the first in `CLIENT_DATES` these four are the whole result, so they have to do
 * without the subjects below, such as chat, inventory and NPCs.
 */
const AT_EVERY_DATE: readonly Subject[] = [session, status, walking, names];

/**
 * For example, `quests` and `rewards` both listen to `ready` and `died`. With `quests` ahead, a
 * kill reports the hunt count before achievements and reputation. `guide` stands after `dialogs`,
 * which it uses during its own setup, whereas `speech` may precede `chatRooms` because it looks
 * that up when a line is spoken.
 */
const AT_LATEST_DATE: readonly Subject[] = [
    // The order matters: subjects receive the world's events in it.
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

/**
 * There is no step in between: a date either equals the first entry and gets everything, or gets
 * the base alone. Putting another date in front of `CLIENT_DATES` would therefore move the full
 * set to that date and leave the former first one with four subjects. The second case returns the
 * shared array itself, which the readonly type protects from changes by callers.
 */
export const subjectsAt = (clientDate: ClientDate): readonly Subject[] =>
    clientDate === CLIENT_DATES[0] ? [...AT_EVERY_DATE, ...AT_LATEST_DATE] : AT_EVERY_DATE;
