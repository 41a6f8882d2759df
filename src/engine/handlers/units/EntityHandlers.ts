/*
 * Connects incoming packets about units to the functions that answer them. The list pairs a
 * packet, or a group of related packets, with one handler from the neighbouring unit modules, so
 * the game logic lives there and only the routing lives here. At start-up, init builds that list,
 * gives it to hookPackets and separately registers the clean-up of outdated statuses with
 * NetworkManager. Nothing here keeps state between packets.
 */
import { EntityRoomSign } from '../../../entities/overlays/EntityRoomSign';
import { handle, hookPackets } from '../../../network/hookPackets';
import { NetworkManager } from '../../../network/NetworkManager';
import { PACKET } from '../../../network/packets/PACKET';
import { onActionPosition, onEntityAction } from './unitActions';
import { onEntityEntry, onEntityVanish, onNewEntry } from './unitEntries';
import { onHatEffect, onNpcSpriteChange, onSpriteChange } from './unitLooks';
import { onDirectionChange, onEntityMove, onEntityStop, onFastMove } from './unitMovement';
import { onEntityName, onTitleChange } from './unitNames';
import * as notices from './unitNotices';
import * as skills from './unitSkills';
import { onEntityChat, onNpcChat } from './unitSpeech';
import { endOutdatedStatuses, onBladeStop, onStateChange, onStatusChange } from './unitStatuses';

/**
 * The packet groups below read their members from ZC while this module loads, so PACKET must
 * already be initialised by then. An import cycle that delays it would fail here, not in init.
 */
const { ZC } = PACKET;

// biome-ignore format: the versions of one packet stand together
const ENTRIES = [
    ZC.NOTIFY_STANDENTRY, ZC.NOTIFY_STANDENTRY2, ZC.NOTIFY_STANDENTRY3, ZC.NOTIFY_STANDENTRY4, ZC.NOTIFY_STANDENTRY5,
    ZC.NOTIFY_STANDENTRY6, ZC.NOTIFY_STANDENTRY9, ZC.NOTIFY_STANDENTRY10, ZC.NOTIFY_STANDENTRY11,
    ZC.NOTIFY_MOVEENTRY, ZC.NOTIFY_MOVEENTRY2, ZC.NOTIFY_MOVEENTRY3, ZC.NOTIFY_MOVEENTRY4, ZC.NOTIFY_MOVEENTRY5,
    ZC.NOTIFY_MOVEENTRY6, ZC.NOTIFY_MOVEENTRY8, ZC.NOTIFY_MOVEENTRY10, ZC.NOTIFY_MOVEENTRY11,
    ZC.NOTIFY_ACTENTRY, ZC.NOTIFY_STANDENTRY_NPC, ZC.STORE_ASSISTANT_ENTRY, ZC.STORE_ASSISTANT_ENTRY_V2,
] as const;

// biome-ignore format: the versions of one packet stand together
const NEW_ENTRIES = [
    ZC.NOTIFY_NEWENTRY, ZC.NOTIFY_NEWENTRY2, ZC.NOTIFY_NEWENTRY3, ZC.NOTIFY_NEWENTRY4, ZC.NOTIFY_NEWENTRY5,
    ZC.NOTIFY_NEWENTRY6, ZC.NOTIFY_NEWENTRY7, ZC.NOTIFY_NEWENTRY10, ZC.NOTIFY_NEWENTRY11,
] as const;

/**
 * These go to onStatusChange. The similarly named STATE_CHANGE and STATE_CHANGE3 go to
 * onStateChange instead, so the two groups must not be merged.
 */
const STATUS_CHANGES = [
    ZC.MSG_STATE_CHANGE,
    ZC.MSG_STATE_CHANGE2,
    ZC.MSG_STATE_CHANGE3,
    ZC.MSG_STATE_CHANGE4,
    ZC.MSG_STATE_CHANGE5,
] as const;
const SKILL_UNITS = [ZC.SKILL_ENTRY, ZC.SKILL_ENTRY2, ZC.SKILL_ENTRY3, ZC.SKILL_ENTRY4, ZC.SKILL_ENTRY5] as const;

/**
 * Being a function, this reads the imported handlers when init runs, not during module loading.
 * The two shop packets share onShopEntry, and their wrappers supply the sign type: STORE_ENTRY
 * passes BUY_SHOP and BUYING_STORE_ENTRY passes SELL_SHOP, so the names run opposite ways. A new
 * packet version belongs in the same handle call as its siblings.
 */
const listHooks = () => [
    handle(ENTRIES, onEntityEntry),
    handle(NEW_ENTRIES, onNewEntry),
    handle([ZC.NOTIFY_VANISH, ZC.STORE_ASSISTANT_DISAPPEAR], onEntityVanish),

    handle(ZC.NOTIFY_MOVE, onEntityMove),
    handle([ZC.STOPMOVE, ZC.HIGHJUMP], onEntityStop),
    handle(ZC.FASTMOVE, onFastMove),
    handle(ZC.CHANGE_DIRECTION, onDirectionChange),

    handle([ZC.NOTIFY_ACT, ZC.NOTIFY_ACT2, ZC.NOTIFY_ACT3], onEntityAction),
    handle(ZC.NOTIFY_ACT_POSITION, onActionPosition),
    handle([ZC.USESKILL_ACK, ZC.USESKILL_ACK2, ZC.USESKILL_ACK3], skills.onSkillCast),
    handle([ZC.USE_SKILL, ZC.USE_SKILL2], skills.onSkillUse),
    handle([ZC.NOTIFY_SKILL, ZC.NOTIFY_SKILL2, ZC.NOTIFY_SKILL_POSITION], skills.onSkillNotify),
    handle(ZC.DISPEL, skills.onCastCancel),
    handle(SKILL_UNITS, skills.onSkillUnitEntry),
    handle(ZC.SKILL_DISAPPEAR, skills.onSkillUnitDisappear),

    handle([ZC.NOTIFY_CHAT, ZC.SHOWSCRIPT], onEntityChat),
    handle(ZC.NPC_CHAT, onNpcChat),
    handle([ZC.ACK_REQNAME, ZC.ACK_REQNAMEALL, ZC.ACK_REQNAMEALL2, ZC.ACK_REQNAMEALL3], onEntityName),
    handle(ZC.ACK_CHANGE_TITLE, onTitleChange),

    handle([ZC.SPRITE_CHANGE, ZC.SPRITE_CHANGE2], onSpriteChange),
    handle(ZC.NPCSPRITE_CHANGE, onNpcSpriteChange),
    handle([ZC.STATE_CHANGE, ZC.STATE_CHANGE3], onStateChange),
    handle(STATUS_CHANGES, onStatusChange),
    handle(ZC.BLADESTOP, onBladeStop),
    handle(ZC.HAT_EFFECT, onHatEffect),

    handle(ZC.STORE_ENTRY, (shop) => notices.onShopEntry(shop, EntityRoomSign.Type.BUY_SHOP)),
    handle(ZC.BUYING_STORE_ENTRY, (shop) => notices.onShopEntry(shop, EntityRoomSign.Type.SELL_SHOP)),
    handle([ZC.DISAPPEAR_ENTRY, ZC.DISAPPEAR_BUYING_STORE_ENTRY], notices.onShopDisappear),
    handle(ZC.ROOM_NEWENTRY, notices.onRoomEntry),
    handle(ZC.DESTROY_ROOM, notices.onRoomDisappear),
    handle(ZC.EMOTION, notices.onEmotion),
    handle(ZC.EMOTION_SUCCESS, notices.onPackEmotion),
    handle(ZC.QUEST_NOTIFY_EFFECT, notices.onQuestEffect),
    handle(ZC.NOTIFY_MONSTER_HP, notices.onMonsterHp),
    handle(ZC.HP_INFO_TINY, notices.onTinyHp),
    handle(ZC.RESURRECTION, notices.onResurrection),
    handle([ZC.NOTIFY_EXP, ZC.NOTIFY_EXP2], notices.onExpGain),
    handle(ZC.BOSS_INFO, notices.onBossInfo),
    handle(ZC.MVP, notices.onMvp),
    handle(ZC.MVP_GETTING_ITEM, notices.onMvpItem),
];

/** Handles all units on the map except items on the ground. Packets about units out of view are ignored. */
export const EntityHandlers = {
    // Importing the module registers nothing; the hooks are handed over only by this call. A
    // second call would submit a fresh list and the resume callback again, so one call is enough.
    init(): void {
        hookPackets(listHooks());
        // The function itself is passed, not its result, so no statuses are ended at this point.
        NetworkManager.onResumed(endOutdatedStatuses);
    },
};
