import { Emitter } from '../../core/Emitter';
import { spans } from '../../core/state/spans';
import { countOf, type ItemEntry } from '../../db/lookups/items/ItemEntry';
import { PACKET } from '../../network/packets/PACKET';
import { sendRequest } from '../../network/sendRequest';
import { bag } from '../belongings/bag';
import type { ItemListChange } from '../belongings/ItemList';
import { type Hotkey, holds, ROW_COUNT, SLOT_COUNT, SLOTS_PER_ROW } from './Hotkey';
import type { SkillBookChange } from './SkillBook';
import { findSkill, isGuildSkill, skillBooks } from './skillBooks';

type HotkeyChange =
    | { readonly kind: 'slot'; readonly index: number }
    /** The number of an item, or the level of a skill, has changed. */
    | { readonly kind: 'content'; readonly isSkill: boolean; readonly id: number }
    | { readonly kind: 'list' };

type Assignment = [index: number, isSkill: boolean | number, id: number, count: number];

/** The player's hotkey bar. The map server stores it and is told of every change. */
class Hotkeys {
    onAssign = (...[Index, isSkill, ID, count]: Assignment): void =>
        sendRequest(PACKET.CZ.SHORTCUT_KEY_CHANGE1, { Index, ShortCutKey: { isSkill: isSkill ? 1 : 0, ID, count } });
    /**
     * Asks for the guild's skills, which a slot needs and the server doesn't send by itself. The engine's handlers fill
     * this in.
     */
    onGuildSkillsWanted: () => void = () => {};

    private readonly slots: (Hotkey | undefined)[] = [];
    private readonly changed = new Emitter<[HotkeyChange]>();
    /** Tells after every change, also of skill levels and item amounts. */
    readonly onChange = this.changed.on;
    private rows = 0;

    /** The slots; always the same array. */
    get list(): readonly (Hotkey | undefined)[] {
        return this.slots;
    }

    /** The number of rows in the server's list; 0 until it has arrived. */
    get rowCount(): number {
        return this.rows;
    }

    /** The content of a slot; undefined when it is empty. */
    find(index: number): Hotkey | undefined {
        const hotkey = this.slots[index];
        return hotkey?.ID ? hotkey : undefined;
    }

    /** Takes over the server's list. */
    setList(hotkeys: readonly Readonly<Hotkey>[]): void {
        this.slots.length = 0;
        for (const { isSkill, ID, count } of hotkeys) this.slots.push({ isSkill, ID, count });
        this.rows = Math.min(ROW_COUNT, Math.floor(hotkeys.length / SLOTS_PER_ROW));
        this.fitLevels();
        if (hotkeys.some(({ isSkill, ID }) => isSkill && isGuildSkill(ID))) this.onGuildSkillsWanted();
    }

    /** Fills a slot without telling the server. */
    addElement(...[index, isSkill, ID, count]: Assignment): void {
        if (!(index >= 0 && index < SLOT_COUNT)) return;
        this.slots[index] = { isSkill, ID, count };
        this.changed.emit({ kind: 'slot', index });
    }

    /**
     * Updates the slots of an item to its new amount, or those of a skill to its new level. A slot set to a lower level
     * keeps that level, and the slot of a lost skill remembers its level.
     */
    setElement(isSkill: boolean | number, id: number, count: number): void {
        const held = this.slots.filter((hotkey) => holds(hotkey, isSkill, id));
        if (held.length === 0) return;
        for (const hotkey of held) fitCount(hotkey, count);
        this.changed.emit({ kind: 'content', isSkill: Boolean(isSkill), id });
    }

    /** Empties the slots of one row that hold this item, or this skill at this level. */
    removeElement(isSkill: boolean | number, id: number, row: number, count?: number): void {
        if (!id) return;
        for (let index = row * SLOTS_PER_ROW; index < (row + 1) * SLOTS_PER_ROW; index++) {
            const hotkey = this.slots[index];
            if (holds(hotkey, isSkill, id) && (!isSkill || hotkey.count === count)) this.change(index, 0, 0, 0);
        }
    }

    /** Puts a skill or an item into a slot. A row holds an item, and each level of a skill, only once. */
    assign(...assignment: Assignment): void {
        const [index, isSkill, id, count] = assignment;
        this.removeElement(isSkill, id, Math.floor(index / SLOTS_PER_ROW), count);
        this.change(...assignment);
    }

    clear(): void {
        this.slots.length = 0;
        this.changed.emit({ kind: 'list' });
    }

    followItems(change: ItemListChange<ItemEntry>): void {
        if (change.kind === 'cleared') this.changed.emit({ kind: 'list' });
        else this.setElement(false, change.entry.ITID, change.kind === 'removed' ? 0 : countOf(change.entry));
    }

    followSkills(change: SkillBookChange): void {
        if (change.kind === 'replaced') this.fitLevels();
        else if (change.kind !== 'points') this.setElement(true, change.skill.SKID, change.skill.level);
    }

    private fitLevels(): void {
        for (const hotkey of this.slots) if (hotkey?.isSkill) fitCount(hotkey, findSkill(hotkey.ID)?.level ?? 0);
        this.changed.emit({ kind: 'list' });
    }

    private change(...assignment: Assignment): void {
        this.addElement(...assignment);
        this.onAssign(...assignment);
    }
}

function fitCount(hotkey: Hotkey, count: number): void {
    if (!hotkey.isSkill) hotkey.count = count;
    else if (count > 0) hotkey.count = hotkey.count ? Math.min(hotkey.count, count) : count;
}

export const hotkeys = new Hotkeys();

bag.carried.onChange((change) => hotkeys.followItems(change));
for (const book of skillBooks) book.onChange((change) => hotkeys.followSkills(change));
spans.stay.onEnd(() => hotkeys.clear());
