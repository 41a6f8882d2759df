import { Emitter } from '../../../core/Emitter';
import { type Feature, hasFeature } from '../../../core/state/features';
import { Session } from '../../../core/state/Session';
import { spans } from '../../../core/state/spans';
import { groupThousands } from '../../../core/text/formatText';
import { JobNameTable } from '../../../db/tables/jobs/JobNameTable';
import { bag } from '../../../player/belongings/bag';
import { Frame } from '../../../ui/kit/Frame';
import { isWindowShown } from '../../../ui/kit/isWindowShown';
import { showPicture } from '../../../ui/kit/showPicture';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { UIManager } from '../../../ui/window/UIManager';
import type { ShortCutCommand } from '../../../ui/window/windowTypes';
import { WindowCatalogue } from '../../WindowCatalogue';
import styles from './BasicInfo.css?raw';
import { type BasicInfoOptions, GAUGE_PIECES, getGaugePicture, renderBasicInfo } from './basicInfoMarkup';
import { MENU_ENTRIES, type MenuKey } from './menuStyles';

const LOW_PERCENT = 25;
const BAR_SCALE = 1.27;
const WEIGHT_UNIT = 10;
/** Entries that act only on a server that has the thing: its setting, and the first client date that knows it. */
const GATES: Partial<Record<MenuKey, Feature>> = { attendance: 'attendance', achievment: 'achievements' };

type GaugeKind = 'hp' | 'sp' | 'ap';
type MeasureKind = GaugeKind | 'bexp' | 'jexp' | 'weight';
type FigureKind = MeasureKind | 'name' | 'job' | 'blvl' | 'jlvl' | 'zeny';

export interface Measure {
    readonly value: number;
    /** Of experience: what the next level needs, and 0 at the last level. */
    readonly max: number;
}

/** What the window shows. `job` is the job's name; weights are in tenths. */
export interface Figures extends Record<MeasureKind, Measure> {
    name: string;
    job: string;
    blvl: number;
    jlvl: number;
    zeny: number;
}

const NONE: Measure = { value: 0, max: 0 };
const NO_EXPERIENCE = { base_exp: 0, base_exp_next: 1, job_exp: 0, job_exp_next: -1 };
const NO_WEIGHT = { weight: 0, weight_max: 1 };
const NO_JOB = -1;

/** Multiplied first: 29 / 100 * 100 is less than 29. */
const shareOf = ({ value, max }: Measure, whole = 100) => (max > 0 ? (value * whole) / max : 0);
const toTooltip = (measure: Measure) => `${shareOf(measure).toFixed(1)}%`;

class BasicInfoWindow extends GUIComponent {
    // Kept here for the handlers, which get a value and its maximum in packets of their own.
    base_exp = 0;
    base_exp_next = 1;
    job_exp = 0;
    job_exp_next = -1;
    weight = 0;
    weight_max = 1;

    /** Takes the place of showing and hiding the menu. */
    menuToggle: ((event?: Event) => void) | undefined;

    private readonly shownFigures: Figures = {
        ...{ name: '', job: '', blvl: 0, jlvl: 0, zeny: 0 },
        ...{ hp: NONE, sp: NONE, ap: NONE, bexp: NONE, jexp: NONE, weight: NONE },
    };
    private readonly figuresChanged = new Emitter<[figures: Readonly<Figures>, kind: FigureKind]>();
    /** Tells after every update. */
    readonly onFigures = this.figuresChanged.on;

    private readonly options: BasicInfoOptions;
    /** Its fold is the small mode. */
    readonly frame = new Frame(this, {
        defaults: () => ({
            ...{ x: 0, y: 0, reduce: this.options.reduceDefault ?? true, buttons: true },
            ...{ magnet_top: true, magnet_bottom: false, magnet_left: true, magnet_right: false },
        }),
        handle: 'body',
        onFold: () => this.drawMode(),
    });

    constructor(options: BasicInfoOptions) {
        super(options.name, styles);
        this.options = options;
    }

    get figures(): Readonly<Figures> {
        return this.shownFigures;
    }

    override render(): string {
        return renderBasicInfo(this.options);
    }

    override init(): void {
        const { topbarDblClick, buttonsEvent = 'mousedown' } = this.options;
        this._host?.setAttribute('data-folds-itself', '');
        if (topbarDblClick) this.query('.topbar').addEventListener('dblclick', () => this.toggleMode());
        this.query('.topbar .right').addEventListener('click', () => this.toggleMode());
        for (const toggle of this.queryAll('.toggle_btns')) {
            toggle.addEventListener(buttonsEvent, (event) => this.toggleButtons(event));
        }
        for (const entry of this.queryAll('.buttons > button')) {
            entry.addEventListener(buttonsEvent, () => this.openMenuTarget(entry.id));
        }
        bag.onArrival(() => this.setItemLight(true));
        spans.stay.onEnd(() => this.forget());
    }

    override onAppend(): void {
        this.drawMode();
    }

    override onRemove(): void {
        this.frame.record.buttons = !this.query('.buttons').hidden;
    }

    override onShortCut({ cmd }: ShortCutCommand): void {
        if (cmd === 'EXTEND') this.toggleMode();
    }

    toggleMode(): void {
        if (this.__loaded) this.frame.setFolded(!this.frame.isFolded);
    }

    toggleButtons(event?: Event): void {
        if (!this.__loaded) return;
        event?.stopImmediatePropagation();
        if (this.menuToggle) {
            this.menuToggle(event);
            return;
        }
        this.frame.record.buttons = Boolean(this.query('.buttons').hidden);
        this.drawMode();
    }

    /** The entries that the layout shows, in their order. */
    menuEntries(): { key: MenuKey; label: string }[] {
        const keys = this.options.menu.keys.filter((key) => MENU_ENTRIES[key].window);
        return keys.map((key) => ({ key, label: MENU_ENTRIES[key].label }));
    }

    /** Opens or closes the window of a menu entry; what that means is the window's own affair. */
    openMenuTarget(key: string): void {
        if (!Object.hasOwn(MENU_ENTRIES, key)) return;
        const entryKey = key === 'info' && this.options.infoOpensWinStats === false ? 'equip' : (key as MenuKey);
        const gate = GATES[entryKey];
        if (gate && !hasFeature(gate)) return;
        const name = MENU_ENTRIES[entryKey].window;
        const target: GUIComponent | undefined = name && WindowCatalogue.find(name);
        if (!target) return;
        if (entryKey === 'option') target.ui?.[isWindowShown(target) ? 'hide' : 'show']();
        else if ('toggle' in target && typeof target.toggle === 'function') target.toggle();
    }

    /** The mark on the inventory's entry that something new is in it. */
    setItemLight(isOn: boolean): void {
        if (!this.__loaded) return;
        for (const light of this.queryAll('.btn_overlay')) light.hidden = !isOn;
    }

    /** Shows one figure, once the window is built. The player's money follows what is shown. */
    update(kind: FigureKind, value: number | string = 0, max = 0): void {
        if (!this.__loaded || (kind === 'ap' && !this.options.hasApBar)) return;
        const figures = this.shownFigures;
        if (kind === 'name' || kind === 'job') {
            figures[kind] = kind === 'job' ? (JobNameTable[Number(value)] ?? '') : String(value);
            this.write(`${kind}_value`, figures[kind]);
        } else if (kind === 'blvl' || kind === 'jlvl' || kind === 'zeny') {
            figures[kind] = Number(value);
            if (kind === 'zeny') Session.zeny = figures.zeny;
            this.write(`${kind}_value`, kind === 'zeny' ? groupThousands(value) : value);
        } else {
            figures[kind] = { value: Number(value), max };
            if (kind === 'weight') this.drawWeight(figures.weight);
            else if (kind === 'bexp' || kind === 'jexp') this.drawExperience(kind, figures[kind]);
            else this.paintBar(kind, figures[kind]);
        }
        this.figuresChanged.emit(figures, kind);
    }

    private forget(): void {
        this.remove();
        this.setItemLight(false);
        Object.assign(this, NO_EXPERIENCE, NO_WEIGHT);
        for (const kind of ['blvl', 'jlvl', 'zeny', 'hp', 'sp', 'ap', 'bexp', 'jexp', 'weight'] as const)
            this.update(kind);
        for (const kind of ['bexp', 'jexp']) {
            this.query(`.${kind}`).title = '';
            this.write(`${kind}_value`, '');
        }
        this.update('name', '');
        this.update('job', NO_JOB);
    }

    private write(className: string, text: string | number): void {
        for (const element of this.queryAll(`.${className}`)) element.textContent = String(text);
    }

    private drawMode(): void {
        const { background, miniBackground, menu, hasViewToggle } = this.options;
        const { isFolded: isSmall, record } = this.frame;
        const root = this.query('.basic-info');
        root.classList.toggle('small', isSmall);
        root.classList.toggle('large', !isSmall);
        showPicture(root, (isSmall && miniBackground) || background);
        const isMenuShown = menu.toolbar ? record.buttons : !isSmall || (record.buttons && !miniBackground);
        this.query('.buttons').hidden = !isMenuShown;
        if (menu.toolbar) {
            this.query('.btn_open').hidden = isMenuShown;
            this.query('.btn_close').hidden = !isMenuShown;
        }
        if (hasViewToggle) showPicture(this.query('.view'), `basic_interface/view${record.buttons ? 'off' : 'on'}.bmp`);
    }

    private drawWeight(weight: Measure): void {
        this.write('weight_value', Math.trunc(weight.value / WEIGHT_UNIT));
        this.write('weight_total', Math.trunc(weight.max / WEIGHT_UNIT));
        const line = this.query('.weight');
        line.style.color = shareOf(weight) >= 50 ? 'red' : '';
        line.title = toTooltip(weight);
    }

    private drawExperience(kind: 'bexp' | 'jexp', experience: Measure): void {
        const bar = this.query(`.${kind}`);
        bar.hidden = experience.max === 0;
        if (bar.hidden) return;
        this.query(`.${kind} > div`).style.width = `${Math.min(100, Math.floor(shareOf(experience)))}%`;
        bar.title = toTooltip(experience);
        this.write(`${kind}_value`, `${Math.min(100, Math.floor(shareOf(experience, 1000)) / 10)}%`);
    }

    private paintBar(kind: GaugeKind, points: Measure): void {
        const percent = Math.floor(shareOf(points));
        this.write(`${kind}_value`, points.value);
        this.write(`${kind}_max_value`, points.max);
        this.write(`${kind}_perc`, `${percent}%`);
        const color = (kind === 'ap' ? percent === 100 : percent < LOW_PERCENT) ? 'red' : 'blue';
        const pieces = this.queryAll(`.${kind}_bar > div`);
        for (const [i, piece] of pieces.entries()) {
            showPicture(piece, percent > 0 ? getGaugePicture(color, GAUGE_PIECES[i]) : undefined);
        }
        const [, middle, right] = pieces;
        const width = Math.floor(Math.max(Math.min(percent, 100), 0) * (this.options.barScale ?? BAR_SCALE));
        middle.style.width = right.style.left = `${width}px`;
    }
}

/** Makes and registers one layout. */
export const createBasicInfoWindow = (options: BasicInfoOptions) =>
    UIManager.addComponent(new BasicInfoWindow(options));
