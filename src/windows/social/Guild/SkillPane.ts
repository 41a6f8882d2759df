/*
 * Connects the guild window's skill list to guildSkills: SkillViews supplies the rows, the button
 * uses the selected skill, and the points follow each change. attach adds listeners on every call,
 * so it should run once per window.
 */
import { guildSkills } from '../../../player/skills/skillBooks';
import { SkillViews } from '../../skills/SkillViews';
import type { GuildWindow } from './Guild';

/** The guild window's list of skills. */
export class SkillPane {
    private readonly views: SkillViews = new SkillViews(guildSkills, {
        dragFrom: 'Guild',
        // Runs only when a skill is placed. The field is set up before the constructor assigns the
        // window, so the window must not be read any earlier.
        place: ({ SKID }) => this.guild.query('.skill_list table').append(this.views.createRow(SKID)),
    });
    private readonly guild: GuildWindow;

    constructor(guild: GuildWindow) {
        this.guild = guild;
    }

    attach(): void {
        const { guild } = this;
        const list = guild.query('.skill_list');
        this.views.attach(list, guild);
        guild.query('.btn_use').addEventListener('click', () => {
            const row = list.querySelector<HTMLElement>('.skill.selected');
            if (row) guildSkills.useSkillID(Number(row.dataset.index));
        });
        guildSkills.onChange(() => this.showPoints());
        this.showPoints();
    }

    refreshLevelUpButtons(): void {
        this.views.refreshAll();
    }

    private showPoints(): void {
        this.guild.query('.skpoints_count').textContent = String(guildSkills.points);
    }
}
