declare const FileReaderSync: new () => { readAsArrayBuffer(blob: Blob): ArrayBuffer };

/** Reads a blob without waiting, which browsers allow only in workers. */
export const readBlobSync = (blob: Blob): ArrayBuffer => new FileReaderSync().readAsArrayBuffer(blob);
