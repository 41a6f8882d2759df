/*
 * Checks `Executable` against tiny files built in memory: the date read from the header, the error
 * for damaged files, and the accepted names and sizes.
 */
import { expect, test } from 'vitest';
import { Executable } from './Executable';

const HEADER_AT = 128;

/**
 * Builds 140 bytes with the fields that `getDate` reads: the header's offset at 60, the signature
 * at 128 and the link time in seconds at 136.
 */
function executable({ headerAt = HEADER_AT, signature = 'PE\0\0', linkedAt = new Date(2018, 5, 20, 12) }): File {
    const bytes = new DataView(new ArrayBuffer(HEADER_AT + 12));
    bytes.setUint32(60, headerAt, true);
    [...signature].forEach((letter, i) => {
        bytes.setUint8(HEADER_AT + i, letter.charCodeAt(0));
    });
    bytes.setUint32(HEADER_AT + 8, linkedAt.getTime() / 1000, true);
    return new File([bytes.buffer], 'game.exe');
}

const readDate = (file: File) =>
    new Promise((resolve, reject) => {
        Executable.getDate(file, resolve).catch(reject);
    });

test('the client date is the local day on which the executable was linked', async () => {
    expect(await readDate(executable({}))).toBe(20_180_620);
});

test.each([
    ['a header past the end', executable({ headerAt: 5000 })],
    ['another signature', executable({ signature: 'NE' })],
    ['nearly no content', new File(['MZ'], 'game.exe')],
])('%s is no executable', async (_, file) => {
    await expect(readDate(file)).rejects.toThrow('Executable::getDate() - Invalid executable specified.');
});

// Both size limits are inclusive, and the name must end in `.exe`, in capitals or small letters.
test.each([
    ['GAME.EXE', 3_145_728, true],
    ['GAME.EXE', 3_145_727, false],
    ['game.exe', 7_340_032, true],
    ['game.exe', 7_340_033, false],
    ['game.exe.dpk', 4_000_000, false],
])('%s of %i bytes: %s', (name, size, isCandidate) => {
    expect(Executable.isWOExec({ name, size } as File)).toBe(isCandidate);
});
