/** What effects ask of the floors above; the launcher fills it. */
export interface EffectLinks {
    /** Lets the player say a line in the public chat. */
    sayAloud?(line: string): void;
}

export const EffectLinks: EffectLinks = {};
