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
import { character, type Measure } from '../../../player/status/character';
import { type Stat, type StatKey, type StatValues, stats, type Trait } from '../../../player/status/stats';
import { Renderer } from '../../../renderer/frame/Renderer';
import { ChangeCart } from '../../../windows/events/carts/ChangeCart';
import { Equipment } from '../../../windows/items/Equipment/Equipment';
import { SkillList } from '../../../windows/skills/SkillList/SkillList';
import { WinStats } from '../../../windows/status/WinStats/WinStats';
import { hasPetBeenQuiet, letPetTalk } from './petTalk';

const { ZC } = PACKET;

const DANGER_SHARE = 0.25;

type ParameterName = keyof typeof StatusParameter;
type Points = 'hp' | 'sp' | 'ap';

/** The fields of the five packets that change a parameter. Each packet has some of them. */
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

const STAT_VALUES: Partial<Record<ParameterName, StatKey>> = {
    POINT: 'statuspoint',
    STANDARD_STR: 'str3',
    STANDARD_AGI: 'agi3',
    STANDARD_VIT: 'vit3',
    STANDARD_INT: 'int3',
    STANDARD_DEX: 'dex3',
    STANDARD_LUK: 'luk3',
    ATTPOWER: 'atak',
    REFININGPOWER: 'atak2',
    // In the packet with all status values, the names for the highest and lowest magic attack are exchanged.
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

/** Sets the current or the maximum HP, SP or AP. The life bar appears once the server has sent both. */
function setPoints({ life }: Entity, kind: Points, field: Points | `${Points}_max`, amount: number): void {
    life[field] = amount;
    life.update();
    const max = life[`${kind}_max`];
    if (life[kind] < 0 || max < 0) return;
    character.update({ [kind]: { value: life[kind], max } });
    if (kind === 'hp') party.updateMemberLife(Session.AID, { hp: life.hp, hp_max: max });
}

function setHp(hp: number, player: Entity): void {
    setPoints(player, 'hp', 'hp', hp);
    if (hp <= player.life.hp_max * DANGER_SHARE && hasPetBeenQuiet()) letPetTalk(PetMotion.PM_DANGER);
    if (hp <= 1) letPetTalk(PetMotion.PM_DEAD);
}

function setBaseLevel(level: number, player: Entity): void {
    player.clevel = level;
    player.aura.load(EffectManager);
    character.update({ blvl: level });
    Equipment.onLevelUp();
    ChangeCart.onLevelUp(level);
    letPetTalk(PetMotion.PM_LEVELUP);
}

function setJobLevel(level: number, player: Entity): void {
    // A change of class takes the job level back to 1.
    if (level > player.joblevel) SkillList.onLevelUp();
    player.joblevel = level;
    character.update({ jlvl: level });
}

/** Sets a value or its maximum, which arrive in separate packets. */
function setMeasure(kind: 'bexp' | 'jexp' | 'weight', change: Partial<Measure>): void {
    character.update({ [kind]: { ...character.figures[kind], ...change } });
}

const ACTIONS: Partial<Record<ParameterName, Action>> = {
    SPEED: (speed, { walk }) => Object.assign(walk, { speed }),
    EXP: (value) => setMeasure('bexp', { value }),
    MAXEXP: (max) => setMeasure('bexp', { max }),
    JOBEXP: (value) => setMeasure('jexp', { value }),
    MAXJOBEXP: (max) => setMeasure('jexp', { max }),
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
    MONEY: (zeny) => character.update({ zeny }),
    WEIGHT: (value) => setMeasure('weight', { value }),
    MAXWEIGHT: (max) => setMeasure('weight', { max }),
};

let names: Map<number, ParameterName> | undefined;

function findName(id: number | undefined): ParameterName | undefined {
    names ??= new Map(Object.entries(StatusParameter).map(([name, value]) => [value, name as ParameterName]));
    return names.get(id ?? -1);
}

export function onParameterChange(packet: ParameterChange): void {
    const name = findName(packet.varID ?? packet.statusType ?? packet.statusID);
    const amount = packet.amount ?? packet.count ?? packet.value ?? 0;
    const [stat, key, action] = name ? [STATS[name], STAT_VALUES[name], ACTIONS[name]] : [];
    const player = getPlayer();
    if (stat) {
        stats.update({ [stat]: packet.defaultStatus ?? amount });
        if (packet.plusStatus !== undefined) stats.update({ [`${stat}2`]: packet.plusStatus });
    } else if (key) stats.update({ [key]: amount });
    else if (!action) console.error('Main::onParameterChange() - Unsupported type', packet);
    else if (player) action(amount, player);
}

export function onStatRaised({ statusID, result, value }: PacketOf<typeof ZC.STATUS_CHANGE_ACK>): void {
    const name = findName(statusID);
    const stat = name && STATS[name];
    if (result && stat) stats.update({ [stat]: value });
    WinStats.settleRequest();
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
    const values = Object.entries(STATUS_BLOCK).map(([key, field]) => [key, block[field]]);
    stats.update({ ...(Object.fromEntries(values) as Partial<StatValues>), aspd: (block.ASPD + block.plusASPD) / 4 });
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
