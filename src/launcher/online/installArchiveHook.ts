/*
 * Gives the client a function that returns the chosen files together with `accept`, which turns
 * the number of opened archives into a yes or no and calls one of the two callbacks.
 */
import type { Client } from '../../core/files/Client';
import type { ConfigStore } from '../../core/state/ConfigStore';
import { REPAIR_ADVICE } from '../patcher/repairAdvice';

/**
 * Makes the file client open exactly the archives that the launcher has chosen, if any. The game starts only if all of
 * them open.
 */
export function installArchiveHook(
    client: Pick<typeof Client, 'chooseArchives'>,
    config: Pick<typeof ConfigStore, 'set'>,
    getArchives: () => readonly File[] | undefined,
    onError: (message: string, title?: string) => void,
    onLoaded: (names: readonly string[]) => void,
): void {
    client.chooseArchives = () => {
        // The choice is read at each call, and copied so that the total used in `accept` can't
        // change afterwards.
        const files = [...(getArchives() ?? [])];
        if (files.length === 0) return undefined;
        const names = files.map(({ name }) => name);
        config.set('dpkList', names);
        const accept = (opened: number, error?: string | null) => {
            // An error outweighs the count: even with 3 of 3 opened, the result is false and
            // `onLoaded` isn't called.
            if (error) {
                onError(`${error}. ${REPAIR_ADVICE}`, 'Could not open game patches');
                return false;
            }
            const counts = `Only ${opened} of ${files.length} game archives could be opened.`;
            if (opened === files.length) onLoaded(names);
            else onError(`${counts} Select the complete archives again.`);
            return opened === files.length;
        };
        return { files, accept };
    };
}
