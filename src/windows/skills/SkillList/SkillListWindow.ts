import { spans } from '../../../core/state/spans';
import { attachResizeHandle } from '../../../ui/kit/attachResizeHandle';
import { clampTo } from '../../../ui/kit/clampTo';
import { Frame } from '../../../ui/kit/Frame';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { LevelUpButton } from '../../kit/LevelUpButton';
import { SkillBook } from '../SkillBook';
import type { SkillRecord, SkillUpdate } from '../SkillRecord';
import { SkillViews } from '../SkillViews';
import { useSkill } from '../useSkill';
import listStyles from './SkillList.css?raw';
import { PLAIN_LIST_MARKUP } from './skillListMarkup';

const ROW_PX = 32;
const ROWS = { offset: 32, min: 4, max: 10 };
const DEFAULTS = { x: 100, y: 200, width: 8, height: 8, show: false, mini: true, skillInfo: false };

export interface SkillListOptions {
    /** The source's name in the payload of a drag. */
    readonly dragFrom: string;
    readonly titlebarText?: string;
    /** The height to begin with, in rows. */
    readonly rows?: number;
}

/** A plain list of somebody's skills, to raise, use, read about and drag to the hotkey bar. */
export class SkillListWindow extends GUIComponent {
    readonly frame: Frame<typeof DEFAULTS>;

    /** Filled by the handlers. */
    onIncreaseSkill: (skillId: number) => void = () => {};
    onUseSkill: (skillId: number, level: number) => void = () => {};
    /** Filled by the hotkey bar. Level 0 is a skill that has left the list. */
    onUpdateSkill: (skillId: number, level: number) => void = () => {};
    /** While it is filled, a click on a skill goes here and the skills do nothing else. */
    picker: ((skillId: number) => void) | undefined;

    protected readonly book = new SkillBook();
    protected readonly views: SkillViews;
    private readonly options: SkillListOptions;
    private readonly levelUpButton = new LevelUpButton('lvlup_job', 'right', () => this.frame.show());

    constructor(name: string, options: SkillListOptions, styles = listStyles) {
        super(name, SkillViews.styles + styles);
        this.options = options;
        this.frame = new Frame(this, {
            defaults: { ...DEFAULTS, height: options.rows ?? DEFAULTS.height },
            escape: true,
            onMini: () => this.switchMode?.(),
            onToggle: (isShown) => isShown || this.onClosed(),
        });
        this.views = new SkillViews(this.book, {
            dragFrom: options.dragFrom,
            place: (skill) => this.placeSkill(skill),
            onLevel: (skillId, level) => this.onUpdateSkill(skillId, level),
            onUse: (skillId) => this.useSkillID(skillId),
            onIncrease: (skillId) => this.onIncreaseSkill(skillId),
            onDragEnd: () => this.onSkillDragged?.(),
            getPlannedLevel: (skillId) => this.getPlannedLevel?.(skillId),
            getPicker: () => this.picker,
        });
    }

    override render(): string {
        return PLAIN_LIST_MARKUP;
    }

    override init(): void {
        const { titlebarText } = this.options;
        if (titlebarText) this.query('.titlebar .text').textContent = titlebarText;
        this.views.attach(this.query('.ui-window'));
        const apply = ({ rows }: { rows: number }) => {
            this.frame.record.height = rows;
            this.applyLayout();
        };
        attachResizeHandle(this, '.extend', { rows: ROWS, apply });
        spans.stay.onEnd(() => this.forget());
    }

    override onAppend(): void {
        this.applyLayout();
    }

    override onRemove(): void {
        this.levelUpButton.hide();
    }

    toggle(): void {
        this.frame.toggle();
    }

    /** Offers the window at the corner of the screen. */
    onLevelUp(): void {
        this.levelUpButton.show();
    }

    setSkills(skills: readonly SkillRecord[]): void {
        this.views.setSkills(skills);
    }

    addSkill(skill: SkillRecord): void {
        this.views.addSkill(skill);
        this.showPoints();
    }

    updateSkill(update: SkillUpdate): void {
        this.views.updateSkill(update);
        this.showPoints();
    }

    setPoints(points: number): void {
        this.book.setPoints(points);
        this.showPoints();
    }

    getSkillById(skillId: number): SkillRecord | null {
        return this.book.owned.get(skillId) ?? null;
    }

    useSkill(skill: SkillRecord, level?: number): void {
        useSkill(skill, level, (skillId, usedLevel) => this.onUseSkill(skillId, usedLevel));
    }

    /** Uses a skill that is learned and not passive; without a level, at the one chosen with its arrows. */
    useSkillID(skillId: number, level?: number): void {
        const skill = this.book.getUsable(skillId);
        if (skill) this.useSkill(skill, level || skill.selectedLevel);
    }

    /** Its owner has gone. */
    forget(): void {
        this.setSkills([]);
        this.setPoints(0);
        this.levelUpButton.hide();
    }

    protected switchMode?(): void;
    protected onSkillDragged?(): void;
    protected getPlannedLevel?(skillId: number): number | undefined;

    protected placeSkill({ SKID }: SkillRecord): void {
        this.query('.skills').append(this.views.createRow(SKID));
    }

    protected showPoints(text = String(this.book.points)): void {
        this.query('.skpoints_count').textContent = text;
    }

    protected applyLayout(): void {
        const { record } = this.frame;
        record.width = DEFAULTS.width;
        record.height = clampTo(Math.trunc(record.height), ROWS);
        this.query('.content').style.height = `${record.height * ROW_PX}px`;
    }

    protected onClosed(): void {
        this.levelUpButton.hide();
    }
}
