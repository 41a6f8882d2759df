import type { SkillEffects } from '../mapStrEffectsToSkills';

interface EffectTables {
    readonly EffectTable: Record<number | string, unknown>;
    readonly SkillEffectTable: Record<number, SkillEffects | undefined>;
}

interface CompanionScripts {
    /** Loads the companions' scripts; `done` is called in any case. */
    initAI(done: () => void): void;
}

/** Modules of other parts of the client that are loaded with the last tables; each puts its loader here. */
export const onDemandModules: {
    loadEffectTables?: () => Promise<EffectTables>;
    loadAIDriver?: () => Promise<CompanionScripts>;
} = {};
