import { afterEach, expect, test, vi } from 'vitest';
import { useHandlers } from '../../../tools/testing/useHandlers';
import { Client } from '../../core/files/Client';
import { Session } from '../../core/state/Session';
import { Entity } from '../../entities/Entity';
import type { ActLayer } from '../../Loaders/sprites/ACT';
import type { CompiledSprite } from '../../Loaders/sprites/SPR';
import { startNearbySpritePrefetch } from '../startNearbySpritePrefetch';
import { composePortrait } from './composePortrait';
import { monsterPortrait } from './monsterPortrait';
import { nearbySpecies } from './nearbySpecies';

const stay = useHandlers([]);

/** A red pixel and a transparent one. */
const SPRITE: CompiledSprite = {
    frames: [{ type: 0, width: 2, height: 1, originalWidth: 2, originalHeight: 1, data: Uint8Array.of(1, 0) }],
    palette: Uint8Array.of(9, 9, 9, 0, 255, 0, 0, 0),
    rgba_index: 1,
    old_rgba_index: 1,
};
const LAYER = { pos: [0, 0], index: 0, is_mirror: 0, scale: [1, 1], color: [1, 1, 1, 1], angle: 0, spr_type: 0 };
const [RED, CLEAR] = [
    [255, 0, 0, 255],
    [0, 0, 0, 0],
];

function addUnit(GID: number, dx: number, dy: number, objecttype: number = Entity.TYPE_MOB): Entity {
    const unit = stay.addUnit(GID, { job: 1002, objecttype });
    Object.assign(unit.position, [stay.player.position[0] + dx, stay.player.position[1] + dy]);
    Object.assign(unit.files.body, { spr: `${GID}.spr`, act: `${GID}.act`, pal: null });
    return Object.assign(unit, { objecttype, culled: true });
}

/** Keeps every request open until the test answers it. */
function holdLoads() {
    const loads: { name: string; succeed?: (content: unknown) => void; fail?: (error: string) => void }[] = [];
    vi.spyOn(Client, 'loadFile').mockImplementation((name, succeed, fail) => void loads.push({ name, succeed, fail }));
    return loads;
}

afterEach(() => {
    vi.restoreAllMocks();
    vi.useRealTimers();
});

test.each([
    ['a mirrored layer', [{ is_mirror: 1 }], [...CLEAR, ...RED]],
    ['two layers', [{}, { pos: [1, 0] }], [...RED, ...RED, ...CLEAR]],
    ['layers too far apart', [{ is_mirror: 1 }, { pos: [2000, 0] }], [...RED, ...CLEAR]],
    ['a layer without a frame', [{ index: -1, spr_type: 1, is_mirror: 1 }], [...RED, ...CLEAR]],
])('the portrait of %s', (_, changes, pixels) => {
    const layers = changes.map((change) => ({ ...LAYER, ...change }) as ActLayer);
    const actions = [{ delay: 1, animations: [{ layers, sound: -1, pos: [] }] }];
    const canvas = composePortrait(SPRITE, { actions, sounds: [] })!;
    expect([...canvas.getContext('2d')!.getImageData(0, 0, canvas.width, canvas.height).data]).toEqual(pixels);
});

test('a portrait that loads late is shown only in images that still need it, and a failed one is tried again', () => {
    const loads = holdLoads();
    const [moved, patient] = [new Image(), new Image()];
    for (const image of [moved, patient]) monsterPortrait({ id: 1, spr: 'a.SPR' }, image);
    monsterPortrait({ id: 2, spr: 'b.spr' }, moved);
    loads[0].succeed?.(SPRITE);
    loads[2].fail?.('missing');
    loads[1].fail?.('missing');
    expect([moved.src, moved.className, patient.src.slice(0, 14)]).toEqual(['', 'missing', 'data:image/png']);
    monsterPortrait({ id: 2, spr: 'b.spr' }, moved);
    expect(loads.map(({ name }) => name)).toEqual(['a.SPR', 'b.spr', 'a.act', 'b.spr']);
});

test('monsters of one kind within the radius are one entry, which gives the nearest of them', () => {
    const units = [addUnit(1, 18, 0), addUnit(2, 0, 3), addUnit(3, 18.1, 0), addUnit(4, 1, 0, Entity.TYPE_NPC)];
    expect(nearbySpecies(units, stay.player)).toMatchObject([
        { id: 1002, gid: 2, count: 2, distance: 3, spr: '1.spr' },
    ]);
});

test('the files of units out of view are loaded once, the nearest first', () => {
    addUnit(1, 12, 13);
    addUnit(2, 10, 14);
    addUnit(3, 13, 13);
    addUnit(4, 2, 2, Entity.TYPE_PC);
    addUnit(5, 1, 1).culled = false;
    const loads = holdLoads();
    vi.useFakeTimers();
    Session.Playing = true;
    startNearbySpritePrefetch();
    vi.advanceTimersByTime(20_000);
    expect(loads.map(({ name }) => name)).toEqual(['2.spr', '2.act', '1.spr', '1.act']);
});
