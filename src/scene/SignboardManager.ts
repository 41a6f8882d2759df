import { mat4, type ReadonlyMat4, vec3 } from 'gl-matrix';
import { INTERFACE_PATH } from '../db/lookups/archiveNames';
import { getTranslatedSignBoard } from '../db/lookups/maps';
import type { SignboardRecord } from '../db/state/worldRecords';
import { ScreenPlace } from '../entities/overlays/ScreenPlace';
import { findScreenPoint, screenPoint } from '../entities/overlays/screenPoint';
import { EntitySignboard } from '../ui/boxes/EntitySignboard/EntitySignboard';

/** The interface folder, with which some icon paths begin. All icons are in it, so it is removed. */
const FOLDER_PREFIX = '\u00c0\u00af\u00c0\u00fa\u00c0\u00ce\u00c5\u00cd\u00c6\u00e4\u00c0\u00cc\u00bd\u00ba\\';
const ICON_ONLY = 1;
const PIXELS_PER_CELL = 35;

/**
 * Place of a sign: `lift` is its height above the cell in sprite pixels, `left` its distance to the left in page
 * pixels.
 */
interface SignOffset {
    readonly lift: number;
    readonly left: number;
}

const ICON_OFFSET: SignOffset = { lift: 120, left: 15 };
const TITLE_OFFSET: SignOffset = { lift: 140, left: 70 };

interface Sign {
    readonly x: number;
    readonly y: number;
    readonly offset: SignOffset;
    readonly ui: typeof EntitySignboard;
    readonly place: ScreenPlace;
}

let signs: Sign[] = [];
const foot = vec3.create();
const clipMatrix = mat4.create();

function placeSign({ x, y, offset, ui, place }: Sign, modelView: ReadonlyMat4, projection: ReadonlyMat4): void {
    if (!ui._host) return;
    vec3.set(foot, x + 0.5, 0, y + 0.5);
    vec3.transformMat4(foot, foot, modelView);
    mat4.translate(clipMatrix, projection, foot);
    findScreenPoint(clipMatrix, offset.lift / PIXELS_PER_CELL);
    place.move(ui._host, screenPoint.x - offset.left, screenPoint.y);
}

/** The signs that float over cells of the current map. */
export const SignboardManager = {
    /** Returns true for signs that must not be shown. */
    isLeftOut: undefined as ((x: number, y: number, data: SignboardRecord) => boolean) | undefined,

    add(x: number, y: number, data: SignboardRecord): void {
        if (SignboardManager.isLeftOut?.(x, y, data)) return;
        const isIconOnly = data.type === ICON_ONLY;
        const icon = INTERFACE_PATH + (data.icon_location ?? '').replace(FOLDER_PREFIX, '');
        const ui = EntitySignboard.clone(EntitySignboard.name, true);
        ui.show();
        if (isIconOnly) ui.setIconOnly(icon);
        else ui.setTitle(getTranslatedSignBoard(data.description ?? ''), icon);
        signs.push({ x, y, offset: isIconOnly ? ICON_OFFSET : TITLE_OFFSET, ui, place: new ScreenPlace() });
    },

    /** Keeps the signs over their cells. */
    render(_gl: WebGL2RenderingContext, modelView: ReadonlyMat4, projection: ReadonlyMat4): void {
        for (const sign of signs) placeSign(sign, modelView, projection);
    },

    free(): void {
        for (const { ui } of signs) ui.hide();
        signs = [];
    },
};
