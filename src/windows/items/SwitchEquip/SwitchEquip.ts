import { after } from '../../../core/after';
import { hasFeature } from '../../../core/state/features';
import type { ItemEntry } from '../../../db/lookups/items/ItemEntry';
import { ItemTypes } from '../../../db/tables/items/ItemTypes';
import type { Entity } from '../../../entities/Entity';
import { PACKET } from '../../../network/packets/PACKET';
import { sendRequest } from '../../../network/sendRequest';
import { bag } from '../../../player/belongings/bag';
import { WhenDrawn } from '../../../ui/elements/WhenDrawn';
import { Frame } from '../../../ui/kit/Frame';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { UIManager } from '../../../ui/window/UIManager';
import { toggleItemDetails } from '../ItemInfo/itemDetails';
import { DressedFigure } from '../SlotTable/DressedFigure';
import { SlotTable } from '../SlotTable/SlotTable';
import slotStyles from '../SlotTable/SlotTable.css?raw';
import { renderSlotPage, type SlotPage } from '../SlotTable/slotPages';
import styles from './SwitchEquip.css?raw';
import phoneStyles from './SwitchEquip.phone.css?raw';

const { CZ } = PACKET;
const PREFIX = 'swap_';
const REST_MS = 10_000;
const BUTTON = 'swap_equipment/btn_change2';

const findRegistered = (locations: number) => bag.secondSet.entries.find(({ location = 0 }) => location & locations);

const renderPage = (page: SlotPage, picture: string) =>
    renderSlotPage(page, { id: `swap${page}`, prefix: PREFIX, background: `swap_equipment/${picture}.bmp` });

class SwitchEquipWindow extends GUIComponent {
    override staysInPage = true;
    readonly frame = new Frame(this, { handle: false });
    /** The panel lies inside the equipment window, and comes to the front with that window. */
    override needFocus = false;
    /** The shown entries, by inventory index. */
    readonly _list = new Map<number, ItemEntry>();

    private readonly slots = new SlotTable(this, {
        prefix: PREFIX,
        firstCellOnly: true,
        nameLength: 19,
        findEntry: (index) => this._list.get(index),
        onDetails: (entry) => toggleItemDetails(entry, { from: this }),
        onUse: ({ index }) => this.onRemoveSwitchEquip(index),
    });
    private readonly figure = new DressedFigure();
    private canvases: HTMLCanvasElement[] = [];
    private isOutdated = false;

    override render(): string {
        return `
            <div id="SwitchEquip" class="ui-window">
                <div class="title" data-text="2986">Second set</div>
                <div class="overlay switchoverlay"></div>
                ${renderPage('general', 'equipwin_bg2_change')}
                ${renderPage('costume', 'equipwin_special_change')}
                <div class="actions">
                    <button id="swap-button" class="swap-button" data-text="3111"
                        data-background="${BUTTON}_normal.bmp" data-hover="${BUTTON}_over.bmp"
                        data-down="${BUTTON}_press.bmp" data-active="${BUTTON}_disable.bmp">Change</button>
                    <ui-button class="cancel" picture="btn_cancel" data-close>Cancel</ui-button>
                </div>
            </div>`;
    }

    override init(): void {
        this.ui?.css({ position: 'relative', zIndex: '100' });
        this.canvases = this.queryAll<HTMLCanvasElement>('canvas');
        this.query('#swap-button').addEventListener('click', () => this.RequestSwitch());
        this.slots.acceptDrops(this.query('.ui-window'), [ItemTypes.WEAPON, ItemTypes.ARMOR], (index, location) =>
            this.onAddSwitchEquip(index, location),
        );
        for (const onChange of [bag.secondSet.onChange, bag.worn.onChange]) onChange(() => this.drawWhenSeen());
        this.drawWhenSeen();
    }

    toggle(): void {
        this.frame.toggle();
    }

    onAddSwitchEquip(index: number, wearLocation: number): void {
        sendRequest(CZ.REQ_WEAR_SWITCHEQUIP_ADD, { index, wearLocation });
    }

    onRemoveSwitchEquip(index: number): void {
        sendRequest(CZ.REQ_WEAR_SWITCHEQUIP_REMOVE, { index });
    }

    /** Shows the slots that belong to a tab of the equipment window. */
    showSwapTab(tabId: string): void {
        for (const page of this.queryAll('.slots')) page.classList.toggle('hide', page.id !== `swap${tabId}`);
    }

    /** Asks the server to exchange the two sets. The button is then disabled for a while, whatever the answer. */
    RequestSwitch(): void {
        const button = this.query<HTMLButtonElement>('#swap-button');
        if (button.disabled) return;
        const setResting = (isResting: boolean) => {
            button.disabled = isResting;
            button.classList.toggle('active', isResting);
        };
        sendRequest(CZ.REQ_FULLSWITCH);
        setResting(true);
        after(REST_MS, () => setResting(false));
    }

    /** The sprite number of the item that the second set has for one of these locations, or 0. */
    checkEquipLoc(locations: number): number {
        return findRegistered(locations)?.wItemSpriteNumber ?? 0;
    }

    /** Draws the figure. The equipment window calls this in every frame in which it draws its own figure. */
    drawFigure(player: Entity, tabId: string): void {
        if (this.isShown) this.figure.draw(this.canvases, player, tabId, this);
    }

    /** Draws the panel once it is shown. A map server sends every worn item again, mostly while the panel is closed. */
    private drawWhenSeen(): void {
        if (this.isOutdated) return;
        this.isOutdated = true;
        WhenDrawn(this.query('.ui-window'), () => {
            this.isOutdated = false;
            this.draw();
        });
    }

    /** Draws the second set. On some client dates, a slot without an item of this set shows the worn item in grey. */
    private draw(): void {
        const show = (entry: ItemEntry, locations: number, isGrey: boolean) => {
            this._list.set(entry.index, entry);
            this.slots.show(entry, locations, isGrey);
        };
        this._list.clear();
        this.slots.clearAll();
        if (hasFeature('equipmentSwitchMirror')) {
            for (const entry of bag.worn.entries) {
                const { equipped = 0 } = entry;
                if (!findRegistered(equipped)) show(entry, equipped, true);
            }
        }
        for (const entry of bag.secondSet.entries) show(entry, entry.location ?? 0, false);
    }
}

/** The panel of the equipment window on which the player prepares a second set. */
export const SwitchEquip = UIManager.addComponent(
    new SwitchEquipWindow('SwitchEquip', slotStyles + styles, { sheet: phoneStyles, form: 'own' }),
);
