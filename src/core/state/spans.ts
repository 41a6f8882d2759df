/**
 * A stretch of play that comes to an end, and then begins anew. Whatever is kept for it, or waits in it, says so where
 * it is declared:
 *
 *     const walk = spans.map.keep(() => ({ goal: undefined, cells: 0 }));   // state, made anew at each end
 *     spans.stay.onEnd(() => lines.clear());                                // anything else that has to go
 *     after(DELAY_MS, spans.map.bind(attack));                              // does nothing once this map has been left
 */
class Span {
    private readonly inner: Span | undefined;
    private turn = new AbortController();
    private readonly resets: (() => void)[] = [];
    private readonly releases = new Set<() => void>();

    constructor(inner?: Span) {
        this.inner = inner;
    }

    /** Aborted when the span ends as it is now: for `fetch`, for `listen`, and to look at after an `await`. */
    get signal(): AbortSignal {
        return this.turn.signal;
    }

    /** State whose fields are made anew, in place, at each end. */
    keep<State extends object>(create: () => State): State {
        const state = create();
        this.onEnd(() => Object.assign(state, create()));
        return state;
    }

    /** Runs at every end, for what a module declares once. */
    onEnd(reset: () => void): void {
        this.resets.push(reset);
    }

    /** Runs at the next end alone, for what has just been made; returns the way to take that back. */
    own(release: () => void): () => void {
        const entry = () => release();
        this.releases.add(entry);
        return () => this.releases.delete(entry);
    }

    /** A callback that does nothing once the span has ended. */
    bind<Values extends unknown[]>(callback: (...values: Values) => void): (...values: Values) => void {
        const { signal } = this;
        return (...values) => {
            if (!signal.aborted) callback(...values);
        };
    }

    /** Ends what lies inside first, then what was made last. One that fails is logged: the way out goes on. */
    end(): void {
        this.inner?.end();
        const { turn } = this;
        this.turn = new AbortController();
        turn.abort();
        const releases = [...this.releases].reverse();
        this.releases.clear();
        for (const release of [...releases, ...this.resets]) {
            try {
                release();
            } catch (error) {
                console.error('[Span] An end has failed', error);
            }
        }
    }
}

export type { Span };

const map = new Span();
const stay = new Span(map);
const account = new Span(stay);
const server = new Span(account);

/** The spans of play, each inside the one before it. */
export const spans = {
    /** One game server of the title screen, with its language, rules and files. */
    server,
    /** One login, until the login window or the title screen is back. */
    account,
    /** One character in the game. A change of map server and a connection that resumes go on with it. */
    stay,
    /** One map. A warp within it and a connection that resumes on it go on with it, though the units come anew. */
    map,
};
