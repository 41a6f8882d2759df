/*
 * Reads the four kinds of companion from one container into plain objects. Each table lists the
 * properties of one kind with the element id and value kind behind them, and the exported types
 * are derived from the tables. readCompanions first looks at a companion's id and fills the object
 * only if that isn't 0. The properties go on under these names to the companions' own state, so
 * the odd mix of spellings is part of the contract.
 */
import type { ContainerView, FieldsOf, FieldTable } from '../format/ContainerView';
import { ReplayElementId as Id } from '../format/ReplayElementId';

/**
 * How -1 looks when its 32 bits are read as an unsigned number: 4294967295.
 */
const UNSIGNED_MINUS_ONE = 0xff_ff_ff_ff;

// Where one record fills two fields, the second is the name that the companion's window reads.

const PET_FIELDS = {
    aid: [Id.PetGid, 'u32'],
    name: [Id.PetName, 'text'],
    szName: [Id.PetName, 'text'],
    view: [Id.PetJob, 'u32'],
    job: [Id.PetJob, 'u32'],
    level: [Id.PetLevel, 'u32', 1],
    nLevel: [Id.PetLevel, 'u32', 1],
    hunger: [Id.PetFullness, 'u32'],
    nFullness: [Id.PetFullness, 'u32'],
    intimacy: [Id.PetRelation, 'u32'],
    nRelationship: [Id.PetRelation, 'u32'],
    accessory: [Id.PetAccessory, 'u32'],
    ITID: [Id.PetAccessory, 'u32'],
    bModified: [Id.PetIsNameModified, 'u32OrByte'],
    eggIndex: [Id.PetEggIndex, 'u32'],
    oldFullness: [Id.PetOldFullness, 'u32'],
} as const;

/**
 * The maxima are spelled maxHP and maxSP here, unlike maxHp and maxSp in the character's record.
 * applyCompanions passes the whole object to homunculus.learn without renaming anything.
 */
const HOMUNCULUS_FIELDS = {
    gid: [Id.HomunGid, 'u32'],
    szName: [Id.HomunName, 'text'],
    name: [Id.HomunName, 'text'],
    job: [Id.HomunJob, 'u32'],
    nLevel: [Id.HomunLevel, 'u32', 1],
    level: [Id.HomunLevel, 'u32', 1],
    nFullness: [Id.HomunFullness, 'u32'],
    hunger: [Id.HomunFullness, 'u32'],
    nRelationship: [Id.HomunRelation, 'u32'],
    intimacy: [Id.HomunRelation, 'u32'],
    hp: [Id.HomunHp, 'u32'],
    maxHP: [Id.HomunMaxHp, 'u32'],
    sp: [Id.HomunSp, 'u32'],
    maxSP: [Id.HomunMaxSp, 'u32'],
    atk: [Id.HomunAtk, 'u32'],
    Matk: [Id.HomunMatk, 'u32'],
    hit: [Id.HomunHit, 'u32'],
    critical: [Id.HomunCritical, 'u32'],
    def: [Id.HomunDef, 'u32'],
    Mdef: [Id.HomunMdef, 'u32'],
    flee: [Id.HomunFlee, 'u32'],
    aspd: [Id.HomunAspd, 'u32'],
    exp: [Id.HomunExp, 'u32'],
    maxEXP: [Id.HomunNextExp, 'u32'],
    skillPoint: [Id.HomunSkillPoint, 'u32'],
    oldFullness: [Id.HomunOldFullness, 'u32'],
    oldRelation: [Id.HomunOldRelation, 'u32'],
    bModified: [Id.HomunIsModified, 'u32'],
    state: [Id.HomunState, 'u32'],
    atkRange: [Id.HomunAtkRange, 'u32'],
    class_: [Id.HomunClass, 'u32'],
    evolution: [Id.HomunEvolution, 'u32'],
    evolutionCost: [Id.HomunEvolutionCost, 'u32'],
    autoFeed: [Id.HomunAutoFeed, 'u32'],
    foodId: [Id.HomunFoodId, 'u32'],
} as const;

/**
 * Three ids fill two properties each: remaining time, kill count and endurance. SKPoint is the one
 * that fillCompanionWindows takes for the skill points.
 */
const MERCENARY_FIELDS = {
    gid: [Id.MercenaryGid, 'u32'],
    name: [Id.MercenaryName, 'text'],
    job: [Id.MercenaryJob, 'u32'],
    level: [Id.MercenaryLevel, 'u32', 1],
    hp: [Id.MercenaryHp, 'u32'],
    maxHP: [Id.MercenaryMaxHp, 'u32'],
    sp: [Id.MercenarySp, 'u32'],
    maxSP: [Id.MercenaryMaxSp, 'u32'],
    atk: [Id.MercenaryAtk, 'u32'],
    Matk: [Id.MercenaryMatk, 'u32'],
    hit: [Id.MercenaryHit, 'u32'],
    critical: [Id.MercenaryCritical, 'u32'],
    def: [Id.MercenaryDef, 'u32'],
    Mdef: [Id.MercenaryMdef, 'u32'],
    flee: [Id.MercenaryFlee, 'u32'],
    aspd: [Id.MercenaryAspd, 'u32'],
    ExpireDate: [Id.MercenaryRemainTime, 'u32'],
    remainTime: [Id.MercenaryRemainTime, 'u32'],
    calls: [Id.MercenaryCalls, 'u32'],
    approval_monster_kill_counter: [Id.MercenaryKillCount, 'u32'],
    killCount: [Id.MercenaryKillCount, 'u32'],
    state: [Id.MercenaryState, 'u32'],
    atkRange: [Id.MercenaryAtkRange, 'u32'],
    class_: [Id.MercenaryClass, 'u32'],
    type: [Id.MercenaryType, 'u32'],
    faith: [Id.MercenaryEndurance, 'u32'],
    endurance: [Id.MercenaryEndurance, 'u32'],
    SKPoint: [Id.MercenarySkillPoint, 'u32'],
    contractTime: [Id.MercenaryContractTime, 'u32'],
    property: [Id.MercenaryProperty, 'u32'],
    propertyLevel: [Id.MercenaryPropertyLevel, 'u32'],
    oldFullness: [Id.MercenaryOldFullness, 'u32'],
} as const;

/**
 * applyCompanions puts a copy of this object into Session.elemental and its gid into
 * Session.elementalId.
 */
const ELEMENTAL_FIELDS = {
    gid: [Id.ElementalGid, 'u32'],
    name: [Id.ElementalName, 'text'],
    job: [Id.ElementalJob, 'u32'],
    level: [Id.ElementalLevel, 'u32', 1],
    remainTime: [Id.ElementalRemainTime, 'u32'],
} as const;

/**
 * Derived from the table, so a new row there adds a property here without further work.
 */
export type ReplayPetInfo = FieldsOf<typeof PET_FIELDS>;
export type ReplayHomunInfo = FieldsOf<typeof HOMUNCULUS_FIELDS>;
export type ReplayMercenaryInfo = FieldsOf<typeof MERCENARY_FIELDS>;
export type ReplayElementalInfo = FieldsOf<typeof ELEMENTAL_FIELDS>;

/**
 * Here an absent companion is null, while the session record has optional fields and calls the
 * homunculus `homun`. Whoever copies the values over has to bridge both differences.
 */
interface ReplayCompanions {
    readonly pet: ReplayPetInfo | null;
    readonly homunculus: ReplayHomunInfo | null;
    readonly mercenary: ReplayMercenaryInfo | null;
    readonly elemental: ReplayElementalInfo | null;
}

/** Reads the companions. One whose recorded id is 0 wasn't there, and gives null. */
export function readCompanions(view: ContainerView): ReplayCompanions {
    // The type parameter keeps the exact table type, so each call returns the type of its own
    // companion and not a general one.
    const read = <Table extends FieldTable>(id: number, table: Table) =>
        view.read(id, 'u32') ? view.fill(table) : null;
    // The id tested here is the one that fills `aid`, so a pet that is returned has an aid other
    // than 0. applyCompanions relies on this field to tell whether there is a pet.
    const pet = read(Id.PetGid, PET_FIELDS);
    // Both properties come from the same record and must change together. Only this one value is
    // converted, and any other job stays as it was read. The other companions' jobs aren't
    // converted.
    if (pet?.job === UNSIGNED_MINUS_ONE) pet.job = pet.view = -1;
    return {
        pet,
        homunculus: read(Id.HomunGid, HOMUNCULUS_FIELDS),
        mercenary: read(Id.MercenaryGid, MERCENARY_FIELDS),
        elemental: read(Id.ElementalGid, ELEMENTAL_FIELDS),
    };
}
