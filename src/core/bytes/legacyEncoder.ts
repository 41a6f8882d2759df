type Encode = (text: string) => Uint8Array;
type Decode = (bytes: Uint8Array) => string;

const UNKNOWN_CHARACTER = 0x3f; // "?"
const LINE_FEED = 0x0a; // separates the decoded characters, as no code page uses it inside one

/**
 * Code pages with characters of two bytes. `firstLead` is the lowest first byte of such a character. Characters that
 * begin with one of `skippedLeads` also have another code, which is the one to write.
 */
const DOUBLE_BYTE: Record<string, { firstLead: number; skippedLeads: readonly number[] }> = {
    'euc-kr': { firstLead: 0x81, skippedLeads: [] },
    shift_jis: { firstLead: 0x81, skippedLeads: [0xed, 0xee] },
    gbk: { firstLead: 0x81, skippedLeads: [] },
    gb18030: { firstLead: 0x81, skippedLeads: [] },
    big5: { firstLead: 0xa1, skippedLeads: [] },
};
/** Characters that have two codes in Big5; everybody writes the second one. */
const LAST_PLACE_IN_BIG5 = '═╞╡╪十卅';

/** Lists all byte sequences that may be a character of the code page. */
function listSequences(charset: string): number[][] {
    const bytes = Array.from({ length: 256 }, (_, byte) => byte);
    const singles = bytes.filter((byte) => byte !== LINE_FEED).map((byte) => [byte]);
    const pages = DOUBLE_BYTE[charset];
    if (!pages) return singles;
    const leads = bytes.slice(pages.firstLead, 0xff).filter((lead) => !pages.skippedLeads.includes(lead));
    const trails = bytes.slice(0x40, 0xff);
    return [...singles, ...leads.flatMap((lead) => trails.map((trail) => [lead, trail]))];
}

function readCodes(charset: string, decode: Decode): Map<string, readonly number[]> {
    const sequences = listSequences(charset);
    const decoded = decode(Uint8Array.from(sequences.flatMap((sequence) => [...sequence, LINE_FEED]))).split('\n');
    const codes = new Map<string, readonly number[]>([['\n', [LINE_FEED]]]);
    sequences.forEach((sequence, index) => {
        const character = decoded[index];
        const isCharacter = [...character].length === 1 && character !== '\ufffd';
        const isTaken = codes.has(character) && !(charset === 'big5' && LAST_PLACE_IN_BIG5.includes(character));
        if (isCharacter && !isTaken) codes.set(character, sequence);
    });
    return codes;
}

/**
 * Creates an encoder for a one- or two-byte code page. The platform can only decode these, so the encoder decodes every
 * possible character once and turns that table around.
 */
export function legacyEncoder(charset: string, decode: Decode): Encode {
    const codes = readCodes(charset, decode);
    return (text) => Uint8Array.from([...text].flatMap((character) => codes.get(character) ?? UNKNOWN_CHARACTER));
}
