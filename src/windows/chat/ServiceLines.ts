/** Answers true for a line that it has taken. */
type ServiceLineConsumer = (text: string) => boolean;

let consumers: readonly ServiceLineConsumer[] = [];

/**
 * The server's services answer through chat packets, in tagged lines that are not meant for the player's eyes. Handlers
 * offer the server's lines here before they show them, and never a line that another player wrote.
 */
export const ServiceLines = {
    /** Consumers are asked in the order of their adding. Returns the way to take one out. */
    add(consumer: ServiceLineConsumer): () => void {
        consumers = [...consumers, consumer];
        return () => {
            consumers = consumers.filter((other) => other !== consumer);
        };
    },

    /** True when a consumer has taken the line, which is then shown nowhere. */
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

    /** For a channel that players write in too. Their lines always bear their names: "Name : text". */
    offerUnsigned: (text: string): boolean => !text.includes(' : ') && ServiceLines.offer(text),
};
