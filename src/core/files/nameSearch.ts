// Searches by the file worker among the names of the game's files. Names are bytes of the Korean code page, one
// character per byte, as in the tables; folders end in "/".

export const NAME_KINDS = ['body', 'animation', 'sprite', 'sound'] as const;
export type NameKind = (typeof NAME_KINDS)[number];

/** A search for files whose names start with a folder and finish with an ending. */
export interface NamePlace {
    readonly kind: NameKind;
    readonly folder: string;
    readonly ending: string;
}

export interface JobQuestion {
    readonly job: number;
    /** The job's constant in lower case. Newer jobs have their files under this name. */
    readonly constant: string;
    /** The job's name in English or Korean. Empty for a job that can only be found by its mount. */
    readonly spoken: readonly string[];
    /** The names of the job's body and palette files, where they are known already. */
    readonly body?: string;
    readonly palette?: string;
}

/** A job on a mount. All mounts of one kind add the same word to the rider's name. */
export interface MountQuestion {
    readonly kind: string;
    readonly rider: number;
    readonly mounted: number;
}

export interface EffectQuestion {
    readonly key: string;
    /** The effect's name in lower case, without "ef_". */
    readonly name: string;
    /** The short form of a job at the start of a skill's name, such as "mt_"; empty if the name has none. */
    readonly family: string;
    /**
     * Whether files for this effect are searched. Other effects are listed only because they show at which moments a
     * skill has effects.
     */
    readonly isWanted: boolean;
}

export interface NameQuestions {
    readonly places: readonly NamePlace[];
    readonly jobs: readonly JobQuestion[];
    readonly mounts: readonly MountQuestion[];
    readonly effects: readonly EffectQuestion[];
}

export interface NameRequest {
    readonly questions: NameQuestions;
    /** Identifies the files and questions that gave the known names. While it stays the same, nothing is searched. */
    readonly basis?: string;
}

export type BodyRule = 'constant' | 'sound' | 'mount' | 'elimination';

export interface FoundBody {
    readonly job: number;
    readonly name: string;
    readonly rule: BodyRule;
}

/** An effect file, named without folder and extension, as in the effect table. */
export interface FoundAnimation {
    readonly file: string;
    /** The reduced variant of the effect. */
    readonly min?: string;
    readonly texturePath?: string;
    /** The lowest and highest number that can replace "%d" in the name. */
    readonly rand?: readonly [low: number, high: number];
    readonly isFloor?: boolean;
    /** Whether the file shows the whole effect, which then moves with its unit. */
    readonly isAttached?: boolean;
}

export type EffectRule = 'skill folder' | 'older skill folder' | 'file name';

export interface FoundEffect {
    readonly key: string;
    readonly rule: EffectRule;
    readonly animations?: readonly FoundAnimation[];
    readonly sprite?: string;
    readonly sound?: string;
}

export interface FoundNames {
    readonly basis: string;
    readonly bodies: readonly FoundBody[];
    readonly effects: readonly FoundEffect[];
}
