import { expect, test } from 'vitest';
import { TextEncoding } from '../../core/bytes/TextEncoding';
import type { JobQuestion } from '../../core/files/nameSearch';
import { matchBodies } from '../../worker/names/matchBodies';
import { JOBID } from '../tables/jobs/JOBID';
import { listNameQuestions } from './listNameQuestions';

const questions = listNameQuestions([]);
const bodies = [...new Set(questions.jobs.flatMap(({ body }) => body ?? []))];
const bodyOf = new Map(questions.jobs.map(({ job, body }) => [job, body]));

/** Hides the names of some jobs' body sprites from the search, and returns those that it finds again. */
async function findHidden(isHidden: (job: JobQuestion) => boolean) {
    const jobs = questions.jobs.map((job) => (isHidden(job) ? { ...job, body: undefined } : job));
    const found = await matchBodies(bodies, { ...questions, jobs });
    return {
        right: found.filter(({ job, name }) => bodyOf.get(job) === name),
        wrong: found.filter(({ job, name }) => bodyOf.get(job) !== name),
    };
}

test('known bodies are found again when they are hidden, one by one or all at once, without any wrong match', async () => {
    const each = await Promise.all(bodies.map((body) => findHidden((job) => job.body === body)));
    expect(each.flatMap(({ wrong }) => wrong)).toEqual([]);
    expect(each.filter(({ right }) => right.length > 0).length).toBeGreaterThan(bodies.length * 0.65);
    const all = await findHidden(() => true);
    expect(all.wrong).toEqual([]);
    expect(new Set(all.right.map(({ rule }) => rule))).toEqual(new Set(['constant', 'sound', 'mount']));
});

/** Writes a name in the way archives show it. */
const toArchiveName = (name: string) => TextEncoding.decode(TextEncoding.encode(name, 'windows-949'));
const nameOf = new Map(Object.entries(JOBID).map(([name, job]) => [job, name]));
/** Jobs whose bodies the search shall find here, even if an operator has added them to the tables. */
const SEARCHED = /^(DOG|FOX|OSTRICH|SHEEP)_|^(PIG_)?(BLACKSMITH|GENETIC)$|^(MONK_H|TAEKWON)$/;
const beside = (word: string, ...jobs: string[]) => jobs.map((job) => word + job);

// All names without a job are made up or ordinary words.
test.each([
    // "Champagne" and "jumping" for the champion, "tycoon" for Taekwon, "proximity" for the blacksmith.
    ['words that sound like a job', ['샴페인', '점핑', '타이쿤', '프락시미티'], {}],
    ['a name that sounds like its job', ['샴페인', '챔피욘'], { MONK_H: '챔피욘' }],
    ['festival outfits of one line', beside('축제', '마법사', '위저드', '세이지', '워록', '소서러'), {}],
    ["a merchant's new outfit, with a pig", ['쩨네틱', '새상인', '돼지새상인'], { GENETIC: '쩨네틱' }],
    [
        'the only new name with a pig',
        ['쩨네틱', '쇠돌이', '돼지쇠돌이'],
        { GENETIC: '쩨네틱', BLACKSMITH: '쇠돌이', PIG_BLACKSMITH: '돼지쇠돌이' },
    ],
])('a job gets no body of another: %s', async (_, added, expected) => {
    const jobs = questions.jobs.map((job) => (SEARCHED.test(nameOf.get(job.job)!) ? { ...job, body: undefined } : job));
    const names = [...jobs.flatMap(({ body }) => body ?? []), ...added.map(toArchiveName)];
    const found = await matchBodies(names, { ...questions, jobs });
    const read = ({ name }: { name: string }) => TextEncoding.decodeString(name, 'windows-949');
    expect(Object.fromEntries(found.map((each) => [nameOf.get(each.job), read(each)]))).toEqual(expected);
});
