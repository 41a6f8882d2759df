import type { EntityRecord } from '../../entities/applyEntityRecord';
import { Entity } from '../../entities/Entity';
import type { AnimationState } from '../../entities/entityTypes';
import { GR2ModelRenderer } from '../../entities/gr2/GR2ModelRenderer';
import { createAnimation } from '../../entities/motion/initEntityAction';
import { Camera } from '../../renderer/camera/Camera';
import { Renderer } from '../../renderer/frame/Renderer';
import { SpriteRenderer } from '../../renderer/sprites/SpriteRenderer';

/** Camera and entity both turned this way: the figure faces the viewer. */
const FRONT = 4;
/** A 3D model is read back from the GPU, which is too dear for every frame. */
const PORTRAIT_MS = 100;

/** What decides how somebody looks. */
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

/** For a look that is filled anew in every frame. */
export type ChangingLook = { -readonly [Field in keyof FigureLook]: FigureLook[Field] };

/** Gives a look somebody's body and head, without what they wear. */
export function copyBody(look: ChangingLook, model: FigureLook): void {
    look.job = model.job;
    look.sex = model.sex;
    look.head = model.head;
    look.headpalette = model.headpalette;
    look.bodypalette = model.bodypalette;
}

/** What a look leaves out is not worn. */
const BARE: FigureLook = { weapon: 0, shield: 0, accessory: 0, accessory2: 0, accessory3: 0, robe: 0 };

/** Shared by all frames, so that the action plays from a fixed start. */
let standing: AnimationState | undefined;
const savedColor = new Float32Array(4);

/** Empties a canvas and has sprites drawn on it, around the point (x, y). False when it can't be drawn on. */
export function bindCanvas(canvas: HTMLCanvasElement, x: number, y: number): boolean {
    const context = canvas.getContext('2d');
    if (!context) return false;
    context.clearRect(0, 0, canvas.width, canvas.height);
    SpriteRenderer.bind2DContext(context, x, y);
    return true;
}

/** Draws an entity as it is, in place of what the canvas held; (x, y) is its ground point. Direction 4 faces us. */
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

/** Draws somebody who is busy on the map standing, untinted and facing us, and leaves them as they were. */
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

/** Somebody who stands only in a window. It keeps one entity, so it may be dressed and drawn in every frame. */
export class Figure {
    private kept: Entity | undefined;
    private look: FigureLook | undefined;
    private portraitTick = 0;

    /** To turn it or give it an action. Made at first use, so a window may make its figure while it loads. */
    get entity(): Entity {
        this.kept ??= new Entity();
        return this.kept;
    }

    /** A player without a shadow, unless the look says otherwise. The same look again changes nothing. */
    setLook(look: FigureLook): void {
        if (this.look && isSameLook(this.look, look)) return;
        const { entity } = this;
        const direction = this.look ? entity.direction : FRONT;
        this.look = { ...look };
        entity.set({ objecttype: Entity.TYPE_PC, hideShadow: true, ...BARE, ...look, direction });
    }

    draw(canvas: HTMLCanvasElement, x: number, y: number): void {
        const { entity } = this;
        // Chooses a sprite in place of a model that can't be had.
        if (entity.gr2 && GR2ModelRenderer.isMissing(entity.gr2)) entity.job = entity._job;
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
