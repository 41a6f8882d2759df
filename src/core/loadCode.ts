import { after } from './after';
import { Emitter } from './Emitter';

const FIRST_PAUSE_MS = 1_000;
const LONGEST_PAUSE_MS = 8_000;
const LOST = 'A part of the game could not be loaded. Check your connection, then try again.';

const outdated = new Emitter();
/** Tells that a part of the game is gone because the server has a newer version than this page. */
export const onOutdated = outdated.on;

const findEntryScript = (page: Document) => page.querySelector('script[type=module][src]')?.getAttribute('src');

async function isOutdated(): Promise<boolean> {
    try {
        const response = await fetch('/index.html', { cache: 'no-store' });
        const current = new DOMParser().parseFromString(await response.text(), 'text/html');
        const script = findEntryScript(current);
        return response.ok && script !== undefined && script !== findEntryScript(document);
    } catch {
        return false; // Without a connection, nothing is known of a new version.
    }
}

/** Loads a module or a worker of the game, and tries again a few times when the connection fails. */
export async function loadCode<Code>(load: () => Promise<Code>): Promise<Code> {
    for (let pauseMs = FIRST_PAUSE_MS; ; pauseMs *= 2) {
        try {
            return await load();
        } catch (cause) {
            if (pauseMs > LONGEST_PAUSE_MS) {
                if (await isOutdated()) outdated.emit();
                throw new Error(LOST, { cause });
            }
        }
        await new Promise<void>((resolve) => after(pauseMs, resolve));
    }
}
