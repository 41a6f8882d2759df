/** Releases what a loaded file's "blob:" address holds; any other content has nothing to release. */
export function revokeAddress(content: unknown): void {
    if (typeof content === 'string' && content.startsWith('blob:')) URL.revokeObjectURL(content);
}
