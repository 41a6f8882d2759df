import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { clock } from '../../core/clock';
import { Client } from '../../core/files/Client';
import { GraphicsDevice } from '../../core/gl/GraphicsDevice';
import { Camera } from '../../renderer/camera/Camera';
import { Renderer } from '../../renderer/frame/Renderer';
import { SpriteRenderer } from '../../renderer/sprites/SpriteRenderer';
import { Entity } from '../Entity';
import { EntityLinks } from '../EntityLinks';
import { EntityManager } from '../EntityManager';
import type { AttachmentRecord } from './EntityAttachments';

const START = 1_700_000_000_000;
const FRAMES = 4;
const ACTIONS = 8;

/** Each layer's index is its action times ten plus its frame. */
const actions = Array.from({ length: ACTIONS }, (_, action) => ({
    delay: 100,
    animations: Array.from({ length: FRAMES }, (_, frame) => ({ layers: [{ index: action * 10 + frame }] })),
}));
const files: Readonly<Record<string, unknown>> = { spr: { frames: [{}] }, act: { actions, sounds: [] } };

let arrivals: (() => void)[] = [];
let failures: (() => void)[] = [];

beforeEach(() => {
    arrivals = [];
    failures = [];
    Renderer.tick = START;
    vi.spyOn(clock, 'now').mockReturnValue(START);
    vi.spyOn(Client, 'loadFile').mockImplementation((name, onLoad, onError) => {
        const content = files[name.slice(-3)] as never;
        if (onLoad) arrivals.push(() => onLoad(content));
        if (onError) failures.push(() => onError(''));
        return content;
    });
});

afterEach(() => {
    vi.restoreAllMocks();
    EntityManager.free();
    Renderer.tick = 0;
    Camera.direction = 0;
    GraphicsDevice.gl = undefined;
    EntityLinks.strAnimationEffect = undefined;
});

function loadAll(): void {
    for (const arrive of arrivals.splice(0)) arrive();
}

/** Creates an entity that records which layers are drawn at a time. */
function createEntity(objecttype: number = Entity.TYPE_MOB) {
    const entity = new Entity({ objecttype, GID: 5, direction: 3 });
    const drawn: number[] = [];
    vi.spyOn(entity, 'renderLayer').mockImplementation(({ index }) => void drawn.push(index));
    const draw = (elapsedMs: number) => {
        drawn.length = 0;
        entity.attachments.renderBefore(START + elapsedMs);
        entity.attachments.render(START + elapsedMs);
        return [...drawn];
    };
    loadAll();
    return { entity, attachments: entity.attachments, draw };
}

const CASES: { name: string; record: AttachmentRecord; frames: Record<number, number | undefined>; left: number }[] = [
    { name: 'plays once', record: { frame: 2 }, frames: { 0: 20, 299: 22, 300: 23, 301: undefined }, left: 0 },
    { name: 'stays', record: { frame: 2, stopAtEnd: true }, frames: { 300: 23, 9000: 23 }, left: 1 },
    { name: 'repeats', record: { frame: 0, repeat: true }, frames: { 450: 0, 650: 2 }, left: 1 },
    {
        name: 'repeats for a while',
        record: { frame: 0, repeat: true, duration: 3000 },
        frames: { 2999: 1, 3000: undefined },
        left: 0,
    },
    { name: 'is held', record: { frame: 1, animationId: 2 }, frames: { 0: 12, 9000: 12 }, left: 1 },
    { name: 'has its own pace', record: { frame: 0, delay: 50 }, frames: { 100: 2 }, left: 1 },
    { name: 'begins later', record: { frame: 0, startTick: START + 500 }, frames: { 499: undefined, 600: 1 }, left: 1 },
    { name: 'follows the direction', record: {}, frames: { 0: 50 }, left: 1 },
    { name: 'follows the direction, not its frame', record: { frame: 1, direction: true }, frames: { 0: 50 }, left: 1 },
];
test.each(CASES)('an attachment that $name', ({ record, frames, left }) => {
    Camera.direction = 2;
    const { attachments, draw } = createEntity();
    attachments.add({ file: 'test', ...record });
    loadAll();
    for (const [elapsed, layer] of Object.entries(frames)) {
        expect(draw(Number(elapsed)), elapsed).toEqual(layer === undefined ? [] : [layer]);
    }
    expect(attachments.list).toHaveLength(left);
});

test('one id has one attachment, unless they are stackable', () => {
    const { attachments } = createEntity();
    attachments.add({ uid: 5, file: 'a' });
    loadAll();
    attachments.add({ uid: 5, file: 'b' });
    attachments.add({ uid: 5, file: 'c' });
    loadAll();
    attachments.add({ uid: 5, file: 'd', stackable: true });
    loadAll();
    expect(attachments.list.map(({ file }) => file)).toEqual(['c', 'd']);
    expect(attachments.get('5')).toMatchObject({ file: 'c' });
    attachments.remove('5');
    expect(attachments.list).toHaveLength(2);
    attachments.remove(5);
    expect(attachments.list).toHaveLength(0);
});

test('an attachment that is removed while it loads never shows', () => {
    const { attachments } = createEntity();
    attachments.add({ uid: 'status-sleep', file: 'status-sleep' });
    attachments.remove('status-sleep');
    loadAll();
    expect(attachments.list).toEqual([]);
});

test('attachments have their own opacity, place and light, and leave the entity as it was', () => {
    const { entity, attachments } = createEntity();
    entity.effectColor.set([0.5, 0.25, 0, 0.75]);
    entity.position[0] = 3;
    const drawn: object[] = [];
    vi.mocked(entity.renderLayer).mockImplementation((_layer, _sprite, _palette, _size, offset) => {
        const { depth, zIndex } = SpriteRenderer;
        drawn.push({ color: [...entity.effectColor], offset: [...Array.from(offset)], depth, zIndex });
    });
    attachments.add({ file: 'a', head: true, opacity: 0.5, depth: 5 });
    attachments.add({ file: 'b', head: true, xOffset: 2.7, renderBefore: true });
    loadAll();
    attachments.renderBefore(START);
    attachments.render(START);
    expect(drawn).toEqual([
        { color: [1, 1, 1, 1], offset: [2, 0], depth: 0, zIndex: 1 },
        { color: [1, 1, 1, 0.5], offset: [0, -100], depth: 5, zIndex: 500 },
    ]);
    expect([...entity.effectColor]).toEqual([0.5, 0.25, 0, 0.75]);
    expect(SpriteRenderer.depth).toBe(0);
    expect(SpriteRenderer.position[0]).toBe(3);
});

test('an effect holder is removed after its last attachment, but not while another loads', () => {
    const { entity, attachments, draw } = createEntity(Entity.TYPE_EFFECT);
    EntityManager.add(entity);
    attachments.add({ uid: 1, file: 'a', frame: 0 });
    loadAll();
    attachments.add({ uid: 1, file: 'again', frame: 0 });
    loadAll();
    failures = [];
    attachments.add({ uid: 2, file: 'missing', frame: 0 });
    draw(300);
    expect([attachments.list.length, entity.remove_tick]).toEqual([0, 0]);
    failures[0]();
    draw(316);
    expect(entity).toMatchObject({ GID: -1, remove_tick: START });
    expect(EntityManager.get(5)).toBeNull();
});

test('an STR animation follows its entity, and a broken one does not stop the others', () => {
    const created: unknown[][] = [];
    const render = vi.fn();
    const afterRender = vi.fn();
    const rebind = vi.spyOn(SpriteRenderer, 'bind3DContext').mockReturnValue();
    const error = vi.spyOn(console, 'error').mockReturnValue();
    GraphicsDevice.gl = {} as WebGL2RenderingContext;
    EntityLinks.strAnimationEffect = class {
        static ready = true;
        static init = vi.fn();
        static beforeRender = vi.fn();
        static afterRender = afterRender;
        ownerEntity: unknown;
        ownerDirection = 0;
        position = new Float32Array(3);
        persistent = false;
        xOffset = 0;
        yOffset = 0;
        needCleanUp = false;
        render = render;
        constructor(...values: unknown[]) {
            created.push(values);
        }
    };
    const { entity, attachments, draw } = createEntity();
    attachments.add({ strFile: 'data\\texture\\effect\\aura\\halo.str', yOffset: 4 });
    attachments.add({ file: 'a', frame: 0 });
    loadAll();
    expect(created).toEqual([['data/texture/effect/aura/halo.str', entity.position, START, 'aura/']]);
    const effect = attachments.list[0].strEffect;
    expect(effect).toMatchObject({ ownerEntity: entity, yOffset: 4, persistent: false });

    render.mockImplementationOnce(() => {
        throw new Error('no texture');
    });
    expect(draw(0)).toEqual([0]);
    expect(error).toHaveBeenCalledWith('STR attachment error:', expect.any(Error));
    expect([afterRender, rebind].map((call) => call.mock.calls.length)).toEqual([1, 1]);
    expect(attachments.list).toHaveLength(2);
    Object.assign(effect!, { needCleanUp: true });
    draw(100);
    expect(attachments.list).toHaveLength(1);
});
