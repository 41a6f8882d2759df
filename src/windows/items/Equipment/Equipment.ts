/*
 * Builds the equipment window in several layouts, each from a set of options, and exposes the one
 * chosen for the client's version. Worn items flow from `bag.worn` into the slot table, while
 * drops, clicks and tick boxes send requests and wait for the answer. Answers about titles and
 * settings go into `told` first and then into the controls, if these exist. Showing the window
 * starts the drawing of the preview and may attach the status window; hiding or removing it undoes
 * both. The panel with the second set of equipment is placed in the footer and follows the chosen
 * tab.
 */
import { Emitter } from '../../../core/Emitter';
import { spans } from '../../../core/state/spans';
import { DBState } from '../../../db/state/DBState';
import { GEAR_TYPES } from '../../../db/tables/items/ItemTypes';
import { getPlayer } from '../../../entities/getPlayer';
import { PACKET } from '../../../network/packets/PACKET';
import { sendRequest } from '../../../network/sendRequest';
import { bag } from '../../../player/belongings/bag';
import { itemRequests } from '../../../player/belongings/itemRequests';
import { Renderer } from '../../../renderer/frame/Renderer';
import { Frame } from '../../../ui/kit/Frame';
import { showPicture } from '../../../ui/kit/showPicture';
import { Tabs } from '../../../ui/kit/Tabs';
import { TickBox } from '../../../ui/kit/TickBox';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { UIManager } from '../../../ui/window/UIManager';
import { UIVersionSelector } from '../../../ui/window/UIVersionSelector';
import { WindowLinks } from '../../../ui/window/WindowLinks';
import { drawEntityStanding } from '../../kit/Figure';
import { LevelUpButton } from '../../kit/LevelUpButton';
import { attachTitleBrowser } from '../../quests/TitleBrowser/attachTitleBrowser';
import { WinStats } from '../../status/WinStats/WinStats';
import { toggleItemDetails } from '../ItemInfo/itemDetails';
import { DressedFigure, GROUND_POINT } from '../SlotTable/DressedFigure';
import { SlotTable } from '../SlotTable/SlotTable';
import slotStyles from '../SlotTable/SlotTable.css?raw';
import { SwitchEquip } from '../SwitchEquip/SwitchEquip';
import { DamageStylePage } from './DamageStylePage';
import styles from './Equipment.css?raw';
import { type EquipmentOptions, renderEquipment } from './equipmentMarkup';
import { equipmentPhoneLook, labelEquipment } from './equipmentPhoneLook';
import { fillTitleList } from './fillTitleList';
import { OptionButtons } from './OptionButtons';

const { CZ } = PACKET;
/**
 * These numbers are sent as the setting's id and are also the keys of `told.ticks` and `boxes`.
 */
const CONFIG = { SHOW_EQUIP: 0, HIDE_COSTUME: 5 } as const;

const isRenewed = () => UIVersionSelector.getEquipmentVersion() > 0;

/** One layout of the equipment window. It shows what the character wears, and only asks for changes. */
class EquipmentWindow extends GUIComponent {
    /**
     * The defaults are a function because field initialisers run before the constructor's body has
     * set `options`. They can therefore be worked out only after construction.
     */
    readonly frame: Frame<{ stats: boolean }> = new Frame(this, {
        defaults: () => ({ x: 480, y: 200, show: false, reduce: false, stats: this.options.statsDefault ?? true }),
        escape: true,
    });

    /**
     * Emits after each filling of the title list, so that listeners can work on the new rows.
     */
    private readonly titlesLoaded = new Emitter<[currentId: number]>();
    readonly onTitlesLoaded = this.titlesLoaded.on;

    private readonly options: EquipmentOptions;
    private readonly slots: SlotTable;
    private readonly figure = new DressedFigure();
    private readonly levelUp = new LevelUpButton('lvlup_base', 'left', () => this.showPoints());
    /**
     * The tick boxes by setting number, filled by `wireBox`, so that `tick` can find the box an
     * answer belongs to.
     */
    private readonly boxes = new Map<number, TickBox>();
    private canvases: HTMLCanvasElement[] = [];
    private optionButtons: OptionButtons | undefined;
    /**
     * The id of the page in view. A layout without tabs never changes it, so its preview is drawn
     * as for the general page.
     */
    private tabId = 'general';
    /** The worn title and the ticked boxes, as sent by the server. They may arrive before the window is built. */
    private readonly told = spans.stay.keep(() => ({ titleId: 0, ticks: new Map<number, boolean>() }));
    /** Whether the panel with the second set of equipment was open when a change of the tab hid it. */
    private isSwitchPutAway = false;

    constructor(options: EquipmentOptions) {
        super(options.name, slotStyles + styles, equipmentPhoneLook);
        // The options given come last, so a layout can turn `entityRender` off.
        this.options = { entityRender: true, ...options };
        this.slots = new SlotTable(this, {
            nameLength: 25,
            nameOptions: { showItemGrade: false, showItemSlots: false, showItemOptions: false },
            showsGrade: options.enchantGrade,
            findEntry: (index) => bag.worn.get(index),
            onDetails: (entry) => toggleItemDetails(entry, { from: this }),
            onUse: ({ index }) => itemRequests.unequip(index),
        });
    }

    override render(): string {
        return renderEquipment(this.options);
    }

    /**
     * Wires the controls of the built markup, then draws what is already worn, and from then on
     * follows the changes.
     */
    override init(): void {
        const root = this.query('.ui-window');
        this.slots.acceptDrops(root, GEAR_TYPES, (index, location) => itemRequests.equip(index, location));
        this.canvases = this.queryAll<HTMLCanvasElement>('canvas');
        this.optionButtons = new OptionButtons(this, () => this.onRemoveOption());
        if (this.options.damageSkin) new DamageStylePage(this);
        this.wireFooter();
        // The footer is removed only after `wireFooter` has looked up its controls. The box for
        // showing equipment stays in `boxes`, so later answers still find it.
        if (!isRenewed()) {
            this.query('.footer').remove();
            root.classList.add('equipmentV0');
        }
        // Without `entityRender` the markup has no tabs to wire.
        if (this.options.entityRender) this.wireTabs();
        // One listener on the list serves all rows, because `loadTitles` replaces the rows each
        // time. A click between rows finds no `.title-option` and does nothing.
        this.onClick('#title_list', ({ target }) => {
            const row = (target as Element).closest<HTMLElement>('.title-option');
            if (row) this.selectTitle(Number(row.dataset.title));
        });
        if (this.options.titles) attachTitleBrowser(this);
        // Draws the list again when the stay ends, so that the marked row follows what `told` then
        // holds.
        spans.stay.onEnd(() => this.loadTitles());
        this.onShown(() => this.start());
        this.onHidden(() => this.stop());
        this.loadTitles();
        // Items put on before the window was built caused no event here, so they are drawn from
        // the current entries.
        for (const entry of bag.worn.entries) this.slots.show(entry, entry.equipped ?? 0);
        // A change is one of three cases: everything is gone, an entry now lies on some locations,
        // or some locations have become empty.
        bag.worn.onChange((change) => {
            if (change.kind === 'cleared') this.slots.clearAll();
            else if (change.kind === 'worn') this.slots.show(change.entry, change.locations);
            else this.slots.clear(change.locations);
        });
    }

    override initOnPhone(): void {
        labelEquipment(this);
    }

    override onAppend(): void {
        if (this.options.switchEquip) {
            // If `init` has removed the footer, `queryAll` gives an empty list and the panel is
            // appended with undefined as its place.
            SwitchEquip.append(this.queryAll('.footer')[0]);
            // The first `showTab` ran during `init`, possibly before the panel was loaded, so the
            // panel learns the current tab here.
            SwitchEquip.showSwapTab(this.getCurrentTabId());
            SwitchEquip.hide();
        }
        // Appending doesn't attach the status window; that is left to `start`, so the button
        // begins in its detached state.
        this.showStatusButton(false);
    }

    override onRemove(): void {
        // This must come before `stop`, which detaches the status window and would make
        // `holdsStatus` false. A hidden window has already been through `stop`, so its record is
        // left as it is; otherwise the player's choice would be overwritten with false.
        if (this.isShown) this.frame.record.stats = this.holdsStatus;
        this.stop();
        this.levelUp.hide();
        // The panel with the second set of equipment lies inside this window, so it must be removed before this window
        // is.
        if (this.options.switchEquip) SwitchEquip.remove();
    }

    toggle(): void {
        this.frame.toggle();
    }

    onLevelUp(): void {
        // The button belongs to the renewed layouts; in the oldest one a new level shows nothing
        // here.
        if (isRenewed()) this.levelUp.show();
    }

    /** The sprite number of the item that is worn on one of these locations, or 0. */
    checkEquipLoc(locations: number): number {
        // The fallback turns three cases into 0: a layout without `entityRender`, no item on the
        // locations, and an item without a sprite number.
        return (this.options.entityRender && bag.worn.findOn(locations)?.wItemSpriteNumber) || 0;
    }

    getCurrentTabId(): string {
        return this.tabId;
    }

    onConfigUpdate(Config: number, Value: number): void {
        sendRequest(CZ.CONFIG, { Config, Value });
    }

    /** Gives up cart, falcon or mount. */
    onRemoveOption(): void {
        sendRequest(CZ.REQ_CARTOFF);
    }

    /** Asks to see what another player wears. */
    onCheckPlayerEquipment(AID: number): void {
        sendRequest(CZ.EQUIPWIN_MICROSCOPE, { AID });
    }

    /** Called when the name of an item's maker has arrived. */
    onUpdateOwnerName(): void {
        // It isn't known here which entry the name belongs to, so the names of all worn items are
        // refreshed.
        for (const entry of bag.worn.entries) this.slots.refreshName(entry);
    }

    setEquipConfig(isShown: number | boolean): void {
        this.tick(CONFIG.SHOW_EQUIP, Boolean(isShown));
    }

    /**
     * The setting says whether the costume is hidden, but the box says whether it is shown. Hence
     * the value is inverted: 1 clears the box and 0 ticks it.
     */
    setCostumeConfig(isHidden: number | boolean): void {
        this.tick(CONFIG.HIDE_COSTUME, !isHidden);
    }

    loadTitles(): void {
        // Layouts without titles have no `#title_list` in their markup, so the query below must
        // not be reached.
        if (!this.options.titles) return;
        fillTitleList(this.query('#title_list'), this.told.titleId);
        this.titlesLoaded.emit(this.told.titleId);
    }

    /**
     * Only asks. The marked row moves when `setTitle` is called with the accepted title.
     */
    selectTitle(titleId: number): void {
        sendRequest(CZ.REQ_CHANGE_TITLE, { title_id: titleId });
    }

    /** Called when the server has accepted a title. */
    setTitle(titleId: number): void {
        this.told.titleId = titleId;
        // Before the window is built there is no list to fill. The id is already stored, and
        // `init` fills the list from it.
        if (this.__loaded) this.loadTitles();
    }

    private get holdsStatus(): boolean {
        return WinStats.getUI()?.isEmbedded() ?? false;
    }

    /**
     * An arrow function in a field, so that `Renderer.render` and `Renderer.stop` receive the same
     * reference and `this` stays bound to the window.
     */
    private readonly drawPreview = (): void => {
        const player = getPlayer();
        // The player entity may be absent while the renderer keeps calling, in which case this
        // frame is skipped.
        if (!player) return;
        this.optionButtons?.update(player);
        // With tabs, the figure is dressed for the current tab and drawn on the canvases;
        // otherwise the first canvas shows the player standing as on the map.
        if (this.options.entityRender) this.figure.draw(this.canvases, player, this.tabId, this);
        else drawEntityStanding(player, this.canvases[0], GROUND_POINT.x, GROUND_POINT.y);
        SwitchEquip.drawFigure(player, this.tabId);
    };

    /** Called when the window has come into view. */
    private start(): void {
        // Stopping first keeps the preview from being registered twice when the window is shown
        // again without having been stopped.
        Renderer.stop(this.drawPreview);
        Renderer.render(this.drawPreview);
        // The button exists to lead the player here, so it has done its work once the window is in
        // view.
        this.levelUp.hide();
        // Restores the status window if the saved choice asks for it. A phone is left out because
        // the status window is separate there.
        if (isRenewed() && this.frame.record.stats && !WindowLinks.phoneLayer) this.holdStatus(true);
        this.focus();
    }

    private stop(): void {
        Renderer.stop(this.drawPreview);
        // Detaches the status window but leaves `record.stats` alone, so the next `start` attaches
        // it again.
        if (this.holdsStatus) this.holdStatus(false);
    }

    /** Shows where a new level's points are spent. On a phone, the status window isn't part of this one. */
    private showPoints(): void {
        if (WindowLinks.phoneLayer) WinStats.getUI()?.show();
        else this.show();
    }

    /** Attaches the status window below this one, or detaches it. */
    private holdStatus(isHeld: boolean): void {
        if (isHeld && this._host) WinStats.getUI()?.embed(this._host);
        else WinStats.getUI()?.unembed();
        this.showStatusButton(isHeld);
    }

    private showStatusButton(isHeld: boolean): void {
        // The picture names the action that a click would take: the `viewoff` picture while the
        // status window is attached, and `viewon` while it isn't.
        const picture = `basic_interface/view${isHeld ? 'off' : 'on'}.bmp`;
        for (const button of this.queryAll('.view_status')) showPicture(button, picture);
    }

    private tick(config: number, isChecked: boolean): void {
        // The value is stored even if the box doesn't exist yet, because `wireBox` reads it when
        // it builds the box.
        this.told.ticks.set(config, isChecked);
        const box = this.boxes.get(config);
        if (box) box.checked = isChecked;
    }

    /** Adds a click handler to a control, if this layout has it. */
    private onClick(selector: string, handle: (event: MouseEvent) => void): void {
        for (const control of this.queryAll(selector)) control.addEventListener('click', handle);
    }

    private wireFooter(): void {
        this.wireBox('.show_equip', CONFIG.SHOW_EQUIP, false);
        // Ticked at zero, because a value of 0 for this setting means that the costume isn't
        // hidden.
        if (this.options.costumeConfig) this.wireBox('.show_costume', CONFIG.HIDE_COSTUME, true);
        this.onClick('.switch_equip', () => {
            SwitchEquip.toggle();
            // The panel changes the space that the window takes up, so its position is checked
            // after the toggle.
            this._fixPositionOverflow();
        });
        this.onClick('.remove_equip', () => {
            // Sends one request for each worn entry. The slots empty as the bag reports the
            // changes.
            for (const { index } of bag.worn.entries) itemRequests.unequip(index);
        });
        this.onClick('.view_status, .view_status + span', () => {
            // On a phone, the status window fills the screen, so it can't hang below this one.
            if (WindowLinks.phoneLayer) {
                WinStats.getUI()?.toggle();
                return;
            }
            // The new choice is the opposite of what is really attached, not of the saved value,
            // which may differ after the status window was detached elsewhere.
            this.frame.record.stats = !this.holdsStatus;
            this.holdStatus(this.frame.record.stats);
        });
    }

    /** Connects a tick box to a setting. A click asks the server, and the box changes only with the answer. */
    private wireBox(selector: string, config: number, isTickedAtZero: boolean): void {
        const box: TickBox = new TickBox(this.query(selector), {
            checked: this.told.ticks.get(config) ?? isTickedAtZero,
            label: this.query(`${selector} + span`),
            onChange: (isWanted) => {
                // The box has already changed when this is called, so it is set back until the
                // server's answer arrives through `tick`.
                box.checked = !isWanted;
                // Translates the tick into the setting's value. For the costume box, which is
                // ticked at zero, ticking sends 0 and clearing sends 1; for the equipment box,
                // ticking sends 1 and clearing 0.
                this.onConfigUpdate(config, Number(isWanted !== isTickedAtZero));
            },
        });
        this.boxes.set(config, box);
        // At the end of the stay, the box returns to the state that stands for a setting of 0.
        spans.stay.onEnd(() => {
            box.checked = isTickedAtZero;
        });
    }

    private wireTabs(): void {
        const links = this.queryAll<HTMLAnchorElement>('#tabs a');
        // The link's hash names the page: `#costume` becomes `costume`, which must equal the id of
        // a `.content` element.
        new Tabs(links, { onSelect: (tab) => this.showTab(links[tab].hash.slice(1)) });
        // The tabs are links, which must neither navigate nor take the keyboard.
        for (const type of ['click', 'mousedown']) {
            this.query('#tabs').addEventListener(type, (event) => event.preventDefault());
        }
        // Applies the starting tab at once, so that one page is visible and the footer's controls
        // fit it.
        this.showTab(this.tabId);
    }

    /**
     * Shows one page and the footer controls that belong to it, then brings the panel with the
     * second set into line.
     */
    private showTab(tabId: string): void {
        const { switchEquip, costumeConfig } = this.options;
        const setShown = (selector: string, isShown: boolean) => {
            for (const element of this.queryAll(selector)) element.hidden = !isShown;
        };
        this.tabId = tabId;
        for (const page of this.queryAll('.content')) page.classList.toggle('hide', page.id !== tabId);
        if (costumeConfig) {
            setShown('.show_equip, .show_equip + span', tabId === 'general');
            setShown('.show_costume, .show_costume + span', tabId === 'costume');
        }
        if (!switchEquip) return;
        // With the costume setting, the switch button appears on the general tab alone. Without
        // it, the button also stays on the costume tab and goes only on the title tab.
        const canSwitch = costumeConfig ? tabId === 'general' : tabId !== 'title';
        setShown('.switch_equip', canSwitch);
        // `init` calls this before `onAppend` has placed the panel, so the panel may not be loaded
        // yet.
        if (!SwitchEquip.__loaded) return;
        SwitchEquip.showSwapTab(tabId);
        const isWanted = this.isSwitchPutAway || SwitchEquip.isShown;
        // Remembers an open panel while its tab is away. Going from general to title with the
        // panel open sets this to true and hides it; going back finds it wanted, clears the flag
        // and shows it again.
        this.isSwitchPutAway = isWanted && !canSwitch;
        if (isWanted && canSwitch) SwitchEquip.show();
        else SwitchEquip.hide();
    }
}

const EquipmentWindowFactory = (options: EquipmentOptions) => UIManager.addComponent(new EquipmentWindow(options));

/**
 * The options shared by the two latest layouts; the last one adds the costume setting and the
 * damage page.
 */
const V3 = { enchantGrade: true, switchEquip: true, titles: true };

/** The window with the equipment of the player's character. */
export const Equipment = UIVersionSelector.getUIController('Equipment', {
    default: EquipmentWindowFactory({ name: 'EquipmentV0', entityRender: false, statsDefault: false }),
    common: {
        20_101_124: EquipmentWindowFactory({ name: 'EquipmentV1' }),
        20_150_225: EquipmentWindowFactory({ name: 'EquipmentV2' }),
        20_170_208: EquipmentWindowFactory({ ...V3, name: 'EquipmentV3' }),
        20_220_831: EquipmentWindowFactory({ ...V3, name: 'EquipmentV4', costumeConfig: true, damageSkin: true }),
    },
    re: {},
    prere: {},
});

// The handler is set once a layout is chosen, so that names of makers are refreshed in the layout
// in use and not in the others.
Equipment.onLayoutChosen((layout) => {
    DBState.UpdateOwnerName.Equipment = () => layout.onUpdateOwnerName();
});
