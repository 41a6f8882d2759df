// Folder names as the archives store them: the bytes of the Korean code page, one character per byte.

/** Folder names by sex: 0 female, 1 male. */
export const SEX_NAMES: readonly string[] = [
    '\xBF\xA9', // 여
    '\xB3\xB2', // 남
];

export const HUMANS = 'data/sprite/\xC0\xCE\xB0\xA3\xC1\xB7'; // 인간족
export const DORAMS = 'data/sprite/\xB5\xB5\xB6\xF7\xC1\xB7'; // 도람족
export const MONSTERS = 'data/sprite/\xB8\xF3\xBD\xBA\xC5\xCD'; // 몬스터
export const EFFECTS = 'data/sprite/\xC0\xCC\xC6\xD1\xC6\xAE'; // 이팩트
export const BODIES = '\xB8\xF6\xC5\xEB'; // 몸통
export const HEADS = '\xB8\xD3\xB8\xAE\xC5\xEB'; // 머리통

export const INTERFACE_PATH = 'data/texture/\xC0\xAF\xC0\xFA\xC0\xCE\xC5\xCD\xC6\xE4\xC0\xCC\xBD\xBA/'; // 유저인터페이스
export const LUA_PATH = 'data/luafiles514/lua files/';
