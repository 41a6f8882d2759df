import { Emitter } from '../../core/Emitter';
import { spans } from '../../core/state/spans';

export const STATS = ['str', 'agi', 'vit', 'int', 'dex', 'luk'] as const;
/** Stats of the fourth classes, which have their own points to raise them with. */
export const TRAITS = ['pow', 'sta', 'wis', 'spl', 'con', 'crt'] as const;
/** Values that follow from the stats. Each has two parts: the base, and the bonus from equipment. */
const SUMS = ['atak', 'matak', 'def', 'mdef', 'flee'] as const;
const COMBAT_VALUES = ['critical', 'patk', 'smatk', 'hplus', 'crate', 'res', 'mres'] as const;

export type Stat = (typeof STATS)[number];
export type Trait = (typeof TRAITS)[number];

/** The key of a value. "str" is the stat itself, "str2" its bonus, and "str3" the points that raising it costs. */
export type StatKey =
    | `${Stat | Trait}${'' | 2 | 3}`
    | `${(typeof SUMS)[number]}${'' | 2}`
    | (typeof COMBAT_VALUES)[number]
    | ('hit' | 'aspd' | 'statuspoint' | 'trait_point');

export type StatValues = Readonly<Record<StatKey, number>>;

const fill = <Key extends string>(keys: readonly Key[], value: number) =>
    Object.fromEntries(keys.map((key) => [key, value])) as Record<Key, number>;

/** The values of a first-level character, shown before the server has sent any. */
const UNKNOWN: StatValues = {
    ...fill(STATS, 1),
    ...fill(TRAITS, 0),
    ...fill(
        [...STATS, ...TRAITS].map((stat) => `${stat}2` as const),
        0,
    ),
    ...fill(
        STATS.map((stat) => `${stat}3` as const),
        2,
    ),
    ...fill(
        TRAITS.map((trait) => `${trait}3` as const),
        0,
    ),
    ...fill(
        SUMS.flatMap((sum) => [sum, `${sum}2`] as const),
        0,
    ),
    ...fill(COMBAT_VALUES, 0),
    ...{ hit: 200, aspd: 400, statuspoint: 0, trait_point: 0 },
};

const isTrait = (stat: Stat | Trait): stat is Trait => (TRAITS as readonly string[]).includes(stat);

/** The character's stats, the points to raise them with, and the combat values that follow from them. */
class Stats {
    private told = UNKNOWN;
    private readonly changed = new Emitter<[changes: Partial<StatValues>]>();
    /** Tells which values the server has changed. */
    readonly onChange = this.changed.on;

    get values(): StatValues {
        return this.told;
    }

    update(changes: Partial<StatValues>): void {
        this.told = { ...this.told, ...changes };
        this.changed.emit(changes);
    }

    /** Whether the character has enough points to raise the stat by one. */
    canRaise(stat: Stat | Trait): boolean {
        const { [`${stat}3` as const]: cost, trait_point, statuspoint } = this.told;
        return cost > 0 && cost <= (isTrait(stat) ? trait_point : statuspoint);
    }

    forget(): void {
        this.update(UNKNOWN);
    }
}

export const stats = new Stats();

spans.stay.onEnd(() => stats.forget());
