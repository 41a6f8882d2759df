import { Client } from '../../core/files/Client';
import { Entity } from '../../entities/Entity';
import type { ActAction, ActAnimation, CompiledActions } from '../../Loaders/sprites/ACT';
import type { CompiledSprite } from '../../Loaders/sprites/SPR';
import { SpriteRenderer } from '../../renderer/sprites/SpriteRenderer';
import { bindCanvas } from './Figure';

const NO_OFFSET = [0, 0] as const;

/** A sprite file with its action file. */
export interface SpriteActions {
    readonly sprite: CompiledSprite;
    readonly actions: readonly ActAction[];
}

/** An entity that is not on the map and only lends its function for drawing layers. */
let painter: Entity | undefined;

/** Loads the ".spr" and ".act" files of a path. If one of them is missing or damaged, `onFailed` gets the reason. */
export function loadSpriteActions(
    path: string,
    onLoaded: (files: SpriteActions) => void,
    onFailed?: (error: unknown) => void,
): void {
    const loadActions = (sprite: CompiledSprite) =>
        Client.loadFile<CompiledActions>(`${path}.act`, ({ actions }) => onLoaded({ sprite, actions }), onFailed);
    Client.loadFile<CompiledSprite>(`${path}.spr`, loadActions, onFailed);
}

/** The frame that a repeating action shows at a tick. */
export const frameAt = ({ animations, delay }: ActAction, tick: number): ActAnimation | undefined =>
    animations[delay > 0 ? Math.floor(tick / delay) % animations.length : 0];

/** The frame that stands for an action in a still picture. */
export const middleFrame = (action: ActAction | undefined): ActAnimation | undefined =>
    action?.animations[action.animations.length >> 1];

/** Draws one frame of an action around the point (x, y), in place of what the canvas held. */
export function drawActionFrame(
    canvas: HTMLCanvasElement,
    sprite: CompiledSprite,
    frame: ActAnimation | undefined,
    x: number,
    y: number,
): void {
    if (bindCanvas(canvas, x, y)) addActionFrame(canvas, sprite, frame, x, y);
}

/** Draws one frame of an action around the point (x, y), over what the canvas holds. */
export function addActionFrame(
    canvas: HTMLCanvasElement,
    sprite: CompiledSprite,
    frame: ActAnimation | undefined,
    x: number,
    y: number,
): void {
    const context = canvas.getContext('2d');
    if (!context || !frame) return;
    SpriteRenderer.bind2DContext(context, x, y);
    painter ??= new Entity();
    for (const layer of frame.layers) painter.renderLayer(layer, sprite, sprite, 1, NO_OFFSET);
}
