import { Emitter } from '../../core/Emitter';

/** What a window begins for the player to type on: a whisper to somebody, or a line with an item's link, given as its tag. */
export type LineStart = { readonly receiver: string } | { readonly itemLink: string };

const begun = new Emitter<[start: LineStart]>();

/** The line that the player is typing. The chat box has its field. */
export const typedLine = {
    begin: (start: LineStart): void => begun.emit(start),
    onBegin: begun.on,
};
