import { TextEncoding } from '../src/core/bytes/TextEncoding';
import { listNameQuestions } from '../src/db/lookups/listNameQuestions';
import { listEffectQuestions } from '../src/effects/table/listEffectQuestions';
import { DPK } from '../src/worker/archive/DPK';
import { collectFromArchive, createNames } from '../src/worker/names/collectNames';
import { matchBodies } from '../src/worker/names/matchBodies';
import { matchEffects } from '../src/worker/names/matchEffects';
import { concat, writeDirectory, writeFileTable, writeHeader } from '../tools/sample-game/writers/writeDpk';
import { createMemoryFile, installFileReaderSync } from '../tools/syncFile';

// Measures the search for names that the tables lack, in an archive as large as a real one: how long it takes, and how
// long its longest step delays a file that the game requests meanwhile.

const COUNT = 300_000;
const VERSION = 0x300;
const ROUNDS = 10;
const SYLLABLES = 11_172;
const questions = listNameQuestions(listEffectQuestions());

let seed = 1;
function draw(limit: number): number {
    seed = (Math.imul(seed, 1103515245) + 12345) >>> 1;
    return seed % limit;
}

const makeWord = () => String.fromCharCode(...Array.from({ length: 2 + draw(5) }, () => 0xac00 + draw(SYLLABLES)));
const toByteText = (name: string) => String.fromCharCode(...TextEncoding.encode(name, 'windows-949'));

const [bodies] = questions.places;
const others = questions.places.filter(({ kind }) => kind !== 'body');
const makeStep = () => draw(1e9).toString(36);

/** Creates a file name. As in a real archive, only few are in a folder that the search looks at. */
function makeName(i: number): string {
    if (i % 500 === 0) return bodies.folder + toByteText(makeWord()) + bodies.ending;
    const { folder, ending } = others[draw(others.length)];
    if (i % 30 === 1) return `${folder}${makeStep()}/${makeStep()}${ending}`;
    return `data/texture/${makeStep()}/${makeStep()}.bmp`;
}

function openArchive(): DPK {
    const records = Array.from({ length: COUNT }, (_, i) => {
        const name = Uint8Array.from(makeName(i).replaceAll('/', '\\'), (letter) => letter.charCodeAt(0));
        return { name, packSize: 0, storedSize: 0, realSize: 0, type: 1, offset: 0 };
    });
    const table = writeFileTable(VERSION, writeDirectory(VERSION, records));
    const archive = new DPK();
    archive.load(createMemoryFile('data.dpk', concat([writeHeader(VERSION, COUNT, 0), table])));
    return archive;
}

installFileReaderSync();
const { index } = openArchive();
/**
 * Times of all rounds. The first one matters, because the game searches only once, with code that is not compiled yet.
 */
const totals: number[] = [];
const steps: number[] = [];
for (let round = 0; round < ROUNDS; round++) {
    const names = createNames();
    const startedAt = performance.now();
    let last = startedAt;
    let longest = 0;
    const endStep = () => {
        const now = performance.now();
        longest = Math.max(longest, now - last);
        last = now;
        return undefined;
    };
    await collectFromArchive(index, questions.places, names, endStep);
    endStep();
    await matchBodies(names.body, questions, endStep);
    endStep();
    await matchEffects(names, questions.effects, endStep);
    endStep();
    totals.push(last - startedAt);
    steps.push(longest);
}
const [total, step] = [totals, steps].map((times) => {
    return `${times[0].toFixed(0)} ms at first (${Math.min(...times).toFixed(0)} at best)`;
});
console.log(`Searching ${COUNT} names takes ${total}, its longest step ${step}`);
