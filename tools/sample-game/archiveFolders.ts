/**
 * Folders and names of the game's files. The Korean ones are written as the archives store them: the bytes of the
 * Korean code page, one character per byte.
 */
const HUMANS = '\xc0\xce\xb0\xa3\xc1\xb7';
const BODIES = '\xb8\xf6\xc5\xeb';
const HEADS = '\xb8\xd3\xb8\xae\xc5\xeb';
const NOVICE = '\xc3\xca\xba\xb8\xc0\xda';
const SEXES = { female: '\xbf\xa9', male: '\xb3\xb2' } as const;

export type Sex = keyof typeof SEXES;

export const EFFECT_SPRITES = 'data\\sprite\\\xc0\xcc\xc6\xd1\xc6\xae';
export const MONSTER_SPRITES = 'data\\sprite\\\xb8\xf3\xbd\xba\xc5\xcd';
export const INTERFACE_PICTURES = 'data\\texture\\\xc0\xaf\xc0\xfa\xc0\xce\xc5\xcd\xc6\xe4\xc0\xcc\xbd\xba';
export const WATER_TEXTURES = 'data\\texture\\\xbf\xf6\xc5\xcd';
export const DIGITS = '\xbc\xfd\xc0\xda';

export const noviceBody = (sex: Sex) => `data\\sprite\\${HUMANS}\\${BODIES}\\${SEXES[sex]}\\${NOVICE}_${SEXES[sex]}`;

export const humanHead = (sex: Sex, hair: number) =>
    `data\\sprite\\${HUMANS}\\${HEADS}\\${SEXES[sex]}\\${hair}_${SEXES[sex]}`;
