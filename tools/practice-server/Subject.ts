import type { Connection } from './Connection';
import type { RequestReader } from './RequestReader';
import type { Player } from './world/Player';
import type { World } from './world/World';

/**
 * A kind of request: its id, its length in bytes with the id (-1 if each request states its own length), and the
 * function that answers it.
 */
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
    /** Answers to web requests, by the path of the address. A path that ends with "/" includes all paths below it. */
    readonly paths?: Readonly<Record<string, WebAnswer>>;
}

/**
 * One part of the practice server, such as mail or guilds. It is a function that runs once for each world and returns
 * the answers to this part's requests. Whatever else it returns is for other subjects, which get it by `world.use`.
 */
export type Subject<Offer = unknown> = (world: World) => Answers & Offer;

/** Declares a subject, so that TypeScript knows the types of its answers and of what it returns for other subjects. */
export const subject = <Offer extends Answers & Record<string, unknown>>(
    start: (world: World) => Offer,
): Subject<Offer> => start;

export const noAnswer = (): void => {};
