import { Emitter } from '../../core/Emitter';
import { spans } from '../../core/state/spans';

const DEFAULT_LIMIT = 20;

const createFacts = () => ({
    /** The room's id. The creator of a room learns it only when the room is changed. */
    id: undefined as number | undefined,
    title: '',
    limit: DEFAULT_LIMIT,
    /** 1 for a public room, 0 for one with a password. */
    type: 0,
    /** Undefined when somebody else has set the password. */
    password: undefined as string | undefined,
    count: 0,
    members: [] as readonly string[],
    owner: '',
});

type RoomFacts = Readonly<ReturnType<typeof createFacts>>;

class PlayerRoom {
    private known: RoomFacts = createFacts();
    private entered = false;
    private readonly changed = new Emitter();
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

    /**
     * Takes over news about the room; fields that are missing stay. News of a room that the player has left are
     * ignored.
     */
    learn(news: Partial<RoomFacts>): void {
        if (!this.entered) return;
        this.known = { ...this.known, ...news };
        this.changed.emit();
    }

    /** Forgets the room after the player has left or was removed. */
    leave(): void {
        if (!this.entered) return;
        this.entered = false;
        this.known = createFacts();
        this.changed.emit();
    }
}

export const chatRoom = new PlayerRoom();

spans.stay.onEnd(() => chatRoom.leave());
