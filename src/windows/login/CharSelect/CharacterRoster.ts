import { clock } from '../../../core/clock';
import type { CharacterInfo } from '../../../core/state/CharacterInfo';
import { PACKETVER } from '../../../core/state/PACKETVER';

export const SLOTS_PER_PAGE = 3;
/** This value means that the character has the sex of its account. */
const ACCOUNT_SEX = 99;

/** The character server's answer to a login that it accepts. Servers of old client dates leave out the counts. */
export interface CharacterList {
    readonly TotalSlotNum?: number;
    readonly PremiumStartSlot?: number;
    readonly charInfo?: readonly CharacterInfo[];
    readonly sex?: number;
}

export const nowInSeconds = (): number => Math.floor(clock.systemTime() / 1000);

/**
 * The time of a deletion. Servers of some client dates send the seconds that remain until then, the others the time
 * itself.
 */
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

    /** Removes all characters, and takes the number of slots from a new list. */
    reset({ TotalSlotNum, PremiumStartSlot, sex = 0 }: CharacterList, usualSlotCount: number): void {
        this.bySlot.clear();
        this.slotCount = Math.floor(Number(TotalSlotNum) + Number(PremiumStartSlot)) || usualSlotCount;
        this.accountSex = sex;
    }

    /** Keeps a copy of a character, in place of the one that had the slot. */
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

    /** Makes sure that the page of a slot exists. */
    widenTo(slot: number): void {
        if (slot >= this.slotCount) this.slotCount = (Math.floor(slot / SLOTS_PER_PAGE) + 1) * SLOTS_PER_PAGE;
    }

    findById(id: number | undefined): CharacterInfo | undefined {
        return [...this.bySlot.values()].find(({ GID }) => GID === id);
    }

    reserveDeletion(character: CharacterInfo, told: number): void {
        // A time of 0 would mean that no deletion is pending, so the present time is used instead.
        character.DeleteDate = toDeadline(told) || nowInSeconds();
    }
}
