import { isShownReply, readServiceReply } from '../../player/chat/readServiceReply';

interface ChatLineConsumer {
    /** Handles a reply. True when the service has taken it, even if it came too late to be used. */
    consume(text: string): boolean;
}

const ORDER = ['vipPurchase', 'shop', 'battlePass', 'autoBattle', 'stamina', 'rewards'] as const;

const consumers: Partial<Record<(typeof ORDER)[number], ChatLineConsumer>> = {};

/** Passes the server's replies on to the services. Ordinary chat isn't passed on. */
export const ReplyRouter = {
    /** The services by name. Each adds itself when it is installed. */
    consumers,

    /** Handles a chat line. True when it was a reply that must not be shown in the chat. */
    consume(text: string): boolean {
        const reply = readServiceReply(text);
        if (!reply) return false;
        return ORDER.some((name) => consumers[name]?.consume(text)) || !isShownReply(reply);
    },
};
