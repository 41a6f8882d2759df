import { after } from './after';

const FIRST_PAUSE_MS = 1_000;
const LONGEST_PAUSE_MS = 8_000;
const LOST = 'A part of the game could not be loaded. Check your connection, then try again.';

/** Loads a module or a worker of the game, and tries again a few times when the connection fails. */
export async function loadCode<Code>(load: () => Promise<Code>): Promise<Code> {
    for (let pauseMs = FIRST_PAUSE_MS; ; pauseMs *= 2) {
        try {
            return await load();
        } catch (cause) {
            if (pauseMs > LONGEST_PAUSE_MS) throw new Error(LOST, { cause });
        }
        await new Promise<void>((resolve) => after(pauseMs, resolve));
    }
}
