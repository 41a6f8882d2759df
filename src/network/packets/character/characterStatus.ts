import { u8, u16 } from '../layout/fields';
import type { PacketReader } from '../layout/PacketReader';
import { reply } from '../layout/reply';
import { buildPacket, customRequest, request } from '../layout/request';

const FIRST_TRAIT = 219;
const LAST_TRAIT = 224;

/** A character's stats and the values that follow from them. */
export const readStatus = (r: PacketReader) => ({
    str: r.u8(),
    standardStr: r.u8(),
    agi: r.u8(),
    standardAgi: r.u8(),
    vit: r.u8(),
    standardVit: r.u8(),
    Int: r.u8(),
    standardInt: r.u8(),
    dex: r.u8(),
    standardDex: r.u8(),
    luk: r.u8(),
    standardLuk: r.u8(),
    attPower: r.i16(),
    refiningPower: r.i16(),
    max_mattPower: r.i16(),
    min_mattPower: r.i16(),
    itemdefPower: r.i16(),
    plusdefPower: r.i16(),
    mdefPower: r.i16(),
    plusmdefPower: r.i16(),
    hitSuccessValue: r.i16(),
    avoidSuccessValue: r.i16(),
    plusAvoidSuccessValue: r.i16(),
    criticalSuccessValue: r.i16(),
    ASPD: r.i16(),
    plusASPD: r.i16(),
});

const raise = { statusID: u16, changeAmount: u8 };

export const CZ = {
    REQ_STATUS: request(0x00ba, {}),
    STATUS_CHANGE: customRequest(raise, (values) => {
        const isTrait = values.statusID >= FIRST_TRAIT && values.statusID <= LAST_TRAIT;
        return isTrait ? buildPacket(0x0b24, raise, values, 6) : buildPacket(0x00bb, raise, values);
    }),
};

export const ZC = {
    PAR_CHANGE: reply(0x00b0, 8, (r) => ({ varID: r.u16(), count: r.i32() })),
    LONGPAR_CHANGE: reply(0x00b1, 8, (r) => ({ varID: r.u16(), amount: r.i32() })),
    STATUS_CHANGE_ACK: reply(0x00bc, 6, (r) => ({ statusID: r.u16(), result: r.u8(), value: r.u8() })),
    STATUS: reply(0x00bd, 44, (r) => ({ point: r.i16(), ...readStatus(r) })),
    STATUS_CHANGE: reply(0x00be, 5, (r) => ({ statusID: r.u16(), value: r.u8() })),
    ATTACK_RANGE: reply(0x013a, 4, (r) => ({ currentAttRange: r.i16() })),
    RECOVERY: reply(0x013d, 6, (r) => ({ varID: r.i16(), amount: r.i16() })),
    PAR_CHANGE_USER: reply(0x01ab, 12, (r) => ({ AID: r.u32(), varID: r.u16(), count: r.i32() })),
    NOTIFY_EXP: reply(0x07f6, 14, (r) => ({
        AID: r.u32(),
        amount: r.i32(),
        varID: r.u16(),
        expType: r.i16(),
    })),
    RECOVERY2: reply(0x0a27, 8, (r) => ({ varID: r.i16(), amount: r.i32() })),
    LONGLONGPAR_CHANGE: reply(0x0acb, 12, (r) => ({ varID: r.u16(), amount: r.i64() })),
    NOTIFY_EXP2: reply(0x0acc, 18, (r) => ({
        AID: r.u32(),
        amount: r.i32(),
        amount2: r.i32(),
        varID: r.u16(),
        expType: r.i16(),
    })),
    RECOVER_PENALTY_OVERWEIGHT: reply(0x0ade, 6, (r) => ({ percentage: r.u32() })),
    PAR_4JOB_CHANGE: reply(0x0b25, 6, (r) => ({ varID: r.u16(), count: r.u16() })),
};
