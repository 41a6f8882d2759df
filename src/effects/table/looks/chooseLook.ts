import { EffectIds } from '../../../db/tables/skills/EffectIds';
import type { EffectId } from '../../effectTypes';
import { chosenLooks } from './chosenLooks';
import type { ElementName } from './elements';
import { readName } from './readName';
import type { ShapeName } from './shapes';

export interface Look {
    readonly element: ElementName;
    readonly shape: ShapeName;
}
/** An element and a shape, such as "fire ball". */
export type LookName = `${ElementName} ${ShapeName}`;

const NAMES = new Map<string, string>(Object.entries(EffectIds).map(([name, id]) => [String(id), name]));

/** The ending of an effect's name that tells when the effect is shown: during the cast, at the hit or at an attack. */
const MOMENT = /_(cast|hit|atk2?)$/;
const HELPS: ReadonlySet<ShapeName> = new Set([
    'heal',
    'eat',
    'triumph',
    'summon',
    'vanish',
    'song',
    'guard',
    'bless',
    'boost',
    'absorb',
]);

/** The element for each shape, used if the effect's name doesn't tell the element. */
const USUAL_ELEMENTS: Readonly<Partial<Record<ShapeName, ElementName>>> = {
    heal: 'plant',
    drink: 'plant',
    eat: 'plant',
    bless: 'holy',
    triumph: 'holy',
    award: 'gold',
    make: 'gold',
    coins: 'gold',
    song: 'sound',
    guard: 'shield',
    boost: 'star',
    summon: 'soul',
    cast: 'soul',
    search: 'star',
    vanish: 'dark',
    curse: 'dark',
    bind: 'soul',
    drain: 'blood',
    absorb: 'soul',
    cross: 'holy',
    ball: 'soul',
    swarm: 'soul',
    beam: 'thunder',
    bolt: 'thunder',
    storm: 'thunder',
    pillar: 'fire',
    nova: 'fire',
    tornado: 'wind',
    quake: 'earth',
    spikes: 'earth',
    link: 'holy',
};
/** The shapes for each element, used if the effect's name doesn't tell the shape. The second shape is for attacks. */
const USUAL_SHAPES: Readonly<Record<ElementName, readonly [plain: ShapeName, attack: ShapeName]>> = {
    fire: ['nova', 'nova'],
    ice: ['ball', 'ball'],
    water: ['ball', 'ball'],
    wind: ['tornado', 'tornado'],
    thunder: ['bolt', 'bolt'],
    earth: ['quake', 'quake'],
    poison: ['ball', 'ball'],
    holy: ['bless', 'cross'],
    dark: ['curse', 'ball'],
    soul: ['bless', 'swarm'],
    plant: ['sign', 'spikes'],
    blood: ['curse', 'slash'],
    love: ['bless', 'ball'],
    star: ['bless', 'ball'],
    sound: ['song', 'nova'],
    steel: ['slash', 'slash'],
    axe: ['throw', 'throw'],
    knife: ['throw', 'throw'],
    shield: ['guard', 'throw'],
    gold: ['coins', 'throw'],
    bomb: ['nova', 'throw'],
    glass: ['drink', 'throw'],
    paper: ['sign', 'throw'],
    machine: ['summon', 'smash'],
};

/** An effect's name in lower case, without "ef_". */
export const nameEffect = (key: EffectId): string =>
    (NAMES.get(String(key)) ?? String(key)).toLowerCase().replace(/^ef_/, '');

function readRow(name: string): Look | undefined {
    const [element, shape] = (chosenLooks[name] || '').split(' ') as [ElementName, ShapeName?];
    return shape && { element, shape };
}

/** Finds the look that we have chosen for an effect by hand. */
export const findChosenLook = (key: EffectId): Look | undefined => readRow(nameEffect(key));

/**
 * Finds an effect's look: the one chosen by hand, or else one that fits its name. `keys` lists all existing effects.
 */
export function chooseLook(key: EffectId, keys: ReadonlySet<EffectId>): Look | undefined {
    const name = nameEffect(key);
    if (chosenLooks[name] !== undefined) return readRow(name);
    const moment = MOMENT.exec(name)?.[1];
    const skill = name.replace(MOMENT, '');
    // Some skills have one effect with their whole name, and one without the job: "sr_fallenempire", "fallenempire".
    const chosen = readRow(skill) ?? readRow(skill.replace(/^[a-z]{2,3}_/, ''));
    const told = chosen ?? readName(skill);
    const isAttack = keys.has(`ef_${skill}_hit`) || keys.has(`ef_${skill}_atk`);
    const byElement = told.element && USUAL_SHAPES[told.element][isAttack ? 1 : 0];
    const element = told.element ?? (told.shape && USUAL_ELEMENTS[told.shape]) ?? 'steel';
    if (moment === 'cast') return { element, shape: 'cast' };
    if (moment === 'hit') return { element, shape: 'burst' };
    if (chosen) return chosen;
    const shape = told.shape ?? byElement;
    if (!shape) return undefined;
    return { element, shape: isAttack && HELPS.has(shape) ? USUAL_SHAPES[element][1] : shape };
}
