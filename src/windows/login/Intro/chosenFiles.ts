// Gives each file that the player picks or drops its path inside the game's folder.
import type { PickedFile } from '../../../core/files/Client';
import { listEntries } from './SavedFilesStore';

const FIRST_FOLDER = /^[^/\\]*[/\\]/;

const withPath = (file: File, fullPath: string): PickedFile => Object.assign(file, { fullPath });

export const readPickedFiles = (files: Iterable<File>): PickedFile[] =>
    [...files].map((file) =>
        file.webkitRelativePath ? withPath(file, file.webkitRelativePath.replace(FIRST_FOLDER, '')) : file,
    );

async function walk(entries: readonly FileSystemEntry[], cut: number): Promise<PickedFile[]> {
    const found = entries.map(async (entry) => {
        if (entry.isDirectory) return walk(await listEntries(entry as FileSystemDirectoryEntry), cut);
        const file = await new Promise<File>((resolve, reject) => (entry as FileSystemFileEntry).file(resolve, reject));
        return [withPath(file, entry.fullPath.slice(cut))];
    });
    return (await Promise.all(found)).flat();
}

/** Reads dropped files and folders. A folder that is dropped alone counts as the game's folder. */
export async function readDroppedFiles({ items, files }: Pick<DataTransfer, 'items' | 'files'>): Promise<PickedFile[]> {
    const entries = [...items].flatMap((item) => item.webkitGetAsEntry() ?? []);
    if (entries.length === 0) return [...files];
    const isOneFolder = entries.length === 1 && entries[0].isDirectory;
    return walk(entries, isOneFolder ? `/${entries[0].name}/`.length : '/'.length);
}
