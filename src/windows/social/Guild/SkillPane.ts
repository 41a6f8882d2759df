import { Session } from '../../../core/state/Session';
import { SkillBook } from '../../skills/SkillBook';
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
    readonly views: SkillViews = new SkillViews(this.book, {
        dragFrom: 'Guild',
        place: ({ SKID }) => this.guild.query('.skill_list table').append(this.views.createRow(SKID)),
        onLevel: (skillId, level) => this.guild.onUpdateSkill(skillId, level),
        onUse: (skillId) => this.guild.useSkillID(skillId),
        onIncrease: (skillId) => Session.isGuildMaster && this.guild.onIncreaseSkill(skillId),
    });
    private readonly guild: GuildWindow;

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

    setPoints(points: number): void {
        this.book.setPoints(points);
        this.guild.query('.skpoints_count').textContent = String(points);
    }

    refreshLevelUpButtons(): void {
        for (const skillId of this.book.owned.keys()) this.views.refresh(skillId);
    }
}
