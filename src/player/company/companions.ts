import type { HomunculusRecord, MercenaryRecord, PetRecord } from '../../core/state/companionRecords';
import { spans } from '../../core/state/spans';
import { Companion } from './Companion';

/** A pet's properties, as the server's packet and a recording hold them. */
export interface PetProperties {
    readonly szName: string;
    readonly bModified: number;
    readonly nLevel: number;
    readonly nFullness: number;
    readonly nRelationship: number;
    /** The item id of the pet's accessory. */
    readonly ITID: number;
    /** The pet's kind. The oldest servers don't send it here. */
    readonly job?: number;
}

class Pet extends Companion<PetRecord> {
    private isFedByServer = false;

    /** Whether the server feeds the pet, so that its owner needn't. */
    get feedsItself(): boolean {
        return this.isFedByServer;
    }

    setFeedsItself(feedsItself: boolean): void {
        this.isFedByServer = feedsItself;
        this.learn({});
    }

    describe({ szName, bModified, nLevel, nFullness, nRelationship, ITID, job }: PetProperties): void {
        this.learn({ name: szName, bModified, clevel: nLevel, friendly: nRelationship, accessory: ITID, job });
        this.setHunger(nFullness);
    }

    /** Keeps the old hunger as well: the pet's reaction to a meal depends on it. */
    setHunger(hungry: number): void {
        this.learn({ hungry, oldHungry: this.record.hungry ?? hungry });
    }
}

export const pet = new Pet();
export const homunculus = new Companion<HomunculusRecord>();
export const mercenary = new Companion<MercenaryRecord>();

export const companions = [pet, homunculus, mercenary] as const;

spans.stay.onEnd(() => pet.setFeedsItself(false));
