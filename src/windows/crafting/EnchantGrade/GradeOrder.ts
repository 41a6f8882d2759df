import { character } from '../../../player/status/character';
import { countHeld, type Holdings } from '../workbench/Holdings';

export interface GradeMaterial {
    readonly itemId: number;
    readonly amount: number;
    readonly price: number;
    /** 1 when a failure can destroy the item. */
    readonly breakable: number;
}

export interface GradeOffer {
    readonly index: number;
    readonly success_chance: number;
    /** The blessing: a unit takes `amount` items and adds `bonus` percent. The id 0 means that there is none. */
    readonly blessing_info: Readonly<Record<'id' | 'amount' | 'max_blessing' | 'bonus', number>>;
    readonly materialList: readonly GradeMaterial[];
}

export type GradeNotice = 'initial' | 'waiting' | 'cannot_proceed' | 'insufficient' | 'destroyable' | 'non_destroyable';

/**
 * The player's choices in the grade window. When the item is taken out, the blessings stay chosen until the next
 * material is picked, unless a try has used them up.
 */
export class GradeOrder {
    offer: GradeOffer | undefined;
    /** Whether the item has been tried since the offer. The next try can have another chance, price and risk. */
    isUsed = false;
    /** The position of the picked material in the offer's list. */
    picked: number | undefined;
    isBlessed = false;
    blessingUnits = 0;
    canStart = false;
    notices: readonly GradeNotice[] = ['initial'];

    private blessingsHeld = 0;

    get chance(): number {
        const { offer } = this;
        return offer ? offer.success_chance + this.blessingUnits * offer.blessing_info.bonus : 0;
    }

    take(offer: GradeOffer, holdings: Holdings): void {
        this.clear();
        this.offer = offer;
        this.check(holdings);
        this.notices = [offer.success_chance > 0 ? 'waiting' : 'cannot_proceed'];
    }

    clear(): void {
        if (this.isUsed) this.takeBlessingBack();
        this.offer = this.picked = undefined;
        this.isUsed = this.canStart = false;
        this.notices = ['initial'];
    }

    /** Called after a try. Its chance and its blessings stay in sight until the item is taken out. */
    markUsed(): void {
        this.isUsed = true;
        this.picked = undefined;
        this.canStart = false;
        this.notices = ['waiting'];
    }

    /** Picks a material, and takes the blessing back. */
    pick(position: number, holdings: Holdings): void {
        if (!this.offer?.materialList[position]) return;
        this.picked = position;
        this.takeBlessingBack();
        this.check(holdings);
    }

    /**
     * Finds out how many blessings there are, and whether the player can pay for the picked material. Also called when
     * the bag or the zeny change.
     */
    check(holdings: Holdings): void {
        const { offer, picked } = this;
        if (!offer) return;
        this.blessingsHeld = countHeld(holdings, offer.blessing_info.id);
        if (picked === undefined || offer.success_chance <= 0) return;
        const { itemId, amount, price, breakable } = offer.materialList[picked];
        this.canStart = countHeld(holdings, itemId) >= Math.max(amount, 1) && character.figures.zeny >= price;
        const risk = breakable === 1 ? 'destroyable' : 'non_destroyable';
        this.notices = this.canStart ? [risk] : [risk, 'insufficient'];
    }

    addBlessing(): void {
        const blessing = this.offer?.blessing_info;
        if (!blessing?.id || this.blessingUnits >= blessing.max_blessing) return;
        if (this.blessingsHeld < (this.blessingUnits + 1) * blessing.amount) return;
        this.isBlessed = true;
        this.blessingUnits++;
    }

    removeBlessing(): void {
        if (!this.offer?.blessing_info.id) return;
        if (this.blessingUnits > 0) this.blessingUnits--;
        else this.isBlessed = false;
    }

    private takeBlessingBack(): void {
        this.isBlessed = false;
        this.blessingUnits = 0;
    }
}
