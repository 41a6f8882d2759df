import type { HomunculusRecord, MercenaryRecord, PetRecord } from '../../core/state/companionRecords';
import { spans } from '../../core/state/spans';
import { Companion } from './Companion';

/** What the server's packet and a recording tell of a pet. */
export interface PetProperties {
    readonly szName: string;
    readonly bModified: number;
    readonly nLevel: number;
    readonly nFullness: number;
    readonly nRelationship: number;
    /** The accessory. */
    readonly ITID: number;
    /** The oldest servers don't tell it here. */
    readonly job?: number;
}

class Pet extends Companion<PetRecord> {
    private isFedByServer = false;

    /** Whether it gets its meals without its owner. */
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

    /** How it likes a meal depends on how full it was before. */
    setHunger(hungry: number): void {
        this.learn({ hungry, oldHungry: this.record.hungry ?? hungry });
    }
}

export const pet = new Pet();
export const homunculus = new Companion<HomunculusRecord>();
export const mercenary = new Companion<MercenaryRecord>();

export const companions = [pet, homunculus, mercenary] as const;

spans.stay.onEnd(() => pet.setFeedsItself(false));
