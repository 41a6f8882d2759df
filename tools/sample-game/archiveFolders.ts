/**
 * Folders and names of the game's files. The Korean ones are written as the archives store them: the bytes of the
 * Korean code page, one character per byte.
 */
export const EFFECT_SPRITES = 'data\\sprite\\\xc0\xcc\xc6\xd1\xc6\xae';
export const MONSTER_SPRITES = 'data\\sprite\\\xb8\xf3\xbd\xba\xc5\xcd';
export const INTERFACE_PICTURES = 'data\\texture\\\xc0\xaf\xc0\xfa\xc0\xce\xc5\xcd\xc6\xe4\xc0\xcc\xbd\xba';
export const WATER_TEXTURES = 'data\\texture\\\xbf\xf6\xc5\xcd';
export const ITEM_SPRITES = 'data\\sprite\\\xbe\xc6\xc0\xcc\xc5\xdb';
export const LUA_FOLDER = 'data\\luafiles514\\lua files';
/** The file name of the pictures for items that the game's tables lack. */
export const UNKNOWN_ITEM = '\xbb\xe7\xb0\xfa';
export const DIGITS = '\xbc\xfd\xc0\xda';
