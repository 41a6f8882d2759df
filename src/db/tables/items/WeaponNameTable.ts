import { WeaponType } from './WeaponType';

/** The ends of the weapon sprites' file names, by weapon type. The game's own list is added to this table. */
export const WeaponNameTable: Partial<Record<number, string>> = {
    [WeaponType.NONE]: '',
    [WeaponType.SHORTSWORD]: '_\xB4\xDC\xB0\xCB', // _단검
    [WeaponType.SWORD]: '_\xB0\xCB', // _검
    [WeaponType.TWOHANDSWORD]: '_\xB0\xCB', // _검
    [WeaponType.SPEAR]: '_\xC3\xA2', // _창
    [WeaponType.TWOHANDSPEAR]: '_\xC3\xA2', // _창
    [WeaponType.AXE]: '_\xB5\xB5\xB3\xA2', // _도끼
    [WeaponType.TWOHANDAXE]: '_\xB5\xB5\xB3\xA2', // _도끼
    [WeaponType.MACE]: '_\xC5\xAC\xB7\xB4', // _클럽
    [WeaponType.TWOHANDMACE]: '_\xC5\xAC\xB7\xB4', // _클럽
    [WeaponType.ROD]: '_\xB7\xD4\xB5\xE5', // _롯드
    [WeaponType.BOW]: '_\xC8\xB0', // _활
    [WeaponType.KNUKLE]: '_\xB3\xCA\xC5\xAC', // _너클
    [WeaponType.INSTRUMENT]: '_\xBE\xC7\xB1\xE2', // _악기
    [WeaponType.WHIP]: '_\xC3\xA4\xC2\xEF', // _채찍
    [WeaponType.BOOK]: '_\xC3\xA5', // _책
    [WeaponType.KATAR]: '_\xC4\xAB\xC5\xB8\xB8\xA3_\xC4\xAB\xC5\xB8\xB8\xA3', // _카타르_카타르
    [WeaponType.GUN_HANDGUN]: '_\xB1\xC7\xC3\xD1', // _권총
    [WeaponType.GUN_RIFLE]: '_\xB1\xE2\xB0\xFC\xC3\xD1', // _기관총
    [WeaponType.GUN_GATLING]: '_\xB1\xE2\xB0\xFC\xC3\xD1', // _기관총
    [WeaponType.GUN_SHOTGUN]: '_\xB1\xE2\xB0\xFC\xC3\xD1', // _기관총
    [WeaponType.GUN_GRANADE]: '_\xB1\xE2\xB0\xFC\xC3\xD1', // _기관총
    [WeaponType.SYURIKEN]: '_\xBC\xF6\xB8\xAE\xB0\xCB', // _수리검
    [WeaponType.TWOHANDROD]: '_\xB7\xD4\xB5\xE5', // _롯드
    [WeaponType.SHORTSWORD_SHORTSWORD]: '_\xB4\xDC\xB0\xCB_\xB4\xDC\xB0\xCB', // _단검_단검
    [WeaponType.SWORD_SWORD]: '_\xB0\xCB_\xB0\xCB', // _검_검
    [WeaponType.AXE_AXE]: '_\xB5\xB5\xB3\xA2_\xB5\xB5\xB3\xA2', // _도끼_도끼
    [WeaponType.SHORTSWORD_SWORD]: '_\xB4\xDC\xB0\xCB_\xB0\xCB', // _단검_검
    [WeaponType.SHORTSWORD_AXE]: '_\xB4\xDC\xB0\xCB_\xB5\xB5\xB3\xA2', // _단검_도끼
    [WeaponType.SWORD_AXE]: '_\xB0\xCB_\xB5\xB5\xB3\xA2', // _검_도끼
};
