import { Emitter } from '../../core/Emitter';

/** Something that begins the player's next line: the receiver of a whisper, or a link to an item. */
export type LineStart = { readonly receiver: string } | { readonly itemLink: string };

const begun = new Emitter<[start: LineStart]>();

/** The line that the player is typing. The chat box has its field. */
export const typedLine = {
    begin: (start: LineStart): void => begun.emit(start),
    onBegin: begun.on,
};
