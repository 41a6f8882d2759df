import { findEntry } from '../../findEntry';
import { AccNameTable } from '../../tables/items/AccNameTable';
import { ItemTable } from '../../tables/items/ItemTable';
import { RobeNameTable } from '../../tables/items/RobeNameTable';
import { ShieldNameTable } from '../../tables/items/ShieldNameTable';
import { WeaponNameTable } from '../../tables/items/WeaponNameTable';
import { WeaponTrailNameTable } from '../../tables/items/WeaponTrailNameTable';
import { WeaponType } from '../../tables/items/WeaponType';
import { PetAccessoryActTable } from '../../tables/pets/PetAccessoryActTable';
import { PetIllustTable } from '../../tables/pets/PetIllustTable';
import { EFFECTS, HUMANS, SEX_NAMES } from '../archiveNames';
import { isDoram } from './classIds';
import { jobNames } from './jobNames';
import { getWeaponType } from './weaponTypes';

const ACCESSORIES = 'data/sprite/\xBE\xC7\xBC\xBC\xBB\xE7\xB8\xAE'; // 악세사리
const ROBES = 'data/sprite/\xB7\xCE\xBA\xEA'; // 로브
const SHIELD = '\xB9\xE6\xC6\xD0'; // 방패
const FIRST_VIEW_WITHOUT_NAME = 5;
const DEFAULT_PET = 1002;

const CARTS = [
    '\xBD\xB4\xB3\xEB\xBC\xD5\xBC\xF6\xB7\xB9', // 슈노손수레
    '\xBC\xD5\xBC\xF6\xB7\xB9', // 손수레
    '\xBC\xD5\xBC\xF6\xB7\xB91',
    '\xBC\xD5\xBC\xF6\xB7\xB92',
    '\xBC\xD5\xBC\xF6\xB7\xB93',
    '\xBC\xD5\xBC\xF6\xB7\xB94',
    '\xBC\xD5\xBC\xF6\xB7\xB95',
    '\xBC\xD5\xBC\xF6\xB7\xB96',
    '\xBC\xD5\xBC\xF6\xB7\xB97',
    '\xBC\xD5\xBC\xF6\xB7\xB98',
    '\xBC\xB1\xB9\xB0\xBB\xF3\xC0\xDA\xC4\xAB\xC6\xAE', // 선물상자카트
    '\xC6\xF7\xB8\xB5\xBD\xC6\xC0\xBA\xC4\xAB\xC6\xAE', // 포링싣은카트
    '\xC6\xF7\xB8\xB5\xC4\xAB\xC6\xAE', // 포링카트
    '\xB8\xB6\xB5\xB5\xC4\xAB\xC6\xAE', // 마도카트
];

const weaponTypeNames = new Map<number, string>(Object.entries(WeaponType).map(([name, type]) => [type, name]));

/** The job's folder for weapons and shields, with the start of the file names in it. */
const heldItemPath = (folder: string, job: number, sex: number) =>
    `${folder}/${jobNames.getEquipment(job)}/${jobNames.getEquipment(job)}_${SEX_NAMES[sex]}`;

/** The sprite of a headgear; null for none. Like most paths here, it has no extension. */
export function getHatPath(view: number, sex: number): string | null {
    const name = AccNameTable[view];
    if (!view || name === undefined) return null;
    return `${ACCESSORIES}/${SEX_NAMES[sex]}/${SEX_NAMES[sex]}${name}`;
}

export function getRobePath(view: number, job: number, sex: number): string | null {
    const name = RobeNameTable[view];
    if (!view || name === undefined) return null;
    return `${ROBES}/${name}/${SEX_NAMES[sex]}/${jobNames.getBody(job)}_${SEX_NAMES[sex]}`;
}

/** The sprite of a garment that looks the same on both sexes. */
export function getRobePathNoSex(view: number, job: number, _sex?: number): string | null {
    const name = RobeNameTable[view];
    if (!view || name === undefined) return null;
    return `${ROBES}/${name}/${name}${isDoram(job) ? '_doram' : ''}`;
}

/** The action file of a pet with this accessory, including its extension. */
export function getPetEquipPath(accessory: number): string | null {
    const name = PetAccessoryActTable[accessory];
    return accessory && name ? `data/sprite/${name}` : null;
}

/** The picture file of a pet, including its extension. */
export function getPetIllustPath(pet: number): string {
    return `data/texture/${PetIllustTable[pet] ?? PetIllustTable[DEFAULT_PET]}`;
}

function getShieldName(view: number): string | undefined {
    return ShieldNameTable[view] ?? (view >= FIRST_VIEW_WITHOUT_NAME ? `${view}_${SHIELD}` : undefined);
}

/** The sprite of a shield, which is given as an item id or as the number of its look. */
export function getShieldPath(shield: number, job: number, sex: number): string | null {
    if (!(shield > 0)) return null;
    const view = findEntry(ItemTable, shield)?.ClassNum ?? shield;
    const name = view > 0 ? getShieldName(view) : undefined;
    return name ? `${heldItemPath(`data/sprite/${SHIELD}`, job, sex)}_${name}` : null;
}

/** The weapon type to draw: that of both weapons if they have a sprite together, else that of the right hand. */
function getHeldType(rightType: number, leftWeapon: number): number {
    const right = weaponTypeNames.get(rightType);
    const left = weaponTypeNames.get(findEntry(ItemTable, leftWeapon)?.ClassNum || leftWeapon);
    return WeaponType[`${right}_${left}` as keyof typeof WeaponType] ?? rightType;
}

export function getWeaponPath(weapon: number, job: number, sex: number, leftWeapon?: number): string | null {
    if (!weapon) return null;
    const rightType = getWeaponType(weapon);
    const type = leftWeapon ? getHeldType(rightType, leftWeapon) : rightType;
    return heldItemPath(HUMANS, job, sex) + (WeaponNameTable[type] || `_${type}`);
}

/** The sprite of the flash behind a swinging weapon. */
export function getWeaponTrail(weapon: number, job: number, sex: number): string | null {
    const suffix = WeaponTrailNameTable[getWeaponType(weapon, true)];
    return weapon && suffix !== undefined ? heldItemPath(HUMANS, job, sex) + suffix : null;
}

export function getCartPath(type: number): string {
    return `${EFFECTS}/${CARTS[Math.min(Math.max(type, 0), CARTS.length - 1)]}`;
}
