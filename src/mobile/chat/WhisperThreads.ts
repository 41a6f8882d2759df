const MAX_THREADS = 40;
const MAX_MESSAGES = 60;

interface WhisperMessage {
    readonly dir: 'in' | 'out' | 'error';
    readonly text: string;
}

interface WhisperThread {
    readonly name: string;
    readonly messages: WhisperMessage[];
    unread: number;
}

/** The whispers since the app was started, grouped by the other player. */
export class WhisperThreads {
    /** The threads by the other player's name; the one with the newest message is last. */
    private readonly byName = new Map<string, WhisperThread>();

    get unread(): number {
        return this.listRecent().reduce((sum, thread) => sum + thread.unread, 0);
    }

    find(name: string): WhisperThread | undefined {
        return this.byName.get(name);
    }

    listRecent(): WhisperThread[] {
        return [...this.byName.values()].reverse();
    }

    add(name: string, message: WhisperMessage): void {
        const thread = this.find(name) ?? { name, messages: [], unread: 0 };
        this.byName.delete(name);
        this.byName.set(name, thread);
        const [oldest] = this.byName.keys();
        if (this.byName.size > MAX_THREADS) this.byName.delete(oldest);
        if (thread.messages.push(message) > MAX_MESSAGES) thread.messages.shift();
        if (message.dir === 'in') thread.unread++;
    }

    markRead(name: string): void {
        const thread = this.find(name);
        if (thread) thread.unread = 0;
    }
}
