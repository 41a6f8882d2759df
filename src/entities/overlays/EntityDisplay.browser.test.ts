/*
 * Checks the finished label: its texts, colour and font, and the emblem frame it shows. For the
 * texts, a recording function replaces the canvas method that paints them; for emblems, real
 * pixels are read back. The clock returns `now`, which the emblem test moves forward by hand.
 */
import { mat4 } from 'gl-matrix';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { clock } from '../../core/clock';
import type { SpriteSheet } from '../../core/images/createGifSheet';
import { MapPreferences } from '../../preferences/MapPreferences';
import { Entity } from '../Entity';
import { getLabelDevice } from './drawLabelLine';

const MATRIX = mat4.create();
const ANN = { party_name: 'Alpha', guild_name: 'Dawn', guild_rank: 'Leader', title_name: 'Hero' };
let now = 0;

/** Reads from the label the text that is drawn in the label's own colour, and that colour. */
function readLabel(objecttype: number, texts: object) {
    const entity = Object.assign(new Entity(), { objecttype });
    const { display } = entity;
    Object.assign(display, texts);
    const context = display.canvas.getContext('2d')!;
    const written = new Map<string, string>();
    const fillText = vi.spyOn(context, 'fillText').mockImplementation((text) => {
        // A text drawn more than once keeps its last colour. The canvas gives colours back as
        // lower-case hex, so 'white' is read as #ffffff.
        written.set(text, `${context.fillStyle}`);
    });
    display.refresh(entity);
    fillText.mockRestore();
    return { lines: [...written.keys()], colors: new Set(written.values()), font: context.font };
}

beforeEach(() => {
    now = 1_700_000_000_000;
    vi.spyOn(clock, 'now').mockImplementation(() => now);
});
afterEach(() => {
    vi.restoreAllMocks();
    // The preference is shared by all labels, and restoring the mocks doesn't reset it.
    MapPreferences.showname = true;
});

const { TYPE_PC, TYPE_MOB, TYPE_ITEM, TYPE_NPC2 } = Entity;

// A rank without a guild fills the second line without brackets. A `fakename` wins over the name,
// and either is cut at the first '#'. An item ignores party, guild and title.
test.each([
    { name: 'a player', type: TYPE_PC, texts: { name: 'Ann', ...ANN }, lines: ['[Hero] Ann (Alpha)', 'Dawn [Leader]'] },
    { name: 'a player with a rank alone', type: TYPE_PC, texts: { name: 'Ann', guild_rank: 'x' }, lines: ['Ann', 'x'] },
    { name: 'a numbered monster', type: TYPE_MOB, texts: { name: 'Slime#2' }, color: '#ffc6c6', lines: ['Slime'] },
    { name: 'a disguise', type: TYPE_NPC2, texts: { name: 'a', fakename: 'b#c' }, color: '#94bdf7', lines: ['b'] },
    { name: 'an item', type: TYPE_ITEM, texts: { name: 'Apple', ...ANN }, color: '#ffef94', lines: ['Apple'] },
])('the label of $name', ({ type, texts, lines, color = '#ffffff' }) => {
    const label = readLabel(type, texts);
    expect([label.lines, label.colors, label.font.startsWith('bold')]).toEqual([lines, new Set([color]), true]);
});

test('without the preference for names there is no title and no rank', () => {
    MapPreferences.showname = false;
    const label = readLabel(TYPE_PC, { name: 'Ann', ...ANN });
    expect([label.lines, label.font.startsWith('bold')]).toEqual([['Ann (Alpha)', 'Dawn'], false]);
});

/** An animated emblem whose frames are a red, a green and a blue square. It doesn't tell how many frames it has. */
function createSheet(): SpriteSheet {
    const sheet = document.createElement('canvas');
    // The 10 spare pixels must not count as a frame: 82 / 24 is rounded down to 3.
    sheet.width = 3 * 24 + 10;
    sheet.height = 24;
    const context = sheet.getContext('2d')!;
    ['#f00', '#0f0', '#00f'].forEach((color, i) => {
        context.fillStyle = color;
        context.fillRect(i * 24, 0, 24, 24);
    });
    // Only frame 0 has its own delay; the other two fall back to 100 ms.
    const animation = { frameWidth: 24, frameHeight: 24, frameDelays: [50], currentFrame: 0, lastFrameChange: now };
    return Object.assign(sheet, animation) as unknown as SpriteSheet;
}

test('an animated emblem runs through all frames, in every label that shows it', () => {
    const sheet = createSheet();
    const labels = [new Entity(), new Entity()].map((entity) => {
        entity.display.name = 'Ann';
        // The still image is needed too, because `update` shows an emblem only if `emblem` is set.
        entity.display.setEmblem(sheet, sheet);
        entity.display.refresh(entity);
        return entity.display;
    });
    const readEmblems = () =>
        labels.map((label) => {
            label.render(MATRIX);
            const middle = 12 * getLabelDevice().pixelRatio;
            const { data } = label.canvas.getContext('2d')!.getImageData(middle, label.emblemY + middle, 1, 1);
            // The index of the first full channel: red gives 0, green 1, blue 2.
            return 'rgb'[data.indexOf(255)];
        });
    // After 49 ms frame 0 stays, and 1 ms more ends it. The first label advances the shared sheet;
    // the second finds no time gone and only redraws.
    const shown = [0, 49, 1, 100, 100, 50].map((ms) => {
        now += ms;
        return readEmblems().join('');
    });
    expect(shown).toEqual(['rr', 'rr', 'gg', 'bb', 'rr', 'gg']);
});
