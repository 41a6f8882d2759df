import { recognizePress } from '../../controls/touch/recognizePress';
import type { ItemEntry } from '../../db/lookups/items/ItemEntry';
import { getItemInfo } from '../../db/lookups/items/itemInfo';
import { SkillInfo } from '../../db/tables/skills/SkillInfo';
import { cooldowns } from '../../player/skills/cooldowns';
import { findSkill } from '../../player/skills/skillBooks';
import { createElement } from '../../ui/kit/createElement';
import { Hud } from '../hud/Hud';
import { getPlainItemName, showIcon } from '../kit/showIcon';
import { setAttribute, setHidden, setText } from '../kit/writeChanges';
import { openSlotOptions } from './openSlotOptions';
import { type ItemSlotEntry, resolveItemSlot, type SkillSlotEntry, skillSlotEntry } from './slotEntries';
import { nameSlot, SlotKindLabels } from './slotPickers';
import type { SlotKind } from './TouchSlotModel';
import { TouchSlots } from './TouchSlots';
import { useTouchSlot } from './useTouchSlot';

const HOLD_MS = 550;
/** What a slot shows after a tap, since the finger covers it until then. */
const TAPPED_LOOK = { filter: ['brightness(2)', 'none'], scale: ['0.85', '1'] };
const TAPPED_MS = 400;

interface SlotLook {
    readonly id: number;
    readonly name: string;
    readonly icon: string | undefined;
    readonly count: string;
    readonly isAvailable: boolean;
    readonly isEquipped?: boolean;
    readonly cooldownMs?: number;
}

function describeSkill({ id, level }: SkillSlotEntry): SlotLook {
    const skill = findSkill(id);
    return {
        id,
        name: SkillInfo[id]?.SkillName || 'Skill',
        icon: SkillInfo[id]?.Name,
        count: `Lv.${Math.min(level, skill?.level || level)}`,
        isAvailable: skillSlotEntry(skill) !== null,
        cooldownMs: cooldowns.getRemainingMs(id),
    };
}

function describeItem(slot: ItemSlotEntry, items: readonly ItemEntry[]): SlotLook {
    const record = getItemInfo(slot.id);
    const entry = resolveItemSlot(items, slot);
    const isWorn = Boolean(slot.equipment && entry?.equipped);
    const gearText = isWorn ? 'Worn' : 'Gear';
    return {
        id: slot.id,
        name: entry ? getPlainItemName(entry) : record.identifiedDisplayName || 'Empty',
        icon: record.identifiedResourceName,
        count: slot.equipment ? gearText : `×${entry?.count ?? 0}`,
        isAvailable: entry !== null,
        isEquipped: isWorn,
    };
}

/** The button of a slot. A tap uses the skill or item in it, and a hold opens the slot's options. */
export class SlotButton {
    readonly element: HTMLButtonElement;
    readonly cancelPress: () => void;

    private readonly kind: SlotKind;
    private readonly index: number;
    private readonly add = createElement('span', { className: 'slot-add', text: '+' });
    private readonly icon = createElement('img');
    private readonly name = createElement('span', { className: 'slot-name' });
    private readonly count = createElement('span', { className: 'slot-count' });
    private readonly cooldown = createElement('span', { className: 'slot-cooldown', hidden: true });

    constructor(kind: SlotKind, index: number) {
        this.kind = kind;
        this.index = index;
        const number = kind === 'skills' && createElement('span', { className: 'slot-number', text: `${index + 1}` });
        const parts = [this.add, this.icon, this.name, this.count, this.cooldown, number];
        this.element = createElement(
            'button',
            { className: `touch-slot touch-${kind}`, data: { slot: index } },
            ...parts,
        );
        const { classList } = this.element;
        this.cancelPress = recognizePress(this.element, {
            holdMs: HOLD_MS,
            accepts: () => !Hud.isBusy(),
            onDown: () => classList.add('touch-pressed'),
            onHold: () => classList.add('touch-holding'),
            onEnd: () => classList.remove('touch-pressed', 'touch-holding'),
            onTap: () => {
                this.element.animate(TAPPED_LOOK, TAPPED_MS);
                useTouchSlot(kind, index);
            },
            onHoldRelease: () => Hud.isBusy() || openSlotOptions(kind, index),
        }).cancel;
    }

    paint(items: readonly ItemEntry[]): void {
        const { element, kind, index } = this;
        const look = this.describe(items);
        const seconds = Math.ceil((look?.cooldownMs ?? 0) / 1000);
        setHidden(this.add, look !== null);
        showIcon(this.icon, look?.icon);
        setText(this.name, look?.name ?? SlotKindLabels[kind]);
        setText(this.count, look?.count ?? '');
        setText(this.cooldown, seconds > 0 ? String(seconds) : '');
        setHidden(this.cooldown, seconds === 0);
        element.classList.toggle('assigned', look !== null);
        element.classList.toggle('unavailable', look?.isAvailable === false);
        element.classList.toggle('equipped', look?.isEquipped === true);
        setAttribute(element, 'data-id', look?.id ?? '');
        setAttribute(element, 'aria-label', `${nameSlot(kind, index)}: ${look?.name ?? 'empty, tap to choose'}`);
    }

    private describe(items: readonly ItemEntry[]): SlotLook | null {
        const skill = this.kind === 'skills' && TouchSlots.model.skills[this.index];
        const item = this.kind === 'items' && TouchSlots.model.items[this.index];
        if (skill) return describeSkill(skill);
        return item ? describeItem(item, items) : null;
    }
}
