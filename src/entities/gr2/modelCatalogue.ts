const BANK_FOLDER = 'data/model/3dmob_bone/';

/**
 * The animation slot of each action. The first animation is in the model's own file, the others are in separate banks.
 */
export const ACTION_SLOTS = { stand: 0, move: 1, attack: 2, dead: 3, damage: 4 } as const;

export type ActionName = keyof typeof ACTION_SLOTS;

/** A flag takes its brightness from the map; the emperium, guardians and boxes look alike everywhere. */
export type LightingKind = 'flag' | 'emp';

const SUPPORTED_MODELS = new Map<string, LightingKind>([
    ['guildflag90_1', 'flag'],
    ['empelium90_0', 'emp'],
    ['kguardian90_7', 'emp'],
    ['aguardian90_8', 'emp'],
    ['sguardian90_9', 'emp'],
    ['treasurebox_2', 'emp'],
]);

/** The animation banks of a model, by the number at the end of its name, in the order in which they are fetched. */
const BANKS = new Map<number, readonly ActionName[]>([
    [2, ['dead', 'damage']],
    [7, ['attack', 'damage', 'dead', 'move']],
    [8, ['attack', 'damage', 'dead', 'move']],
    [9, ['attack', 'damage', 'dead', 'move']],
]);

export interface Bank {
    readonly name: ActionName;
    readonly path: string;
}

/** Whether the map changes the light on a model. Undefined for a model that the game does not draw. */
export const findLightingKind = (path: string) =>
    SUPPORTED_MODELS.get(path.toLowerCase().replace(/^.*[/\\]|\.[^./\\]*$/g, ''));

export function listBanks(modelPath: string): Bank[] {
    const number = Number(/_(\d+)\.gr2$/i.exec(modelPath)?.[1]);
    return (BANKS.get(number) ?? []).map((name) => ({ name, path: `${BANK_FOLDER}${number}_${name}.gr2` }));
}
