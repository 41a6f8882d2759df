import type { Hand } from './Hand';

/** Something that must happen once, however often its buttons are pressed. */
export interface Deed {
    /** The ids of the request, and of the answer that only tells how it went; some requests have none. */
    readonly ids: readonly [request: number, answer?: number];
    /** Brings the player to the place of the first button. */
    prepare(hand: Hand): Promise<unknown>;
    readonly buttons: readonly string[];
    /** The button that closes the windows which are left open. */
    readonly close?: string;
    /** Compares further values on which the server and the window must agree. */
    check?(hand: Hand): Promise<void>;
    /** An error message that the player must get. */
    readonly dueComplaint?: RegExp;
    /** Whether the answer must always come, because the client removes an item only when it arrives. */
    readonly needsAnswer?: boolean;
}

export type Deeds = Readonly<Record<string, Deed>>;

export const FIRST_BOX_BUTTON = '#WinPrompt .btn >> nth=0';
