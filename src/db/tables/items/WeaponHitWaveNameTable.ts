import { WeaponType } from './WeaponType';

/** Sounds of a hit by weapon type; one is picked at random. */
export const WeaponHitWaveNameTable: Partial<Record<number, readonly string[]>> = {
    [WeaponType.NONE]: ['_hit_fist1.wav', '_hit_fist2.wav', '_hit_fist3.wav', '_hit_fist4.wav'],
    [WeaponType.SHORTSWORD]: ['_hit_sword.wav'],
    [WeaponType.SWORD]: ['_hit_sword.wav'],
    [WeaponType.TWOHANDSWORD]: ['_hit_sword.wav'],
    [WeaponType.SPEAR]: ['_hit_spear.wav'],
    [WeaponType.TWOHANDSPEAR]: ['_hit_spear.wav'],
    [WeaponType.AXE]: ['_hit_axe.wav'],
    [WeaponType.TWOHANDAXE]: ['_hit_axe.wav'],
    [WeaponType.MACE]: ['_hit_mace.wav'],
    [WeaponType.TWOHANDMACE]: ['_hit_mace.wav'],
    [WeaponType.ROD]: ['_hit_rod.wav'],
    [WeaponType.BOW]: ['_hit_arrow.wav'],
    [WeaponType.KNUKLE]: ['_HIT_FIST2.wav'],
    [WeaponType.INSTRUMENT]: ['_hit_mace.wav'],
    [WeaponType.WHIP]: ['_hit_mace.wav'],
    [WeaponType.BOOK]: ['_hit_mace.wav'],
    [WeaponType.KATAR]: ['_hit_mace.wav'],
    [WeaponType.GUN_HANDGUN]: ['_hit_\xB1\xC7\xC3\xD1.wav'], // _hit_권총.wav
    [WeaponType.GUN_RIFLE]: ['_hit_\xB6\xF3\xC0\xCC\xC7\xC3.wav'], // _hit_라이플.wav
    [WeaponType.GUN_GATLING]: ['_hit_\xB0\xB3\xC6\xB2\xB8\xB5\xC7\xD1\xB9\xDF.wav'], // _hit_개틀링한발.wav
    [WeaponType.GUN_SHOTGUN]: ['_hit_\xBC\xA6\xB0\xC7.wav'], // _hit_샷건.wav
    [WeaponType.GUN_GRANADE]: ['_hit_\xB1\xD7\xB7\xB9\xB3\xD7\xC0\xCC\xB5\xE5\xB7\xB1\xC3\xC4.wav'], // _hit_그레네이드런쳐.wav
    [WeaponType.SYURIKEN]: ['_hit_mace.wav'],
    [WeaponType.TWOHANDROD]: ['_hit_rod.wav'],
    [WeaponType.LAST]: ['_hit_fist4.wav'],
    [WeaponType.SHORTSWORD_SHORTSWORD]: ['_hit_sword.wav'],
    [WeaponType.SWORD_SWORD]: ['_hit_sword.wav'],
    [WeaponType.AXE_AXE]: ['_hit_axe.wav'],
    [WeaponType.SHORTSWORD_SWORD]: ['_hit_sword.wav'],
    [WeaponType.SHORTSWORD_AXE]: ['_hit_sword.wav'],
    [WeaponType.SWORD_AXE]: ['_hit_sword.wav'],
    [WeaponType.MAX]: ['_hit_mace.wav'],
};
