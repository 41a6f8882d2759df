/** Action files of pets with an accessory, by the accessory's id. The paths start at the sprite folder. */
export const PetAccessoryActTable: Partial<Record<number, string>> = {
    10001: '\xB8\xF3\xBD\xBA\xC5\xCD/BAPHOMET_\xBB\xC1\xB4\xD9\xB1\xB8\xB8\xF0\xC0\xDA.act', // 몬스터/BAPHOMET_뼉다구모자.act
    10013: '\xB8\xF3\xBD\xBA\xC5\xCD/radere_\xC3\xA5\xB0\xA1\xB9\xE6.act', // 몬스터/radere_책가방.act
    10027: '\xB8\xF3\xBD\xBA\xC5\xCD/WHISPER_\xBF\xB5\xC8\xA5\xB0\xED\xB8\xAE_.act', // 몬스터/WHISPER_영혼고리_.act
    10038: '\xB8\xF3\xBD\xBA\xC5\xCD/IMP_\xBB\xD4\xBA\xB8\xC8\xA3\xB4\xEB.act', // 몬스터/IMP_뿔보호대.act
};
