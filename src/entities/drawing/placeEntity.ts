import { mat4, type ReadonlyMat4, vec3 } from 'gl-matrix';
import { Renderer } from '../../renderer/frame/Renderer';
import { VerticalFlip } from '../../renderer/postprocess/VerticalFlip';
import type { Entity } from '../Entity';
import { ObjectTypes, type ScreenRectangle } from '../entityTypes';

/** Sprite pixels of one world unit, at size 1. */
const PIXELS_PER_SIZE = 175;
const SPRITE_LIFT = 0.2;
const MIN_SIDE = 60;
const MIN_ITEM_SIDE = 30;
/** A class that has no body and can't be picked. */
const UNSEEN_JOB = 139;

const feet = vec3.create();
const billboard = mat4.create();
const clipMatrix = mat4.create();
const spriteMatrix = mat4.create();

/** Calculates the matrix from a plane that faces the screen at the entity's feet, with y up, to the screen. */
function findClipMatrix(
    out: mat4,
    { position }: Entity,
    lift: number,
    modelView: ReadonlyMat4,
    projection: ReadonlyMat4,
): void {
    vec3.set(feet, position[0] + 0.5, -position[2] - lift, position[1] + 0.5);
    vec3.transformMat4(feet, feet, modelView);
    mat4.fromTranslation(billboard, feet);
    mat4.multiply(out, projection, billboard);
}

/** Makes a rectangle empty, so that no pointer can be over an entity that was not drawn yet. */
export function emptyBounds(bounds: ScreenRectangle): void {
    bounds.x1 = bounds.y2 = Number.POSITIVE_INFINITY;
    bounds.x2 = bounds.y1 = Number.NEGATIVE_INFINITY;
}

function toScreenX(matrix: ReadonlyMat4, x: number, y: number): number {
    const w = matrix[3] * x + matrix[7] * y + matrix[15] || 1;
    return (Renderer.width / 2) * (1 + (matrix[0] * x + matrix[4] * y + matrix[12]) / w);
}

function toScreenY(matrix: ReadonlyMat4, x: number, y: number): number {
    const w = matrix[3] * x + matrix[7] * y + matrix[15] || 1;
    return (Renderer.height / 2) * (1 - (matrix[1] * x + matrix[5] * y + matrix[13]) / w);
}

/** Turns the body's extent, in sprite pixels with y up, into its rectangle on the screen. */
function projectBounds({ boundingRect: bounds, xSize, ySize }: Entity, matrix: ReadonlyMat4): void {
    const isEmpty = bounds.x1 === Number.POSITIVE_INFINITY;
    const left = ((isEmpty ? -25 : bounds.x1) * xSize) / PIXELS_PER_SIZE;
    const right = ((isEmpty ? 25 : bounds.x2) * xSize) / PIXELS_PER_SIZE;
    const top = ((isEmpty ? 45 : bounds.y1) * ySize) / PIXELS_PER_SIZE;
    const bottom = ((isEmpty ? 0 : bounds.y2) * ySize) / PIXELS_PER_SIZE;
    bounds.x1 = toScreenX(matrix, left, top);
    bounds.y1 = toScreenY(matrix, left, top);
    bounds.x2 = toScreenX(matrix, right, bottom);
    bounds.y2 = toScreenY(matrix, right, bottom);
}

/** Widens a rectangle that would be hard to hit, around its middle. */
function keepTouchable(bounds: ScreenRectangle, minSide: number): void {
    const missingWidth = Math.max(minSide - (bounds.x2 - bounds.x1), 0);
    const missingHeight = Math.max(minSide - (bounds.y2 - bounds.y1), 0);
    bounds.x1 -= missingWidth / 2;
    bounds.x2 += missingWidth / 2;
    bounds.y1 -= missingHeight / 2;
    bounds.y2 += missingHeight / 2;
}

/** The illusion status turns the picture over, and the pointer has to find the entity where it is seen. */
function turnOver(bounds: ScreenRectangle): void {
    const { y1, y2 } = bounds;
    bounds.y1 = Renderer.height - y2;
    bounds.y2 = Renderer.height - y1;
}

function findBounds(entity: Entity, modelView: ReadonlyMat4, projection: ReadonlyMat4): void {
    const { boundingRect, gr2Model, objecttype } = entity;
    if (gr2Model?.screenRect) {
        // The numbers are copied one by one, because Object.assign would allocate.
        boundingRect.x1 = gr2Model.screenRect.x1;
        boundingRect.y1 = gr2Model.screenRect.y1;
        boundingRect.x2 = gr2Model.screenRect.x2;
        boundingRect.y2 = gr2Model.screenRect.y2;
    } else {
        findClipMatrix(spriteMatrix, entity, SPRITE_LIFT, modelView, projection);
        projectBounds(entity, spriteMatrix);
    }
    if (VerticalFlip.isActive()) turnOver(boundingRect);
    keepTouchable(boundingRect, objecttype === ObjectTypes.TYPE_ITEM ? MIN_ITEM_SIDE : MIN_SIDE);
}

/** Finds where a drawn entity is on the screen, and moves its name, bars and signs there. */
export function placeEntity(entity: Entity, modelView: ReadonlyMat4, projection: ReadonlyMat4): void {
    findClipMatrix(clipMatrix, entity, 0, modelView, projection);
    entity.depth = clipMatrix[15];
    // Entities behind the camera are skipped: their rectangles would be mirrored into the view.
    const isSeen = entity.effectColor[3] > 0 && entity._job !== UNSEEN_JOB && entity.depth >= 0;
    if (isSeen) findBounds(entity, modelView, projection);
    else emptyBounds(entity.boundingRect);

    const { life, emblem, display, dialog, cast, room } = entity;
    if (life.display) life.render(clipMatrix);
    if (emblem.display) emblem.render(clipMatrix);
    if (display.display) display.render(clipMatrix);
    if (dialog.display) dialog.render(clipMatrix);
    if (cast.display) cast.render(clipMatrix);
    if (room.display) room.render(clipMatrix);
}
