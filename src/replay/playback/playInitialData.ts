/*
 * Brings the client to the state at the start of a recording by running a fixed list of steps.
 * Each step takes the buffers it needs, and pushScene also uses the feed to send recorded packets
 * into the game. The order in STEPS matters: experience is set before the packets, units are named
 * after them, and the status windows are filled last from the player entity. Empty lists mostly
 * leave the current state alone, but the inventory is replaced in any case.
 */
import { introducePlayer } from '../../engine/map/introducePlayer';
import { EntityManager } from '../../entities/EntityManager';
import { getPlayer } from '../../entities/getPlayer';
import { bag } from '../../player/belongings/bag';
import { cart as playerCart } from '../../player/belongings/cart';
import { friends } from '../../player/company/friends';
import { party } from '../../player/company/party';
import { createQuestEntry } from '../../player/quests/createQuestEntry';
import { questLog } from '../../player/quests/questLog';
import { hotkeys } from '../../player/skills/hotkeys';
import { mercenarySkills } from '../../player/skills/skillBooks';
import { character } from '../../player/status/character';
import { STATS, stats } from '../../player/status/stats';
import { PetInformations } from '../../windows/companions/PetInformations/PetInformations';
import { Storage } from '../../windows/items/Storage/Storage';
import { Navigation } from '../../windows/navigation/Navigation/Navigation';
import type { ReplayBuffers } from '../ReplayParser';
import { applyCompanions } from './applySession';
import { withWindow } from './recordedWindows';

// The windows get copies of data that they may change, so that the recording can be played again.

/** Passes packets to the game as if a server had sent them. */
interface PacketFeed {
    /**
     * Takes the chunks of one recorded group, in the order in which they were recorded.
     */
    pushPackets(chunks: readonly Uint8Array[]): void;
    showStatus(id: number): void;
}

/**
 * Steps share no results directly. What one leaves for a later one lies in the game's own state,
 * such as the entities or the player.
 */
type Step = (buffers: ReplayBuffers, feed: PacketFeed) => void;

/**
 * Sets the experience, because the stream only tells its changes. This runs before the packets, which may have newer
 * values.
 */
const fillExperience: Step = ({ sessionBuffer: { exp = 0, exp_next = 0, job_exp = 0, job_exp_next = 0 } }) => {
    character.update({ bexp: { value: exp, max: exp_next }, jexp: { value: job_exp, max: job_exp_next } });
};

const pushScene: Step = ({ initialBuffer, efstListBuffer }, feed) => {
    for (const { chunks } of initialBuffer) feed.pushPackets(chunks);
    // Statuses follow after the packets of all groups, not after each group.
    for (const id of efstListBuffer) feed.showStatus(id);
};

const fillInventory: Step = ({ itemsBuffer: { inventory, equipped, equippedCostume } }) => {
    // Clearing comes first and without a check for emptiness, so an empty recorded inventory
    // empties the bag. Worn items and costumes go into the same bag as the rest.
    bag.clear();
    bag.setItems(structuredClone([...inventory, ...equipped, ...equippedCostume]));
};

const fillCart: Step = ({ itemsBuffer: { cart } }) => {
    // Without recorded cart items the present cart content stays.
    if (cart.length === 0) return;
    playerCart.clear();
    playerCart.setItems(structuredClone(cart));
};

/**
 * The storage list is absent from a file without items, hence the default.
 */
const fillStorage: Step = ({ itemsBuffer: { storage = [] } }) => {
    if (storage.length === 0) return;
    Storage.prepare();
    Storage.setItems(structuredClone(storage));
};

/** Restores the companions, which the session forgets on entering the map. */
const restoreCompanions: Step = ({ sessionBuffer }) => applyCompanions(sessionBuffer);

const fillCompanionWindows: Step = ({ mercenaryBuffer, petBuffer }) => {
    // A mercenary without recorded skill points gets 0, which replaces the points of an earlier
    // one.
    if (mercenaryBuffer) mercenarySkills.setPoints(mercenaryBuffer.SKPoint ?? 0);
    if (petBuffer) PetInformations.frame.bringBack();
};

const fillHotkeys: Step = ({ hotkeysBuffer }) => {
    // An empty list doesn't wipe the hotkeys that are already set.
    if (hotkeysBuffer.length > 0) hotkeys.setList(hotkeysBuffer);
};

const fillPartyAndFriends: Step = ({ groupAndFriendsBuffer: { groupName, groupInfo, friendInfo } }) => {
    // Party and friends are checked separately, so a recording with only one of them still fills
    // that one.
    if (groupInfo.length > 0) party.setParty(groupName, groupInfo);
    if (friendInfo.length > 0) friends.setFriends(friendInfo);
};

/**
 * The recording supplies only the id and the active flag here, so both times are passed as 0. The
 * flag becomes 1 or 0.
 */
const fillQuests: Step = ({ questsBuffer: { quests } }) =>
    questLog.setQuestList(
        quests.map(({ questID, active }) =>
            createQuestEntry({ questID, quest_svrTime: 0, quest_endTime: 0 }, Number(active)),
        ),
    );

const nameUnits: Step = ({ actorNamesBuffer: { actorNames } }) => {
    for (const { gid, name } of actorNames) {
        // Units that EntityManager doesn't know at this moment are skipped. This step therefore
        // has to stay behind pushScene, whose packets can bring units in.
        const unit = EntityManager.get(gid);
        if (unit) unit.display.name = name;
    }
};

const openWindows: Step = ({ openWindowsBuffer }) => {
    for (const { windowId } of openWindowsBuffer) {
        // withWindow catches errors itself, so a window that fails to open doesn't keep the next
        // ones closed.
        withWindow(windowId, (window) => window.show(), '[ReplayPlayer] Error opening window');
    }
};

const showTargetCell: Step = ({ navigationBuffer: route }) => {
    if (route?.isPathActive) Navigation.setTargetCoordinatesText(route.endX, route.endY);
};

/**
 * Takes its values from the player entity and not from the session record, so that it shows what
 * earlier steps changed there.
 */
const fillStatus: Step = () => {
    const player = getPlayer();
    if (!player) return;
    const { life } = player;
    introducePlayer(player);
    character.update({
        hp: { value: life.hp, max: life.hp_max },
        sp: { value: life.sp, max: life.sp_max },
    });
    // A stat's bonus goes under its name with a 2: str holds the base value and str2 the bonus.
    for (const stat of STATS) stats.update({ [stat]: player[stat], [`${stat}2`]: player[`${stat}_bonus`] });
};

const STEPS: readonly Step[] = [
    fillExperience,
    pushScene,
    fillInventory,
    fillCart,
    fillStorage,
    restoreCompanions,
    fillCompanionWindows,
    fillHotkeys,
    fillPartyAndFriends,
    fillQuests,
    nameUnits,
    openWindows,
    showTargetCell,
    fillStatus,
];

/** Restores the state that the client had when the recording began. If one step fails, the others still run. */
export function playInitialData(buffers: ReplayBuffers, feed: PacketFeed): void {
    for (const step of STEPS) {
        // The try block is inside the loop, so an error ends only its own step. What that step had
        // already done stays in place.
        try {
            step(buffers, feed);
        } catch (error) {
            console.error('[Replay] Initial data error:', error);
        }
    }
}
