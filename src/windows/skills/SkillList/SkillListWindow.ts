/*
 * Shows a skill book as rows in a window whose height the player can change, and offers hooks with
 * which a subclass can replace the layout. `SkillViews` calls back into the window to place the
 * skills, while the window itself keeps the point count current. The frame's record holds the
 * height in rows: a resize writes it there first, and the layout is then derived from the record.
 */
import type { SkillBook } from '../../../player/skills/SkillBook';
import type { SkillRecord } from '../../../player/skills/SkillRecord';
import { attachResizeHandle } from '../../../ui/kit/attachResizeHandle';
import { clampTo } from '../../../ui/kit/clampTo';
import { Frame } from '../../../ui/kit/Frame';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import type { PhoneLook } from '../../../ui/window/windowTypes';
import { LevelUpButton } from '../../kit/LevelUpButton';
import { SkillViews } from '../SkillViews';
import listStyles from './SkillList.css?raw';
import { PLAIN_LIST_MARKUP } from './skillListMarkup';

const ROW_PX = 32;
const ROWS = { min: 4, max: 10 };
const DEFAULTS = { x: 100, y: 200, width: 8, height: 8, show: false, mini: true, skillInfo: false };

export interface SkillListOptions {
    readonly book: SkillBook;
    /** The source's name in the payload of a drag. */
    readonly dragFrom: string;
    readonly titlebarText?: string;
    /** The height in rows when the window first opens. */
    readonly rows?: number;
    readonly phoneLook?: PhoneLook;
}

/**
 * A window with a plain list of skills. The player can raise, use and read about them, and drag them to the hotkey bar.
 */
export class SkillListWindow extends GUIComponent {
    readonly frame: Frame<typeof DEFAULTS>;

    /** While this is set, a click on a skill only calls this function, and the skills do nothing else. */
    picker: ((skillId: number) => void) | undefined;

    protected readonly book: SkillBook;
    protected readonly views: SkillViews;
    private readonly options: SkillListOptions;
    private readonly levelUpButton = new LevelUpButton('lvlup_job', 'right', () => this.show());

    constructor(name: string, options: SkillListOptions, styles = listStyles) {
        super(name, SkillViews.styles + styles, options.phoneLook);
        this.options = options;
        this.book = options.book;
        this.frame = new Frame(this, {
            defaults: { ...DEFAULTS, height: options.rows ?? DEFAULTS.height },
            escape: true,
            // A plain list has no second mode and leaves `switchMode` undefined, so the button
            // does nothing there.
            onMini: () => this.switchMode?.(),
        });
        this.views = new SkillViews(this.book, {
            dragFrom: options.dragFrom,
            place: (skill) => this.placeSkill(skill),
            placeAll: () => this.placeSkills(),
            onDragEnd: () => this.onSkillDragged?.(),
            getPlannedLevel: (skillId) => this.getPlannedLevel?.(skillId),
            // The picker can be set or removed long after the views are created, so they get a
            // function that reads the current one.
            getPicker: () => this.picker,
        });
    }

    override render(): string {
        return PLAIN_LIST_MARKUP;
    }

    override init(): void {
        const { titlebarText } = this.options;
        if (titlebarText) this.query('.titlebar .text').textContent = titlebarText;
        this.views.attach(this.query('.ui-window'), this);
        const apply = ({ rows }: { rows: number }) => {
            this.frame.record.height = rows;
            this.applyLayout();
        };
        attachResizeHandle(this, '.extend', {
            rows: ROWS,
            getSize: () => ({ rows: this.frame.record.height }),
            apply,
        });
        this.book.onChange(() => this.showPoints());
        // The markup starts with a count of 0, so points that the book already has must be shown
        // now and not only at its next change.
        this.showPoints();
    }

    override onAppend(): void {
        this.applyLayout();
    }

    override onRemove(): void {
        this.levelUpButton.hide();
    }

    override hide(): void {
        // This must be read before the window is hidden. It keeps `onClosed`, which drops the plan
        // in the tree window, from running for a window that was not open.
        const wasShown = this.isShown;
        super.hide();
        if (wasShown) this.onClosed();
    }

    toggle(): void {
        this.frame.toggle();
    }

    /** Shows a button at the corner of the screen, which opens the window. */
    onLevelUp(): void {
        this.levelUpButton.show();
    }

    protected switchMode?(): void;
    protected onSkillDragged?(): void;
    protected getPlannedLevel?(skillId: number): number | undefined;

    /**
     * Only adds rows, in the order in which the book received the skills. It removes nothing that
     * is already in the list.
     */
    protected placeSkills(): void {
        for (const skill of this.book.owned.values()) this.placeSkill(skill);
    }

    protected placeSkill({ SKID }: SkillRecord): void {
        this.query('.skills').append(this.views.createRow(SKID));
    }

    /**
     * A subclass can pass its own text, such as "3/5" for points left under a plan. If it passes
     * undefined, the default applies and the book's number is shown.
     */
    protected showPoints(text = String(this.book.points)): void {
        this.query('.skpoints_count').textContent = text;
    }

    protected applyLayout(): void {
        const { record } = this.frame;
        // Only the height can be changed by the player, so the width is put back to its default at
        // each layout.
        record.width = DEFAULTS.width;
        // Brings any height to whole rows within the limits: 12.7 is cut to 12 and then lowered to
        // 10, which gives 10 * 32 = 320 pixels.
        record.height = clampTo(Math.trunc(record.height), ROWS);
        this.query('.content').style.height = `${record.height * ROW_PX}px`;
    }

    protected onClosed(): void {
        this.levelUpButton.hide();
    }
}
