/*
 * Turns a word into a picture of palette indices: 0 for the ground, 1 for letters, 2 for an
 * outline. drawWord sets the font's dots on a small grid, passes the picture through enlarge once
 * per doubling, and hands it to outline last, so the thickness counts in finished pixels.
 */
import type { IndexedPicture } from '../Picture';
import { LETTER_HEIGHT, letterRows } from './pixelFont';

const [WIDTH, HEIGHT] = [5, LETTER_HEIGHT];

/** Doubles a picture and rounds its steps: a pixel takes the colour of two neighbours that meet at its corner. */
function enlarge({ width, height, data }: IndexedPicture): IndexedPicture {
    const at = (x: number, y: number) => (x < 0 || y < 0 || x >= width || y >= height ? 0 : data[y * width + x]);
    const large = new Uint8Array(width * height * 4);
    for (let y = 0; y < height * 2; y++)
        for (let x = 0; x < width * 2; x++) {
            const [column, row] = [x >> 1, y >> 1];
            // The sides depend on which quarter of the old pixel is filled: x = 4 looks left of
            // column 2, to 1, and x = 5 looks right, to 3.
            const [sideX, sideY] = [column + (x % 2) * 2 - 1, row + (y % 2) * 2 - 1];
            const [beside, above] = [at(sideX, row), at(column, sideY)];
            const [farBeside, farAbove] = [at(column * 2 - sideX, row), at(column, row * 2 - sideY)];
            const rounded = beside === above && beside !== farAbove && above !== farBeside;
            large[y * width * 2 + x] = rounded ? beside : at(column, row);
        }
    return { width: width * 2, height: height * 2, data: large };
}

/** Marks everything near a drawn pixel as the outline; letters are 1, what surrounds them 2. */
function outline({ width, height, data }: IndexedPicture, thick: number): IndexedPicture {
    const [wide, high] = [width + thick * 2, height + thick * 2];
    const result = new Uint8Array(wide * high);
    for (const [i, value] of data.entries()) {
        if (value === 0) continue;
        const [left, top] = [i % width, Math.floor(i / width)];
        // A disc rather than a square: with thick = 2, the offset (2, 1) at 2.24 is marked and the
        // corner (2, 2) at 2.83 is not.
        for (let y = 0; y <= thick * 2; y++)
            for (let x = 0; x <= thick * 2; x++)
                if (Math.hypot(x - thick, y - thick) < thick + 0.5) result[(top + y) * wide + left + x] ||= 2;
    }
    // Overwrites the 2 that the discs left on the letters themselves.
    for (const [i, value] of data.entries())
        if (value !== 0) result[(Math.floor(i / width) + thick) * wide + (i % width) + thick] = 1;
    return { width: wide, height: high, data: result };
}

export function drawWord(word: string, doublings: number, thick: number): IndexedPicture {
    // One empty column parts the letters, so three take 17. The word needs at least one letter, as
    // none would give a width of -1.
    const width = word.length * (WIDTH + 1) - 1;
    const data = new Uint8Array(width * HEIGHT);
    // Rows narrower than five dots are centred: one of three starts at column 1.
    for (const [i, letter] of [...word].entries())
        for (const [y, row] of letterRows(letter).entries())
            for (const [x, dot] of [...row].entries())
                if (dot === '#') data[y * width + i * (WIDTH + 1) + ((WIDTH - row.length) >> 1) + x] = 1;
    let picture: IndexedPicture = { width, height: HEIGHT, data };
    for (let i = 0; i < doublings; i++) picture = enlarge(picture);
    return thick > 0 ? outline(picture, thick) : picture;
}
