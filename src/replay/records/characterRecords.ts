/*
 * Builds one flat record of the recorded character from two containers, one about the recording
 * and one about the character. The field tables tie each property to an element id and a value
 * kind, and pick reads a container by such a table. readSessionRecord merges both results and then
 * settles name, map, sex, GID and cart, which need fallbacks or correction. Status values come
 * from a third container through readStatusRecord, and their caller has to merge them in, as it
 * does with the companions and the quest flag.
 */
import { type ContainerView, type FieldsOf, readText } from '../format/ContainerView';
import { ReplayElementId as Id } from '../format/ReplayElementId';
import type { ReplayElementalInfo, ReplayHomunInfo, ReplayMercenaryInfo, ReplayPetInfo } from './companionRecords';

/** Positions of the two names in a container whose records have no ids. */
const NAME_POSITION = 4;
const MAP_POSITION = 5;

/**
 * Apart from sex and the start position, these fields describe the recording itself. applySession
 * collects several of them into Session.replayMeta by these names.
 */
const RECORDING_FIELDS = {
    sex: [Id.Sex, 'u32OrByte'],
    startX: [Id.PosX, 'u32'],
    startY: [Id.PosY, 'u32'],
    startDir: [Id.Direction, 'u32OrByte'],
    durationMs: [Id.TotalTimeMs, 'u32'],
    tailMagic: [Id.TailMagic, 'u32'],
    region: [Id.Region, 'u32OrByte'],
    service: [Id.Service, 'u32OrByte'],
    serverType: [Id.ServerType, 'u32OrByte'],
    mapType: [Id.Maptype, 'u32OrByte'],
    packetCount: [Id.PacketCount, 'u32'],
    endFileOffset: [Id.EndFileOffset, 'u32'],
    saveUiOptions: [Id.SaveUiOptions, 'u32OrByte'],
} as const;

/**
 * Some ids fill two properties, such as level and clevel or aspd and attack_speed, so a changed id
 * must be changed in both rows. createPlayer finds the looks and the `_bonus` fields by name, and
 * a renamed row would silently give it the default.
 */
const CHARACTER_FIELDS = {
    AID: [Id.Aid, 'u32'],
    GID: [Id.Gid, 'u32'],
    job: [Id.Job, 'u32'],
    exp: [Id.Exp, 'u32'],
    level: [Id.Level, 'u32'],
    clevel: [Id.Level, 'u32'],
    jobPoint: [Id.JobPoint, 'u32'],
    exp_next: [Id.NextExp, 'u32'],
    joblevel: [Id.JobLevel, 'u32'],
    skillPoint: [Id.SkillPoint, 'u32'],
    str: [Id.Str, 'u32'],
    agi: [Id.Agi, 'u32'],
    vit: [Id.Vit, 'u32'],
    int: [Id.Int, 'u32'],
    dex: [Id.Dex, 'u32'],
    luk: [Id.Luk, 'u32'],
    plusStr: [Id.PlusStr, 'u32'],
    str_bonus: [Id.PlusStr, 'u32'],
    plusAgi: [Id.PlusAgi, 'u32'],
    agi_bonus: [Id.PlusAgi, 'u32'],
    plusVit: [Id.PlusVit, 'u32'],
    vit_bonus: [Id.PlusVit, 'u32'],
    plusInt: [Id.PlusInt, 'u32'],
    int_bonus: [Id.PlusInt, 'u32'],
    plusDex: [Id.PlusDex, 'u32'],
    dex_bonus: [Id.PlusDex, 'u32'],
    plusLuk: [Id.PlusLuk, 'u32'],
    luk_bonus: [Id.PlusLuk, 'u32'],
    aspd: [Id.ASPD, 'u32'],
    attack_speed: [Id.ASPD, 'u32'],
    atk: [Id.AttackPower, 'u32'],
    mdef: [Id.MDefPower, 'u32'],
    plusAspd: [Id.PlusASPD, 'u32'],
    def: [Id.ItemDefPower, 'u32'],
    plusDef: [Id.PlusDefPower, 'u32'],
    refiningPower: [Id.RefiningPower, 'u32'],
    maxMatk: [Id.MaxMattPower, 'u32'],
    minMatk: [Id.MinMattPower, 'u32'],
    plusMdef: [Id.PlusMDefPower, 'u32'],
    hit: [Id.HitSuccessValue, 'u32'],
    flee: [Id.AvoidSuccessValue, 'u32'],
    crit: [Id.CriticalSuccessValue, 'u32'],
    plusFlee: [Id.PlusAvoidSuccessValue, 'u32'],
    equipArrowIndex: [Id.EquipArrowIndex, 'u16'],
    money: [Id.Money, 'u32'],
    speed: [Id.Speed, 'u32'],
    honor: [Id.Honor, 'u32'],
    job_exp_next: [Id.NextJobExp, 'u32'],
    job_exp: [Id.JobExp, 'u32'],
    virtue: [Id.Virtue, 'u32'],
    head: [Id.Head, 'u32'],
    weapon: [Id.Weapon, 'u32'],
    shield: [Id.Shield, 'u32'],
    bodypalette: [Id.BodyPalette, 'u32'],
    headpalette: [Id.HeadPalette, 'u32'],
    accessory: [Id.Accessory, 'u32'],
    accessory2: [Id.Accessory2, 'u32'],
    accessory3: [Id.Accessory3, 'u32'],
    effectState: [Id.EffectState, 'u32'],
    option: [Id.EffectState, 'u32'],
    robe: [Id.RobePalette, 'u32'],
    cartCurCount: [Id.CartCurCount, 'u16'],
    cartMaxCount: [Id.CartMaxCount, 'u16'],
    cartCurWeight: [Id.CartCurWeight, 'u32'],
    cartMaxWeight: [Id.CartMaxWeight, 'u32'],
} as const;

/**
 * The six bonuses have the same property names as those in CHARACTER_FIELDS but other ids. If both
 * records are spread into one object, the later one wins.
 */
const STATUS_FIELDS = {
    str_bonus: [Id.BonusStr, 'u32'],
    agi_bonus: [Id.BonusAgi, 'u32'],
    vit_bonus: [Id.BonusVit, 'u32'],
    int_bonus: [Id.BonusInt, 'u32'],
    dex_bonus: [Id.BonusDex, 'u32'],
    luk_bonus: [Id.BonusLuk, 'u32'],
    weight: [Id.CurWeight, 'u32'],
    max_weight: [Id.MaxWeight, 'u32'],
    hp: [Id.Hp, 'u32'],
    maxHp: [Id.MaxHp, 'u32'],
    sp: [Id.Sp, 'u32'],
    maxSp: [Id.MaxSp, 'u32'],
} as const;

type ReplayStatusRecord = Partial<FieldsOf<typeof STATUS_FIELDS>>;

/**
 * The recorded character. Fields that were not recorded are absent, and all numbers are unsigned. Status, companions
 * and quest flag are included.
 */
export interface ReplaySessionRecord
    extends Partial<FieldsOf<typeof RECORDING_FIELDS & typeof CHARACTER_FIELDS>>,
        ReplayStatusRecord {
    characterName?: string;
    /** The name of the world file. */
    mapName?: string;
    /**
     * Absent if the character container doesn't exist, and applySession then takes it as false.
     */
    hasCart?: boolean;
    isOnQuest?: boolean;
    pet?: ReplayPetInfo;
    /**
     * The same data that readCompanions returns as `homunculus`.
     */
    homun?: ReplayHomunInfo;
    mercenary?: ReplayMercenaryInfo;
    elemental?: ReplayElementalInfo;
}

/**
 * Prefers the record with the given id. If that has no text, the record at the fixed position is
 * used, counted from 0, so position 4 is the fifth record. A container too short for it gives
 * undefined.
 */
function readName(recording: ContainerView, id: number, position: number): string | undefined {
    const placed = recording.records.at(position);
    return recording.read(id, 'text') || (placed && readText(placed.data));
}

export function readSessionRecord(recording: ContainerView, character: ContainerView): ReplaySessionRecord {
    const record: ReplaySessionRecord = { ...recording.pick(RECORDING_FIELDS), ...character.pick(CHARACTER_FIELDS) };
    // The name has a third source, the character container. The map has only the two in readName.
    const name = readName(recording, Id.Charactername, NAME_POSITION) || character.read(Id.Charactername, 'text');
    const map = readName(recording, Id.Mapname, MAP_POSITION);
    if (name) record.characterName = name;
    // Adds the extension if it is missing: `prontera` becomes `prontera.rsw`, while `prontera.rsw`
    // stays.
    if (map) record.mapName = map.endsWith('.rsw') ? map : `${map}.rsw`;
    // Leaves only 0 and 1 as recorded values, so 99 becomes 0. A missing sex stays missing.
    if (record.sex !== undefined && record.sex > 1) record.sex = 0;
    // Fills only a missing GID. A recorded 0 remains here, and applySession replaces it later.
    if (record.AID !== undefined) record.GID ??= record.AID;
    // A cart is assumed if either of its limits is above 0, even if nothing lies in it.
    if (character.exists) record.hasCart = Boolean(record.cartMaxCount || record.cartMaxWeight);
    return record;
}

export const readStatusRecord = (status: ContainerView): ReplayStatusRecord => status.pick(STATUS_FIELDS);
