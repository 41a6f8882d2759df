import { TextEncoding } from '../../core/bytes/TextEncoding';

/**
 * Cleans a name. World, ground and effect files store names with one character for each byte, archives in windows-1252.
 * The two differ in these characters.
 */
export const cleanName = (name: string): string =>
    name.trim().replace(/[\u0080-\u009f]/g, (character) => TextEncoding.decodeString(character));

/** A name as the indexes of shipped and patched files store it. */
export const normalizeName = (name: string): string => cleanName(name).replaceAll('\\', '/').toLowerCase();
