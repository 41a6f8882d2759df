import { spans } from '../../core/state/spans';

/** A whisper that the server has not answered yet. */
export interface SentWhisper {
    readonly receiver: string;
    readonly msg: string;
    readonly sentAt: number;
    /** Whether the chat already shows this whisper. */
    readonly isTold?: boolean;
    /** Whether the player has closed the whisper window before the answer came. */
    isWindowClosed?: boolean;
}

/**
 * Whispers and block requests without an answer yet, oldest first. The server's answers name nobody, so they are
 * matched by order.
 */
export const unansweredTalk = spans.stay.keep(() => ({
    whispers: [] as SentWhisper[],
    blockNicks: [] as string[],
}));
