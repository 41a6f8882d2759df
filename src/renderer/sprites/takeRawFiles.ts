import { Client } from '../../core/files/Client';
import { MemoryManager } from '../../core/files/MemoryManager';

/** Reads game files that are needed only once, so the memory cache drops them. Nothing when one cannot be had. */
export function takeRawFiles(names: readonly string[], callback: (files?: ArrayBuffer[]) => void): void {
    Client.getFiles(names, (...files) => {
        for (const name of names) MemoryManager.remove(undefined, name);
        callback(files.every((file) => file) ? (files as ArrayBuffer[]) : undefined);
    });
}
