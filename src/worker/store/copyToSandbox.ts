import type { SaveProgress } from '../../core/files/ThreadMessages';
import { cachePath } from './cachePath';
import type { Sandbox } from './Sandbox';

/** Files are first written here and moved to the root when all are complete. So an unfinished copy is never used. */
const UPLOAD_FOLDER = '/__tmp_upload/';
const PROGRESS_INTERVAL_MS = 100;

/** A chosen file with its path inside the chosen folder. */
export type StoredFile = File & { readonly _path: string };

const describeProgress = (loaded: number, total: number) => ({
    total,
    loaded,
    perc: (total > 0 ? (loaded / total) * 100 : 100).toFixed(2),
});

function createUploadFolders(sandbox: Sandbox, files: readonly StoredFile[]): void {
    const folders = new Set<string>();
    for (const { _path } of files) {
        let end = _path.lastIndexOf('/');
        while (end > 0 && !folders.has(_path.slice(0, end))) {
            folders.add(_path.slice(0, end));
            end = _path.lastIndexOf('/', end - 1);
        }
    }
    sandbox.createFolder(UPLOAD_FOLDER);
    sandbox.createFolder(UPLOAD_FOLDER + cachePath(''));
    for (const folder of [...folders].sort()) sandbox.createFolder(UPLOAD_FOLDER + cachePath(folder));
}

/** Copies files into an empty sandbox. Returns false when the copy was cancelled. */
export async function copyToSandbox(
    sandbox: Sandbox,
    files: readonly StoredFile[],
    isWanted: () => boolean,
    onprogress: (progress: SaveProgress) => void,
): Promise<boolean> {
    const totalBytes = files.reduce((total, file) => total + file.size, 0);
    let writtenBytes = 0;
    let reportedAt = performance.now();
    createUploadFolders(sandbox, files);
    for (const file of files) {
        await sandbox.writeFile(UPLOAD_FOLDER + cachePath(file._path), file, (loaded) => {
            const now = performance.now();
            if (!isWanted() || now - reportedAt < PROGRESS_INTERVAL_MS) return;
            reportedAt = now;
            onprogress({
                filename: file.name,
                filePath: file._path,
                file: describeProgress(loaded, file.size),
                total: describeProgress(writtenBytes + loaded, totalBytes),
            });
        });
        if (!isWanted()) return false;
        writtenBytes += file.size;
    }
    sandbox.moveToRoot(UPLOAD_FOLDER);
    sandbox.remove(UPLOAD_FOLDER);
    return true;
}
