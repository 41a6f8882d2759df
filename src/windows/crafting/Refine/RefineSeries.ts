import { character } from '../../../player/status/character';
import { countHeld, type Holdings } from '../workbench/Holdings';

export const BLESSING_ID = 6635;
export const REFINE_SUCCESS = 0;

export const MSG_WITHDRAWN = 3242;
const MSG_NO_MATERIAL = 3243;
const MSG_NO_ZENY = 3244;
const MSG_NO_BLESSING = 3245;

export interface RefineMaterial {
    readonly itemId: number;
    /** The chance of success, in percent. */
    readonly chance: number;
    readonly zeny: number;
}

export interface RefineOffer {
    readonly itemIndex: number;
    /** How many blessings a blessed refine takes; 0 when it is not offered. */
    readonly blacksmithBlessing: number;
    readonly MaterialInfo: readonly RefineMaterial[];
}

type AgainControl = `${'success' | 'fail'}_refine_cont_${'enabled' | 'disabled'}`;

/** One item in the refine window: what is offered for it, what is picked, and whether it can be refined once more. */
export class RefineSeries {
    offer: RefineOffer;
    picked: RefineMaterial | undefined;
    blessingInUse = 0;
    /** The number of requests in this series. While it is 0, the player is still picking. */
    hammer = 0;
    lastResult = REFINE_SUCCESS;
    againControl: AgainControl | undefined;
    /** The message that says why the item can't be refined once more. */
    shortage: number | undefined;
    isItemLost = false;

    private readonly holdings: Holdings;
    private canContinue = false;

    constructor(holdings: Holdings, offer: RefineOffer) {
        this.holdings = holdings;
        this.offer = offer;
    }

    get canRepeat(): boolean {
        return this.canContinue && !this.isItemLost;
    }

    /** Picks a material. False when the player doesn't have it. */
    pick(material: RefineMaterial): boolean {
        if (countHeld(this.holdings, material.itemId) === 0) return false;
        this.picked = material;
        return true;
    }

    /** Adds the blessing or takes it back. False when the player has too few blessings. */
    toggleBlessing(): boolean {
        const need = this.offer.blacksmithBlessing;
        if (!this.blessingInUse && countHeld(this.holdings, BLESSING_ID) < need) return false;
        this.blessingInUse = this.blessingInUse ? 0 : need;
        return true;
    }

    findObstacle(): 'items' | 'zeny' | 'blessing' | undefined {
        const { picked, holdings } = this;
        if (!picked || !holdings.findById(picked.itemId) || this.isItemLost) return 'items';
        if (character.figures.zeny < picked.zeny) return 'zeny';
        return countHeld(holdings, BLESSING_ID) < this.blessingInUse ? 'blessing' : undefined;
    }

    takeResult(result: number): void {
        this.lastResult = result;
        this.shortage = undefined;
        if (result === REFINE_SUCCESS) this.canContinue = true;
    }

    /**
     * Takes a new offer for the same item. The picked material and the blessing get the offer's new numbers; what it no
     * longer contains is dropped. Without its blessing, the material could destroy the item, so it is dropped too.
     */
    renew(offer: RefineOffer): void {
        const { picked, blessingInUse } = this;
        this.offer = offer;
        if (blessingInUse) this.blessingInUse = offer.blacksmithBlessing;
        const isKept = !blessingInUse || this.blessingInUse > 0;
        this.picked = offer.MaterialInfo.find(({ itemId }) => isKept && itemId === picked?.itemId);
        if (this.hammer > 0) this.checkRefineContinue();
    }

    /** Ends the series, because the item has reached its highest level. The picked material is dropped. */
    finish(): void {
        this.offer = { ...this.offer, MaterialInfo: [] };
        this.picked = undefined;
        this.canContinue = false;
        this.againControl = `${this.outcome}_refine_cont_disabled`;
    }

    loseItem(): void {
        this.isItemLost = true;
        this.againControl = 'fail_refine_cont_disabled';
    }

    private get outcome() {
        return this.lastResult === REFINE_SUCCESS ? 'success' : 'fail';
    }

    private checkRefineContinue(): void {
        this.shortage = this.findShortage();
        this.canContinue = this.shortage === undefined;
        this.againControl = `${this.outcome}_refine_cont_${this.canRepeat ? 'enabled' : 'disabled'}`;
    }

    private findShortage(): number | undefined {
        const { picked, holdings } = this;
        if (!picked) return MSG_WITHDRAWN;
        if (countHeld(holdings, BLESSING_ID) < this.blessingInUse) return MSG_NO_BLESSING;
        if (character.figures.zeny < picked.zeny) return MSG_NO_ZENY;
        return countHeld(holdings, picked.itemId) > 0 ? undefined : MSG_NO_MATERIAL;
    }
}
