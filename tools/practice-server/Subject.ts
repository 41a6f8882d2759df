import type { Connection } from './Connection';
import type { RequestReader } from './RequestReader';
import type { Player } from './world/Player';
import type { World } from './world/World';

/** A request: its id, its bytes with the id (-1 where it states its length), and what answers it. */
export type RequestRow<Asker> = readonly [id: number, size: number, answer: (asker: Asker, r: RequestReader) => void];

export type WebAnswer = (request: Request) => Response | Promise<Response>;

export interface Answers {
    /** What a character asks of the map server. */
    readonly requests?: readonly RequestRow<Player>[];
    /** What opens a connection to the map server, before anybody plays on it. */
    readonly entries?: readonly RequestRow<Connection>[];
    /** Chat lines by their first word, such as "@refine". They are given the rest of the line, and nobody hears them. */
    readonly commands?: Readonly<Record<string, (player: Player, words: string) => void>>;
    /** Web addresses. One that ends with "/" stands for all below it. */
    readonly paths?: Readonly<Record<string, WebAnswer>>;
}

/** Runs once for each world. Whatever else it returns beside its answers, others reach by `world.use`. */
export type Subject<Offer = unknown> = (world: World) => Answers & Offer;

/** Gives the rows their types and keeps the type of what the subject offers. */
export const subject = <Offer extends Answers & Record<string, unknown>>(
    start: (world: World) => Offer,
): Subject<Offer> => start;

/** For requests that want no answer. */
export const noAnswer = (): void => {};
