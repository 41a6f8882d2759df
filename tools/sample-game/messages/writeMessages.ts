/** Texts by their ids. The file has no way to hold "#", and its letters are those of the western code page. */
export type Messages = Readonly<Record<number, string>>;

/**
 * Writes the message file, in which a text's position is its id. If two subjects have a text for the same id, the first
 * one counts. An unused id gets the text that the game shows without this file, so that it is noticed.
 */
export function writeMessages(subjects: readonly Messages[]): Uint8Array {
    const texts: string[] = Object.assign([], ...subjects.toReversed());
    const lines = Array.from(texts, (text, id) => `${text?.replaceAll('#', '') ?? `NO MSG ${id}`}#\r\n`);
    return Uint8Array.from(lines.join(''), (letter) => letter.charCodeAt(0));
}
