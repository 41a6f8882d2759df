import { Emitter } from '../../core/Emitter';
import { spans } from '../../core/state/spans';

const DEFAULT_LIMIT = 20;

const createFacts = () => ({
    /** Whoever creates a room first hears of its id when it changes. */
    id: undefined as number | undefined,
    title: '',
    limit: DEFAULT_LIMIT,
    /** 1 is public, 0 has a password. */
    type: 0,
    /** Undefined in a room whose password somebody else has set. */
    password: undefined as string | undefined,
    count: 0,
    members: [] as readonly string[],
    owner: '',
});

type RoomFacts = Readonly<ReturnType<typeof createFacts>>;

/** The chat room that the player is in. */
class PlayerRoom {
    private known: RoomFacts = createFacts();
    private entered = false;
    private readonly changed = new Emitter();
    /** Tells after every change. */
    readonly onChange = this.changed.on;

    get facts(): RoomFacts {
        return this.known;
    }

    get isEntered(): boolean {
        return this.entered;
    }

    enter(facts: Partial<RoomFacts>): void {
        this.entered = true;
        this.known = { ...createFacts(), ...facts };
        this.changed.emit();
    }

    /** What the news lack stays as it is. The server may still tell of a room that has been left. */
    learn(news: Partial<RoomFacts>): void {
        if (!this.entered) return;
        this.known = { ...this.known, ...news };
        this.changed.emit();
    }

    /** The player has gone, or has been sent out. */
    leave(): void {
        if (!this.entered) return;
        this.entered = false;
        this.known = createFacts();
        this.changed.emit();
    }
}

export const chatRoom = new PlayerRoom();

spans.stay.onEnd(() => chatRoom.leave());
