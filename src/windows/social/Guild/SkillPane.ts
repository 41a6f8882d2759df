import { Session } from '../../../core/state/Session';
import { SkillInfo } from '../../../db/tables/skills/SkillInfo';
import { SkillBook } from '../../skills/SkillBook';
import type { SkillRecord, SkillUpdate } from '../../skills/SkillRecord';
import { SkillViews } from '../../skills/SkillViews';
import type { GuildWindow } from './Guild';

class GuildSkillBook extends SkillBook {
    override canRaise(skillId: number): boolean {
        return Session.isGuildMaster && super.canRaise(skillId);
    }
}

/** The guild window's list of skills. */
export class SkillPane {
    readonly book = new GuildSkillBook();
    private readonly guild: GuildWindow;
    private readonly views = new SkillViews(this.book, {
        dragFrom: 'Guild',
        onUse: (skillId) => this.guild.useSkillID(skillId),
        onIncrease: (skillId) => Session.isGuildMaster && this.guild.onIncreaseSkill(skillId),
    });

    constructor(guild: GuildWindow) {
        this.guild = guild;
    }

    attach(): void {
        const { guild } = this;
        const list = guild.query('.skill_list');
        this.views.attach(list);
        guild.query('.btn_use').addEventListener('click', () => {
            const row = list.querySelector<HTMLElement>('.skill.selected');
            if (row) guild.useSkillID(Number(row.dataset.index));
        });
    }

    setSkills(skills: readonly SkillRecord[]): void {
        for (const skillId of this.book.owned.keys()) this.guild.onUpdateSkill(skillId, 0);
        this.book.clear();
        this.views.clear();
        for (const skill of skills) this.addSkill(skill);
    }

    addSkill(skill: SkillRecord): void {
        if (!SkillInfo[skill.SKID]) return;
        if (this.views.has(skill.SKID)) {
            this.updateSkill(skill);
            return;
        }
        this.book.add(skill);
        this.guild.query('.skill_list table').append(this.views.createRow(skill.SKID));
        this.guild.onUpdateSkill(skill.SKID, skill.level);
    }

    updateSkill(update: SkillUpdate): void {
        if (this.book.update(update)) this.guild.onUpdateSkill(update.SKID, update.level);
    }

    setPoints(points: number): void {
        this.book.setPoints(points);
        this.guild.query('.skpoints_count').textContent = String(points);
    }

    refreshLevelUpButtons(): void {
        for (const skillId of this.book.owned.keys()) this.views.refresh(skillId);
    }
}
