/*
 * Splits the file into lines and stores the flags of each complete line as `moveInfo` on the item
 * that `ensureItem` returns.
 */
import { TextEncoding } from '../../core/bytes/TextEncoding';
import { serverCharset } from '../../core/text/serverCharset';
import { ensureItem } from '../ensureItem';
import { readDataFile } from './readDataFile';

const FILE_NAME = 'ItemMoveInfoV5.txt';
const FIELD_COUNT = 9;

function readLine(line: string): void {
    // A line with nothing but a comment becomes empty here and is skipped without a warning.
    const rules = line.split('//')[0].trim();
    if (!rules) return;
    const fields = rules.split(/\s+/);
    // This check comes before `ensureItem`, so a short line creates no item. Fields after the
    // ninth are ignored.
    if (fields.length < FIELD_COUNT) {
        console.warn('Invalid ItemMoveInfo line:', line);
        return;
    }
    const [itemId, ...flags] = fields;
    // The position alone decides which flag is meant, so the order of these names must match the
    // file's columns.
    const [Drop, Exchange, Storage, Cart, NPCSale, Mail, Auction, GuildStorage] = flags.map((flag) => flag === '1');
    const moveInfo = { Drop, Exchange, Storage, Cart, NPCSale, Mail, Auction, GuildStorage };
    ensureItem(itemId).moveInfo = moveInfo;
}

/** Reads the places to which each item may be moved: lines with an id and eight flags. */
export function loadItemMoveInfo(): Promise<void> {
    const read = (bytes: Uint8Array) => {
        for (const line of TextEncoding.decode(bytes, serverCharset).split(/\r?\n/)) readLine(line.trim());
    };
    return readDataFile(`data/${FILE_NAME}`, read, FILE_NAME);
}
