import { expect, test } from 'vitest';
import type { JobQuestion } from '../../core/files/nameSearch';
import { matchBodies } from '../../worker/names/matchBodies';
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
