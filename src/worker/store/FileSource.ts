import type { RawFile } from '../../core/files/ThreadMessages';

/** A list of files that comes with them. */
export interface FileIndex {
    /** Another one once the files may have changed. */
    readonly version: string;
    /** By normalised name; null for a file that is taken away from the sources after this one. */
    readonly files: Readonly<Record<string, unknown>>;
}

/** Says that a file is there, but was lost on its way: it may come when it is asked for again. */
export class LostFileError extends Error {}

/** A place where game files lie. */
export interface FileSource {
    /** Nothing where it hasn't got the file, which has the next source asked. What it throws is the answer. */
    read(name: string): Promise<RawFile | undefined>;
    /** Corrects what the sources after it have found; those that can't list their files have no such function. */
    search?(pattern: RegExp, found: readonly string[]): string[];
    /** Of those that have one; archives have their directories instead. */
    readIndex?(): Promise<FileIndex>;
}
