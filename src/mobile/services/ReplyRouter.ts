import { isShownReply, readServiceReply } from '../../windows/chat/readServiceReply';

interface ChatLineConsumer {
    /** True for a line that is taken, also one that is ignored as stale. */
    consume(text: string): boolean;
}

const ORDER = ['vipPurchase', 'shop', 'battlePass', 'autoBattle', 'stamina', 'rewards'] as const;

const consumers: Partial<Record<(typeof ORDER)[number], ChatLineConsumer>> = {};

/** Hands the server's replies to the services. They see no ordinary chat. */
export const ReplyRouter = {
    /** Each service puts itself into its place. */
    consumers,

    /** True when the line is to be shown nowhere. */
    consume(text: string): boolean {
        const reply = readServiceReply(text);
        if (!reply) return false;
        return ORDER.some((name) => consumers[name]?.consume(text)) || !isShownReply(reply);
    },
};
