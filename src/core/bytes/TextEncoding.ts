import { legacyEncoder } from './legacyEncoder';

type Encode = (text: string) => Uint8Array;

const DEFAULT_CHARSET = 'windows-1252';
const QUIET_CHARSETS = ['windows-1252', 'windows-949', 'windows-1251', 'windows-932'];
const WARNING_STYLE = 'font-weight:bold;color:red;font-size:14px';
const REPLACEMENT_CHARACTER = '\ufffd';

/** Platform names of code pages for which the game uses another name. */
const PLATFORM_NAMES: Record<string, string> = { 'windows-932': 'shift_jis' };

const CHARSET_BY_LANGTYPE: Record<number, string> = {
    0: 'windows-949',
    1: 'windows-1252',
    2: 'shift-jis',
    3: 'gbk',
    4: 'big5',
    5: 'windows-874',
    14: 'windows-1251',
    15: 'windows-1258',
    18: 'windows-1252',
    19: 'windows-1256',
    160: 'windows-1250',
    161: 'windows-1253',
    162: 'windows-1254',
    163: 'windows-1255',
    164: 'windows-1257',
    240: 'utf-8',
    241: 'utf-16le',
    242: 'utf-16be',
};

const decoders = new Map<string, TextDecoder | undefined>();
const encoders = new Map<string, Encode>();

/** The decoder of a code page, or undefined when the platform has none. */
function findDecoder(charset: string): TextDecoder | undefined {
    if (!decoders.has(charset)) {
        try {
            decoders.set(charset, new TextDecoder(PLATFORM_NAMES[charset] ?? charset));
        } catch {
            decoders.set(charset, undefined);
        }
    }
    return decoders.get(charset);
}

function decodeWith(decoder: TextDecoder, bytes: Uint8Array): string {
    // Some Node versions decode windows-1252 as Latin-1 unless it comes as a stream.
    return decoder.decode(bytes, { stream: decoder.encoding === 'windows-1252' });
}

function encodeUtf16(text: string, isLittleEndian: boolean): Uint8Array {
    const view = new DataView(new ArrayBuffer(text.length * 2));
    for (let i = 0; i < text.length; i++) view.setUint16(i * 2, text.charCodeAt(i), isLittleEndian);
    return new Uint8Array(view.buffer);
}

function createEncoder(decoder: TextDecoder): Encode {
    switch (decoder.encoding) {
        case 'utf-8': {
            const encoder = new TextEncoder();
            return (text) => encoder.encode(text);
        }
        case 'utf-16le':
            return (text) => encodeUtf16(text, true);
        case 'utf-16be':
            return (text) => encodeUtf16(text, false);
        default:
            return legacyEncoder(decoder.encoding, (bytes) => decodeWith(decoder, bytes));
    }
}

function encodeWith(decoder: TextDecoder, text: string): Uint8Array {
    let encode = encoders.get(decoder.encoding);
    if (!encode) {
        encode = createEncoder(decoder);
        encoders.set(decoder.encoding, encode);
    }
    return encode(text);
}

/** Converts between the game's bytes and texts. A failure is logged and gives an empty result. */
export const TextEncoding = {
    userCharset: DEFAULT_CHARSET,
    warned: false,

    /** Sets the user's code page, which is used wherever none is named. */
    setCharset(name: string): void {
        if (!QUIET_CHARSETS.includes(name) && !this.warned) {
            this.warned = true;
            console.warn(
                `%c[Warning] You are using a ${name} charset. \n` +
                    'If you have some charset problem set WOConfig.servers[<index>].disableKorean to true ' +
                    'or use a proper charset !',
                WARNING_STYLE,
            );
        }
        if (findDecoder(name)) this.userCharset = name;
        else console.error(`[TextEncoding.setCharset] Invalid charset: "${name}".`);
    },

    encode(text: string, charset?: string): Uint8Array {
        if (typeof text !== 'string') {
            console.error(`[TextEncoding.encode] Invalid input type: ${typeof text}`);
            return new Uint8Array(0);
        }
        const decoder = findDecoder(charset ?? this.userCharset);
        if (!decoder) {
            console.error(`[TextEncoding.encode] Invalid charset: "${charset}".`, text);
            return new Uint8Array(0);
        }
        return encodeWith(decoder, text);
    },

    /**
     * Decodes bytes as a text. For "utf-8", bytes that are no valid UTF-8 are decoded in `otherCharset`, by default the
     * user's code page.
     */
    decode(bytes: Uint8Array, charset?: string, otherCharset?: string): string {
        if (!(bytes instanceof Uint8Array)) {
            console.error(`[TextEncoding.decode] Invalid input type: ${typeof bytes}`);
            return '';
        }
        const decoder = findDecoder(charset ?? this.userCharset);
        if (!decoder) {
            console.error(`[TextEncoding.decode] Invalid charset: "${charset}".`, bytes);
            return '';
        }
        const text = decodeWith(decoder, bytes);
        const isOtherCharset = charset === 'utf-8' && text.includes(REPLACEMENT_CHARACTER);
        return isOtherCharset ? this.decode(bytes, otherCharset) : text;
    },

    /**
     * Decodes a file of many texts, each followed by a separator (an ASCII character). All are decoded in one call,
     * which is faster; if one is damaged, each is decoded by itself, so that the others stay readable.
     */
    decodeAll(bytes: Uint8Array, separator: string, charset?: string, otherCharset?: string): string {
        const decoder = findDecoder(charset ?? this.userCharset);
        const text = decoder ? decodeWith(decoder, bytes) : REPLACEMENT_CHARACTER;
        if (!text.includes(REPLACEMENT_CHARACTER)) return text;
        const texts: string[] = [];
        for (let start = 0; start <= bytes.length; ) {
            const next = bytes.indexOf(separator.charCodeAt(0), start);
            const end = next < 0 ? bytes.length : next;
            texts.push(this.decode(bytes.subarray(start, end), charset, otherCharset));
            start = end + 1;
        }
        return texts.join(separator);
    },

    /** Decodes a text in which each character stands for one byte. */
    decodeString(byteText: string | undefined, charset?: string): string {
        if (!byteText) return '';
        return this.decode(
            Uint8Array.from(byteText, (character) => character.charCodeAt(0)),
            charset,
        );
    },

    /** The code page of the texts that a server sends, by its language number. */
    detectEncodingByLangtype(langType: number, disableKorean = false): string {
        return disableKorean ? DEFAULT_CHARSET : (CHARSET_BY_LANGTYPE[langType] ?? DEFAULT_CHARSET);
    },
};
