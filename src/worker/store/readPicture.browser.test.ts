/*
 * Compares decoded pictures with exact pixel values in a real browser, since canvas and WebGL do
 * the decoding. One test goes through an image element and a 2D canvas, the other through a WebGL
 * texture. Both expect magenta to become four zeros.
 */
import { expect, test } from 'vitest';
import { writeBmp } from '../../../tools/sample-game/writers/writeBmp';
import { writeTga } from '../../../tools/sample-game/writers/writeTga';
import { decodeTarga, decodeTexture, keyOutBitmap } from './readPicture';

/** The expected pixels: transparent instead of magenta, and a colour that stays. */
const PIXELS = Uint8Array.of(0, 0, 0, 0, 10, 200, 30, 255);
/**
 * `Uint8Array.from` makes a fresh array, so its buffer holds exactly the bytes of the bitmap and
 * nothing around them.
 */
const BITMAP = Uint8Array.from(writeBmp({ width: 2, height: 1, data: PIXELS })).buffer;
/** An image with magenta, a half-transparent colour, and an invisible white. */
const TARGA = writeTga({
    width: 3,
    height: 1,
    data: Uint8Array.of(255, 0, 255, 255, 10, 200, 30, 128, 255, 255, 255, 0),
});

test('a bitmap loses its magenta and keeps its other colours', async () => {
    const image = new Image();
    image.src = await keyOutBitmap(BITMAP);
    // Drawing before the image is decoded would leave the canvas empty.
    await image.decode();
    const context = Object.assign(document.createElement('canvas'), { width: 2, height: 1 }).getContext('2d')!;
    context.drawImage(image, 0, 0);
    expect([...context.getImageData(0, 0, 2, 1).data]).toEqual([...PIXELS]);
});

test('a texture is uploaded without its magenta, and half-transparent colours stay the same', async () => {
    const gl = document.createElement('canvas').getContext('webgl2')!;
    // A texture can't be read directly, so it is attached to a framebuffer and read from there.
    // This gives the stored values, whereas a 2D canvas could round half-transparent colours.
    const readBack = (picture: ImageBitmap) => {
        gl.bindTexture(gl.TEXTURE_2D, gl.createTexture());
        gl.texImage2D(gl.TEXTURE_2D, 0, gl.RGBA, gl.RGBA, gl.UNSIGNED_BYTE, picture);
        gl.bindFramebuffer(gl.FRAMEBUFFER, gl.createFramebuffer());
        gl.framebufferTexture2D(
            gl.FRAMEBUFFER,
            gl.COLOR_ATTACHMENT0,
            gl.TEXTURE_2D,
            gl.getParameter(gl.TEXTURE_BINDING_2D),
            0,
        );
        const pixels = new Uint8Array(picture.width * 4);
        gl.readPixels(0, 0, picture.width, 1, gl.RGBA, gl.UNSIGNED_BYTE, pixels);
        return [...pixels];
    };
    expect(readBack(await decodeTexture(BITMAP, 'image/bmp'))).toEqual([...PIXELS]);
    // The middle pixel keeps 10, 200, 30 at alpha 128; multiplied by its alpha, it would be about
    // 5, 100, 15. The white pixel with alpha 0 turns into zeros.
    expect(readBack(await decodeTarga(TARGA.buffer))).toEqual([0, 0, 0, 0, 10, 200, 30, 128, 0, 0, 0, 0]);
});
