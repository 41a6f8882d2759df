import { clock } from '../../../core/clock';
import { bag } from '../../../player/belongings/bag';
import { cooldowns } from '../../../player/skills/cooldowns';
import { describeHotkey, type HotkeyLook } from '../../../player/skills/describeHotkey';
import { getSlotKeyLabel, type Hotkey, holds, ROW_COUNT, SLOTS_PER_ROW } from '../../../player/skills/Hotkey';
import { onHotkeysLoaded } from '../../../player/skills/hotkeySync';
import { hotkeys } from '../../../player/skills/hotkeys';
import { findSkill, findSkillBook } from '../../../player/skills/skillBooks';
import { attachDragSource } from '../../../ui/drag/attachDragSource';
import { attachDropTarget } from '../../../ui/drag/attachDropTarget';
import type { DragPayload } from '../../../ui/drag/DragPayload';
import { attachResizeHandle } from '../../../ui/kit/attachResizeHandle';
import { clampTo } from '../../../ui/kit/clampTo';
import { Frame } from '../../../ui/kit/Frame';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { UIManager } from '../../../ui/window/UIManager';
import type { ShortCutCommand } from '../../../ui/window/windowTypes';
import { Inventory } from '../../items/Inventory/Inventory';
import { toggleItemDetails } from '../../items/ItemInfo/itemDetails';
import { SkillDescription } from '../SkillDescription/SkillDescription';
import { SkillTargetSelection } from '../SkillTargetSelection/SkillTargetSelection';
import styles from './ShortCut.css?raw';
import { SlotView } from './SlotView';

const ROW_PX = 34;
const TOOLTIP_GAP_PX = 2;
const TOOLTIP_MARGIN_PX = 10;
const MAGNETS = { magnet_top: true, magnet_bottom: false, magnet_left: false, magnet_right: false };

function renderRow(_: unknown, row: number): string {
    const slot = (_: unknown, at: number) => `<div class="container" data-index="${row * SLOTS_PER_ROW + at}"></div>`;
    const slots = Array.from({ length: SLOTS_PER_ROW }, slot).join('');
    return `<div class="row">${slots}<div class="index">${row + 1}</div></div>`;
}

const getSlotIndex = (element: EventTarget | null): number =>
    Number((element as Element).closest<HTMLElement>('.container')?.dataset.index);

/** The look of a slot. If its skill is lost or not known yet, the slot looks empty. */
function findLook(index: number): HotkeyLook | undefined {
    const hotkey = hotkeys.find(index);
    return hotkey && (!hotkey.isSkill || findSkill(hotkey.ID)?.level) ? describeHotkey(hotkey) : undefined;
}

/** The hotkey bar. */
class ShortCutWindow extends GUIComponent {
    readonly frame = new Frame(this, {
        defaults: { x: 480, y: 0, size: 1, ...MAGNETS },
        handle: 'body',
        close: () => this.setSize(0),
    });
    private views: readonly SlotView[] = [];
    private sweepFrame = 0;
    private hoveredIndex = Number.NaN;

    override render(): string {
        return `<div id="ShortCut" data-background="basic_interface/shortitem_bg.bmp">
            ${Array.from({ length: ROW_COUNT }, renderRow).join('')}
            <ui-button class="close ui-titlebutton" bg="basic_interface/sys_close_off.bmp"
                hover="basic_interface/sys_close_on.bmp" data-close></ui-button>
            <ui-grip></ui-grip>
            <div class="shortcut-tooltip ui-label"></div>
        </div>`;
    }

    override init(): void {
        const slots = this.queryAll('.container');
        this.views = slots.map((slot) => new SlotView(slot));
        for (const [index, slot] of slots.entries()) this.wireSlot(slot, index);
        attachDragSource(this.query('#ShortCut'), {
            itemSelector: '.icon',
            iconSelector: '.img',
            getPayload: (icon) => {
                const data = hotkeys.find(getSlotIndex(icon));
                return data && { type: data.isSkill ? 'skill' : 'item', from: 'ShortCut', data };
            },
        });
        attachResizeHandle(this, '.extend', {
            rows: { step: ROW_PX, min: 1, max: ROW_COUNT },
            getSize: () => ({ rows: this.frame.record.size }),
            apply: ({ rows }) => hotkeys.rowCount > 0 && this.setSize(Math.min(rows, hotkeys.rowCount)),
        });
        hotkeys.onChange((change) => {
            if (change.kind === 'slot') this.draw((_, index) => index === change.index);
            else if (change.kind === 'content') this.draw((hotkey) => holds(hotkey, change.isSkill, change.id));
            else this.draw(() => true);
        });
        cooldowns.onChange(this.sweep);
        onHotkeysLoaded(() => this.updateAllTooltips());
        this.draw(() => true);
    }

    override onAppend(): void {
        this.showRows();
        this.sweep();
    }

    override onRemove(): void {
        this.showTooltip(Number.NaN);
        cancelAnimationFrame(this.sweepFrame);
    }

    override onShortCut({ cmd }: ShortCutCommand): void {
        const [, index] = /^EXECUTE(\d+)$/.exec(cmd) ?? [];
        if (index) this.executeSlot(Number(index));
        else if (cmd === 'EXTEND') this.setSize((this.frame.record.size + 1) % (hotkeys.rowCount + 1));
    }

    /** The bar is there for the whole game, so no key closes it. */
    override pressClose(): boolean {
        return false;
    }

    /** Updates the tooltip on the screen. All others are written when they are shown. */
    updateAllTooltips(): void {
        if (this.__loaded) this.showTooltip(this.hoveredIndex);
    }

    /** Draws the slots that the filter accepts. */
    private draw(isChanged: (hotkey: Hotkey | undefined, index: number) => boolean): void {
        for (const [index, view] of this.views.entries()) {
            if (isChanged(hotkeys.list[index], index)) view.show(findLook(index));
        }
        this.sweep();
    }

    private wireSlot(slot: HTMLElement, index: number): void {
        // Other pages and programs can also drop data on a slot, so the numbers in it are checked.
        const take = (isSkill: boolean | number, id = 0, count = 0) => {
            if (id > 0 && [id, count].every(Number.isInteger)) hotkeys.assign(index, isSkill, id, count);
        };
        const takeSkill = ({ data }: DragPayload) => take(true, data?.SKID, data?.selectedLevel || data?.level);
        attachDropTarget(slot, {
            SkillList: takeSkill,
            SkillListMH: takeSkill,
            Guild: takeSkill,
            Inventory: ({ data }) => take(false, data?.ITID),
            ShortCut: ({ data }) => take(Boolean(data?.isSkill), data?.ID, data?.count),
        });
        const onIcon = (type: string, action: (event: MouseEvent, icon: Element) => void) =>
            slot.addEventListener(type, (event) => {
                const icon = (event.target as Element).closest('.icon');
                if (icon) action(event as MouseEvent, icon);
            });
        onIcon('dblclick', () => this.executeSlot(index));
        onIcon('contextmenu', (event) => {
            event.preventDefault();
            event.stopPropagation();
            this.describeSlot(index, event);
        });
        // The icon is hidden only now, because the browser copies the dragged picture after the "dragstart" event.
        onIcon('drag', (_, icon) => icon.classList.add('hide'));
        onIcon('dragend', (_, icon) => icon.classList.remove('hide'));
        slot.addEventListener('pointerenter', () => this.showTooltip(index));
        slot.addEventListener('pointerleave', () => this.showTooltip(Number.NaN));
    }

    private executeSlot(index: number): void {
        SkillTargetSelection.hide();
        const hotkey = hotkeys.find(index);
        const item = hotkey && !hotkey.isSkill && bag.carried.findById(hotkey.ID);
        if (item) Inventory.useItem(item);
        else if (hotkey?.isSkill) findSkillBook(hotkey.ID).useSkillID(hotkey.ID, hotkey.count);
    }

    private describeSlot(index: number, event: MouseEvent): void {
        const hotkey = hotkeys.find(index);
        const item = hotkey && !hotkey.isSkill && bag.carried.findById(hotkey.ID);
        if (item) toggleItemDetails(item);
        else if (hotkey?.isSkill) SkillDescription.toggleSkill(hotkey.ID, event);
    }

    /** Shows the tooltip of a slot, or hides it if the index has no slot. */
    private showTooltip(index: number): void {
        this.hoveredIndex = index;
        const tooltip = this.query('.shortcut-tooltip');
        const key = getSlotKeyLabel(index);
        const name = this.views[index]?.look?.getName();
        tooltip.textContent = name && key ? `[ ${key} ] ${name}` : (name ?? key);
        if (!tooltip.classList.toggle('show', tooltip.textContent !== '')) return;
        const { width, height } = tooltip.getBoundingClientRect();
        const bar = this.query('#ShortCut').getBoundingClientRect();
        const fitsBelow = window.innerHeight - bar.bottom >= height + TOOLTIP_MARGIN_PX;
        tooltip.style.left = `${bar.left + (bar.width - width) / 2}px`;
        tooltip.style.top = `${fitsBelow ? bar.bottom + TOOLTIP_GAP_PX : bar.top - height - TOOLTIP_GAP_PX}px`;
    }

    private setSize(rows: number): void {
        this.frame.record.size = rows;
        this.showRows();
        this._fixPositionOverflow();
        this.frame.save();
    }

    private showRows(): void {
        const { record } = this.frame;
        record.size = clampTo(Math.trunc(record.size), { min: 0, max: ROW_COUNT });
        this.ui?.css({ height: record.size * ROW_PX });
    }

    /** Draws all cooldowns. While one is running, this is repeated in every frame. */
    private readonly sweep = (): void => {
        cancelAnimationFrame(this.sweepFrame);
        let isRunning = false;
        const now = clock.now();
        for (let index = 0; index < this.views.length; index++) {
            const hotkey = hotkeys.list[index];
            const cooldown = hotkey?.isSkill ? cooldowns.find(hotkey.ID) : undefined;
            const remainingMs = cooldown ? cooldown.endMs - now : 0;
            if (remainingMs > 0) isRunning = true;
            this.views[index].showSweep(remainingMs, cooldown?.totalMs);
        }
        if (isRunning && this.isShown) this.sweepFrame = requestAnimationFrame(this.sweep);
    };
}

export const ShortCut = UIManager.addComponent(new ShortCutWindow('ShortCut', styles, { form: 'hud' }));
