/*
 * Holds what the homunculus and mercenary windows share: the markup of rows, bars and gauges, and
 * the code that fills them. A subclass builds its page with renderFrame, whose row names become
 * CSS classes; write, drawBar and drawGauge later find the rows by those names. init ties the
 * window to its companion, so that a change calls the subclass's draw and a departure calls leave.
 * The assist switch and the script loop belong to the Fighter, to which the window passes the
 * calls on.
 */
import type { FighterRecord } from '../../../core/state/companionRecords';
import { clampTo } from '../../../ui/kit/clampTo';
import type { Frame } from '../../../ui/kit/Frame';
import { showPicture } from '../../../ui/kit/showPicture';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import type { ShortCutCommand } from '../../../ui/window/windowTypes';
import type { SkillListWindow } from '../../skills/SkillList/SkillListWindow';
import rowStyles from '../companionRows.css?raw';
import phoneStyles from '../companions.phone.css?raw';
import type { Fighter } from '../Fighter';
import styles from './FighterWindow.css?raw';

/** Below this share, bars and gauges are red. */
const LOW = 0.25;
/**
 * A full bar has a middle piece 75 pixels wide; 50 percent gives 37.5, which is floored to 37.
 */
const PIXELS_PER_PERCENT = 0.75;
/**
 * The track of 58 by 3 is drawn from (1, 1) on a canvas of 60 by 5, which leaves a rim of one
 * pixel on every side. A new size here needs a matching canvas in renderGauge.
 */
const GAUGE = { width: 58, height: 3, track: '#424242', plain: '#205cc3', low: '#ff1e00' } as const;

/**
 * Each key is both a field of the fighter's record and the class of its row, and the order here is
 * the order of the rows.
 */
const STRENGTH_LABELS = {
    atk: 'Atk',
    Matk: 'Matk',
    hit: 'Hit',
    critical: 'Crit',
    def: 'Def',
    Mdef: 'Mdef',
    flee: 'Flee',
    aspd: 'Aspd',
} as const;

type PointKind = 'hp' | 'sp';

export const STRENGTH_KEYS = Object.keys(STRENGTH_LABELS) as (keyof typeof STRENGTH_LABELS)[];

/**
 * The name becomes the row's class, by which write finds the value. The strings go into the markup
 * unchanged, so rest can hold further elements.
 */
export const renderRow = (label: string, name: string, rest = ''): string =>
    `<div class="row ${name}"><span class="label">${label}</span><span class="value"></span>${rest}</div>`;

export const renderGauge = (label: string, name: string): string =>
    renderRow(label, name, '<canvas width="60" height="5"></canvas>');

/**
 * drawBar stretches only the middle piece. It writes the numbers twice, into the caption inside
 * the bar and into the value beside it.
 */
const renderBar = (kind: PointKind) => `
    <div class="row points ${kind}">
        <span class="label">${kind.toUpperCase()}</span>
        <span class="bar"><i class="left"></i><i class="mid"></i><i class="right"></i><span class="caption"></span></span>
        <span class="value"></span>
    </div>`;

const BUTTONS = `
    <ui-button class="skills" picture="btn_skill" data-no-drag>Skills</ui-button>
    <ui-button class="dismiss" picture="btn_del" data-no-drag>Delete</ui-button>`;

/** The base of the windows of homunculus and mercenary: values, bars and gauges, keys, and the fighter's switches. */
export abstract class FighterWindow extends GUIComponent {
    abstract readonly frame: Frame;
    readonly fighter: Fighter;

    /** The text between the points and their maximum, beside a bar. */
    protected abstract readonly pointsSeparator: string;

    constructor(name: string, fighter: Fighter) {
        super(name, rowStyles + styles, { sheet: phoneStyles });
        this.fighter = fighter;
    }

    protected abstract get skillList(): SkillListWindow;
    protected abstract requestDismissal(): void;
    /** Shows all that is known of the fighter. */
    protected abstract draw(): void;
    abstract setInformations(news: Partial<FighterRecord> | undefined): void;

    override init(): void {
        const { skillList } = this;
        // The rule reads x and y from this record when it is asked, not now, so it gives the place
        // the list has by then.
        const { record } = skillList.frame;
        // Without a rule for its place, the skill list could open on top of this window.
        skillList.placeRule = { at: () => ({ left: record.x, top: record.y }), partner: () => this };
        this.query('.skills').addEventListener('click', () => skillList.frame.toggle());
        this.query('.dismiss').addEventListener('click', () => this.requestDismissal());
        // Stores the assist switch as the AI driver has it at this moment; without a driver that
        // is off.
        this.fighter.storeAssist();
        const { companion } = this.fighter.traits;
        // Each change redraws the whole window, so draw has to cope with a record that is only
        // partly filled.
        companion.onChange(() => this.draw());
        companion.onGone(() => this.leave());
    }

    override onRemove(): void {
        this.stopAI();
    }

    override onShortCut({ cmd }: ShortCutCommand): void {
        if (cmd === 'AGGRESSIVE') this.toggleAggressive();
        if (cmd !== 'TOGGLE') return;
        // A hidden window opens only if the companion has a unit id. A shown one is first asked to
        // come to the front, and it closes together with its skill list if raise reports no
        // success.
        if (this.fighter.traits.companion.unitId && !this.isShown) this.show();
        else if (!this.isShown || !this.frame.raise()) this.hideWithSkills();
    }

    /** Opens the window and the skill list for a fighter who has arrived, unless the player has closed them. */
    bringBack(): void {
        this.frame.bringBack();
        if (this.skillList.frame.wasLeftOpen) this.skillList.frame.bringBack();
    }

    /**
     * Closes the window and the skill list when the fighter has gone. What the player had open comes back with the next
     * fighter.
     */
    leave(): void {
        this.remove();
        this.skillList.remove();
    }

    hideWithSkills(): void {
        this.hide();
        this.skillList.hide();
    }

    toggleAggressive(): void {
        this.fighter.toggleAggressive();
    }

    stopAI(): void {
        this.fighter.stopAI();
    }

    /** `nameRow` stands above level and bars, `lastRows` below them. */
    protected renderFrame(title: string, nameRow: string, lastRows: string): string {
        const strength = STRENGTH_KEYS.map((key) => renderRow(STRENGTH_LABELS[key], key)).join('');
        return `
            <div id="${this.name}" class="ui-window" data-background="basic_interface/homuninfo_bg.bmp">
                <ui-titlebar>${title}</ui-titlebar>
                <div class="panel">
                    <div class="strength">${strength}</div>
                    <div class="rows">
                        ${nameRow}${renderRow('Level', 'level', BUTTONS)}${renderBar('hp')}${renderBar('sp')}${lastRows}
                    </div>
                </div>
            </div>`;
    }

    protected write(row: string, value: string | number = ''): void {
        // The child selector keeps to the row's own value, and textContent shows the text
        // literally instead of reading it as markup. An undefined value becomes the empty default
        // and clears the row.
        this.query(`.${row} > .value`).textContent = String(value);
    }

    /**
     * Figures the record lacks count as 0, and a maximum of 0 gives an empty bar in the low
     * colour.
     */
    protected drawPoints({ hp = 0, maxHP = 0, sp = 0, maxSP = 0 }: Partial<FighterRecord>): void {
        this.drawBar('hp', hp, maxHP);
        this.drawBar('sp', sp, maxSP);
    }

    private drawBar(kind: PointKind, value: number, max: number): void {
        // The check on max avoids a division by zero, and the clamp keeps 120 of 100 from widening
        // the bar beyond 100 percent.
        const percent = max > 0 ? clampTo(Math.floor((value * 100) / max), { min: 0, max: 100 }) : 0;
        // Compares the floored percentage: 249 of 1000 is 24.9, floored to 24 and so low, while
        // 250 of 1000 is exactly 25 and not low.
        const isLow = percent < LOW * 100;
        for (const piece of ['left', 'mid', 'right']) {
            showPicture(this.query(`.${kind} .${piece}`), `basic_interface/gze${isLow ? 'red' : 'blue'}_${piece}.bmp`);
        }
        this.query(`.${kind} .bar`).classList.toggle('low', isLow);
        this.query(`.${kind} .mid`).style.width = `${Math.floor(percent * PIXELS_PER_PERCENT)}px`;
        this.query(`.${kind} .caption`).textContent = `${value} / ${max}`;
        this.write(kind, `${value}${this.pointsSeparator}${max}`);
    }

    protected drawGauge(row: string, share: number, warnsWhenLow = false): void {
        const canvas = this.query<HTMLCanvasElement>(`.${row} > canvas`);
        const context = canvas.getContext('2d');
        if (!context) return;
        context.clearRect(0, 0, canvas.width, canvas.height);
        context.fillStyle = GAUGE.track;
        context.fillRect(1, 1, GAUGE.width, GAUGE.height);
        // Only gauges that ask for the warning turn red, and only strictly below the limit: a
        // share of 0.25 keeps the plain colour.
        context.fillStyle = warnsWhenLow && share < LOW ? GAUGE.low : GAUGE.plain;
        // A share of 0.1 gives 5.8, rounded to 6 pixels. A negative share ends up as a width of 0.
        context.fillRect(1, 1, Math.max(0, Math.round(GAUGE.width * share)), GAUGE.height);
    }
}
