import { dropHalfCharacter } from './dropHalfCharacter';
import { TextEncoding } from './TextEncoding';

/** A `DataView` with functions that also write cell positions and texts in the game's formats. */
export class ByteView extends DataView<ArrayBuffer> {
    /**
     * Writes a cell position with direction 0 in three bytes. Their order is reversed unless `isPacketOrder` is set.
     */
    setPos(offset: number, [x, y]: ArrayLike<number> & Iterable<number>, isPacketOrder = false): void {
        const bytes = [x >> 2, ((x & 0x03) << 6) | (y >> 4), (y & 0x0f) << 4];
        if (!isPacketOrder) bytes.reverse();
        bytes.forEach((byte, index) => {
            this.setUint8(offset + index, byte);
        });
    }

    /** Writes a text as UTF-8: all of it, or its first whole characters in exactly `length` bytes, filled with zeros. */
    setString(offset: number, text: string, length?: number): void {
        const encoded = TextEncoding.encode(text.slice(0, length), 'utf-8');
        const field = this.field(offset, length ?? encoded.length);
        const isCut = encoded.length > field.length;
        field.fill(0).set(isCut ? dropHalfCharacter(encoded.subarray(0, field.length)) : encoded);
    }

    /** Writes one byte a character, at most `length`; what follows the text stays as it is. */
    setBinaryString(offset: number, text: string, length = text.length): void {
        const field = this.field(offset, Math.min(length, text.length));
        for (let i = 0; i < field.length; i++) field[i] = text.charCodeAt(i);
    }

    private field(offset: number, length: number): Uint8Array {
        if (offset < 0 || offset + length > this.byteLength) {
            throw new RangeError(`ByteView - ${length} bytes at offset ${offset} pass the end at ${this.byteLength}`);
        }
        return new Uint8Array(this.buffer, this.byteOffset + offset, length);
    }
}
