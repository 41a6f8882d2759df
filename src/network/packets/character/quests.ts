import { i32, u8, u32 } from '../layout/fields';
import type { Item, PacketReader } from '../layout/PacketReader';
import { record } from '../layout/record';
import { reply } from '../layout/reply';
import { request } from '../layout/request';

const ALSO_INCOMING = { alsoIncoming: true };
/** The size of a quest in the list of missions, which has room for three targets. */
const MISSION_BYTES = 104;

/** A target of a hunt: the monster and how many were killed. */
const TARGET = record((r) => ({ mobGID: r.u32(), huntCount: r.i16(), mobName: r.str(24) }));
const TARGET_V2 = record((r) => ({
    mobGID: r.u32(),
    huntCount: r.i16(),
    maxCount: r.i16(),
    mobName: r.str(24),
}));

const readMonster = (r: PacketReader) => ({
    mobType: r.u32(),
    mobGID: r.u32(),
    lvlMin: r.i16(),
    lvlMax: r.i16(),
    huntCount: r.i16(),
});
const ADDED_TARGET2 = record((r) => ({ huntID: r.u32(), ...readMonster(r), mobName: r.str(24) }));
const TARGET_V3 = record((r) => ({
    huntID: r.u32(),
    ...readMonster(r),
    maxCount: r.i16(),
    mobName: r.str(24),
}));
const ADDED_TARGET3 = record((r) => ({
    huntID: r.u32(),
    huntIDCount: r.u32(),
    ...readMonster(r),
    mobName: r.str(24),
}));
const TARGET_V4 = record((r) => ({
    huntID: r.u32(),
    huntIDCount: r.u32(),
    ...readMonster(r),
    maxCount: r.i16(),
    mobName: r.str(24),
}));

/** Creates a reader for a quest. Its length depends on its list of targets. */
const questWith =
    <T>(target: Item<T>) =>
    (r: PacketReader) => {
        const quest = {
            questID: r.u32(),
            active: r.u8(),
            quest_svrTime: r.u32(),
            quest_endTime: r.u32(),
            count: r.i16(),
        };
        return { ...quest, hunt: r.times(quest.count, target) };
    };
const QUEST_V2 = record(questWith(TARGET_V2));
const QUEST_V3 = record(questWith(TARGET_V3));
const QUEST_V4 = record(questWith(TARGET_V4));

const questListOf =
    <T>(quest: Item<T>) =>
    (r: PacketReader) => {
        const questCount = r.i32();
        return { questCount, QuestList: r.times(questCount, quest) };
    };

const LISTED_QUEST = record((r) => ({ questID: r.u32(), active: r.u8(), count: 0 }));

function readMission(r: PacketReader) {
    const mission = { questID: r.u32(), quest_svrTime: r.u32(), quest_endTime: r.u32(), count: r.i16() };
    return { ...mission, hunt: r.times(mission.count, TARGET) };
}

/** Reads the missions at the end of the packet. Each one takes the same number of bytes. */
function readMissions(r: PacketReader) {
    const length = Math.floor(r.remaining / MISSION_BYTES);
    const start = r.packetLength - length * MISSION_BYTES;
    return Array.from({ length }, (_, i) => {
        r.position = start + i * MISSION_BYTES;
        return readMission(r);
    });
}

const HUNTED = record((r) => ({ questID: r.u32(), mobGID: r.u32(), maxCount: r.i16(), count: r.i16() }));
const PROGRESS = record((r) => ({ questID: r.u32(), mobGID: r.u32(), maxCount: r.i16(), huntCount: r.i16() }));
const PROGRESS2 = record((r) => ({ huntID: r.u32(), mobGID: r.u32(), maxCount: r.i16(), huntCount: r.i16() }));
const PROGRESS3 = record((r) => ({ questID: r.u32(), huntID: r.u32(), maxCount: r.i16(), huntCount: r.i16() }));
const PROGRESS4 = record((r) => ({
    questID: r.u32(),
    huntID: r.u32(),
    huntIDCount: r.u32(),
    maxCount: r.i16(),
    huntCount: r.i16(),
}));

const ACHIEVEMENT = record((r) => ({
    ach_id: r.i32(),
    completed: r.u8(),
    objective: r.times(10, i32).filter((count) => count > 0),
    completed_at: r.i32(),
    reward: r.u8(),
}));

const readRank = (r: PacketReader) => ({
    total_points: r.i32(),
    rank: r.i16(),
    current_rank_points: r.i32(),
    next_rank_points: r.i32(),
});

const isAchievement = ({ ach_id }: { ach_id: number }) => ach_id > 0;

const REPUTATION = record((r) => ({ type: r.i64(), points: r.i64() }));

export const CZ = {
    ACTIVE_QUEST: request(0x02b6, { questID: u32, active: u8 }),
    HUNTINGLIST: request(0x0279, {}),
    REQ_ACH_REWARD: request(0x0a25, { ach_id: u32 }, ALSO_INCOMING),
    REQ_CHANGE_TITLE: request(0x0a2e, { title_id: u32 }, ALSO_INCOMING),
    UI_OPEN: request(0x0a68, { UIType: u8 }, ALSO_INCOMING),
    REQ_CHECK_ATTENDANCE: request(0x0aef, {}, ALSO_INCOMING),
};

export const ZC = {
    ALL_QUEST_LIST: reply(0x02b1, -1, (r) => ({ questCount: r.i32(), QuestList: r.list(LISTED_QUEST) })),
    ALL_QUEST_MISSION: reply(0x02b2, -1, (r) => ({ questCount: r.i32(), QuestList: readMissions(r) })),
    ALL_QUEST_LIST_V2: reply(0x097a, -1, questListOf(QUEST_V2)),
    ALL_QUEST_LIST_V3: reply(0x09f8, -1, questListOf(QUEST_V3)),
    ALL_QUEST_LIST_V4: reply(0x0aff, -1, questListOf(QUEST_V4)),

    // These packets always have room for three targets, even if there are fewer.
    ADD_QUEST: reply(0x02b3, 107, questWith(TARGET)),
    ADD_QUEST2: reply(0x09f9, 143, questWith(ADDED_TARGET2)),
    ADD_QUEST3: reply(0x0b0c, 155, questWith(ADDED_TARGET3)),
    DEL_QUEST: reply(0x02b4, 6, (r) => ({ questID: r.u32() })),
    ACTIVE_QUEST: reply(0x02b7, 7, (r) => ({ questID: r.u32(), active: r.u8() })),
    HUNTINGLIST: reply(0x027a, -1, (r) => ({ HuntingList: r.list(HUNTED) })),
    QUEST_NOTIFY_EFFECT: reply(0x0446, 14, (r) => ({
        npcID: r.u32(),
        xPos: r.i16(),
        yPos: r.i16(),
        effect: r.i16(),
        color: r.i16(),
    })),

    UPDATE_MISSION_HUNT: reply(0x02b5, -1, (r) => ({ questCount: r.i16(), hunt: r.list(PROGRESS) })),
    UPDATE_MISSION_HUNT2: reply(0x08fe, -1, (r) => {
        const hunt = r.list(PROGRESS2);
        return { questCount: hunt.length, hunt };
    }),
    UPDATE_MISSION_HUNT3: reply(0x09fa, -1, (r) => ({ questCount: r.i16(), hunt: r.list(PROGRESS3) })),
    UPDATE_MISSION_HUNT4: reply(0x0afe, -1, (r) => ({ questCount: r.i16(), hunt: r.list(PROGRESS4) })),

    ALL_ACH_LIST: reply(0x0a23, -1, (r) => ({
        total_achievements: r.i32(),
        ...readRank(r),
        ach_list: r.listWhileBytes(ACHIEVEMENT).filter(isAchievement),
    })),
    ACH_UPDATE: reply(0x0a24, 66, (r) => ({
        ...readRank(r),
        ach_list: r.times(1, ACHIEVEMENT).filter(isAchievement),
    })),
    REQ_ACH_REWARD_ACK: reply(0x0a26, 7, (r) => ({ failed: r.u8(), ach_id: r.i32() })),
    ACK_CHANGE_TITLE: reply(0x0a2f, 7, (r) => ({ result: r.u8(), title_id: r.u32() })),

    REPUTE_INFO: reply(0x0b8d, -1, (r) => ({ success: r.u8(), reputeInfo: r.list(REPUTATION) })),
    UI_OPEN: reply(0x0ae2, 7, (r) => ({ ui_type: r.i8(), data: r.u32() })),
    UI_OPEN_V3: reply(0x0b9a, 11, (r) => ({ ui_type: r.i8(), data: r.u64() })),
};

/** This structure is listed under its own name, outside the groups of the catalogue. */
export const ZC_REPUTE_OPEN = reply(0x0b8e, 18, (r) => ({ table: r.i64(), type: r.u32(), mode: r.u32() }));
