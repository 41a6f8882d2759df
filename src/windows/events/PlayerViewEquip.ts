/*
 * Shows the gear and the figure of another player, in one of three layouts that the version
 * selector chooses from. Items go into a map and into the slot table, while the look is kept apart
 * as the wearer; the renderer's callback draws the figure from the wearer for as long as the
 * window is in the page. Removing the window empties the items and the title but keeps the wearer,
 * which is dropped at the end of the stay.
 */
import { spans } from '../../core/state/spans';
import { fillPlaceholders } from '../../core/text/formatText';
import type { ItemEntry } from '../../db/lookups/items/ItemEntry';
import { getMessage } from '../../db/lookups/messages';
import { DBState } from '../../db/state/DBState';
import { Renderer } from '../../renderer/frame/Renderer';
import { Frame } from '../../ui/kit/Frame';
import { Tabs } from '../../ui/kit/Tabs';
import { GUIComponent } from '../../ui/window/GUIComponent';
import { UIManager } from '../../ui/window/UIManager';
import { UIVersionSelector } from '../../ui/window/UIVersionSelector';
import { toggleItemDetails } from '../items/ItemInfo/itemDetails';
import { DressedFigure, type Wearer } from '../items/SlotTable/DressedFigure';
import { SlotTable } from '../items/SlotTable/SlotTable';
import slotStyles from '../items/SlotTable/SlotTable.css?raw';
import { renderSlotPage } from '../items/SlotTable/slotPages';

const TITLE_MESSAGE = 1361;
/**
 * The order must match that of the tabs and of the canvases, since `drawPreview` uses one index
 * for all three.
 */
const PAGES = ['general', 'costume'] as const;
/** Values of the first card slot that mean that a player has made or named the item. */
const OWNER_MARKS: readonly unknown[] = [0xff, 0xfe, 0xff_00];
const STYLES = ':host { width: 280px; } .ui-tabs > button { min-width: 70px; }';
const TABS = `<div class="ui-tabs">
    <button data-text="3158">General</button><button data-text="3159">Costume</button></div>`;

interface LayoutOptions {
    readonly name: string;
    readonly hasTabs: boolean;
    /** The left and right slot of each row, where they differ from those of the player's own window. */
    readonly costumeRows?: readonly (readonly [string, string])[];
    readonly costumeTableBg?: string;
}

class PlayerViewEquipWindow extends GUIComponent {
    override staysInPage = false;
    readonly frame = new Frame(this, {
        defaults: { x: 480, y: 200, show: true, reduce: false },
        escape: true,
    });

    private readonly options: LayoutOptions;
    /**
     * The entries by their item index. A second item with the same index replaces the first.
     */
    private readonly items = new Map<number, ItemEntry>();
    private readonly figure = new DressedFigure();
    private readonly slots = new SlotTable(this, {
        nameLength: 19,
        findEntry: (index) => this.items.get(index),
        onDetails: (entry) => toggleItemDetails(entry, { from: this }),
    });
    /**
     * Undefined until `setChar2Render` has received a packet. Until then no figure is drawn.
     */
    private wearer: Wearer | undefined;
    private tabs: Tabs | undefined;
    /** The canvases by page. Each page has one. */
    private canvases: HTMLCanvasElement[][] = [];

    constructor(options: LayoutOptions) {
        // The window's own rules come last, so they win over shared rules of equal weight.
        super(options.name, slotStyles + STYLES);
        this.options = options;
    }

    override render(): string {
        // The pairs of `costumeRows` are flattened to one list, row by row: the first four cells
        // are then the top, mid and bottom head slots and `shadow_garment`. Without rows, `cells`
        // is undefined.
        const { hasTabs, costumeRows, costumeTableBg: background = '' } = this.options;
        return `<div class="ui-window"><ui-titlebar buttons="base mini close"></ui-titlebar><div class="panel">
            ${hasTabs ? TABS : ''}
            ${renderSlotPage('general', { id: 'vieweqgeneral', background: 'basic_interface/equipwin_bg.bmp' })}
            ${hasTabs ? renderSlotPage('costume', { id: 'vieweqcostume', background, cells: costumeRows?.flat() }) : ''}
        </div></div>`;
    }

    override init(): void {
        // The figure is drawn on a list of canvases, so each canvas gets a list of its own. The
        // outer index is the page.
        this.canvases = this.queryAll<HTMLCanvasElement>('canvas').map((canvas) => [canvas]);
        if (this.options.hasTabs)
            this.tabs = new Tabs(this.queryAll('.ui-tabs button'), { panes: this.queryAll('.slots') });
        spans.stay.onEnd(() => {
            this.hide();
            this.wearer = undefined;
        });
    }

    override onAppend(): void {
        Renderer.render(this.drawPreview);
    }

    override onRemove(): void {
        Renderer.stop(this.drawPreview);
        // The next player's window then opens on the first page again.
        if (this.tabs) this.tabs.selected = 0;
        this.setEquipmentData([]);
        this.query('.titlebar .text').textContent = '';
    }

    setTitleBar(name: string): void {
        this.query('.titlebar .text').textContent = fillPlaceholders(getMessage(TITLE_MESSAGE), name);
    }

    setEquipmentData(items: readonly ItemEntry[]): void {
        this.items.clear();
        this.slots.clearAll();
        for (const item of items) this.equip(item);
    }

    /**
     * `WearState` goes before `location`, and a 0 in it counts as a value: with a `WearState` of 0
     * and a `location` of 2 the result is 0. The caller's item is changed, as `equipped` is
     * written to it for `checkEquipLoc`.
     */
    equip(item: ItemEntry, location = item.WearState ?? item.location ?? 0): void {
        item.equipped = location;
        this.items.set(item.index, item);
        this.slots.show(item, location);
    }

    setChar2Render(packet?: Omit<Wearer, 'GID'> & { readonly characterName: string }): void {
        if (!packet) return;
        const { characterName, job, sex, head, headpalette, bodypalette } = packet;
        // The packet type has no `GID`, so the character's name takes its place as the wearer's
        // identity. A call without a packet keeps the former wearer.
        this.wearer = { GID: characterName, job, sex, head, headpalette, bodypalette };
    }

    /** The sprite number of the item that is worn on one of these locations, or 0. */
    checkEquipLoc(locations: number): number {
        // Locations are bits, and one shared bit is enough: an item on 5 (4 + 1) matches a query
        // for 4. When several items match, the one that entered the map first is taken.
        for (const item of this.items.values())
            if ((item.equipped ?? 0) & locations) return item.wItemSpriteNumber ?? 0;
        return 0;
    }

    /** Called when the name of an item's maker has arrived. */
    onUpdateOwnerName(): void {
        for (const item of this.items.values()) {
            // An item without card slots yields undefined here, which is not among the marks, so
            // it is passed over.
            if (OWNER_MARKS.includes(item.slot?.card1)) this.slots.refreshName(item, true);
        }
    }

    /**
     * This is a field and not a method, so that `Renderer.render` and `Renderer.stop` receive the
     * same function. A layout without tabs uses page 0, and a folded window draws nothing.
     */
    private readonly drawPreview = (): void => {
        const page = this.tabs?.selected ?? 0;
        if (this.wearer && !this.frame.isFolded) this.figure.draw(this.canvases[page], this.wearer, PAGES[page], this);
    };
}

/**
 * Every layout is created and registered when the module loads, before one of them is chosen.
 */
const createPlayerViewEquipWindow = (options: LayoutOptions) =>
    UIManager.addComponent(new PlayerViewEquipWindow(options));

/** The window with another player's equipment. */
export const PlayerViewEquip = UIVersionSelector.getUIController('PlayerViewEquip', {
    default: createPlayerViewEquipWindow({ name: 'PlayerViewEquipV0', hasTabs: false }),
    common: {
        20_101_124: createPlayerViewEquipWindow({
            name: 'PlayerViewEquipV1',
            hasTabs: true,
            costumeRows: [
                ['costume_head_top', 'costume_head_mid'],
                ['costume_head_bottom', 'shadow_garment'],
                ['shadow_floor', 'unknown1'],
                ['unknown2', 'unknown3'],
                ['unknown4', 'unknown5'],
            ],
            costumeTableBg: 'basic_interface/equipwin_costume.bmp',
        }),
        20_150_225: createPlayerViewEquipWindow({
            name: 'PlayerViewEquipV2',
            hasTabs: true,
            costumeTableBg: 'basic_interface/equipwin_special.bmp',
        }),
    },
    re: {},
    prere: {},
});

// The handler has to call the layout in use, so it is set when the choice is made. A later choice
// would replace it under the same key.
PlayerViewEquip.onLayoutChosen((layout) => {
    DBState.UpdateOwnerName.PlayerViewEquip = () => layout.onUpdateOwnerName();
});
