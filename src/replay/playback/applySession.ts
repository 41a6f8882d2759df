/*
 * Turns the record of a replayed character into live client state: ids and flags in Session, a
 * player entity, the companions, and the character's money and weight. applySession runs the whole
 * sequence and writes Session first, because createPlayer takes the ids, sex and cart data from
 * there and not from the record. The finished entity then becomes Session.Entity, and the start
 * position goes back to the caller. applyCompanions is exported because playInitialData runs it a
 * second time.
 */
import { Session } from '../../core/state/Session';
import { Entity } from '../../entities/Entity';
import { homunculus, mercenary as ownMercenary, pet as ownPet } from '../../player/company/companions';
import { character } from '../../player/status/character';
import { STATS } from '../../player/status/stats';
import type { ReplaySessionRecord } from '../records/characterRecords';
import { replayDebugLog } from '../replayDebugLog';

/**
 * The fallbacks for name, map and both speeds also replace an empty or zero value, while life and
 * direction only replace a missing one.
 */
const DEFAULT = { name: 'Replay', map: 'prontera.rsw', speed: 150, attackSpeed: 300, life: 100, direction: 4 };

const LOOKS = [
    'head',
    'headpalette',
    'bodypalette',
    'weapon',
    'shield',
    'accessory',
    'accessory2',
    'accessory3',
    'robe',
] as const;
const META = [
    'tailMagic',
    'region',
    'service',
    'serverType',
    'mapType',
    'packetCount',
    'endFileOffset',
    'saveUiOptions',
] as const;

interface ReplayStart {
    readonly mapName: string;
    readonly x: number;
    readonly y: number;
    readonly direction: number;
}

export function applyCompanions({ pet, homun, mercenary, elemental }: ReplaySessionRecord): void {
    if (pet?.aid) {
        // The pet's window data uses other names than the recording, so the renamed fields are
        // added to the spread ones, for example hunger again as hungry.
        const { aid, level, hunger, intimacy, oldFullness } = pet;
        ownPet.arrive(aid);
        ownPet.learn({ ...pet, GID: aid, clevel: level, hungry: hunger, friendly: intimacy, oldHungry: oldFullness });
    }
    if (homun?.gid) {
        homunculus.arrive(homun.gid);
        homunculus.learn(homun);
    }
    if (mercenary?.gid) {
        ownMercenary.arrive(mercenary.gid);
        ownMercenary.learn(mercenary);
    }
    if (elemental?.gid) {
        Session.elementalId = elemental.gid;
        // A copy, so that assigning to fields of Session.elemental doesn't alter the recording.
        Session.elemental = { ...elemental };
    }
}

function applyMeta(record: ReplaySessionRecord): void {
    const { tailMagic, region, service, serverType } = record;
    // A region, service or server type of 0 counts as recorded, but a tailMagic of 0 doesn't. With
    // nothing recorded, Session.replayMeta keeps its former value.
    if (!tailMagic && (region ?? service ?? serverType) === undefined) return;
    Session.replayMeta = Object.fromEntries(META.filter((key) => key in record).map((key) => [key, record[key]]));
}

function createPlayer(record: ReplaySessionRecord, { x, y, direction }: ReplayStart): Entity {
    const effectState = record.effectState ?? record.option ?? 0;
    const player = new Entity({
        objecttype: Entity.TYPE_PC,
        AID: Session.AID,
        GID: Session.GID,
        name: record.characterName || DEFAULT.name,
        sex: Session.Sex,
        job: record.job ?? 0,
        clevel: record.level ?? 1,
        joblevel: record.joblevel ?? 1,
        speed: record.speed || DEFAULT.speed,
        attack_speed: record.attack_speed || DEFAULT.attackSpeed,
        ...Object.fromEntries(LOOKS.map((look) => [look, record[look] ?? 0])),
        effectState,
        hasCart: Session.hasCart,
        CartNum: Session.CartNum,
        position: [x, y, 0],
        direction,
    });
    player.option = effectState;
    // A stat that is missing or 0 becomes 1. A recorded bonus of 4294967294 becomes -2 through `|
    // 0`.
    for (const stat of STATS) {
        player[stat] = record[stat] || 1;
        // The bonus can be negative but was recorded as an unsigned number.
        player[`${stat}_bonus`] = (record[`${stat}_bonus`] ?? 0) | 0;
    }
    const { life } = player;
    // Current values must be set before the maxima, which fall back to them. With only hp 40
    // recorded the result is 40/40, with only maxHp 500 it is 500/500, and with neither 100/100. A
    // recorded hp of 0 stays 0.
    life.hp = record.hp ?? record.maxHp ?? DEFAULT.life;
    life.hp_max = record.maxHp ?? life.hp;
    life.sp = record.sp ?? record.maxSp ?? DEFAULT.life;
    life.sp_max = record.maxSp ?? life.sp;
    return player;
}

/** Makes the recorded character the player's own, and returns where it enters the world. */
export function applySession(record: ReplaySessionRecord): ReplayStart {
    Session.AID = record.AID ?? 0;
    // A GID of 0 is replaced by the AID as well, hence `||`.
    Session.GID = record.GID || Session.AID;
    Session.Sex = record.sex === 1 ? 1 : 0;
    Session.hasCart = record.hasCart ?? false;
    applyCompanions(record);
    applyMeta(record);

    // A recorded direction of 0 is kept, since these defaults only stand in for undefined.
    const { mapName, startX: x = 0, startY: y = 0, startDir: direction = DEFAULT.direction } = record;
    const start = { mapName: mapName || DEFAULT.map, x, y, direction };
    const player = createPlayer(record, start);
    Session.Entity = player;
    const { money: zeny = 0, weight: value = 0, max_weight: max = 0 } = record;
    character.update({ zeny, weight: { value, max } });
    const { display, sex, head, job, life } = player;
    replayDebugLog(
        `[Replay] Session applied — name: ${display.name}, sex: ${sex}, head: ${head}, job: ${job}, ` +
            `map: ${start.mapName}, HP: ${life.hp}/${life.hp_max}, SP: ${life.sp}/${life.sp_max}`,
    );
    return start;
}
