// The operator's settings, read before the game starts.
globalThis.WOConfig = {
    // One entry a game server: { display, address, port, packetver, langtype, renewal, socketProxy }.
    servers: [],
};
