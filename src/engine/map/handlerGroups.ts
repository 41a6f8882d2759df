import { withFeature } from '../../core/state/features';
import { PetEvolution } from '../../windows/companions/PetEvolution/PetEvolution';
import { HomunculusHandlers } from '../handlers/companions/HomunculusHandlers';
import { MercenaryHandlers } from '../handlers/companions/MercenaryHandlers';
import { PetHandlers } from '../handlers/companions/PetHandlers';
import { GoldPcCafeHandlers } from '../handlers/events/GoldPcCafeHandlers';
import { MacroDetectorHandlers } from '../handlers/events/MacroDetectorHandlers';
import { RouletteHandlers } from '../handlers/events/RouletteHandlers';
import { EnhancementHandlers } from '../handlers/items/EnhancementHandlers';
import { ItemHandlers } from '../handlers/items/ItemHandlers';
import { StorageHandlers } from '../handlers/items/StorageHandlers';
import { MailHandlers } from '../handlers/mail/MailHandlers';
import { WodexHandlers } from '../handlers/mail/WodexHandlers';
import { NpcHandlers } from '../handlers/npcs/NpcHandlers';
import { MapMainHandlers } from '../handlers/player/MapMainHandlers';
import { MapPropertyHandlers } from '../handlers/player/MapPropertyHandlers';
import { AchievementHandlers } from '../handlers/quests/AchievementHandlers';
import { QuestHandlers } from '../handlers/quests/QuestHandlers';
import { ReputationHandlers } from '../handlers/quests/ReputationHandlers';
import { UiOpenHandlers } from '../handlers/quests/UiOpenHandlers';
import { BankHandlers } from '../handlers/shops/BankHandlers';
import { CashShopHandlers } from '../handlers/shops/CashShopHandlers';
import { StoreHandlers } from '../handlers/shops/StoreHandlers';
import { SkillHandlers } from '../handlers/skills/SkillHandlers';
import { ChatRoomHandlers } from '../handlers/social/ChatRoomHandlers';
import { ClanHandlers } from '../handlers/social/ClanHandlers';
import { FriendsEngine } from '../handlers/social/FriendsEngine';
import { GuildEngine } from '../handlers/social/GuildEngine';
import { PartyEngine } from '../handlers/social/PartyEngine';
import { TradeHandlers } from '../handlers/social/TradeHandlers';
import { WhisperHandlers } from '../handlers/social/WhisperHandlers';
import { EntityHandlers } from '../handlers/units/EntityHandlers';

interface HandlerGroup {
    init(): void;
}

const petEvolution: HandlerGroup = { init: () => PetEvolution.hookResult() };

/** Groups in the order of their start. No two handle the same packet. */
const listGroups = (): readonly HandlerGroup[] => [
    MapMainHandlers,
    MapPropertyHandlers,
    NpcHandlers,
    EntityHandlers,
    ItemHandlers,
    EnhancementHandlers,
    MailHandlers,
    WhisperHandlers,
    StorageHandlers,
    PartyEngine,
    GuildEngine,
    SkillHandlers,
    ChatRoomHandlers,
    PetHandlers,
    HomunculusHandlers,
    MercenaryHandlers,
    StoreHandlers,
    TradeHandlers,
    FriendsEngine,
    UiOpenHandlers,
    QuestHandlers,
    WodexHandlers,
    RouletteHandlers,
    GoldPcCafeHandlers,
    MacroDetectorHandlers,
    ClanHandlers,
    CashShopHandlers,
    ...withFeature('achievements', AchievementHandlers),
    ...withFeature('bank', BankHandlers),
    ReputationHandlers,
    petEvolution,
];

const started = new Set<HandlerGroup>();

/**
 * Starts the groups of handlers. Each group handles its packets and sets the callbacks of its windows. A group starts
 * only once, even if the player goes to another server.
 */
export function startHandlerGroups(): void {
    for (const group of listGroups()) {
        if (started.has(group)) continue;
        started.add(group);
        group.init();
    }
}
