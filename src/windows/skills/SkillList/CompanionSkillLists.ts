import { createSkillListWindow } from './createSkillListWindow';

const COMPANIONS = {
    homunculus: { name: 'SkillListHOM', titlebarText: 'Homunculus Skills' },
    mercenary: { name: 'SkillListMER', titlebarText: 'Mercenary Skills' },
};

const createSkillListMHWindow = (kind: keyof typeof COMPANIONS) =>
    createSkillListWindow({ ...COMPANIONS[kind], dragFrom: 'SkillListMH', rows: 5 });

export const SkillListHOM = createSkillListMHWindow('homunculus');
export const SkillListMER = createSkillListMHWindow('mercenary');
