import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Disposables } from '../core/Disposables';
import { Client } from '../core/files/Client';
import { WebGL } from '../core/gl/WebGL';
import { KeyState } from '../core/input/KeyState';
import { GUIComponent } from '../ui/window/GUIComponent';
import { UIManager } from '../ui/window/UIManager';
import { ChatBox } from '../windows/chat/ChatBox/ChatBox';
import { ScreenCapture } from './ScreenCapture';

const owned = new Disposables();
const addText = vi.fn();

const press = (keyCode: number) => {
    const event = new KeyboardEvent('keydown', { keyCode, bubbles: true, cancelable: true });
    document.body.dispatchEvent(event);
    return event.defaultPrevented;
};

/** Adds a scene of one colour behind everything else. */
function showScene(): void {
    const canvas = document.createElement('canvas');
    canvas.style.cssText = 'position: absolute; top: 0; left: 0; width: 300px; height: 200px';
    document.body.append(canvas);
    owned.add(() => canvas.remove());
    const gl = WebGL.getContext(canvas);
    gl.clearColor(0, 0.4, 0, 1);
    gl.clear(gl.COLOR_BUFFER_BIT);
}

beforeEach(() => {
    addText.mockClear();
    owned.add(ScreenCapture.init());
    const css = ':host { top: 50px; left: 50px } .log, p { width: 40px; height: 40px; margin: 0; overflow-y: auto }';
    const chat = new GUIComponent('Log', css);
    chat.render = () =>
        `<div class="log"><p style="background: blue"></p><p style="background: rgb(200, 0, 0)"></p></div>`;
    UIManager.addComponent(chat);
    vi.spyOn(ChatBox, 'addText').mockImplementation(addText);
    vi.spyOn(Client, 'loadFile').mockImplementation((_name, _onload, onerror) => {
        onerror?.('Missing' as never);
        return undefined;
    });
});

afterEach(() => {
    owned.dispose();
    UIManager.removeComponents();
    UIManager.components.delete('Log');
    KeyState.ALT = false;
    vi.restoreAllMocks();
});

test('Alt+P offers a picture of the scene and its windows in the chat', async () => {
    const otherListener = vi.fn();
    window.addEventListener('keydown', otherListener);
    owned.add(() => window.removeEventListener('keydown', otherListener));
    expect(press(KeyState.P)).toBe(false);
    KeyState.ALT = true;
    expect([press(KeyState.P), otherListener.mock.calls.length]).toEqual([true, 1]);

    // The presses above took no picture, since there was no chat yet.
    ChatBox.prepare();
    showScene();
    const chat = UIManager.getComponent('Log');
    chat.append();
    chat.query('.log').scrollTop = 40;
    press(KeyState.P);
    await expect.poll(() => addText).toHaveBeenCalledOnce();
    const [line, ...kind] = addText.mock.calls[0];
    expect(kind).toEqual([ChatBox.TYPE.PUBLIC, ChatBox.FILTER.PUBLIC_LOG, null, true]);
    const chatLine = document.createElement('div');
    chatLine.innerHTML = line;
    expect(chatLine.textContent).toMatch(
        /^Screenshot [-\d]+ [:.\d]+ \(GMT [-+.\d]+\) can be saved by clicking here\.$/,
    );
    const link = chatLine.querySelector('a');
    expect(link?.download).toMatch(/^ScreenShot \(.*\(GMT .*\)\)\.png$/);

    const picture = new Image();
    picture.src = link?.href ?? '';
    owned.add(() => URL.revokeObjectURL(picture.src));
    await picture.decode();
    const canvas = document.createElement('canvas');
    Object.assign(canvas, { width: picture.width, height: picture.height });
    const context = canvas.getContext('2d');
    context?.drawImage(picture, 0, 0);
    const colorAt = (x: number, y: number) => [...(context?.getImageData(x, y, 1, 1).data.slice(0, 3) ?? [])];
    expect([colorAt(1, 1), colorAt(49, 49), colorAt(51, 51)]).toEqual([
        [0, 102, 0],
        [0, 102, 0],
        [200, 0, 0],
    ]);
});
