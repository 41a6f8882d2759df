import { Emitter } from '../../core/Emitter';

/** A start for the line that the player types: a whisper's receiver, or an item link as a tag. */
export type LineStart = { readonly receiver: string } | { readonly itemLink: string };

const begun = new Emitter<[start: LineStart]>();

/** The line that the player is typing. The chat box has its field. */
export const typedLine = {
    begin: (start: LineStart): void => begun.emit(start),
    onBegin: begun.on,
};
