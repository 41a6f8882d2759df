import accounts from './accounts.json' with { type: 'json' };
import type { Feed } from './feeds';
import type { CharacterSettings } from './world/Player';

/** The client dates whose packets the servers speak. With the older ones, a player can only walk about alone. */
export const CLIENT_DATES = [20_250_716, 20_180_620, 20_031_223] as const;
export type ClientDate = (typeof CLIENT_DATES)[number];

export const LOCALHOST = [127, 0, 0, 1] as const;
/** The ports of the servers. Over a WebSocket a client names them behind the address of the one real port. */
export const PORTS = { account: 6900, character: 6121, map: 5121, otherMap: 5122 } as const;
export type Role = keyof typeof PORTS;

export interface AccountSettings {
    readonly user: string;
    readonly password: string;
    /** The account's sex: 0 female, 1 male. */
    readonly sex: number;
    /** Birth date as yyyymmdd. The player has to enter it to delete a character. */
    readonly birthDate: string;
    /**
     * A PIN of four digits. With an empty text, the player has to choose one. Without this field, no PIN is asked for.
     */
    readonly pin?: string;
    readonly characters: readonly CharacterSettings[];
}

export interface PracticeSettings {
    readonly clientDate: ClientDate;
    readonly feed: Feed;
    readonly accounts: readonly AccountSettings[];
    /** The client's `pinMultiplier` and `pinAddend`; needed once an account has a PIN. */
    readonly pinKeys?: { readonly multiplier: number; readonly addend: number };
    readonly deletionWaitSeconds: number;
    /** Whether monsters live on the maps from the start. */
    readonly wildlife: boolean;
    /** Whether every login begins with the conversation about the daily reward. */
    readonly greetsWithReward: boolean;
    /** Takes a line for every request that is unknown or wrong, and for every fault of a subject. */
    report(line: string): void;
}

export const DEFAULT_SETTINGS: PracticeSettings = {
    clientDate: CLIENT_DATES[0],
    feed: 'packets',
    accounts,
    deletionWaitSeconds: 0,
    wildlife: true,
    greetsWithReward: false,
    report: (line) => console.error(line),
};
