import { TextEncoding } from '../../core/bytes/TextEncoding';

/**
 * Trims a name. World, ground and effect files hold names as one character a byte, while archives show them as
 * windows-1252, which differs in these characters.
 */
export const cleanName = (name: string): string =>
    name.trim().replace(/[\u0080-\u009f]/g, (character) => TextEncoding.decodeString(character));

/** The form in which the indexes of shipped and patched files hold their names. */
export const normalizeName = (name: string): string => cleanName(name).replaceAll('\\', '/').toLowerCase();
