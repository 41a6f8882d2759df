import { Emitter } from '../../core/Emitter';
import { spans } from '../../core/state/spans';
import { ChatFilter } from './lineKinds';

/**
 * How many lines are kept for each filter, so that a long fight doesn't push out the talk. A tab of the chat box shows
 * at most this many lines of all its filters together.
 */
export const MAX_LINES = 400;

export interface ChatLine {
    /** The text with its colour codes and item links. */
    readonly text: string;
    /** Bits of `ChatType`, which give the line's colour. */
    readonly colorType: number | undefined;
    /** One of `ChatFilter`. */
    readonly filterType: number;
    /** A colour to use instead of the type's. */
    readonly color: string | undefined;
    /** Whether the text is markup. */
    readonly override: boolean;
}

/**
 * All chat lines since the character entered the game: talk, answers and notices. A window that is built later still
 * finds the earlier lines.
 */
class ChatLog {
    /** The lines in the order in which they arrived. */
    private readonly kept = new Set<ChatLine>();
    private readonly keptByFilter = new Map<number, ChatLine[]>();
    private readonly added = new Emitter<[line: ChatLine]>();
    /** Tells of every new line at once. */
    readonly onLine = this.added.on;

    /** The kept lines, oldest first. */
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
