import { errorText } from '../../core/errorText';
import { type Texels, uploadTexture } from '../../core/gl/uploadTexture';
import { WebGL } from '../../core/gl/WebGL';
import { ConfigStore } from '../../core/state/ConfigStore';
import { hasFeature } from '../../core/state/features';
import { ACT } from '../../Loaders/sprites/ACT';
import { type CompiledFrame, type CompiledSprite, SPR } from '../../Loaders/sprites/SPR';
import { takeRawFiles } from '../../renderer/sprites/takeRawFiles';

/** The folder's name holds bytes of the Korean code page, as do those of the first skin's digits. */
const FOLDER = 'data/sprite/ÀÌÆÑÆ®/';
const SKIN_FILES = [
    { BaseNumber: '¼ýÀÚ', BaseMsg: 'msg', BaseBlue: 'bluemsg' },
    { BaseNumber: 'NewNumber', BaseMsg: 'NewNumber_MSG', BaseBlue: 'NewNumber_BMSG' },
    { BaseNumber: 'Han', BaseMsg: 'Han_MSG', BaseBlue: 'Han_BMSG' },
    { BaseNumber: 'NewNumberH', BaseMsg: 'NewNumberH_MSG', BaseBlue: 'NewNumberH_BMSG' },
] as const;

/** Frames of the message sprites. */
const MESSAGES = ['miss', 'guard', 'crit', 'critbg', 'luckybg', 'lucky'] as const;
type MessageName = (typeof MESSAGES)[number];

/** The `type` of a sprite's true-colour frame. */
const TRUE_COLOR = 1;
/** Empty pixels around a glyph. */
const GLYPH_RIM = 1;
const DIGITS = 10;
/** Glyphs that stand after the digits of a shortened number. */
export const THOUSANDS_GLYPH = 10;
export const MILLIONS_GLYPH = 11;

export interface MessagePicture {
    texture: WebGLTexture | null;
    readonly canvas: HTMLCanvasElement;
}

type MessagePictures = Partial<Record<MessageName, MessagePicture>>;

/** The pictures of a skin. All fields are empty until the files have loaded. */
export interface DamageSkin {
    /** The digits, and the letters of shortened numbers. */
    readonly glyphs: CompiledSprite;
    readonly msg: MessagePictures;
    readonly msgBlue: MessagePictures;
    /** A factor for every drawn size. */
    readonly Scale: readonly [x: number, y: number];
}

const EMPTY_SKIN: DamageSkin = {
    glyphs: { frames: [], palette: null, rgba_index: 0, old_rgba_index: 0 },
    msg: {},
    msgBlue: {},
    Scale: [1, 1],
};

/**
 * Returns the side of a texture that has room for a picture. On a zoomed-out page the pixel ratio is below 1, but the
 * texture must still hold the whole picture.
 */
function getTextureSide(side: number): number {
    return WebGL.toPowerOfTwo(side * Math.max(globalThis.devicePixelRatio || 1, 1));
}

function uploadPicture(gl: WebGL2RenderingContext, picture: HTMLCanvasElement | Texels): WebGLTexture {
    return uploadTexture(gl, picture, { filter: gl.LINEAR, hasMipmaps: Boolean(ConfigStore.get('enableMipmap')) });
}

/**
 * Makes a digit a frame of a sprite, so that all numbers of a fight are drawn together. The empty rim parts it from the
 * next digit and softens its edges.
 */
function createGlyph(gl: WebGL2RenderingContext, picture: HTMLCanvasElement): CompiledFrame {
    const width = picture.width + 2 * GLYPH_RIM;
    const height = picture.height + 2 * GLYPH_RIM;
    const pixels = picture.getContext('2d')!.getImageData(-GLYPH_RIM, -GLYPH_RIM, width, height).data;
    const data = new Uint8Array(pixels.buffer);
    const texture = uploadPicture(gl, { width, height, data });
    return { type: TRUE_COLOR, width, height, originalWidth: width, originalHeight: height, data, texture };
}

function createMessages(gl: WebGL2RenderingContext, sprite: SPR): MessagePictures {
    const pictures: MessagePictures = {};
    MESSAGES.forEach((name, index) => {
        const frame = sprite.getCanvasFromFrame(index);
        const canvas = document.createElement('canvas');
        canvas.width = getTextureSide(frame.width);
        canvas.height = getTextureSide(frame.height);
        const left = (canvas.width - frame.width) >> 1;
        canvas.getContext('2d')!.drawImage(frame, left, (canvas.height - frame.height) >> 1);
        pictures[name] = { texture: uploadPicture(gl, canvas), canvas };
    });
    return pictures;
}

const listMessages = (skin: DamageSkin | undefined): MessagePicture[] =>
    skin ? [...Object.values(skin.msg), ...Object.values(skin.msgBlue)] : [];

function createSkin(gl: WebGL2RenderingContext, files: readonly ArrayBuffer[], glyphCount: number): DamageSkin {
    const [digits, msg, msgBlue] = files.slice(0, 3).map((file) => new SPR(file));
    const [firstLayer] = new ACT(files[3]).actions[0]?.animations[0]?.layers ?? [];
    const frames = Array.from({ length: glyphCount }, (_, i) => createGlyph(gl, digits.getCanvasFromFrame(i)));
    return {
        glyphs: { ...EMPTY_SKIN.glyphs, frames },
        msg: createMessages(gl, msg),
        msgBlue: createMessages(gl, msgBlue),
        Scale: firstLayer?.scale ?? [1, 1],
    };
}

/** The styles that the floating numbers are drawn in. */
export class DamageSkins {
    /** Large numbers are shortened, with a glyph for thousands or millions. */
    hasSuffixes = false;
    private readonly skins: (DamageSkin | undefined)[] = [];

    /** The number of the skin for the player's choice. Older clients have only the first one. */
    static toIndex(choice: number): number {
        return hasFeature('damageSkins') ? choice : 0;
    }

    /** Loads the skins that the client date and the configuration need, unless they are loaded already. */
    load(gl: WebGL2RenderingContext): void {
        const hasSuffixes = Boolean(ConfigStore.get('enableDmgSuffix', false));
        const isChanged = hasSuffixes !== this.hasSuffixes;
        this.hasSuffixes = hasSuffixes;
        const lastIndex = DamageSkins.toIndex(SKIN_FILES.length - 1);
        for (let index = 0; index <= lastIndex; index++) {
            if (isChanged || !this.skins[index]) this.request(gl, index);
        }
    }

    /** Returns the skin, or the first one if it isn't there. Undefined before any was requested. */
    get(index: number): DamageSkin | undefined {
        return this.skins[index] ?? this.skins[0];
    }

    /** Creates the textures of the message pictures in the new context. */
    contextRestored(gl: WebGL2RenderingContext): void {
        for (const skin of this.skins) {
            for (const glyph of skin?.glyphs.frames ?? []) glyph.texture = uploadPicture(gl, glyph);
            for (const picture of listMessages(skin)) picture.texture = uploadPicture(gl, picture.canvas);
        }
    }

    private request(gl: WebGL2RenderingContext, index: number): void {
        const { BaseNumber, BaseMsg, BaseBlue } = SKIN_FILES[index];
        const glyphCount = this.hasSuffixes ? MILLIONS_GLYPH + 1 : DIGITS;
        const requested: DamageSkin = { ...EMPTY_SKIN };
        this.free(gl, this.skins[index]);
        this.skins[index] = requested;
        const names = [`${BaseNumber}.spr`, `${BaseMsg}.spr`, `${BaseBlue}.spr`, `${BaseNumber}.act`];
        takeRawFiles(
            names.map((name) => FOLDER + name),
            (files) => {
                // A later request may have replaced this one.
                if (this.skins[index] !== requested) return;
                try {
                    this.skins[index] = createSkin(gl, files, glyphCount);
                } catch (error) {
                    console.error(`Damage::init() - ${errorText(error)}`);
                }
            },
        );
    }

    private free(gl: WebGL2RenderingContext, skin: DamageSkin | undefined): void {
        skin?.glyphs._atlasRelease?.();
        for (const { texture = null } of skin?.glyphs.frames ?? []) gl.deleteTexture(texture);
        for (const { texture } of listMessages(skin)) gl.deleteTexture(texture);
    }
}
