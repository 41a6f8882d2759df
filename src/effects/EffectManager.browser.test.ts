import { vec3 } from 'gl-matrix';
import { afterAll, afterEach, beforeAll, beforeEach, describe, expect, test, vi } from 'vitest';
import { commands } from 'vitest/browser';
import { buildSparkle } from '../../tools/sample-game/art/buildSparkle';
import { createDice } from '../../tools/sample-game/art/noise';
import { type EffectFile, writeStr } from '../../tools/sample-game/writers/writeStr';
import { createEffectStage, openSampleFiles, STAGE_MIDDLE, STAGE_START } from '../../tools/testing/createEffectStage';
import { Client } from '../core/files/Client';
import { MemoryManager } from '../core/files/MemoryManager';
import { Session } from '../core/state/Session';
import { EffectIds } from '../db/tables/skills/EffectIds';
import { SKID } from '../db/tables/skills/SKID';
import { SkillUnitType } from '../db/tables/skills/SkillUnitType';
import { Entity } from '../entities/Entity';
import { EntityLinks } from '../entities/EntityLinks';
import { EntityManager } from '../entities/EntityManager';
import { STR } from '../Loaders/sprites/STR';
import { Sound } from '../renderer/audio/Sound';
import { addTextures } from '../renderer/files/addTextures';
import { Renderer } from '../renderer/frame/Renderer';
import { TickTimers } from '../renderer/frame/TickTimers';
import { WeatherEffects } from '../renderer/map/weather/WeatherEffects';
import { SpriteBatch } from '../renderer/sprites/SpriteBatch';
import { AuraEffect } from './auras/AuraEffect';
import { LightColumnsEffect } from './auras/LightColumnsEffect';
import { RingBandsEffect } from './auras/RingBandsEffect';
import { SpiritSpheresEffect } from './auras/SpiritSpheresEffect';
import { SummonSpheresEffect } from './auras/SummonSpheresEffect';
import { EntityCylinderEffect } from './bands/EntityCylinderEffect';
import { RingCylinderEffect } from './bands/RingCylinderEffect';
import { EffectManager } from './EffectManager';
import type { EffectPart, FuncPart, QuadHornPart } from './EffectPart';
import referenceAddress from './effects.reference.png?url';
import type { EffectObject, EffectRequest, EffectSpawn } from './effectTypes';
import { GroundEffectSets } from './ground/GroundEffectSets';
import { PulseGroundQuadEffect, SpiderWebEffect } from './ground/GroundQuadEffect';
import { LockOnEffect } from './ground/LockOnEffect';
import { MagicTargetEffect } from './ground/MagicTargetEffect';
import { StrAnimationEffect } from './str/StrAnimationEffect';
import { EffectTable } from './table/EffectTable';
import { ELEMENTS } from './table/looks/elements';
import { SHAPES } from './table/looks/shapes';
import { UnitGroundEffectTable } from './table/UnitGroundEffectTable';

const OWNER = 77;
const SIDE = 160;
const COLUMNS = 6;
/**
 * Number of colour values in a picture that may clearly differ from the reference, because graphics drivers draw edges
 * differently.
 */
const ALLOWED_DIFFERENCES = 40;

let stage: ReturnType<typeof createEffectStage>;
let owner: Entity;

const active = () => EffectManager.mobileStats().active;
const nextFrame = () => new Promise(requestAnimationFrame);

/** Puts an animation into the cache, as if the file worker had read it. */
function provideStr(name: string, file: EffectFile): void {
    const path = `data/texture/effect/${name}.str`;
    const layers = file.layers.map((layer) => ({ ...layer, textures: ['pok3.tga'] }));
    MemoryManager.set(path, addTextures(path, new STR(writeStr({ ...file, layers }))));
}

function spam(parts: readonly EffectPart[], request: EffectRequest = {}): void {
    EffectTable.tested = parts;
    EffectManager.spam({ effectId: 'tested', ownerAID: OWNER, otherPosition: [4, 10, 0], ...request });
}

/** Draws the effects at one moment again and again, until all files that they need have loaded or failed. */
async function settleAt(ms: number): Promise<void> {
    const loads = vi.spyOn(HTMLImageElement.prototype, 'decode');
    for (let known = -1; known < MemoryManager.search(/./).length + loads.mock.calls.length; ) {
        known = MemoryManager.search(/./).length + loads.mock.calls.length;
        // Each moment is drawn twice: a trail adds its parts in the first frame, and these request their files in the
        // second.
        stage.frameAt(ms);
        stage.frameAt(ms);
        const files = MemoryManager.search(/./).map((name) => new Promise((end) => MemoryManager.get(name, end, end)));
        await Promise.allSettled([...files, ...loads.mock.results.map(({ value }) => value)]);
        await nextFrame();
    }
    loads.mockRestore();
}

function readPicture(source: CanvasImageSource = stage.gl.canvas, x = 0, y = 0): Uint8ClampedArray {
    const context = new OffscreenCanvas(SIDE, SIDE).getContext('2d')!;
    context.drawImage(source, -x, -y);
    return context.getImageData(0, 0, SIDE, SIDE).data;
}

const countDifferences = (a: Uint8ClampedArray, b: Uint8ClampedArray) =>
    a.filter((value, i) => Math.abs(value - b[i]) > 12).length;

function isBlank(): boolean {
    const picture = readPicture();
    return picture.every((value, i) => value === picture[i % 4]);
}

const adding = (create: (spawn: EffectSpawn) => EffectObject | EffectObject[]): FuncPart => ({
    type: 'FUNC',
    func(spawn) {
        for (const object of [create(spawn)].flat()) this.add(object, spawn);
    },
});

beforeAll(async () => {
    await openSampleFiles();
    stage = createEffectStage();
    EntityLinks.strAnimationEffect = StrAnimationEffect;
    provideStr('sparkle', buildSparkle());
});
beforeEach(() => {
    Renderer.tick = STAGE_START;
    vi.spyOn(Math, 'random').mockImplementation(createDice(5));
    owner = new Entity();
    owner.GID = OWNER;
    vec3.copy(owner.position, [...STAGE_MIDDLE]);
    EntityManager.add(owner);
});
afterEach(() => {
    EffectManager.free(stage.gl);
    EntityManager.free();
    Session.Entity = undefined;
    vi.restoreAllMocks();
    expect(stage.gl.getError()).toBe(stage.gl.NO_ERROR);
});

const ICE: QuadHornPart = {
    type: 'QuadHorn',
    textureFile: 'effect/ice.tga',
    height: [0.4, 1.2],
    bottomSize: [0.2, 0.4],
    rotateX: [-15, 15],
    rotateY: [0, 360],
    blendMode: 8,
    duration: 670,
};
const CONE = {
    type: 'CYLINDER',
    textureName: 'ring_blue',
    bottomSize: 1,
    topSize: 4,
    height: 3,
    blendMode: 2,
} as const;
const RAYS = { circleSides: 1, totalCircleSides: 30, angleZRandom: 360, duplicate: 8, timeBetweenDupli: 0 };
const SPARK = { type: '3D', file: 'effect/pok3.tga', duration: 1000, blendMode: 2, size: 70 } as const;
const STREAKS = { circlePattern: true, circleInnerSize: 1, circleOuterSizeRand: [5, 6], angleDelta: 45 } as const;
const SONG = adding(({ Inst }) => GroundEffectSets.EvillandEffects.map((Kind) => new Kind(Inst.position)));
const SPHERES = adding(() => new SpiritSpheresEffect(owner, 7, false));
const WATERFALL = { type: 'WATERFALL', variant: 'small' } as const;

/**
 * The pictures to draw: the name, the effect's parts, and the time in milliseconds at which it is drawn. The reference
 * picture shows them in this order, so a new scene goes to the end.
 */
const SCENES: [string, EffectPart[], number][] = [
    ['an animation', [{ type: 'STR', file: 'absent', fallback: ['sparkle'] }], 450],
    ['a casting circle', [{ ...CONE, animation: 2, rotate: true, fade: true, duration: 2000 }], 700],
    [
        'rays that face the camera',
        [
            {
                ...CONE,
                ...RAYS,
                textureName: 'alpha_center',
                height: 0,
                angleX: -90,
                fixedPerspective: true,
                duration: 300,
            },
        ],
        100,
    ],
    [
        'an arc with a repeated picture',
        [
            {
                ...CONE,
                textureName: 'guardk',
                topSize: 3,
                bottomSize: 3,
                circleSides: 5,
                totalCircleSides: 8,
                repeatTextureX: 5,
                posZ: 1,
                rotateWithCamera: true,
                duration: 600,
            },
        ],
        100,
    ],
    [
        'the streaks of a hit',
        [
            {
                type: '2D',
                file: 'effect/lens1.tga',
                ...STREAKS,
                duplicate: 8,
                timeBetweenDupli: 0,
                sizeX: 25,
                sizeStartY: 10,
                sizeEndY: 200,
                overlay: true,
                duration: 300,
            },
        ],
        130,
    ],
    ['a chain of bolts', [{ ...SPARK, toSrc: true, arc: 3, duplicate: 5, red: 0.2, sizeDelta: -10 }], 900],
    [
        'billboards of mixed blending',
        [2, 1, 8, 4].map((blendMode, i) => ({ ...SPARK, blendMode, posx: 2 * i - 3, rotate: true, toAngle: 90 })),
        300,
    ],
    [
        'a sprite with its shadow',
        [
            { type: '3D', shadowTexture: true, size: 200, posz: 3, duration: 1000 },
            { type: '3D', spriteName: 'emotion', playSprite: true, size: 250, posz: 3, duration: 1000 },
        ],
        300,
    ],
    ['a waterfall', [WATERFALL], 5000],
    [
        'a trail of ice',
        [
            {
                type: 'TRAIL',
                interval: 34,
                spread: 0.3,
                stopAtTarget: true,
                overshoot: 3,
                spawn: [{ ...ICE, animation: 4, animationSpeed: 330, riseDistance: 1 }],
            },
        ],
        400,
    ],
    [
        'a sinking stone',
        [
            {
                type: 'QuadHorn',
                textureFile: 'effect/stone.bmp',
                height: 2,
                bottomSize: 1,
                animationOut: true,
                duration: 100,
            },
        ],
        130,
    ],
    [
        'the ring of a caster',
        [adding(() => new EntityCylinderEffect(owner, 2.45, 0.8, 2.8, 'ring_jadu', STAGE_START + 9000))],
        500,
    ],
    ['the ring of a field', [adding(({ Inst }) => new RingCylinderEffect(Inst.position, 3, 1, 2, 'ring_red'))], 500],
    ['a song', [SONG], 500],
    ['a web and a ward', [adding(() => [new SpiderWebEffect([6, 8, 0]), new PulseGroundQuadEffect([10, 8, 0])])], 500],
    ['the mark of a target', [adding(() => new LockOnEffect(owner, STAGE_START, STAGE_START + 900))], 200],
    ['the area of a spell', [adding(() => new MagicTargetEffect(SKID.PR_MAGNUS, 8, 8, STAGE_START + 900))], 500],
    ['ribbons', [adding(() => new RingBandsEffect(owner.position, 'ring_blue.tga', STAGE_START))], 3000],
    ['an aura', [adding(() => new AuraEffect(owner.position, 100, 15, 'pikapika2.bmp', STAGE_START))], 800],
    ['rising sparks', [adding(() => new LightColumnsEffect(owner.position, undefined, STAGE_START))], 12_000],
    ['spirit spheres', [SPHERES], 5000],
    ['summoned spheres', [adding(() => new SummonSpheresEffect(owner, [68, 70]))], 5000],
    ['a look of our own', [...SHAPES.pillar(ELEMENTS.fire)], 450],
    ['a trap of our own', [...SHAPES.trap(ELEMENTS.ice)], 900],
];

// To renew the reference picture, run this file with VITE_SHOTS set to a folder, check the picture there, and copy it
// here.
describe('the reference picture', () => {
    const reference = Object.assign(new Image(), { src: referenceAddress });
    const sheet = document.createElement('canvas');
    sheet.width = COLUMNS * SIDE;
    sheet.height = Math.ceil(SCENES.length / COLUMNS) * SIDE;

    beforeAll(() => reference.decode());
    afterAll(async () => {
        const folder = import.meta.env.VITE_SHOTS;
        if (folder)
            await commands.writeFile(`${folder}/effects.reference.png`, sheet.toDataURL().split(',')[1], 'base64');
    });

    test.for(SCENES.map((scene, i) => [...scene, i] as const))('%s', async ([, parts, ms, place]) => {
        const [x, y] = [(place % COLUMNS) * SIDE, Math.floor(place / COLUMNS) * SIDE];
        owner.cast.display = true;
        // The first run loads the pictures, which takes any number of frames. The second run is drawn frame by frame.
        spam(parts);
        await settleAt(0);
        EffectManager.remove(null, OWNER);
        vi.spyOn(Math, 'random').mockImplementation(createDice(5));
        spam(parts);
        for (let now = ms % 25; now <= ms; now += 25) stage.frameAt(now);
        sheet.getContext('2d')?.drawImage(stage.gl.canvas, x, y);
        expect(countDifferences(readPicture(), readPicture(reference, x, y))).toBeLessThan(ALLOWED_DIFFERENCES);
    });
});

describe.each([false, true])('files that are missing or damaged, with persistent effects: %s', (persistent) => {
    beforeAll(() => {
        MemoryManager.set('data/texture/effect/damaged.tga', Uint8Array.of(0, 0, 2, 0, 0));
        MemoryManager.set('data\\model\\damaged.rsm', new Uint8Array(40));
        provideStr('still', { ...buildSparkle(), framesPerSecond: 0 });
        provideStr('empty', { lastFrame: 0, layers: [] });
    });

    test.each<[string, EffectPart, number]>([
        ['animations', { type: 'STR', file: 'absent', min: 'absent2', fallback: ['absent3'] }, 0],
        ['an animation with a duration', { type: 'STR', file: 'absent', duration: 100 }, 0],
        ['an animation without a speed', { type: 'STR', file: 'still' }, 0],
        ['an animation of no length', { type: 'STR', file: 'empty' }, 1],
        ['a picture', { ...SPARK, file: 'effect/absent.tga', duration: 100 }, 1],
        ['one of several pictures', { ...SPARK, fileList: [SPARK.file, 'effect/damaged.tga'], duration: 100 }, 1],
        ['a picture without a duration', { ...CONE, textureName: 'damaged' }, 0],
        ['a sprite', { type: '3D', spriteName: 'absent', size: 100, duration: 100 }, 1],
        ['a model', { type: 'RSM', file: 'absent' }, 0],
        ['a damaged model', { type: 'RSM', file: 'damaged' }, 0],
    ])('%s: nothing shows and nothing piles up', async (_, part, leftWhenPersistent) => {
        vi.spyOn(console, 'error').mockImplementation(() => {});
        spam([part], { persistent });
        await settleAt(0);
        for (let ms = 30; ms < 2000; ms += 30) stage.frameAt(ms);
        expect([isBlank(), active()]).toEqual([true, persistent ? leftWhenPersistent : 0]);
    });
});

test('an animation that nobody is near enough to see ends all the same', async () => {
    spam([{ type: 'STR', file: 'sparkle' }], { position: [40, 0, 0] });
    await settleAt(999);
    expect(active()).toBe(1);
    stage.frameAt(1001);
    expect(active()).toBe(0);
});

test.each<[string, Partial<QuadHornPart>, number[]]>([
    ['vanishes at its end', {}, [1, 0, 0]],
    ['sinks until it is under the ground', { animationOut: true }, [1, 1, 0]],
    ['that has not come up yet does not sink', { animationOut: true, animation: 1, animationSpeed: 900 }, [1, 0, 0]],
    ['without a height cannot sink', { animationOut: true, height: 0 }, [1, 0, 0]],
    ['without a duration stands', { duration: undefined }, [1, 1, 1]],
])('a spike %s', async (_, fields, alive) => {
    spam([{ ...ICE, height: 1, ...fields }]);
    await settleAt(0);
    const isAliveAt = (ms: number) => {
        stage.frameAt(ms);
        return active();
    };
    expect([670, 800, 830].map(isAliveAt)).toEqual(alive);
});

test("the area of a spell depends on its level only for the player's own spells", () => {
    Object.assign(owner, { lastSKID: SKID.SA_LANDPROTECTOR, lastSkLvl: 5 });
    const sizeOf = (skill: number) => new MagicTargetEffect(skill, 0, 0, 1, owner).size;
    expect(sizeOf(SKID.SA_LANDPROTECTOR)).toBe(7);
    Session.Entity = owner;
    expect([SKID.SA_LANDPROTECTOR, SKID.SO_ARRULLO, SKID.SM_BASH].map(sizeOf)).toEqual([11, 3, 1]);
    owner.lastSkLvl = 6;
    expect(sizeOf(SKID.SA_LANDPROTECTOR)).toBe(7);
});

describe('on entities', () => {
    const SPRITE = { type: 'SPR', file: 'emotion' } as const;
    const uidsOf = (entity: Entity | null) => entity?.attachments.list.map(({ uid }) => uid);
    function listHolders(): Entity[] {
        const holders: Entity[] = [];
        EntityManager.forEach((entity) => {
            if (entity !== owner) holders.push(entity);
        });
        return holders;
    }

    test('a sprite belongs to its owner, or to an invisible holder that stays in its place', async () => {
        spam([{ ...SPRITE, attachedEntity: true, duplicate: 2 }, SPRITE]);
        await settleAt(0);
        owner.position[0] = 3;
        expect(uidsOf(owner)).toEqual(['tested', 'tested_1']);
        expect(listHolders().map(({ GID, position }) => [GID, position[0]])).toEqual([[-1, 8]]);
    });

    test('the sprites of one place share an invisible holder, which is removed with them', async () => {
        spam([SPRITE, { ...SPRITE, stackable: true }], { ownerAID: 'torch', position: [2, 3, 0] });
        await settleAt(0);
        expect(listHolders().map(uidsOf)).toEqual([['tested', 'tested']]);
        EffectManager.remove(null, 'torch');
        expect(listHolders()).toEqual([]);
    });

    test.each([
        [SkillUnitType.UNT_ELECTRICSHOCKER, Entity.TYPE_TRAP],
        [SkillUnitType.UNT_ICEWALL, Entity.TYPE_UNIT],
        [SkillUnitType.UNT_SAFETYWALL, Entity.TYPE_EFFECT],
    ])('skill unit %i appears only once, even if it is announced twice', (unitType, objecttype) => {
        EffectTable.tested = [SONG];
        UnitGroundEffectTable[unitType] = 'tested';
        EffectManager.spamSkillZone(unitType, 1, 1, 500, OWNER);
        EffectManager.spamSkillZone(unitType, 2, 3, 500, OWNER);
        EffectManager.spamSkillZone(-1, 2, 3, 501, OWNER);
        expect(listHolders().map((unit) => [unit.objecttype, unit.creatorGID, unit.position[1]])).toEqual([
            [objecttype, OWNER, 3],
        ]);
        expect(active()).toBe(2);
    });

    test('the marker on a target ends when the target dies or leaves, but stays on a corpse that is to be raised', async () => {
        owner.objecttype = Entity.TYPE_PC;
        const mark = async () => {
            EffectManager.spam({ effectId: EffectIds.EF_LOCKON, ownerAID: OWNER, duration: 5000 });
            await settleAt(30);
            return active();
        };
        expect(await mark()).toBe(1);
        owner.remove(Entity.VT.DEAD);
        stage.frameAt(20);
        expect([active(), await mark()]).toEqual([0, 1]);
        owner.remove(Entity.VT.EXIT);
        stage.frameAt(20);
        expect(active()).toBe(0);
    });

    test('taking off a hat ends all parts of its effect, but not the same effect of another hat, and the next map begins without it', async () => {
        EffectTable[90_001] = [{ ...SPRITE, attachedEntity: true }, SPARK, { ...SPRITE, attachedEntity: true }];
        const putOn = (effectID: number) =>
            EffectManager.spamHatEffect({ Init: { ownerAID: OWNER }, effect: { effectID, hatEffectID: 90_001 } });
        putOn(4);
        putOn(5);
        await settleAt(0);
        expect([uidsOf(owner)?.length, active()]).toEqual([4, 6]);
        EffectManager.removeHatEffect(OWNER, 4);
        expect([uidsOf(owner)?.length, active(), owner.hatEffects.ids]).toEqual([2, 3, [5]]);

        putOn(4);
        EffectManager.spamHatEffect({ Init: { ownerAID: OWNER }, effect: { effectID: 5, file: 'sparkle.str' } });
        owner.clean();
        expect(owner.hatEffects.ids).toEqual([5]);
    });

    test('an animated hat effect loops on its wearer, also when its first frames are empty', async () => {
        const [, ...lateLayers] = buildSparkle().layers;
        provideStr('aura/halo', { lastFrame: 60, layers: lateLayers });
        const effect = { effectID: 30, resourceFileName: 'aura\\halo.str' };
        EffectManager.spamHatEffect({ Init: { ownerAID: OWNER }, effect });
        await settleAt(0);
        const { gl, modelView, projection, fog } = stage;
        const [{ strEffect }] = owner.attachments.list;
        const showsAt = (ms: number) => {
            stage.clear();
            StrAnimationEffect.beforeRender(gl, modelView, projection, fog);
            strEffect?.render(gl, STAGE_START + ms);
            StrAnimationEffect.afterRender(gl);
            return !isBlank();
        };
        expect([20, 60, 120, 5300].map(showsAt)).toEqual([false, false, true, true]);
        EffectManager.removeHatEffect(OWNER, 30);
        expect(uidsOf(owner)).toEqual([]);
    });
});

test('spheres are as bright as those that they replace, and the first ones fade in', async () => {
    const show = (count: number) => {
        EffectManager.remove(null, OWNER);
        spam([adding(() => new SpiritSpheresEffect(owner, count))]);
    };
    const shineAt = (ms: number) => {
        stage.frameAt(ms);
        const picture = readPicture();
        return picture.reduce((most, value, i) => Math.max(most, value - picture[i % 4]), 0);
    };
    show(3);
    await settleAt(0);
    for (let ms = 0; ms < 150; ms++) stage.frameAt(ms);
    const before = shineAt(150);
    show(4);
    expect(shineAt(160)).toBeGreaterThan(0.9 * before);
    EffectManager.remove(null, OWNER);
    stage.frameAt(1000);
    show(5);
    expect(shineAt(1010)).toBeLessThan(before / 4);
});

test('a hundred fights make no more GL objects than twenty, and a map change leaves none', async () => {
    const everything = SCENES.flatMap(([, parts]) => parts);
    const fight = async (round: number) => {
        spam(everything, { startTick: STAGE_START + round * 1000 });
        if (round === 0) await settleAt(0);
        stage.frameAt(round * 1000 + 50);
        EffectManager.remove(null, OWNER);
    };
    // The sprite renderer and the cached files keep their objects, so these are created before counting begins.
    await fight(0);
    EffectManager.free(stage.gl);
    const before = stage.countObjects();
    for (let round = 0; round < 20; round++) await fight(round);
    const afterTwenty = stage.countObjects();
    for (let round = 20; round < 100; round++) await fight(round);
    expect(stage.countObjects()).toBe(afterTwenty);
    spam(everything);
    stage.frameAt(100_000);
    EffectManager.free(stage.gl);
    expect([stage.countObjects(), active()]).toEqual([before, 0]);
});

describe('every entry of the effect table', () => {
    /** The keys of the effect table. Of several keys that share their parts, only one is tested. */
    const keys = [...new Map(Object.entries(EffectTable).map(([key, parts]) => [parts, key])).values()];

    function spawnEveryKey(startTick: number): void {
        Renderer.tick = startTick;
        for (const effectId of keys) {
            for (const persistent of [false, true]) {
                EffectManager.spam({ effectId, persistent, ownerAID: OWNER, otherAID: OWNER, spiritNum: 2 });
                EffectManager.spam({ effectId, persistent, position: [7, 7, 0] });
            }
        }
    }

    async function playEveryKey(): Promise<boolean> {
        spawnEveryKey(STAGE_START);
        await settleAt(0);
        stage.frameAt(150);
        const showsAnything = !isBlank();
        for (const ms of [600, 2100, 13_000]) {
            stage.frameAt(ms);
            owner.animations.process();
            TickTimers.process(Renderer.tick);
        }
        EffectManager.free(stage.gl);
        WeatherEffects.clean();
        return showsAnything;
    }

    /** Counts the GL objects without the textures of animations and sprites, which belong to the file cache. */
    function countOwnObjects(): number {
        for (const name of MemoryManager.search(/\.(str|spr)$/)) MemoryManager.remove(stage.gl, name);
        return stage.countObjects();
    }

    beforeEach(async () => {
        // The sprite renderer makes its objects at its first use and keeps them, so it is used once before they are
        // counted.
        spam([SPARK, { ...SPARK, blendMode: 4 }]);
        await settleAt(0);
        EffectManager.free(stage.gl);
        vi.spyOn(Sound, 'playPosition').mockImplementation(() => {});
        vi.spyOn(Sound, 'play').mockResolvedValue();
    });

    test('plays with the files of the sample game, and leaves nothing behind', async () => {
        const before = countOwnObjects();
        expect([await playEveryKey(), active(), countOwnObjects()]).toEqual([true, 0, before]);
    });

    test('does no harm without any file', async () => {
        const before = countOwnObjects();
        vi.spyOn(Client, 'loadFile').mockImplementation((_name, _onLoad, onError) => void onError?.('Missing'));
        vi.spyOn(Client, 'getFile').mockImplementation((_name, _onLoad, onError) => void onError?.('Missing'));
        await playEveryKey();
        expect([active(), stage.countObjects()]).toEqual([0, before]);
    });
});

test('running effects come back in a new graphics context', async () => {
    const { gl } = stage;
    const happens = (event: string) => new Promise<Event>((resolve) => gl.canvas.addEventListener(event, resolve));
    const model = { type: 'RSM', file: 'hearthvale\\fence', size: 3 } as const;
    const area = adding(() => new MagicTargetEffect(SKID.PR_MAGNUS, 8, 8, STAGE_START + 900));
    spam([SONG, SPHERES, WATERFALL, model, area, { ...SPARK, posx: 3 }]);
    await settleAt(0);
    for (let i = 0; i < 200; i++) stage.frameAt(500);
    const before = readPicture();

    const loser = gl.getExtension('WEBGL_lose_context')!;
    gl.canvas.addEventListener('webglcontextlost', (event) => event.preventDefault());
    loser.loseContext();
    await happens('webglcontextlost');
    EffectManager.contextLost(gl);
    await nextFrame();
    loser.restoreContext();
    await happens('webglcontextrestored');
    gl.enable(gl.BLEND);
    gl.enable(gl.DEPTH_TEST);
    gl.depthFunc(gl.LEQUAL);
    gl.blendFunc(gl.SRC_ALPHA, gl.ONE_MINUS_SRC_ALPHA);
    SpriteBatch.contextRestored();
    EffectManager.contextRestored(gl);
    // In a new context, the drops of the spray get random places again. These must be the same as before.
    vi.spyOn(Math, 'random').mockImplementation(createDice(5));
    await settleAt(500);
    stage.frameAt(500);
    expect(countDifferences(readPicture(), before)).toBeLessThan(ALLOWED_DIFFERENCES);
});
