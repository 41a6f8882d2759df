declare const FileReaderSync: new () => { readAsArrayBuffer(blob: Blob): ArrayBuffer };

/** Reads a blob at once, which the platform allows in workers only. */
export const readBlobSync = (blob: Blob): ArrayBuffer => new FileReaderSync().readAsArrayBuffer(blob);
