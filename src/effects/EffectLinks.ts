/** Functions of higher floors that effects call. The launcher fills them in. */
export interface EffectLinks {
    /** Lets the player say a line in the public chat. */
    sayAloud?(line: string): void;
}

export const EffectLinks: EffectLinks = {};
