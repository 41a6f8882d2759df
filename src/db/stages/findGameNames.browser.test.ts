import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest';
import { writeDpk } from '../../../tools/sample-game/writers/writeDpk';
import { TextEncoding } from '../../core/bytes/TextEncoding';
import { Client } from '../../core/files/Client';
import { Thread } from '../../core/files/Thread';
import { EffectTable, isStandIn } from '../../effects/table/EffectTable';
import { foundEffects } from '../../effects/table/foundEffects';
import { getBodyPath } from '../lookups/looks/bodyPaths';
import { getWeaponPath } from '../lookups/looks/equipmentPaths';
import { getBodyPalPath } from '../lookups/looks/palettePaths';
import { JOBID } from '../tables/jobs/JOBID';
import { EffectIds } from '../tables/skills/EffectIds';
import { findGameNames } from './findGameNames';
import { onDemandModules } from './onDemandModules';

const KOREAN = 'windows-949';
const MALE = 1;

/** Writes a name in the way archives show it. */
const toArchiveName = (name: string) => TextEncoding.decode(TextEncoding.encode(name, KOREAN));
const readPath = (path: string | null) => TextEncoding.decodeString(path ?? '', KOREAN);

const body = (name: string) => `data\\sprite\\인간족\\몸통\\남\\${name}_남.spr`;
const effect = (name: string) => `data\\texture\\effect\\${name}.str`;

// All of these names are made up for this test.
const BODIES = [
    'sky_emperor2',
    'sky_emperor_riding',
    '건슬링가',
    '페코건슬링가',
    '챔피욘',
    '쩨네틱',
    // The jobs that ride the same animal all belong to one line. So each of these words, such as the one for a cloud, must
    // mean one of the four animals whose names aren't known.
    ...['마법사', '세이지', '소서러'].map((job) => `구름${job}`),
    ...['궁수', '헌터', '바드'].map((job) => `바람${job}`),
    ...['성직자', '프리스트', '몽크'].map((job) => `이슬${job}`),
    ...['도둑', '어세신', '로그'].map((job) => `번개${job}`),
    // The only name without a job that exists with and without the word for a pig: it must belong to the job that rides
    // one.
    '쇠돌이',
    '돼지쇠돌이',
    // These must not match: one contains the name of a job, the other sounds like two jobs.
    '하이블리스트단장',
    '새도체로스',
];
const EFFECTS = [
    'heroes\\ss_kagegari\\reap\\reap',
    'heroes\\ss_kagegari\\reap\\min_reap',
    // The same file twice: a patch may write its name with other capitals.
    'Heroes\\SS_Kagegari\\Reap\\Reap_Bottom',
    'heroes\\ss_kagegari\\reap\\reap_bottom',
    'heroes\\mt_axe_stomp\\stomp\\stomp',
    'heroes\\mt_axe_stomp\\stomp_hit\\dust_1',
    'heroes\\mt_axe_stomp\\stomp_hit\\dust_2',
    'spark_blaster\\blast',
    'detoxication1',
    'detoxication2',
    'steal',
    'steal_min',
    // These must not match: a reduced variant without its original or of one part of a series, a skill's name inside a
    // word, and a part of an effect that has another effect's name.
    'heroes\\mt_triple_laser\\min_laser',
    'min_detoxication1',
    'heroes\\mt_mighty_smashing\\smash',
    'heroes\\anyone\\provoke\\provoke',
];

const archive = (names: readonly string[]) =>
    new File([writeDpk(new Map(names.map((name) => [toArchiveName(name), Uint8Array.of(1)])))], 'names.dpk');

const game = archive([
    ...BODIES.map(body),
    ...EFFECTS.map(effect),
    'data\\sprite\\이팩트\\firehit.spr',
    'data\\wav\\effect\\ef_firehit.wav',
    'data\\wav\\effect\\ef_greed.wav',
]);

/** Runs a search and returns the lines of the log. */
async function search(...files: File[]): Promise<string[]> {
    const opened = new Promise<void>((resolve) => {
        Client.onFilesLoaded = () => resolve();
    });
    await Client.init(files);
    await opened;
    const log = vi.spyOn(console, 'log').mockImplementation(() => {});
    log.mockClear();
    findGameNames();
    const readLines = () => log.mock.calls.map(String).filter((line) => line.startsWith('[GameNames]'));
    await expect.poll(readLines).toHaveLength(4);
    return readLines().map((line) => line.slice('[GameNames] '.length));
}

const readBody = (job: keyof typeof JOBID) => readPath(getBodyPath(JOBID[job], MALE)).split('/').at(-1);

beforeAll(async () => {
    localStorage.clear();
    onDemandModules.effectFinder = foundEffects;
    const ready = new Promise<void>((resolve) => Thread.hook('THREAD_READY', () => resolve()));
    Thread.init();
    await ready;
});
afterEach(() => vi.restoreAllMocks());
afterAll(() => localStorage.clear());

test('bodies and effects are found by their names, without accidental matches', async () => {
    expect(await search(game)).toEqual([
        'Bodies of jobs, found by name: 19',
        'Effects with an animation, found by name: 6',
        'Effects with a sprite, found by name: 1',
        // This count includes the files that ship with the app.
        expect.stringMatching(/^Effects with a sound, found by name: \d+$/),
    ]);
    const found = {
        SKY_EMPEROR2: 'sky_emperor2',
        GUNSLINGER: '건슬링가',
        PECO_GUNNER: '페코건슬링가',
        PECO_GUNNER_B: '페코건슬링가',
        MONK_H: '챔피욘',
        GENETIC_2ND: '쩨네틱',
        FOX_MAGICIAN_H: '구름마법사',
        FOX_SORCERER: '구름소서러',
        OSTRICH_BARD: '바람바드',
        DOG_ROGUE_B: '번개로그',
        BLACKSMITH_B: '쇠돌이',
        PIG_BLACKSMITH: '돼지쇠돌이',
        // These jobs have a name, but the game has no body for them.
        GUNSLINGER_B: '초보자',
        SKY_EMPEROR_RIDING: '초보자',
        PRIEST_H: '초보자',
        SHADOW_CHASER: '초보자',
    } as const;
    const jobs = Object.keys(found) as (keyof typeof found)[];
    expect(Object.fromEntries(jobs.map((job) => [job, readBody(job)?.replace(/_남$/, '')]))).toEqual(found);
    expect(readPath(getBodyPalPath(JOBID.GENETIC_2ND, 3, MALE))).toBe('data/palette/몸/costume_1/쩨네틱_남_3_1.pal');
    expect(readPath(getWeaponPath(1, JOBID.MEISTER, MALE))).toMatch('/인간족/쇠돌이/쇠돌이_남');

    const folder = 'heroes/ss_kagegari/reap/';
    expect(EffectTable.ef_ss_kagegari).toEqual([
        { type: 'STR', file: `${folder}reap`, min: `${folder}min_reap`, texturePath: folder },
        { type: 'STR', file: `${folder}reap_bottom`, texturePath: folder, renderBeforeEntities: true },
    ]);
    expect(EffectTable.ef_mt_axe_stomp).toMatchObject([{ file: 'heroes/mt_axe_stomp/stomp/stomp' }]);
    expect(EffectTable.ef_mt_axe_stomp_hit).toMatchObject([
        { file: 'heroes/mt_axe_stomp/stomp_hit/dust_%d', rand: [1, 2] },
    ]);
    expect(EffectTable.ef_mt_spark_blaster).toMatchObject([{ file: 'spark_blaster/blast' }]);
    expect(EffectTable[EffectIds.EF_DETOXICATION]).toEqual([
        { type: 'STR', file: 'detoxication%d', rand: [1, 2], attachedEntity: true },
    ]);
    expect(EffectTable[EffectIds.EF_STEAL]).toMatchObject([{ file: 'steal', min: 'steal_min' }]);
    expect(EffectTable[EffectIds.EF_FIREHIT]).toEqual([{ type: 'SPR', file: 'firehit' }, { wav: 'effect/ef_firehit' }]);
    expect(EffectTable.ef_greed_sound).toContainEqual({ wav: 'effect/ef_greed' });
    for (const key of ['ef_mt_triple_laser', 'ef_mt_mighty_smash', EffectIds.EF_PROVOKE]) {
        expect(isStandIn(key), String(key)).toBe(true);
    }
});

test('the found names are stored on the device until the archives change', async () => {
    await search(game);
    localStorage.GameNames = localStorage.GameNames.replaceAll('sky_emperor2', 'kept');
    await search(game);
    expect(readBody('SKY_EMPEROR2')).toBe('kept_남');
    await search(game, archive([body('star_emperor3')]));
    expect(readBody('SKY_EMPEROR2')).toBe('sky_emperor2_남');
});

test.each([
    ['that are cut short', new File([game.slice(0, -20)], 'cut.dpk')],
    ['without any of the folders', archive(['data\\clientinfo.xml'])],
    ['with names in no code page', archive(['\xff\xfe\x81', `${toArchiveName(body('x')).slice(0, -9)}\xff\x81.spr`])],
])('archives %s change nothing', async (_, file) => {
    expect(await search(file)).toContain('Bodies of jobs, found by name: 0');
    expect(readBody('GUNSLINGER')).toBe('초보자_남');
    expect(isStandIn('ef_ss_kagegari')).toBe(true);
});
