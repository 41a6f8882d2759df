import { ServiceCommands } from '../kit/ServiceCommands';

const REPEAT_MS = 60_000;

interface HandshakeOptions {
    command(text: string): boolean;
    identity(): string | undefined;
    buildWord(): string | undefined;
    now(): number;
}

/**
 * Tells the server that the player uses this HUD: once for each character, then every minute. Returns a function that
 * must run every second.
 */
export function createHandshake({ command, identity, buildWord, now }: HandshakeOptions): () => void {
    let announced: string | undefined;
    let repeatedAt = -Infinity;

    return () => {
        const playing = identity();
        const word = buildWord();
        if (!playing) announced = undefined;
        // The command contains a word that the operator has to set. Without it nothing is sent, since a server that
        // doesn't know the command would show it to everybody in the chat.
        if (!playing || !word) return;
        const ready = ServiceCommands.hudReady(word);
        if (playing !== announced && command(ready)) announced = playing;
        if (now() - repeatedAt > REPEAT_MS && command(ready)) repeatedAt = now();
    };
}
