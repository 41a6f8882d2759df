import type { ByteWriter } from '../sample-game/ByteWriter';
import type { PracticeGame } from './PracticeGame';
import type { RequestReader } from './RequestReader';

/** A request that a server knows: its id, its bytes with the id (-1 where they vary), and what answers it. */
export type Request = readonly [id: number, size: number, answer: (r: RequestReader) => void];

export type Send = (packet: ByteWriter) => void;

/** One client's connection to one of the servers. */
export interface ServerSession {
    readonly requests: readonly Request[];
    /** Runs once the connection has ended. */
    leave?(): void;
}

export type ServerSessionClass = new (game: PracticeGame, send: Send) => ServerSession;

/** For requests that want no answer. */
export const noAnswer = (): void => {};
