import { Client } from '../../core/files/Client';
import { MemoryManager } from '../../core/files/MemoryManager';

/**
 * Loads game files that are needed only once, so they don't stay in the memory cache. With `onMissing`, the first
 * missing file ends the loading. Without it, the files are still passed on if all arrive later.
 */
export function takeRawFiles(
    names: readonly string[],
    use: (files: readonly ArrayBuffer[]) => void,
    onMissing?: () => void,
): void {
    const files: ArrayBuffer[] = [];
    let missingCount = names.length;
    let hasEnded = false;
    const onError =
        onMissing &&
        (() => {
            if (!hasEnded) onMissing();
            hasEnded = true;
        });
    names.forEach((name, place) => {
        const take = (file: unknown) => {
            files[place] = file as ArrayBuffer;
            if (--missingCount > 0 || hasEnded) return;
            for (const taken of names) MemoryManager.remove(undefined, taken);
            use(files);
        };
        Client.getFile(name, take, onError);
    });
}
