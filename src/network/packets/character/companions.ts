import { i8, i16, i32, itemId, pos3, str, u8, u16, u32 } from '../layout/fields';
import type { PacketReader } from '../layout/PacketReader';
import { reply } from '../layout/reply';
import { datedRequest, request } from '../layout/request';
import { readSkillUpdate, SKILL } from './skillRecords';

const readPet = (r: PacketReader) => ({
    szName: r.str(24),
    bModified: r.u8(),
    nLevel: r.i16(),
    nFullness: r.i16(),
    nRelationship: r.i16(),
});

const readStrength = (r: PacketReader) => ({
    atk: r.i16(),
    Matk: r.i16(),
    hit: r.i16(),
    critical: r.i16(),
    def: r.i16(),
    Mdef: r.i16(),
    flee: r.i16(),
    aspd: r.i16(),
});

const readShortLife = (r: PacketReader) => ({ hp: r.i16(), maxHP: r.i16(), sp: r.i16(), maxSP: r.i16() });
const readLife = (r: PacketReader) => ({ hp: r.i32(), maxHP: r.i32(), sp: r.i32(), maxSP: r.i32() });

const readGrowth = (r: PacketReader) => ({
    exp: r.i32(),
    maxEXP: r.i32(),
    SKPoint: r.i16(),
    ATKRange: r.i16(),
});

const readHomunculus3 = (r: PacketReader) => ({
    ...readStrength(r),
    hp: r.i32(),
    maxHP: r.i32(),
    sp: r.i16(),
    maxSP: r.i16(),
    ...readGrowth(r),
});

const FEEDING_SIZE = { 0: 5, 20_181_121: 7 };
const readFeeding = (r: PacketReader) => ({ cRet: r.i8(), ITID: r.itemId() });
const readChange = (r: PacketReader) => ({ param: r.u16(), value: r.i32() });
const readSkills = (r: PacketReader) => ({ skillList: r.list(SKILL) });

export const CZ = {
    TRYCAPTURE_MONSTER: request(0x019f, { targetAID: u32 }),
    COMMAND_PET: request(0x01a1, { cSub: i8 }),
    RENAME_PET: request(0x01a5, { szName: str(24) }),
    SELECT_PETEGG: request(0x01a7, { index: i16 }),
    PETEGG_INFO: request(0x01a8, { index: i16 }),
    PET_ACT: request(0x01a9, { data: i32 }),
    // This request contains its length, although the length depends only on the client date.
    PET_EVOLUTION: request(0x09fb, { evolutionPetEggITID: { ...itemId, varies: true } }, { alsoIncoming: true }),

    REQMAKINGHOMUN: request(0x01ca, { result: u8 }),
    COMMAND_MER: datedRequest({ type: i16, command: i8 }, 0x022d),
    RENAME_MER: request(0x0231, { name: str(24) }),

    MER_COMMAND: request(0x029f, { command: i8 }),
    MER_USE_SKILL: request(0x02a0, { selectedLevel: i16, SKID: u16, targetID: u32 }),
    MER_UPGRADE_SKILLLEVEL: request(0x02a1, { SKID: u16 }),

    REQUEST_MOVENPC: request(0x0232, { GID: u32, dest: pos3 }),
    REQUEST_ACTNPC: request(0x0233, { GID: u32, targetGID: u32, action: u8 }),
    REQUEST_MOVETOOWNER: request(0x0234, { GID: u32 }),
};

export const ZC = {
    START_CAPTURE: reply(0x019e, 2),
    TRYCAPTURE_MONSTER: reply(0x01a0, 3, (r) => ({ result: r.u8() })),
    PROPERTY_PET: reply(0x01a2, 37, (r) => ({
        ...readPet(r),
        ITID: r.u16(),
        // The oldest servers don't send the pet's kind.
        ...(r.remaining > 0 && { job: r.i16() }),
    })),
    FEED_PET: reply(0x01a3, FEEDING_SIZE, readFeeding),
    CHANGESTATE_PET: reply(0x01a4, 11, (r) => ({ type: r.i8(), GID: r.i32(), data: r.i32() })),
    PETEGG_LIST: reply(0x01a6, -1, (r) => ({ eggList: r.list(i16) })),
    PET_ACT: reply(0x01aa, 10, (r) => ({ GID: r.i32(), data: r.i32() })),
    PET_EVOLUTION_RESULT: reply(0x09fc, 6, (r) => ({ result: r.u32() })),

    PROPERTY_HOMUN: reply(0x022e, { 0: 71, 20_181_121: 73 }, (r) => ({
        ...readPet(r),
        ITID: r.itemId(),
        ...readStrength(r),
        ...readShortLife(r),
        ...readGrowth(r),
    })),
    PROPERTY_HOMUN2: reply(0x09f7, { 0: 75, 20_181_121: 77 }, (r) => ({
        ...readPet(r),
        ITID: r.itemId(),
        ...readHomunculus3(r),
    })),
    PROPERTY_HOMUN3: reply(0x0b2f, 73, (r) => ({ ...readPet(r), ...readHomunculus3(r) })),
    PROPERTY_HOMUN4: reply(0x0b76, 77, (r) => ({
        ...readPet(r),
        ...readStrength(r),
        ...readLife(r),
        ...readGrowth(r),
    })),
    PROPERTY_HOMUN5: reply(0x0ba4, 85, (r) => ({
        ...readPet(r),
        ...readStrength(r),
        ...readLife(r),
        exp: r.u64(),
        maxEXP: r.u64(),
        SKPoint: r.i16(),
        ATKRange: r.i16(),
    })),
    FEED_MER: reply(0x022f, FEEDING_SIZE, readFeeding),
    CHANGESTATE_MER: reply(0x0230, 12, (r) => ({ type: r.i8(), state: r.i8(), GID: r.i32(), data: r.i32() })),
    HOSKILLINFO_LIST: reply(0x0235, -1, readSkills),
    HOSKILLINFO_UPDATE: reply(0x0239, 11, readSkillUpdate),
    HO_PAR_CHANGE: reply(0x07db, 8, readChange),
    HO_PAR_CHANGE2: reply(0x0ba5, 12, (r) => ({ param: r.u16(), value: r.u64() })),

    PROPERTY_MERCE: reply(0x027d, 62, (r) => ({
        name: r.str(24),
        level: r.i16(),
        faith: r.i16(),
        summonCount: r.i16(),
        ...readStrength(r),
        ...readShortLife(r),
        ATKRange: r.i16(),
        exp: r.i32(),
    })),
    MER_INIT: reply(0x029b, 80, (r) => ({
        AID: r.i32(),
        ...readStrength(r),
        name: r.str(24),
        level: r.i16(),
        ...readLife(r),
        ExpireDate: r.i32(),
        faith: r.i16(),
        toal_call_num: r.i32(),
        approval_monster_kill_counter: r.i32(),
        ATKRange: r.i16(),
    })),
    MER_PROPERTY: reply(0x029c, 66, (r) => ({
        ...readStrength(r),
        name: r.str(24),
        level: r.i16(),
        ...readShortLife(r),
        ExpireDate: r.i32(),
        faith: r.i16(),
        toal_call_num: r.i32(),
        approval_monster_kill_counter: r.i32(),
    })),
    MER_SKILLINFO_LIST: reply(0x029d, -1, readSkills),
    MER_SKILLINFO_UPDATE: reply(0x029e, 11, readSkillUpdate),
    MER_PAR_CHANGE: reply(0x02a2, 8, readChange),

    EL_INIT: reply(0x081d, 22, (r) => ({ AID: r.i32(), ...readLife(r) })),
    EL_PAR_CHANGE: reply(0x081e, 8, readChange),
};
