import { UIVersionSelector } from '../../../ui/window/UIVersionSelector';
import { createSkillListWindow } from './createSkillListWindow';

export const SkillListV2 = createSkillListWindow({ name: 'SkillListV2', hasTabs: true, dragFrom: 'SkillList' });

/** The character's skills. */
export const SkillList = UIVersionSelector.getUIController('SkillList', {
    default: createSkillListWindow({ name: 'SkillList' }),
    common: { 20090601: SkillListV2 },
});
