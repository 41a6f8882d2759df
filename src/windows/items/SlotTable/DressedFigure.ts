import { type ChangingLook, copyBody, Figure, type FigureLook } from '../../kit/Figure';
import { WORN_LAYERS } from './slotPages';

/** The ground point of a figure on the canvas of a slot page. */
export const GROUND_POINT = { x: 30, y: 130 } as const;

/** Gives the sprite number of the item that is worn on some locations, or 0. */
interface Wardrobe {
    checkEquipLoc(locations: number): number;
}

/** The body and head of a figure, taken from an entity or from a packet about a player. */
export type Wearer = Pick<FigureLook, 'GID' | 'job' | 'sex' | 'head' | 'headpalette' | 'bodypalette'>;

/** A figure with a player's body and head, in the headgear and garment of one slot page and without weapons. */
export class DressedFigure {
    private readonly figure = new Figure();
    private readonly look: ChangingLook = {};
    private model: Wearer | undefined;

    /** Draws the figure; call it from a render callback. On a page without slots, the figure wears nothing. */
    draw(canvases: readonly HTMLCanvasElement[], model: Wearer, page: string, wardrobe: Wardrobe): void {
        const { look } = this;
        if (model !== this.model) look.GID = `${model.GID}_EQUIP`;
        this.model = model;
        copyBody(look, model);
        for (const row of WORN_LAYERS) {
            look[row.layer] = page === 'general' || page === 'costume' ? wardrobe.checkEquipLoc(row[page]) : 0;
        }
        this.figure.setLook(look);
        for (const canvas of canvases) this.figure.draw(canvas, GROUND_POINT.x, GROUND_POINT.y);
    }
}
