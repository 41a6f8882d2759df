import { Session } from '../../../core/state/Session';
import { PetMotion } from '../../../db/tables/pets/PetMotion';
import { EffectIds } from '../../../db/tables/skills/EffectIds';
import { StatusParameter } from '../../../db/tables/world/StatusParameter';
import { Damage } from '../../../effects/damage/Damage';
import { EffectManager } from '../../../effects/EffectManager';
import type { Entity } from '../../../entities/Entity';
import { getPlayer } from '../../../entities/getPlayer';
import type { PacketOf } from '../../../network/hookPackets';
import { PACKET } from '../../../network/packets/PACKET';
import { party } from '../../../player/company/party';
import { playerSkills } from '../../../player/skills/skillBooks';
import { Renderer } from '../../../renderer/frame/Renderer';
import { ChangeCart } from '../../../windows/events/carts/ChangeCart';
import { Equipment } from '../../../windows/items/Equipment/Equipment';
import { SkillList } from '../../../windows/skills/SkillList/SkillList';
import { BasicInfo } from '../../../windows/status/BasicInfo/BasicInfo';
import type { Stat, Trait, WinStatsKey } from '../../../windows/status/WinStats/createWinStatsWindow';
import { WinStats } from '../../../windows/status/WinStats/WinStats';
import { hasPetBeenQuiet, letPetTalk } from './petTalk';

const { ZC } = PACKET;

const DANGER_SHARE = 0.25;

type ParameterName = keyof typeof StatusParameter;
type Points = 'hp' | 'sp' | 'ap';

/** What the five packets that change a parameter have between them. */
interface ParameterChange {
    readonly varID?: number;
    readonly statusType?: number;
    readonly statusID?: number;
    readonly amount?: number;
    readonly count?: number;
    readonly value?: number;
    readonly defaultStatus?: number;
    readonly plusStatus?: number;
}

type Action = (amount: number, player: Entity) => void;

const STATS: Partial<Record<ParameterName, Stat | Trait>> = {
    STR: 'str',
    AGI: 'agi',
    VIT: 'vit',
    INT: 'int',
    DEX: 'dex',
    LUK: 'luk',
    VAR_SP_POW: 'pow',
    VAR_SP_STA: 'sta',
    VAR_SP_WIS: 'wis',
    VAR_SP_SPL: 'spl',
    VAR_SP_CON: 'con',
    VAR_SP_CRT: 'crt',
};

/** What is only passed on to the status window. */
const SHOWN_VALUES: Partial<Record<ParameterName, WinStatsKey>> = {
    POINT: 'statuspoint',
    STANDARD_STR: 'str3',
    STANDARD_AGI: 'agi3',
    STANDARD_VIT: 'vit3',
    STANDARD_INT: 'int3',
    STANDARD_DEX: 'dex3',
    STANDARD_LUK: 'luk3',
    ATTPOWER: 'atak',
    REFININGPOWER: 'atak2',
    // The other way round than in the status block.
    MAX_MATTPOWER: 'matak',
    MIN_MATTPOWER: 'matak2',
    ITEMDEFPOWER: 'def',
    PLUSDEFPOWER: 'def2',
    MDEFPOWER: 'mdef',
    PLUSMDEFPOWER: 'mdef2',
    HITSUCCESSVALUE: 'hit',
    AVOIDSUCCESSVALUE: 'flee',
    PLUSAVOIDSUCCESSVALUE: 'flee2',
    CRITICALSUCCESSVALUE: 'critical',
    ASPD: 'aspd',
    VAR_SP_PATK: 'patk',
    VAR_SP_SMATK: 'smatk',
    VAR_SP_RES: 'res',
    VAR_SP_MRES: 'mres',
    VAR_SP_HPLUS: 'hplus',
    VAR_SP_CRATE: 'crate',
    VAR_SP_TRAITPOINT: 'trait_point',
    VAR_SP_UPOW: 'pow3',
    VAR_SP_USTA: 'sta3',
    VAR_SP_UWIS: 'wis3',
    VAR_SP_USPL: 'spl3',
    VAR_SP_UCON: 'con3',
    VAR_SP_UCRT: 'crt3',
};

/** Shows points after a change, once the server has told both them and their maximum. */
function showPoints({ life }: Entity, kind: Points): void {
    life.update();
    const max = life[`${kind}_max`];
    if (life[kind] < 0 || max < 0) return;
    BasicInfo.update(kind, life[kind], max);
    if (kind === 'hp') party.setLife(Session.AID, { hp: life.hp, hp_max: max });
}

function setPoints(player: Entity, kind: Points, field: Points | `${Points}_max`, amount: number): void {
    player.life[field] = amount;
    showPoints(player, kind);
}

function setHp(hp: number, player: Entity): void {
    setPoints(player, 'hp', 'hp', hp);
    if (hp <= player.life.hp_max * DANGER_SHARE && hasPetBeenQuiet()) letPetTalk(PetMotion.PM_DANGER);
    if (hp <= 1) letPetTalk(PetMotion.PM_DEAD);
}

function setBaseLevel(level: number, player: Entity): void {
    player.clevel = level;
    player.aura.load(EffectManager);
    BasicInfo.update('blvl', level);
    Equipment.onLevelUp();
    ChangeCart.onLevelUp(level);
    letPetTalk(PetMotion.PM_LEVELUP);
}

function setJobLevel(level: number, player: Entity): void {
    player.joblevel = level;
    BasicInfo.update('jlvl', level);
    SkillList.onLevelUp();
}

function setExperience(field: `${'base' | 'job'}_exp${'' | '_next'}`, amount: number): void {
    BasicInfo[field] = amount;
    if (field.startsWith('base')) BasicInfo.update('bexp', BasicInfo.base_exp, BasicInfo.base_exp_next);
    else BasicInfo.update('jexp', BasicInfo.job_exp, Math.max(BasicInfo.job_exp_next, 0));
}

function setWeight(weight: number, player: Entity): void {
    player.weight = weight;
    BasicInfo.update('weight', weight, BasicInfo.weight_max);
}

function setMaxWeight(limit: number, player: Entity): void {
    player.max_weight = BasicInfo.weight_max = limit;
    BasicInfo.update('weight', player.weight, limit);
}

const ACTIONS: Partial<Record<ParameterName, Action>> = {
    SPEED: (speed, { walk }) => Object.assign(walk, { speed }),
    EXP: (amount) => setExperience('base_exp', amount),
    MAXEXP: (amount) => setExperience('base_exp_next', amount),
    JOBEXP: (amount) => setExperience('job_exp', amount),
    MAXJOBEXP: (amount) => setExperience('job_exp_next', amount),
    VIRTUE: () => {},
    HONOR: () => {},
    HP: setHp,
    MAXHP: (amount, player) => setPoints(player, 'hp', 'hp_max', amount),
    SP: (amount, player) => setPoints(player, 'sp', 'sp', amount),
    MAXSP: (amount, player) => setPoints(player, 'sp', 'sp_max', amount),
    VAR_SP_AP: (amount, player) => setPoints(player, 'ap', 'ap', amount),
    VAR_SP_MAXAP: (amount, player) => setPoints(player, 'ap', 'ap_max', amount),
    CLEVEL: setBaseLevel,
    JOBLEVEL: setJobLevel,
    SKPOINT: (amount) => playerSkills.setPoints(amount),
    MONEY: (amount) => BasicInfo.update('zeny', amount),
    WEIGHT: setWeight,
    MAXWEIGHT: setMaxWeight,
};

let names: Map<number, ParameterName> | undefined;

function findName(id: number | undefined): ParameterName | undefined {
    names ??= new Map(Object.entries(StatusParameter).map(([name, value]) => [value, name as ParameterName]));
    return names.get(id ?? -1);
}

export function onParameterChange(packet: ParameterChange): void {
    const name = findName(packet.varID ?? packet.statusType ?? packet.statusID);
    const amount = packet.amount ?? packet.count ?? packet.value ?? 0;
    const [stat, key, action] = name ? [STATS[name], SHOWN_VALUES[name], ACTIONS[name]] : [];
    const player = getPlayer();
    if (stat) {
        WinStats.update(stat, packet.defaultStatus ?? amount);
        if (packet.plusStatus !== undefined) WinStats.update(`${stat}2`, packet.plusStatus);
    } else if (key) WinStats.update(key, amount);
    else if (!action) console.error('Main::onParameterChange() - Unsupported type', packet);
    else if (player) action(amount, player);
}

export function onStatRaised({ statusID, result, value }: PacketOf<typeof ZC.STATUS_CHANGE_ACK>): void {
    const name = findName(statusID);
    const stat = name && STATS[name];
    if (result && stat) WinStats.update(stat, value);
}

const STATUS_BLOCK = {
    str: 'str',
    agi: 'agi',
    vit: 'vit',
    int: 'Int',
    dex: 'dex',
    luk: 'luk',
    str3: 'standardStr',
    agi3: 'standardAgi',
    vit3: 'standardVit',
    int3: 'standardInt',
    dex3: 'standardDex',
    luk3: 'standardLuk',
    atak: 'attPower',
    atak2: 'refiningPower',
    matak: 'min_mattPower',
    matak2: 'max_mattPower',
    flee: 'avoidSuccessValue',
    flee2: 'plusAvoidSuccessValue',
    critical: 'criticalSuccessValue',
    hit: 'hitSuccessValue',
    def: 'itemdefPower',
    def2: 'plusdefPower',
    mdef: 'mdefPower',
    mdef2: 'plusmdefPower',
    statuspoint: 'point',
} as const;

export function onStatusBlock(block: PacketOf<typeof ZC.STATUS>): void {
    WinStats.update('aspd', (block.ASPD + block.plusASPD) / 4);
    for (const [key, field] of Object.entries(STATUS_BLOCK)) WinStats.update(key as WinStatsKey, block[field]);
}

export function onRecovery({ varID, amount }: PacketOf<typeof ZC.RECOVERY>): void {
    const player = getPlayer();
    const isSp = varID === StatusParameter.SP;
    if (!player || (!isSp && varID !== StatusParameter.HP)) return;
    const kind = isSp ? 'sp' : 'hp';
    Damage.add(amount, player, Renderer.tick, undefined, Damage.TYPE.HEAL | (isSp ? Damage.TYPE.SP : 0));
    EffectManager.spam({ effectId: isSp ? EffectIds.EF_SPTIME : EffectIds.EF_HPTIME, ownerAID: player.GID });
    setPoints(player, kind, kind, player.life[kind] + amount);
}
