import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { writeAct } from '../../../tools/sample-game/writers/writeAct';
import { writeSpr } from '../../../tools/sample-game/writers/writeSpr';
import { clock } from '../../core/clock';
import { Client } from '../../core/files/Client';
import { MouseState } from '../../core/input/MouseState';
import { findCursorMagnet } from '../../entities/control/findCursorMagnet';
import { Entity } from '../../entities/Entity';
import { EntityManager } from '../../entities/EntityManager';
import { ControlsPreferences } from '../../preferences/ControlsPreferences';
import { GraphicsPreferences } from '../../preferences/GraphicsPreferences';
import { Cursor } from './Cursor';

const DELAY_MS = 100;
const START = 1_000_000;

/** A sprite of 25 pictures; each one is a pixel wider than the one before. */
const spr = writeSpr({
    indexed: Array.from({ length: 25 }, (_, i) => ({
        width: i + 2,
        height: 4,
        data: new Uint8Array((i + 2) * 4).fill(1),
    })),
    palette: new Uint8Array(1024).fill(200),
});
const showing = (...frames: number[]) => ({
    frames: frames.map((frame) => ({ layers: [{ x: 10, y: 10, frame }] })),
    delayMs: DELAY_MS,
});
/** The default action shows pictures 0 to 2. Each later action alternates between picture 0 and one of its own. */
const act = writeAct({
    actions: [showing(0, 1, 2), ...Array.from({ length: 13 }, (_, i) => showing(i + 3, 0, i + 4))],
});
const files: Record<string, Uint8Array> = { 'data/sprite/cursors.spr': spr, 'data/sprite/cursors.act': act };

const holder = () => document.querySelector<HTMLElement>('.cursor')!;
/** The number of the picture that is shown. */
const cell = () =>
    Math.abs(Number.parseInt(document.querySelector<HTMLElement>('.cursor__sprite')!.style.left, 10)) / 50;
const cellAt = (passedMs: number) => {
    Cursor.render(START + passedMs);
    return cell();
};

let areFilesMissing = false;
let button: HTMLButtonElement;

beforeEach(async () => {
    vi.spyOn(clock, 'now').mockReturnValue(START);
    vi.spyOn(Client, 'getFile').mockImplementation((name, onload, onerror) => {
        if (areFilesMissing) onerror?.('missing');
        else onload?.(files[name] as Uint8Array<ArrayBuffer>);
        return undefined;
    });
    Cursor.setSceneDriven(true);
    button = document.createElement('button');
    document.body.append(button);
});
afterEach(() => {
    button.remove();
    Object.assign(Cursor, { freeze: false, blockMagnetism: false });
    Cursor.setType(Cursor.ACTION.DEFAULT);
    vi.restoreAllMocks();
});

test("without its files, the game starts anyway and the system's pointer is used", async () => {
    const report = vi.spyOn(console, 'error').mockImplementation(() => {});
    areFilesMissing = true;
    await new Promise<void>((done) => Cursor.init(done));
    areFilesMissing = false;
    Cursor.render(START);
    expect(report).toHaveBeenCalledOnce();
    expect(document.body.classList.contains('custom-cursor')).toBe(false);
});

test("the cursor's actions are repeated, played once or not animated, each at its own speed", async () => {
    await new Promise<void>((done) => Cursor.init(done));
    const { DEFAULT, PICK, TARGET } = Cursor.ACTION;

    Cursor.setType(DEFAULT);
    expect([-5, 199, 200, 400, 600].map(cellAt)).toEqual([0, 0, 1, 2, 0]);
    expect(getComputedStyle(button).cursor).toBe('none');

    Cursor.setType(TARGET, true);
    const [first, , last] = [0, 50, 100].map(cellAt);
    expect(last).not.toBe(first);
    expect(cellAt(5000)).toBe(last);

    Cursor.setType(PICK, true, 2);
    const still = cellAt(0);
    expect([cellAt(100), cellAt(250)]).toEqual([still, still]);
    Cursor.freeze = true;
    Cursor.setType(DEFAULT);
    expect([Cursor.getActualType(), cellAt(0)]).toEqual([PICK, still]);
});

test('frames that look the same share a picture', () => {
    Cursor.setType(Cursor.ACTION.CLICK, false, 1);
    expect(cellAt(0)).toBe(0);
    const strip = document.querySelector<HTMLCanvasElement>('canvas.cursor__sprite')!;
    // On canvases, sprites lie 17.5 pixels above their anchor. The middle of this one is at 1 + 10, 19 + 10 - 17.5.
    const { data } = strip.getContext('2d')!.getImageData(11, 11, 1, 1);
    expect([...data]).toEqual([200, 200, 200, 255]);
});

test('the cursor changes over clickable elements, and then shows its old picture again', () => {
    const { CLICK, TALK, TARGET, DEFAULT } = Cursor.ACTION;
    const other = document.createElement('a');
    button.after(other);
    const send = (element: Element, type: string, relatedTarget: Element | null = null) => {
        element.dispatchEvent(new MouseEvent(type, { bubbles: true, relatedTarget }));
        return Cursor.getActualType();
    };
    Cursor.setType(TALK);
    expect(send(button, 'mouseover')).toBe(CLICK);
    expect(send(button, 'mouseout', other)).toBe(CLICK);
    expect(send(other, 'mouseover')).toBe(CLICK);
    expect(send(other, 'mouseout', document.body)).toBe(TALK);

    // The player chooses a skill's target while the mouse is over the button. The old cursor must not return
    // afterwards.
    Cursor.setType(TARGET);
    Cursor.freeze = true;
    expect(send(button, 'mouseover')).toBe(TARGET);
    Cursor.freeze = false;
    Cursor.setType(DEFAULT);
    expect(send(button, 'mouseup')).toBe(CLICK);
    expect(send(button, 'mouseout', document.body)).toBe(DEFAULT);
    other.remove();
});

test('the cursor snaps to the middle of the entity under the pointer, if the player wants that', () => {
    Cursor.findMagnet = findCursorMagnet;
    const entity = new Entity();
    entity.objecttype = Entity.TYPE_ITEM;
    Object.assign(entity.boundingRect, { x1: 100, y1: 100, x2: 140, y2: 120 });
    vi.spyOn(EntityManager, 'getOverEntity').mockReturnValue(entity);
    Object.assign(MouseState.screen, { x: 110, y: 105 });
    ControlsPreferences.itemsnap = true;
    const shift = () => {
        Cursor.render(START);
        return holder().style.transform;
    };
    expect(shift()).toBe('translate(10px, 5px)');
    entity.objecttype = Entity.TYPE_MOB;
    expect(shift()).toBe('translate(0px, 0px)');
    ControlsPreferences.itemsnap = false;
});

test("the player can turn the game's cursor off", () => {
    document.body.classList.remove('custom-cursor');
    GraphicsPreferences.cursor = false;
    Cursor.render(START);
    expect(holder().style.display).toBe('none');
    expect(document.body.classList.contains('custom-cursor')).toBe(false);
    GraphicsPreferences.cursor = true;
});
