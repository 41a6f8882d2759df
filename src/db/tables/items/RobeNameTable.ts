/** Sprite names of the garments, in the archives' code page. The game's own list is added to this table. */
export const RobeNameTable: Partial<Record<number, string>> = {
    1: '\xC3\xB5\xBB\xE7\xB3\xAF\xB0\xB3', // 천사날개
    2: '\xB8\xF0\xC7\xE8\xB0\xA1\xB9\xE8\xB3\xB6', // 모험가배낭
    20: '\xBA\xFB\xB0\xFA\xBE\xEE\xB5\xD2\xC0\xC7\xB3\xAF\xB0\xB3', // 빛과어둠의날개
    21: '\xBF\xE4\xC1\xA4\xC0\xC7\xC6\xC4\xB6\xF5\xB3\xAF\xB0\xB3', // 요정의파란날개
    22: 'EXE_Backpack',
    24: 'Wings_of_Michael',
    35: 'C_PinkButterfly_Wing',
    38: 'C_PinkButterfly_Wing',
    204: 'GreatDevilWing2',
    999: 'LAST',
};
