/** Gets a line, and returns true when it takes it. */
type ServiceLineConsumer = (text: string) => boolean;

let consumers: readonly ServiceLineConsumer[] = [];

/**
 * The server's services answer through chat packets, in tagged lines that are not meant for the player's eyes. Handlers
 * offer the server's lines here before they show them, and never a line that another player wrote.
 */
export const ServiceLines = {
    /**
     * Adds a consumer, and returns a function that removes it. Consumers are asked in the order in which they were
     * added.
     */
    add(consumer: ServiceLineConsumer): () => void {
        consumers = [...consumers, consumer];
        return () => {
            consumers = consumers.filter((other) => other !== consumer);
        };
    },

    /** Offers a line to the consumers. True when one has taken it; the line is then shown nowhere. */
    offer(text: string): boolean {
        return consumers.some((consume) => {
            try {
                return consume(text);
            } catch (error) {
                console.error('[ServiceLines] consumer error', error);
                return false;
            }
        });
    },

    /**
     * Like `offer`, for a channel in which players write too. A player's line always begins with the name: "Name :
     * text".
     */
    offerUnsigned: (text: string): boolean => !text.includes(' : ') && ServiceLines.offer(text),
};
