// Synchronises skills and hotkeys with the map server.

import { handle } from '../../../network/hookPackets';
import { PACKET } from '../../../network/packets/PACKET';
import { cooldowns } from '../../../player/skills/cooldowns';
import { hotkeys } from '../../../player/skills/hotkeys';
import { playerSkills, skillBooks } from '../../../player/skills/skillBooks';
import { SkillTargetSelection } from '../../../windows/skills/SkillTargetSelection/SkillTargetSelection';
import { skillRequests } from './skillRequests';

const { ZC } = PACKET;

/**
 * Connects the skill books and the aiming window to `skillRequests`. Until this has run, they
 * don't lead to its requests. The callbacks are assigned, so a second call replaces them and
 * doesn't add more.
 */
export function connectSkillWindows(): void {
    for (const book of skillBooks) {
        // All books can share this function, because it finds the caster from the skill's id. It
        // can be passed without its object, as it doesn't use `this`.
        book.onUse = skillRequests.useOnTarget;
        // Aiming sends nothing yet. The request follows when the selection calls one of the two
        // callbacks set below.
        book.onAim = (skill) => {
            SkillTargetSelection.show();
            SkillTargetSelection.set(skill, skill.type);
        };
    }
    SkillTargetSelection.onUseSkillToId = skillRequests.useOnTarget;
    // `useOnCell` returns true for an overweight player, and the selection receives that result.
    SkillTargetSelection.onUseSkillToPos = skillRequests.useOnCell;
}

export const listSkillWindowHooks = () => [
    handle([ZC.SKILLINFO_LIST, ZC.SKILLINFO_LIST2], ({ skillList }) => playerSkills.setSkills(skillList)),
    handle([ZC.SKILLINFO_UPDATE, ZC.SKILLINFO_UPDATE2, ZC.SKILLINFO_UPDATE3], (skill) =>
        playerSkills.updateSkill(skill),
    ),
    handle([ZC.ADD_SKILL, ZC.ADD_SKILL2, ZC.ADD_SKILL3], ({ data }) => playerSkills.addSkill(data)),
    handle(ZC.AUTORUN_SKILL, ({ data }) => playerSkills.useSkill(data)),

    handle([ZC.SHORTCUT_KEY_LIST, ZC.SHORTCUT_KEY_LIST_V2, ZC.SHORTCUT_KEY_LIST_V3], ({ ShortCutKey }) =>
        hotkeys.setList(ShortCutKey),
    ),
    // The server sends several tabs of hotkeys, each in its own packet. The game has only room for the first.
    handle(ZC.SHORTCUT_KEY_LIST_V4, ({ tab, ShortCutKey }) => tab === 0 && hotkeys.setList(ShortCutKey)),
    handle(ZC.SKILL_POSTDELAY, ({ SKID, DelayTM }) => cooldowns.start(DelayTM, SKID)),
];
