interface CompanionScripts {
    /** Loads the companions' scripts; `done` is called in any case. */
    initAI(done: () => void): void;
}

/** Modules of other parts of the client that are loaded with the last tables; each puts its loader here. */
export const onDemandModules: {
    /** Adds the records of the effect data file to the effect tables. */
    mergeStrEffects?: () => void;
    loadAIDriver?: () => Promise<CompanionScripts>;
} = {};
