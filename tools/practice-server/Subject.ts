import type { Connection } from './Connection';
import type { RequestReader } from './RequestReader';
import type { Player } from './world/Player';
import type { World } from './world/World';

/** A request: its id, its bytes with the id (-1 where it states its length), and what answers it. */
export type RequestRow<Asker> = readonly [id: number, size: number, answer: (asker: Asker, r: RequestReader) => void];

export type WebAnswer = (request: Request) => Response | Promise<Response>;

export interface Answers {
    /** Requests of a character to the map server. */
    readonly requests?: readonly RequestRow<Player>[];
    /** Requests that open a connection to the map server, before a character is on it. */
    readonly entries?: readonly RequestRow<Connection>[];
    /**
     * Chat commands by their first word, such as "@refine". They get the rest of the line, which other players don't
     * see.
     */
    readonly commands?: Readonly<Record<string, (player: Player, words: string) => void>>;
    /** Web addresses. One that ends with "/" includes all addresses below it. */
    readonly paths?: Readonly<Record<string, WebAnswer>>;
}

/**
 * A function that runs once for each world and returns the answers to requests. Other subjects get everything else that
 * it returns by `world.use`.
 */
export type Subject<Offer = unknown> = (world: World) => Answers & Offer;

/** Gives the rows their types and keeps the type of what the subject offers. */
export const subject = <Offer extends Answers & Record<string, unknown>>(
    start: (world: World) => Offer,
): Subject<Offer> => start;

export const noAnswer = (): void => {};
