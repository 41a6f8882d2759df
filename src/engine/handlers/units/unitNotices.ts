// The small news of units: signs, emotions, quest icons, life, rising, experience and bosses.

import { spans } from '../../../core/state/spans';
import { getItemInfo } from '../../../db/lookups/items/itemInfo';
import { EffectIds } from '../../../db/tables/skills/EffectIds';
import { Emotions } from '../../../db/tables/world/Emotions';
import { EffectManager } from '../../../effects/EffectManager';
import type { Entity } from '../../../entities/Entity';
import { EntityManager } from '../../../entities/EntityManager';
import type { EntityId } from '../../../entities/entityTypes';
import { getPlayer } from '../../../entities/getPlayer';
import { EntityRoomSign } from '../../../entities/overlays/EntityRoomSign';
import type { PacketOf } from '../../../network/hookPackets';
import type { PACKET } from '../../../network/packets/PACKET';
import { addChatMessage } from '../../../player/chat/addChatMessage';
import { chatLog } from '../../../player/chat/chatLog';
import { ChatFilter, ChatType } from '../../../player/chat/lineKinds';
import { MiniMap } from '../../../windows/navigation/MiniMap/MiniMap';
import { Escape } from '../../../windows/options/Escape/Escape';

type Replies = typeof PACKET.ZC;

const RoomTypes = { PRIVATE: 0, WITHOUT_COUNTS: 3 };
const EMOTION = { file: 'emotion', head: true, depth: 5 };
const QUEST_ICON_UID = 'quest-icon';
const NO_QUEST_ICON = 9999;
/** The number of the emotion that is the first quest icon. */
const FIRST_QUEST_ICON = 81;
/** Percent for each step of the short life packet, which counts to 20. */
const PERCENT_A_STEP = 5;
const ExpTypes = { ORDINARY: 0, QUEST: 1 };
/** The kinds of experience by the packet's `varID`, each with its chat message and its name. */
const EXPERIENCES: Readonly<Record<number, { readonly message: number; readonly name: string } | undefined>> = {
    1: { message: 1613, name: 'Base' },
    2: { message: 1614, name: 'Job' },
};
const QUEST_EXP_COLOR = '#A442DC';
const BossInfoTypes = { NOT_FOUND: 0, ALIVE: 1 };
const BOSS_MARK = 'mvp';
const BOSS_MARK_COLOR = 0xff0000;
const QUEST_MARK_COLORS = [0xffff00, 0xffa500, 0x00e16a, 0x800080];
const MVP_ITEM_MESSAGE = 143;

/** Quest icons of the map's NPCs, in view or not, because the server sends each only once. */
const questIcons = new Map<EntityId, number>();
spans.map.onEnd(() => questIcons.clear());

interface ExpGainDetail {
    /** The kind of experience: 1 base, 2 job. */
    readonly varID: number;
    readonly amount: number;
    readonly quest: boolean;
}

declare global {
    interface WindowEventMap {
        'hvl-exp-gain': CustomEvent<ExpGainDetail>;
    }
}

export function onShopEntry({ makerAID, storeName }: PacketOf<Replies['STORE_ENTRY']>, kind: number): void {
    EntityManager.get(makerAID)?.room.create(storeName, makerAID, kind, true);
}

export function onShopDisappear({ makerAID }: PacketOf<Replies['DISAPPEAR_ENTRY']>): void {
    EntityManager.get(makerAID)?.room.remove();
}

export function onRoomEntry({ AID, roomID, maxcount, curcount, type, title }: PacketOf<Replies['ROOM_NEWENTRY']>) {
    const sign = EntityManager.get(AID)?.room;
    if (!sign) return;
    const { PRIVATE_CHAT, PUBLIC_CHAT } = EntityRoomSign.Type;
    const text = type === RoomTypes.WITHOUT_COUNTS ? title : `${title} (${curcount}/${maxcount})`;
    Object.assign(sign, { title, limit: maxcount, count: curcount });
    sign.create(text, roomID, type === RoomTypes.PRIVATE ? PRIVATE_CHAT : PUBLIC_CHAT, true);
}

/** Removes a room's sign. All units are checked, because a former owner may still have the room's id. */
export function onRoomDisappear({ roomID }: PacketOf<Replies['DESTROY_ROOM']>): void {
    EntityManager.forEach(({ room }) => {
        if (room.id === roomID) room.remove();
    });
}

export function onEmotion({ GID, type }: PacketOf<Replies['EMOTION']>): void {
    const frame = Emotions.indexes[type];
    if (frame !== undefined) EntityManager.get(GID)?.attachments.add({ ...EMOTION, frame });
}

/** Shows an emotion of a pack. Only the first pack has pictures. */
export function onPackEmotion({ GID, packID, emoteID }: PacketOf<Replies['EMOTION_SUCCESS']>): void {
    if (packID === 0) onEmotion({ GID, type: emoteID });
}

export function showQuestIcon({ GID, attachments }: Entity): void {
    const frame = questIcons.get(GID);
    if (frame !== undefined) attachments.add({ ...EMOTION, frame, repeat: true, uid: QUEST_ICON_UID });
}

export function onQuestEffect({ npcID, effect, color, xPos, yPos }: PacketOf<Replies['QUEST_NOTIFY_EFFECT']>): void {
    if (color in QUEST_MARK_COLORS) MiniMap.addNpcMark(npcID, xPos, yPos, QUEST_MARK_COLORS[color], Infinity);
    const npc = EntityManager.get(npcID);
    const frame = Emotions.indexes[effect + FIRST_QUEST_ICON];
    if (effect === NO_QUEST_ICON) {
        questIcons.delete(npcID);
        npc?.attachments.remove(QUEST_ICON_UID);
    } else if (frame !== undefined) {
        questIcons.set(npcID, frame);
        if (npc) showQuestIcon(npc);
    }
}

export function onMonsterHp({ AID, hp, maxhp }: PacketOf<Replies['NOTIFY_MONSTER_HP']>): void {
    EntityManager.setLife(AID, { hp, hp_max: maxhp });
}

export function onTinyHp({ GID, hp }: PacketOf<Replies['HP_INFO_TINY']>): void {
    onMonsterHp({ AID: GID, hp: hp * PERCENT_A_STEP, maxhp: 100 });
}

export function onResurrection({ AID }: PacketOf<Replies['RESURRECTION']>): void {
    const unit = EntityManager.get(AID);
    if (!unit) return;
    unit.pose.rise();
    unit.wug?.pose.rise();
    if (unit === getPlayer()) Escape.resetMenu();
}

export function onExpGain({ varID, amount, expType }: PacketOf<Replies['NOTIFY_EXP']>): void {
    const quest = expType === ExpTypes.QUEST;
    window.dispatchEvent(new CustomEvent('hvl-exp-gain', { detail: { varID, amount, quest } }));
    const experience = EXPERIENCES[varID];
    if (!experience) return;
    if (quest) {
        const line = `Experience gained from Quest, ${experience.name}:${amount}`;
        chatLog.add(line, undefined, ChatFilter.EXP, QUEST_EXP_COLOR);
    } else if (expType === ExpTypes.ORDINARY) {
        addChatMessage(experience.message, ChatType.INFO, { values: [amount], filter: ChatFilter.EXP });
    }
}

export function onBossInfo({ infoType, xPos, yPos }: PacketOf<Replies['BOSS_INFO']>): void {
    MiniMap.removeNpcMark(BOSS_MARK);
    if (infoType === BossInfoTypes.ALIVE) MiniMap.addNpcMark(BOSS_MARK, xPos, yPos, BOSS_MARK_COLOR, Infinity);
    if (infoType === BossInfoTypes.NOT_FOUND) {
        chatLog.add('Boss monster not found.', ChatType.ERROR, ChatFilter.PUBLIC_LOG);
    }
}

export function onMvp({ AID }: PacketOf<Replies['MVP']>): void {
    EffectManager.spam({ effectId: EffectIds.EF_MVP, ownerAID: AID });
}

export function onMvpItem({ ITID }: PacketOf<Replies['MVP_GETTING_ITEM']>): void {
    addChatMessage(MVP_ITEM_MESSAGE, ChatType.BLUE, { filter: ChatFilter.ITEM });
    chatLog.add(getItemInfo(ITID).identifiedDisplayName, ChatType.BLUE, ChatFilter.ITEM);
}
