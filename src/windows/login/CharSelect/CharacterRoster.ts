import { clock } from '../../../core/clock';
import type { CharacterInfo } from '../../../core/state/CharacterInfo';
import { PACKETVER } from '../../../core/state/PACKETVER';

export const SLOTS_PER_PAGE = 3;
/** The character has the sex of its account. */
const ACCOUNT_SEX = 99;

/** The character server's acceptance. The counts are missing at old client dates. */
export interface CharacterList {
    readonly TotalSlotNum?: number;
    readonly PremiumStartSlot?: number;
    readonly charInfo?: readonly CharacterInfo[];
    readonly sex?: number;
}

export const nowInSeconds = (): number => Math.floor(clock.systemTime() / 1000);

/** Servers of some client dates tell the seconds that remain until a deletion, the others its time. */
function toDeadline(told: number): number {
    const date = PACKETVER.value;
    const isRemaining = (date > 20_130_000 && date <= 20_141_022) || date >= 20_150_513;
    return isRemaining ? told + nowInSeconds() : told;
}

/** The characters of an account by their slots. A character's `DeleteDate` is 0 or a time in seconds since 1970. */
export class CharacterRoster {
    readonly bySlot = new Map<number, CharacterInfo>();
    slotCount: number;
    private accountSex = 0;

    constructor(slotCount: number) {
        this.slotCount = slotCount;
    }

    get pageCount(): number {
        return Math.ceil(this.slotCount / SLOTS_PER_PAGE);
    }

    /** Begins anew, without the list's characters. */
    reset({ TotalSlotNum, PremiumStartSlot, sex = 0 }: CharacterList, usualSlotCount: number): void {
        this.bySlot.clear();
        this.slotCount = Math.floor(Number(TotalSlotNum) + Number(PremiumStartSlot)) || usualSlotCount;
        this.accountSex = sex;
    }

    /** Keeps a copy, in place of the character that had the slot. */
    add(record: CharacterInfo): CharacterInfo {
        const { sex = ACCOUNT_SEX, DeleteDate } = record;
        const character = {
            ...record,
            sex: sex === ACCOUNT_SEX ? this.accountSex : sex,
            DeleteDate: DeleteDate ? toDeadline(DeleteDate) : 0,
        };
        this.bySlot.set(character.CharNum, character);
        return character;
    }

    /** Sees to it that a slot's page exists. */
    widenTo(slot: number): void {
        if (slot >= this.slotCount) this.slotCount = (Math.floor(slot / SLOTS_PER_PAGE) + 1) * SLOTS_PER_PAGE;
    }

    findById(id: number | undefined): CharacterInfo | undefined {
        return [...this.bySlot.values()].find(({ GID }) => GID === id);
    }

    reserveDeletion(character: CharacterInfo, told: number): void {
        // 0 would say that no deletion is pending.
        character.DeleteDate = toDeadline(told) || nowInSeconds();
    }
}
