import { type ChangingLook, copyBody, Figure, type FigureLook } from '../../kit/Figure';
import { WORN_LAYERS } from './slotPages';

/** Where a figure stands on the canvas of a slot page. */
export const GROUND_POINT = { x: 30, y: 130 } as const;

/** What knows the view of the thing that is worn on some locations; 0 for none. */
interface Wardrobe {
    checkEquipLoc(locations: number): number;
}

/** Whose body and head a figure has: an entity, or what a packet tells of somebody. */
export type Wearer = Pick<FigureLook, 'GID' | 'job' | 'sex' | 'head' | 'headpalette' | 'bodypalette'>;

/** Somebody's body and head in the headgear and garment of one slot page, without weapons. */
export class DressedFigure {
    private readonly figure = new Figure();
    private readonly look: ChangingLook = {};
    private model: Wearer | undefined;

    /** From a render callback. On a page that has no slots nothing is worn. */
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
