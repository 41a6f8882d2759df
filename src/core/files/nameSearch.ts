// What the page asks the file worker to look for among the names of the game's files, and what it gets. Names are bytes of
// the Korean code page, one character per byte, as the tables hold them; folders end in "/".

export const NAME_KINDS = ['body', 'animation', 'sprite', 'sound'] as const;
export type NameKind = (typeof NAME_KINDS)[number];

/** Files whose names lie between a folder and an ending. */
export interface NamePlace {
    readonly kind: NameKind;
    readonly folder: string;
    readonly ending: string;
}

export interface JobQuestion {
    readonly job: number;
    /** The job's constant in lower case, under which the newer ones are filed. */
    readonly constant: string;
    /** What the job is called, in English or in Korean letters; none for one that only its mount can tell. */
    readonly spoken: readonly string[];
    /** Names under which the job is known already: that of its body first, if it is. */
    readonly body?: string;
    readonly palette?: string;
}

/** A job on a mount; those of one kind bear the same word beside the rider's name. */
export interface MountQuestion {
    readonly kind: string;
    readonly rider: number;
    readonly mounted: number;
}

export interface EffectQuestion {
    readonly key: string;
    /** In lower case, without "ef_". */
    readonly name: string;
    /** False for one that is only there to tell which moments a skill has. */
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
    /** What the findings at hand rest on: as long as that is the same, nothing is searched. */
    readonly basis?: string;
}

export type BodyRule = 'constant' | 'sound' | 'mount' | 'elimination';

export interface FoundBody {
    readonly job: number;
    readonly name: string;
    readonly rule: BodyRule;
}

/** Names without folder and extension, as the effect table writes them. */
export interface FoundAnimation {
    readonly file: string;
    /** The reduced variant. */
    readonly min?: string;
    readonly texturePath?: string;
    /** Of the number that stands in for "%d". */
    readonly rand?: readonly [low: number, high: number];
    readonly isFloor?: boolean;
    /** Stands for the whole effect, so it moves with whoever has it. */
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
