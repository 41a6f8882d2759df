/*
 * Loses and restores a WebGL context, then checks that the set has live textures again and that
 * freeing it deletes both. The file loader is replaced by one that hands over a red image at once.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { createColorImage, createTestView } from '../../../tools/testing/createTestView';
import { Client } from '../../core/files/Client';
import { TextureSet } from './TextureSet';

afterEach(() => void vi.restoreAllMocks());

test('textures are loaded again after a lost context, until the set is freed', async () => {
    const image = createColorImage('red');
    vi.spyOn(Client, 'loadFile').mockImplementation((_, onload) => void onload?.(image as never));
    const { gl, countObjects } = createTestView(1);
    const set = new TextureSet(gl, ['cloud1.tga', 'cloud2.tga']);
    // `isTexture` is false for textures of a lost context, so old ones left in the list don't
    // count.
    const countAlive = () => set.textures.filter((texture) => texture && gl.isTexture(texture)).length;
    await expect.poll(countAlive).toBe(2);

    const loss = gl.getExtension('WEBGL_lose_context');
    const restored = new Promise((resolve) => gl.canvas.addEventListener('webglcontextrestored', resolve));
    gl.canvas.addEventListener('webglcontextlost', (event) => {
        event.preventDefault();
        // The context can be restored only after this event has been handled, so the call waits
        // for a later task.
        setTimeout(() => loss?.restoreContext());
    });
    loss?.loseContext();
    await restored;
    await expect.poll(countAlive).toBe(2);

    const before = countObjects();
    set.free();
    expect([set.textures.length, before - countObjects()]).toEqual([0, 2]);
});
