import type { EffectQuestion, FoundEffect } from '../../core/files/nameSearch';

interface CompanionScripts {
    /** Loads the companions' scripts. */
    initAI(): Promise<void>;
}

interface EffectFinder {
    listQuestions(): EffectQuestion[];
    setFound(effects: readonly FoundEffect[]): void;
}

/** Modules of other parts of the client that are loaded with the last tables; each puts its loader here. */
export const onDemandModules: {
    /** Adds the records of the effect data file to the effect tables. */
    mergeStrEffects?: () => void;
    /** Knows which effects lack their files, and takes what the names of the game's files tell of them. */
    effectFinder?: EffectFinder;
    loadAIDriver?: () => Promise<CompanionScripts>;
} = {};
