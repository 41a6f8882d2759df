/*
 * Checks the effect tables as data, without drawing anything. The first test compares how skills
 * name their effects with counts written down above. The others follow the keys of skills, items,
 * units and monsters into the effect table, and ask whether something is seen, whether it ends,
 * and whether skills or units look alike. Known exceptions are listed exactly, so a test fails
 * when one is added and also when one disappears.
 */
import { expect, test } from 'vitest';
import { EffectIds } from '../../src/db/tables/skills/EffectIds';
import { SKID } from '../../src/db/tables/skills/SKID';
import { SkillUnitType } from '../../src/db/tables/skills/SkillUnitType';
import { nameOwnPicture } from '../../src/effects/drawing/ownPictures';
import type { EffectPart } from '../../src/effects/EffectPart';
import type { EffectId } from '../../src/effects/effectTypes';
import { EffectTable } from '../../src/effects/table/EffectTable';
import { ItemEffectTable } from '../../src/effects/table/ItemEffectTable';
import { keysWithoutParts } from '../../src/effects/table/rows/keysWithoutParts';
import { type SkillEffectRecord, SkillEffectTable } from '../../src/effects/table/SkillEffectTable';
import { UnitGroundEffectTable } from '../../src/effects/table/UnitGroundEffectTable';
import { MonsterEffectTable } from '../../src/engine/handlers/units/MonsterEffectTable';

/** For each family of skills: how many name their effects by number, how many by text, and how many in another way. */
const FAMILIES = `
    AB:8/3/0 ABC:0/14/0 AC:1/1/2 AG:0/22/0 AL:11/0/0 ALL:3/0/0 AM:11/0/0 AS:8/0/0 ASC:3/0/0 BA:2/2/4 BD:0/0/8
    BO:0/13/0 BS:4/2/2 CASH:3/0/0 CD:0/16/0 CG:3/0/3 CH:2/0/2 CR:12/0/1 DC:2/2/4 DK:0/14/0 EM:0/27/0 GC:3/6/0
    GN:6/7/0 GS:13/1/1 HAMI:3/0/0 HFLI:2/0/0 HLIF:3/0/0 HN:0/13/0 HP:2/0/0 HT:11/2/1 HVAN:1/0/0 HVL:1/0/0 HW:4/1/1
    IG:0/14/0 IQ:0/17/0 ITM:0/0/1 KN:6/1/2 KO:0/2/0 LG:4/17/0 LK:2/0/6 MA:4/2/3 MC:3/0/0 MER:8/0/0 MG:9/0/2 MH:9/0/0
    MI:0/3/0 ML:5/0/1 MO:7/0/4 MS:4/0/2 MT:0/13/0 NC:5/5/0 NJ:17/0/0 NPC:49/1/1 NV:1/1/0 NW:0/14/0 PA:2/1/1 PF:7/1/0
    PR:14/0/0 RA:7/5/1 RG:9/0/0 RK:8/2/0 RL:0/11/0 SA:15/1/0 SC:13/4/0 SG:8/0/1 SH:0/14/0 SHC:0/10/0 SJ:0/7/0
    SKE:0/13/0 SL:22/2/2 SM:3/0/1 SN:3/0/1 SO:6/3/2 SOA:0/15/0 SP:0/3/0 SR:2/15/0 SS:0/20/0 ST:3/0/1 SU:0/15/0
    TF:5/0/1 TK:6/1/0 TR:0/15/0 WA:0/3/0 WE:1/0/0 WH:0/11/0 WL:11/8/2 WM:15/7/2 WS:4/0/0 WZ:13/0/0`;
/** Number of skills that show an effect at each moment. */
const MOMENTS: Partial<Record<keyof SkillEffectRecord, number>> = {
    beginCastEffectId: 24,
    effectId: 742,
    effectIdOnCaster: 172,
    beforeHitEffectId: 33,
    beforeHitEffectIdOnCaster: 1,
    hitEffectId: 185,
    hitEffectIdOnCaster: 1,
    releaseEffectId: 2,
    successEffectId: 26,
    successEffectIdOnCaster: 3,
    groundEffectId: 72,
    hideCastBar: 4,
    hideCastAura: 16,
};

const skillNames = new Map<number, string>();
// Names that only mark the start, end or last number of a range are left out. A name set later
// under the same number would replace that of the skill.
for (const [name, id] of Object.entries(SKID)) if (!/_(START|END)_?MARK$|_LAST$/.test(name)) skillNames.set(id, name);

/**
 * A part without a type counts as drawing nothing.
 */
const isSeen = ({ type }: EffectPart) => type !== undefined;
/**
 * False for a missing key, for a key without an entry and for an entry with an empty list. One
 * visible part is enough.
 */
const draws = (key: EffectId | undefined) => key !== undefined && (EffectTable[key]?.some(isSeen) ?? false);

/**
 * Whether an effect would stay for ever. Without a duration it has to be removed, which never happens to effects of
 * skills.
 */
const staysForEver = (key: EffectId) =>
    EffectTable[key]?.some((part) => part.type === 'FUNC' && !part.duration && !part.attachedEntity) ?? false;

/**
 * Lists the effects of all moments except the ground, whose key belongs to the table of units.
 * Flags such as hideCastBar are dropped by the filter, as are empty fields. Records of items can
 * be passed too, since only their values are read.
 */
function listShown(record: SkillEffectRecord = {}): EffectId[] {
    const { groundEffectId: _, effectId, ...rest } = record;
    // Some skills choose their effect by a function. It is asked without a value here, so only
    // that one choice is checked.
    const main = typeof effectId === 'function' ? effectId(null) : effectId;
    return [main, ...Object.values(rest)].flat().filter((id) => typeof id === 'string' || typeof id === 'number');
}

/**
 * The result is the index in the three counts of a family: 0 for numbers, 1 for text, 2 for the
 * rest.
 */
function classify(record: SkillEffectRecord): 0 | 1 | 2 {
    const values = Object.values(record).flat();
    const kinds = new Set(values.map((value) => typeof value).filter((kind) => kind !== 'boolean'));
    // Flags do not matter, so a number beside hideCastAura still gives 0. A number beside a text
    // gives two kinds, and a record of flags alone gives none. Both end up as 2.
    if (kinds.size !== 1 || kinds.has('function')) return 2;
    return kinds.has('number') ? 0 : 1;
}

test('as many skills of each family show something as in the game, 926 in all', () => {
    const families = new Map<string, number[]>();
    const moments: Record<string, number> = {};
    let count = 0;
    for (const [id, record = {}] of Object.entries(SkillEffectTable)) {
        // Empty records are placeholders for this count: they add neither to the total nor to a
        // family.
        if (Object.keys(record).length === 0) continue;
        count++;
        for (const moment of Object.keys(record)) moments[moment] = (moments[moment] ?? 0) + 1;
        // A skill without a known name still counts in the total and in the moments, which were
        // added before this line. It is missing from the families only, so their sums need not
        // reach the total.
        const family = skillNames.get(Number(id))?.split('_')[0];
        if (!family) continue;
        const counts = families.get(family) ?? [0, 0, 0];
        counts[classify(record)]++;
        families.set(family, counts);
    }
    const text = [...families].map(([family, counts]) => `${family}:${counts.join('/')}`);
    // Both sides are sorted in the same way, so the order of the table does not matter.
    expect(text.sort()).toEqual(FAMILIES.trim().split(/\s+/).sort());
    expect(moments).toEqual(MOMENTS);
    expect(count).toBe(926);
});

test('the effects of skills, items, units and monsters are seen, with a few known exceptions', () => {
    // Skills with a ground effect are left out, because their units are checked below. The rest
    // pass if at least one of their effects draws.
    const unseenSkills = Object.entries(SkillEffectTable)
        .filter(([, record]) => record && Object.keys(record).length > 0 && !record.groundEffectId)
        .filter(([, record]) => !listShown(record).some(draws))
        .map(([id]) => skillNames.get(Number(id)));
    expect(unseenSkills).toEqual([
        // These skills have no effect. Their entries only hide the aura around the caster.
        'KN_AUTOCOUNTER',
        'TF_PICKSTONE',
    ]);

    // An item may name one effect, several or none. Without any, the list holds only undefined,
    // which does not draw, so the item is reported.
    const unseenItems = Object.entries(ItemEffectTable).filter(([, record]) => ![record?.effectId].flat().some(draws));
    expect(unseenItems).toEqual([]);

    const unitNames = new Map(Object.entries(SkillUnitType).map(([name, id]) => [id, name]));
    const unseenUnits = Object.entries(UnitGroundEffectTable)
        .filter(([, key]) => key !== EffectIds.EF_NONE && !draws(key))
        .map(([type]) => unitNames.get(Number(type)));
    // The notes of this song are an effect of the skill, so its cells on the ground show nothing.
    expect(unseenUnits).toEqual(['UNT_HERMODE']);

    const monsterEffects = [MonsterEffectTable.PROJECTILE, MonsterEffectTable.SPAWN].flatMap(Object.values);
    expect(monsterEffects.filter((key) => !draws(key))).toEqual([]);
});

test('a thrown thing leaves the flash to the effect of its hit, which tells the element', () => {
    const flash = nameOwnPicture('impact');
    const flashes = (key: EffectId) => EffectTable[key]?.some((part) => 'file' in part && part.file?.includes(flash));
    // Only skills with both effects can show the flash twice, once when the thrown thing arrives
    // and once with the hit.
    const twofold = Object.entries(SkillEffectTable)
        .filter(([, record]) => record?.hitEffectId && [record.beforeHitEffectId ?? []].flat().some(flashes))
        .map(([id]) => skillNames.get(Number(id)));
    expect(twofold).toEqual([]);
});

test('our looks of ground units stay, and nothing that a skill or an item shows stays for ever', () => {
    const grounds = Object.values(UnitGroundEffectTable).filter((key) => key !== undefined);
    // The same check is used both ways. A look on the ground must have no duration, or it would
    // vanish while its unit is still there. What skills and items show must end by itself.
    expect(grounds.filter((key) => keysWithoutParts.includes(key) && !staysForEver(key))).toEqual([]);
    const ids = [...Object.values(SkillEffectTable), ...Object.values(ItemEffectTable)].flatMap(listShown);
    // This effect ends too. Its duration is set for each of its stones.
    expect([...new Set(ids)].filter(staysForEver)).toEqual([EffectIds.EF_HEAVENSDRIVE]);
});

/** What a skill shows, with a number for each list of parts. Effects with the same look have the same list. */
function describeShown(record: SkillEffectRecord | undefined, numbers: Map<unknown, number>): string {
    const lists = listShown(record).flatMap((key) => (draws(key) ? [EffectTable[key]] : []));
    // The size is read before the list is added, so the first list gets 0 and the next new one 1.
    // The caller passes the same map for all skills, which makes the numbers comparable.
    for (const parts of lists) if (!numbers.has(parts)) numbers.set(parts, numbers.size);
    // Two lists give a text such as 0,3. Nothing visible gives an empty text, which the caller
    // skips, while the single number 0 is a text with content and is kept.
    return lists.map((parts) => numbers.get(parts)).join();
}

test('the skills of a job can be told apart, unless they share their effects', () => {
    const numbers = new Map<unknown, number>();
    // The inner maps have the record as key. Skills that share one record therefore count as one,
    // and only separate records with the same look make a group larger than 1.
    const groups = new Map<string, Map<SkillEffectRecord, string>>();
    for (const [id, name] of skillNames) {
        const record = SkillEffectTable[id];
        const shown = describeShown(record, numbers);
        // A skill and the attack that it triggers may look the same, and so may the monsters' copies of other skills.
        if (!record || !shown || /_ATK2?$|^NPC_/.test(name)) continue;
        // The job is part of the key, so equal looks in different jobs are not compared.
        const group = `${name.split('_')[0]} ${shown}`;
        groups.set(group, (groups.get(group) ?? new Map()).set(record, name));
    }
    // Groups keep the order in which their first skill was met, so the expected list follows the
    // order of the skill ids' table.
    const alike = [...groups.values()].filter(({ size }) => size > 1).map((names) => [...names.values()].join(' '));
    expect(alike).toEqual([
        'AM_CP_WEAPON AM_CP_SHIELD AM_CP_ARMOR AM_CP_HELM',
        'LK_BERSERK LK_FURY',
        'SL_BLACKSMITH SL_SOULLINKER SL_HIGH',
    ]);
});

test('the traps and walls of a job can be told apart', () => {
    const unitNames = new Map(Object.entries(SkillUnitType).map(([name, id]) => [id, name.replace('UNT_', '')]));
    // The key is the list of parts itself. Two effects with equal but separate lists are not found
    // alike.
    const groups = new Map<unknown, string[]>();
    for (const [type, key] of Object.entries(UnitGroundEffectTable)) {
        // Also skips units without a key, which the next line relies on.
        if (!draws(key)) continue;
        const parts = EffectTable[key!];
        groups.set(parts, [...(groups.get(parts) ?? []), unitNames.get(Number(type)) ?? type]);
    }
    const alike = [...groups.values()].filter(({ length }) => length > 1).map((names) => names.join(' '));
    // These are of different jobs.
    expect(alike).toEqual([
        'FIREPILLAR_WAITING DEMONSTRATION',
        'ANKLESNARE THORNS_TRAP',
        'SUITON MAELSTROM',
        'MANHOLE NETHERWORLD',
    ]);
});
