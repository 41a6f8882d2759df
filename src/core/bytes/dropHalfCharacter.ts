const LONGEST_CHARACTER = 4;

const isContinuation = (byte: number) => (byte & 0xc0) === 0x80;

function sizeOf(lead: number): number {
    if (lead < 0xc0) return 1;
    if (lead < 0xe0) return 2;
    return lead < 0xf0 ? 3 : 4;
}

/** Removes an incomplete last character from UTF-8 bytes. */
export function dropHalfCharacter(bytes: Uint8Array): Uint8Array {
    const first = Math.max(bytes.length - LONGEST_CHARACTER, 0);
    let at = bytes.length - 1;
    while (at > first && isContinuation(bytes[at])) at--;
    return at >= 0 && at + sizeOf(bytes[at]) > bytes.length ? bytes.subarray(0, at) : bytes;
}
