/*
 * Runs the basic information window: it fills the markup with the player's figures, switches
 * between large and small mode, and opens other windows from the menu. `init` connects the
 * controls, and `onAppend` draws everything once and then follows the changes to the character.
 * The frame's record holds the state of the menu, and `drawMode` derives from it and from the fold
 * what is visible. Code that changes either must therefore be followed by `drawMode`.
 */
import { spans } from '../../../core/state/spans';
import { groupThousands } from '../../../core/text/formatText';
import { JobNameTable } from '../../../db/tables/jobs/JobNameTable';
import { bag } from '../../../player/belongings/bag';
import { character, type Figures, type Measure } from '../../../player/status/character';
import { isHeavy, listMeans, type Means } from '../../../player/status/listMeans';
import { Frame } from '../../../ui/kit/Frame';
import { showPicture } from '../../../ui/kit/showPicture';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { UIManager } from '../../../ui/window/UIManager';
import type { ShortCutCommand } from '../../../ui/window/windowTypes';
import { WindowCatalogue } from '../../WindowCatalogue';
import styles from './BasicInfo.css?raw';
import { type BasicInfoOptions, GAUGE_PIECES, getGaugePicture, renderBasicInfo } from './basicInfoMarkup';
import { isEntryOffered, MENU_ENTRIES, type MenuKey } from './MENU_ENTRIES';

/**
 * HP and SP gauges turn red below this percentage; at exactly 25 they are still blue.
 */
const LOW_PERCENT = 25;
/**
 * Pixels for each percent, so a full gauge has a middle piece 127 pixels wide.
 */
const BAR_SCALE = 1.27;

/**
 * These are also the prefixes of the class names in the markup, such as `hp_bar` and `hp_perc`.
 */
type GaugeKind = 'hp' | 'sp' | 'ap';

/** The value is multiplied before it is divided, because 29 / 100 * 100 is less than 29 on a computer. */
const shareOf = ({ value, max }: Measure, whole = 100) => (max > 0 ? (value * whole) / max : 0);
/**
 * Rounds to one decimal: 2 of 3 gives "66.7%".
 */
const toTooltip = (measure: Measure) => `${shareOf(measure).toFixed(1)}%`;

/**
 * One class serves every layout; the differences come from the options alone.
 */
class BasicInfoWindow extends GUIComponent {
    /** If set, this is called in place of showing and hiding the menu. */
    menuToggle: ((event?: Event) => void) | undefined;

    private readonly options: BasicInfoOptions;
    /** Folding this frame puts the window into small mode. */
    readonly frame = new Frame(this, {
        // This is a function because field initializers run before the constructor assigns
        // `options`. Reading the options directly here would fail.
        defaults: () => ({
            ...{ x: 0, y: 0, reduce: this.options.reduceDefault ?? true, buttons: true },
            ...{ magnet_top: true, magnet_bottom: false, magnet_left: true, magnet_right: false },
        }),
        handle: 'body',
        // Folding changes the background and perhaps the menu, so both are worked out again.
        onFold: () => this.drawMode(),
    });

    constructor(options: BasicInfoOptions) {
        super(options.name, styles, { form: 'hud' });
        this.options = options;
    }

    get hasApBar(): boolean {
        return this.options.hasApBar ?? false;
    }

    override render(): string {
        return renderBasicInfo(this.options);
    }

    /**
     * Connects the controls and the lasting subscriptions. The layout's `buttonsEvent` applies to
     * the toggles and to the menu's entries, but the title button reacts to a click in every
     * layout.
     */
    override init(): void {
        const { topbarDblClick, buttonsEvent = 'mousedown' } = this.options;
        this._host?.setAttribute('data-folds-itself', '');
        if (topbarDblClick) this.query('.topbar').addEventListener('dblclick', () => this.toggleMode());
        this.query('.topbar .right').addEventListener('click', () => this.toggleMode());
        // These are the corner of the small view and the two toolbar buttons, as far as the layout
        // has them.
        for (const toggle of this.queryAll('.toggle_btns')) {
            toggle.addEventListener(buttonsEvent, (event) => this.toggleButtons(event));
        }
        for (const entry of this.queryAll('.buttons > button')) {
            entry.addEventListener(buttonsEvent, () => this.openMenuTarget(entry.id));
        }
        // In layouts without a mark this finds no element and changes nothing.
        bag.onArrival(() => this.setItemLight(true));
        spans.stay.onEnd(() => {
            this.hide();
            this.setItemLight(false);
            // At the highest level no experience is written here, so the text of the last character would stay.
            this.write('bexp_value', '');
        });
    }

    /**
     * Entries are checked each time the window is appended, because the markup contains all of the
     * layout's entries whether or not their feature is there. The full figures are drawn first,
     * since later changes bring only some of them.
     */
    override onAppend(): void {
        for (const entry of this.queryAll('.buttons > button')) entry.hidden = !isEntryOffered(entry.id as MenuKey);
        this.drawMode();
        this.draw(character.figures);
        this.whileShown.add(character.onChange((changes) => this.draw(changes)));
    }

    /**
     * Stores what was really visible, which can differ from the record: a large window without a
     * toolbar shows its menu even if the record says false.
     */
    override onRemove(): void {
        this.frame.record.buttons = !this.query('.buttons').hidden;
    }

    override onShortCut({ cmd }: ShortCutCommand): void {
        if (cmd === 'EXTEND') this.toggleMode();
    }

    toggleMode(): void {
        if (this.__loaded) this.frame.setFolded(!this.frame.isFolded);
    }

    /**
     * Switches the menu, or leaves the matter to `menuToggle` if that is set; the record then
     * stays as it is. The event is stopped first, so that neither later listeners on the button
     * nor its ancestors get it.
     */
    toggleButtons(event?: Event): void {
        if (!this.__loaded) return;
        event?.stopImmediatePropagation();
        if (this.menuToggle) {
            this.menuToggle(event);
            return;
        }
        // If the menu is hidden now, it is to be shown, so the current `hidden` is already the new
        // value.
        this.frame.record.buttons = Boolean(this.query('.buttons').hidden);
        this.drawMode();
    }

    /** The entries that the layout shows, in their order. */
    menuEntries(): { key: MenuKey; label: string }[] {
        const keys = this.options.menu.keys.filter(isEntryOffered);
        return keys.map((key) => ({ key, label: MENU_ENTRIES[key].label }));
    }

    /** Opens or closes the window of a menu entry. Each window decides itself how it does that. */
    openMenuTarget(key: string): void {
        // The key can be any string. `hasOwn` also turns away inherited names such as "toString",
        // which a plain lookup would find.
        if (!Object.hasOwn(MENU_ENTRIES, key)) return;
        // In a layout with `infoOpensWinStats: false`, "info" stands for the equipment. The swap
        // comes before the checks below, so they apply to the window that will really open.
        const entryKey = key === 'info' && this.options.infoOpensWinStats === false ? 'equip' : (key as MenuKey);
        const { window: name } = MENU_ENTRIES[entryKey];
        if (!name || !isEntryOffered(entryKey)) return;
        const target = WindowCatalogue.find(name);
        if (!target) {
            console.error(`The menu's entry "${entryKey}" opens the window "${name}", which no module has added.`);
            return;
        }
        // A window without a `toggle` method is left alone.
        if ('toggle' in target && typeof target.toggle === 'function') target.toggle();
    }

    /** Shows or hides the mark on the inventory's entry, which says that there is a new item. */
    setItemLight(isOn: boolean): void {
        // Items can arrive before the window has been loaded, when there is no mark to change yet.
        if (!this.__loaded) return;
        for (const light of this.queryAll('.btn_overlay')) light.hidden = !isOn;
    }

    /**
     * Draws only the figures that are in `changes`. Names, job and levels are compared with
     * undefined because 0 and an empty text are valid values; the measures are objects, so a plain
     * test is enough even when their value is 0.
     */
    private draw(changes: Partial<Figures>): void {
        const { name, job, blvl, jlvl, hp, sp, ap, bexp, jexp } = changes;
        if (name !== undefined) this.write('name_value', name);
        if (job !== undefined) this.write('job_value', JobNameTable[job] ?? '');
        if (blvl !== undefined) this.write('blvl_value', blvl);
        if (jlvl !== undefined) this.write('jlvl_value', jlvl);
        if (hp) this.paintBar('hp', hp);
        if (sp) this.paintBar('sp', sp);
        // Layouts without this gauge lack its pieces, and `paintBar` would fail on the missing
        // middle one.
        if (ap && this.hasApBar) this.paintBar('ap', ap);
        if (bexp) this.drawExperience('bexp', bexp);
        if (jexp) this.drawExperience('jexp', jexp);
        // The list is made from the complete figures, and `changes` only decides which of its
        // lines are drawn again.
        for (const means of listMeans(character.figures)) if (changes[means.key] !== undefined) this.drawMeans(means);
    }

    /**
     * Fills both views at once. A class that the layout lacks, such as `jexp_value`, is passed
     * over without an error.
     */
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
        // With a toolbar, the record alone decides. Without one, the large window always has its
        // menu, and the small one has it only if the record says so and there is no
        // `miniBackground`.
        const isMenuShown = menu.toolbar ? record.buttons : !isSmall || (record.buttons && !miniBackground);
        this.query('.buttons').hidden = !isMenuShown;
        if (menu.toolbar) {
            this.query('.btn_open').hidden = isMenuShown;
            this.query('.btn_close').hidden = !isMenuShown;
        }
        // The picture shows what a press would do: "off" while the record says that the menu is
        // open.
        if (hasViewToggle) showPicture(this.query('.view'), `basic_interface/view${record.buttons ? 'off' : 'on'}.bmp`);
    }

    /**
     * Means without a maximum are written with grouped thousands. The others lose their fraction,
     * turn red when `isHeavy` says so, and get the percentage as a tooltip. The empty colour gives
     * the line back to the stylesheet.
     */
    private drawMeans(means: Means): void {
        const { key, value, max } = means;
        if (max === undefined) {
            this.write(`${key}_value`, groupThousands(value));
            return;
        }
        this.write(`${key}_value`, Math.trunc(value));
        this.write(`${key}_total`, Math.trunc(max));
        const line = this.query(`.${key}`);
        line.style.color = isHeavy(means) ? 'red' : '';
        line.title = toTooltip({ value, max });
    }

    private drawExperience(kind: 'bexp' | 'jexp', experience: Measure): void {
        const bar = this.query(`.${kind}`);
        // A maximum of 0 means that there is nothing to gain, so the bar is hidden and its old
        // text is left as it was.
        bar.hidden = experience.max === 0;
        if (bar.hidden) return;
        this.query(`.${kind} > div`).style.width = `${Math.min(100, Math.floor(shareOf(experience)))}%`;
        bar.title = toTooltip(experience);
        // A share of 1000 cut to a whole number and divided by 10 keeps one decimal without
        // rounding up: 2 of 3 gives 666 and then "66.6%", while the bar is 66% wide.
        this.write(`${kind}_value`, `${Math.min(100, Math.floor(shareOf(experience, 1000)) / 10)}%`);
    }

    private paintBar(kind: GaugeKind, points: Measure): void {
        // Rounded down, so 1 of 500 counts as 0 percent and leaves the gauge without pictures,
        // though its text still shows the 1.
        const percent = Math.floor(shareOf(points));
        this.write(`${kind}_value`, points.value);
        this.write(`${kind}_max_value`, points.max);
        this.write(`${kind}_perc`, `${percent}%`);
        // AP is red at exactly 100 percent and blue otherwise, whereas HP and SP are red when they
        // are low.
        const color = (kind === 'ap' ? percent === 100 : percent < LOW_PERCENT) ? 'red' : 'blue';
        const pieces = this.queryAll(`.${kind}_bar > div`);
        for (const [i, piece] of pieces.entries()) {
            showPicture(piece, percent > 0 ? getGaugePicture(color, GAUGE_PIECES[i]) : undefined);
        }
        const [, middle, right] = pieces;
        // Limited to 0 to 100 percent before scaling. At 50 percent the default scale gives 63
        // pixels, and a scale of 0.77 gives 38.
        const width = Math.floor(Math.max(Math.min(percent, 100), 0) * (this.options.barScale ?? BAR_SCALE));
        // The right piece starts where the middle one ends, so both need the same number.
        middle.style.width = right.style.left = `${width}px`;
    }
}

/** Creates the basic information window in one of its layouts, and registers it. */
export const createBasicInfoWindow = (options: BasicInfoOptions) =>
    UIManager.addComponent(new BasicInfoWindow(options));
