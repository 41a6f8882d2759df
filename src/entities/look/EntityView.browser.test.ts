import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { Client } from '../../core/files/Client';
import { PACKETVER } from '../../core/state/PACKETVER';
import { getBodyPath } from '../../db/lookups/looks/bodyPaths';
import { getHatPath, getWeaponPath, getWeaponTrail } from '../../db/lookups/looks/equipmentPaths';
import { jobNames } from '../../db/lookups/looks/jobNames';
import { getBodyPalPath, getHeadPalPath } from '../../db/lookups/looks/palettePaths';
import { ItemTable } from '../../db/tables/items/ItemTable';
import { JOBID } from '../../db/tables/jobs/JOBID';
import { JobNameTable } from '../../db/tables/jobs/JobNameTable';
import { Entity } from '../Entity';
import { GR2ModelRenderer } from '../gr2/GR2ModelRenderer';

const MALE = 1;
const GOLEM = 1040;
const SWORD = 2;
const AXE = 6;

/** The requests that the test has not answered yet, and the files that don't exist. */
let waiting: (() => void)[] = [];
let isSlow = false;
let missing: (string | null)[] = [];
/** Requests for missing files that had no error listener. Their files may still come later. */
let patient: (() => void)[] = [];

const deliver = () => {
    for (const answer of waiting.splice(0)) answer();
};

beforeEach(() => {
    waiting = [];
    missing = [];
    patient = [];
    isSlow = false;
    PACKETVER.value = 20_180_620;
    vi.spyOn(Client, 'loadFile').mockImplementation((name, onload, onerror) => {
        const load = () => onload?.({} as never);
        const fail = () => (onerror ? onerror('missing') : patient.push(load));
        const answer = () => (missing.includes(name) ? fail() : load());
        if (isSlow) waiting.push(answer);
        else answer();
        return undefined;
    });
});

afterEach(() => {
    vi.restoreAllMocks();
});

const spr = (path: string | null) => path && `${path}.spr`;
const createPlayer = (job: number) => new Entity({ objecttype: Entity.TYPE_PC, sex: MALE, job, head: 3, accessory: 5 });

test('a class on a mount is its rider in the costume of the mount', () => {
    const knight = createPlayer(JOBID.KNIGHT2);
    expect(knight).toMatchObject({ _job: JOBID.KNIGHT, costume: JOBID.KNIGHT2, job: JOBID.KNIGHT2 });
    expect(knight.files.body.spr).toBe(spr(getBodyPath(JOBID.KNIGHT2, MALE)));
});

test('a job whose body is still looked for is a novice until then, and so are its weapons', () => {
    onTestFinished(() => jobNames.setFound({}));
    jobNames.expectMore();
    const smith = createPlayer(JOBID.BLACKSMITH);
    smith.weapon = AXE;
    const [body, weapon] = [spr(getBodyPath(JOBID.NOVICE, MALE)), spr(getWeaponPath(AXE, JOBID.NOVICE, MALE))];
    expect([smith.files.body.spr, smith.files.weapon.spr]).toEqual([body, weapon]);
    jobNames.setFound({ [JOBID.BLACKSMITH]: 'smith' });
    expect(smith.files.body.spr).toMatch(/\/smith_[^/]+\.spr$/);
    expect(smith.files.weapon.spr).toBe(spr(getWeaponPath(AXE, JOBID.BLACKSMITH, MALE)));
    expect(smith.files.weapon.spr).not.toBe(weapon);
});

test('a lost body and a lost weapon show when they come, unless something else is worn by then', () => {
    const knight = createPlayer(JOBID.KNIGHT);
    const weaponPath = (weapon: number) => spr(getWeaponPath(weapon, JOBID.KNIGHT, MALE));
    const golem = spr(getBodyPath(GOLEM, MALE));
    missing = [golem, weaponPath(SWORD), weaponPath(AXE)];
    const monster = new Entity({ job: GOLEM });
    knight.weapon = SWORD;
    knight.weapon = AXE;
    expect([monster.files.body.spr, knight.files.weapon.spr]).not.toContain(golem);
    for (const come of patient.splice(0)) come();
    expect([monster.files.body.spr, knight.files.weapon.spr]).toEqual([golem, weaponPath(AXE)]);
});

test.each([
    { name: 'a grown-up', job: JOBID.KNIGHT, type: Entity.TYPE_PC, size: 5, shadow: 1 },
    { name: 'a baby', job: JOBID.KNIGHT_B, type: Entity.TYPE_PC, size: 4, shadow: 1 },
    { name: 'a giant', job: 1219, type: Entity.TYPE_MOB, size: 5, shadow: 5 },
    { name: 'a plant', job: 1020, type: Entity.TYPE_MOB, size: 5, shadow: 0 },
    { name: 'a mercenary', job: 6027, type: Entity.TYPE_MERC, size: 5, shadow: 1 },
])('the class decides the kind, the size and the shadow of $name', ({ job, type, size, shadow }) => {
    const entity = new Entity({ job });
    expect(entity).toMatchObject({ objecttype: type, xSize: size, ySize: size, files: { shadow: { size: shadow } } });
});

const { RUNE_KNIGHT, RUNE_KNIGHT_2ND, ROYAL_GUARD, ROYAL_GUARD_2ND, LION_ROYAL_GUARD, MARRIED } = JOBID;
test.each([
    { name: 'the second outfit', date: 20_231_220, job: RUNE_KNIGHT, style: 1, body: [RUNE_KNIGHT, RUNE_KNIGHT_2ND] },
    { name: 'whichever outfit is worn', date: 20_231_221, job: RUNE_KNIGHT, style: 4334, body: [RUNE_KNIGHT, 4334] },
    { name: 'no other outfit', date: 20_141_022, job: RUNE_KNIGHT, style: 1, body: [RUNE_KNIGHT] },
    {
        name: 'outfits on a lion',
        date: 20_180_620,
        job: ROYAL_GUARD,
        costume: LION_ROYAL_GUARD,
        style: 1,
        body: [LION_ROYAL_GUARD, ROYAL_GUARD_2ND, true],
    },
    {
        name: 'a wedding dress instead of the second outfit',
        date: 20_180_620,
        job: ROYAL_GUARD,
        costume: MARRIED,
        style: 1,
        body: [MARRIED],
    },
])('a client of $date draws $name', ({ date, job, costume = 0, style, body: [shown, outfit, isOwn] }) => {
    PACKETVER.value = date;
    const entity = createPlayer(job);
    entity.costume = costume;
    entity.job = job;
    entity.body = style;
    const path = getBodyPath(Number(shown), MALE, Number(outfit ?? -1), Boolean(isOwn));
    expect(entity.files.body.spr).toBe(spr(path));

    missing = [spr(path)];
    entity.job = job;
    const plain = spr(getBodyPath(Number(shown), MALE));
    expect(entity.files.body.spr).toBe(plain);
});

test('hair and clothes stay dyed with another hairstyle and class', () => {
    const player = createPlayer(JOBID.KNIGHT);
    Object.assign(player, { headpalette: 2, bodypalette: 3 });
    player.head = 7;
    player.job = JOBID.MERCHANT;
    expect([player.files.head.pal, player.files.body.pal]).toEqual([
        getHeadPalPath(7, 2, JOBID.MERCHANT, MALE),
        getBodyPalPath(JOBID.MERCHANT, 3, MALE),
    ]);
});

test('a transformed rider loses head and hat, and has both again on the mount', () => {
    const knight = createPlayer(JOBID.KNIGHT2);
    const worn = structuredClone(knight.files);
    knight.monster_transform = GOLEM;
    knight.accessory2 = 7;
    expect(knight.files).toMatchObject({
        body: { spr: spr(getBodyPath(GOLEM, MALE)) },
        head: { spr: null },
        accessory: { spr: null },
        accessory2: { spr: null },
    });
    knight.monster_transform = null;
    expect(knight.files).toMatchObject({ body: worn.body, head: worn.head, accessory: worn.accessory });
    expect(knight.files.accessory2.spr).toBe(spr(getHatPath(7, MALE)));
    expect([knight._job, knight.job]).toEqual([JOBID.KNIGHT, JOBID.KNIGHT2]);
});

test('files that come late change nothing, and a new body keeps what was put on last', () => {
    const entity = createPlayer(JOBID.SWORDMAN);
    entity.weapon = SWORD;
    isSlow = true;
    entity.job = JOBID.MERCHANT;
    entity.weapon = AXE;
    entity.monster_transform = GOLEM;
    entity.monster_transform = null;
    deliver();
    deliver();
    expect(entity.files.body.spr).toBe(spr(getBodyPath(JOBID.MERCHANT, MALE)));
    expect(entity.files.weapon.spr).toBe(spr(getWeaponPath(AXE, JOBID.MERCHANT, MALE)));

    entity.weapon = SWORD;
    entity.weapon = 0;
    deliver();
    expect([entity.weapon, entity.files.weapon.spr, entity.files.weapon_trail.spr]).toEqual([0, null, null]);
});

test('a weapon without a sprite looks like its view, else like its type', () => {
    const entity = createPlayer(JOBID.SWORDMAN);
    const path = (weapon: number) => spr(getWeaponPath(weapon, JOBID.SWORDMAN, MALE));
    const OWN_WEAPON = 1101;
    const NAMED_VIEW = 41;
    ItemTable[OWN_WEAPON] = { slotCount: 0, ClassNum: NAMED_VIEW };
    onTestFinished(() => {
        delete ItemTable[OWN_WEAPON];
    });
    missing = [path(SWORD)];
    entity.weapon = OWN_WEAPON;
    expect([entity.weapon, entity.files.weapon.spr]).toEqual([NAMED_VIEW, path(NAMED_VIEW)]);
    entity.weapon = 0;
    missing = [path(NAMED_VIEW)];
    entity.weapon = NAMED_VIEW;
    expect([entity.weapon, entity.files.weapon.spr]).toEqual([NAMED_VIEW, path(SWORD)]);
});

test('a weapon without its own trail removes the trail of the last weapon', () => {
    const entity = createPlayer(JOBID.SWORDMAN);
    entity.weapon = SWORD;
    const trail = entity.files.weapon_trail.spr;
    missing = [spr(getWeaponTrail(AXE, JOBID.SWORDMAN, MALE))];
    entity.weapon = AXE;
    expect([trail, entity.files.weapon_trail.spr]).toEqual([expect.any(String), null]);
});

test('a monster is its 3D model while there is one, else the placeholder until it comes', () => {
    const { [GOLEM]: spriteName } = JobNameTable;
    JobNameTable[GOLEM] = 'treasurebox_2.gr2';
    onTestFinished(() => {
        JobNameTable[GOLEM] = spriteName;
    });
    const monster = new Entity({ job: GOLEM });
    expect([monster.gr2, monster.files.body.spr]).toEqual(['data/model/3dmob/treasurebox_2.gr2', null]);
    const isMissing = vi.spyOn(GR2ModelRenderer, 'isMissing').mockReturnValue(true);
    let bringModel = () => {};
    vi.spyOn(Client, 'getFile').mockImplementation((_, onload) => {
        bringModel = () => onload?.('');
        return undefined;
    });
    monster.job = GOLEM;
    expect([monster.gr2, monster.files.body.spr]).toEqual([null, spr(getBodyPath(1002, MALE))]);
    isMissing.mockReturnValue(false);
    bringModel();
    expect([monster.gr2, monster.files.body.spr]).toEqual(['data/model/3dmob/treasurebox_2.gr2', null]);
});
