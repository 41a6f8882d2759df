// Keeps the skill list and the hotkey bar in step with the map server, in both directions.

import { handle } from '../../../network/hookPackets';
import { PACKET } from '../../../network/packets/PACKET';
import { ShortCut } from '../../../windows/skills/ShortCut/ShortCut';
import { SkillListHOM, SkillListMER } from '../../../windows/skills/SkillList/CompanionSkillLists';
import { SkillList } from '../../../windows/skills/SkillList/SkillList';
import { SkillTargetSelection } from '../../../windows/skills/SkillTargetSelection/SkillTargetSelection';
import { Guild } from '../../../windows/social/Guild/Guild';
import { PartyFriends } from '../../../windows/social/PartyFriends/PartyFriends';
import { skillRequests } from './skillRequests';

const { ZC } = PACKET;

export function connectSkillWindows(): void {
    for (const list of [SkillList, SkillListHOM, SkillListMER, Guild]) {
        list.onUseSkill = skillRequests.useOnTarget;
        list.onIncreaseSkill = skillRequests.raise;
    }
    SkillTargetSelection.onUseSkillToId = skillRequests.useOnTarget;
    SkillTargetSelection.onUseSkillToPos = skillRequests.useOnCell;
    SkillTargetSelection.isPartyMember = (name) => PartyFriends.isGroupMember(name);
    ShortCut.onChange = skillRequests.changeHotkey;
}

export const listSkillWindowHooks = () => [
    handle([ZC.SKILLINFO_LIST, ZC.SKILLINFO_LIST2], ({ skillList }) => SkillList.setSkills(skillList)),
    handle([ZC.SKILLINFO_UPDATE, ZC.SKILLINFO_UPDATE2, ZC.SKILLINFO_UPDATE3], (skill) => SkillList.updateSkill(skill)),
    handle([ZC.ADD_SKILL, ZC.ADD_SKILL2, ZC.ADD_SKILL3], ({ data }) => SkillList.addSkill(data)),
    handle(ZC.AUTORUN_SKILL, ({ data }) => SkillList.useSkill(data)),

    handle([ZC.SHORTCUT_KEY_LIST, ZC.SHORTCUT_KEY_LIST_V2, ZC.SHORTCUT_KEY_LIST_V3], ({ ShortCutKey }) =>
        ShortCut.setList(ShortCutKey),
    ),
    // The bar has the first tab only.
    handle(ZC.SHORTCUT_KEY_LIST_V4, ({ tab, ShortCutKey }) => tab === 0 && ShortCut.setList(ShortCutKey)),
    handle(ZC.SKILL_POSTDELAY, ({ SKID, DelayTM }) => ShortCut.setSkillDelay(SKID, DelayTM)),
];
