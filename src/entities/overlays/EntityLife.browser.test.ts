/*
 * Checks the bar by its pixels, its canvas height and its place on the page. `createEntity` draws
 * a bar through `update`, and `colorAt` reads single pixels back. The tests of the place call
 * `render` with a matrix and look at the overlay's position.
 */
import { mat4 } from 'gl-matrix';
import { beforeEach, expect, test } from 'vitest';
import { Renderer } from '../../renderer/frame/Renderer';
import { VerticalFlip } from '../../renderer/postprocess/VerticalFlip';
import { Entity } from '../Entity';

const RUNE_KNIGHT = 4054;
const DRAGON_KNIGHT = 4252;

const FRAME = '#10189c';
const BACKGROUND = '#424242';
const RED = '#ff0000';
const GREEN = '#10ef21';
const YELLOW = '#ffff00';
const PINK = '#ff00e7';

function createEntity(objecttype: number, values: object, job = 0): Entity {
    const entity = new Entity();
    // Type and job have to be set before `update`, which picks colours and height by them.
    entity.objecttype = objecttype;
    entity.view.setClassOnly(job);
    Object.assign(entity.life, values);
    entity.life.update();
    return entity;
}

function colorAt({ life }: Entity, x: number, y: number): string {
    const [red, green, blue] = life.canvas.getContext('2d')!.getImageData(x, y, 1, 1).data;
    return `#${[red, green, blue].map((part) => part.toString(16).padStart(2, '0')).join('')}`;
}

beforeEach(() => {
    Renderer.width = 400;
    Renderer.height = 300;
});

// The inner bar is 58 pixels wide and starts at x = 1, so x = `filled` is its last coloured pixel:
// 58 * 0.2 = 11.6 gives 12. A share above 1 counts as 1, and the frame follows at x = 59.
test.each([
    { name: 'a monster at 20 %', type: Entity.TYPE_MOB, hp: 20, filled: 12, color: YELLOW },
    { name: 'a monster at 30 %', type: Entity.TYPE_MOB, hp: 30, filled: 17, color: PINK },
    { name: 'a player at 20 %', type: Entity.TYPE_PC, hp: 20, filled: 12, color: RED },
    { name: 'a player with more than the maximum', type: Entity.TYPE_PC, hp: 130, filled: 58, color: GREEN },
])('the bar of $name', ({ type, hp, filled, color }) => {
    const entity = createEntity(type, { hp, hp_max: 100 });
    expect([0, 1, filled, filled + 1].map((x) => colorAt(entity, x, 2))).toEqual([
        FRAME,
        color,
        color,
        filled === 58 ? FRAME : BACKGROUND,
    ]);
});

test('a bar follows its points, also where only its colour changes', () => {
    const entity = createEntity(Entity.TYPE_PC, { hp: 1000, hp_max: 1000 });
    // 252 and 251 both round to 15 pixels, so the second draws nothing. 249 gives 14, which still
    // covers x = 14, and is below a quarter.
    const colors = [252, 251, 249, 0].map((hp) => {
        Object.assign(entity.life, { hp }).update();
        return colorAt(entity, 14, 2);
    });
    expect(colors).toEqual([GREEN, GREEN, RED, BACKGROUND]);
});

const HP = { hp: 50, hp_max: 100 };
const SP = { sp: 50, sp_max: 100 };
const AP = { ap: 50, ap_max: 100 };

// The first bar takes 3 + 2 pixels, each further one 4. AP adds height only for the fourth class;
// otherwise its bar falls outside the canvas.
test.each([
    { name: 'HP alone', values: HP, job: 0, height: 5 },
    { name: 'SP', values: { ...HP, ...SP }, job: 0, height: 9 },
    { name: 'AP of the fourth class', values: { ...HP, ...SP, ...AP }, job: DRAGON_KNIGHT, height: 13 },
    { name: 'AP of the third class', values: { ...HP, ...SP, ...AP }, job: RUNE_KNIGHT, height: 9 },
    { name: 'hunger', values: { ...HP, ...SP, hunger: 10, hunger_max: 100 }, job: 0, height: 13 },
])('$name makes the bar $height pixels high', ({ values, job, height }) => {
    expect(createEntity(Entity.TYPE_PC, values, job).life.canvas.height).toBe(height);
});

test('the bar follows the feet, comes back after a removal, and stays away while the maximum is unknown', () => {
    const { life } = createEntity(Entity.TYPE_PC, HP);
    // This matrix shows one unit as 10 pixels and puts the feet in the middle of the page.
    const clipMatrix = mat4.fromScaling(mat4.create(), [1 / 20, 1 / 15, 1]);
    life.render(clipMatrix);
    // From the page's middle at (200, 150), half the bar's width goes off the left, and the foot
    // height of -0.5 units adds 5 pixels downwards.
    expect(life.overlay).toMatchObject({ left: 170, top: 155, isShown: true });
    VerticalFlip.setActive(true);
    life.render(clipMatrix);
    VerticalFlip.setActive(false);
    expect(life.overlay.top).toBe(145);

    life.clean();
    expect([life.display, life.hp, life.overlay.isShown]).toEqual([false, 50, false]);
    // The points were kept, so `update` alone brings the bar back.
    life.update();
    expect(life.display).toBe(true);
    life.hp_max = -1;
    life.update();
    expect(life.display).toBe(false);
});

test('a bar behind the camera is not mirrored into the view', () => {
    const { life } = createEntity(Entity.TYPE_PC, HP);
    const behind = mat4.create();
    // Dividing by a w of -5 would put the feet near the middle of the page.
    behind[15] = -5;
    life.render(behind);
    expect(life.overlay.left).toBeLessThan(-1000);
});
