/*
 * Creates two windows over the same book of skills, a plain one and one with tabs, and a
 * controller that chooses between them by version.
 */
import { playerSkills } from '../../../player/skills/skillBooks';
import { UIVersionSelector } from '../../../ui/window/UIVersionSelector';
import { createSkillListWindow } from './createSkillListWindow';

/**
 * Drags from here carry the plain window's source name.
 */
export const SkillListV2 = createSkillListWindow({
    name: 'SkillListV2',
    book: playerSkills,
    hasTabs: true,
    dragFrom: 'SkillList',
});

/** The window with the character's skills. */
export const SkillList = UIVersionSelector.getUIController('SkillList', {
    default: createSkillListWindow({ name: 'SkillList', book: playerSkills, phoneLook: { form: 'list' } }),
    common: { 20_090_601: SkillListV2 },
});
