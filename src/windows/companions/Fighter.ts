import { every } from '../../core/every';
import type { FighterRecord } from '../../core/state/companionRecords';
import { storedFlag } from '../../core/state/StoredValue';
import { spans } from '../../core/state/spans';
import type { Entity } from '../../entities/Entity';
import { EntityManager } from '../../entities/EntityManager';
import type { Companion } from '../../player/company/Companion';
import { homunculus, mercenary } from '../../player/company/companions';
import { WindowLinks } from '../../ui/window/WindowLinks';

const TICK_MS = 100;

interface FighterTraits {
    readonly companion: Pick<Companion<object>, 'id' | 'unitId' | 'onChange' | 'onGone'> & {
        readonly record: Readonly<Partial<FighterRecord>>;
    };
    /** The name of the flag that is set while the player's own scripts steer the companion. */
    readonly customFlag: 'homCustomAI' | 'merCustomAI';
    /** The name under which `AIDriver` and local storage keep the assist switch. */
    readonly assistKey: 'HOM_AGGRESSIVE' | 'MER_AGGRESSIVE';
}

/** A companion that scripts steer: who it is, its assist switch, and the loop that lets it think. */
export class Fighter {
    readonly traits: FighterTraits;
    private stopLoop: (() => void) | undefined;

    constructor(traits: FighterTraits) {
        this.traits = traits;
        spans.stay.onEnd(() => this.stopAI());
    }

    /** The companion's id; 0 while the player has none. */
    get id(): number {
        return this.traits.companion.id;
    }

    get entity(): Entity | null {
        return this.id ? EntityManager.get(this.id) : null;
    }

    get isAggressive(): boolean {
        return WindowLinks.aiDriver?.[this.traits.assistKey] ?? false;
    }

    toggleAggressive(): void {
        const { aiDriver } = WindowLinks;
        if (aiDriver) aiDriver[this.traits.assistKey] = !this.isAggressive;
        this.storeAssist();
    }

    storeAssist(): void {
        storedFlag(this.traits.assistKey).set(this.isAggressive);
    }

    startAI(): void {
        if (this.stopLoop) return;
        WindowLinks.aiDriver?.reset();
        this.stopLoop = every(TICK_MS, () => {
            if (this.entity) WindowLinks.aiDriver?.exec(`AI(${this.id})`, this === fighters.homunculus);
        });
    }

    stopAI(): void {
        this.stopLoop?.();
        this.stopLoop = undefined;
    }

    resetAI(): void {
        this.stopAI();
        this.startAI();
    }
}

export const fighters = {
    homunculus: new Fighter({ companion: homunculus, customFlag: 'homCustomAI', assistKey: 'HOM_AGGRESSIVE' }),
    mercenary: new Fighter({ companion: mercenary, customFlag: 'merCustomAI', assistKey: 'MER_AGGRESSIVE' }),
};

/** Finds the player's homunculus or mercenary, if the entity is one of them. */
export const findFighter = ({ GID }: Entity): Fighter | undefined =>
    Object.values(fighters).find(({ id }) => id !== 0 && id === GID);
