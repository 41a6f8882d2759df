import { BLUE, CLAY_COLOURS, GLOVE } from './figures/clayShapes';
import { createPalette } from './figures/createPalette';
import { drawFigure, limb } from './figures/drawFigure';
import { SpriteBook, type SpriteFiles } from './figures/SpriteBook';

const FLAT = { yaw: 0, pitch: 0 };
const FRAME_MS = 250;
/** The outer edge of the turning page, in each frame. */
const PAGE_ENDS = [6, 3, -3, -6];

/** An open book whose page turns: the icon of an item that can be read. */
export function drawBookIcon(): SpriteFiles {
    const book = new SpriteBook(createPalette(CLAY_COLOURS));
    const frames = PAGE_ENDS.map((end) => {
        const cover = [-3, 0, 2].flatMap((y) => limb([-7, y, -4], [7, y, -4], 2.5, 2.5, BLUE));
        const pages = [-1, 1].flatMap((side) =>
            [-1, 2].flatMap((y) => limb([2 * side, y, 0], [6 * side, y + 1, 0], 2, 2, GLOVE)),
        );
        const picture = drawFigure([...cover, ...pages, ...limb([0, 0, 4], [end, 4, 4], 1, 1.5, GLOVE)], FLAT);
        return { layers: [book.addPicture(picture)] };
    });
    book.addAction(frames, FRAME_MS);
    return book.finish();
}
