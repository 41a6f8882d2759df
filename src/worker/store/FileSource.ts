import type { RawFile } from '../../core/files/ThreadMessages';

/** A place where game files lie. */
export interface FileSource {
    /** Nothing where it hasn't got the file, which has the next source asked. What it throws is the answer. */
    read(name: string): Promise<RawFile | undefined>;
    /** Corrects what the sources after it have found; those that can't list their files have no such function. */
    search?(pattern: RegExp, found: readonly string[]): string[];
}
