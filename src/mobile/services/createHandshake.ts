import { ServiceCommands } from '../kit/ServiceCommands';

const REPEAT_MS = 60_000;

interface HandshakeOptions {
    command(text: string): boolean;
    identity(): string | undefined;
    buildWord(): string | undefined;
    now(): number;
}

/** Tells the server that this HUD is there: for each character, and every minute. Returns the step of each second. */
export function createHandshake({ command, identity, buildWord, now }: HandshakeOptions): () => void {
    let announced: string | undefined;
    let repeatedAt = -Infinity;

    return () => {
        const playing = identity();
        const word = buildWord();
        if (!playing) announced = undefined;
        // A server that doesn't know the command would have the character say it aloud.
        if (!playing || !word) return;
        const ready = ServiceCommands.hudReady(word);
        if (playing !== announced && command(ready)) announced = playing;
        if (now() - repeatedAt > REPEAT_MS && command(ready)) repeatedAt = now();
    };
}
