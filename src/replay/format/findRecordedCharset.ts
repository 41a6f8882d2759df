import { serverCharset } from '../../core/text/serverCharset';

const KOREAN = 'windows-949';
/**
 * Code pages with Latin letters, where accented letters mostly stand alone. In other code pages, such as those for
 * Russian or Chinese, ordinary words would look like Korean ones.
 */
const LATIN_PAGE = /^windows-125[02478]$/;

/**
 * Whether all letters beyond ASCII are Hangul in the Korean code page. Only its common letters count, whose two bytes
 * are both beyond ASCII: otherwise "Ál" would be a Korean letter.
 */
function isKorean(text: Uint8Array): boolean {
    let hasHangul = false;
    for (let at = 0; at < text.length; at++) {
        const lead = text[at];
        if (lead < 0x80) continue;
        const trail = text[++at];
        const isHangul = lead === 0xa4 || (lead >= 0xb0 && lead <= 0xc8);
        const isSign = lead === 0xa1 || lead === 0xa2;
        if (!(trail > 0xa0 && trail < 0xff && (isHangul || isSign))) return false;
        hasHangul ||= isHangul;
    }
    return hasHangul;
}

/**
 * The code page of a text in a recording. It is that of the server on which the recording was made: the present one, or
 * a Korean one.
 */
export const findRecordedCharset = (text: Uint8Array): string =>
    LATIN_PAGE.test(serverCharset) && isKorean(text) ? KOREAN : serverCharset;
