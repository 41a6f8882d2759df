import type { EffectFilter, SpawnRequest } from '../effectTypes';
import { hasLeft } from './hasLeft';

interface HeldRequest {
    readonly Init: SpawnRequest;
    readonly start: () => void;
}

let held: HeldRequest[] = [];

const isWanted = ({ Init: { ownerEntity, isOn } }: HeldRequest) =>
    !(ownerEntity && hasLeft(ownerEntity)) && (isOn?.() ?? true);

/** Lasting effects that were requested while the player had effects switched off. */
export const heldRequests = {
    add(Init: SpawnRequest, start: () => void): void {
        held = held.filter(isWanted);
        held.push({ Init, start });
    },

    remove(matches: EffectFilter): void {
        held = held.filter(({ Init }) => !matches({ Init, Inst: { effectID: Init.effectId } }));
    },

    /** Starts the waiting effects whose owner is still on the map. */
    start(): void {
        if (held.length === 0) return;
        const due = held.filter(isWanted);
        held = [];
        for (const { start } of due) start();
    },

    free(): void {
        held = [];
    },
};
