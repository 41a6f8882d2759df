/*
 * Describes the packets for rankings, battlegrounds, memorial dungeons, the roulette and various
 * smaller notices. `CZ` holds the requests, whose fields are written in the listed order, and `ZC`
 * the replies, whose functions read the bytes from front to back. Small readers and records are
 * shared between replies, and their place in an object decides which bytes they get. Two things
 * depend on the client's date: the form of a ranking request, and the size of the roulette replies
 * that contain an item id.
 */
import { i16, i32, knownName, str, u32, type ValuesOf } from '../layout/fields';
import type { PacketReader } from '../layout/PacketReader';
import { record } from '../layout/record';
import { reply } from '../layout/reply';
import { buildPacket, customRequest, request } from '../layout/request';
import { since } from '../layout/since';

/**
 * Part of the fixed packet sizes: ten names of 24 bytes and ten points of 4 make 280, and with the
 * id the 282 of `BLACKSMITH_RANK`. Another number here would no longer fit the sizes declared
 * below.
 */
const RANKS = 10;

/**
 * One entry takes 4 + 56 + 2 = 62 bytes. The number of entries in a list follows from this size,
 * so a wrong width would change the count and shift the entries after the first.
 */
const BATTLE_FIELD = record((r) => ({ BFNO: r.u32(), BattleFieldName: r.str(56), JoinTeam: r.i16() }));

/**
 * Takes 8 bytes. The item id has two bytes here at any date, unlike the one that `itemId()` reads
 * in the replies to a spin.
 */
const ROULETTE_ITEM = record((r) => ({ row: r.u16(), position: r.u16(), itemId: r.u16(), count: r.u16() }));

/** Reads the names and points of the ten best, first place first. */
const readTopTen = (r: PacketReader) => ({ Name: r.times(RANKS, str(24)), Point: r.times(RANKS, i32) });
/**
 * Reads 8 bytes, which makes 10 with the id. `GANGSI_POINT` reads two more after them and so
 * declares 12.
 */
const readPoints = (r: PacketReader) => ({ Point: r.i32(), TotalPoint: r.i32() });
/**
 * The first 28 bytes of three battleground replies. It has to be spread before their other fields,
 * because its reads happen at that point: `BATTLEFIELD_NOTIFY_HP` has 2 + 28 + 2 + 2 = 34.
 */
const readCampMember = (r: PacketReader) => ({ accountID: r.u32(), name: r.str(24) });

/**
 * The three requests are constants of their own because both `CZ` and the table for older clients
 * use them. They have no fields, since the id alone tells which ranking is meant.
 */
const BLACKSMITH_RANK = request(0x0217, {});
const ALCHEMIST_RANK = request(0x0218, {});
const TAEKWON_RANK = request(0x0225, {});

/**
 * Serves twice: as the layout of the newer packet and, through `ValuesOf`, as the type of the
 * values that `buildRanking` takes.
 */
const ranking = { rankType: i16 };
/** Older clients have a separate request for each ranking. These are in the order of `rankType`. */
const RANKING_REQUESTS = [BLACKSMITH_RANK, ALCHEMIST_RANK, TAEKWON_RANK];

/**
 * Chooses the packet at each call, and not once when the module loads, so it follows the client's
 * date. From 20130605 on one packet carries `rankType` as a field. Before that, `rankType` is an
 * index into the table and must be 0, 1 or 2: 2 builds the empty request 0x0225. A new ranking for
 * older clients therefore needs its entry at the matching place.
 */
const buildRanking = (values: ValuesOf<typeof ranking>) =>
    since(20_130_605) ? buildPacket(0x097c, ranking, values) : new RANKING_REQUESTS[values.rankType]().build();

/**
 * `RANKING` is the one request with a builder of its own, because its id and its fields change
 * with the date. The others have a fixed id. The three older ranking requests can also be sent
 * directly.
 */
export const CZ = {
    BLACKSMITH_RANK,
    ALCHEMIST_RANK,
    TAEKWON_RANK,
    RANKING_PK: request(0x0237, {}),
    GANGSI_RANK: request(0x0281, { PacketSwitch: i16 }),
    RANKING: customRequest(ranking, buildRanking),
    REQ_PVPPOINT: request(0x020f, { AID: u32, GID: u32 }),
    REQ_GIVE_MANNER_BYNAME: request(0x0212, { CharName: knownName() }),

    BATTLE_FIELD_LIST: request(0x07ea, {}),
    JOIN_BATTLE_FIELD: request(0x07ec, { BFNO: u32, JoinTeam: i16 }),
    CANCEL_BATTLE_FIELD: request(0x07ee, { BFNO: u32 }),
    REQ_BATTLE_STATE_MONITOR: request(0x07f0, { BFNO: u32, PowerSwitch: i16 }),
    MEMORIALDUNGEON_COMMAND: request(0x02cf, { Command: i32 }),

    REQ_OPEN_ROULETTE: request(0x0a19, {}),
    REQ_ROULETTE_INFO: request(0x0a1b, {}),
    REQ_CLOSE_ROULETTE: request(0x0a1d, {}),
    REQ_GENERATE_ROULETTE: request(0x0a1f, {}),

    REQ_REMAINTIME: request(0x01c0, {}),
    DEATH_QUESTION: request(0x0286, { Qanswer: i16 }),
    KSY_EVENT: request(0x02a5, { index: i16, count: i32 }),
    BOT_CHECK: request(0x02e6, { IsBot: i32 }),
};

/**
 * The size includes the two bytes of the id, and for -1 the length is in the packet. In
 * `ACK_RANKING` the spread stands between `rankType` and `myPoints` because the bytes do: 2 + 2 +
 * 280 + 4 = 288. `ACK_RANKING2` has ids of 4 bytes in place of the names, hence 2 + 2 + 40 + 40 +
 * 4 = 88. In `BATTLE_FIELD_LIST` the bytes that remain decide how many entries are read, and
 * `Count` is just passed on. The two roulette replies with an item id grow by two bytes at
 * 20181121, from 23 to 25 and from 21 to 23.
 */
export const ZC = {
    BLACKSMITH_RANK: reply(0x0219, 282, readTopTen),
    ALCHEMIST_RANK: reply(0x021a, 282, readTopTen),
    TAEKWON_RANK: reply(0x0226, 282, readTopTen),
    GANGSI_RANK: reply(0x0282, 284, (r) => ({ ...readTopTen(r), PacketSwitch: r.i16() })),
    ACK_RANKING: reply(0x097d, 288, (r) => ({ rankType: r.i16(), ...readTopTen(r), myPoints: r.i32() })),
    ACK_RANKING2: reply(0x0af6, 88, (r) => ({
        rankType: r.i16(),
        CharID: r.times(RANKS, i32),
        Point: r.times(RANKS, i32),
        myPoints: r.i32(),
    })),
    BLACKSMITH_POINT: reply(0x021b, 10, readPoints),
    ALCHEMIST_POINT: reply(0x021c, 10, readPoints),
    TAEKWON_POINT: reply(0x0224, 10, readPoints),
    GANGSI_POINT: reply(0x0280, 12, (r) => ({ ...readPoints(r), PacketSwitch: r.i16() })),
    NOTIFY_RANKING: reply(0x019a, 14, (r) => ({ AID: r.u32(), ranking: r.i32(), total: r.i32() })),

    ACK_PVPPOINT: reply(0x0210, 22, (r) => ({
        AID: r.u32(),
        GID: r.u32(),
        PVP: { WinPoint: r.i32(), LosePoint: r.i32(), Point: r.i32() },
    })),
    NOTIFY_PKINFO: reply(0x021f, 66, (r) => ({
        winPoint: r.i32(),
        losePoint: r.i32(),
        killName: r.str(24),
        killedName: r.str(24),
        expireTime: { dwLowDateTime: r.u32(), dwHighDateTime: r.u32() },
    })),
    NOTIFY_CRAZYKILLER: reply(0x0220, 10, (r) => ({ AID: r.u32(), isCrazyKiller: r.i32() })),
    ACK_GIVE_MANNER_POINT: reply(0x014a, 6, (r) => ({ result: r.u32() })),
    NOTIFY_MANNER_POINT_GIVEN: reply(0x014b, 27, (r) => ({ type: r.u8(), otherCharName: r.str(24) })),

    BATTLE_FIELD_LIST: reply(0x07eb, -1, (r) => ({
        Count: r.i16(),
        ack_type: r.i16(),
        InfoList: r.list(BATTLE_FIELD),
    })),
    JOIN_BATTLE_FIELD: reply(0x07ed, 10, (r) => ({ BFNO: r.u32(), JoinTeam: r.i16(), Result: r.i16() })),
    CANCEL_BATTLE_FIELD: reply(0x07ef, 8, (r) => ({ BFNO: r.u32(), Result: r.i16() })),
    ACK_BATTLE_STATE_MONITOR: reply(0x07f1, 18, (r) => ({
        BFNO: r.u32(),
        PlayCount: r.i16(),
        BattleState: r.i16(),
        TeamCount_A: r.i16(),
        TeamCount_B: r.i16(),
        MyCount: r.i16(),
        JoinTeam: r.i16(),
    })),
    BATTLE_NOTI_START_STEP: reply(0x07f2, 8, (r) => ({ BFNO: r.u32(), Result: r.i16() })),
    BATTLE_JOIN_NOTI_DEFER: reply(0x07f3, 6, (r) => ({ BFNO: r.u32() })),
    BATTLE_JOIN_DISABLE_STATE: reply(0x07f4, 3, (r) => ({ Enable: r.u8() })),
    BATTLEFIELD_NOTIFY_CAMPINFO: reply(0x02dd, 32, (r) => ({ ...readCampMember(r), camp: r.i16() })),
    BATTLEFIELD_NOTIFY_POINT: reply(0x02de, 6, (r) => ({ pointCampA: r.i16(), pointCampB: r.i16() })),
    BATTLEFIELD_NOTIFY_POSITION: reply(0x02df, 36, (r) => ({
        ...readCampMember(r),
        job: r.u16(),
        x: r.i16(),
        y: r.i16(),
    })),
    BATTLEFIELD_NOTIFY_HP: reply(0x02e0, 34, (r) => ({ ...readCampMember(r), hp: r.i16(), maxHp: r.i16() })),

    MEMORIALDUNGEON_SUBSCRIPTION_INFO: reply(0x02cb, 65, (r) => ({
        MemorialDungeonName: r.str(61),
        PriorityOrderNum: r.i16(),
    })),
    MEMORIALDUNGEON_SUBSCRIPTION_NOTIFY: reply(0x02cc, 4, (r) => ({ PriorityOrderNum: r.i16() })),
    MEMORIALDUNGEON_INFO: reply(0x02cd, 71, (r) => ({
        MemorialDungeonName: r.str(61),
        DestroyDate: r.u32(),
        EnterTimeOutDate: r.u32(),
    })),
    MEMORIALDUNGEON_NOTIFY: reply(0x02ce, 10, (r) => ({ Type: r.i32(), EnterLimitDate: r.u32() })),

    ACK_OPEN_ROULETTE: reply(0x0a1a, { 0: 23, 20_181_121: 25 }, (r) => ({
        result: r.i8(),
        serial: r.i32(),
        step: r.i8(),
        idx: r.i8(),
        additionItemID: r.itemId(),
        goldPoint: r.i32(),
        silverPoint: r.i32(),
        bronzePoint: r.i32(),
    })),
    ACK_ROULETTE_INFO: reply(0x0a1c, -1, (r) => {
        // These two bytes come before the serial and are not passed on. Without the skip, the
        // serial and all items would be read two bytes too early.
        r.skip(2);
        // The serial must be read before the items, as the list takes the bytes that are left: 8
        // of them give one item.
        return { serial: r.u32(), items: r.listWhileBytes(ROULETTE_ITEM) };
    }),
    ACK_CLOSE_ROULETTE: reply(0x0a1e, 3, (r) => ({ result: r.u8() })),
    ACK_GENERATE_ROULETTE: reply(0x0a20, { 0: 21, 20_181_121: 23 }, (r) => ({
        result: r.u8(),
        step: r.u16(),
        idx: r.u16(),
        additionItemID: r.itemId(),
        remainGold: r.i32(),
        remainSilver: r.i32(),
        remainBronze: r.i32(),
    })),

    MVP_GETTING_SPECIAL_EXP: reply(0x010b, 6, (r) => ({ exp: r.u32() })),
    MVP: reply(0x010c, 6, (r) => ({ AID: r.u32() })),
    NOTIFY_PCBANG: reply(0x0278, 2),
    PCBANG_EFFECT: reply(0x027b, 14, (r) => ({ ExpFactor: r.i32(), ExpFactor2: r.i32(), DropFactor: r.i32() })),
    NOTIFY_PCBANG_PLAYING_TIME: reply(0x02bc, 6, (r) => ({ TimeMinute: r.i32() })),
    GOLDPCCAFE_POINT: reply(0x0a15, 12, (r) => ({
        isActive: r.u8(),
        mode: r.u8(),
        point: r.u32(),
        playedTime: r.u32(),
    })),
    REPLY_REMAINTIME: reply(0x01c1, 14, (r) => ({ Result: r.i32(), ExpirationDate: r.i32(), RemainTime: r.i32() })),
    INFO_REMAINTIME: reply(0x01c2, 10, (r) => ({ Type: r.i32(), RemainTime: r.i32() })),
    DEATH_QUESTION: reply(0x0285, 6, (r) => ({ Qcategory: r.i16(), Qnum: r.i16() })),
    BOSS_INFO: reply(0x0293, 70, (r) => ({
        infoType: r.u8(),
        xPos: r.i32(),
        yPos: r.i32(),
        minHour: r.u16(),
        minMinute: r.u16(),
        maxHour: r.u16(),
        maxMinute: r.u16(),
        name: r.str(51),
    })),
    COLLECTORDEAD: reply(0x0186, 6, (r) => ({ ServerID: r.u32() })),
    DEFINE_CHECK: reply(0x07ff, -1, (r) => ({ Result: r.i32() })),
};
