import type { EffectQuestion, FoundEffect } from '../../core/files/nameSearch';

interface CompanionScripts {
    /** Loads the companions' scripts. */
    initAI(): Promise<void>;
}

interface EffectFinder {
    listQuestions(): EffectQuestion[];
    setFound(effects: readonly FoundEffect[]): void;
}

/** Modules on higher floors that are loaded together with the last tables. Each module sets its function here. */
export const onDemandModules: {
    /** Adds the effects from the data file to the effect tables. */
    mergeStrEffects?: () => void;
    /** Lists the effects without files, and takes the files that were found by name. */
    effectFinder?: EffectFinder;
    loadAIDriver?: () => Promise<CompanionScripts>;
} = {};
