import { Emitter } from '../../../core/Emitter';
import { spans } from '../../../core/state/spans';
import { countOf, type ItemEntry } from '../../../db/lookups/items/ItemEntry';
import { bag } from '../../../player/belongings/bag';
import type { ItemListChange } from '../../../player/belongings/ItemList';
import { Renderer } from '../../../renderer/frame/Renderer';
import { attachDragSource } from '../../../ui/drag/attachDragSource';
import { attachDropTarget } from '../../../ui/drag/attachDropTarget';
import type { DragPayload } from '../../../ui/drag/DragPayload';
import { attachResizeHandle } from '../../../ui/kit/attachResizeHandle';
import { clampTo } from '../../../ui/kit/clampTo';
import { Frame } from '../../../ui/kit/Frame';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { UIManager } from '../../../ui/window/UIManager';
import type { ShortCutCommand } from '../../../ui/window/windowTypes';
import { KeyShortcuts } from '../../chat/KeyShortcuts';
import { Inventory } from '../../items/Inventory/Inventory';
import { toggleItemDetails } from '../../items/ItemInfo/itemDetails';
import { SkillDescription } from '../SkillDescription/SkillDescription';
import type { SkillRecord } from '../SkillRecord';
import { SkillTargetSelection } from '../SkillTargetSelection/SkillTargetSelection';
import { describeHotkey, findCarriedItem } from './describeHotkey';
import { getSlotKeyLabel, type Hotkey, holds, ROW_COUNT, SLOTS_PER_ROW } from './Hotkey';
import { loadHotkeys, saveHotkeys } from './hotkeySync';
import styles from './ShortCut.css?raw';
import { SlotView } from './SlotView';
import { findSkillOwner, isGuildSkill, listSkillOwners } from './skillOwners';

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

/** The hotkey bar. The map server keeps what its slots hold, and is told of every change. */
class ShortCutWindow extends GUIComponent {
    private readonly slotChanged = new Emitter<[index: number]>();
    private readonly listSet = new Emitter();
    private readonly elementSet = new Emitter<[id: number]>();
    private readonly cooling = new Emitter<[delayMs: number, skillId?: number]>();

    readonly frame = new Frame(this, {
        defaults: { x: 480, y: 0, size: 1, ...MAGNETS },
        handle: 'body',
        close: () => this.setSize(0),
    });
    /** The player has filled or emptied a slot. */
    readonly onSlotChanged = this.slotChanged.on;
    readonly onListSet = this.listSet.on;
    /** The level of a skill or the amount of an item has changed. */
    readonly onElementSet = this.elementSet.on;
    /** Without a skill the cooldown is for all of them. */
    readonly onCooldown = this.cooling.on;

    /** Filled by the handlers. */
    onChange: (index: number, isSkill: boolean | number, id: number, count: number) => void = () => {};
    onRequestGuildSkills: () => void = () => {};

    private readonly list: (Hotkey | undefined)[] = [];
    private views: readonly SlotView[] = [];
    private maxRows = 0;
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
                const data = this.list[getSlotIndex(icon)];
                return data && { type: data.isSkill ? 'skill' : 'item', from: 'ShortCut', data };
            },
        });
        attachResizeHandle(this, '.extend', {
            rows: { offset: -ROW_PX, step: ROW_PX, min: 1, max: ROW_COUNT },
            apply: ({ rows }) => this.maxRows > 0 && this.setSize(Math.min(rows, this.maxRows)),
        });
        bag.carried.onChange((change) => this.followItems(change));
        for (const owner of listSkillOwners()) {
            owner.onUpdateSkill = (skillId, level) => this.setElement(true, skillId, level);
        }
        spans.stay.onEnd(() => this.clean());
    }

    /** What a list tells again comes back at once. */
    private followItems(change: ItemListChange<ItemEntry>): void {
        if (change.kind === 'changed') return;
        const gone = change.kind === 'cleared' ? this.list.filter((hotkey) => hotkey && !hotkey.isSkill) : [];
        for (const hotkey of gone) if (hotkey?.ID) this.setElement(false, hotkey.ID, 0);
        if (change.kind !== 'cleared') {
            this.setElement(false, change.entry.ITID, change.kind === 'removed' ? 0 : countOf(change.entry));
        }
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
        else if (cmd === 'EXTEND') this.setSize((this.frame.record.size + 1) % (this.maxRows + 1));
    }

    getList(): readonly (Hotkey | undefined)[] {
        return this.list;
    }

    /** What a slot holds, unless it is empty. */
    findHotkey(index: number): Hotkey | undefined {
        const hotkey = this.list[index];
        return hotkey?.ID ? hotkey : undefined;
    }

    /** Takes the server's list. A skill that is not known yet is drawn when its window tells of it. */
    setList(hotkeys: readonly Readonly<Hotkey>[]): void {
        this.prepare();
        for (const view of this.views) view.show(undefined);
        this.list.length = hotkeys.length;
        this.maxRows = Math.min(ROW_COUNT, Math.floor(hotkeys.length / SLOTS_PER_ROW));
        for (const [index, { isSkill, ID, count }] of hotkeys.entries()) {
            const level = isSkill && this.getSkillById(ID)?.level;
            if (!isSkill) this.addElement(index, isSkill, ID, count);
            else if (level) this.addElement(index, true, ID, count || level);
            else this.fillSlot(index, true, ID).count = count;
        }
        if (hotkeys.some(({ isSkill, ID }) => isSkill && isGuildSkill(ID))) this.onRequestGuildSkills();
        this.listSet.emit();
    }

    /** A skill without a level empties the slot's view, and the slot remembers the level that it had. */
    addElement(index: number, isSkill: boolean | number, id: number, count: number): void {
        this.prepare();
        const view = this.views[index];
        if (!view) return;
        const hotkey = this.fillSlot(index, isSkill, id);
        const isLost = Boolean(isSkill) && count === 0;
        if (!isLost) hotkey.count = count;
        view.show(isLost ? undefined : describeHotkey(hotkey));
    }

    /** A slot at a lower level of a skill keeps that level. */
    setElement(isSkill: boolean | number, id: number, count: number): void {
        for (const [index, hotkey] of this.list.entries()) {
            if (!holds(hotkey, isSkill, id)) continue;
            this.addElement(index, isSkill, id, isSkill && hotkey.count ? Math.min(hotkey.count, count) : count);
        }
        this.elementSet.emit(id);
    }

    /** Empties the slots of one row that hold the item, or the skill at that level. */
    removeElement(isSkill: boolean | number, id: number, row: number, count?: number): void {
        if (!id) return;
        for (let index = row * SLOTS_PER_ROW; index < (row + 1) * SLOTS_PER_ROW; index++) {
            const hotkey = this.list[index];
            if (holds(hotkey, isSkill, id) && (!isSkill || hotkey.count === count)) this.changeSlot(index, 0, 0, 0);
        }
    }

    /** The player puts something into a slot. Within a row, each thing has one place. */
    assign(index: number, isSkill: boolean | number, id: number, count: number): void {
        this.removeElement(isSkill, id, Math.floor(index / SLOTS_PER_ROW), count);
        this.changeSlot(index, isSkill, id, count);
    }

    useSkill(skillId: number, level: number): void {
        findSkillOwner(skillId)?.useSkillID(skillId, level);
    }

    getSkillById(skillId: number): SkillRecord | null {
        return findSkillOwner(skillId)?.getSkillById(skillId) ?? null;
    }

    setSkillDelay(skillId: number, delayMs: number): void {
        this.startCooldowns(delayMs, skillId);
    }

    setGlobalSkillDelay(delayMs: number): void {
        this.startCooldowns(delayMs);
    }

    /** A tooltip is written when it is shown, so only the one on screen can be out of date. */
    updateAllTooltips(): void {
        if (this.__loaded) this.showTooltip(this.hoveredIndex);
    }

    clean(): void {
        this.list.length = 0;
        for (const view of this.views) view.show(undefined);
        this.sweep();
        this.listSet.emit();
    }

    saveToServer(): void {
        void saveHotkeys();
    }

    loadFromServer(callback?: () => void): void {
        const loading = loadHotkeys();
        if (!loading) callback?.();
        void loading?.then(() => {
            KeyShortcuts.reload();
            this.updateAllTooltips();
            callback?.();
        });
    }

    private wireSlot(slot: HTMLElement, index: number): void {
        // Any page or program can drop a text, so its numbers are checked.
        const take = (isSkill: boolean | number, id = 0, count = 0) => {
            if (id > 0 && [id, count].every(Number.isInteger)) this.assign(index, isSkill, id, count);
        };
        const takeSkill = ({ data }: DragPayload) => take(true, data?.SKID, data?.selectedLevel || data?.level);
        attachDropTarget(slot, {
            SkillList: takeSkill,
            SkillListMH: takeSkill,
            Guild: takeSkill,
            Inventory: ({ data }) => take(false, data?.ITID),
            ShortCut: ({ data }) => take(Boolean(data?.isSkill), data?.ID, data?.count),
        });
        const onIcon = (type: string, action: (event: Event, icon: Element) => void) =>
            slot.addEventListener(type, (event) => {
                const icon = (event.target as Element).closest('.icon');
                if (icon) action(event, icon);
            });
        onIcon('dblclick', () => this.executeSlot(index));
        onIcon('contextmenu', (event) => {
            event.preventDefault();
            event.stopPropagation();
            this.describeSlot(index);
        });
        // The browser takes the dragged picture after this event, and would take an invisible one.
        onIcon('drag', (_, icon) => icon.classList.add('hide'));
        onIcon('dragend', (_, icon) => icon.classList.remove('hide'));
        slot.addEventListener('mouseenter', () => this.showTooltip(index));
        slot.addEventListener('mouseleave', () => this.showTooltip(Number.NaN));
    }

    private fillSlot(index: number, isSkill: boolean | number, ID: number): Hotkey {
        const hotkey = this.list[index] ?? { isSkill, ID, count: 0 };
        // A cooldown is the skill's, and does not pass to what takes its place.
        if (hotkey.Delay && (hotkey.ID !== ID || !isSkill)) hotkey.Delay = 0;
        this.list[index] = Object.assign(hotkey, { isSkill, ID });
        return hotkey;
    }

    private changeSlot(index: number, isSkill: boolean | number, id: number, count: number): void {
        this.addElement(index, isSkill, id, count);
        this.onChange(index, isSkill, id, count);
        this.slotChanged.emit(index);
    }

    private executeSlot(index: number): void {
        SkillTargetSelection.remove();
        const hotkey = this.list[index];
        const item = hotkey && !hotkey.isSkill && findCarriedItem(hotkey.ID);
        if (item) Inventory.useItem(item);
        else if (hotkey?.isSkill) this.useSkill(hotkey.ID, hotkey.count);
    }

    private describeSlot(index: number): void {
        const hotkey = this.list[index];
        const item = hotkey && !hotkey.isSkill && findCarriedItem(hotkey.ID);
        if (item) toggleItemDetails(item);
        else if (hotkey?.isSkill) SkillDescription.toggleSkill(hotkey.ID);
    }

    /** Hides it for an index without a slot. */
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

    private startCooldowns(delayMs: number, skillId?: number): void {
        const end = Renderer.tick + delayMs;
        for (const [index, hotkey] of this.list.entries()) {
            if (!hotkey?.isSkill || hotkey.ID !== (skillId ?? hotkey.ID) || (hotkey.Delay ?? 0) >= end) continue;
            hotkey.Delay = end;
            if (this.views[index]) this.views[index].cooldownMs = delayMs;
        }
        this.sweep();
        this.cooling.emit(delayMs, skillId);
    }

    /** Draws all cooldowns, and again in every frame for as long as one runs. */
    private readonly sweep = (): void => {
        cancelAnimationFrame(this.sweepFrame);
        let isRunning = false;
        for (let index = 0; index < this.views.length; index++) {
            const hotkey = this.list[index];
            const remainingMs = hotkey?.Delay ? hotkey.Delay - Renderer.tick : 0;
            if (remainingMs > 0) isRunning = true;
            else if (hotkey?.Delay) hotkey.Delay = 0;
            this.views[index].showSweep(remainingMs);
        }
        if (isRunning && this.__active) this.sweepFrame = requestAnimationFrame(this.sweep);
    };
}

export const ShortCut = UIManager.addComponent(new ShortCutWindow('ShortCut', styles));
