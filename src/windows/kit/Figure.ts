import type { EntityRecord } from '../../entities/applyEntityRecord';
import { Entity } from '../../entities/Entity';
import type { AnimationState } from '../../entities/entityTypes';
import { GR2ModelRenderer } from '../../entities/gr2/GR2ModelRenderer';
import { createAnimation } from '../../entities/motion/initEntityAction';
import { Camera } from '../../renderer/camera/Camera';
import { Renderer } from '../../renderer/frame/Renderer';
import { SpriteRenderer } from '../../renderer/sprites/SpriteRenderer';

/** With this direction for both camera and entity, the figure faces the viewer. */
const FRONT = 4;
/** The time between two pictures of a 3D model. Reading it back from the GPU in every frame would be too slow. */
const PORTRAIT_MS = 100;

/** The fields that decide how a figure looks. */
export type FigureLook = Pick<
    EntityRecord,
    | 'objecttype'
    | 'GID'
    | 'sex'
    | 'job'
    | 'head'
    | 'headpalette'
    | 'bodypalette'
    | 'weapon'
    | 'shield'
    | 'accessory'
    | 'accessory2'
    | 'accessory3'
    | 'robe'
    | 'effectState'
    | 'hideShadow'
>;

/** A look whose fields can change, so that one object can be used for all frames. */
export type ChangingLook = { -readonly [Field in keyof FigureLook]: FigureLook[Field] };

/** Copies a player's body and head into a look, without the worn items. */
export function copyBody(look: ChangingLook, model: FigureLook): void {
    look.job = model.job;
    look.sex = model.sex;
    look.head = model.head;
    look.headpalette = model.headpalette;
    look.bodypalette = model.bodypalette;
}

/** The values for items that a look leaves out: they are not worn. */
const BARE: FigureLook = { weapon: 0, shield: 0, accessory: 0, accessory2: 0, accessory3: 0, robe: 0 };

/** The animation of entities that are drawn standing. It is kept, so that no frame has to make a new one. */
let standing: AnimationState | undefined;
const savedColor = new Float32Array(4);

/**
 * Empties a canvas and lets sprites be drawn on it, around the point (x, y). False when the canvas can't be drawn on.
 */
export function bindCanvas(canvas: HTMLCanvasElement, x: number, y: number): boolean {
    const context = canvas.getContext('2d');
    if (!context) return false;
    context.clearRect(0, 0, canvas.width, canvas.height);
    SpriteRenderer.bind2DContext(context, x, y);
    return true;
}

/**
 * Draws an entity as it is, in place of the canvas's old picture. (x, y) is its ground point, and direction 4 faces the
 * viewer.
 */
function drawEntity(entity: Entity, canvas: HTMLCanvasElement, x: number, y: number): void {
    if (!bindCanvas(canvas, x, y)) return;
    const { direction } = Camera;
    Camera.direction = FRONT;
    try {
        entity.renderEntity();
    } finally {
        Camera.direction = direction;
    }
}

/**
 * Draws an entity as if it stood still, without a tint and facing the viewer. The entity may be busy on the map, and
 * stays as it was.
 */
export function drawEntityStanding(entity: Entity, canvas: HTMLCanvasElement, x: number, y: number): void {
    const { direction, headDir, action, animation, effectColor } = entity;
    savedColor.set(effectColor);
    effectColor.fill(1);
    entity.direction = FRONT;
    entity.headDir = 0;
    entity.action = entity.ACTION.IDLE;
    standing ??= createAnimation();
    entity.animation = standing;
    try {
        drawEntity(entity, canvas, x, y);
    } finally {
        effectColor.set(savedColor);
        entity.direction = direction;
        entity.headDir = headDir;
        entity.action = action;
        entity.animation = animation;
    }
}

/** A character that is shown only in a window. It keeps one entity, so it may be dressed and drawn in every frame. */
export class Figure {
    private kept: Entity | undefined;
    private look: FigureLook | undefined;
    private portraitTick = 0;

    /**
     * The entity, for turning the figure or giving it an action. It is made at first use, so a window may create its
     * figure early.
     */
    get entity(): Entity {
        this.kept ??= new Entity();
        return this.kept;
    }

    /**
     * Dresses the figure. It is a player without a shadow, unless the look says otherwise. The same look again changes
     * nothing.
     */
    setLook(look: FigureLook): void {
        if (this.look && isSameLook(this.look, look)) return;
        const { entity } = this;
        const direction = this.look ? entity.direction : FRONT;
        this.look = { ...look };
        entity.set({ objecttype: Entity.TYPE_PC, hideShadow: true, ...BARE, ...look, direction });
    }

    draw(canvas: HTMLCanvasElement, x: number, y: number): void {
        const { entity } = this;
        // A sprite then takes the place of the missing model.
        if (entity.gr2 && GR2ModelRenderer.isMissing(entity.gr2)) entity.view.reload();
        if (entity.gr2) this.drawModel(entity.gr2, canvas, x, y);
        else drawEntity(entity, canvas, x, y);
    }

    private drawModel(path: string, canvas: HTMLCanvasElement, x: number, y: number): void {
        const context = canvas.getContext('2d');
        if (!context || Math.abs(Renderer.tick - this.portraitTick) < PORTRAIT_MS) return;
        this.portraitTick = Renderer.tick;
        context.clearRect(0, 0, canvas.width, canvas.height);
        GR2ModelRenderer.drawPortrait(path, context, x, y, this.entity.direction + FRONT);
    }
}

function isSameLook(a: FigureLook, b: FigureLook): boolean {
    let key: keyof FigureLook;
    for (key in a) if (a[key] !== b[key]) return false;
    for (key in b) if (a[key] !== b[key]) return false;
    return true;
}
