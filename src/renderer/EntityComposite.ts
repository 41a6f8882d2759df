import { clock } from '../core/clock';
import { uploadTexture } from '../core/uploadTexture';
import type { Entity } from '../entities/Entity';
import { GraphicsPreferences } from '../preferences/GraphicsPreferences';
import { polishArtworkRevision } from './attachPolishArtwork';
import { CapturedLayers } from './CapturedLayers';
import type { CanvasFrame } from './getTintedFrameCanvas';
import { isSpritePolishTarget } from './isSpritePolishTarget';
import { paintComposite } from './paintComposite';
import { SpriteBatch } from './SpriteBatch';
import { SpriteRenderer } from './SpriteRenderer';

const IDLE_MS = 2000;
const MAX_PICTURES = 512;
/** Kept of one entity: the steps of its walk come round again. */
const PICTURES_PER_ENTITY = 8;
/** Painted anew in one frame. When a whole crowd changes at once, the others wait with what they last showed. */
const PAINTS_PER_FRAME = 12;
const MAX_WAITS = 4;

interface Picture {
    readonly entity: Entity;
    readonly gl: WebGL2RenderingContext;
    readonly texture: WebGLTexture;
    lastUsed: number;
    /** Frames for which it has stood in for the next one. */
    waits: number;
    /** All that it was made of. */
    key: readonly unknown[];
    /** In sprite pixels. */
    width: number;
    height: number;
    /** Its centre, from the entity's anchor. */
    offsetX: number;
    offsetY: number;
}

/** The one used longest ago first. */
const pictures = new Set<Picture>();
/** The one that was last shown first. */
const picturesOf = new Map<Entity, Picture[]>();
const condemned: Picture[] = [];
const layers = new CapturedLayers();
/** The key of the composite that is being ended; copied only when a picture is painted. */
const key: unknown[] = [];
let cacheContext: WebGL2RenderingContext | undefined;
let openEntity: Entity | undefined;
let paints = 0;

function createPicture(gl: WebGL2RenderingContext, entity: Entity): Picture {
    const texture = gl.createTexture();
    return { entity, gl, texture, lastUsed: 0, waits: 0, key: [], width: 0, height: 0, offsetX: 0, offsetY: 0 };
}

function deleteTexture({ gl, texture }: Picture): void {
    gl.deleteTexture(texture);
}

function forgetAll(): void {
    pictures.clear();
    picturesOf.clear();
}

function adoptContext(gl: WebGL2RenderingContext): void {
    if (cacheContext === gl) return;
    pictures.forEach(deleteTexture);
    forgetAll();
    cacheContext = gl;
}

function drop(picture: Picture): void {
    pictures.delete(picture);
    const own = picturesOf.get(picture.entity);
    own?.splice(own.indexOf(picture), 1);
    if (own?.length === 0) picturesOf.delete(picture.entity);
    deleteTexture(picture);
}

function isCurrent({ key: old }: Picture): boolean {
    if (old.length !== key.length) return false;
    for (let i = 0; i < key.length; i++) {
        if (old[i] !== key[i]) return false;
    }
    return true;
}

/** Paints all captured layers. The action is given for a target of the sprite polish. */
function paint(picture: Picture, width: number, height: number, action: number | undefined): void {
    const { gl, texture } = picture;
    paints++;
    picture.key = key.slice();
    picture.width = width;
    picture.height = height;
    picture.offsetX = layers.minX + width / 2;
    picture.offsetY = layers.minY + height / 2;
    const filter = GraphicsPreferences.pixelPerfectSprites ? gl.NEAREST : gl.LINEAR;
    uploadTexture(gl, paintComposite(layers, width, height, action), { filter, texture });
}

/** Whether the picture stands in for a newer one, because enough others have been painted in this frame. */
const mayWait = (picture: Picture) => paints >= PAINTS_PER_FRAME && picture.waits++ < MAX_WAITS;

/** The picture to show: the one of the key, or the last one while too many others are painted. */
function choosePicture(
    gl: WebGL2RenderingContext,
    entity: Entity,
    width: number,
    height: number,
    action: number | undefined,
): Picture {
    let own = picturesOf.get(entity);
    if (!own) {
        own = [];
        picturesOf.set(entity, own);
    }
    const index = own.findIndex(isCurrent);
    const last = own[0];
    if (index === 0 || (index < 0 && last && mayWait(last))) return last;
    let picture: Picture | undefined;
    if (index > 0) {
        [picture] = own.splice(index, 1);
    } else {
        if (own.length === PICTURES_PER_ENTITY) picture = own.pop();
        picture ??= createPicture(gl, entity);
        paint(picture, width, height, action);
    }
    picture.waits = 0;
    own.unshift(picture);
    return picture;
}

function drawPicture({ texture, width, height, offsetX, offsetY }: Picture): void {
    const { size, offset, color, image } = SpriteRenderer;
    size[0] = width;
    size[1] = height;
    offset[0] = offsetX;
    offset[1] = offsetY;
    color.fill(1);
    SpriteRenderer.angle = 0;
    image.texture = texture;
    image.palette = image.spr = image.frame = null;
    SpriteRenderer.render(false);
}

/** Draws the layers of one entity as one sprite, whose picture is kept while nothing of it changes. */
export const EntityComposite = {
    get active(): boolean {
        return openEntity !== undefined;
    },

    /** Opens a composite when the scene is being drawn. */
    begin(entity: Entity): void {
        layers.clear();
        openEntity = SpriteRenderer.gl && !SpriteRenderer.is2D ? entity : undefined;
    },

    /** Runs the action, whose sprites are drawn on their own. */
    suspend(action: () => void): void {
        const entity = openEntity;
        openEntity = undefined;
        try {
            action();
        } finally {
            openEntity = entity;
        }
    },

    /** Takes the layer that `SpriteRenderer` is set up for; false when the caller has to draw it. */
    capture(
        _entity: Entity,
        frame: CanvasFrame | null | undefined,
        palette: Uint8Array | null,
        offset: ArrayLike<number>,
    ): boolean {
        if (!openEntity || !frame?.width || !frame.height) return false;
        layers.add(SpriteRenderer, frame, palette, offset);
        return true;
    },

    /** Draws what was captured. */
    end(): void {
        const entity = openEntity;
        const { gl } = SpriteRenderer;
        openEntity = undefined;
        if (!entity || !gl || layers.count === 0) return;
        layers.measure();
        const width = Math.max(1, Math.ceil(layers.maxX - layers.minX));
        const height = Math.max(1, Math.ceil(layers.maxY - layers.minY));
        const isPolished = isSpritePolishTarget(entity);
        const action = isPolished ? entity.action : 0;
        key.length = 0;
        key.push(width, height);
        layers.writeKey(key);
        key.push(isPolished, isPolished ? polishArtworkRevision() : 0, action);

        adoptContext(gl);
        const picture = choosePicture(gl, entity, width, height, isPolished ? action : undefined);
        picture.lastUsed = clock.now();
        pictures.delete(picture);
        pictures.add(picture);
        drawPicture(picture);
    },

    /** Called after each pass of entities: frees what was removed in it, and what nobody has seen for a while. */
    endFrame(_gl: WebGL2RenderingContext): void {
        paints = 0;
        condemned.forEach(deleteTexture);
        condemned.length = 0;
        const threshold = clock.now() - IDLE_MS;
        for (const picture of pictures) {
            if (picture.lastUsed >= threshold && pictures.size <= MAX_PICTURES) break;
            drop(picture);
        }
    },

    /** The sprites of an open batch may still need the textures, so they are freed after them. */
    remove(entity: Entity): void {
        for (const picture of picturesOf.get(entity) ?? []) {
            pictures.delete(picture);
            if (SpriteBatch.active) condemned.push(picture);
            else deleteTexture(picture);
        }
        picturesOf.delete(entity);
    },

    /** Forgets everything without freeing it: the textures died with their context. */
    reset(): void {
        forgetAll();
        condemned.length = 0;
        cacheContext = undefined;
    },
};
