import badge from 'lucide-static/icons/sparkles.svg?raw';
import { after } from '../../../core/after';
import { SkillInfo } from '../../../db/tables/skills/SkillInfo';
import { SkillTree } from '../../../db/tables/skills/SkillTree';
import type { SkillRecord } from '../../../player/skills/SkillRecord';
import { getPlayerJob } from '../getPlayerJob';
import { addSkillToPlan, type Planning, planCost, planToLevelUpSequence, type SkillPlan } from '../planning/skillPlan';
import { SkillDescription } from '../SkillDescription/SkillDescription';
import { findSkillId } from '../SkillViews';
import { addSkillModes } from './addSkillModes';
import styles from './SkillListV2.css?raw';
import phoneStyles from './SkillListV2.phone.css?raw';
import { type SkillListOptions, SkillListWindow } from './SkillListWindow';
import { SkillTabs } from './SkillTabs';
import { SKILL_TREE_MARKUP } from './skillListMarkup';

/** The parts of a skill that the player can point at and use for planning. */
const HANDLES = '.skillCol .icon, .name';

/** The skill list with tabs by job, a tree beside the list, and a plan of level-ups that are sent together. */
export class SkillTreeWindow extends SkillListWindow {
    private tabs!: SkillTabs;
    /** The player's job when the last full list arrived. */
    private job = 0;
    private plan: SkillPlan | undefined;
    /** The plan as it was before the first click of a possible double click. */
    private planBefore: SkillPlan | undefined;
    private wasJustDragged = false;

    constructor(name: string, options: SkillListOptions) {
        super(name, { ...options, phoneLook: { form: 'panel', badge, sheet: phoneStyles } }, styles);
    }

    private get planning(): Planning {
        const { owned, points } = this.book;
        return { plan: this.plan ?? new Map(), owned, points, job: this.job, infos: SkillInfo, trees: SkillTree };
    }

    override render(): string {
        return SKILL_TREE_MARKUP;
    }

    override init(): void {
        this.tabs = new SkillTabs(this, this.views);
        super.init();
        const { tabs, frame } = this;
        const on = (type: string, action: (skillId: number, event: PointerEvent) => void) =>
            this.query('.ui-window').addEventListener(type, (event) => {
                const skillId = findSkillId(event, HANDLES);
                if (skillId !== undefined && !this.picker) action(skillId, event as PointerEvent);
            });
        // A mouse only has to point at a skill to see its description, but a finger has to tap it.
        const isDescribedBy = ({ type, pointerType }: PointerEvent) =>
            frame.record.skillInfo && (pointerType === 'touch') === (type === 'click');
        on('pointerover', (skillId, event) => {
            if (isDescribedBy(event)) SkillDescription.showSkill(skillId, event, this);
            tabs.highlight(skillId);
        });
        on('pointerout', (_, event) => {
            if (isDescribedBy(event)) SkillDescription.hide();
            tabs.clearHighlight();
        });
        on('click', (skillId, event) => {
            if (isDescribedBy(event)) SkillDescription.showSkill(skillId, event, this);
            if (event.detail < 2) this.planBefore = this.plan;
            this.planSkill(skillId);
        });
        // A double click uses the skill. Its clicks shall not spend points as well.
        on('dblclick', (skillId, event) => {
            // The gamepad sends no clicks first, so there is nothing to take back.
            if (event.detail > 0 && this.book.getUsable(skillId)) this.showPlan(this.planBefore);
        });
        this.query('.apply').addEventListener('click', () => this.applyPlan());
        this.query('.reset').addEventListener('click', () => this.resetPlan());
        const box = this.query<HTMLInputElement>('.view_skill_info');
        box.addEventListener('change', () => {
            frame.record.skillInfo = box.checked;
            frame.save();
        });
    }

    override initOnPhone(): void {
        addSkillModes(this);
    }

    override onAppend(): void {
        super.onAppend();
        this.query<HTMLInputElement>('.view_skill_info').checked = this.frame.record.skillInfo;
    }

    protected override placeSkills(): void {
        this.resetPlan();
        this.job = getPlayerJob() ?? 0;
        this.tabs.setJob(this.job);
        super.placeSkills();
        this.tabs.complete();
    }

    protected override placeSkill(skill: SkillRecord): void {
        this.tabs.addSkill(skill);
    }

    protected override getPlannedLevel(skillId: number): number | undefined {
        return this.plan?.get(skillId);
    }

    protected override showPoints(): void {
        const { owned, points } = this.book;
        super.showPoints(this.plan && `${points - planCost(this.plan, owned)}/${points}`);
        this.showPlanButtons();
    }

    protected override applyLayout(): void {
        super.applyLayout();
        const { mini } = this.frame.record;
        for (const part of this.queryAll('.content, .extend')) part.hidden = !mini;
        this.query('.contentbig').hidden = mini;
        this.showPlanButtons();
    }

    /** The tree always has the buttons for the plan. The list has room for them only while something is planned. */
    private showPlanButtons(): void {
        const isPlanned = this.plan !== undefined && planCost(this.plan, this.book.owned) > 0;
        const isShown = isPlanned || !this.frame.record.mini;
        for (const button of this.queryAll('.apply, .reset')) button.hidden = !isShown;
    }

    protected override switchMode(): void {
        this.frame.record.mini = !this.frame.record.mini;
        this.frame.save();
        this.applyLayout();
        this._fixPositionOverflow();
    }

    protected override onSkillDragged(): void {
        this.wasJustDragged = true;
        after(0, () => {
            this.wasJustDragged = false;
        });
    }

    protected override onClosed(): void {
        super.onClosed();
        this.resetPlan();
    }

    private planSkill(skillId: number): void {
        const added = !this.wasJustDragged && addSkillToPlan({ ...this.planning, skillId });
        if (added) this.showPlan(added.plan);
    }

    private applyPlan(): void {
        const sequence = planToLevelUpSequence(this.planning) ?? [];
        if (sequence.length === 0 || this.views.raise(sequence)) this.resetPlan();
    }

    private resetPlan(): void {
        this.showPlan(undefined);
    }

    private showPlan(plan: SkillPlan | undefined): void {
        const touched = new Set([...(plan?.keys() ?? []), ...(this.plan?.keys() ?? [])]);
        this.plan = plan;
        for (const skillId of touched) this.views.refresh(skillId);
        this.showPoints();
    }
}
