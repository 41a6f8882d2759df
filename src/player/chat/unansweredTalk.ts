import { spans } from '../../core/state/spans';

/** A whisper that the server has not answered yet. */
export interface SentWhisper {
    readonly receiver: string;
    readonly msg: string;
    readonly sentAt: number;
    /** Whether the chat already shows this whisper. */
    readonly isTold?: boolean;
    /**
     * Whether the answer opens no whisper window: the player has closed it since, or has sent the whisper from another
     * place.
     */
    opensNoWindow?: boolean;
}

/** A line to a channel that the server may not have handled yet. */
export interface SentLine {
    readonly text: string;
}

/**
 * Whispers and block requests without an answer yet, oldest first. The server's answers name nobody, so they are
 * matched by order.
 */
export const unansweredTalk = spans.stay.keep(() => ({
    whispers: [] as SentWhisper[],
    blockNicks: [] as string[],
    /** Lines get no answer, so the map server is asked whether it has handled them. */
    lines: new Set<SentLine>(),
}));
