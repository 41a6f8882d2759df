type Write = (bytes: Uint8Array) => void;

/** How long a packet may wait for others to go with. */
export const LUMP_MS = 40;

/** The ways in which the packets reach the client: each by itself, byte by byte, or several at once. */
export const feeds = {
    packets: (write: Write): Write => write,

    bytes: (write: Write): Write => {
        return (packet) => {
            for (const byte of packet) write(Uint8Array.of(byte));
        };
    },

    lumps: (write: Write): Write => {
        const lump: Uint8Array[] = [];
        return (packet) => {
            if (lump.push(packet) === 1) setTimeout(() => write(Buffer.concat(lump.splice(0))), LUMP_MS);
        };
    },
};

export type Feed = keyof typeof feeds;
