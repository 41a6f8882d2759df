import { spans } from '../../core/state/spans';

/** A whisper whose answer has not come yet. */
export interface SentWhisper {
    readonly receiver: string;
    readonly msg: string;
    readonly sentAt: number;
    /** The chat has told of it already. */
    readonly isTold?: boolean;
    /** The player has closed the receiver's window meanwhile. */
    isWindowClosed?: boolean;
}

/** Whispers, and the names to block or allow, oldest first: the server's answers name nobody. */
export const unansweredTalk = spans.stay.keep(() => ({
    whispers: [] as SentWhisper[],
    blockNicks: [] as string[],
}));
