/** Sprite names of shields, for those looks that have one. */
export const ShieldNameTable: Partial<Record<number, string>> = {
    1: '\xB0\xA1\xB5\xE5', // 가드
    2: '\xB9\xF6\xC5\xAC\xB7\xAF', // 버클러
    3: '\xBD\xAF\xB5\xE5', // 쉴드
    4: '\xB9\xCC\xB7\xAF\xBD\xAF\xB5\xE5', // 미러쉴드
};
