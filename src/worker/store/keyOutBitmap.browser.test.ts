import { expect, test } from 'vitest';
import { writeBmp } from '../../../tools/sample-game/writers/writeBmp';
import { keyOutBitmap } from './keyOutBitmap';

test('a bitmap loses its magenta and keeps its other colours', async () => {
    const data = Uint8Array.of(0, 0, 0, 0, 10, 200, 30, 255);
    const bytes = Uint8Array.from(writeBmp({ width: 2, height: 1, data }));
    const image = new Image();
    image.src = await keyOutBitmap(bytes.buffer);
    await image.decode();
    const context = Object.assign(document.createElement('canvas'), { width: 2, height: 1 }).getContext('2d')!;
    context.drawImage(image, 0, 0);
    expect([...context.getImageData(0, 0, 2, 1).data]).toEqual([...data]);
});
