import { EFST_IDs } from '../../../db/tables/skills/EFST_IDs';

/** The icons that players of the taekwon jobs see instead of the status's own. */
export const TaekwonPropertyIcons: Partial<Record<number, string>> = {
    [EFST_IDs.ASPERSIO]: 'i_p_SAINT.tga',
    [EFST_IDs.PROPERTYFIRE]: 'i_p_FIRE.tga',
    [EFST_IDs.PROPERTYWATER]: 'i_p_WATER.tga',
    [EFST_IDs.PROPERTYWIND]: 'i_p_WIND.tga',
    [EFST_IDs.PROPERTYGROUND]: 'i_p_EARTH.tga',
    [EFST_IDs.PROPERTYDARK]: 'i_p_DARK.tga',
    [EFST_IDs.PROPERTYTELEKINESIS]: 'i_p_TELE.tga',
};
