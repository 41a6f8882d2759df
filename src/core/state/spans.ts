/**
 * A span is a period of play that ends and can begin anew, such as the time on one map. State that lasts for a span,
 * and callbacks that wait in it, are tied to it where they are declared:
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

    /** A signal that is aborted when the span ends: for `fetch`, for `listen`, and to check after an `await`. */
    get signal(): AbortSignal {
        return this.turn.signal;
    }

    /** Creates an object whose fields are reset, in place, each time the span ends. */
    keep<State extends object>(create: () => State): State {
        const state = create();
        this.onEnd(() => Object.assign(state, create()));
        return state;
    }

    /** Calls a function each time the span ends. For modules that subscribe once and stay. */
    onEnd(reset: () => void): void {
        this.resets.push(reset);
    }

    /** Calls a function when the span ends the next time only. Returns a function that cancels this. */
    own(release: () => void): () => void {
        const entry = () => release();
        this.releases.add(entry);
        return () => this.releases.delete(entry);
    }

    /** Wraps a callback so that it does nothing once the span has ended. */
    bind<Values extends unknown[]>(callback: (...values: Values) => void): (...values: Values) => void {
        const { signal } = this;
        return (...values) => {
            if (!signal.aborted) callback(...values);
        };
    }

    /**
     * Ends the inner spans first, then runs the cleanups, newest first. An error in one is logged, and the others still
     * run.
     */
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

/** The times on a server, with an account, with a character and on a map. Each lies inside the one before it. */
export const spans = {
    /** The time on one game server of the title screen, with its language, rules and files. */
    server,
    /** The time from a login until the login window or the title screen is back. */
    account,
    /** The time of one character in the game. It continues through a change of map server and a restored connection. */
    stay,
    /**
     * The time on one map. It continues through a warp within the map and a restored connection, though all units are
     * sent again.
     */
    map,
};
