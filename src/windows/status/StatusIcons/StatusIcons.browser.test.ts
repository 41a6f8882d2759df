/*
 * Runs the status icon panel against a real canvas while the clock, the renderer and the file
 * client are mocked. Tests switch statuses through the shared `statuses` store, the panel reacts,
 * and places, texts and pixel colours are read back from its elements. A frame is drawn only when
 * a test calls the captured `redraw`, and `now` must have moved on by more than the panel's redraw
 * interval before that. The hooks set up and clear the store, the panel and the mocks around each
 * test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { clock } from '../../../core/clock';
import { Client } from '../../../core/files/Client';
import { MouseState } from '../../../core/input/MouseState';
import { Session } from '../../../core/state/Session';
import { JOBID } from '../../../db/tables/jobs/JOBID';
import { EFST_IDs } from '../../../db/tables/skills/EFST_IDs';
import { StatusInfo } from '../../../db/tables/skills/StatusInfo';
import { Entity } from '../../../entities/Entity';
import { statuses } from '../../../player/status/statuses';
import { Renderer } from '../../../renderer/frame/Renderer';
import { WeatherEffects } from '../../../renderer/map/weather/WeatherEffects';
import { StatusIcons } from './StatusIcons';

const FIRST_ID = 90_000;
/**
 * These are the slice colours of StatusEntry.ts without their opacity, which `look` mixes in.
 */
const ORANGE = [255, 150, 50];
const WHITE = [255, 255, 255];
const BLUE = [0, 0, 255];

const loaded: string[] = [];
/**
 * The value only grows and isn't reset between tests. The panel is one instance that remembers its
 * last redraw, so a step back in time would make it skip frames.
 */
let now = clock.frameTime();
/**
 * Holds the callback that the panel hands to `Renderer.render`, so it can be called only after the
 * panel has been shown.
 */
let redraw: (tick: number) => void;

/** Creates the address of an image, like those that the file client returns. */
function createPicture(width: number, height: number): string {
    const canvas = document.createElement('canvas');
    Object.assign(canvas, { width, height });
    const context = canvas.getContext('2d');
    if (context) context.fillStyle = 'rgb(0 0 255)';
    context?.fillRect(0, 0, width, height);
    return canvas.toDataURL();
}

beforeEach(() => {
    loaded.length = 0;
    vi.spyOn(clock, 'frameTime').mockImplementation(() => now);
    vi.spyOn(WeatherEffects, 'parseStatus').mockReturnValue(undefined);
    vi.spyOn(Renderer, 'stop').mockReturnValue(undefined);
    vi.spyOn(Renderer, 'render').mockImplementation((callback) => {
        redraw = callback as typeof redraw;
    });
    // The file arrives within the call, but the picture may be decoded later. That is why tests
    // poll for the icons.
    vi.spyOn(Client, 'loadFile').mockImplementation((name, onload) => {
        loaded.push(name.replace('data/texture/effect/', ''));
        onload?.(createPicture(32, 32) as never);
        return undefined;
    });
    Renderer.tick = 1_000_000;
    // Both clocks give the same value, so that the times of a status and the ticks passed to
    // `redraw` lie on one scale.
    vi.spyOn(clock, 'now').mockImplementation(() => Renderer.tick);
    // This height leaves room for six rows: (400 - 166) / 36 is 6.5, rounded down.
    MouseState.screen.height = 400;
    for (let id = FIRST_ID; id < FIRST_ID + 8; id++) {
        StatusInfo[id] = { icon: `${id}.tga`, descript: [['<b>Blessed</b>', 'rgb(1, 2, 3)'], ['for %s!']] };
    }
    StatusIcons.append();
});

afterEach(() => {
    statuses.clear();
    StatusIcons.remove();
    vi.restoreAllMocks();
    MouseState.screen.height = Renderer.tick = 0;
});

const listIcons = () => [...(StatusIcons.getRoot()?.querySelectorAll<HTMLElement>('.state') ?? [])];
const listPlaces = () => listIcons().map(({ style }) => `${style.top} ${style.right}`);

/**
 * Waits for the elements because an icon enters the panel only once its picture has loaded.
 */
async function show(count: number, remainingMs?: number): Promise<void> {
    for (let i = 0; i < count; i++) statuses.update(FIRST_ID + i, true, remainingMs);
    await expect.poll(() => listIcons()).toHaveLength(count);
}

/**
 * Returns the colour at a point of the first icon, which the slice covers with 65 %, and the text of the remaining
 * time.
 */
function look(tick: number, x: number, y: number): [color: number[] | undefined, time: string | undefined] {
    // One more than the panel's 500 ms, since a shorter step would leave the old drawing in place.
    now += 501;
    redraw(tick);
    const [icon] = listIcons();
    const pixel = icon.querySelector('canvas')?.getContext('2d')?.getImageData(x, y, 1, 1).data;
    const colors = [BLUE, WHITE, ORANGE].filter((color) =>
        color.every((part, channel) => {
            // The slice lets 35 % of the blue picture through. Orange, for example, has a blue
            // part of 50 * 0.65 + 255 * 0.35 = 121.75, and the tolerance absorbs the rounding. A
            // missing pixel counts as -9, which matches no colour.
            const shown = color === BLUE ? part : part * 0.65 + BLUE[channel] * 0.35;
            return Math.abs(shown - (pixel?.[channel] ?? -9)) < 3;
        }),
    );
    return [colors[0], icon.querySelector('.time')?.textContent ?? undefined];
}

test('a slice grows until the last minute, and another one during it', async () => {
    await show(1, 90_000);
    const start = Renderer.tick;
    const [right, left] = [28, 4];
    expect(look(start, right, 8)).toEqual([BLUE, '1 minute 30 second']);
    // With 90 seconds in all, the first slice has 30 seconds for its turn. After 16 of them it has
    // passed the half, so it covers the right side but not yet the upper left.
    expect(look(start + 16_000, right, 8)).toEqual([WHITE, '1 minute 14 second']);
    expect(look(start + 16_000, left, 8)[0]).toEqual(BLUE);
    // The last minute is one second old, so its slice spans only 6 degrees and doesn't reach this
    // point.
    expect(look(start + 31_000, right, 24)).toEqual([BLUE, '59 second']);
    expect(look(start + 61_000, right, 8)).toEqual([ORANGE, '29 second']);
    expect(look(start + 61_000, left, 8)[0]).toEqual(BLUE);
    expect(look(start + 95_000, right, 8)).toEqual([BLUE, '']);

    // With a time given, the status stays active in spite of `false`. Half of the last minute is
    // left, so the right side is orange, and the picture isn't requested again. The text isn't
    // compared, because it was last written at a later tick.
    statuses.update(FIRST_ID, false, 30_000);
    expect([look(start + 1, right, 8)[0], loaded.length]).toEqual([ORANGE, 1]);
});

test.each([9999, undefined])('a status with %s ms left has no end', async (remainingMs) => {
    await show(1, remainingMs);
    expect(look(Renderer.tick + 1e9, 28, 8)).toEqual([BLUE, '']);
});

test('icons fill the column before the next one, also after one has gone', async () => {
    await show(8, 60_000);
    // Six icons fill the column at the right edge, and the seventh starts a new one 45 pixels
    // further left.
    const places = ['0px 0px', '36px 0px', '72px 0px', '108px 0px', '144px 0px', '180px 0px', '0px 45px', '36px 45px'];
    expect(listPlaces()).toEqual(places);
    statuses.update(FIRST_ID + 2, false);
    expect(listPlaces()).toEqual(places.slice(0, 7));
    // The tags must appear as plain text, not as markup.
    const [title] = listIcons()[0].querySelectorAll<HTMLElement>('.description div');
    expect([title.textContent, title.style.color]).toEqual(['<b>Blessed</b>', 'rgb(1, 2, 3)']);
});

test('an icon that arrives after its status has ended stays away', async () => {
    let arrive = () => {};
    vi.mocked(Client.loadFile).mockImplementation((_name, onload) => {
        arrive = () => onload?.(createPicture(64, 64) as never);
        return undefined;
    });
    statuses.update(FIRST_ID, true, 60_000);
    // The second status replaces `arrive`, so the callback of the first one is kept here.
    const arriveLate = arrive;
    statuses.update(FIRST_ID, false);
    statuses.update(FIRST_ID + 1, true, 60_000);
    arriveLate();
    arrive();
    await expect.poll(() => listIcons()).toHaveLength(1);
    // Gives the late picture a chance to add a second icon before the count is checked again.
    await new Promise((resolve) => setTimeout(resolve));
    expect(listIcons()).toHaveLength(1);
});

test('the taekwon jobs see icons of their own', async () => {
    const { PROPERTYFIRE } = EFST_IDs;
    const { [PROPERTYFIRE]: builtIn } = StatusInfo;
    StatusInfo[PROPERTYFIRE] = { ...builtIn, icon: 'fire.tga' };
    // The third round changes the job while the status is active, so the same entry has to switch
    // to the other picture.
    for (const job of [JOBID.NOVICE, JOBID.NOVICE, JOBID.TAEKWON, JOBID.TAEKWON]) {
        Session.Entity = new Entity({ objecttype: Entity.TYPE_PC, job });
        statuses.update(PROPERTYFIRE, true, 60_000);
        await expect.poll(() => look(Renderer.tick, 28, 8)[0]).toEqual(BLUE);
    }
    StatusInfo[PROPERTYFIRE] = builtIn;
    // The set drops repeated requests and keeps the order in which the names first came.
    expect([...new Set(loaded.filter((name) => name.endsWith('.tga')))]).toEqual(['fire.tga', 'i_p_FIRE.tga']);
});
