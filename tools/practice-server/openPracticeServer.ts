/*
 * Opens a practice server together with its socket proxy and prints what a player needs to
 * connect. It tries the fixed ports first and, if one is taken, starts over with a new server on
 * free ports.
 */
import { PracticeServer } from './PracticeServer';
import { PORTS, type PracticeSettings } from './settings';

const PROXY_PORT = 6950;

/**
 * Starts a server for playing by hand, and prints its address and accounts. If another copy has the usual ports, it
 * uses free ones.
 */
export async function openPracticeServer(settings: Partial<PracticeSettings> = {}) {
    const listen = async (port?: number) => {
        // The caller's settings come last, so they can turn the reward off.
        const server = new PracticeServer({ greetsWithReward: true, ...settings });
        try {
            return { server, socketProxy: await server.listen(port) };
        } catch (error) {
            // Releases whatever the failed attempt had opened before the error goes on to the
            // caller.
            await server.close();
            throw error;
        }
    };
    // Only a taken port leads to a second attempt, whose own errors reach the caller.
    const opened = await listen(PROXY_PORT).catch((error: NodeJS.ErrnoException) => {
        if (error.code !== 'EADDRINUSE') throw error;
        console.log(`The ports ${Object.values(PORTS).join(', ')} or ${PROXY_PORT} are taken, so others are used.`);
        return listen();
    });
    const { world, tcpPorts } = opened.server;
    const { clientDate, accounts } = world.settings;
    console.log(
        `\nPractice server  127.0.0.1:${tcpPorts.account}, packetver ${clientDate}, socketProxy ${opened.socketProxy}`,
    );
    for (const { user, password } of accounts) console.log(`Account          ${user}, password ${password}`);
    return opened;
}
