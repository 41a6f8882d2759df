/** Collects little-endian fields in file order. */
export class ByteWriter {
    private view = new DataView(new ArrayBuffer(4096));
    private length = 0;

    u8(value: number): this {
        this.room(1).setUint8(this.length - 1, value);
        return this;
    }

    u16(value: number): this {
        this.room(2).setUint16(this.length - 2, value, true);
        return this;
    }

    i16(value: number): this {
        this.room(2).setInt16(this.length - 2, value, true);
        return this;
    }

    u32(value: number): this {
        this.room(4).setUint32(this.length - 4, value, true);
        return this;
    }

    i32(...values: readonly number[]): this {
        for (const value of values) this.room(4).setInt32(this.length - 4, value, true);
        return this;
    }

    f32(...values: readonly number[]): this {
        for (const value of values) this.room(4).setFloat32(this.length - 4, value, true);
        return this;
    }

    bytes(values: ArrayLike<number>): this {
        new Uint8Array(this.room(values.length).buffer).set(values, this.length - values.length);
        return this;
    }

    zeros(count: number): this {
        this.room(count);
        return this;
    }

    /** Text of one byte per character, filled up with zeros to a fixed field when a length is given. */
    text(text: string, length = text.length): this {
        if (text.length > length) throw new RangeError(`"${text}" is longer than its field of ${length} bytes`);
        const view = this.room(length);
        for (let i = 0; i < text.length; i++) view.setUint8(this.length - length + i, text.charCodeAt(i));
        return this;
    }

    /**
     * Writes the two version bytes that most of the game's files carry after their signature: 2.1 is major 2, minor 1.
     */
    version(version: number, minorFirst = false): this {
        const major = Math.trunc(version);
        const minor = Math.round((version - major) * 10);
        return minorFirst ? this.u8(minor).u8(major) : this.u8(major).u8(minor);
    }

    finish(): Uint8Array<ArrayBuffer> {
        return new Uint8Array(this.view.buffer as ArrayBuffer, 0, this.length).slice();
    }

    /** Makes room for this many more bytes and counts them as written. Returns the view. */
    private room(count: number): DataView {
        this.length += count;
        if (this.length > this.view.byteLength) {
            const larger = new Uint8Array(Math.max(this.length, this.view.byteLength * 2));
            larger.set(new Uint8Array(this.view.buffer));
            this.view = new DataView(larger.buffer);
        }
        return this.view;
    }
}
