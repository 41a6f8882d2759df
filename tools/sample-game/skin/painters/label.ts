import type { Canvas, Colour } from '../../art/Canvas';
import { LETTER_HEIGHT, letterRows } from '../../art/pixelFont';
import { type Painter, put, type Tint, toColour } from './Painter';

const LINE_STEP = LETTER_HEIGHT + 2;

interface LabelStyle {
    readonly tint?: Tint;
    readonly align?: 'left' | 'centre' | 'right';
    /** Pixels for each dot of a letter. */
    readonly scale?: number;
}

export const textWidth = (text: string): number =>
    [...text].reduce((width, letter) => width + letterRows(letter)[0].length + 1, -1);

/** Breaks a text at its line breaks, and at spaces where it is wider than the room. */
function breakLines(text: string, room: number): string[] {
    return text.split('\n').flatMap((paragraph) => {
        const lines: string[] = [];
        for (const word of paragraph.split(' '))
            if (lines.length > 0 && textWidth(`${lines.at(-1)} ${word}`) <= room) lines[lines.length - 1] += ` ${word}`;
            else lines.push(word);
        return lines;
    });
}

/** Writes in the middle of the picture's height, moved by `shift`. */
export function writeText(canvas: Canvas, text: string, ink: Colour, style: LabelStyle, shift = [0, 0]): void {
    const { align = 'centre', scale = 1 } = style;
    const hasTwoLines = canvas.height >= (LINE_STEP + LETTER_HEIGHT) * scale;
    const lines = breakLines(text, hasTwoLines ? (canvas.width - 4) / scale : Number.POSITIVE_INFINITY);
    const top = (canvas.height - ((lines.length - 1) * LINE_STEP + LETTER_HEIGHT) * scale) >> 1;
    for (const [row, line] of lines.entries()) {
        const spare = canvas.width - textWidth(line) * scale;
        let left = { left: 0, centre: spare >> 1, right: spare }[align] + shift[0];
        for (const rows of [...line].map(letterRows)) {
            for (let y = 0; y < rows.length * scale; y++)
                for (let x = 0; x < rows[0].length * scale; x++)
                    if (rows[Math.floor(y / scale)][Math.floor(x / scale)] === '#')
                        put(canvas, left + x, top + row * LINE_STEP * scale + y + shift[1], ink);
            left += (rows[0].length + 1) * scale;
        }
    }
}

/** A text on whatever is there; a letter is about 5 pixels wide. */
export const label =
    (text: string, style: LabelStyle = {}): Painter =>
    (canvas) =>
        writeText(canvas, text, toColour(style.tint ?? 'dark'), style);
