/*
 * Creates the skill windows of the two companions, which are plain lists that differ in name,
 * title and book.
 */
import { homunculusSkills, mercenarySkills } from '../../../player/skills/skillBooks';
import { createSkillListWindow } from './createSkillListWindow';

const COMPANIONS = {
    homunculus: { name: 'SkillListHOM', titlebarText: 'Homunculus Skills', book: homunculusSkills },
    mercenary: { name: 'SkillListMER', titlebarText: 'Mercenary Skills', book: mercenarySkills },
};

/**
 * Both windows give the same source name in a drag, so that name doesn't tell which companion the
 * skill belongs to.
 */
const createSkillListMHWindow = (kind: keyof typeof COMPANIONS) =>
    createSkillListWindow({ ...COMPANIONS[kind], dragFrom: 'SkillListMH', rows: 5 });

export const SkillListHOM = createSkillListMHWindow('homunculus');
export const SkillListMER = createSkillListMHWindow('mercenary');
