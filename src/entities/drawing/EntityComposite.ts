import { clock } from '../../core/clock';
import { uploadTexture } from '../../core/gl/uploadTexture';
import { GraphicsPreferences } from '../../preferences/GraphicsPreferences';
import { CapturedLayers } from '../../renderer/sprites/CapturedLayers';
import type { CanvasFrame } from '../../renderer/sprites/getTintedFrameCanvas';
import { PictureKey } from '../../renderer/sprites/PictureKey';
import { SpriteBatch } from '../../renderer/sprites/SpriteBatch';
import { SpriteRenderer } from '../../renderer/sprites/SpriteRenderer';
import type { Entity } from '../Entity';
import { isSpritePolishTarget } from './isSpritePolishTarget';
import { paintComposite } from './paintComposite';

const IDLE_MS = 2000;
/** The number of entities whose pictures are kept at the same time. */
const MAX_ENTITIES = 512;
/** How many pictures of one entity are kept, because the steps of its walk are repeated. */
const PICTURES_PER_ENTITY = 8;
/**
 * The number of pictures that are painted in one frame. When a whole crowd changes at once, the other entities show
 * their last picture for a few frames more.
 */
const PAINTS_PER_FRAME = 12;
const MAX_WAITS = 4;

interface Picture {
    readonly gl: WebGL2RenderingContext;
    readonly texture: WebGLTexture;
    lastUsed: number;
    /** Number of frames in which this picture was shown because the next one was not painted yet. */
    waits: number;
    /** Identifies the layers that the picture was painted from. */
    key: PictureKey;
    /** Size in sprite pixels. */
    width: number;
    height: number;
    /** The picture's centre, from the entity's anchor. */
    offsetX: number;
    offsetY: number;
}

/** The pictures of each entity, the last shown first. */
const picturesOf = new Map<Entity, Picture[]>();
const condemned: Picture[] = [];
const layers = new CapturedLayers();
/**
 * The key for the layers that are being drawn. When a picture is painted from them, it takes this object and gives its
 * old one in exchange.
 */
let key = new PictureKey();
let cacheContext: WebGL2RenderingContext | undefined;
let openEntity: Entity | undefined;
let paints = 0;

function createPicture(gl: WebGL2RenderingContext): Picture {
    const texture = gl.createTexture();
    return { gl, texture, lastUsed: 0, waits: 0, key: new PictureKey(), width: 0, height: 0, offsetX: 0, offsetY: 0 };
}

function deleteTexture({ gl, texture }: Picture): void {
    gl.deleteTexture(texture);
}

function adoptContext(gl: WebGL2RenderingContext): void {
    if (cacheContext === gl) return;
    for (const own of picturesOf.values()) own.forEach(deleteTexture);
    picturesOf.clear();
    cacheContext = gl;
}

/** Paints the entity's collected layers into one picture. `action` is only given for entities with polished artwork. */
function paint(picture: Picture, action: number | undefined): void {
    const { gl, texture } = picture;
    const { width, height, minX, minY } = layers;
    const oldKey = picture.key;
    paints++;
    picture.key = key;
    key = oldKey;
    picture.width = width;
    picture.height = height;
    picture.offsetX = minX + width / 2;
    picture.offsetY = minY + height / 2;
    const filter = GraphicsPreferences.pixelPerfectSprites ? gl.NEAREST : gl.LINEAR;
    uploadTexture(gl, paintComposite(layers, action), { filter, texture });
}

const isCurrent = (picture: Picture) => picture.key.equals(key);

/** Whether an entity shows its last picture once more, because enough new ones have been painted in this frame. */
const mayWait = (picture: Picture) => paints >= PAINTS_PER_FRAME && picture.waits++ < MAX_WAITS;

/**
 * Returns the picture of the entity's collected layers, and paints it if there is none yet. If too many others have
 * been painted in this frame, it returns the entity's last picture instead.
 */
function choosePicture(gl: WebGL2RenderingContext, entity: Entity, action: number | undefined): Picture {
    let own = picturesOf.get(entity);
    if (!own) {
        own = [];
        picturesOf.set(entity, own);
    }
    let index = own.findIndex(isCurrent);
    if (index === 0 || (index < 0 && own.length > 0 && mayWait(own[0]))) return own[0];
    if (index < 0) {
        if (own.length < PICTURES_PER_ENTITY) own.push(createPicture(gl));
        index = own.length - 1;
        paint(own[index], action);
    }
    const picture = own[index];
    picture.waits = 0;
    own.copyWithin(1, 0, index);
    own[0] = picture;
    return picture;
}

/** Deletes the entity's pictures that were last shown before the given time. */
function dropIdle(own: Picture[], entity: Entity, threshold: number): void {
    while (own.length > 0 && own[own.length - 1].lastUsed < threshold) deleteTexture(own.pop()!);
    if (own.length === 0) picturesOf.delete(entity);
}

/** Forgets the entity that was last drawn before all others. */
function dropOldest(): void {
    let oldest: Entity | undefined;
    let lastUsed = Number.POSITIVE_INFINITY;
    for (const [entity, [shown]] of picturesOf) {
        if (shown.lastUsed >= lastUsed) continue;
        oldest = entity;
        lastUsed = shown.lastUsed;
    }
    if (oldest) EntityComposite.remove(oldest);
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

    /** Begins to collect the layers of an entity. On a 2D canvas, each layer is drawn at once instead. */
    begin(entity: Entity): void {
        layers.clear();
        openEntity = SpriteRenderer.gl && !SpriteRenderer.is2D ? entity : undefined;
    },

    /**
     * Runs a function that draws something beside the entity, such as its shadow. These sprites go straight to the
     * screen, and don't become part of the entity's kept picture.
     */
    suspend(action: () => void): void {
        const entity = openEntity;
        openEntity = undefined;
        try {
            action();
        } finally {
            openEntity = entity;
        }
    },

    /** Collects the layer that `SpriteRenderer` is ready to draw. If this returns false, the caller has to draw it. */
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

    /** Draws the layers that were collected since `begin`, as one sprite. */
    end(): void {
        const entity = openEntity;
        const { gl } = SpriteRenderer;
        openEntity = undefined;
        if (!entity || !gl || layers.count === 0) return;
        layers.measure();
        const action = isSpritePolishTarget(entity) ? entity.action : undefined;
        key.describe(layers, action);
        adoptContext(gl);
        const picture = choosePicture(gl, entity, action);
        picture.lastUsed = clock.now();
        drawPicture(picture);
    },

    /**
     * Called after each pass of entities. Frees the pictures of removed entities, and those that were not shown for a
     * while.
     */
    endFrame(_gl: WebGL2RenderingContext): void {
        paints = 0;
        condemned.forEach(deleteTexture);
        condemned.length = 0;
        const threshold = clock.now() - IDLE_MS;
        picturesOf.forEach((own, entity) => {
            dropIdle(own, entity, threshold);
        });
        while (picturesOf.size > MAX_ENTITIES) dropOldest();
    },

    /** Forgets an entity's pictures. Their textures are freed after an open batch, whose sprites may need them. */
    remove(entity: Entity): void {
        for (const picture of picturesOf.get(entity) ?? []) {
            if (SpriteBatch.active) condemned.push(picture);
            else deleteTexture(picture);
        }
        picturesOf.delete(entity);
    },

    /** Forgets everything without freeing it: the textures died with their context. */
    reset(): void {
        picturesOf.clear();
        condemned.length = 0;
        cacheContext = undefined;
    },
};
