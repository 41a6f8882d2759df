import { Emitter } from '../../core/Emitter';
import { spans } from '../../core/state/spans';
import { ChatFilter } from './lineKinds';

/** Of each filter, so that a long fight pushes no talk out; a tab of the chat box has no more in all. */
export const MAX_LINES = 400;

/** A line as its writer gave it. */
export interface ChatLine {
    /** With its colour codes and item links. */
    readonly text: string;
    /** Bits of `ChatType`. */
    readonly colorType: number | undefined;
    /** One of `ChatFilter`. */
    readonly filterType: number;
    /** Stands in for the colour of the type. */
    readonly color: string | undefined;
    /** The text is markup. */
    readonly override: boolean;
}

/** What the player is told in running text: talk, answers and notices. Whoever shows it may come later than its lines. */
class ChatLog {
    /** In the order of their coming. */
    private readonly kept = new Set<ChatLine>();
    private readonly keptByFilter = new Map<number, ChatLine[]>();
    private readonly added = new Emitter<[line: ChatLine]>();
    /** Tells of every line at once. */
    readonly onLine = this.added.on;

    /** The newest lines of this stay, oldest first. */
    get lines(): readonly ChatLine[] {
        return [...this.kept];
    }

    /**
     * Adds a line, to the public log unless a filter is given. It is plain text unless `override` says that it is
     * markup, which then may hold a player's or server's text only through `escapeHTML` or `messageToHTML`.
     */
    add(text: string, colorType?: number, filterType?: number, color?: string | null, override = false): void {
        const filter = filterType ?? ChatFilter.PUBLIC_LOG;
        const line = { text, colorType, filterType: filter, color: color || undefined, override };
        const alike = this.keptByFilter.get(filter) ?? [];
        this.keptByFilter.set(filter, alike);
        this.kept.add(line);
        alike.push(line);
        if (alike.length > MAX_LINES) this.kept.delete(alike.shift() ?? line);
        this.added.emit(line);
    }

    clear(): void {
        this.kept.clear();
        this.keptByFilter.clear();
    }
}

export const chatLog = new ChatLog();

spans.stay.onEnd(() => chatLog.clear());
